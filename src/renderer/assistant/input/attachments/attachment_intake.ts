/** Takes over what is pasted or dropped. The assistant reads copies, so the originals may go or change meanwhile. */
import { errorMessage } from '../../../../base/error_message.ts'
import type { OrvelWorkspaceInfo } from '../../../../base/assistant/assistant_turn_routes.ts'
import { addressPath } from '../../../../base/utils/path_text.ts'
import { filterTime } from '../../../../base/utils/time_utils.ts'
import { isOwnPicture } from '../../../notes/note_resources.ts'
import {
  IMAGE_EXTENSION_BY_MIME,
  IMAGE_MIME_BY_EXTENSION,
  isImageFile,
  isSupportedFile,
} from './composer_attachments.ts'
import { findFiles } from '../../../shared/local_files.ts'

export interface Intake {
  /** The copies, in the order of their originals. */
  readonly paths: readonly string[]
  /** More came than there was room for. */
  readonly truncated: boolean
  /** How many could not be taken. */
  readonly rejected: number
}

export interface IntakeOptions {
  readonly maxCount: number
  readonly resolveWorkspace: () => Promise<OrvelWorkspaceInfo | undefined>
}

const DEFAULT_NAME = 'mentra-paste-image'
const MAX_NUMBERED_NAMES = 100
const FORBIDDEN_IN_NAMES = /[<>:"/\\|?*\p{Cc}]+/gu

const isKnownImage = ({ type }: File): boolean => type.trim().toLowerCase() in IMAGE_EXTENSION_BY_MIME

/** A program that copies text often adds a picture of it; then the text is what is meant. */
export const hasPastedImage = (data: DataTransfer): boolean =>
  !data.getData('text/plain').trim() &&
  (pastedFiles(data).some(isKnownImage) || notePictures(data).length > 0 || shell.readImageToPNG().length > 0)

export const hasPastedFile = (data: DataTransfer): boolean =>
  pastedFiles(data).some((file) => !isKnownImage(file) || isThere(pathOf(file))) ||
  isThere(normalizeLocalPath(shell.getClipboardFile()))

export async function persistDroppedFiles(files: readonly File[], options: IntakeOptions): Promise<Intake> {
  return takeEach(
    files.map((file) => ({ file, path: pathOf(file) })),
    options,
  )
}

/** The system's clipboard knows where the files lie; what the page gets may be the same ones again. */
export async function persistPastedFiles(data: DataTransfer, options: IntakeOptions): Promise<Intake> {
  // the page's own view ends with the event
  const files = pastedFiles(data).map((file) => ({ file, path: pathOf(file) }))
  const found = new Set(await existing(files.map(({ path }) => path)))
  const given = files.map(({ file, path }) => ({ file, path: found.has(path) ? path : '' }))
  const paths = await clipboardPaths()
  const isListed = ({ file, path }: { file: File; path: string }) =>
    path ? paths.includes(path) : paths.some((one) => shell.basename(one) === file.name)
  const others = given.filter((one) => !isListed(one) && (one.path || !isKnownImage(one.file)))
  return takeEach([...paths.map((path) => ({ path })), ...others], options)
}

export async function persistPastedImages(data: DataTransfer, options: IntakeOptions): Promise<Intake> {
  const images = pastedFiles(data).filter(isKnownImage)
  if (images.length) {
    return takeEach(
      images.map((file) => ({ file, path: '' })),
      options,
    )
  }
  const own = notePictures(data)
  if (own.length) return takeEach(own, options)
  const png = shell.readImageToPNG()
  return takeEach(
    png.length ? [{ file: new File([new Uint8Array(png)], '', { type: 'image/png' }), path: '' }] : [],
    options,
  )
}

interface Source {
  /** Empty for what is no file of this computer. */
  readonly path: string
  readonly file?: File
}

/** One that fails takes none of the others with it; a missing workspace ends them all. */
async function takeEach(sources: readonly Source[], { maxCount, resolveWorkspace }: IntakeOptions): Promise<Intake> {
  const paths: string[] = []
  let truncated = false
  let rejected = 0
  for (const source of sources) {
    const name = source.file?.name || source.path
    if (!isSupportedFile(source.path) && !isSupportedFile(name) && !(source.file && isKnownImage(source.file))) {
      rejected += 1
      log('reject unsupported file', { name, type: source.file?.type, size: source.file?.size })
    } else if (paths.length >= maxCount) truncated = true
    else {
      const folder = await workspaceFolder(resolveWorkspace)
      const path = await copyFileIntoWorkspace(source, folder).catch((error: unknown) => {
        log('copy file failed', { name, error: errorMessage(error) })
        return ''
      })
      if (path) paths.push(path)
      else rejected += 1
    }
  }
  log('persist done', { pathCount: paths.length, truncated, rejected })
  return { paths, truncated, rejected }
}

async function workspaceFolder(resolveWorkspace: IntakeOptions['resolveWorkspace']): Promise<string> {
  const folder = (await resolveWorkspace())?.dailyPath.trim()
  if (!folder) throw new Error('OrvelWorkspace 目录不可用')
  shell.mkdirs(folder)
  return folder
}

/** Empty when there is nothing in the source. */
async function copyFileIntoWorkspace({ path, file }: Source, folder: string): Promise<string> {
  const [found] = await findFiles([path])
  if (found) {
    if (isInside(path, folder)) return path
    if (!found.size) return ''
    const target = uniquePath(folder, file?.name || path, endingOf(path))
    await shell.copyFile(path, target)
    return target
  }
  if (!file?.size) return ''
  const target = uniquePath(
    folder,
    file.name,
    IMAGE_EXTENSION_BY_MIME[file.type.trim().toLowerCase()] ?? endingOf(file.name),
  )
  await shell.writeImgBufferSync(target, new Uint8Array(await file.arrayBuffer()))
  return target
}

/** Pictures of one kind end alike. */
function endingOf(name: string): string {
  const ending = shell.extname(name).toLowerCase()
  return isImageFile(name) ? (IMAGE_EXTENSION_BY_MIME[IMAGE_MIME_BY_EXTENSION[ending] ?? ''] ?? ending) : ending
}

const isInside = (path: string, folder: string): boolean =>
  `${path.replaceAll('\\', '/')}/`.startsWith(`${folder.replaceAll('\\', '/').replace(/\/+$/, '')}/`)

function uniquePath(folder: string, name: string, ending: string): string {
  const base = shell
    .parse(name)
    .name.replace(FORBIDDEN_IN_NAMES, '-')
    .replace(/\s+/g, '-')
    .replace(/^-+|-+$/g, '')
  const now = new Date()
  const stamp = `${filterTime(now).replace(/[-:]/g, '').replace(' ', '-')}${String(now.getMilliseconds()).padStart(3, '0')}`
  const pathOf = (mark: string) => shell.cacheJoin([folder, `${base || DEFAULT_NAME}-${stamp}${mark}${ending}`])
  for (let number = 1; number <= MAX_NUMBERED_NAMES; number++) {
    const path = pathOf(number === 1 ? '' : `-${number}`)
    if (!shell.existsSync(path)) return path
  }
  return pathOf(`-${Date.now()}`)
}

const pastedFiles = ({ files, items }: DataTransfer): File[] =>
  files.length ? [...files] : [...items].flatMap((item) => (item.kind === 'file' && item.getAsFile()) || [])

/** A picture copied out of a note comes as HTML that names its file. Other pages may write such HTML too. */
function notePictures(data: DataTransfer): Source[] {
  const { images } = new DOMParser().parseFromString(data.getData('text/html'), 'text/html')
  const addresses = [...images].map((image) => image.getAttribute('src') ?? '').filter(isOwnPicture)
  return addresses.map((address) => ({ path: normalizeLocalPath(address) })).filter(({ path }) => isThere(path))
}

const pathOf = (file: File): string => normalizeLocalPath(shell.getPathForFile(file))

/** For the moment of a paste, which has to know at once whether it brings files. */
const isThere = (path: string): boolean => path !== '' && shell.existsSync(path)

const existing = async (paths: readonly string[]): Promise<string[]> => (await findFiles(paths)).map(({ path }) => path)

async function clipboardPaths(): Promise<string[]> {
  const listed = await shell.invoke('read_clipboard_files').catch((error: unknown) => {
    log('read clipboard file paths failed', { error: errorMessage(error) })
    return []
  })
  const paths = listed.length ? listed : [shell.getClipboardFile()]
  return existing([...new Set(paths.map(normalizeLocalPath))])
}

/** The clipboard may name a file by its address, and more than one of them. */
export function normalizeLocalPath(text: string): string {
  const clean = text.replaceAll('\0', '').trim()
  const first =
    clean
      .split(/\r?\n/)
      .find((line) => line.trim())
      ?.trim() ?? ''
  return /^file:\/\//i.test(first) ? (addressPath(first) ?? first.slice('file://'.length)) : first
}

function log(message: string, details: object): void {
  shell.logger.info(`[mentra-drop-file] ${message} ${JSON.stringify(details)}`)
}
