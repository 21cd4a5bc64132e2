import { UserContext } from '../../../platform/runtime/user_context.ts'
import type { CloudNoteDetail } from '../service/note_service.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { cloudFields } from './cloud_fields.ts'
import { type CloudNoteEntry, noteApi } from './note_api.ts'

/** Notes whose detail could not be had when it was last asked for. */
const missed = new Set<string>()

/** What the cloud has of a note. Fails unless it says so: nothing goes up over what nobody has seen. */
export async function fetchCloudNote(noteId: string): Promise<CloudNoteDetail & { readonly syntime: number }> {
  try {
    const { data: answer } = await noteApi.getNoteDetail(noteId)
    const note = answer.code === 200 && answer.data ? withTime(answer.data) : undefined
    if (!note) throw new Error(`getNoteDetail code=${answer.code}`)
    missed.delete(noteId)
    return note
  } catch (error) {
    // The cloud may refuse one note for ever. The list says the same of it, apart from the content.
    const entry = missed.has(noteId) ? await findListed(noteId) : undefined
    missed.add(noteId)
    const note = entry && withTime(entry)
    if (!note) throw error
    return note
  }
}

async function findListed(noteId: string): Promise<CloudNoteEntry | undefined> {
  const { syntime = 0, protime = 0 } = NoteListService.getInstance().getNoteByNoteId(noteId) ?? {}
  const listed = await noteApi.listChangedNotes(UserContext.getInstance().userId, Math.max(syntime, protime) - 1)
  return listed?.entries.findLast((entry) => entry.noteId === noteId)
}

function withTime(note: CloudNoteDetail) {
  const fields = cloudFields(note)
  return fields.syntime === undefined ? undefined : { ...note, ...fields, syntime: fields.syntime }
}
