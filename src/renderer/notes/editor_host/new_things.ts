/** To-dos that were made in a text. Their lines stand in the note already, so the core gets each sooner or later. */
import type { ThingChange } from '../../editor/plugins/things.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { defineOtherDrafts } from '../open/drafts.ts'

interface NewThing {
  readonly title: string
  /** What was done to its line since. */
  readonly changed?: Omit<ThingChange, 'id'>
}

/** Those that were not sent yet. Of any other only the answer may have been lost. */
const unsent = new Set<string>()

const drafts = defineOtherDrafts<NewThing>({
  type: 'new-things',
  async store(id, { title, changed }) {
    if (!unsent.delete(id)) {
      const all = await coreApi.getThingsAll({})
      if (all.code !== 200) return all
      // by now it may have a date, or be deleted
      if (all.data?.some((thing) => thing.id === id))
        return changed ? coreApi.batchUpdateThings([{ id, ...changed }]) : { code: 200, msg: '' }
    }
    const answer = await coreApi.addThings({ title, ...changed, id, expireTime: 0, localId: '0', fromNote: 1 })
    // who has gone to his to-dos at once finds it there, too
    main.emitEvent('REFRESH_BAR')
    return answer
  },
})

export function storeNewThing(id: string, title: string): void {
  unsent.add(id)
  void drafts.save(id, { title })
}

/** Whether this to-do is still being stored, and takes the change along. */
export function changeNewThing({ id, ...change }: ThingChange): boolean {
  const waiting = drafts.unsaved(id)
  if (waiting) void drafts.save(id, { ...waiting, changed: { ...waiting.changed, ...change } })
  return waiting !== undefined
}
