import type { StoredNote } from '../../../../../base/model/note_model.ts'
import { DirService } from '../../service/dir_service.ts'
import { emptyContentOf, getNoteService } from '../../service/note_kinds.ts'
import { NoteListService } from '../../service/note_list_service.ts'
import { newRecord } from '../../shared/new_record.ts'
import { getRealId } from '../../shared/note_id_map.ts'
import { inNoteQueue } from '../../shared/note_queue.ts'
import { conflictCopyOf, copyNoteFolder, newConflictCopy } from './conflict_copy.ts'

/** What a page knows of the note that it has edited. */
interface Edited extends Pick<StoredNote, 'noteName' | 'isEncrypt' | 'summary'> {
  readonly type: string
  readonly dir: string
  /** The content in which the edits were made, as JSON text; the newer one may have lost their place. */
  readonly content?: string | undefined
  /** Of that content. */
  readonly revision: string
  /** When the edits were made, if that was in an earlier run. */
  readonly time: number
}

/**
 * The conflict copy for a page whose edits came too late. The sync may have made it already, of what had been stored
 * before. Else it is the whole note, with the content that the page had read. The original may lie in the recycle bin.
 * When it is gone for good, the copy is a new note with what the page knew of it, and has those of its files that the
 * cloud still has.
 */
export async function copyForDraft(
  originalId: string,
  { type, content, dir, revision, time, ...known }: Edited,
): Promise<StoredNote | undefined> {
  const notes = NoteListService.getInstance()
  const [service, empty] = [getNoteService(type), emptyContentOf(type)]
  if (!service || !empty) return undefined
  const made = await conflictCopyOf(originalId, revision, time)
  if (made) return made
  const record = notes.getNoteByNoteId(getRealId(originalId))
  const copy = newConflictCopy()
  if (record) await inNoteQueue(record.noteId, () => copyNoteFolder({ ...record, isDel: 0, appDel: 0 }, copy, revision))
  else
    await service.addNote(
      { ...newRecord({ type }), ...known, ...liveFolder(dir), ...copy, oldNoteId: originalId },
      { ...empty, revision },
    )
  if (content) await service.saveWholeContent(copy.noteId, content, (record ?? known).summary)
  return notes.getNoteByNoteId(copy.noteId)
}

/** That of the original, unless it is gone, too. */
function liveFolder(dir: string): Pick<StoredNote, 'dir' | 'dirName'> {
  const dirName = DirService.getInstance().getDirMap(true).get(dir)
  return dirName ? { dir, dirName } : { dir: '0', dirName: '默认' }
}
