/** Where the line at `at` stands after others were changed; about there when it was changed itself. */
export function movedLine(before: readonly string[], after: readonly string[], at: number): number {
  const shorter = Math.min(before.length, after.length)
  let same = 0
  while (same < shorter && before[same] === after[same]) same += 1
  if (at < same) return at
  let behind = 0
  while (behind < shorter - same && before.at(-1 - behind) === after.at(-1 - behind)) behind += 1
  if (at >= before.length - behind) return at + after.length - before.length
  const end = after.length - behind
  const isSame = (line: string) => line === before[at]
  const places = after.slice(same, end).flatMap((line, index) => (isSame(line) ? [same + index] : []))
  return places[before.slice(same, at).filter(isSame).length] ?? Math.min(at, end - 1)
}
