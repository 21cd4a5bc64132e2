import { NOTE_TYPE, STALE_REVISION } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { textOf } from '../../../base/read_values.ts'
import { withoutTicks } from '../../../base/stored_html.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { decodeName } from '../../../base/note_name.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { filesOf } from '../open/conflict_copy.ts'
import type { Draft } from '../open/draft_kinds.ts'
import { defineDrafts, showStored } from '../open/drafts.ts'
import { openNoteValue, updateOpenNote } from '../open/open_note_value.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

export interface RichDraft extends Draft {
  readonly html: string
  readonly text: string
  readonly extContent?: string | undefined
  /** Only when it was changed. */
  readonly title?: string | undefined
  /** Only a new title is to be stored: the text, sent along, would meet what others write as a conflict. */
  readonly isTextStored?: boolean
}

export const richDrafts = defineDrafts<RichDraft>({
  type: NOTE_TYPE.RICH,
  store,
  completeCopy,
  overlay: ({ prop, note }, { title, html, extContent }) => ({
    prop: { ...prop, ...(title !== undefined && { noteName: title }) },
    note: { ...note, html, extContent, noteVersion: '2' },
  }),
  merge: (waiting, newer) => ({ ...newer, title: newer.title ?? waiting.title }),
  isStored: ({ prop, note }, { html, title = decodeName(prop.noteName) }) =>
    withoutTicks(html) === withoutTicks(textOf(note.html)) && title === decodeName(prop.noteName),
})

async function store(noteId: string, draft: RichDraft, isConflictCopy: boolean): Promise<CoreAnswer<unknown>> {
  const { title, isTextStored, isWordless } = draft
  if (title === undefined || !isTextStored) {
    const saved = await storeText(noteId, draft, isConflictCopy)
    // others have written in the note, and only ticks were to be stored: the to-dos have them
    const isNeedless = isWordless && saved.code === STALE_REVISION
    if (!isNeedless) return saved
    if (title === undefined) return { ...saved, code: 200 }
  }
  const named = await coreApi.saveRichNoteName(noteId, title, isConflictCopy)
  if (named.code !== 200) shell.logger.error('正文已保存但标题保存失败，保留 changed 以便重试标题', noteId)
  else showStored(noteId, { updateTime: named.data, noteName: encodelg(title) })
  return named
}

/** With its new title: after a kill between the two, the note would look as if others had changed it. */
async function storeText(
  noteId: string,
  { text, html, extContent, title, revision }: RichDraft,
  isConflictCopy: boolean,
): Promise<CoreAnswer<unknown>> {
  const saved = await coreApi.saveRichNote(noteId, text, html, extContent, revision, title, isConflictCopy)
  if (saved.code !== 200) return saved
  showStored(noteId, { updateTime: saved.data, ...(title !== undefined && { noteName: encodelg(title) }) })
  keepAsStored(noteId, { html, extContent, contentText: text, noteVersion: '2' })
  return saved
}

/** The text on screen is stored, be it in a conflict copy. What is not in it has still to be saved. */
function keepAsStored(noteId: string, text: Partial<NoteJson>): void {
  const { id, detail } = openNoteValue
  if (detail && isSameNoteIdentity(noteId, filesOf(id))) updateOpenNote({ detail: { ...detail, ...text } }, id)
}

async function completeCopy(copyId: string, noteId: string, { html }: RichDraft): Promise<void> {
  const pictures = [...html.matchAll(/\sdata-mce-jmq-id="([^"]+)"/g)].map(([, name = '']) => name)
  if (!pictures.length) return
  const { code, data: source } = await coreApi.getNoteById(noteId)
  const isDeleted = code === 200 && !source
  if (isDeleted) void fetchPictures(copyId, pictures)
  else await coreApi.batchAddImgFileFromWrite(copyId, pictures, noteId)
}

/** The pull has removed a deleted note's files. The text does not wait for the cloud, and the copy fetches what fails here. */
async function fetchPictures(noteId: string, names: readonly string[]): Promise<void> {
  try {
    for (const name of new Set(names)) await coreApi.addCloudeFileToNote(noteId, name)
  } catch (error) {
    shell.logger.info('[note_save] a picture of a conflict copy is still missing', noteId, error)
  }
}
