/** Answers without their end. Of one that has failed, the reason stands below what had been written, as a quotation. */
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../base/assistant/opencode_chat_step_copy.ts'
import { STOPPED_TEXT, hasFailed } from '../history_store/chat_messages.ts'
import { removeHtml } from '../../../note_format/text/html_text.ts'
import { extractNoteItemBlocks, findEditedNote, normalizeNoteItemText } from '../messages/note_items.ts'
import type { ChatViewMessage } from './conversation.ts'

const CHECKED: readonly string[] = [COPY.resultIndeterminate, COPY.resultCompletedAfterCheck]

/** What the history keeps of the small lines, for other computers and later days: all but that an answer was checked. */
export const keptSubText = ({ subText = '' }: ChatViewMessage): string | undefined =>
  subText
    .split('\n')
    .filter((line) => !CHECKED.includes(line))
    .join('\n') || undefined

const REASON = /\n\n(?:> .*\n?)+$/

/** A note that it was writing ends before the reason. */
export const failedAnswer = (written: string, reason: string): string =>
  written ? `${normalizeNoteItemText(written, { allowDangling: true })}\n\n${reason.replace(/^/gm, '> ')}` : reason

/** What the model has written of an answer, without the reason for which it has failed. */
export function writtenText({ content, subText }: Pick<ChatViewMessage, 'content' | 'subText'>): string {
  if (!hasFailed(subText)) return content
  return REASON.test(content) ? content.replace(REASON, '') : ''
}

const { changesPrefix, undoneChangesPrefix, unknownChangesPrefix } = COPY
/** WeChat has got the small lines as the end of the text. */
const CHANGE_LINES = new RegExp(
  `(?:^|\\n\\n)((?:${changesPrefix}|${undoneChangesPrefix}|${unknownChangesPrefix})(?:.*(?:\\n.+)*))$`,
)
const CHANGES = new RegExp(`^${changesPrefix}(?!${COPY.noChanges}$)(.+)`, 'm')

/** What the tools have changed, by the small lines. */
export const changesIn = (lines = ''): string => CHANGES.exec(lines)?.[1] ?? ''

/**
 * What the model is told of an answer: also which changes were not made, whatever it says, but no error in its name.
 * The line with the changes is left out, since a model would write such lines itself.
 */
export function answerForModel(message: ChatViewMessage): string {
  const { runtimeParts = [] } = message
  const [, linesInText] = CHANGE_LINES.exec(message.content) ?? []
  const subText = [message.subText, linesInText].filter(Boolean).join('\n')
  const text = withEditedNotes(message).replace(CHANGE_LINES, '').trim()
  // Asked to go on, it would make them a second time.
  const steps = runtimeParts.flatMap(({ type, text, failure }) =>
    type === 'tool' && (!failure || failure === '无法确认') ? text : [],
  )
  // Another computer knows no steps.
  if (!steps.length && changesIn(subText)) steps.push(changesIn(subText))
  const begun = steps.length ? `；此前已开始：${steps.join('、')}，重做之前先查询结果` : ''
  if (hasFailed(subText)) {
    const written = writtenText({ content: text, subText })
    // Without a label this belongs to the question, so that the last real answer stays the last one.
    return written ? `助手: ${written}\n（出了错，没有写完${begun}）` : `（出了错，没有得到回答${begun}）`
  }
  const lines = subText.split('\n')
  const open = lines.filter((line) => [undoneChangesPrefix, unknownChangesPrefix].some((one) => line.startsWith(one)))
  const stopped = lines[0] === STOPPED_TEXT && begun && STOPPED_TEXT + begun
  const remarks = [stopped, ...open].filter(Boolean).join('；')
  return [text && `助手: ${text}`, remarks && `（${remarks}）`].filter(Boolean).join('\n')
}

/** The next version of a note would lack what the user has written into this one. */
const withEditedNotes = (message: ChatViewMessage): string =>
  extractNoteItemBlocks(message.content, { allowDangling: true }).reduce((text, note) => {
    const { html } = findEditedNote(message, note) ?? {}
    return html ? text.replace(note.body, () => removeHtml(html)) : text
  }, message.content)
