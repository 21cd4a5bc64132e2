import { type FunctionalComponent, h } from 'vue'
import './dialogs.css'

const words = new Intl.Segmenter('zh', { granularity: 'word' })

/** A message whose lines end between words. The browser would break a Chinese line anywhere. */
export const WholeWords: FunctionalComponent<{ text: string }> = ({ text }) => {
  const parts = [...words.segment(text)]
  const isBreak = (at: number) => parts[at - 1]?.isWordLike && parts[at]?.isWordLike
  return h(
    'span',
    { class: 'whole-words' },
    parts.flatMap(({ segment }, at) => (isBreak(at) ? [h('wbr'), segment] : segment)),
  )
}
WholeWords.props = ['text']
