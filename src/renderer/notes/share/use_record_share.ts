import { idOf, recordSummaryTabs } from '../../../base/note_export/record_summary_tabs.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { computed, ref, shallowRef } from 'vue'
import {
  readRecordSummaryTab,
  recordPageCards,
  recordSummaryOptions,
} from '../../shared/dialogs/record_export_content.ts'
import { noteResPath } from '../note_resources.ts'
import { noteListState } from '../state/list_values.ts'
import { drawAccessCode, keptChoice, shareContentOptions, shareOptionsOf, VALIDITIES } from './record_share.ts'
import { requestShareLink, type ShareLink } from './share_link.ts'

/** What of the open recording is shared, and how. */
export function useRecordShare() {
  const content = computed(() => parseJsonOrObject(noteListState.currentNoteDetail?.content))
  const basepath = computed(() => noteResPath(noteListState.noteId))
  const summaries = shallowRef(summariesOf(content.value, basepath.value))
  const readSummaries = () => void (summaries.value = summariesOf(content.value, basepath.value))
  const options = computed(() => shareContentOptions(content.value, summaries.value))
  const pageCards = computed(() => recordPageCards(content.value))

  const chosenKeys = shallowRef<readonly string[]>()
  const chosenPages = shallowRef<readonly number[]>()
  const offeredKeys = computed(() => options.value.map(({ key }) => key))
  const keys = computed(() => keptChoice(chosenKeys.value, offeredKeys.value))
  const offeredPages = computed(() => pageCards.value.map(({ pageIndex }) => pageIndex))
  const pages = computed(() => keptChoice(chosenPages.value, offeredPages.value))
  const needsCode = ref(false)
  const validity = shallowRef<(typeof VALIDITIES)[number]>(VALIDITIES[1])
  const isBusy = ref(false)
  const result = shallowRef<ShareLink & { validity: string }>()

  function toggle(key: string): void {
    chosenKeys.value = keys.value.includes(key) ? keys.value.filter((one) => one !== key) : [...keys.value, key]
  }

  async function getLink(): Promise<void> {
    readSummaries()
    const chosen = options.value.filter(({ key }) => keys.value.includes(key))
    if (!chosen.length || isBusy.value) return
    const [code, { days, label }] = [needsCode.value ? drawAccessCode() : '', validity.value]
    isBusy.value = true
    const link = await requestShareLink(shareOptionsOf({ content: chosen, pages: pages.value, days, code }))
    isBusy.value = false
    result.value = link && { url: link.url, code: code && (link.code || code), validity: label }
  }

  const settings = { options, keys, pageCards, pages, chosenPages, needsCode, validity }
  return { ...settings, isBusy, result, readSummaries, toggle, getLink }
}

/** Reads their files. Of two tabs with one id the first counts. */
function summariesOf(content: unknown, folder: string) {
  const tabs = recordSummaryTabs(content)
  const texts = tabs.toReversed().map((tab) => [idOf(tab), readRecordSummaryTab(tab, folder, shell)] as const)
  return recordSummaryOptions(tabs, new Map(texts))
}
