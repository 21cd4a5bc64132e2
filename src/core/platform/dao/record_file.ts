import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { freeMemory } from '../../../base/node/spare_memory.ts'
import { type FilePiece, type StoredValue, readStored, writeWholeFile } from '../../../base/node/whole_file.ts'
import { LOG_ERR, LOG_WRN } from '../logging/core_log.ts'
import { FileMark } from './change_journal.ts'
import { isLocked, openRecord, sealRecord } from './locked_record.ts'
import type { RecordKind } from './record_changes.ts'
import { salvageRecords } from './salvage.ts'
import { type Fields, type Table, asStored, deepFreeze } from './stored_record.ts'
import { StoredState } from './stored_state.ts'
import { type OpenedTable, openTable } from './table_journal.ts'

/** What `openRecordFile` found; a store that may lack records has to tell the sync, or they never come back. */
export interface OpenedRecordFile<T extends object> {
  readonly file: RecordFile<T>
  readonly found: 'records' | 'incomplete' | 'missing' | 'damaged'
}

/**
 * A list of records in memory and in one file, by default as readable JSON, `{"list": [...], ...}` indented by two
 * spaces.
 *
 * Records are frozen and replaced, never changed, so the list can be handed out as it is, and each record's text is
 * made once: a change among 10,000 records costs one record's text and the writing of the file.
 */
export class RecordFile<T extends object> {
  private readonly state: StoredState<Table<T>>
  private readonly file: OpenedTable<T>['file']

  constructor(path: string, { table, file }: OpenedTable<T>) {
    this.file = file
    this.state = new StoredState(path, table, (state) => file.write(state))
  }

  get list(): readonly T[] {
    return this.state.value.list
  }

  get head(): Fields {
    return this.state.value.head
  }

  append(record: T): Promise<void> {
    return this.replaceAll([...this.list, asStored(record)])
  }

  /** Lays the fields over the record at that place of the list; a field that is undefined is removed. */
  merge(place: number, fields: Partial<T>): Promise<void> {
    const record = this.list[place]
    if (!record) return Promise.resolve()
    return this.replaceAll(this.list.with(place, asStored({ ...record, ...fields })))
  }

  mergeFirst(matches: (record: T) => boolean, fields: Partial<T>): Promise<void> | undefined {
    const place = this.list.findIndex(matches)
    return place < 0 ? undefined : this.merge(place, fields)
  }

  /** Changes all of these records in one write. */
  mergeAll(matches: (record: T) => boolean, fieldsOf: (record: T) => Partial<T>): Promise<void> {
    if (!this.list.some(matches)) return Promise.resolve()
    return this.replaceAll(
      this.list.map((record) => (matches(record) ? asStored({ ...record, ...fieldsOf(record) }) : record)),
    )
  }

  /** Puts other records in the place of some and new ones at the end, in one write. */
  mergeAndAppend(changed: (record: T) => T | false | undefined, added: readonly T[]): Promise<void> {
    const list = this.list.map((record) => {
      const next = changed(record)
      return next ? asStored(next) : record
    })
    return this.replaceAll([...list, ...added.map(asStored)])
  }

  /** Fulfilled at once when there is nothing to remove. */
  remove(matches: (record: T) => boolean): Promise<void> {
    const kept = this.list.filter((record) => !matches(record))
    return kept.length === this.list.length ? Promise.resolve() : this.replaceAll(kept)
  }

  /** The records must come from this list or from `asStored`. */
  replaceAll(list: readonly T[]): Promise<void> {
    return this.state.set({ head: this.head, list })
  }

  setHead(fields: Fields): Promise<void> {
    return this.state.set({ head: { ...this.head, ...fields }, list: this.list })
  }

  /** Writes the list as it is, and nothing of it into a journal. */
  replaceFile(): Promise<void> {
    this.file.replaceNext()
    return this.setHead({})
  }
}

/** A record's JSON text, as it stands in the file. */
export function recordText(record: object): Uint8Array {
  textsUnused.refresh()
  let text = texts.get(record)
  if (!text) {
    text = Buffer.from(indented(record, 4), 'utf8')
    texts.set(record, text)
  }
  return text
}

/**
 * Opens a list. A missing file is made, from the backup when there is one, else with the defaults; so is a damaged
 * one, which is kept under another name and gives the records that are still whole.
 */
export async function openRecordFile<T extends object>(
  path: string,
  defaults: { readonly list: readonly T[]; readonly [member: string]: unknown },
  kind: RecordKind<T>,
  backupPath?: string,
): Promise<OpenedRecordFile<T>> {
  const mark = new FileMark()
  const stored = await readTable<T>(path, backupPath !== undefined, mark)
  // A file without a list, such as "{}", is one that nobody has begun.
  const isHere = stored.kind === 'found' && !!stored.value.head['list']
  const { head, list } = isHere ? stored.value : await rebuildTable(path, defaults.list, kind, backupPath)
  const isOpen = list.some((record) => isLocked(record) && !sealedForms.has(record))
  const afterWrite = backupPath === undefined ? undefined : keepBackup(path, backupPath, kind)
  const table = { head: { ...defaults, ...head, list: [] }, list }
  const opened = await openTable(path, table, kind, { content: fileText, afterWrite }, isHere ? mark : undefined)
  const file = new RecordFile<T>(path, opened)
  if (isHere && !isOpen && opened.journal === 'exact') opened.file.beginAsWritten()
  else await file.replaceFile()
  if (isHere) return { file, found: opened.journal === 'damaged' ? 'incomplete' : 'records' }
  return { file, found: stored.kind === 'damaged' ? 'damaged' : 'missing' }
}

async function rebuildTable<T extends object>(
  path: string,
  defaults: readonly T[],
  { idOf }: RecordKind<T>,
  backupPath?: string,
): Promise<Table<T>> {
  const older = backupPath === undefined ? undefined : await readTable<T>(backupPath, true)
  const hasBackup = backupPath !== undefined && older?.kind === 'found'
  const since = hasBackup ? (await stat(backupPath)).mtimeMs : 0
  const salvaged = (await salvageRecords<T>(path, { since })).map(fromFile)
  if (!hasBackup) return { head: {}, list: salvaged.length ? salvaged : defaults.map(asStored) }
  const ids = new Set(salvaged.map(idOf))
  const { head, list } = older.value
  return { head, list: [...salvaged, ...list.filter((record) => !ids.has(idOf(record)))] }
}

/** With `needsList`, a file without the `list` member is damaged instead of empty. */
async function readTable<T extends object>(
  path: string,
  needsList: boolean,
  mark?: FileMark,
): Promise<StoredValue<Table<T>>> {
  const stored = await readStored(path, async (bytes) => {
    mark?.add(bytes)
    const table = await parseTable<T>(bytes)
    if (needsList && !table.head['list']) throw new TypeError('the list is missing')
    return table
  })
  if (stored.kind === 'damaged') LOG_ERR(`[store] damaged file set aside as ${stored.setAsidePath}`, stored.cause)
  return stored
}

/**
 * What to fall back on when the file is damaged one day: a copy from each start, and another one whenever the list has
 * doubled since, as in the first session. An empty list never takes the place of a full one. What a newly locked note
 * shows leaves the copy, too.
 */
function keepBackup<T extends object>(
  path: string,
  backupPath: string,
  { idOf }: RecordKind<T>,
): (table: Table<T>) => Promise<void> {
  let kept = 0
  let locked = new Set<string>()
  return async ({ list }) => {
    const lockedNow = list.filter(isLocked).map(idOf)
    const isDue = list.length >= 2 * kept || lockedNow.some((id) => !locked.has(id))
    if (list.length === 0 || !isDue) return
    try {
      // shorter pieces would be joined first, in the busiest moment of a start
      await writeWholeFile(backupPath, createReadStream(path, { highWaterMark: BLOCK_BYTES }))
      kept = list.length
      locked = new Set(lockedNow)
    } catch (error) {
      LOG_WRN(`[store] no new backup of ${path}`, error)
    }
  }
}

/** Longer than a changed list waits for its file to be written, which needs them all. */
const TEXTS_KEPT_MS = 65_000
/**
 * Those of 10,000 notes take 17 MB, for a list that pages ask for once and a file that is written after changes. What is
 * needed again later is made anew, in a fifth of a second for all of them.
 */
let texts = new WeakMap<object, Uint8Array>()
const textsUnused = setTimeout(() => {
  texts = new WeakMap()
  freeMemory({ flavor: 'last-resort' }) // nothing else would take the space back while the core is idle
}, TEXTS_KEPT_MS).unref()
/** Of each locked record what stands in the file. */
const sealedForms = new WeakMap<object, object>()

function fromFile<T extends object>(stored: T): T {
  const opened = openRecord(stored)
  if (opened) sealedForms.set(opened, deepFreeze(stored))
  return deepFreeze(opened ?? stored)
}

function toFile(record: object): object {
  if (!isLocked(record)) return record
  const sealed = sealedForms.get(record) ?? sealRecord(record)
  sealedForms.set(record, sealed)
  return sealed
}

const LIST_START = '\n  "list": ['
const RECORD_START = Buffer.from('\n    {')
const RECORD_END = Buffer.from('\n    }')
const CLOSING_BRACE = '}'.charCodeAt(0)
const COMMA = ','.charCodeAt(0)
const PARSE_STEP_MS = 10

const BLOCK_BYTES = 1 << 20

/** Reads the list record by record, yielding to the event loop; a file in another layout is parsed as a whole. */
async function parseTable<T extends object>(bytes: Buffer): Promise<Table<T>> {
  return (await parseByRecord<T>(bytes)) ?? parseWhole<T>(bytes)
}

async function parseByRecord<T extends object>(bytes: Buffer): Promise<Table<T> | undefined> {
  const start = bytes.indexOf(LIST_START)
  if (start < 0) return undefined
  const list: T[] = []
  let at = start + LIST_START.length
  let pauseAt = performance.now() + PARSE_STEP_MS
  try {
    while (standsAt(bytes, RECORD_START, at)) {
      const end = endOfRecord(bytes, at)
      const text = bytes.subarray(at + RECORD_START.length - 1, end)
      const stored = JSON.parse(text.toString('utf8')) as T
      texts.set(stored, text)
      list.push(fromFile(stored))
      at = end
      if (bytes[at] !== COMMA) break
      at += 1
      if (performance.now() < pauseAt) continue
      await nextTurn()
      pauseAt = performance.now() + PARSE_STEP_MS
    }
    textsUnused.refresh()
    const around = bytes.toString('utf8', 0, start + LIST_START.length) + bytes.toString('utf8', at)
    return { head: JSON.parse(around) as Fields, list }
  } catch {
    // Another layout or a damaged file: parsing it as a whole tells which.
    return undefined
  }
}

/** Looks for braces, which are rare: a search for the whole ending would stop at every line. */
function endOfRecord(bytes: Buffer, start: number): number {
  for (let at = bytes.indexOf(CLOSING_BRACE, start); at >= 0; at = bytes.indexOf(CLOSING_BRACE, at + 1))
    if (standsAt(bytes, RECORD_END, at + 1 - RECORD_END.length)) return at + 1
  throw new SyntaxError('a record has no end')
}

function standsAt(bytes: Uint8Array, piece: Uint8Array, at: number): boolean {
  for (let place = 0; place < piece.length; place++) if (bytes[at + place] !== piece[place]) return false
  return true
}

const parseWhole = <T extends object>(bytes: Buffer): Table<T> => parseTableText(bytes.toString('utf8'))

/** Throws for a text that is not a list of records. */
export function parseTableText<T extends object>(text: string): Table<T> {
  const head = JSON.parse(text) as Fields | null
  const list = head?.['list'] ?? []
  if (
    !head ||
    Array.isArray(head) ||
    !Array.isArray(list) ||
    !list.every((record) => typeof record === 'object' && record)
  )
    throw new TypeError('not a list of records')
  return { head, list: (list as T[]).map(fromFile) }
}

function* fileText<T extends object>({ head, list }: Table<T>): Generator<FilePiece> {
  let before = '{\n  '
  for (const [name, value] of Object.entries(head)) {
    yield `${before}${JSON.stringify(name)}: `
    if (name === 'list') yield* listText(list)
    else yield indented(value, 2)
    before = ',\n  '
  }
  yield '\n}'
}

function* listText(list: readonly object[]): Generator<FilePiece> {
  for (const [place, record] of list.entries()) {
    yield place ? ',\n    ' : '[\n    '
    yield recordText(toFile(record))
  }
  yield list.length ? '\n  ]' : '[]'
}

/** JSON text has line breaks only between its tokens. */
const indented = (value: unknown, spaces: number): string =>
  JSON.stringify(value, null, 2).replaceAll('\n', `\n${' '.repeat(spaces)}`)
