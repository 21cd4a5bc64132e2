/** Where the line at `at` stands after lines before or behind it were changed; in their midst, about there. */
export function movedLine(before: readonly string[], after: readonly string[], at: number): number {
  const shorter = Math.min(before.length, after.length)
  let same = 0
  while (same < shorter && before[same] === after[same]) same += 1
  if (at < same) return at
  let behind = 0
  while (behind < shorter - same && before.at(-1 - behind) === after.at(-1 - behind)) behind += 1
  return at >= before.length - behind ? at + after.length - before.length : Math.min(at, after.length - 1 - behind)
}
