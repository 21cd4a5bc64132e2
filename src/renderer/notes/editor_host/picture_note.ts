import type { RichAttachment } from '../../../base/model/note_model.ts'
import { isBareName } from '../../../base/outside_names.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { noteResPath } from '../note_resources.ts'
import { filesOf } from '../open/conflict_copy.ts'
import { updateOpenNote } from '../open/open_note_value.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { currentRichEditorSession, type RichEditorSession } from './rich_editor_session.ts'
import { isFileHere } from '../../shared/local_files.ts'

/** The note into which pictures go: the one in the editor when the work on the picture began. */
export interface PictureNote {
  readonly session: RichEditorSession
  readonly currentNoteId: string
}

export function writableNote(): PictureNote | undefined {
  const session = currentRichEditorSession()
  if (session?.noteId) return { session, currentNoteId: filesOf(session.noteId) }
  shell.logger.info('忽略缺少 noteId 的 MCE 图片写入请求', session)
  return undefined
}

/** The editor has another note by now; says so in the log. One that has got its cloud id meanwhile is still the same. */
export function isOutdated({ session, currentNoteId }: PictureNote, message: string): boolean {
  if (currentRichEditorSession()?.sessionId === session.sessionId) return false
  shell.logger.info(message, currentNoteId, session)
  return true
}

/** The open note's record knows its pictures, as the core's does. */
export function registerPicture(noteId: string, objectName: string): void {
  const { currentNoteDetail, noteId: openId } = noteListState
  if (!objectName || !currentNoteDetail || !isSameNoteIdentity(noteId, filesOf(openId))) return
  if (hasPicture(objectName)) return
  const added = { id: objectName, type: 'image', objectName, objectNameThumbnail: '', uploaded: false }
  const attachments = [...(currentNoteDetail.attachments ?? []), added as RichAttachment]
  updateOpenNote({ detail: { ...currentNoteDetail, attachments } }, openId)
}

export const hasPicture = (objectName: string): boolean =>
  noteListState.currentNoteDetail?.attachments?.some((one) => [one.objectName, one.id].includes(objectName)) ?? false

/** The address under which a page shows a picture that the core names by path or by address. */
export const pictureSource = (path: string): string => (path.startsWith('file:') ? path : fileAddress(path))

/** The picture's file in the note, if it is there. */
export async function findPicture(noteId: string, objectName: string): Promise<string | undefined> {
  if (!isBareName(objectName)) return undefined
  const path = shell.cacheJoin([noteResPath(noteId), objectName])
  return (await isFileHere(path)) ? path : undefined
}
