import { computed, onMounted, onUnmounted, reactive, shallowRef } from 'vue'
import { Constants } from '../../../base/constants.ts'
import type { CloudChange } from '../../../base/page_notices.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { bindSyncModuleAction, SYNC_MODULE, unbindSyncModuleAction } from '../../shared/sync/sync_registry.ts'
import { unchooseHidden } from '../../shared/unchoose_hidden.ts'
import { type CloudFile, type CloudId, fileCloudApi } from '../cloud_apis.ts'
import { readDownloadedFiles } from '../downloaded_files.ts'
import { DOCUMENT_KINDS, PICTURE_KINDS } from '../file_rules.ts'

export interface Sort {
  readonly field: 'fileSize' | 'updateTime'
  readonly order: 'ascending' | 'descending'
}

const VIEWS: Readonly<Record<string, { readonly listType: string; readonly kinds: readonly string[] }>> = {
  all: { listType: '', kinds: [...DOCUMENT_KINDS, ...PICTURE_KINDS] },
  office: { listType: 'office', kinds: Constants.officeReg },
  ebook: { listType: 'ebook', kinds: Constants.ebookReg },
  image: { listType: 'image', kinds: PICTURE_KINDS },
}

export type FileList = ReturnType<typeof useFileList>

/** One page of the drive's rows, kept current with what other windows do. Without a size, the page has what the window shows. */
export function useFileList(fileType: string, fixedPageSize?: number) {
  const pageSizeNow = () => fixedPageSize ?? (shell.isMaximized() ? 18 : 10)
  const view = VIEWS[fileType] ?? { listType: '', kinds: [] }
  const rows = shallowRef<readonly CloudFile[]>([])
  const downloadedIds = shallowRef<ReadonlySet<string>>(new Set())
  const state = reactive({
    dirId: '' as CloudId,
    dirName: '',
    search: '',
    sort: { field: 'updateTime', order: 'descending' } as Sort,
    page: 1,
    pageSize: pageSizeNow(),
    total: 0,
    isLoading: true,
    isNetworkError: false,
    markedIds: [] as CloudId[],
  })
  const selection = computed(() => rows.value.filter(({ fileId }) => state.markedIds.includes(fileId)))
  unchooseHidden({
    chosen: () => state.markedIds,
    shown: () => rows.value.map(({ fileId }) => fileId),
    choose: (ids) => (state.markedIds = [...ids]),
  })
  let generation = 0

  /** Only the latest load counts. One that fails leaves the rows alone. */
  async function load(): Promise<void> {
    const own = ++generation
    const { page, pageSize, dirId, search, sort } = state
    const reply = await fileCloudApi
      .getCloudFileList(appStore.userId, page - 1, pageSize, view.listType, dirId, search, sort.field, sort.order)
      .catch((error: unknown) => shell.logger.error(`在全部文件中${fileType}类型文件获取出错，原因是`, error))
    if (own !== generation) return
    state.isLoading = false
    state.isNetworkError = !reply || !isCloudSuccess(reply)
    if (!reply || state.isNetworkError) return DoneMessage.error(reply ? '数据加载失败' : '数据加载异常')
    rows.value = reply.data.data?.list ?? []
    state.total = reply.data.data?.total ?? 0
    if (page > 1 && !rows.value.length) await reset()
  }

  /** From the first page, with these changes. */
  function reset(changes: Partial<typeof state> = {}): Promise<void> {
    Object.assign(state, { page: 1, markedIds: [], ...changes })
    return load()
  }

  function openDir(row?: CloudFile): Promise<void> {
    rows.value = []
    const folder = { dirId: row?.fileId || row?.dirId || '', dirName: row?.dirName || row?.fileName || '' }
    return reset({ ...folder, total: 0, isLoading: true, ...(row && { search: '' }) })
  }

  /** The first row in view stays in view. */
  function followWindowSize(): void {
    const pageSize = pageSizeNow()
    if (pageSize === state.pageSize) return
    Object.assign(state, { pageSize, page: Math.floor(((state.page - 1) * state.pageSize) / pageSize) + 1 })
    void load()
  }

  function readMarks(): void {
    downloadedIds.value = new Set(readDownloadedFiles(appStore.userId).map(({ fileId }) => String(fileId)))
  }

  function followChange(type: CloudChange | undefined): void {
    if (type === 'rename') return void load()
    if (type === 'delete' || type === 'upload') tellDone(type === 'delete' ? '删除成功' : '上传成功')
    void reset()
    shell.send('notify_main', { what: 'updateCloudStorage' })
    void appStore.getStorage()
  }

  const onOnline = () => void reset()
  const stops = [
    shell.on('resize', followWindowSize),
    shell.on('notify_cloud', (_record, notice) => {
      if ('what' in notice) void appStore.getStorage()
      else if (notice.event === 'update_file_msg') followChange(notice.data?.type)
      else if (notice.event === 'download_done') {
        readMarks()
        tellDone('下载完成')
      }
    }),
  ]
  onMounted(() => {
    bindSyncModuleAction(SYNC_MODULE.CLOUD, () => reset())
    window.addEventListener('online', onOnline)
    void load()
    void appStore.getStorage()
    readMarks()
  })
  onUnmounted(() => {
    generation++
    unbindSyncModuleAction(SYNC_MODULE.CLOUD)
    window.removeEventListener('online', onOnline)
    for (const stop of stops) stop()
  })

  return { view, state, rows, selection, downloadedIds, load, reset, openDir, readMarks }
}

/** Leaves a report of failures standing; the same words several times are one notice. */
const tellDone = (message: string) => DoneMessage.success({ message, grouping: true }, false)
