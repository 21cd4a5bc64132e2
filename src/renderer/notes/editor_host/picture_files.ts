import { isLinux, isMac } from '../../../base/env.ts'
import type { CoreAnswer, ImageCrop } from '../../../base/core_routes.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { isNoteResource } from '../../../base/note_resource.ts'
import { isBareName } from '../../../base/outside_names.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import type { StoredImage } from '../../editor/types.ts'
import { isOwnPicture, noteResPath } from '../note_resources.ts'
import { touchNoteUpdateTime } from '../state/note_changes.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'
import { insertEditorImage } from './editor_content.ts'
import { markEditorChanged } from './editor_edits.ts'
import { isOutdated, type PictureNote, pictureSource, registerPicture, writableNote } from './picture_note.ts'
import { isRichEditorSessionActive } from './rich_editor_session.ts'

/** Pictures on their way into the note: every one becomes a file of it. */

const TYPES = ['jpg', 'jpeg', 'jpe', 'png', 'bmp']
const SAVE_MS = 100
/** How long a folder that was given to the editor stays bound to its note. */
const FOLDER_HOLDS_MS = 5000

/** Another try helps where the reason is not the file's kind, which the core names in two ways. */
export const pictureRefusal = (reason: unknown): string =>
  /图片格式/.test(String(reason)) ? '图片格式不支持' : '图片插入失败，请重试'

const noPicture = (): StoredImage => ({ imagePath: '', objectName: '' })

const extensionOf = (path: string): string => /\.([^./\\]+)$/.exec(path)?.[1]?.toLowerCase() ?? ''

/** The same picture has the same name, so that it lies in the note once. */
const pictureName = async (noteId: string, path: string): Promise<string> =>
  `${noteId}_${await shell.readFileMd5(path)}.png`

/** Lets the user choose pictures and puts them into the text in the order chosen, each once it is stored. */
export async function pickImage(): Promise<void> {
  const note = writableNote()
  if (!note) return
  const { filePaths } = isLinux
    ? await shell.showOpenDialog({ properties: ['openFile', 'multiSelections'] })
    : await shell.commonUploadFun([...TYPES, ...TYPES.map((type) => type.toUpperCase())])
  const chosen = filePaths.filter((path) => TYPES.includes(extensionOf(path)))
  if (chosen.length < filePaths.length) DoneMessage.error('图片格式不支持')
  const pictures = chosen.map((path) => {
    shell.logger.info('插入图片时获取到的noteId---------', note.currentNoteId)
    return store(note, path).catch((error: unknown) => {
      shell.logger.error('[rich_note] a picture could not be inserted', note.currentNoteId, error)
      DoneMessage.error('图片插入失败，请重试')
      return undefined
    })
  })
  for (const picture of pictures) {
    const stored = await picture
    if (stored?.imagePath && !isOutdated(note, '忽略过期会话的图片插入结果'))
      insertEditorImage(stored.objectName, stored.imagePath)
  }
}

export async function addImageFromPaste(dataUrl?: string): Promise<StoredImage> {
  const note = writableNote()
  if (!note) return noPicture()
  try {
    const stored = await withClipboardPicture(dataUrl, (path) => store(note, path))
    return !stored || isOutdated(note, '忽略过期会话的图片粘贴结果') ? noPicture() : stored
  } catch (error) {
    shell.logger.info('图片粘贴出现异常', error)
    DoneMessage.error('图片插入失败，请重试')
    return noPicture()
  }
}

export async function addImageFromFile(file: File | undefined): Promise<StoredImage> {
  const path = file && pathOfDropped(file)
  if (!path) {
    if (file) shell.logger.info('图片拖拽未获取到文件路径')
    return noPicture()
  }
  const note = writableNote()
  if (!note) return noPicture()
  const stored = await store(note, path).catch((error: unknown) => {
    shell.logger.info('图片拖拽上传出现异常', error)
    DoneMessage.error('图片插入失败，请重试')
    return undefined
  })
  if (isOutdated(note, '忽略过期会话的图片拖拽上传结果')) throw new Error('图片拖拽上传结果已过期')
  return stored ?? noPicture()
}

export async function fetchPicture(address: string): Promise<string> {
  const data = await shell.invoke('fetch_picture', address)
  if (!data) DoneMessage.error('没有取到这张网页图片，笔记里只留下了它的网址')
  return data
}

export const pathOfDropped = (file: File): string =>
  (file as File & { path?: string }).path || shell.getPathForFile(file)

let handedOut: readonly { note: PictureNote; at: number }[] = []

/** The folder in which the editor may write a picture itself; `addImgFile` then records it for the same note. */
export function getResPath(): string {
  const note = writableNote()
  if (!note) return ''
  handedOut = [...recentFolders(), { note, at: Date.now() }]
  return noteResPath(note.currentNoteId)
}

const recentFolders = () => handedOut.filter(({ at }) => Date.now() - at <= FOLDER_HOLDS_MS)

type FileAnswer = CoreAnswer<StoredImage>

export async function addImgFile(srcPath: string, objectName: string): Promise<FileAnswer> {
  const [first, ...others] = recentFolders()
  handedOut = others
  const note = first?.note ?? writableNote()
  if (!note) return { code: -1, msg: '图片粘贴缺少可写笔记会话' }
  const outdated = { code: -1, msg: '图片粘贴结果已过期' }
  if (isOutdated(note, '忽略过期会话的图片粘贴结果')) return outdated
  // The clipboard names the file, and any page can write the clipboard.
  if (!isBareName(objectName) || !isNoteResource(srcPath, noteResPath(note.currentNoteId)))
    return { code: -1, msg: '图片不在笔记中' }
  // a new note that was copied from gets its cloud id, and with it another folder, as soon as it is left
  const source = srcPath.replace(/[^\\/]+(?=[\\/]res[\\/][^\\/]+$)/, (id) => resolveNoteIdAlias(id))
  const answer = await coreApi.addImgFile(note.currentNoteId, source, objectName)
  if (isOutdated(note, '忽略过期会话的图片粘贴结果')) return outdated
  if (answer.code !== 200) DoneMessage.error('图片插入失败，请重试')
  else if (answer.data) registerPicture(note.currentNoteId, answer.data.objectName)
  return answer
}

/** Keeps a picture that the editor has drawn anew beside the note's others. */
export function writeImgSync(objectName: string, bytes: Uint8Array): void {
  const note = writableNote()
  if (!note) return shell.logger.info('忽略缺少有效会话的图片缓存写入', objectName)
  const path = shell.cacheJoin([noteResPath(note.currentNoteId), shell.basename(objectName)])
  shell.writeImgBufferSync(path, bytes).catch((error: unknown) => {
    shell.logger.error('[rich_note] a picture was not kept', note.currentNoteId, objectName, error)
  })
}

export async function rorateImage(objectName: string, elm: HTMLImageElement) {
  const changed = await change(
    (noteId) => coreApi.rotateAttachImage(noteId, objectName),
    '忽略过期会话的图片旋转保存事件',
  )
  return { elm, ...changed }
}

export async function cropImage(objectName: string, ele: HTMLImageElement, area: unknown) {
  const changed = await change(
    (noteId) => coreApi.cropAttachImage(noteId, objectName, area as ImageCrop),
    '忽略过期会话的图片裁剪保存事件',
  )
  return { ele, ...changed, originObjectName: objectName }
}

export function copyPictureFile(src: string): void {
  const path = src.startsWith('file:') ? decodeURIComponent(new URL(src).pathname) : src
  const file = path.replace(/^\/(?=[a-z]:)/i, '')
  if (isOwnPicture(file) && shell.existsSync(file)) shell.send('write_clipboard_image', file)
}

type Changed = { newPath: string; newObjectName: string; updateTime: number }

async function change(
  call: (noteId: string) => Promise<CoreAnswer<Changed>>,
  outdated: string,
): Promise<Omit<Changed, 'updateTime'>> {
  const note = writableNote()
  const { code, data } = note ? await call(note.currentNoteId) : {}
  if (!note || code !== 200 || !data) return { newPath: '', newObjectName: '' }
  const { session, currentNoteId: noteId } = note
  touchNoteUpdateTime(noteId, data.updateTime)
  if (isRichEditorSessionActive(session)) registerPicture(noteId, data.newObjectName)
  // the editor shows the new picture first
  setTimeout(() => {
    if (isOutdated(note, outdated)) return
    markEditorChanged()
    appEvent.emit('save-rich', { noteId: session.noteId, session })
  }, SAVE_MS)
  return { newPath: pictureSource(data.newPath), newObjectName: data.newObjectName }
}

/** Puts the file into the note; nothing when the core refuses, and the user is told. */
async function store({ currentNoteId }: PictureNote, path: string): Promise<StoredImage | undefined> {
  const answer = await coreApi.addImgFile(currentNoteId, path, await pictureName(currentNoteId, path))
  if (answer.code !== 200 || !answer.data) {
    DoneMessage.error(pictureRefusal(answer.msg))
    shell.logger.info('图片粘贴失败', currentNoteId, path)
    return undefined
  }
  registerPicture(currentNoteId, answer.data.objectName)
  return { ...answer.data, imagePath: pictureSource(answer.data.imagePath) }
}

/** Hands `use` the clipboard's file, or else its picture as a temporary file; nothing when it holds neither. */
export async function withClipboardPicture<T>(
  dataUrl: string | undefined,
  use: (path: string) => Promise<T>,
): Promise<T | undefined> {
  const file = await clipboardFile()
  if (file) return use(file)
  const { bytes, extension } = clipboardBytes(dataUrl)
  return bytes.length ? withPictureFile(bytes, extension, use) : undefined
}

/** Hands `use` the picture as a temporary file. */
export async function withPictureFile<T>(
  bytes: Uint8Array,
  extension: string,
  use: (path: string) => Promise<T>,
): Promise<T> {
  shell.mkdirs(shell.tempPath)
  const path = shell.cacheJoin([shell.tempPath, `${crypto.randomUUID()}.${extension}`])
  try {
    await shell.writeImgBufferSync(path, bytes)
    return await use(path)
  } finally {
    shell.deleteFile(
      path,
      () => {},
      () => {}, // never written
    )
  }
}

interface ClipboardPicture {
  readonly bytes: Uint8Array
  readonly extension: string
}

/** The clipboard's picture, or else the data that the editor passed. */
function clipboardBytes(dataUrl = ''): ClipboardPicture {
  shell.logger.info('当前在做图片粘贴操作')
  const bytes = shell.readImageToPNG()
  if (bytes.length || !dataUrl) return { bytes, extension: 'png' }
  const [, type = '', payload = ''] = /^data:image\/([^;]+);base64,(.*)$/is.exec(dataUrl) ?? []
  if (TYPES.includes(type.toLowerCase())) return { bytes: shell.readImageFromBase64(payload), extension: type }
  shell.logger.info('编辑器内base64图片格式不对', type)
  return { bytes, extension: 'png' }
}

async function clipboardFile(): Promise<string> {
  if (!isMac) return shell.getClipboardFile()
  try {
    return (await shell.invoke('read_clipboard_files'))[0] ?? ''
  } catch (error) {
    shell.logger.error('读取 macOS 剪贴板文件失败', error)
    return ''
  }
}
