import { fieldsOf } from '../../../base/is_record.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { decodeName } from '../../shared/note_names.ts'
import { unsentText } from '../../shared/unsent_text.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { defineOtherDrafts } from './drafts.ts'
import { handOver } from './left_words.ts'
import { patchNote } from '../state/note_changes.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'

/** The names that are typed above notes, until they are stored. */

interface NameDraft {
  readonly noteId: string
  readonly name: string
  /** The names that the note had here before. */
  readonly former?: readonly string[]
  /** It was still being typed when an earlier run ended. */
  readonly isLeft?: true
}

const drafts = defineOtherDrafts<NameDraft>({
  type: 'note-name',
  async store(_key, { noteId: given, name, former, isLeft }, isRestored) {
    const noteId = resolveNoteIdAlias(given)
    if (former && (isRestored || isLeft)) {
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

/** While it is typed, a name is on the disk only. */
export function keepTypedName(noteId: string, name: string, former: string): void {
  const isNew = name.trim() && name !== former
  unsentText('note_name').keep(isNew ? JSON.stringify({ ...draftOf(noteId, name, former), isLeft: true }) : '')
}

export const dropTypedName = (): void => handOver(() => unsentText('note_name').keep(''))

export function restoreTypedName(): void {
  const left = fieldsOf(parseJsonOrObject(unsentText('note_name').read())) as Partial<NameDraft>
  const { noteId, name } = left
  if (!noteId || !name) return
  void drafts.save(keyOf(noteId), { ...left, noteId, name })
  dropTypedName()
}
