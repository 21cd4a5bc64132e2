import { onScopeDispose, shallowReactive } from 'vue'
import type { SearchResultPage } from '../../../base/core_events.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { escapeKeyword } from '../../../base/search_keyword.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { noteListState } from '../state/list_values.ts'
import { isSearchHit, type SearchHit } from './search_hits.ts'

/** Quick typing asks once; the first hits are still on the screen within 300 ms of the last letter. */
const TYPING_MS = 120
/** Hits come five at a time, up to thousands; the list is drawn again at most this often. */
const DRAW_MS = 100
/** How long the hits of the last word stay while the new one has none. */
const KEEP_MS = 200
const ALL_ENDED = 31

/** The search over everything. The core finds page after page, and is asked for the next one after each. */
export function useSearch() {
  const search = shallowReactive({
    keyword: '',
    resultList: [] as readonly SearchHit[],
    isSearching: false,
    /** The list still shows what was found for another word. */
    isListOld: false,
  })
  let found: SearchHit[] = []
  /** The first page of the last search is still to come; whatever comes before it belongs to an earlier one. */
  let isAwaitingStart = false
  let typingTimer: number | undefined
  let drawTimer: number | undefined

  function type(keyword: string): void {
    search.keyword = keyword
    search.isListOld = true
    window.clearTimeout(typingTimer)
    // an emptied box shows everything again at once
    if (!keyword) return start()
    search.isSearching = true
    typingTimer = window.setTimeout(start, TYPING_MS)
  }

  function start(): void {
    const { keyword } = search
    window.clearTimeout(typingTimer)
    appStore.updateGlobalSearchKey(escapeKeyword(keyword))
    found = []
    search.isListOld = true
    isAwaitingStart = search.isSearching = !!keyword
    if (!keyword) return draw()
    // what stands there goes when the first hits come, a moment later; a blank in between would flicker
    window.clearTimeout(drawTimer)
    drawTimer = window.setTimeout(draw, KEEP_MS)
    reportNoteEvent('note_search')
    const { type: orderType, order: ascType } = noteListState.noteListFilter
    ipcClient.send('start_search', { keyword, orderType, ascType })
  }

  function receive(page: SearchResultPage): void {
    const { keyword, isSearching } = search
    // the last page carries the keyword as it was typed, all others the escaped one
    const isOurs = page.keyword === keyword || page.keyword === escapeKeyword(keyword)
    if (!isSearching || !isOurs || (isAwaitingStart && !page.isStart)) return
    if (page.isStart) found = []
    isAwaitingStart = false
    found.push(...page.data.filter(isSearchHit))
    if (page.endFlag === ALL_ENDED) search.isSearching = false
    else ipcClient.send('search_next')
    const areFirst = found.length > 0 && (search.isListOld || !search.resultList.length)
    if (areFirst || !search.isSearching) draw()
    else drawTimer ??= window.setTimeout(draw, DRAW_MS)
  }

  function draw(): void {
    window.clearTimeout(drawTimer)
    drawTimer = undefined
    search.isListOld = false
    if (found.length || search.resultList.length) search.resultList = [...found]
  }

  const subscriptions = [
    ipcClient.listen('search_note_result', receive),
    // a core that has started anew knows nothing of the search
    shell.on('bridge:changed', (_record, { port }) => {
      if (port !== undefined && search.isSearching) start()
    }),
  ]
  onScopeDispose(() => {
    for (const end of subscriptions) end()
    window.clearTimeout(typingTimer)
    window.clearTimeout(drawTimer)
  })

  return { search, type, start }
}
