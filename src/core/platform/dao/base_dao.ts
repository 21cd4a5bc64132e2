import { join } from 'node:path'
import { decryptText, encryptText } from '../../../base/node/aes_codec.ts'
import { type StoredValue, readStored, writeWholeFile } from '../../../base/node/whole_file.ts'
import { AES_IV, AES_KEY } from '../../../base/settings.ts'
import { LOG_ERR } from '../logging/core_log.ts'
import { UserContext } from '../runtime/user_context.ts'
import type { FileMark } from './change_journal.ts'

/** What a store needs to know of the signed-in user; a test gives a temporary folder. */
export type StoreOwner = Pick<UserContext, 'userId' | 'cachePath' | 'booksPath'>

/**
 * Base class of every store of the user's data: where its file lies, and the encrypted form of a JSON value.
 * It keeps no copy in memory; a store that does answers its callers only after `writeJson`.
 */
export class BaseDao {
  readonly AES_KEY = { cryptkey: AES_KEY, iv: AES_IV } as const
  readonly userId: string
  /** The table's file in the user's data folder; each store sets its own. */
  dbName = ''
  private readonly owner: StoreOwner

  constructor(owner: StoreOwner = UserContext.getInstance()) {
    this.owner = owner
    this.userId = owner.userId
  }

  get basePath(): string {
    return this.owner.cachePath
  }

  get booksPath(): string {
    return this.owner.booksPath
  }

  /**
   * The stored table. A store that finds it missing or damaged starts over and must also forget its sync time, or the
   * cloud never sends the records again. A file that cannot be read is a failure and stays as it is; one that `parse`
   * refuses is damaged.
   */
  async openJson<T>(parse = (text: string) => JSON.parse(text) as T, mark?: FileMark): Promise<StoredValue<T>> {
    const path = join(this.basePath, this.dbName)
    const stored = await readStored(path, async (bytes) => {
      mark?.add(bytes)
      return parse(await decryptText(bytes))
    })
    if (stored.kind === 'damaged') LOG_ERR(`[store] damaged file set aside as ${stored.setAsidePath}`, stored.cause)
    return stored
  }

  /** The stored table, or the default when there is none to be had. */
  async readJson<T>(defaultValue: T): Promise<T> {
    const stored = await this.openJson<T>()
    return stored.kind === 'found' ? stored.value : defaultValue
  }

  /**
   * Writes the whole table; fulfilled when it is on disk. The value is read when the write begins, so changes made
   * while another write is under way share one write.
   */
  writeJson(value: unknown): Promise<void> {
    return writeWholeFile(join(this.basePath, this.dbName), () => encryptText(JSON.stringify(value)))
  }

  /** The encrypted form of a text, in pieces as `writeWholeFile` takes them. */
  encode(text: string): Iterable<Buffer> {
    return encryptText(text)
  }

  /** The text of encrypted bytes; empty, with an error line, when they are damaged. */
  async decode(bytes: Uint8Array): Promise<string> {
    try {
      return await decryptText(bytes)
    } catch (error) {
      LOG_ERR('[store] bytes do not decrypt', error)
      return ''
    }
  }
}
