import { shallowRef } from 'vue'
import { coreApi } from '../../shared/clients/core_api.ts'
import { loadAllTodos } from '../../things/things_state.ts'

/** So long the offer stands; without an answer the to-dos stay. */
const OFFERED_MS = 30_000

/** The ids of the to-dos whose lines were deleted in the note that was left last. */
export const removedThings = shallowRef<readonly string[]>([])

/** Those that are in no list any more are nobody's concern, and those that stand in another note are not removed. */
export async function offerRemoval(noteId: string, ids: readonly string[]): Promise<void> {
  if (!ids.length) return
  const [todos, elsewhere] = await Promise.all([
    loadAllTodos(),
    coreApi.getThingsElsewhere(noteId, ids).catch(() => undefined),
  ])
  const others = elsewhere?.code === 200 && elsewhere.data
  if (!others) return
  const listed = todos?.flatMap(({ id }) => (ids.includes(id) && !others.includes(id) ? [id] : []))
  if (!listed?.length) return
  removedThings.value = listed
  setTimeout(() => {
    if (removedThings.value === listed) removedThings.value = []
  }, OFFERED_MS)
}
