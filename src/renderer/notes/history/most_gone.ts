/** So many letters, with their markup, are worth a version when they vanish at once. */
const MUCH = 100

/**
 * Whether a change took most of what stood there. Whoever writes on while everything is marked has one sentence left, and
 * nothing to undo once he has gone to another note.
 */
export const isMostGone = (before: Pick<string, 'length'>, after: Pick<string, 'length'>): boolean =>
  after.length < before.length / 2 && before.length - after.length > MUCH
