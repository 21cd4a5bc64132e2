import { readFile } from 'node:fs/promises'
import type { NoteJson, StoredNote } from '../../../../base/model/note_model.ts'
import { decodeName } from '../../../../base/note_name.ts'
import type { OpenModelNoteContent } from '../../../../base/open_model_routes.ts'
import { DamagedNote } from '../../../domains/note/repo/note_dao.ts'
import { getNoteService } from '../../../domains/note/service/note_kinds.ts'
import { getRealId } from '../../../domains/note/shared/note_id_map.ts'
import { noteResource } from '../../../domains/note/shared/note_paths.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { type TextForm, noteText } from '../../../domains/note/text/note_text.ts'

export class OpenModelNoteContentHelper {
  /** The text of a note of any kind. What is missing or damaged gives no text; reading never changes the list. */
  static async getFileContent(
    { noteId, noteName, type = '' }: StoredNote,
    form?: TextForm,
  ): Promise<OpenModelNoteContent> {
    const stored = await readContent(noteId, type)
    const text = stored ? await noteText(type, stored, (name) => readResource(noteId, name), form) : ''
    return { id: noteId, name: decodeName(noteName), type, content: text }
  }
}

async function readContent(noteId: string, type: string): Promise<NoteJson | null | undefined> {
  try {
    return await getNoteService(type)?.getNoteDetailById(noteId, { reportMissing: false })
  } catch (error) {
    if (!(error instanceof DamagedNote)) throw error
    LOG_WRN(`[open-model-note] content is damaged noteId=${noteId}`)
    return undefined
  }
}

async function readResource(noteId: string, name: unknown): Promise<string> {
  if (typeof name !== 'string' || !name) return ''
  try {
    return await readFile(noteResource(UserContext.getInstance().cachePath, getRealId(noteId), name), 'utf8')
  } catch {
    return '' // not fetched yet, or a name that would leave the note's folder: the other parts are still read
  }
}
