import { type FunctionalComponent, h } from 'vue'
import { appStore } from '../../shared/store/app_store.ts'
import { markKeyword, type Shortening } from './mark_keyword.ts'

interface Props {
  readonly text: string | undefined
  readonly shortening?: Shortening
}

/** A stored text in which the words of the last search are marked. */
export const KeywordText: FunctionalComponent<Props> = ({ text = '', shortening }) => {
  return markKeyword(text, appStore.globalSearchKey, shortening).map((piece) =>
    piece.isHit ? h('span', { class: 'ai-keyword' }, piece.text) : piece.text,
  )
}
KeywordText.props = ['text', 'shortening']
