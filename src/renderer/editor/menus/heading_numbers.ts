import { isNumberedHeading } from '../model/headings.ts'

const MARK = 'samp[contenteditable="false"]'

/** "1." for the first rank, "1.2" below it. Headings without a number begin a new count below themselves. */
export function numberHeadings(root: Element): void {
  const counts: number[] = []
  for (const heading of root.querySelectorAll('h1,h2,h3')) {
    const level = Number(heading.tagName[1])
    counts.length = Math.min(counts.length, level)
    if (!isNumberedHeading(heading)) {
      counts.length = Math.min(counts.length, level - 1)
      continue
    }
    while (counts.length < level) counts.push(0)
    counts[level - 1] = (counts[level - 1] ?? 0) + 1
    const parts = counts.filter((count) => count > 0)
    const text = parts.length === 1 ? `${parts[0]}.` : parts.join('.')
    const mark = heading.querySelector(MARK)
    // What is typed at the very start of the line stands behind the number.
    if (mark && !heading.textContent.replace(/^[\u200B\uFEFF]+/, '').startsWith(mark.textContent)) heading.prepend(mark)
    if (mark && mark.textContent !== text) mark.textContent = text
  }
}
