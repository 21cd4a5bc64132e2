import type { CoreAnswer } from '../../../base/core_routes.ts'

/** Their ids fit into one address. */
const NOTES_AT_ONCE = 100

/**
 * Asks the core for many notes at once and gives the ids that it refused. Where it refuses a group, each of its notes is
 * asked for alone: what has been done already is done again without harm, and the others show which one it was.
 */
export async function refusedNotes(
  noteIds: readonly string[],
  ask: (noteIds: string) => Promise<CoreAnswer<unknown>>,
  atOnce = NOTES_AT_ONCE,
): Promise<string[]> {
  const groups = Array.from({ length: Math.ceil(noteIds.length / atOnce) }, (_, place) =>
    noteIds.slice(place * atOnce, (place + 1) * atOnce),
  )
  const refused = await Promise.all(
    groups.map(async (group) => {
      const isDone = await ask(group.join(',')).then(
        ({ code }) => code === 200,
        () => false, // the client has logged why
      )
      if (isDone) return []
      return group.length > 1 ? refusedNotes(group, ask, 1) : group
    }),
  )
  return refused.flat()
}
