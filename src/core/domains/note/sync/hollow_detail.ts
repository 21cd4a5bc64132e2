import { NOTE_TYPE } from '../../../../base/constants.ts'
import { isRecord } from '../../../../base/is_record.ts'
import { type CloudNoteDetail, contentOf } from '../service/note_service.ts'

/** Whether the cloud answered 200 without the note's content. A text that the user emptied still has its fields. */
export function isHollowDetail(detail: CloudNoteDetail, type: string | undefined): boolean {
  let content: unknown
  try {
    content = contentOf(detail)
  } catch {
    return true
  }
  if (!isRecord(content)) return true
  if (type !== NOTE_TYPE.RICH) return Object.keys(content).length === 0
  const { html, contentText, pages } = { ...content, ...detail }
  return typeof html !== 'string' && typeof contentText !== 'string' && !Array.isArray(pages)
}
