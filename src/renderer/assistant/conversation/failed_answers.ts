/** Answers without their end. Of one that has failed, the reason stands below what had been written, as a quotation. */
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../base/assistant/opencode_chat_step_copy.ts'
import { STOPPED_TEXT, changeLinesOf, hasFailed } from '../history_store/chat_messages.ts'
import { removeHtml } from '../../../note_format/text/html_text.ts'
import { normalizeNoteItemText, replaceEditedNotes } from '../messages/note_items.ts'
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

const { changesPrefix, noChanges, undoneChangesPrefix, unknownChangesPrefix } = COPY

/** What the tools have done, and what they may have, by the small lines. */
function changesIn(subText: string) {
  const lines = changeLinesOf(subText).split('\n')
  const done = lines.find((line) => line.startsWith(changesPrefix) && line !== changesPrefix + noChanges) ?? ''
  const open = lines.filter((line) => ![changesPrefix, undoneChangesPrefix].some((one) => line.startsWith(one)))
  return { done: done.replace(changesPrefix, ''), begun: open.filter(Boolean).join('、') }
}

/** An answer with what is told below it. One that was stopped before its first word is stored only with a text. */
export function withSmallLines(written: string, ending = '', changes = '') {
  const { done, begun } = changesIn(changes)
  const isWordless = !written && ending === STOPPED_TEXT && (done || begun)
  const [content, lines] = isWordless ? [ending, [changes]] : [written, [ending, changes]]
  return { content, subText: lines.filter(Boolean).join('\n') }
}

/**
 * What the model is told of an answer: also which changes were not made, whatever it says, but no error in its name.
 * What was changed is left out of an answer that has its end, since a model would write such lines itself.
 */
export function answerForModel(message: ChatViewMessage): string {
  const { content, subText = '', runtimeParts = [] } = message
  const lines = subText.split('\n')
  const isStopped = [content, lines[0]].includes(STOPPED_TEXT)
  // The next version of a note would lack what the user has written into this one.
  const text = content === STOPPED_TEXT ? '' : replaceEditedNotes(message, content, removeHtml).trim()
  // Asked to go on, it would make them a second time. Another computer knows only the small lines.
  const { done, begun } = changesIn(subText)
  const steps = runtimeParts.flatMap(({ type, text: step, failure }) =>
    type === 'tool' && (!failure || failure === '无法确认') ? step : [],
  )
  const open = begun || (done ? '' : steps.join('、'))
  const warning = [
    // A query may not find it yet: it waits for the next sync of the computer that has made it.
    done && `；此前已完成：${done}，不要重做，查不到也一样`,
    open && `；此前已开始：${open}，重做之前先查询结果`,
  ]
    .filter(Boolean)
    .join('')
  if (hasFailed(subText)) {
    const written = writtenText({ content: text, subText })
    // Without a label this belongs to the question, so that the last real answer stays the last one.
    return written ? `助手: ${written}\n（出了错，没有写完${warning}）` : `（出了错，没有得到回答${warning}）`
  }
  const toldAlways = isStopped ? [undoneChangesPrefix] : [undoneChangesPrefix, unknownChangesPrefix]
  const failures = lines.filter((line) => toldAlways.some((one) => line.startsWith(one)))
  const remarks = [isStopped && warning && STOPPED_TEXT + warning, ...failures].filter(Boolean).join('；')
  return [text && `助手: ${text}`, remarks && `（${remarks}）`].filter(Boolean).join('\n')
}
