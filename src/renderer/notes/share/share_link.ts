import { fieldsOf } from '../../../base/is_record.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { decodeName } from '../../../base/note_name.ts'
import { drawQrCode } from '../../shared/controls/draw_qr_code.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { analyticsNoteType, reportNoteEvent } from '../open/note_kinds.ts'
import { storeOpenNote } from '../open/open_note.ts'
import { shownNote } from '../open/remote_changes.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

export interface ShareLink {
  readonly url: string
  /** The cloud's own access code; empty when it names none. */
  readonly code: string
}

const OFFLINE = '网络异常，请检查网络连接'
const SOUNDS_OFFLINE = /network|timeout|offline|网络|超时|断网|离线|连接失败/i

/** A link to the open note as it is on screen. A failure is told to the user and gives nothing. */
export async function requestShareLink(options?: Record<string, unknown>): Promise<ShareLink | undefined> {
  const { noteId, noteType } = noteListState
  const note_type = analyticsNoteType(noteType)
  const fields = note_type && { note_type, button_name: 'share_link_copy' }
  if (fields) reportNoteEvent('note_share_export_entry_click', fields, 'note_detail')
  try {
    if (!(await storeOpenNote())) {
      DoneMessage.error('当前修改还没有保存，暂时不能分享')
      return undefined
    }
    // it may have been left meanwhile
    if (!shownNote.value || !isSameNoteIdentity(noteId, noteListState.noteId)) return undefined
    const { code, msg, data } = await coreApi.shareNote(shownNote.value.noteId, options)
    const url = firstText(data, ['restrictedUrl', 'previewUrl', 'url', 'shareUrl'])
    if (url) return { url, code: firstText(data, ['password', 'pwd', 'accessCode', 'readCode', 'code']) }
    DoneMessage.error(shareErrorText(code, msg))
  } catch (error) {
    shell.logger.error(`[share] no answer noteId=${noteId}`, error)
    DoneMessage.error(OFFLINE)
  }
  return undefined
}

export function copyLink(url: string): void {
  shell.clipboard.writeText(url)
  DoneMessage.success('复制成功')
}

export async function saveQrCode(url: string): Promise<void> {
  const name = decodeName(noteListState.activeNoteItem?.noteName).replace(/[:/\\]/g, '') || 'qrcode'
  const filters = [{ name: 'png', extensions: ['png'] }]
  const { canceled, filePath } = await shell.saveDialogSync({
    title: '保存二维码',
    defaultPath: `${name}.png`,
    filters,
  })
  if (canceled || !filePath) return
  const { code, msg } = await shell.writeImgSync(filePath, await drawQrCode(url))
  if (code === 1) DoneMessage.success('二维码下载完成')
  else DoneMessage.error(msg)
}

function shareErrorText(code: number, msg = ''): string {
  if (!navigator.onLine || code === 502 || code === 504 || SOUNDS_OFFLINE.test(msg)) return OFFLINE
  // an answer without a link may still call itself a success
  return (code !== 200 && msg.trim()) || '分享失败'
}

function firstText(data: unknown, names: readonly string[]): string {
  const values = names.map((name) => fieldsOf(data)[name])
  const texts = values.map((value) => (typeof value === 'string' || typeof value === 'number' ? String(value) : ''))
  return texts.map((text) => text.trim()).find(Boolean) ?? ''
}
