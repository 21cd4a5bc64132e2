import { LOG_WRN } from '../logging/core_log.ts'
import { ChangeJournal, type FileMark } from './change_journal.ts'
import { type FileForm, JournaledFile } from './journaled_file.ts'
import { isLocked } from './locked_record.ts'
import { type Hunk, type RecordKind, changesBetween, hasChanges, mergeChanges, withChanges } from './record_changes.ts'
import { type Fields, type Table, asStored } from './stored_record.ts'

export interface TableChange<T> {
  readonly hunks: readonly Hunk<T>[]
  readonly head?: Fields
}

/** With more records in one write, the file is replaced whole. */
const MOST_RECORDS = 1000

export interface OpenedTable<T> {
  readonly table: Table<T>
  readonly file: JournaledFile<Table<T>, TableChange<T>>
  /** Only an exact table may stay as file and journal have it. Of a damaged journal changes may be missing. */
  readonly journal: 'exact' | 'merged' | 'damaged'
}

/**
 * Lays what the journal of a file has over the table that was read from it. Without `mark` that is what could be saved
 * of a lost file.
 */
export async function openTable<T extends object>(
  path: string,
  stored: Table<T>,
  kind: RecordKind<T>,
  form: Omit<FileForm<Table<T>, TableChange<T>>, 'changes'>,
  mark?: FileMark,
): Promise<OpenedTable<T>> {
  const journal = await ChangeJournal.of<TableChange<T>>(path)
  if (journal.isDamaged) LOG_WRN(`[store] changes may be missing in the journal of ${path}`)
  const { table, isExact } = replay(stored, journal, kind, mark)
  const file = new JournaledFile(path, { ...form, changes: tableChanges }, table, journal, mark)
  return { table, file, journal: journal.isDamaged ? 'damaged' : isExact ? 'exact' : 'merged' }
}

function replay<T extends object>(
  stored: Table<T>,
  { found }: ChangeJournal<TableChange<T>>,
  kind: RecordKind<T>,
  mark?: FileMark,
): { table: Table<T>; isExact: boolean } {
  const changes = found.filter((line) => 'change' in line)
  const marks = found.filter((line) => 'file' in line)
  const own = marks.findLast((line) => line.file === String(mark))
  // A program that knows no journals may have changed the file. After a crash during a merge it had the changes already.
  const isIn = ({ n }: { readonly n: number }) =>
    changes.some((line) => line.n <= n && hasChanges(stored.list, line.change.hunks, kind))
  let { n } = own ?? (mark && marks.findLast(isIn)) ?? { n: 0 }
  let isExact = !!own || !found.length
  let { head, list } = stored
  for (const line of changes) {
    if (line.n <= n) continue
    const hunks = line.change.hunks.map((hunk) => ({ ...hunk, added: hunk.added.map(asStored) }))
    isExact &&= line.n === n + 1
    list = isExact ? withChanges(list, hunks) : mergeChanges(list, hunks, kind, !mark || !!own)
    head = { ...head, ...line.change.head }
    n = line.n
  }
  return { table: { head, list }, isExact }
}

function tableChanges<T extends object>(before: Table<T>, after: Table<T>): TableChange<T> | undefined {
  const hunks = changesBetween(before.list, after.list)
  const removed = hunks.flatMap((hunk) => hunk.removed)
  const added = hunks.flatMap((hunk) => hunk.added)
  if (removed.length + added.length > MOST_RECORDS) return undefined
  // What a newly locked note shows must leave the file.
  if (added.some(isLocked) && !removed.every(isLocked)) return undefined
  return after.head === before.head ? { hunks } : { hunks, head: after.head }
}
