import { type FunctionalComponent, h } from 'vue'
import { appStore } from '../../shared/store/app_store.ts'
import { markKeyword, type Shortening } from './mark_keyword.ts'

interface Props {
  readonly text: string | undefined
  readonly shortening?: Shortening
}

/** A stored text in which the word of the last search is marked. */
export const KeywordText: FunctionalComponent<Props> = ({ text = '', shortening }) => {
  const { before, hit, after } = markKeyword(text, appStore.globalSearchKey, shortening)
  return hit ? [before, h('span', { class: 'ai-keyword' }, hit), after] : before
}
KeywordText.props = ['text', 'shortening']
