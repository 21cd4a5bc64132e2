import { fieldsOf } from './is_record.ts'
import { roleSeparation } from './role_separation.ts'
import { cutText } from './utils/string_utils.ts'
import { textOf } from './read_values.ts'

const SUMMARY_LENGTH = 280
const SPEAKER_LABEL = /^说话人\d+$/

/** What the note list shows of a transcript. */
export function summaryOf(items: readonly unknown[]): string {
  let summary = ''
  for (const item of items) {
    if (summary.length >= SUMMARY_LENGTH) break
    const [content, translate] = [textOf(fieldsOf(item).content), textOf(fieldsOf(item).translate)]
    const text = translate || content
    const isName = roleSeparation.isRoleName(Number(fieldsOf(item).type)) || SPEAKER_LABEL.test(content)
    summary += isName || SPEAKER_LABEL.test(translate) ? `「${text.trim()}」` : text
  }
  return cutText(summary, SUMMARY_LENGTH)
}
