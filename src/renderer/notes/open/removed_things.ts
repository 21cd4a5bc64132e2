import { shallowRef } from 'vue'

/** So long the offer stands; without an answer the to-dos stay. */
const OFFERED_MS = 30_000

/** The ids of the to-dos whose lines were deleted in the note that was left last. */
export const removedThings = shallowRef<readonly string[]>([])

export function offerRemoval(ids: readonly string[]): void {
  if (!ids.length) return
  removedThings.value = ids
  setTimeout(() => {
    if (removedThings.value === ids) removedThings.value = []
  }, OFFERED_MS)
}
