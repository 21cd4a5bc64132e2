import { join } from 'node:path'
import { BaseDao } from './base_dao.ts'
import type { RecordKind } from './record_changes.ts'
import { type OpenedRecordFile, type RecordFile, openRecordFile } from './record_file.ts'

/** Base class of the stores that keep their records in one readable JSON file. `open` comes before everything else. */
export abstract class RecordDao<T extends object> extends BaseDao {
  private opened: RecordFile<T> | undefined

  /** Reads the file, which is made when it is missing. */
  async open(): Promise<OpenedRecordFile<T>['found']> {
    const { file, found } = await openRecordFile<T>(this.path, this.defaults(), this.kind, this.backupPath())
    this.opened = file
    return found
  }

  protected abstract readonly kind: RecordKind<T>

  /** The file that stands in for a lost list. */
  protected backupPath(): string | undefined {
    return undefined
  }

  protected defaults(): { readonly list: readonly T[]; readonly [member: string]: unknown } {
    return { list: [] }
  }

  protected get path(): string {
    return join(this.basePath, this.dbName)
  }

  protected get records(): RecordFile<T> {
    if (!this.opened) throw new Error(`${this.dbName} is not open`)
    return this.opened
  }
}
