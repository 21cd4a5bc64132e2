import { fieldsOf } from './is_record.ts'
import { cutText } from './utils/string_utils.ts'

const SUMMARY_LENGTH = 280
const SPEAKER_LABEL = /^说话人\d+$/

/** What the note list shows of a transcript. */
export function summaryOf(items: readonly unknown[]): string {
  let summary = ''
  for (const item of items) {
    if (summary.length >= SUMMARY_LENGTH) break
    const [content, translate] = [textOf(fieldsOf(item).content), textOf(fieldsOf(item).translate)]
    const text = translate || content
    summary += SPEAKER_LABEL.test(translate) || SPEAKER_LABEL.test(content) ? `「${text}」` : text
  }
  return cutText(summary, SUMMARY_LENGTH)
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')
