import { idOf, recordSummaryTabs } from '../../../base/note_export/record_summary_tabs.ts'
import { computed, reactive } from 'vue'
import type { NoteListRecord } from '../../../base/model/note_model.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { coreApi } from '../clients/core_api.ts'
import type { ExportFormat } from '../main_config/main.config.ts'
import { getShell } from '../page_shell.ts'
import { DoneMessage } from '../reset_message.ts'
import {
  hasRecordTranscript,
  orderSelectedModules,
  readRecordSummaryTab,
  recordExportOptions,
  recordPageCards,
  recordSummaryOptions,
} from './record_export_content.ts'

export interface ExportOptions {
  /** JSON text of the chosen modules' keys. */
  readonly modules: string
  readonly params: {
    /** Page indexes joined by ",". */
    readonly pages?: string
    readonly summaryTabIds: readonly string[]
  }
}

/** What was exported last, by note and format. */
export type LastChoices = Map<string, { readonly modules: readonly string[]; readonly pages: readonly number[] }>

type ExportFile = (format: ExportFormat['value'], options: ExportOptions) => void

/** Which parts of a recording go into the export. */
export function useRecordExportContent(
  exportFile: ExportFile,
  lastChoices?: LastChoices,
  getNoteDetail: typeof coreApi.getNoteDetail = coreApi.getNoteDetail,
) {
  const state = reactive({
    format: undefined as ExportFormat['value'] | undefined,
    noteId: '',
    content: undefined as unknown,
    modules: [] as readonly string[],
    selectedPages: [] as readonly number[],
    isContentOpen: false,
    isPageRangeOpen: false,
  })

  const basepath = computed(() => {
    const shell = getShell()
    return state.noteId ? shell.cacheJoin([shell.cachePath, 'data', storag.getUserId(), state.noteId, 'res']) : ''
  })
  const pageCards = computed(() => recordPageCards(state.content))
  const summaries = computed(() => {
    const tabs = recordSummaryTabs(state.content)
    const shell = getShell()
    const texts = tabs.map((tab) => [idOf(tab), readRecordSummaryTab(tab, basepath.value, shell)] as const)
    return recordSummaryOptions(tabs, new Map(texts))
  })
  const options = computed(() =>
    recordExportOptions(pageCards.value.length > 0, hasRecordTranscript(state.content), summaries.value),
  )
  const withPages = computed(() => state.modules.includes('handwrite'))
  const confirmDisabled = computed(() => !state.modules.length || (withPages.value && state.selectedPages.length === 0))
  const pageRangeText = computed(() => {
    const pages = pageCards.value
    const isWhole = pages.length > 0 && pages.every(({ pageIndex }) => state.selectedPages.includes(pageIndex))
    return isWhole ? '全部' : '部分'
  })

  /** Answers whether there is anything to choose from. */
  async function open(format: ExportFormat['value'], note: Partial<NoteListRecord>): Promise<boolean> {
    state.format = format
    const answer = await getNoteDetail(note.noteId ?? '')
    if (answer.code !== 200 || !answer.data?.note) {
      DoneMessage.error(answer.msg || '获取笔记详情失败')
      return false
    }
    state.noteId = note.noteId ?? ''
    state.content = answer.data.note.content
    const last = lastChoices?.get(`${state.noteId}_${format}`)
    const keys = options.value.map(({ key }) => key)
    state.modules = stillOffered(last?.modules, keys)
    choosePages(stillOffered(last?.pages, allPages()))
    if (!options.value.length) {
      DoneMessage.warning('当前笔记无可导出内容')
      return false
    }
    state.isContentOpen = true
    return true
  }

  function toggle(key: string): void {
    if (state.modules.includes(key)) {
      state.modules = state.modules.filter((one) => one !== key)
      return
    }
    state.modules = [...state.modules, key]
    if (key === 'handwrite' && !state.selectedPages.length) choosePages(allPages())
  }

  function openPageRange(): void {
    if (withPages.value) state.isPageRangeOpen = true
  }

  function choosePages(pages: readonly number[]): void {
    state.selectedPages = [...pages]
  }

  function allPages(): readonly number[] {
    return pageCards.value.map(({ pageIndex }) => pageIndex)
  }

  function confirm(): void {
    if (confirmDisabled.value || !state.format) return
    const modules = orderSelectedModules(options.value, state.modules)
    const pages = withPages.value ? state.selectedPages.toSorted((a, b) => a - b).join(',') : ''
    const chosen = summaries.value.filter(({ key }) => modules.includes(key))
    lastChoices?.set(`${state.noteId}_${state.format}`, { modules: state.modules, pages: state.selectedPages })
    state.isContentOpen = false
    exportFile(state.format, {
      modules: JSON.stringify(modules),
      params: { ...(pages ? { pages } : {}), summaryTabIds: chosen.map(({ tabId }) => tabId) },
    })
  }

  return {
    state,
    basepath,
    pageCards,
    options,
    confirmDisabled,
    pageRangeText,
    open,
    toggle,
    openPageRange,
    choosePages,
    confirm,
  }
}

/** Everything when nothing of the choice is left. */
function stillOffered<T>(chosen: readonly T[] | undefined, offered: readonly T[]): readonly T[] {
  const left = offered.filter((one) => chosen?.includes(one))
  return left.length ? left : offered
}
