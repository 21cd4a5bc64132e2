/** Note texts for the model. A failed download may have left the cloud's error page in place of one. */
import { errorMessage } from '../../../../base/error_message.ts'
import { OpenModelNoteService } from '../../../open_model/note/service.ts'
import { trimText } from './text_utils.ts'

export const NOTE_CONTENT_UNAVAILABLE_MESSAGE =
  '笔记正文暂时无法读取，可能是笔记资源同步未完成或服务临时不可用。请稍后重试，或先打开笔记完成同步后再让助手处理。'

export interface NoteContext {
  readonly ok: boolean
  readonly noteId: string
  readonly noteName: string
  readonly noteType: string
  readonly contentText: string
  readonly error?: string
}

type NoteReader = (noteId: string) => Promise<{ name: string; type: string; content: string }>

/** Never fails: what went wrong stands in `error`. */
export async function resolveModelContextContentByNoteId(
  id: unknown,
  fallbackName: unknown,
  readNote: NoteReader = (noteId) => OpenModelNoteService.getInstance().getFileContentForInternalConsumer(noteId),
): Promise<NoteContext> {
  const noteId = trimText(id, 180)
  const failed = (error: string, noteName = '', noteType = ''): NoteContext => ({
    ok: false,
    noteId,
    noteName,
    noteType,
    contentText: '',
    error,
  })
  if (!noteId) return failed('笔记ID为空')
  const givenName = trimText(fallbackName, 200) || '未命名笔记'
  try {
    const note = await readNote(noteId)
    const noteName = trimText(note.name, 200) || givenName
    const noteType = trimText(note.type, 60)
    const contentText = trimText(note.content, 200_000)
    if (isLikelyNoteContentErrorPage(contentText)) return failed(unavailable(noteName), noteName, noteType)
    if (!contentText) return failed(`笔记内容为空：${noteName}`, noteName, noteType)
    return { ok: true, noteId, noteName, noteType, contentText }
  } catch (error) {
    const message = errorMessage(error)
    if (isLikelyNoteContentUnavailableError(message)) return failed(unavailable(givenName), givenName)
    return failed(`读取笔记内容失败（可能无权限）：${trimText(message, 200) || '读取笔记内容失败'}`, givenName)
  }
}

const PHRASE = '(?:internal server error|bad gateway|service unavailable|gateway time-?out)'
const STATUS_LINE = String.raw`(?:\d{3}\s+)?${PHRASE}`
const ONLY_STATUS = new RegExp(`^${STATUS_LINE}$`)
const HTML = /<\s*!doctype\s+html|<\s*html[\s>]/
const STATUS_HEADING = new RegExp(String.raw`<\s*(title|h1)\b[^>]*>\s*${STATUS_LINE}\s*<\s*/\s*\1\s*>`)
const SERVER_FOOTER = /<\s*center\s*>\s*(?:nginx|openresty)\s*<\s*\/\s*center\s*>/
const SERVER_STATUS = new RegExp(String.raw`\bhttp\s+5\d\d\b|\b5\d\d\s+${PHRASE}`)

export function isLikelyNoteContentErrorPage(value: unknown): boolean {
  const text = trimText(value, 20_000).toLowerCase()
  if (ONLY_STATUS.test(text)) return true
  if (HTML.test(text) && (STATUS_HEADING.test(text) || SERVER_FOOTER.test(text))) return true
  return ['<html', 'openresty', 'internal server error'].every((word) => text.includes(word))
}

export function isLikelyNoteContentUnavailableError(value: unknown): boolean {
  const text = trimText(value, 20_000).toLowerCase()
  if (isLikelyNoteContentErrorPage(text) || SERVER_STATUS.test(text)) return true
  return /nginx|openresty/.test(text) && new RegExp(PHRASE).test(text)
}

const unavailable = (name: string): string => `${NOTE_CONTENT_UNAVAILABLE_MESSAGE}（${name}）`
