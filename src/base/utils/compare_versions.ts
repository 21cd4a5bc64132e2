/** 1, 0 or -1; -2 when the versions have different numbers of parts, 0 when one is missing. */
export function compareVersion(a: string | undefined, b: string | undefined): 1 | 0 | -1 | -2 {
  if (!a || !b) return 0
  const [left, right] = [a.split('.'), b.split('.')]
  if (left.length !== right.length) return -2
  for (const [index, part] of left.entries()) {
    const difference = Number.parseInt(part, 10) - Number.parseInt(right[index] ?? '', 10)
    if (difference) return difference > 0 ? 1 : -1
  }
  return 0
}
