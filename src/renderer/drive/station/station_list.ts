/** What the file station shows. */
import { reactive, ref, shallowRef, watch } from 'vue'
import { onceDone } from '../../../base/async.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { unsentText } from '../../shared/unsent_text.ts'
import { ITEM_MODE, ITEM_STATUS, type FileStationItem, type StoredStationItem } from './file_station_item.ts'
import { fileStationStore } from './file_station_store.ts'

/** All records, the newest first; a change replaces the list. */
export const fileStationList = shallowRef<readonly StoredStationItem[]>([])

/** What no record stores: how far a transfer is, and when its file has last changed. */
export const transferViews = reactive(new Map<number, { readonly progress?: number; readonly t?: number }>())

const unsent = unsentText('station')
/** The text in the input box. One that could not be sent comes back to it. */
export const draft = ref(unsent.read())
watch(draft, unsent.keep)
/** The names that texts in the box already have in the cloud, if it has them. */
export const returnedNames = new Map<string, string>()

/** Where received files lie. */
export const fileStationFolder = (): string => shell.cacheJoin([docuTransfer.docuPath(), storag.getUserId()])

export const initFileStationStore = onceDone(async (): Promise<void> => {
  await fileStationStore.init()
  await reloadFileStationList()
  const interrupted = fileStationList.value.filter(wasUnderWay)
  for (const { id } of interrupted) await fileStationStore.updateStatus(id, ITEM_STATUS.FAILED)
  if (interrupted.length) await reloadFileStationList()
})

/** Transfers end with the program; what it left can be tried again. Received files may wait for as long as they like. */
const wasUnderWay = ({ status, mode }: StoredStationItem): boolean =>
  status === ITEM_STATUS.REQUESTED ||
  status === ITEM_STATUS.RUNNING ||
  (status === ITEM_STATUS.WAITING && mode === ITEM_MODE.UPLOAD)

export async function reloadFileStationList(): Promise<void> {
  fileStationList.value = await fileStationStore.getAll()
}

/** Adds what the cloud has: since the last time, or with `full` all of it. */
export async function syncFileStationList(full = false): Promise<void> {
  await fileStationStore.mergeRemoteDB(storag.getUserId(), full, reloadFileStationList)
  await reloadFileStationList()
}

/** On the screen at once, and not stored. */
export function showItemFields(id: number, fields: FileStationItem): void {
  fileStationList.value = fileStationList.value.map((item) => (item.id === id ? { ...item, ...fields } : item))
}

export const itemById = (id: number): StoredStationItem | undefined =>
  fileStationList.value.find((item) => item.id === id)
