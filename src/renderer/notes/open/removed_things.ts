import { shallowRef } from 'vue'
import { loadAllTodos } from '../../things/things_state.ts'

/** So long the offer stands; without an answer the to-dos stay. */
const OFFERED_MS = 30_000

/** The ids of the to-dos whose lines were deleted in the note that was left last. */
export const removedThings = shallowRef<readonly string[]>([])

/** Those that are in no list any more are nobody's concern. */
export async function offerRemoval(ids: readonly string[]): Promise<void> {
  if (!ids.length) return
  const listed = (await loadAllTodos())?.flatMap(({ id }) => (ids.includes(id) ? [id] : []))
  if (!listed?.length) return
  removedThings.value = listed
  setTimeout(() => {
    if (removedThings.value === listed) removedThings.value = []
  }, OFFERED_MS)
}
