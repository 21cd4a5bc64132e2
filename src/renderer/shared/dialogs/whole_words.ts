import { type FunctionalComponent, h } from 'vue'
import './dialogs.css'

/** Made with the first message: it reads the browser's dictionary, which would hold each window's start for 20 ms. */
let words: Intl.Segmenter | undefined

/** A message whose lines end between words. The browser would break a Chinese line anywhere. */
export const WholeWords: FunctionalComponent<{ text: string }> = ({ text }) => {
  words ??= new Intl.Segmenter('zh', { granularity: 'word' })
  const parts = [...words.segment(text)]
  const isBreak = (at: number) => parts[at - 1]?.isWordLike && parts[at]?.isWordLike
  return h(
    'span',
    { class: 'whole-words' },
    parts.flatMap(({ segment }, at) => (isBreak(at) ? [h('wbr'), segment] : segment)),
  )
}
WholeWords.props = ['text']
