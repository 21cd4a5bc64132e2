/** Which files the drive takes, and what they are called on their way up and down. */
import { Constants } from '../../base/constants.ts'
import { freeName } from '../../base/utils/free_name.ts'
import { normalizeObjectName } from '../shared/clients/web_api.ts'
import { hasForbiddenCharacter } from '../shared/dialogs/folder_name_validate.ts'
import type { CloudFile } from './cloud_apis.ts'

export const DOCUMENT_KINDS: readonly string[] = [...Constants.officeReg, ...Constants.ebookReg]
export const PICTURE_KINDS: readonly string[] = Constants.imgReg
const DOCUMENT_LIMIT_BYTES = 104_857_600
const PICTURE_LIMIT_BYTES = 10_485_760
export const NEW_FOLDER = '新建文件夹'

export const FILE_GONE = '文件不存在'

/** Why the drive does not take such a file, if it does not. */
export function uploadRefusal(extension: string, size: number): string | undefined {
  const kind = extension.toLowerCase()
  if (DOCUMENT_KINDS.includes(kind)) return size > DOCUMENT_LIMIT_BYTES ? '文件大小不能超过100M' : undefined
  if (PICTURE_KINDS.includes(kind)) return size > PICTURE_LIMIT_BYTES ? '图片大小不能超过10M' : undefined
  return '文件格式不支持上传'
}

export const isRefusedName = (name: string): boolean => !name.trim() || hasForbiddenCharacter(name)

export function proposeFolderName(folders: readonly { readonly dirName: string }[]): string {
  const numbers = folders
    .filter(({ dirName }) => dirName.startsWith(NEW_FOLDER))
    .map(({ dirName }) => Number(dirName.slice(NEW_FOLDER.length)))
  return NEW_FOLDER + (Math.max(0, ...numbers.filter(Number.isFinite)) + 1)
}

/** A folder's name, or a file's without its extension. */
export function onlyName({ fileName, fileType }: Pick<CloudFile, 'fileName' | 'fileType'>): string {
  const dot = fileName.lastIndexOf('.')
  return fileType === 'dir' || dot <= 0 ? fileName : fileName.slice(0, dot)
}

const UNSAFE = /[!*<>?:{}|,./;'\\[\]~"·！？：、；‘“”\p{Cc}\p{Bidi_Control}]/gu

/** A name from the cloud as one entry of a local folder that `isTaken` says is free. */
export function downloadName(cloudName: string, isTaken: (name: string) => boolean = () => false): string {
  const name = cloudName.replace('/', '')
  const [, stem = name, extension] = /^(.+)\.([^./\\]+)$/s.exec(name) ?? []
  const ending = extension ? `.${extension.replace(UNSAFE, '_')}` : ''
  return freeName(stem.replace(UNSAFE, '_') || '_', ending, isTaken)
}

export const storageFolderOf = (row: Pick<CloudFile, 'fileType'>): 'image' | 'attachment' =>
  row.fileType === 'image' ? 'image' : 'attachment'

/** Rows name their object in one of three fields, by itself or inside a whole address. */
export function objectNameOf(row: Pick<CloudFile, 'fileType' | 'url' | 'fileUrl' | 'objectName'>): string | undefined {
  const folder = storageFolderOf(row)
  return [row.url, row.fileUrl, row.objectName]
    .map((text) => {
      const path = pathOf((text ?? '').trim())
      const start = path.indexOf(`${folder}/`)
      return normalizeObjectName(start < 0 ? path : path.slice(start + folder.length + 1), folder)
    })
    .find((name) => name && !/^https?:\/\//i.test(name))
}

function pathOf(text: string): string {
  try {
    return decodeURIComponent(new URL(text).pathname.replace(/^\/+/, ''))
  } catch {
    return text.replace(/[?#].*/s, '') // no whole address
  }
}

export function failureReport(names: readonly string[]): string {
  return `部分文件下载失败：${names.slice(0, 3).join('、')}${names.length > 3 ? `等${names.length}个文件` : ''}`
}

const KIND_WORDS: Readonly<Record<string, string>> = { all: '文件', office: '文档', ebook: '书籍', image: '图片' }

export const cloudSelectionMessage = (fileType = '', title = ''): string =>
  `请选中${KIND_WORDS[fileType.trim()] ?? (title.trim() || '文件')}`
