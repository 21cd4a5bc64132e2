const PARTNERS: Readonly<Record<string, string>> = {
  ')': '(',
  ']': '[',
  '}': '{',
  '）': '（',
  '】': '【',
  '》': '《',
  '」': '「',
  '』': '『',
}
const OPENING = new Set(Object.values(PARTNERS))

/** For an address within a sentence: where a bracket closes that was opened before it, or the whole length. */
export function findStructuralBoundary(text: string): number {
  const open: Record<string, number> = {}
  for (let index = 0; index < text.length; index++) {
    const character = text[index] ?? ''
    if (OPENING.has(character)) open[character] = (open[character] ?? 0) + 1
    const partner = PARTNERS[character]
    if (!partner) continue
    if (!open[partner]) return index
    open[partner]--
  }
  return text.length
}
