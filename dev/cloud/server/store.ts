import { appendFile, readFileSync, renameSync, writeFileSync, mkdirSync, existsSync } from 'node:fs'
import { join } from 'node:path'

/** Records of one kind, kept per user in the order in which they came. */
export interface Table<T> {
  all(userId: string): T[]
  get(userId: string, id: string): T | undefined
  set(userId: string, id: string, record: T): T
  delete(userId: string, id: string): void
  users(): string[]
}

/**
 * The cloud's memory: tables in memory, and behind them one file to which every change is appended. Changes of one
 * moment go out in one write. A line cut off by a crash is dropped at the next start.
 */
export class Store {
  readonly folder: string
  private readonly file: string
  private readonly tables = new Map<string, Map<string, Map<string, unknown>>>()
  private waiting: string[] = []
  private writing: Promise<void> | undefined
  private last = 0
  private past = 0

  constructor(folder: string) {
    this.folder = folder
    this.file = join(folder, 'records.jsonl')
    mkdirSync(folder, { recursive: true })
    if (existsSync(this.file)) this.load()
  }

  /** The time of a write. It rises with every call, so no two writes share one. */
  stamp(): number {
    if (this.past) return ++this.past
    this.last = Math.max(this.last + 1, Date.now())
    return this.last
  }

  /**
   * Lets `work` write with stamps of the recent past. For filling a new account, which no device has seen yet: so many
   * writes in one moment would otherwise put the clock ahead of the day's.
   */
  writeInThePast(writes: number, work: () => void): void {
    this.past = Date.now() - writes - 60_000
    try {
      work()
    } finally {
      this.past = 0
    }
  }

  /** The time now: not before any write so far, and before every write to come. */
  now(): number {
    this.last = Math.max(this.last, Date.now())
    return this.last
  }

  table<T>(name: string): Table<T> {
    const users = this.users(name) as Map<string, Map<string, T>>
    return {
      all: (userId) => [...(users.get(userId)?.values() ?? [])],
      get: (userId, id) => users.get(userId)?.get(id),
      set: (userId, id, record) => {
        const records = users.get(userId) ?? new Map<string, T>()
        users.set(userId, records.set(id, record))
        this.waiting.push(JSON.stringify([name, userId, id, record]))
        return record
      },
      delete: (userId, id) => {
        if (users.get(userId)?.delete(id)) this.waiting.push(JSON.stringify([name, userId, id]))
      },
      users: () => [...users.keys()],
    }
  }

  /** Settles when every change so far is in the file. */
  async flush(): Promise<void> {
    while (this.writing) await this.writing
    if (!this.waiting.length) return
    const lines = [...this.waiting, JSON.stringify(['clock', '', '', this.last])]
    this.waiting = []
    this.writing = new Promise<void>((resolve, reject) => {
      appendFile(this.file, `${lines.join('\n')}\n`, (error) => (error ? reject(error) : resolve()))
    }).finally(() => (this.writing = undefined))
    await this.writing
  }

  /** What every table holds of one user, for tests and for a look by hand. */
  dump(userId: string): Record<string, unknown[]> {
    return Object.fromEntries([...this.tables].map(([name, users]) => [name, [...(users.get(userId)?.values() ?? [])]]))
  }

  private users(name: string): Map<string, Map<string, unknown>> {
    const users = this.tables.get(name) ?? new Map<string, Map<string, unknown>>()
    this.tables.set(name, users)
    return users
  }

  private load(): void {
    const content = readFileSync(this.file, 'utf8')
    const lines = content.split('\n')
    for (const line of lines) {
      const entry = parseLine(line)
      if (!entry) continue
      const [name, userId, id, record] = entry
      if (name === 'clock') {
        this.last = Number(record)
        continue
      }
      const users = this.users(name)
      const records = users.get(userId) ?? new Map<string, unknown>()
      if (record === undefined) records.delete(id)
      else users.set(userId, records.set(id, record))
    }
    let live = 0
    for (const users of this.tables.values()) for (const records of users.values()) live += records.size
    if (lines.length > 2 * live + 1000 || (content && !content.endsWith('\n'))) this.compact()
  }

  /** Rewrites the file with what still counts; also ends it properly after a crash. */
  private compact(): void {
    const lines: string[] = []
    for (const [name, users] of this.tables)
      for (const [userId, records] of users)
        for (const [id, record] of records) lines.push(JSON.stringify([name, userId, id, record]))
    lines.push(JSON.stringify(['clock', '', '', this.last]), '')
    writeFileSync(`${this.file}.new`, lines.join('\n'))
    renameSync(`${this.file}.new`, this.file)
  }
}

function parseLine(line: string): [string, string, string, unknown] | undefined {
  if (!line) return undefined
  try {
    return JSON.parse(line) as [string, string, string, unknown]
  } catch {
    return undefined // only the last line can be broken: the write that a crash cut off
  }
}
