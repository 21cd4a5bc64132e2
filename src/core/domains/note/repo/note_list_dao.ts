import { join } from 'node:path'
import { Constants, NOTE_ACTION, NOTE_ACTION_V2, NOTE_TYPE } from '../../../../base/constants.ts'
import { type NoteFolder, shownFolderOf } from '../../../../base/model/folder_model.ts'
import { NOTE_PROPERTIES, type NoteListRecord, type StoredNote } from '../../../../base/model/note_model.ts'
import { textOf } from '../../../../base/read_values.ts'
import type { StoreOwner } from '../../../platform/dao/base_dao.ts'
import {
  asSent,
  isOutlived,
  onItsWay,
  replacedBy,
  takenBack,
  withoutFields,
} from '../../../platform/dao/own_changes.ts'
import { RecordDao } from '../../../platform/dao/record_dao.ts'
import type { OpenedRecordFile } from '../../../platform/dao/record_file.ts'
import { asStored } from '../../../platform/dao/stored_record.ts'
import { LOG_ERR, LOG_WRN } from '../../../platform/logging/core_log.ts'
import { getRealId, isLocalId } from '../shared/note_id_map.ts'
import { removedownloadMarked } from '../shared/download_mark.ts'
import { DirDao } from './dir_dao.ts'
import { PendingMarks } from './pending_marks.ts'

export type SortOrder = 'asc' | 'desc'
type NoteFilter = Partial<NoteListRecord>
/** Fields for one note's record; undefined removes a field. */
export type NoteFields = { readonly [K in keyof NoteListRecord]?: NoteListRecord[K] | undefined } & {
  readonly noteId: string
}

export const NOTE_LIST_VERSION = 3

/** The fields that a new record takes over, in the order in which the file keeps them. */
const RECORD_FIELDS = [
  'noteId',
  'noteName',
  'summary',
  'createTime',
  'updateTime',
  'syntime',
  'protime',
  'userId',
  'version',
  'tagIds',
  'dirName',
  'dir',
  'isTop',
  'topTime',
  'type',
  'isDel',
  'appDel',
  'oldNoteId',
  'localActionV2',
  'thumbInfo',
  'isEncrypt',
  'viewMode',
  'viewType',
  'wavTime',
  'hasUnsentPictures',
  'pulledSyntime',
] as const satisfies readonly (keyof NoteListRecord)[]

/** A note as a push took it up, and what of it may count as sent afterwards. */
export interface PushTicket {
  readonly record: StoredNote
  readonly takenAt: number
}

/**
 * The index of all notes, `db.json`. Records are frozen: what a query gives can be kept and read, never changed.
 * Changes count at once for every query; their promise is fulfilled when they are on disk.
 */
export class NoteListDao extends RecordDao<StoredNote> {
  private static instance?: NoteListDao

  static getInstance(): NoteListDao {
    return (this.instance ??= new NoteListDao())
  }

  override dbName = Constants.DB_NAME
  protected override readonly kind = {
    idOf: (note: StoredNote) => note.noteId,
    joinActions: (one: number, other: number) => one | other,
    mayHaveNewId: ({ noteId }: StoredNote) => isLocalId(noteId) && !!this.missing.add(noteId),
  }
  /** New notes that were changed here and that another version of the program has sent or deleted since. */
  readonly missing = new Set<string>()
  /** At this start. Without all its records the list may know less than the notes' own folders do. */
  found: OpenedRecordFile<StoredNote>['found'] = 'records'
  private readonly folders: () => readonly NoteFolder[]
  /** Where each note stands in `indexed`, a state of the list. */
  private places = new Map<string, number>()
  private indexed: readonly StoredNote[] = []
  private readonly marks = new PendingMarks()
  /** What was selected from the present list: a search begins with the very order that its page shows. */
  private answers = { list: this.indexed, known: new Map<string, readonly StoredNote[]>() }

  constructor(owner?: StoreOwner, folders = () => DirDao.getInstance().getDirAllList()) {
    super(owner)
    this.folders = folders
  }

  /** Opens the list, or its backup when the list itself is lost, and upgrades lists of the oldest format. */
  override async open(): Promise<OpenedRecordFile<StoredNote>['found']> {
    this.found = await super.open()
    if (this.found === 'damaged')
      LOG_ERR('db列表初始化失败', this.basePath, `notes that are left: ${this.records.list.length}`)
    if (!this.getVersion()) await this.upgrade()
    return this.found
  }

  selectOne(noteId: string): StoredNote | undefined {
    const place = this.placeOf(noteId)
    return place === undefined ? undefined : this.records.list[place]
  }

  selectNoteList(
    filter: NoteFilter = {},
    sortField: keyof NoteListRecord = 'updateTime',
    order: SortOrder = 'desc',
  ): StoredNote[] {
    const { list } = this.records
    if (this.answers.list !== list) this.answers = { list, known: new Map() }
    const question = JSON.stringify([Object.entries(filter), sortField, order])
    const known = this.answers.known.get(question)
    if (known) return [...known]
    const wanted = Object.entries(filter) as [keyof NoteListRecord, unknown][]
    const matches = list.filter((note) => wanted.every(([field, value]) => note[field] === value))
    const sign = order === 'desc' ? -1 : 1
    const answer = matches.toSorted((a, b) => sign * compare(a[sortField], b[sortField]))
    this.answers.known.set(question, answer)
    return [...answer]
  }

  /** The one changed last comes first. */
  selectMatching(isWanted: (note: StoredNote) => boolean): StoredNote[] {
    return this.records.list.filter(isWanted).toSorted((a, b) => compare(b.updateTime, a.updateTime))
  }

  selectNoteListNotDel(filter?: NoteFilter, sortField?: keyof NoteListRecord, order?: SortOrder): StoredNote[] {
    return this.selectNoteList(filter, sortField, order).filter(
      (note) => !((note.localActionV2 ?? 0) & NOTE_ACTION_V2.DELETE),
    )
  }

  selectNoteListExRich(filter?: NoteFilter, sortField?: keyof NoteListRecord, order?: SortOrder): StoredNote[] {
    return this.selectNoteList(filter, sortField, order).filter((note) => note.type !== NOTE_TYPE.RICH)
  }

  insertNoteList(record: NoteFields): Promise<void> {
    const stored = this.selectOne(record.noteId)
    if (stored) return this.merge(stored, record, record.localActionV2)
    this.marks.set(record.noteId, record.localActionV2)
    const list = [...this.records.list, asStored(makeNote(this.inLiveFolder(record))) as StoredNote]
    this.keepIndex(list, () => this.places.set(record.noteId, list.length - 1))
    return this.records.replaceAll(list)
  }

  updateNoteList(record: NoteFields): Promise<void> {
    return this.updateById(record.noteId, makeNote(record))
  }

  async updateById(noteId: string, fields: Omit<NoteFields, 'noteId'>): Promise<void> {
    const stored = this.selectOne(noteId)
    if (!stored) return LOG_ERR('updateNoteList fail', noteId)
    await this.merge(stored, fields, fields.localActionV2)
  }

  /**
   * Merges the record and adds its pending bits to the stored ones; DEFAULT clears them all. A note that has got its
   * cloud id meanwhile is found under its old one.
   */
  async updateNoteListV2(record: NoteFields): Promise<void> {
    const noteId = this.selectOne(record.noteId) ? record.noteId : getRealId(record.noteId)
    const stored = this.selectOne(noteId)
    if (!stored) return LOG_ERR('updateNoteListV2 fail', record.noteId)
    const copy = { ...makeNote(record), noteId }
    const { localActionV2 } = copy
    const bits = localActionV2 ? { localActionV2: localActionV2 | (stored.localActionV2 ?? 0) } : {}
    await this.merge(stored, { ...copy, ...bits }, localActionV2)
  }

  /** Gives the record a new id; a record that already has it is replaced. */
  async updateNoteId(oldId: string, newId: string): Promise<void> {
    const stored = this.selectOne(oldId)
    if (!stored || oldId === newId) return
    const renamed = asStored({ ...stored, noteId: newId })
    this.marks.rename(oldId, newId)
    await this.records.replaceAll(
      this.records.list.filter((note) => note.noteId !== newId).map((note) => (note === stored ? renamed : note)),
    )
  }

  deleteNoteList(noteId: string): Promise<void> {
    this.marks.forget(noteId)
    return this.records.remove((note) => note.noteId === noteId)
  }

  /** Removes some records and puts others in, each in the place of the one with its id, in one write. */
  replaceRecords(removed: ReadonlySet<StoredNote>, records: readonly StoredNote[]): Promise<void> {
    const ids = new Set(records.map((note) => note.noteId))
    const kept = this.records.list.filter((note) => !removed.has(note) && !ids.has(note.noteId))
    return this.records.replaceAll([...kept, ...records.map(asStored)])
  }

  /** Tells in which folder a note is shown. */
  folderResolver(): (dir: string | undefined) => string {
    return shownFolderOf(this.folders())
  }

  /** The folder's path, name by name. */
  findDirNameArr(dirs: readonly NoteFolder[], dirId: string): string[] {
    return folderNames(dirs.length ? dirs : this.folders(), dirId)
  }

  async recycleNote(noteId: string): Promise<void> {
    const stored = this.selectOne(noteId)
    if (!stored) return LOG_ERR('appDelNote fail', noteId)
    // Restored, the note would bring back its folder.
    const dir = this.isFolderGone(stored.dir) ? '0' : stored.dir
    const names = this.findDirNameArr([], dir ?? '0')
    const dirName = names.length ? `/${names.join('/')}` : ''
    const fields = { ...(dir !== stored.dir && { dir }), dirName, appDel: 1 }
    await this.swapBits(stored, NOTE_ACTION_V2.RECYCLE_DEL, NOTE_ACTION_V2.APP_DEL, fields)
  }

  async recoverNote(noteId: string): Promise<void> {
    const stored = this.selectOne(noteId)
    if (!stored) return LOG_ERR('recycleNote fail', noteId)
    await this.swapBits(stored, NOTE_ACTION_V2.APP_DEL, NOTE_ACTION_V2.RECYCLE_DEL, { appDel: 0 })
  }

  markUpdateContent(noteId: string): Promise<void> {
    return this.updateNoteListV2({ noteId, updateTime: Date.now(), localActionV2: NOTE_ACTION_V2.UPDATE })
  }

  /** Puts the note at a place of its folder's manual order, or first into that folder. */
  async updateSeqById(noteId: string, { dragEndIdx, dir }: { dragEndIdx?: number; dir?: string }): Promise<void> {
    const moved = this.selectOne(noteId)
    const siblings = manualOrder(this.selectNoteList({ appDel: 0, isDel: 0, ...(dir ? { dir } : {}) }))
    const isNew = !siblings.includes(moved as StoredNote)
    if (!moved || (isNew && !dir)) return
    const order = siblings.filter((note) => note !== moved)
    order.splice(Math.max(0, dragEndIdx || 0), 0, moved)
    const places = new Map(order.map((note, place) => [note.noteId, place]))
    const move = isNew ? this.moveInto(moved, dir ?? '') : {}
    if (isNew) this.marks.set(noteId, NOTE_ACTION_V2.UPDATE_PROP)
    const list = this.records.list.map((note) => {
      const place = places.get(note.noteId)
      if (note === moved) return withFields(note, { ...move, dragEndIdx: place ?? 0 }, move.localActionV2)
      return place === undefined || note.dragEndIdx === place ? note : Object.freeze({ ...note, dragEndIdx: place })
    })
    this.keepIndex(list)
    await this.records.replaceAll(list)
  }

  getVersion(): unknown {
    return this.records.head['version']
  }

  setVersion(version: number): Promise<void> {
    return this.records.setHead({ version })
  }

  /** The recordings whose transcripts still lack their blanks; undefined until somebody has looked. */
  getTranscriptsToRestore(): string[] | undefined {
    const ids = this.records.head['transcriptsToRestore']
    return Array.isArray(ids) ? ids.map(String) : undefined
  }

  setTranscriptsToRestore(noteIds: readonly string[]): Promise<void> {
    return this.records.setHead({ transcriptsToRestore: noteIds })
  }

  /** Notes down what a push is about to send. Nothing when the note is gone or has nothing to push. */
  async beginPush(noteId: string): Promise<PushTicket | undefined> {
    const record = this.selectOne(getRealId(noteId))
    if (!record?.localActionV2) return undefined
    const ticket = { record, takenAt: this.marks.now }
    const { replaced, changedProps } = record
    if (changedProps)
      await this.merge(record, { replaced: onItsWay({ replaced, ownChanges: changedProps.split(',') }).replaced })
    return ticket
  }

  /**
   * The push was accepted: clears the bits that it carried and takes the cloud's fields. A bit that was set again
   * since stays pending, and the note then keeps its own `updateTime`.
   */
  async finishPush({ record, takenAt }: PushTicket, fields: Omit<NoteFields, 'noteId'> = {}): Promise<void> {
    const noteId = getRealId(record.noteId)
    const stored = this.selectOne(noteId)
    if (!stored) return
    const kept = this.marks.setSince(noteId, takenAt)
    const localActionV2 = (stored.localActionV2 ?? 0) & (~(record.localActionV2 ?? 0) | kept)
    const { updateTime, ...others } = fields
    const time = kept || updateTime === undefined ? {} : { updateTime }
    const { protime } = others
    const sent = protime
      ? asSent({ ownChanges: record.changedProps?.split(','), replaced: stored.replaced }, protime)
      : {}
    await this.merge(stored, { ...others, ...time, replaced: sent.replaced, localActionV2 })
  }

  /** By the cloud's clock. */
  forgetReplaced(time: number): Promise<void> {
    return this.records.mergeAll(
      (note) => isOutlived(note, time),
      () => ({ replaced: undefined }),
    )
  }

  protected override backupPath(): string {
    return join(this.basePath, Constants.DB_NAME_BACK)
  }

  protected override defaults(): { list: StoredNote[]; version: number } {
    return { list: [], version: NOTE_LIST_VERSION }
  }

  /** Version 0 knew one pending action per note, and counted handwritten notes as downloaded too early. */
  private async upgrade(): Promise<void> {
    LOG_WRN('正在使用V0版本数据库,切换至V2', this.records.list.length)
    await Promise.all(
      this.records.list
        .filter((note) => note.type === NOTE_TYPE.COMPLEX)
        .map((note) => removedownloadMarked(note.noteId, this.basePath)),
    )
    const names = Object.keys(NOTE_ACTION) as (keyof typeof NOTE_ACTION)[]
    const list = this.records.list.map((note) => {
      const name = names.find((one) => String(NOTE_ACTION[one]) === String(note.localAction))
      return name ? asStored({ ...note, localActionV2: NOTE_ACTION_V2[name] }) : note
    })
    await Promise.all([this.records.replaceAll(list), this.setVersion(NOTE_LIST_VERSION)])
  }

  /** `set` are the pending bits that this change sets anew. */
  private merge(stored: StoredNote, fields: Partial<NoteFields>, set?: number): Promise<void> {
    this.marks.set(stored.noteId, set)
    const place = this.placeOf(stored.noteId) ?? -1
    const list = this.records.list.with(place, withFields(stored, fields, set))
    this.keepIndex(list)
    return this.records.replaceAll(list)
  }

  private swapBits(stored: StoredNote, off: number, on: number, fields: NoteFilter): Promise<void> {
    const localActionV2 = ((stored.localActionV2 ?? 0) & ~off) | on
    return this.merge(stored, { ...fields, localActionV2 }, on)
  }

  /** Another window or device may have deleted the folder in which a note is being made: no list would show it there. */
  private inLiveFolder(record: NoteFields): NoteFields {
    const { dir, localActionV2 = 0 } = record
    const isGone = !!(localActionV2 & NOTE_ACTION_V2.CREATE) && this.isFolderGone(dir)
    return isGone ? { ...record, dir: '0', dirName: '默认' } : record
  }

  private isFolderGone(dir: string | undefined): boolean {
    return !!dir && this.folders().some((one) => one.isDel === 1 && (one.dirId === dir || one.tempId === dir))
  }

  private moveInto(note: StoredNote, dir: string): NoteFilter {
    const folder = this.folders().find((one) => one.dirId === dir || one.tempId === dir)
    return {
      dir,
      dirName: folder?.dirName as string,
      localActionV2: (note.localActionV2 ?? 0) | NOTE_ACTION_V2.UPDATE_PROP,
    }
  }

  private placeOf(noteId: string): number | undefined {
    const { list } = this.records
    if (this.indexed !== list) {
      // Of two records with one id, which only other programs write, the first counts.
      this.places = new Map(list.map((note, place): [string, number] => [note.noteId, place]).toReversed())
      this.indexed = list
    }
    return this.places.get(noteId)
  }

  /** The next state of the list has every note at its old place; spares the index. */
  private keepIndex(next: readonly StoredNote[], add?: () => void): void {
    this.placeOf('')
    add?.()
    this.indexed = next
  }
}

const { UPDATE_PROP, APP_DEL, RECYCLE_DEL } = NOTE_ACTION_V2
const PROPERTY_BITS = UPDATE_PROP | APP_DEL | RECYCLE_DEL

/** `set` are the pending bits that come with the fields. */
function withFields(stored: StoredNote, fields: Partial<NoteFields>, set?: number): StoredNote {
  const before = stored.changedProps?.split(',') ?? []
  // Of the recycle bin the bits tell.
  const back = takenBack(stored, fields, set ? before.filter((name) => name !== 'appDel') : [])
  const props = changedProps(stored, fields, set)
    ?.split(',')
    .filter((name) => !back.includes(name))
  const changed = NOTE_PROPERTIES.filter(
    (name) => props?.includes(name) && fields[name] !== undefined && fields[name] !== stored[name],
  )
  const replaced = withoutFields(replacedBy(stored, changed, before, { madeAt: Date.now() }), back)
  return asStored({ ...stored, replaced, ...fields, changedProps: props?.join() }) as StoredNote
}

function changedProps(stored: StoredNote, fields: Partial<NoteFields>, set = 0): StoredNote['changedProps'] {
  const { localActionV2: before = 0, changedProps: known } = stored
  if (!((fields.localActionV2 ?? before) & PROPERTY_BITS)) return undefined
  if (!(set & PROPERTY_BITS)) return known
  const given = NOTE_PROPERTIES.filter((name) => fields[name] !== undefined)
  // A new content comes with all that it changes; a bit alone may stand for what was changed before.
  const isNamed = given.length > 0 || !!(set & NOTE_ACTION_V2.UPDATE)
  const isKnown = isNamed && (known !== undefined || !(before & PROPERTY_BITS))
  const changed = given.filter((name) => fields[name] !== stored[name])
  return isKnown ? [...new Set([...(known?.split(',') ?? []), ...changed])].filter(Boolean).join() : undefined
}

/** Copies what the source has of the list's fields; sets no defaults. */
export function makeNote(source: NoteFields): NoteFields {
  const own = RECORD_FIELDS.filter((field) => Object.hasOwn(source, field))
  return { ...Object.fromEntries(own.map((field) => [field, source[field]])), noteId: source.noteId }
}

function folderNames(dirs: readonly NoteFolder[], dirId: string, met = new Set<NoteFolder>()): string[] {
  if (!dirId || dirId === '0') return []
  return dirs
    .filter((folder) => (folder.dirId === dirId || folder.tempId === dirId) && !met.has(folder))
    .flatMap((folder) => {
      met.add(folder)
      return [...folderNames(dirs, folder.pid, met), folder.dirName.replaceAll('<', '&lt;')]
    })
}

/** Newest first, then by hand; a note without a place of its own stays where its age puts it. */
function manualOrder(notes: readonly StoredNote[]): StoredNote[] {
  const byAge = notes.toSorted((a, b) => compare(b.createTime, a.createTime))
  const placed = byAge.filter((note) => typeof note.dragEndIdx === 'number')
  placed.sort((a, b) => compare(a.dragEndIdx, b.dragEndIdx))
  let next = 0
  return byAge.map((note) => (typeof note.dragEndIdx === 'number' ? (placed[next++] ?? note) : note))
}

function compare(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b
  const [left, right] = [textOf(a), textOf(b)]
  return left === right ? 0 : left < right ? -1 : 1
}
