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
  const listed = (await loadAllTodos())?.flatMap(({ id }) => (ids.includes(id) ? [id] : []))
  if (!listed?.length) return
  const elsewhere = await coreApi.getThingsElsewhere(noteId, listed).catch(() => undefined)
  const others = (elsewhere?.code === 200 && elsewhere.data) || listed
  const gone = listed.filter((id) => !others.includes(id))
  if (!gone.length) return
  removedThings.value = gone
  setTimeout(() => {
    if (removedThings.value === gone) removedThings.value = []
  }, OFFERED_MS)
}
