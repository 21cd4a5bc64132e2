import type { BlockView } from './block_view.ts'
import { isSameWord, type Block } from './blocks.ts'
import { findParagraph, type Caret } from './span_helpers.ts'

/**
 * While an input method composes, the browser writes where it likes: into the neighbouring word, or between the words.
 * Call this when it begins; the returned function puts the finished text into the word that held the caret.
 */
export function beginComposition(view: BlockView, caret: Caret): (text: string) => Caret | null {
  const shown = view.shown()
  const paragraph = findParagraph(caret.span)
  const blockIndex = shown.findIndex(({ element }) => element === paragraph)
  const wordIndex = [...(paragraph?.childNodes ?? [])].indexOf(caret.span)
  const before = shown.map(({ block }) => block)

  return (text) => {
    const block = before[blockIndex]
    const word = block?.kind === 'paragraph' && block.words[wordIndex]
    if (!word) return null
    const composed = word.text.slice(0, caret.offset) + text + word.text.slice(caret.offset)
    const wanted = { ...block, words: block.words.with(wordIndex, { ...word, text: composed }) }

    const now = view.blocks()[blockIndex]
    view.restore(before.with(blockIndex, now && hasSameWords(now, wanted) ? now : wanted))
    const span = view.shown()[blockIndex]?.element.children[wordIndex]
    return span ? { span, offset: caret.offset + text.length } : null
  }
}

const hasSameWords = (a: Block, b: Block): boolean =>
  a.kind === 'paragraph' &&
  b.kind === 'paragraph' &&
  a.words.length === b.words.length &&
  a.words.every((word, index) => isSameWord(word, b.words[index] ?? word))
