/**
 * To-dos are ticked and renamed in several places. A line that shows one, in a note or on the desktop, speaks only for
 * what was changed in it: `known` is what it showed when it last agreed with the core.
 */
export function changedInLine<T extends object>(known: T, shown: Partial<T>): Partial<T> {
  const changed = Object.entries(shown).filter(([name, value]) => value !== known[name as keyof T])
  return Object.fromEntries(changed) as Partial<T>
}
