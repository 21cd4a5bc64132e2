import { appEvent } from '../../../base/event/app_event.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { defineOtherDrafts } from '../open/drafts.ts'
import { patchNote } from '../state/note_changes.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'

/** The names that are typed above notes, until they are stored. */

interface NameDraft {
  readonly noteId: string
  readonly name: string
}

const drafts = defineOtherDrafts<NameDraft>({
  type: 'note-name',
  async store(_key, { noteId: given, name }) {
    const noteId = resolveNoteIdAlias(given)
    const answer = await coreApi.saveComplexNoteName(noteId, name)
    if (answer.code !== 200) return answer
    appEvent.emit('update_note_info', noteId)
    patchNote(noteId, () => ({ noteName: encodelg(name), ...(answer.data && { updateTime: answer.data }) }))
    return answer
  },
})

const keyOf = (noteId: string): string => `name:${noteId}`

export const saveName = (noteId: string, name: string): ReturnType<typeof drafts.save> =>
  drafts.save(keyOf(noteId), { noteId, name })

export const isNameWaiting = (noteId: string): boolean => drafts.unsaved(keyOf(noteId)) !== undefined

export const isNameOverdue = (noteId: string): boolean => drafts.isOverdue(keyOf(noteId))
