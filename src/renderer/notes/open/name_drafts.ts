import type { CoreAnswer } from '../../../base/core_routes.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { UNREACHABLE } from '../../shared/clients/core_client.ts'
import { decodeName } from '../../../base/note_name.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import type { SyncPart } from '../../shared/sync/first_sync.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { defineOtherDrafts } from './drafts.ts'
import { patchNote } from '../state/note_changes.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'

/** Names and other single lines that are typed anew, until the core has stored them. */

interface NameDraft {
  /** Of the note, or of what else has the name. */
  readonly noteId: string
  readonly name: string
  /** The names that it had here before. */
  readonly former?: readonly string[]
}

interface NameKind {
  readonly type: string
  readonly syncedWith: SyncPart
  /** The name as its field shows it; undefined for what was deleted. */
  read(id: string): Promise<CoreAnswer<string>>
  /** Anything but code 200 is retried. */
  store(id: string, name: string): Promise<CoreAnswer<unknown>>
}

export function defineNameDrafts(kind: NameKind) {
  const drafts = defineOtherDrafts<NameDraft>({
    type: kind.type,
    syncedWith: () => kind.syncedWith,
    async store(_key, { noteId, name, former }, isRestored) {
      if (former && isRestored) {
        const { code, msg, data } = await kind.read(noteId)
        if (code !== 200) return { code, msg }
        // renamed or deleted elsewhere since
        if (data === undefined || !former.includes(data)) return { code: 200, msg: '' }
      }
      return kind.store(noteId, name)
    },
  })
  const keyOf = (id: string): string => `${kind.type}:${id}`
  const draftOf = (id: string, name: string, former: string): NameDraft => {
    const earlier = drafts.unsaved(keyOf(id)) ?? drafts.left(keyOf(id))
    return { noteId: id, name, former: [...(earlier ? [...(earlier.former ?? []), earlier.name] : []), former] }
  }
  return {
    /** `former` is the name before, which may itself not be stored yet. */
    save: (id: string, name: string, former: string) => drafts.save(keyOf(id), draftOf(id, name, former)),
    /** Without `former` no name is being typed. */
    keepTyped(id: string, name: string, former: string | undefined): void {
      const isChanged = former !== undefined && name.trim() && name !== former
      drafts.keepTyped(keyOf(id), isChanged ? draftOf(id, name, former) : undefined)
    },
    isWaiting: (id: string): boolean => drafts.unsaved(keyOf(id)) !== undefined,
    isOverdue: (id: string): boolean => drafts.isOverdue(keyOf(id)),
  }
}

/**
 * For names that the core may refuse for good, as one that another folder has: that is told, and not tried again. `data`
 * says whether the core has taken it.
 */
export function tellRefusal(answer: CoreAnswer<unknown>): CoreAnswer<boolean> {
  const { code, msg } = answer
  if (code === 200) return { code, msg, data: true }
  if (code !== 500 || answer === UNREACHABLE) return { code, msg }
  DoneMessage.error(msg || '保存失败')
  return { code: 200, msg, data: false }
}

/** The names above notes. */
export const noteNames = defineNameDrafts({
  type: 'note-name',
  syncedWith: 'notes',
  async read(id) {
    const { data, ...answer } = await coreApi.getNoteById(resolveNoteIdAlias(id))
    return { ...answer, ...(data && { data: decodeName(data.noteName) }) }
  },
  async store(id, name) {
    const noteId = resolveNoteIdAlias(id)
    const answer = await coreApi.saveComplexNoteName(noteId, name)
    if (answer.code !== 200) return answer
    appEvent.emit('update_note_info', noteId)
    patchNote(noteId, () => ({ noteName: encodelg(name), ...(answer.data && { updateTime: answer.data }) }))
    return answer
  },
})
