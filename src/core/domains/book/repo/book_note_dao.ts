import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { BOOK_NOTE_ACTION } from '../../../../base/constants.ts'
import type { BookNoteRecord } from '../../../../base/model/book_model.ts'
import { writeWholeFile } from '../../../../base/node/whole_file.ts'
import { EncryptedRecordDao } from '../../../platform/dao/encrypted_record_dao.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { bookFolder } from './book_paths.ts'

type Fields = Record<string, unknown>

const CONTENT_FILE = 'content.json'

/** What the notebook wrote in books, `book_note_db.json`. Removed notes stay, marked. */
export class BookNoteDao extends EncryptedRecordDao<BookNoteRecord> {
  private static instance?: BookNoteDao

  static getInstance(): BookNoteDao {
    return (this.instance ??= new BookNoteDao())
  }

  protected override readonly kind = { idOf: (note: BookNoteRecord) => note.noteCloudId }
  override dbName = 'book_note_db.json'

  async create(note: BookNoteRecord): Promise<BookNoteRecord> {
    await this.records.append(note)
    return note
  }

  /** Of any status. */
  getAll(bookCloudId?: string): readonly BookNoteRecord[] {
    const { list } = this.records
    return bookCloudId ? list.filter((note) => note.bookCloudId === bookCloudId) : list
  }

  getById(noteCloudId: string): BookNoteRecord | undefined {
    return this.records.list.find((note) => note.noteCloudId === noteCloudId)
  }

  async updateById(noteCloudId: string, changes: Partial<BookNoteRecord>): Promise<void> {
    await (this.records.mergeFirst((note) => note.noteCloudId === noteCloudId, changes) ??
      LOG_ERR('update book fail', noteCloudId))
  }

  /** Notes as the cloud has them, new and known ones, in one write. What was deleted here, and still has to go there, stays out. */
  store(notes: readonly BookNoteRecord[]): Promise<void> {
    const sent = new Map(notes.map((note) => [note.noteCloudId, note]))
    const known = this.records.list.filter(({ noteCloudId }) => sent.has(noteCloudId))
    const merged = new Map(
      known
        .filter(({ localAction }) => localAction !== BOOK_NOTE_ACTION.DELETE)
        .map((note) => [note, withoutRemovedImgs({ ...note, ...sent.get(note.noteCloudId) })]),
    )
    for (const { noteCloudId } of known) sent.delete(noteCloudId)
    return this.records.mergeAndAppend((note) => merged.get(note), [...sent.values()])
  }

  async remove(noteCloudId: string): Promise<BookNoteRecord | undefined> {
    const changes = { status: 1, modifyTime: Date.now(), localAction: BOOK_NOTE_ACTION.DELETE, sn: this.writer }
    return this.change(noteCloudId, { ...changes, removedImgs: undefined })
  }

  /** Takes a picture out of a note; with its last one goes a note that has no marked text. */
  async removeImg(noteCloudId: string, objectName: string): Promise<BookNoteRecord | undefined> {
    const note = this.getById(noteCloudId)
    const changes = note && withoutImgs(note, [objectName])
    if (!changes) return undefined
    const removedImgs = [...(note.removedImgs ?? []), objectName]
    return this.change(noteCloudId, { ...changes, removedImgs, sn: this.writer, localAction: BOOK_NOTE_ACTION.UPDATE })
  }

  /** The cloud has the note as it was sent; one that was changed since then still has to go. */
  async markUploaded(sent: BookNoteRecord, cloud: Partial<BookNoteRecord>): Promise<void> {
    const settled = { removedImgs: undefined, localAction: BOOK_NOTE_ACTION.DEFAULT }
    await this.records.mergeFirst((note) => note === sent, { ...cloud, ...settled })
  }

  /** Gathers the texts of notes in one file of a book's folder; empty when that fails. */
  async genContentJson(folder: string, noteCloudIds: readonly string[]): Promise<string> {
    try {
      const texts = noteCloudIds.map((id) => this.getById(id)?.content).filter((text) => text)
      const path = join(bookFolder(this.booksPath, folder), CONTENT_FILE)
      await writeWholeFile(path, JSON.stringify(texts))
      return path
    } catch (error) {
      LOG_ERR('[book] content file not written', folder, error)
      return ''
    }
  }

  async removeContentJson(folder: string): Promise<boolean> {
    try {
      await rm(join(bookFolder(this.booksPath, folder), CONTENT_FILE), { force: true })
      return true
    } catch (error) {
      LOG_ERR('[book] content file not removed', folder, error)
      return false
    }
  }

  private get writer(): string {
    return UserContext.getInstance().jmqSN
  }

  private async change(noteCloudId: string, changes: Partial<BookNoteRecord>): Promise<BookNoteRecord | undefined> {
    await this.records.mergeFirst((note) => note.noteCloudId === noteCloudId, changes)
    return this.getById(noteCloudId)
  }
}

/** What changes in a note without these pictures; undefined when its content cannot be read. */
export function withoutImgs(
  { content: text, cloudFileUrls = [] }: Partial<BookNoteRecord>,
  names: readonly string[],
): Partial<BookNoteRecord> | undefined {
  const modifyTime = Date.now()
  const content = parsed(text)
  const info = parsed(content?.['readNoteInfo'])
  const data = info?.['privateData']
  if (!content || !info || !isFields(data) || !Array.isArray(data['ulImagePath'])) return undefined
  const left = data['ulImagePath'].filter((name) => !names.includes(name))
  const page = Math.min(Number(data['page']) || 0, left.length)
  const privateData = { ...data, ulImagePath: left, totalPage: left.length, ...('page' in data ? { page } : {}) }
  const readNoteInfo = JSON.stringify({ ...info, privateData, updateTime: modifyTime })
  return {
    cloudFileUrls: cloudFileUrls.filter((name) => !names.includes(name)),
    content: JSON.stringify({ ...content, readNoteInfo }),
    ...(left.length || hasMarkedText(data) ? {} : { status: 1 }),
    modifyTime,
  }
}

const hasMarkedText = ({ marker, textLineDatas }: Fields): boolean =>
  !!marker || (Array.isArray(textLineDatas) && textLineDatas.length > 0)

function withoutRemovedImgs(note: BookNoteRecord): BookNoteRecord {
  const removedImgs = note.removedImgs?.filter((name) => note.cloudFileUrls?.includes(name))
  if (!removedImgs?.length) return { ...note, removedImgs: undefined }
  return { ...note, ...withoutImgs(note, removedImgs), removedImgs, localAction: BOOK_NOTE_ACTION.UPDATE }
}

/** A record from its JSON text; an absent text is an empty one, a damaged one none. */
function parsed(text: unknown): Fields | undefined {
  if (text === undefined || text === '') return {}
  try {
    const value: unknown = typeof text === 'string' ? JSON.parse(text) : text
    return isFields(value) ? value : undefined
  } catch {
    return undefined
  }
}

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null
