import { NOTE_TYPE, type NoteType } from '../../base/constants.ts'
import { fieldsOf } from '../../base/is_record.ts'
import type { ExportParams, MissingParts } from '../../base/note_export/export_messages.ts'
import { exportEventName } from '../shared/main_config/export_formats.ts'

export const EXPORT_TYPE = { SINGLE: 0, FOLDER: 1 } as const

/** What the window that asked for an export wants to have. */
export interface ExportRequest {
  /** The note, or the folder. */
  readonly id: string
  /** The format as the menus name it; for a copy, the file's extension. */
  readonly type: string
  readonly noteName: string
  readonly noteType: string
  readonly exportType: (typeof EXPORT_TYPE)[keyof typeof EXPORT_TYPE]
  readonly folderName: string
  readonly isCopy: boolean
  /** The target, when it was chosen before; for a copy, the source. */
  readonly filepath: string
  readonly isAigc: boolean
  readonly modules: string
  readonly reportDate: string
  readonly params: ExportParams
  /** Empty for a format that is not reported. */
  readonly analyticsExportType: string
}

/** Undefined for an empty request. */
export function readExportRequest(data: unknown): ExportRequest | undefined {
  const fields = fieldsOf(data)
  if (!Object.keys(fields).length) return undefined
  const text = (name: string) => (typeof fields[name] === 'string' ? fields[name] : '')
  const type = text('type')
  return {
    id: text('id') || text('noteId'),
    type,
    noteName: text('noteName'),
    noteType: text('noteType'),
    exportType: Number(fields['exportType']) === EXPORT_TYPE.FOLDER ? EXPORT_TYPE.FOLDER : EXPORT_TYPE.SINGLE,
    folderName: text('folderName'),
    isCopy: fields['isCopy'] === true,
    filepath: text('filepath'),
    isAigc: fields['isAigc'] === true,
    modules: text('modules'),
    reportDate: text('reportDate'),
    params: fieldsOf(fields['params']),
    analyticsExportType: text('analyticsExportType') || exportEventName(type) || '',
  }
}

/** What the core calls the format, which is also the extension of its files. */
export const extensionOf = (type: string): string => ({ word: 'docx', image: 'png' })[type] ?? type

export const isSound = (type: string): boolean => type === 'mp3' || type === 'opus'

const SILENT: readonly NoteType[] = [NOTE_TYPE.RICH, NOTE_TYPE.MIND]

/** Why a folder's export in this format leaves notes of this kind out; undefined for those that it takes. */
export function leftOutReason(type: string, noteType: string | undefined): string | undefined {
  if (isSound(type)) return SILENT.some((kind) => kind === noteType) ? '没有录音' : undefined
  const isMap = noteType === NOTE_TYPE.MIND
  return isMap ? '思维导图请单独打开，导出为图片或 Markdown' : undefined
}

/** Empty when nothing is missing. */
export function missingText({ missingPictures, missingTexts }: MissingParts): string {
  const parts = [missingPictures && `${missingPictures} 张图片`, missingTexts && `${missingTexts} 段文字`].filter(
    Boolean,
  )
  return parts.length ? `文件里缺少 ${parts.join('、')}` : ''
}

/** What people read when the core reports this failure. */
export function failureText(message: string): string {
  const text = message.trim()
  if (!text) return '文件导出失败，请重试'
  if (text.toLowerCase() === 'no audio content') return '没有音频内容'
  if (text.includes('EBUSY')) return '文件导出失败，当前文件被占用'
  if (/\b(EACCES|EPERM|EROFS)\b/.test(text)) return '文件导出失败，所选位置不可写入'
  if (text.includes('ENOSPC')) return '文件导出失败，磁盘空间不足'
  return text
}
