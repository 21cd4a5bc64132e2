import { Constants, NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { NoteChangedEvent, NoteListRecord, StoredNote } from '../../../../base/model/note_model.ts'
import type { StagedFile } from '../../../../base/node/whole_file.ts'
import { asRepeated } from '../../../platform/dao/own_changes.ts'
import { evenWhenFull } from '../../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { emitNoteChanged } from '../events/note_changed.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { NoteDao } from '../repo/note_dao.ts'
import { type NoteFields, NoteListDao, type PushTicket, type SortOrder } from '../repo/note_list_dao.ts'
import { inTimeSlices } from '../shared/time_slices.ts'
import { noteHooks } from '../shared/note_hooks.ts'
import { getRealId, isLocalId, noteIdMap } from '../shared/note_id_map.ts'
import { inNoteQueue, joinNoteQueues } from '../shared/note_queue.ts'
import { digestOfWritten } from '../shared/written_words.ts'
import { pushJournal } from '../sync/push_journal.ts'

const FOLDERS_AT_ONCE = 50
const LIVE = { appDel: 0, isDel: 0 } as const
const TEXT_UNCHANGED = { isTextUnchanged: true } as const

/**
 * The one way to the note list for the rest of the core. A change counts at once; its promise is fulfilled, and its
 * event sent, when it is on disk. Records that are handed out are frozen.
 */
export class NoteListService {
  private static instance?: NoteListService

  static getInstance(): NoteListService {
    return (this.instance ??= new NoteListService())
  }

  private readonly noteListDao: NoteListDao
  private readonly noteDao: NoteDao
  private readonly nimbleDao: NimbleDao
  private readonly recycledElsewhere = new Set<string>()

  constructor(
    noteListDao = NoteListDao.getInstance(),
    noteDao = NoteDao.getInstance(),
    nimbleDao = NimbleDao.getInstance(),
  ) {
    this.noteListDao = noteListDao
    this.noteDao = noteDao
    this.nimbleDao = nimbleDao
  }

  getAllList(): StoredNote[] {
    return this.noteListDao.selectNoteList()
  }

  /** As `getAllList`, but sorts only what is wanted. */
  getMatchingList(isWanted: (note: StoredNote) => boolean): StoredNote[] {
    return this.noteListDao.selectMatching(isWanted)
  }

  getRecycleList(): StoredNote[] {
    return this.noteListDao.selectNoteList({ appDel: 1, isDel: 0 })
  }

  getStaredList(): StoredNote[] {
    return this.noteListDao.selectNoteList({ ...LIVE, isTop: 1 })
  }

  /** Codes: 0 by name, 1 by creation, else by change; 0 ascending. Of several tags, a note needs one. */
  getList(orderType = 1, ascType = 1, dirName = '', tagIds = ''): StoredNote[] {
    const notes = this.noteListDao.selectNoteList(
      { ...LIVE, ...(dirName ? { dirName } : {}) },
      ...sorting(orderType, ascType),
    )
    const wanted = splitIds(tagIds)
    return wanted.length ? notes.filter((note) => splitIds(note.tagIds).some((tagId) => wanted.includes(tagId))) : notes
  }

  getRecentList(orderType = 1, ascType = 1): StoredNote[] {
    return this.noteListDao.selectNoteList(LIVE, ...sorting(orderType, ascType))
  }

  getNoteListInDir(dirId: string, orderType: number | string = 1, ascType: number | string = 0): StoredNote[] {
    const order = sorting(Number(orderType), Number(ascType))
    if (dirId !== '0') return this.noteListDao.selectNoteList({ ...LIVE, dir: dirId }, ...order)
    const folderOf = this.noteListDao.folderResolver()
    return this.noteListDao.selectNoteList(LIVE, ...order).filter((note) => folderOf(note.dir) === '0')
  }

  getNoteListInDirByName(dirName: string, orderType: number | string = 1, ascType: number | string = 0): StoredNote[] {
    const filter = dirName ? { ...LIVE, dirName } : { ...LIVE, dir: '0' }
    return this.noteListDao.selectNoteList(filter, ...sorting(Number(orderType), Number(ascType)))
  }

  getRecordAndWriteNotesFromExactFolder(
    dirName: string,
    orderType: number | string = 1,
    ascType: number | string = 0,
  ): StoredNote[] {
    const order = sorting(Number(orderType), Number(ascType))
    return this.noteListDao.selectNoteListExRich({ ...LIVE, dirName }, ...order)
  }

  /** Takes in a note from the cloud. */
  async createNote(record: NoteFields): Promise<void> {
    await this.noteListDao.insertNoteList({ ...record, version: Constants.APP_KEY })
    announce(record.noteId, 'created', 'sync', { updateTime: record.updateTime })
  }

  /** Lists a note that was made here; its content is on disk already. */
  async addLocalNote(record: StoredNote): Promise<void> {
    await this.noteListDao.insertNoteList(record)
    announce(record.noteId, 'created', 'local-save', { updateTime: record.updateTime })
  }

  /** Merges list fields as they are; given pending bits replace the stored ones. */
  async updateNote(record: NoteFields): Promise<void> {
    await this.noteListDao.updateNoteList(record)
    announce(record.noteId, 'metadata-updated', 'local-save')
  }

  async updateSortById(noteId: string, dragEndIdx: number, dir?: string): Promise<void> {
    const id = getRealId(noteId)
    await this.noteListDao.updateSeqById(id, { dragEndIdx, ...(dir ? { dir } : {}) })
    announce(id, 'metadata-updated', 'local-save', TEXT_UNCHANGED)
  }

  updateDirName(noteId: string, dirName: string): Promise<void> {
    return this.updateProps({ noteId, dirName: escapeName(dirName) }, TEXT_UNCHANGED)
  }

  updateDirId(noteId: string, dir: string): Promise<void> {
    return this.updateProps({ noteId, dir }, TEXT_UNCHANGED)
  }

  /** Sets the name without telling the cloud; with a folder id it becomes that folder's path. */
  async updateLocalDirName(noteId: string, dirName: string, dirId?: string): Promise<void> {
    const names = dirId ? this.noteListDao.findDirNameArr([], dirId) : []
    const path = names.length ? `/${names.join('/')}` : ''
    await this.noteListDao.updateNoteListV2({ noteId, dirName: dirId ? path : escapeName(dirName) })
    announce(noteId, 'metadata-updated', 'sync', TEXT_UNCHANGED)
  }

  async updateLocalDirId(noteId: string, dir: string): Promise<void> {
    await this.noteListDao.updateNoteListV2({ noteId, dir })
    announce(noteId, 'metadata-updated', 'sync', TEXT_UNCHANGED)
  }

  async updateNoteProp(fields: NoteFields): Promise<void> {
    await this.updateProps({ ...escaped(fields), noteId: fields.noteId })
  }

  /** A change that the cloud has lost. Only once: when both sides insist, the other one's change stays. */
  async sendPropsAgain(fields: NoteFields): Promise<void> {
    const marked = this.updateProps(fields)
    const replaced = asRepeated(this.noteListDao.selectOne(fields.noteId)?.replaced, Object.keys(fields))
    await this.noteListDao.updateById(fields.noteId, { replaced })
    await marked
  }

  forgetReplaced = (time: number): Promise<void> => this.noteListDao.forgetReplaced(time)

  /** The note has got its cloud id; the old one keeps working until the core ends. */
  async updateNoteId(oldId: string, newId: string): Promise<void> {
    noteIdMap.set(oldId, newId)
    joinNoteQueues(oldId, newId)
    await this.noteListDao.updateNoteId(oldId, newId)
    announce(newId, 'id-changed', 'sync', { previousNoteId: oldId })
  }

  async markUpdateContent(noteId: string, time = Date.now()): Promise<number> {
    await this.noteListDao.updateNoteListV2({ noteId, updateTime: time, localActionV2: NOTE_ACTION_V2.UPDATE })
    announce(noteId, 'content-saved', 'local-save', { updateTime: time })
    return time
  }

  /**
   * Lists a new content, then lets it take its place: a crash in between must not leave a changed text that nothing
   * would ever send to the cloud. `props` are what the list shows of the note.
   */
  async commitContent(
    noteId: string,
    content: StagedFile,
    props?: Omit<NoteFields, 'noteId'>,
    updateTime = Date.now(),
  ): Promise<number> {
    const localActionV2 = NOTE_ACTION_V2.UPDATE | (props ? NOTE_ACTION_V2.UPDATE_PROP : 0)
    try {
      await this.noteListDao.updateNoteListV2({ noteId, ...escaped(props ?? {}), updateTime, localActionV2 })
    } catch (error) {
      await content.discard()
      throw error
    }
    await content.commit()
    if (props) announce(noteId, 'metadata-updated', 'local-save')
    announce(noteId, 'content-saved', 'local-save', { updateTime })
    return updateTime
  }

  /** Clears every pending bit: only for a note that nobody has changed since it was sent, see `beginPush`. */
  async markLocalActionDefault(noteId: string, updateTime?: number, protime?: number): Promise<number> {
    const now = Date.now()
    await this.noteListDao.updateNoteListV2({
      noteId,
      updateTime: updateTime ?? now,
      ...(protime ? { protime } : {}),
      localActionV2: NOTE_ACTION_V2.DEFAULT,
    })
    return now
  }

  /**
   * Call it before the upload file is made; what changes afterwards stays pending through `finishPush`. Waits for a
   * save that is under way. Undefined when there is nothing to push.
   */
  beginPush(noteId: string): Promise<PushTicket | undefined> {
    return inNoteQueue(noteId, () => this.noteListDao.beginPush(noteId))
  }

  /** The cloud has what `beginPush` saw: takes its fields over and clears the bits that were sent, and only those. */
  async finishPush(ticket: PushTicket, fields?: Omit<NoteFields, 'noteId'>): Promise<void> {
    await this.noteListDao.finishPush(ticket, fields)
    announce(getRealId(ticket.record.noteId), 'metadata-updated', 'sync', TEXT_UNCHANGED)
  }

  getNoteByDirName(dirName: string): StoredNote[] {
    return this.noteListDao.selectNoteListNotDel({ dirName: escapeName(dirName) })
  }

  getNoteByDirId(dir: string): StoredNote[] {
    return this.noteListDao.selectNoteListNotDel({ dir })
  }

  getNoteByNoteId(noteId: string): StoredNote | undefined {
    return this.noteListDao.selectOne(noteId) ?? this.noteListDao.selectOne(getRealId(noteId))
  }

  correctDirName(): StoredNote[] {
    return this.noteListDao.selectNoteList({ dirName: '' })
  }

  /** Removes the note at once and leaves nothing for the sync to push. */
  async deleteNoteForce(noteId: string, source: NoteChangedEvent['source'] = 'local-save'): Promise<void> {
    const id = getRealId(noteId)
    void this.deleteNoteHistory(id)
    await this.noteListDao.deleteNoteList(id)
    await this.nimbleDao.deleteAllInNote(id)
    await this.removeNoteDir(id)
    announce(id, 'deleted', source)
  }

  /** Lets go of a note whose content is lost, and keeps its history; the next sync brings it back. */
  async forgetNote(noteId: string): Promise<void> {
    await this.noteListDao.deleteNoteList(noteId)
    await this.removeNoteDir(noteId)
    announce(noteId, 'deleted', 'local-save')
  }

  async recycleNote(noteId: string): Promise<void> {
    const id = getRealId(noteId)
    this.recycledElsewhere.delete(id)
    await evenWhenFull(() => this.noteListDao.recycleNote(id))
    announce(id, 'deleted', 'local-save')
  }

  async recoverNote(noteId: string): Promise<void> {
    const id = getRealId(noteId)
    await this.noteListDao.recoverNote(id)
    announce(id, 'metadata-updated', 'local-save')
  }

  /** Another device has put the note into the recycle bin, while it may be open here. */
  markRecycledElsewhere(noteId: string): void {
    this.recycledElsewhere.add(noteId)
  }

  /** What somebody goes on writing there must not get lost in the recycle bin: the note comes back with it. */
  async bringBackWritten(noteId: string, isWritten: () => boolean): Promise<void> {
    if (!this.recycledElsewhere.has(noteId) || !isWritten()) return
    this.recycledElsewhere.delete(noteId)
    await this.recoverNote(noteId)
  }

  removeNote(noteId: string): Promise<boolean> {
    return this.removeNotes([noteId])
  }

  /**
   * The user deletes notes of the recycle bin for good. One that the cloud knows stays in the list, marked, until the
   * cloud has heard of it. False when one was restored meanwhile, here or on another device: it stays.
   */
  async removeNotes(noteIds: readonly string[]): Promise<boolean> {
    const wanted = noteIds.map(getRealId)
    await evenWhenFull(() => inTimeSlices(wanted, (id) => this.takeOffList(id)))
    const ids = wanted.filter((id) => !this.isLive(id))
    const kept: Promise<void>[] = []
    for (let start = 0; start < ids.length; start += FOLDERS_AT_ONCE) {
      const some = ids.slice(start, start + FOLDERS_AT_ONCE)
      for (const [place, words] of (await Promise.all(some.map((id) => this.sentWordsOf(id)))).entries())
        if (words) kept.push(evenWhenFull(() => this.noteListDao.updateById(some[place] ?? '', { sentWords: words })))
      await Promise.all(some.map((id) => this.removeFiles(id)))
    }
    await Promise.all(kept)
    return ids.length === wanted.length
  }

  async deleteNoteHistory(noteId: string): Promise<void> {
    try {
      await noteHooks.deleteAllForNote(this.noteListDao.userId, noteId)
    } catch (error) {
      LOG_ERR('[note-history] 删除笔记历史失败', { noteId, error })
    }
  }

  async removeAllNote(): Promise<void> {
    await this.removeNotes(this.getRecycleList().map(({ noteId }) => noteId))
  }

  getVersion(): unknown {
    return this.noteListDao.getVersion()
  }

  setVersion(version: number): Promise<void> {
    return this.noteListDao.setVersion(version)
  }

  private isLive(noteId: string): boolean {
    const note = this.noteListDao.selectOne(noteId)
    return !!note && note.appDel !== 1 && note.isDel !== 1
  }

  private async takeOffList(noteId: string): Promise<void> {
    if (this.isLive(noteId)) return
    if (!isLocalId(noteId))
      return this.noteListDao.updateNoteListV2({ noteId, isDel: 1, localActionV2: NOTE_ACTION_V2.DELETE })
    await pushJournal.deleting(noteId, this.noteListDao.deleteNoteList(noteId))
    return this.nimbleDao.deleteAllInNote(noteId)
  }

  /** With it a deletion can tell whether anybody has written in the note elsewhere. */
  async sentWordsOf(noteId: string): Promise<string | undefined> {
    if (isLocalId(noteId)) return undefined
    const note = await this.noteDao.getReadableNoteJson(noteId) // a damaged note has no digest
    if (!note) return undefined
    return note.unsentEdit ? note.sentWords : digestOfWritten(note)
  }

  private async removeFiles(noteId: string): Promise<void> {
    void this.deleteNoteHistory(noteId)
    await this.removeNoteDir(noteId)
    announce(noteId, 'deleted', 'local-save')
  }

  private async updateProps(fields: NoteFields, more?: typeof TEXT_UNCHANGED): Promise<void> {
    await this.noteListDao.updateNoteListV2({ ...fields, localActionV2: NOTE_ACTION_V2.UPDATE_PROP })
    announce(fields.noteId, 'metadata-updated', 'local-save', { updateTime: fields.updateTime, ...more })
  }

  private removeNoteDir(noteId: string): Promise<boolean> {
    return inNoteQueue(noteId, () => this.noteDao.removeNoteDir(noteId))
  }
}

/** Names and summaries of the list stand in pages as HTML. */
function escaped(fields: Omit<NoteFields, 'noteId'>): Omit<NoteFields, 'noteId'> {
  const { noteName, summary } = fields
  return {
    ...fields,
    ...(noteName ? { noteName: escapeName(noteName) } : {}),
    ...(summary ? { summary: escapeName(summary) } : {}),
  }
}

export const escapeName = (name: string): string => name.replaceAll('<', '&lt;')

export const splitIds = (ids: string | undefined): string[] => (ids ? ids.split(',').filter(Boolean) : [])

function sorting(orderType: number, ascType: number): [keyof NoteListRecord, SortOrder] {
  const field = orderType === 0 ? 'noteName' : orderType === 1 ? 'createTime' : 'updateTime'
  return [field, ascType === 0 ? 'asc' : 'desc']
}

function announce(
  noteId: string,
  kind: NoteChangedEvent['kind'],
  source: NoteChangedEvent['source'],
  more: { previousNoteId?: string; updateTime?: number | undefined; isTextUnchanged?: true } = {},
): void {
  emitNoteChanged({ noteId, kind, source, ...more } as NoteChangedEvent)
}
