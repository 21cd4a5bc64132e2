/** Which pictures the preview can turn through, for each place that it is opened from. */
import { NOTE_TYPE } from '../../../base/constants.ts'
import { bareName, isBareName } from '../../../base/outside_names.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { normalizeObjectName } from '../../shared/clients/web_api.ts'
import { getShell } from '../../shared/page_shell.ts'
import { imageCloudApi } from '../cloud_apis.ts'
import { thumbnailAddress } from '../cloud_objects.ts'
import { type FileStationItem, isPictureExtension, localFileOf, typeOfItem } from '../station/file_station_item.ts'
import { fileStationStore } from '../station/file_station_store.ts'
import { isFileHere } from '../../shared/local_files.ts'

export const PreviewMode = {
  CLOUD: 'cloud',
  STATION: 'docu',
  LOCAL: 'local',
  COMPLEX: NOTE_TYPE.COMPLEX,
  RICH: NOTE_TYPE.RICH,
  MIXTURE: NOTE_TYPE.MIXTURE,
} as const

export const isOfNote = (mode: string): boolean =>
  mode === PreviewMode.COMPLEX || mode === PreviewMode.RICH || mode === PreviewMode.MIXTURE

export interface PreviewRequest {
  readonly type: string
  /** The picture to show first. */
  readonly id: string
  readonly noteId: string
  readonly pageIndex: number
  readonly filepath: string
  readonly fileName: string
}

export interface PreviewItem {
  readonly id: string
  readonly name: string
  /** Shown first, and in the strip. */
  readonly thumbnail: string
  /** Where the whole picture lies, or will lie once it is fetched; empty for a name that leads elsewhere. */
  readonly filepath: string
  /** Of a picture in the cloud drive. */
  readonly objectName?: string
}

/** Nothing when the list could not be read. */
export async function readPictures(request: PreviewRequest): Promise<PreviewItem[] | undefined> {
  switch (request.type) {
    case PreviewMode.CLOUD:
      return cloudPictures()
    case PreviewMode.STATION:
      return stationPictures()
    case PreviewMode.LOCAL:
      return [await localPicture(request)]
    default:
      return notePictures(request)
  }
}

async function cloudPictures(): Promise<PreviewItem[] | undefined> {
  const userId = storag.getUserId()
  const reply = await imageCloudApi.getPicList(userId)
  if (!isCloudSuccess(reply)) return undefined
  const pictures = (reply.data.data?.list ?? []).map(({ id, picName, url, thumbnail }) => {
    const objectName = normalizeObjectName(url, 'image')
    const filepath = isBareName(objectName)
      ? shell.cacheJoin([shell.cachePath, 'data', userId, 'images', objectName])
      : ''
    return { id: String(id), name: picName, objectName, thumbnail: thumbnailAddress(thumbnail), filepath }
  })
  const isHere = await existing(pictures)
  return pictures.map((one) => (isHere(one) ? { ...one, thumbnail: fileAddress(one.filepath) } : one))
}

async function stationPictures(): Promise<PreviewItem[]> {
  await fileStationStore.init()
  const folder = shell.cacheJoin([getShell<'preview_api'>().docuPath(), storag.getUserId()])
  // a picture from WeChat that was saved to the drive has a second record, which the station does not show either
  const shown = (await fileStationStore.getAll()).toReversed().filter(({ isSave }) => isSave !== false)
  const items = shown.filter((item) => isPictureExtension(typeOfItem(item)))
  // a received file may still lie where its record says although its name has changed since
  const own = items.map((item) => pictureAt(item, item.filepath ?? ''))
  const isOwnHere = await existing(own)
  const pictures = own.map((one, i) =>
    isOwnHere(one) ? one : pictureAt(items[i], localFileOf(items[i] ?? {}, folder)),
  )
  return pictures.filter(await existing(pictures))
}

const pictureAt = (item: FileStationItem | undefined, filepath: string): PreviewItem => ({
  id: String(item?.id),
  name: item?.name ?? '',
  thumbnail: filepath && fileAddress(filepath),
  filepath,
})

async function localPicture({ id, filepath, fileName }: PreviewRequest): Promise<PreviewItem> {
  const path = (filepath || id).trim()
  const name = (fileName || shell.basename(path) || '图片').trim()
  return { id: id || path, name, thumbnail: (await isFileHere(path)) ? fileAddress(path) : '', filepath: path }
}

async function notePictures({ type, id, noteId, pageIndex }: PreviewRequest): Promise<PreviewItem[]> {
  const { code, data } = await coreApi.getNoteImages(noteId, type, pageIndex)
  const names = code === 200 ? (data ?? []).filter(isBareName) : []
  const folder = noteFolder(noteId)
  const pictures = [...new Set([...names, id].filter(isBareName))].map((name) => {
    const filepath = shell.cacheJoin([folder, name])
    return { id: name, name, thumbnail: fileAddress(filepath), filepath }
  })
  const isHere = await existing(pictures)
  return (
    pictures
      // the picture that was asked for may have come into the note a moment ago
      .filter((one) => names.includes(one.name) || isHere(one))
      .map((one) => (isHere(one) ? one : { ...one, thumbnail: '' }))
  )
}

function noteFolder(noteId: string): string {
  return shell.cacheJoin([shell.cachePath, 'data', storag.getUserId(), bareName(noteId), 'res'])
}

/** One question for all files: each of its own would hold the page for milliseconds. */
async function existing(pictures: readonly PreviewItem[]): Promise<(picture: PreviewItem) => boolean> {
  const paths = [...new Set(pictures.map(({ filepath }) => filepath).filter(Boolean))]
  const times = await shell.fileTimes(paths)
  const found = new Set(paths.filter((_path, i) => times[i]))
  return ({ filepath }) => found.has(filepath)
}
