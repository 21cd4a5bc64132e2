import { ref } from 'vue'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { SaveLine } from './save_line.ts'

/** A text note as it was written; without a title the stored one stays. */
export interface NoteWords {
  readonly html: string
  readonly text: string
  readonly extContent?: string | undefined
  readonly title?: string | undefined
}

/** Rises whenever a save has ended; `noteWords.isFailing` may answer differently then. */
export const savesEnded = ref(0)

export const noteWords = new SaveLine<NoteWords>(store, () => (savesEnded.value += 1))

shell.on('bridge:changed', (_record, { port }) => {
  if (port !== undefined) noteWords.retryNow()
})

async function store(noteId: string, words: NoteWords): Promise<CoreAnswer<unknown>> {
  const { text, html, extContent, title } = words
  const saved = await coreApi.saveRichNote(noteId, text, html, extContent)
  if (saved.code !== 200) return (await isGone(noteId)) ? { ...saved, code: 410 } : saved
  showStored(noteId, { updateTime: saved.data }, { html, extContent, contentText: text, noteVersion: '2' })
  if (title === undefined) return saved
  const named = await coreApi.saveRichNoteName(noteId, title)
  if (named.code !== 200) shell.logger.error('正文已保存但标题保存失败，保留 changed 以便重试标题', noteId)
  else showStored(noteId, { updateTime: named.data, noteName: encodelg(title) })
  return named
}

/** A note that was deleted for good takes no words any more. */
async function isGone(noteId: string): Promise<boolean> {
  const { code, data } = await coreApi.getNoteById(noteId)
  return code === 200 && (!data || data.isDel === 1)
}

/** The open note's record follows; the list hears of the change from the core. */
function showStored(noteId: string, record: object, detail?: object): void {
  const { activeNoteItem, currentNoteDetail } = noteListState
  if (!activeNoteItem || !isSameNoteIdentity(noteId, activeNoteItem.noteId)) return
  noteListState.activeNoteItem = { ...activeNoteItem, ...record }
  if (detail && currentNoteDetail) noteListState.currentNoteDetail = { ...currentNoteDetail, ...detail }
}
