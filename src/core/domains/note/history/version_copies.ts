import type { MindNoteHistoryPayload, RichNoteHistoryPayload } from '../../../../base/model/note_history_model.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { fieldsOfJson } from '../../../../base/read_values.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { MindNoteService } from '../service/mind_note_service.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { RichNoteService } from '../service/rich_note_service.ts'
import { withTicks, withoutThingLinks } from '../shared/thing_lines.ts'
import { writePictures } from './restored_pictures.ts'
import { buildRichNoteHistoryForkTitle } from './rich_note_adapter.ts'
import { storeRichVersion } from './rich_restore_committer.ts'
import type { NoteHistoryRestorePlan, NoteHistoryService } from './service.ts'

/** Which version of which note becomes a new one. */
interface VersionToCopy {
  readonly note: StoredNote
  readonly versionId: string
  /** The number that the page shows, should the version have left the list meanwhile. */
  readonly displayVersionNumber: number
}

/** A text note in the same folder, with picture files of its own. */
export async function copyRichVersion(history: NoteHistoryService, copied: VersionToCopy): Promise<StoredNote> {
  const { plan, title } = await prepareCopy(history, copied)
  const { dir = '0', dirName = '默认' } = copied.note
  const { noteId } = await RichNoteService.getInstance().createNote(
    0,
    dir || '0',
    dirName || '默认',
    title,
    '',
    '',
    '2',
  )
  return filledOrRemoved(noteId, copied.note, async () => {
    await writePictures(noteId, plan.resources, [])
    const { html, extContent } = plan.payload as RichNoteHistoryPayload
    const look = JSON.stringify({ ...fieldsOfJson(extContent), things: undefined })
    const payload = { title, html: withoutThingLinks(withTicks(html)), extContent: look }
    if (!(await storeRichVersion(noteId, payload, plan.resources)))
      throw new NoteHistoryError('WRITE_FAILED', '新笔记内容提交校验失败')
  })
}

export async function copyMindVersion(history: NoteHistoryService, copied: VersionToCopy): Promise<StoredNote> {
  const { plan, title } = await prepareCopy(history, copied)
  const { dir = '0', dirName = '默认' } = copied.note
  const service = MindNoteService.getInstance()
  const { noteId } = await service.createMindNote(0, dir || '0', dirName || '默认', title)
  return filledOrRemoved(noteId, copied.note, async () => {
    const { mindData } = plan.payload as MindNoteHistoryPayload
    if (!(await service.saveMindNote(noteId, JSON.stringify(mindData))))
      throw new NoteHistoryError('WRITE_FAILED', '思维导图副本正文写入失败')
  })
}

async function prepareCopy(history: NoteHistoryService, copied: VersionToCopy) {
  const { note, versionId } = copied
  const plan = await history.prepareRestore(history.accountId, note.noteId, versionId)
  const number = await resolveHistoryDisplayVersion(history, copied, plan)
  return { plan, title: buildRichNoteHistoryForkTitle(note.noteName ?? '', number) }
}

/** People count the versions that they see, the oldest first. */
async function resolveHistoryDisplayVersion(
  history: NoteHistoryService,
  { note, versionId, displayVersionNumber }: VersionToCopy,
  { version }: NoteHistoryRestorePlan,
): Promise<number> {
  const versions = await history.list(history.accountId, note.noteId)
  const place = versions.findIndex((one) => one.versionId === versionId)
  if (place >= 0) return versions.length - place
  return Number.isInteger(displayVersionNumber) && displayVersionNumber > 0
    ? displayVersionNumber
    : version.versionNumber
}

/** A copy that did not come out whole would look like a note that lost its text. */
async function filledOrRemoved(noteId: string, source: StoredNote, fill: () => Promise<void>): Promise<StoredNote> {
  const notes = NoteListService.getInstance()
  try {
    // before the text is in it: a locked note's version stays behind the password
    if (source.isEncrypt === 1) await notes.updateNoteProp({ noteId, isEncrypt: 1 })
    await fill()
    const record = notes.getNoteByNoteId(noteId)
    if (!record) throw new NoteHistoryError('WRITE_FAILED', '创建新笔记失败')
    return record
  } catch (error) {
    const removed = notes.recycleNote(noteId).then(() => notes.removeNote(noteId))
    await removed.catch((cause: unknown) => LOG_ERR('[note-history] copy not removed', noteId, cause))
    throw error
  }
}
