import { ref } from 'vue'
import { errorMessage } from '../../../base/error_message.ts'
import { filterEndTime } from '../../../base/utils/time_utils.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import type { ChatViewMessage } from '../conversation/conversation.ts'
import { writtenText } from '../conversation/failed_answers.ts'
import { trackUsage } from '../conversation/usage.ts'
import { createNoteFromHtml, openNewNote } from './export_note.ts'
import { spellFormulas } from './formulas.ts'
import { extractNoteItemBlocks, replaceEditedNotes } from './note_items.ts'
import { renderReplyHtmlForExport } from './reply_html.ts'

const MAX_TITLE = 36

export const exportingMessageId = ref('')

/** An answer becomes a text note, which opens. */
export async function exportAssistantMessageAsNote(message: ChatViewMessage): Promise<void> {
  const { id, content } = message
  if (exportingMessageId.value) return
  exportingMessageId.value = id
  try {
    const note = await createNoteFromHtml(resolveExportNoteTitle(content), await answerHtml(message))
    if (!note) return DoneMessage.error('当前没有可导出的笔记内容')
    openNewNote(note.noteId)
    trackUsage('tessary_result_action', { action: 'export' })
  } catch (error) {
    DoneMessage.error(errorMessage(error) || '导出为文字笔记失败')
  } finally {
    exportingMessageId.value = ''
  }
}

/** With what the user has made of its notes. */
async function answerHtml(message: ChatViewMessage): Promise<string> {
  const edited: string[] = []
  const tokenOf = (place: number) => `@@MENTRA_EXPORT_NOTE_${place}@@`
  const text = replaceEditedNotes(message, writtenText(message), (html) => tokenOf(edited.push(html)))
  const page = renderReplyHtmlForExport(await spellFormulas(text))
  return edited.reduce((rest, html, index) => {
    const token = tokenOf(index + 1)
    return rest.replace(new RegExp(`<p[^>]*>\\s*${token}\\s*</p>|${token}`), () => html)
  }, page)
}

/** That of the note that the answer has written, else its first heading or line. */
export function resolveExportNoteTitle(content: string, now = Date.now()): string {
  const [note] = extractNoteItemBlocks(content, { allowDangling: true })
  const heading = /^#{1,6}\s+(.+)$/m.exec(content)?.[1] ?? ''
  const candidates = [note?.name ?? '', heading, ...withoutCode(content).split('\n')]
  return candidates.map(cleanTitle).find(Boolean) ?? `Mentra 回复 ${filterEndTime(now)}`
}

const withoutCode = (text: string): string => text.replace(/^[ \t]*(```|~~~)[^]*?(?:^[ \t]*\1.*$|$(?![^]))/gm, '')

const cleanTitle = (line: string): string =>
  line
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/^[\s>*+.\d#-]+/, '')
    .replace(/[*_~#`]/g, '')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, MAX_TITLE)
