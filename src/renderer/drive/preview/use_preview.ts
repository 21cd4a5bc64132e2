import { computed, nextTick, reactive, shallowRef } from 'vue'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { addressPath, fileAddress } from '../../../base/utils/path_text.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { downloadAddress } from '../../shared/clients/object_addresses.ts'
import type { ZoomController } from '../../shared/controls/zoom_controller.ts'
import { isOfNote, type PreviewItem, PreviewMode, type PreviewRequest, readPictures } from './preview_lists.ts'
import { isFileHere } from '../../shared/local_files.ts'

const STRIP_SIZE = 5

export type Preview = ReturnType<typeof usePreview>

/** The pictures to turn through, the one that is shown, and the strip below. `zoom` holds the picture's element. */
export function usePreview(zoom: () => ZoomController | undefined, isLoadable = canLoad) {
  const list = shallowRef<readonly PreviewItem[]>([])
  const state = reactive({
    mode: '',
    index: 0,
    /** What the picture's element shows now. */
    source: '',
    /** False while the picture's new size is not known, since it would jump. */
    isReady: false,
    stripPage: 0,
    isStripOpen: false,
    hasStrip: false,
  })
  const current = computed(() => list.value[state.index])
  const pageCount = computed(() => Math.ceil(list.value.length / STRIP_SIZE))
  const strip = computed(() => {
    const first = state.stripPage * STRIP_SIZE
    return list.value.slice(first, first + STRIP_SIZE).map((item, i) => ({ item, index: first + i }))
  })
  let requests = 0
  let loads = 0

  async function open(record: unknown): Promise<void> {
    const own = ++requests
    const request = readRequest(record)
    if (request.type !== state.mode) setList([])
    state.mode = request.type
    const found = await readPictures(request).catch((error: unknown) => {
      shell.logger.error('[preview] the pictures were not listed', errorMessage(error))
    })
    if (own !== requests) return
    if (found) setList(found)
    await show(
      Math.max(
        0,
        list.value.findIndex(({ id }) => id === request.id),
      ),
    )
  }

  function setList(pictures: readonly PreviewItem[]): void {
    list.value = pictures
    state.hasStrip ||= pictures.length > 1
    if (pictures.length) return
    loads++
    Object.assign(state, { index: 0, stripPage: 0, source: '', isReady: false })
  }

  /** A newer call wins, however late the earlier one's picture arrives. */
  async function show(index: number): Promise<void> {
    const item = list.value[index]
    if (!item) return
    const own = ++loads
    const isLatest = () => own === loads
    Object.assign(state, { index, stripPage: Math.floor(index / STRIP_SIZE) })
    if (state.mode !== PreviewMode.CLOUD && item.thumbnail) display(item.thumbnail)
    const whole = await findWhole(item).catch((error: unknown) => {
      shell.logger.error('图片预览获取原图失败', errorMessage(error))
      return ''
    })
    for (const source of new Set([whole, list.value[index]?.thumbnail, item.thumbnail])) {
      if (!isLatest()) return
      if (!source || !(await isLoadable(source))) continue
      if (isLatest()) display(source)
      return
    }
  }

  async function findWhole(item: PreviewItem): Promise<string> {
    if (await isFileHere(item.filepath)) return fileAddress(item.filepath)
    if (state.mode !== PreviewMode.CLOUD || !item.filepath || !item.objectName) return ''
    const download_url = await downloadAddress(storag.getUserId(), 'image', item.objectName)
    await shell.downloadFile({ download_url, filepath: item.filepath })
    const thumbnail = fileAddress(item.filepath)
    list.value = list.value.map((one) => (one.filepath === item.filepath ? { ...one, thumbnail } : one))
    return thumbnail
  }

  function display(source: string): void {
    if (source === state.source) void fit()
    else Object.assign(state, { source, isReady: false })
  }

  /** Takes the picture back to its first size and place, once it has one. */
  async function fit(): Promise<void> {
    state.isReady = false
    await nextTick()
    zoom()?.reset()
    requestAnimationFrame(() => (state.isReady = true))
  }

  const turnStrip = (step: number) => {
    state.stripPage = Math.min(pageCount.value - 1, Math.max(0, state.stripPage + step))
  }

  return { list, state, current, strip, pageCount, open, show, fit, turnStrip }
}

/** Notes name a picture by its file's address. */
function readRequest(record: unknown): PreviewRequest {
  const fields = fieldsOf(record)
  const text = (name: string) => {
    const value = fields[name]
    return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
  }
  const type = text('type')
  const id = text('id')
  return {
    type,
    id: isOfNote(type) ? fileNameOf(id) : id,
    noteId: text('noteId'),
    pageIndex: Number(fields['pageIndex']) || 0,
    filepath: text('filepath'),
    fileName: text('fileName'),
  }
}

const fileNameOf = (address: string): string =>
  (/^https?:/i.test(address) ? decodeURIComponent(new URL(address).pathname) : (addressPath(address) ?? address))
    .split('/')
    .at(-1) ?? ''

async function canLoad(source: string): Promise<boolean> {
  const image = new Image()
  image.src = source
  return image.decode().then(
    () => true,
    () => false,
  )
}
