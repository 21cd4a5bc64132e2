import { join } from 'node:path'
import { decryptRemains, encryptPieces } from '../../../base/node/aes_codec.ts'
import { BaseDao } from './base_dao.ts'
import { FileMark } from './change_journal.ts'
import type { RecordKind } from './record_changes.ts'
import { RecordFile, parseTableText } from './record_file.ts'
import { salvageRecords } from './salvage.ts'
import { type Table, asStored } from './stored_record.ts'
import { openTable } from './table_journal.ts'

/**
 * Base class of the stores that keep their records in one encrypted file, `{"list":[...],"version":1}`. `open` comes
 * before everything else.
 */
export abstract class EncryptedRecordDao<T extends object> extends BaseDao {
  private opened: RecordFile<T> | undefined

  /** False when the store had to start over, with what a damaged file still held: then the sync has to ask the cloud for everything again. */
  async open(): Promise<boolean> {
    const mark = new FileMark()
    const stored = await this.openJson<Table<T>>(parseTableText, mark)
    const { list, ...head } = this.defaults()
    const isHere = stored.kind === 'found'
    const path = join(this.basePath, this.dbName)
    const salvaged = isHere ? [] : await salvageRecords<T>(path, { textOf: decryptRemains })
    const found: Table<T> = isHere ? stored.value : { head, list: (salvaged.length ? salvaged : list).map(asStored) }
    const order = { list: [], ...found.head }
    const table = { ...found, head: { ...order, list: [] } }
    const opened = await openTable(path, table, this.kind, { content: encryptedTable }, isHere ? mark : undefined)
    this.opened = new RecordFile(path, opened)
    if (salvaged.length || opened.journal !== 'exact') await this.opened.replaceFile()
    return isHere && opened.journal !== 'damaged'
  }

  protected abstract readonly kind: RecordKind<T>

  protected defaults(): { readonly list: readonly T[]; readonly version: number } {
    return { list: [], version: 1 }
  }

  protected get records(): RecordFile<T> {
    if (!this.opened) throw new Error(`${this.dbName} is not open`)
    return this.opened
  }
}

const encryptedTable = <T extends object>(table: Table<T>): Iterable<Uint8Array> => encryptPieces(tableText(table))

function* tableText<T extends object>({ head, list }: Table<T>): Generator<Buffer> {
  let before = '{'
  for (const [name, value] of Object.entries(head)) {
    yield Buffer.from(`${before}${JSON.stringify(name)}:${name === 'list' ? '[' : JSON.stringify(value)}`)
    before = ','
    if (name !== 'list') continue
    for (const [place, record] of list.entries()) yield Buffer.from((place ? ',' : '') + JSON.stringify(record))
    yield Buffer.from(']')
  }
  yield Buffer.from('}')
}
