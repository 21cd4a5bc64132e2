import { watch } from 'vue'

interface Choice<Id> {
  readonly chosen: () => readonly Id[]
  /** Undefined while the list is not the one that the choice was made in. */
  readonly shown: () => readonly Id[] | undefined
  readonly choose: (ids: readonly Id[]) => void
}

/**
 * What a list no longer shows, for whatever reason, is no longer chosen in it: otherwise the next command would delete or
 * move what nobody sees.
 */
export function unchooseHidden<Id>({ chosen, shown, choose }: Choice<Id>): void {
  watch(
    () => (chosen().length ? shown() : undefined),
    (shownIds) => {
      if (!shownIds) return
      const seen = new Set(shownIds)
      const left = chosen().filter((id) => seen.has(id))
      if (left.length < chosen().length) choose(left)
    },
  )
}
