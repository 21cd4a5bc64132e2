/** Builds and stores the text notes that are made from other notes. */
import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { stat } from 'node:fs/promises'
import { basename, extname } from 'node:path'
import { v1 as timeUuid } from 'uuid'
import { Constants, NOTE_ACTION_V2, NOTE_TYPE } from '../../../base/constants.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import type { NoteJson, RichAttachment, StoredNote } from '../../../base/model/note_model.ts'
import { NOTE_SOURCE } from '../../../base/model/note_relations_model.ts'
import { cutText, escapeHtmlEntities, summaryHtml } from '../../../base/utils/string_utils.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'
import { NoteRelationsService } from '../../domains/note/service/note_relations_service.ts'
import { RichNoteService } from '../../domains/note/service/rich_note_service.ts'
import { copyWhole, md5OfFile } from '../../domains/note/shared/image_files.ts'
import { noteHooks } from '../../domains/note/shared/note_hooks.ts'
import { getRealId } from '../../domains/note/shared/note_id_map.ts'
import { textPayload, textVersion } from '../../domains/note/shared/text_version.ts'
import { SyncManager } from '../../domains/sync/sync_manager.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { resourcePath } from './note_resources.ts'

/** The content of a text note while it is written. */
export interface TextNote extends NoteJson {
  html: string
  contentText: string
  attachments: RichAttachment[]
}

export interface TextNoteModel {
  readonly item: StoredNote
  readonly richNote: TextNote
  /** The note whose content the text replaces; nothing for a new one. */
  readonly textNoteId?: string
}

const SUMMARY_LENGTH = 100

/** How the name of a new note begins, by its origin. */
const NAME_PREFIXES: Readonly<Record<number, string>> = {
  [NOTE_SOURCE.WRITING_OCR]: '转文字_',
  [NOTE_SOURCE.MEETING_EXTRACT]: '会议纪要_',
  [NOTE_SOURCE.MEETING_SUMMARY]: '会议纪要_',
  [NOTE_SOURCE.WRITING_AI_ORGANIZE]: '转文字_规整_',
}

/** A new text note that begins with the name of its source, behind the same lock. */
export function createRichNoteModel(source: StoredNote, textNoteSource = 0, mceStyle = '2'): TextNoteModel {
  const now = Date.now()
  const item: StoredNote = {
    noteId: `local${timeUuid()}`,
    noteName: `${NAME_PREFIXES[textNoteSource] ?? ''}${source.noteName}`,
    summary: '',
    createTime: now,
    updateTime: now,
    syntime: 0,
    protime: 0,
    userId: source.userId ?? '',
    version: '',
    tagIds: '',
    dirName: source.dirName ?? '默认',
    dir: source.dir ?? '0',
    isTop: source.isTop ?? 0,
    topTime: source.isTop ? now : 0,
    type: NOTE_TYPE.RICH,
    isDel: 0,
    appDel: 0,
    isEncrypt: source.isEncrypt ?? 0,
    oldNoteId: source.noteId,
    localActionV2: NOTE_ACTION_V2.CREATE,
  }
  const richNote: TextNote = {
    type: NOTE_TYPE.RICH,
    html: headingOf(source),
    contentText: '',
    extContent: JSON.stringify({ mceStyle }),
    attachments: [],
    noteVersion: '2',
  }
  return { item, richNote }
}

/** The text note of this origin that the source has already, to be written anew; otherwise a new one. */
export async function textNoteFor(source: StoredNote, textNoteSource: number, mceStyle = '2'): Promise<TextNoteModel> {
  const existing = await NoteRelationsService.getInstance().textNoteOf(source.noteId, textNoteSource)
  if (!existing) return createRichNoteModel(source, textNoteSource, mceStyle)
  const { richId, richItem, richDetail } = existing
  const attachments = richDetail.attachments ?? []
  const richNote: TextNote = { ...richDetail, html: headingOf(source), contentText: '', pages: [], attachments }
  const isEncrypt = source.isEncrypt || richItem.isEncrypt || 0
  return { item: { ...richItem, isEncrypt }, richNote, textNoteId: richId }
}

/** Stored names hold "<" as "&lt;". */
const headingOf = ({ noteName = '' }: StoredNote): string =>
  `<h1>${escapeHtmlEntities(noteName.replaceAll('&lt;', '<'))}</h1>`

export function addText(note: TextNote, text: string): void {
  addBlock(note, `<p>${toHtml(text)}</p>`, text)
}

export function addRoleName(note: TextNote, text: string): void {
  addBlock(note, `<p><strong>${toHtml(text)}</strong></p>`, text)
}

export function addTitle(note: TextNote, text: string): void {
  addBlock(note, `<h2>${toHtml(text)}</h2>`, text)
}

export function addBlock(note: TextNote, html: string, text: string): void {
  note.html += html
  note.contentText += (note.contentText && '\n') + text
}

const toHtml = (text: string): string => escapeHtmlEntities(text).replace(/\r\n|\r|\n/g, '<br>')

/** Copies a picture into the note. One that was made here gets a new name, since the cloud does not have it. */
export async function addPic({ item, richNote }: TextNoteModel, path: string, newName = false): Promise<void> {
  if (!existsSync(path)) return
  const name = newName ? `${timeUuid()}_${await md5OfFile(path)}${extname(path)}` : basename(path)
  const target = resourcePath(item.noteId, name)
  await copyWhole(path, target)
  const picture: RichAttachment = {
    id: name,
    type: 'image',
    objectName: name,
    objectNameThumbnail: '',
    fileSize: (await stat(target)).size,
    fileSizeThumbnail: 0,
    uploaded: !newName,
  }
  richNote.attachments = [...richNote.attachments.filter(({ id }) => id !== name), picture]
  richNote.html += `<p><img data-mce-jmq-id="${name}" src="${name}" data-mce-src="${name}" ></p>`
}

/** Stores the note and tells the pages; with an origin it is sent to the cloud at once and linked to its source. */
export async function saveRichNote(
  { item, richNote }: TextNoteModel,
  originalNoteId?: string,
  textNoteSource?: number,
): Promise<void> {
  const notes = RichNoteService.getInstance()
  const thumbInfo = { summaryHtml: notes.replaceImg(summaryHtml(richNote.html), item.noteId) }
  const summary = cutText(richNote.contentText, SUMMARY_LENGTH)
  await notes.addNote({ ...item, summary, thumbInfo, version: Constants.APP_KEY }, richNote)
  if (originalNoteId && textNoteSource !== undefined) {
    await push(item.noteId)
    const relations = NoteRelationsService.getInstance()
    await relations.updateNoteRelations(getRealId(originalNoteId), getRealId(item.noteId), textNoteSource)
  }
  tellWritten(item.noteId, originalNoteId)
}

/**
 * Replaces the text of a note that was generated before, which may have been corrected since: it stays as a version.
 * Pages that still show the former text do not overwrite the new one.
 */
export async function updateRichNote(
  { item: { isEncrypt }, richNote }: TextNoteModel,
  originalNoteId: string,
  textNoteId: string,
): Promise<void> {
  const notes = RichNoteService.getInstance()
  const { html, contentText, attachments, extContent, pages } = richNote
  const list = NoteListService.getInstance()
  const noteId = getRealId(textNoteId)
  await keepVersion(noteId)
  // the source was locked since; first the lock, then its words
  if (isEncrypt === 1 && list.getNoteByNoteId(noteId)?.isEncrypt !== 1) await list.updateNoteProp({ noteId, isEncrypt })
  await notes.saveContent(
    textNoteId,
    (stored) => {
      if (!stored) throw new Error(`笔记内容不存在 ${textNoteId}`)
      return { ...stored, html, contentText, attachments, extContent, pages, revision: randomUUID() }
    },
    () => ({
      summary: cutText(contentText, SUMMARY_LENGTH),
      thumbInfo: { summaryHtml: notes.replaceImg(summaryHtml(html), textNoteId) },
    }),
  )
  tellWritten(textNoteId, originalNoteId)
}

/** When it fails, so does the replacement: the text that somebody has corrected is worth more than a new one. */
async function keepVersion(noteId: string): Promise<void> {
  const record = NoteListService.getInstance().getNoteByNoteId(noteId)
  const stored = await RichNoteService.getInstance().getNoteDetailById(noteId)
  const { userId } = UserContext.getInstance()
  if (record && stored)
    await noteHooks.capture?.(textVersion(userId, noteId, 'pre-restore', textPayload(record, stored)))
}

/** An empty text takes nobody's place, and makes no note. */
export function storeTextNote(model: TextNoteModel, originalNoteId: string, textNoteSource?: number): Promise<void> {
  const { richNote, textNoteId } = model
  if (!richNote.contentText.trim() && !/<img\s/i.test(richNote.html)) throw new Error('nothing was recognised')
  return textNoteId
    ? updateRichNote(model, originalNoteId, textNoteId)
    : saveRichNote(model, textNoteSource === undefined ? undefined : originalNoteId, textNoteSource)
}

/** A note that cannot be sent now goes with the next sync. */
async function push(noteId: string): Promise<void> {
  try {
    await SyncManager.getInstance().pushOneNote(NoteListService.getInstance().getNoteByNoteId(noteId))
  } catch (error) {
    LOG_ERR('[generation] text note not pushed', noteId, error)
  }
}

const tellWritten = (noteId: string, originalNoteId: string | undefined): void =>
  ipcServer.send('gen_rich_success', { noteId: getRealId(noteId), originalNoteId, msg: '完成' })
