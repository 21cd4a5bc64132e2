import type { BookObject } from '../types.ts'

/** Finds places of the book by the share of its words before them. In a book of pictures all chapters count alike. */
export function bookByWords(words: readonly number[], useSubChapter: boolean): BookObject {
  const before = [0]
  const hasWords = words.some(Boolean)
  for (const count of words) before.push((before.at(-1) ?? 0) + (hasWords ? count : 1))
  const total = before.at(-1) || 1
  return {
    getUseSubChapter: () => useSubChapter,
    getIndexProgress: (index) => (before[Math.min(Math.max(0, index), words.length)] ?? 0) / total,
    getProgressIndex(fraction) {
      if (!words.length) return Number.NaN
      const index = before.findLastIndex((count) => count / total <= fraction)
      return Math.min(Math.max(0, index), words.length - 1)
    },
  }
}
