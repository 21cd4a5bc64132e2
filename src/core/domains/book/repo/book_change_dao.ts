import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { readWholeFile, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { BaseDao } from '../../../platform/dao/base_dao.ts'
import { StoredState } from '../../../platform/dao/stored_state.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'

/** Where the files of cloud books lie, `book_mapping.txt` in the books folder: one line CLOUD-ID=PATH for each. */
export class BookChangeDao extends BaseDao {
  private static instance?: BookChangeDao

  static getInstance(): BookChangeDao {
    return (this.instance ??= new BookChangeDao())
  }

  private opened: StoredState<ReadonlyMap<string, string>> | undefined
  override dbName = 'book_mapping.txt'

  async open(): Promise<void> {
    const path = join(this.booksPath, this.dbName)
    try {
      const bytes = await readWholeFile(path)
      const books: ReadonlyMap<string, string> = parseLines(bytes?.toString('utf8') ?? '')
      const opened = new StoredState(path, books, (map) =>
        writeWholeFile(path, Array.from(map, (entry) => entry.join('=')).join('\n')),
      )
      this.opened = opened
      if (bytes) LOG_INF('加载book_change文件: ', path, books.size)
      else {
        await mkdir(this.booksPath, { recursive: true })
        await opened.set(new Map())
        LOG_INF('创建新的book_change文件: ', path)
      }
    } catch (error) {
      LOG_ERR('初始化BookChangeDao失败:', error)
      throw error
    }
  }

  /** `line` is CLOUD-ID=PATH; a book that is listed keeps its path. */
  async addBook(line: string): Promise<void> {
    const [key = '', value = ''] = line.split('=').map((part) => part.trim())
    if (!line.includes('=')) LOG_ERR('数据格式错误，应为 cloudid=localPath 格式')
    else if (!key || !value) LOG_ERR('数据格式错误，cloudid或localPath为空')
    else if (this.hasBook(key)) LOG_INF('书籍已存在: ', key)
    else {
      await this.save(new Map([...this.books.value, [key, value]]), '添加书籍失败:')
      LOG_INF('添加书籍: ', key, value)
    }
  }

  async deleteBook(cloudId: string): Promise<void> {
    const key = cloudId.trim()
    if (!this.hasBook(key)) {
      LOG_INF('书籍不存在: ', key)
      return
    }
    await this.save(new Map([...this.books.value].filter(([id]) => id !== key)), '删除书籍失败:')
    LOG_INF('删除书籍: ', key)
  }

  getAllBooks = (): Map<string, string> => new Map(this.books.value)
  getLocalPath = (cloudId: string): string | undefined => this.books.value.get(cloudId.trim())
  hasBook = (cloudId: string): boolean => this.books.value.has(cloudId.trim())
  getCount = (): number => this.books.value.size

  private get books(): StoredState<ReadonlyMap<string, string>> {
    if (!this.opened) throw new Error(`${this.dbName} is not open`)
    return this.opened
  }

  private async save(books: ReadonlyMap<string, string>, failure: string): Promise<void> {
    try {
      await this.books.set(books)
    } catch (error) {
      LOG_ERR('保存book_change文件失败:', error)
      LOG_ERR(failure, error)
      throw error
    }
  }
}

function parseLines(text: string): Map<string, string> {
  const entries = text.split('\n').map((line) => line.split('=').map((part) => part.trim()))
  return new Map(entries.flatMap(([key, value]) => (key && value ? [[key, value] as const] : [])))
}
