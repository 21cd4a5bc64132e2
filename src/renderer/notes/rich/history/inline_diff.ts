import { escapeText } from './safe_tree.ts'

const TOKEN = /[A-Za-z0-9_]+|\s+|[^]/gu
const MAX_TOKEN_PAIRS = 200_000

/** The new text with each added token in an `ins` and each removed one in a `del`. */
export function renderInlineDiff(oldText: string, newText: string): string {
  const [before, after] = [oldText.match(TOKEN) ?? [], newText.match(TOKEN) ?? []]
  if (before.length * after.length > MAX_TOKEN_PAIRS)
    return `<del>${escapeText(oldText)}</del><ins>${escapeText(newText)}</ins>`
  const common = commonLengths(before, after)
  let [html, i, j] = ['', 0, 0]
  while (i < before.length || j < after.length) {
    if (before[i] === after[j]) {
      html += escapeText(after[j++] ?? '')
      i += 1
    } else if (j < after.length && (i === before.length || common(i, j + 1) >= common(i + 1, j)))
      html += `<ins>${escapeText(after[j++] ?? '')}</ins>`
    else html += `<del>${escapeText(before[i++] ?? '')}</del>`
  }
  return html
}

/** The length of the longest common subsequence of `before` from `i` on and `after` from `j` on. */
export function commonLengths<T>(before: readonly T[], after: readonly T[]): (i: number, j: number) => number {
  const width = after.length + 1
  const table = new Uint32Array((before.length + 1) * width)
  const at = (i: number, j: number) => table[i * width + j] ?? 0
  for (let i = before.length - 1; i >= 0; i--)
    for (let j = after.length - 1; j >= 0; j--)
      table[i * width + j] = before[i] === after[j] ? at(i + 1, j + 1) + 1 : Math.max(at(i + 1, j), at(i, j + 1))
  return at
}
