import { parseIfJson } from '../../../base/assistant/chat_store.ts'
import { isRecord } from '../../../base/is_record.ts'
import { parseMarkedDraftSegments } from '../input/skill_tokens.ts'

const NOTE_MEMBERS = ['noteName', 'createTime', 'createtime', 'type']

/** A message as it is pasted elsewhere: without the marks of skills, and without the lines that frame a note. */
export function buildMessageCopyText(content: string): string {
  const text = parseMarkedDraftSegments(content)
    .map((one) => (one.kind === 'text' ? one.text : `/${one.chip.name}`))
    .join('')
  let isInNote = false
  const lines = text.split(/\r\n|\r|\n/).filter((line) => {
    const trimmed = line.trim()
    const isFrame = isInNote ? trimmed === '@@@' : isNoteHeader(trimmed)
    if (isFrame) isInNote = !isInNote
    return !isFrame
  })
  return lines.join('\n').trim()
}

function isNoteHeader(line: string): boolean {
  const header = line.startsWith('@@@{') ? parseIfJson(line.slice(3)) : undefined
  return isRecord(header) && NOTE_MEMBERS.some((name) => name in header)
}
