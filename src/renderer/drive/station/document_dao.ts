const STORE = 'document_store'
const VERSION = 1

interface Keyed {
  readonly id: number
}

/** The file station's records of one user, in the page's database. */
export class DocumentDao<Item extends object> {
  private readonly name: string
  private database: IDBDatabase | undefined

  constructor(userId: string) {
    this.name = `document_info${userId}`
  }

  async init(): Promise<void> {
    const request = indexedDB.open(this.name, VERSION)
    request.onupgradeneeded = () => {
      if (request.result.objectStoreNames.contains(STORE)) return
      const store = request.result.createObjectStore(STORE, { keyPath: 'id', autoIncrement: true })
      store.createIndex('id', 'id', { unique: false })
    }
    this.database = await answer(request)
  }

  close(): void {
    this.database?.close()
    this.database = undefined
  }

  async add(record: Item): Promise<number> {
    return this.run('readwrite', async (store) => Number(await answer(store.add(record))))
  }

  async update(record: Item & Keyed): Promise<void> {
    await this.run('readwrite', (store) => answer(store.put(record)))
  }

  async remove(id: number | undefined): Promise<void> {
    if (id) await this.run('readwrite', (store) => answer(store.delete(id)))
  }

  async get(id: number): Promise<(Item & Keyed) | undefined> {
    return this.run('readonly', (store) => answer(store.get(id) as IDBRequest<Item & Keyed>))
  }

  async getAll(): Promise<(Item & Keyed)[]> {
    return this.run('readonly', (store) => answer(store.getAll() as IDBRequest<(Item & Keyed)[]>))
  }

  async clear(): Promise<void> {
    await this.run('readwrite', (store) => answer(store.clear()))
  }

  /** Reads and writes one record without a change of anybody else in between. */
  async change(id: number, compose: (stored: Item | undefined) => Item): Promise<void> {
    await this.run('readwrite', async (store) => {
      const stored = await answer(store.get(id) as IDBRequest<Item | undefined>)
      await answer(store.put({ ...compose(stored), id }))
    })
  }

  /** Adds what `choose` makes of all that is there, likewise; answers the new keys. */
  async addTo(choose: (stored: readonly (Item & Keyed)[]) => readonly Item[]): Promise<number[]> {
    return this.run('readwrite', async (store) => {
      const stored = await answer(store.getAll() as IDBRequest<(Item & Keyed)[]>)
      return (await Promise.all(choose(stored).map((item) => answer(store.add(item))))).map(Number)
    })
  }

  /** Settles when the transaction is complete, so that what was answered is stored. */
  private async run<T>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => Promise<T>): Promise<T> {
    if (!this.database) throw new Error('the file station is not open')
    const transaction = this.database.transaction(STORE, mode)
    const done = new Promise<void>((resolve, reject) => {
      const fail = () => reject(transaction.error ?? new Error('the file station was not stored'))
      transaction.oncomplete = () => resolve()
      transaction.onerror = fail
      transaction.onabort = fail
    })
    const [result] = await Promise.all([work(transaction.objectStore(STORE)), done])
    return result
  }
}

function answer<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error ?? new Error('the database refused'))
  })
}
