import type { CoreAnswer } from '../../../base/core_routes.ts'
import { isNoteResource } from '../../../base/note_resource.ts'
import { isBareName } from '../../../base/outside_names.ts'
import storag from '../../../base/utils/storage_utils.ts'
import type { StoredImage } from '../../editor/types.ts'
import type { FusionHostMembers } from '../../fusion/host_api.ts'
import type { AttachmentMiss } from '../../fusion/types.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { webapi } from '../../shared/clients/web_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import {
  copyPictureFile,
  fetchPicture,
  pathOfDropped,
  pictureRefusal,
  withClipboardPicture,
  withPictureFile,
} from '../editor_host/picture_files.ts'
import { pictureSource } from '../editor_host/picture_note.ts'
import { isOwnPicture, noteResPath } from '../note_resources.ts'
import { filesOf } from '../open/conflict_copy.ts'
import { showStored } from '../open/drafts.ts'
import { noteContent, PageInfoModule } from './page_info.ts'
import { queueEdits, saveSoon } from './page_saving.ts'

/** Pictures on their way into the text of a page. */

const TYPES = ['jpg', 'png', 'jpe', 'jpeg']
const MAX_WIDTH_PX = 1620
const NO_PICTURE: StoredImage = { imagePath: '', objectName: '' }

interface Target {
  readonly noteId: string
  readonly index: number
  /** The editor still shows this page. */
  readonly isCurrent: () => boolean
}

export const pictureApi = {
  pickImage: () => void pickImage().catch(reportFailure),
  addImageFromFile: (file) => store(currentTarget(), pathOfDropped(file)),
  async addImageFromWeb(address) {
    const target = currentTarget()
    const data = await fetchPicture(address)
    if (!data) return NO_PICTURE
    const use = (path: string) => store(target, path)
    return asPagePicture(data)
      .then(({ bytes, extension }) => withPictureFile(bytes, extension, use))
      .catch(reportFailure)
  },
  async addImageFromPaste(dataUrl) {
    const target = currentTarget()
    return (await withClipboardPicture(dataUrl, (path) => store(target, path)).catch(reportFailure)) ?? NO_PICTURE
  },
  async addImgFile(path, name): Promise<CoreAnswer<StoredImage>> {
    // The clipboard names the file, and any page can write the clipboard.
    if (!isBareName(name) || !isNoteResource(path, noteResPath('any'))) return { code: -1, msg: '图片不在笔记中' }
    const data = await store(currentTarget(), path, name)
    return data.imagePath ? { code: 200, msg: '', data } : { code: -1, msg: '图片插入失败，请重试' }
  },
  getResPath() {
    const target = currentTarget()
    return target ? noteResPath(target.noteId) : ''
  },
  isOwnPicture,
  writeClipboardImage: copyPictureFile,
  rorateImage,
  previewImage(name) {
    const target = currentTarget()
    void queueEdits()
    const source = target && noteContent.value.pages[target.index]?.attachmentSrc?.[name]
    if (source) main.previewImageMixture(target.noteId, source, target.index)
  },
} satisfies Partial<FusionHostMembers>

/** A picture that the page's text shows and the page does not list is listed, if the cloud has it. */
export async function listMissingPicture({ key }: AttachmentMiss): Promise<void> {
  const target = currentTarget()
  if (!target || !isBareName(key)) return
  try {
    const reply = await webapi.getDowloadUrl(storag.getUserId(), 'image', key)
    if (!isCloudSuccess(reply) || !reply.data.data.code || !target.isCurrent()) return
    const { code, data: updateTime } = await coreApi.attachmentSrcMiss(target.noteId, key, target.index)
    if (code === 200) noteAttachment(target, key, updateTime)
  } catch (error) {
    shell.logger.info('[mixture_note] a picture stays unlisted', key, error)
  }
}

function currentTarget(): Target | undefined {
  const { session, currentPageIndex: index } = PageInfoModule
  const pageId = () => noteContent.value.pages[PageInfoModule.currentPageIndex]?.id
  const id = pageId()
  const isCurrent = () => session === PageInfoModule.session && id === pageId() && !PageInfoModule.isChangingPages
  return session && isCurrent() ? { noteId: filesOf(session.noteId), index, isCurrent } : undefined
}

async function pickImage(): Promise<void> {
  const target = currentTarget()
  if (!target) return
  const { filePaths } = await shell.commonUploadFun([...TYPES, ...TYPES.map((type) => type.toUpperCase())])
  for (const path of filePaths) {
    const { imagePath: src, ...picture } = await store(target, path)
    if (!src) return
    PageInfoModule.renderer?.execCommand('jmqUpdateImage', false, { ...picture, src })
    saveSoon()
  }
}

/** No picture when the core refuses, and the user is told, or when the page was left meanwhile. */
async function store(target: Target | undefined, path: string, name = newName(path)): Promise<StoredImage> {
  if (!target?.isCurrent() || !path) return NO_PICTURE
  const { code, msg, data } = await coreApi.addMixtureImgFile(target.noteId, path, target.index, name)
  if (code !== 200 || !data) return reportFailure(msg)
  if (!target.isCurrent()) return NO_PICTURE
  noteAttachment(target, data.objectName, data.updateTime)
  return { objectName: data.objectName, imagePath: pictureSource(data.imagePath), ...sizeOf(data.imagePath) }
}

async function rorateImage(objectName: string, elm: HTMLImageElement) {
  const target = currentTarget()
  const unchanged = { elm, newPath: '', newObjectName: '', width: 0, height: 0 }
  // the picture of a mind map is drawn from the map, and is no attachment of its own
  if (!target || objectName.startsWith('mm_pic_')) return unchanged
  const { code, data } = await coreApi.rotateMixtureAttachImage(target.noteId, objectName, target.index)
  if (code !== 200 || !data) DoneMessage.error('图片旋转失败，请重试')
  if (code !== 200 || !data || !target.isCurrent()) return unchanged
  noteAttachment(target, data.newObjectName, data.updateTime)
  const side = (name: 'width' | 'height') => Number.parseInt(elm.getAttribute(name) ?? '', 10) || elm[name]
  const size = side('height') > MAX_WIDTH_PX ? sizeOf(data.newPath) : { width: side('height'), height: side('width') }
  return { elm, newPath: pictureSource(data.newPath), newObjectName: data.newObjectName, ...size }
}

/** Pages hold JPEG and PNG only, and websites have many other kinds. */
async function asPagePicture(data: string): Promise<{ bytes: Uint8Array; extension: string }> {
  if (data.startsWith('data:image/jpeg;base64,'))
    return { bytes: shell.readImageFromBase64(data.slice(data.indexOf(',') + 1)), extension: 'jpg' }
  const image = new Image()
  image.src = data
  await image.decode()
  const canvas = new OffscreenCanvas(image.naturalWidth, image.naturalHeight)
  canvas.getContext('2d')?.drawImage(image, 0, 0)
  const png = await canvas.convertToBlob({ type: 'image/png' })
  return { bytes: new Uint8Array(await png.arrayBuffer()), extension: 'png' }
}

function noteAttachment({ index, isCurrent }: Target, name: string, updateTime: number | undefined): void {
  const { session } = PageInfoModule
  if (!session || !isCurrent()) return
  const pages = noteContent.value.pages.map((page, at) =>
    at === index ? { ...page, attachmentSrc: { ...page.attachmentSrc, [name]: name } } : page,
  )
  showStored(session.noteId, updateTime ? { updateTime } : {}, { content: { ...noteContent.value, pages } })
}

function sizeOf(path: string): { width: number; height: number } {
  const { width, height } = shell.getImageSize(path)
  return width > MAX_WIDTH_PX
    ? { width: MAX_WIDTH_PX, height: Math.round((height * MAX_WIDTH_PX) / width) }
    : { width, height }
}

const newName = (path: string) => `pic_${Date.now()}${/\.[a-z]+$/i.exec(path)?.[0] ?? '.jpg'}`

function reportFailure(reason: unknown): StoredImage {
  shell.logger.error('[mixture_note] a picture was not inserted', reason)
  DoneMessage.error(pictureRefusal(reason))
  return NO_PICTURE
}
