import { appEvent } from '../../../base/event/app_event.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { decodeName } from '../../shared/note_names.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { defineOtherDrafts } from './drafts.ts'
import { patchNote } from '../state/note_changes.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'

/** The names that are typed above notes, until they are stored. */

interface NameDraft {
  readonly noteId: string
  readonly name: string
  /** The names that the note had here before. */
  readonly former?: readonly string[]
}

const drafts = defineOtherDrafts<NameDraft>({
  type: 'note-name',
  syncedWith: () => 'notes',
  async store(_key, { noteId: given, name, former }, isRestored) {
    const noteId = resolveNoteIdAlias(given)
    if (former && isRestored) {
      const { code, msg, data } = await coreApi.getNoteById(noteId)
      if (code !== 200) return { code, msg }
      // renamed or deleted elsewhere since
      if (!data || !former.includes(decodeName(data.noteName))) return { code: 200, msg: '' }
    }
    const answer = await coreApi.saveComplexNoteName(noteId, name)
    if (answer.code !== 200) return answer
    appEvent.emit('update_note_info', noteId)
    patchNote(noteId, () => ({ noteName: encodelg(name), ...(answer.data && { updateTime: answer.data }) }))
    return answer
  },
})

const keyOf = (noteId: string): string => `name:${noteId}`

/** `former` is the name before, which may itself not be stored yet. */
const draftOf = (noteId: string, name: string, former: string): NameDraft => ({
  noteId,
  name,
  former: [...(drafts.unsaved(keyOf(noteId))?.former ?? []), former],
})

export const saveName = (noteId: string, name: string, former: string): ReturnType<typeof drafts.save> =>
  drafts.save(keyOf(noteId), draftOf(noteId, name, former))

export const isNameWaiting = (noteId: string): boolean => drafts.unsaved(keyOf(noteId)) !== undefined

export const isNameOverdue = (noteId: string): boolean => drafts.isOverdue(keyOf(noteId))

export const keepTypedName = (noteId: string, name: string, former: string): void =>
  drafts.keepTyped(keyOf(noteId), name.trim() && name !== former ? draftOf(noteId, name, former) : undefined)
