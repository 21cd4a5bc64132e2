const ROMAN: readonly (readonly [number, string])[] = [
  [1000, 'm'],
  [900, 'cm'],
  [500, 'd'],
  [400, 'cd'],
  [100, 'c'],
  [90, 'xc'],
  [50, 'l'],
  [40, 'xl'],
  [10, 'x'],
  [9, 'ix'],
  [5, 'v'],
  [4, 'iv'],
  [1, 'i'],
]

/** Lower-case; 0 and less give the empty text, 4000 and more just begin with more "m". */
export function toRomanNumeral(n: number): string {
  let left = n
  let text = ''
  for (const [value, letters] of ROMAN) {
    const times = Math.max(0, Math.floor(left / value))
    text += letters.repeat(times)
    left -= times * value
  }
  return text
}

/** The number of a list item as text: decimal, letters, roman, and again from the fourth level on. */
export function listLevelNumber(level: number, index: number): string {
  const style = level > 3 ? level % 3 : level
  if (style === 1) return String(index)
  if (style === 2) return letters(index)
  return toRomanNumeral(index)
}

function letters(index: number): string {
  let text = ''
  for (let left = index; left > 0; left = Math.floor((left - 1) / 26))
    text = String.fromCodePoint(65 + ((left - 1) % 26)) + text
  return text
}
