import { mkdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
// oxlint-disable-next-line import/default -- the rule does not understand the `export =` of its types
import Sqlite, { type Database, type Statement } from 'better-sqlite3-multiple-ciphers'
import { AES_KEY } from '../../../../base/settings.ts'
import { OPEN_MODEL_NOTE_EXTRACTOR_VERSION, OPEN_MODEL_NOTE_PIPELINE_VERSION, initializeSchema } from './schema.ts'
import { OPEN_MODEL_NOTE_TOKENIZER_VERSION } from './tokenizer.ts'

export interface OpenModelNoteIndexDocument {
  readonly noteId: string
  readonly noteType: string
  readonly title: string
  readonly summary: string
  readonly contentText: string
  readonly contentHash: string
  readonly sourceUpdateTime: number
  readonly resourceSignature: string
  readonly isEncrypted: boolean
  readonly indexState?: string
  readonly pipelineVersion?: number
  readonly tokenizerVersion?: number
  readonly extractorVersion?: number
  readonly indexedAt?: number
  /** Tokens separated by spaces; by default the text itself. */
  readonly titleTokens?: string
  readonly summaryTokens?: string
  readonly contentTokens?: string
}

type Params = readonly (string | number)[]

export const indexPath = (cachePath: string): string => join(cachePath, 'search', 'index.sqlite')

/** The engine's verdict on the file, a wrong key included. A locked file or a full disk is no damage. */
export const isDamage = (error: unknown): boolean =>
  error instanceof Sqlite.SqliteError && /^SQLITE_(CORRUPT|NOTADB)/.test(error.code)

/** An account's encrypted index file: documents, their full-text rows, and the jobs that wait. */
export class OpenModelNoteIndexDatabase {
  /** Deriving the key takes 150 ms. `onDamage` hears when a later statement finds the file damaged. */
  static open(cachePath: string, onDamage: () => void = () => undefined): OpenModelNoteIndexDatabase {
    if (!cachePath.trim()) throw new Error('OpenModel 笔记索引缺少账号 cachePath')
    const path = indexPath(cachePath.trim())
    mkdirSync(dirname(path), { recursive: true })
    const connection = new Sqlite(path)
    try {
      // In this order, and with `legacy`, the file has SQLCipher's form.
      connection.pragma("cipher = 'sqlcipher'")
      connection.pragma('legacy = 4')
      connection.pragma(`key = '${AES_KEY.replaceAll("'", "''")}'`)
      initializeSchema(connection)
      // A commit then survives the process without waiting for the disk, which the user's notes need more.
      connection.pragma('journal_mode = WAL')
      connection.pragma('synchronous = NORMAL')
    } catch (error) {
      connection.close()
      throw error
    }
    return new OpenModelNoteIndexDatabase(connection, onDamage)
  }

  private readonly connection: Database
  private readonly onDamage: () => void
  private readonly statements = new Map<string, Statement>()

  private constructor(connection: Database, onDamage: () => void) {
    this.connection = connection
    this.onDamage = onDamage
  }

  get<Row>(sql: string, params: Params = []): Row | undefined {
    return this.use(() => this.prepare(sql).get(params) as Row | undefined)
  }

  all<Row>(sql: string, params: Params = []): Row[] {
    return this.use(() => this.prepare(sql).all(params) as Row[])
  }

  run(sql: string, params: Params = []): void {
    this.use(() => this.prepare(sql).run(params))
  }

  exec(sql: string): void {
    this.use(() => this.connection.exec(sql))
  }

  transaction<T>(work: () => T): T {
    return this.use(() => this.connection.transaction(work).immediate())
  }

  upsertDocument(document: OpenModelNoteIndexDocument): void {
    const { noteId, title, summary, contentText } = document
    const { titleTokens = title, summaryTokens = summary, contentTokens = contentText } = document
    this.transaction(() => {
      this.deleteRows(noteId)
      const rowid = this.freeRowid()
      const values = [rowid, ...documentColumns(document)]
      this.run(
        `INSERT INTO open_model_note_documents (rowid, note_id, note_type, title, summary, content_text, content_hash,
           source_update_time, resource_signature, is_encrypted, index_state, pipeline_version, tokenizer_version,
           extractor_version, indexed_at)
         VALUES (${values.map(() => '?').join(', ')})`,
        values,
      )
      this.run(
        `INSERT INTO open_model_note_fts (rowid, note_id, title_tokens, summary_tokens, content_tokens)
         VALUES (?, ?, ?, ?, ?)`,
        [rowid, noteId, titleTokens, summaryTokens, contentTokens],
      )
    })
  }

  /** Takes the note's job with it. */
  removeDocument(noteId: string): void {
    this.transaction(() => {
      this.deleteRows(noteId)
      this.run('DELETE FROM open_model_note_jobs WHERE note_id = ?', [noteId])
    })
  }

  /** Leaves the note's job. */
  removeText(noteId: string): void {
    this.transaction(() => this.deleteRows(noteId))
  }

  close(): void {
    if (this.connection.open) this.connection.close()
  }

  /**
   * A full-text row has the rowid of its document, since finding it by `note_id` reads the whole table. Only rows that
   * an earlier program wrote may differ.
   */
  private deleteRows(noteId: string): void {
    const sql = 'DELETE FROM open_model_note_documents WHERE note_id = ? RETURNING rowid'
    const document = this.get<{ rowid: number }>(sql, [noteId])
    if (!document) return
    const own = this.get<{ note_id: string }>('SELECT note_id FROM open_model_note_fts WHERE rowid = ?', [
      document.rowid,
    ])
    if (own?.note_id === noteId) this.run('DELETE FROM open_model_note_fts WHERE rowid = ?', [document.rowid])
    else this.run('DELETE FROM open_model_note_fts WHERE note_id = ?', [noteId])
  }

  private freeRowid(): number {
    const last = (table: string) =>
      this.get<{ rowid: number }>(`SELECT rowid FROM ${table} ORDER BY rowid DESC LIMIT 1`)?.rowid ?? 0
    return Math.max(last('open_model_note_documents'), last('open_model_note_fts')) + 1
  }

  private prepare(sql: string): Statement {
    const statement = this.statements.get(sql) ?? this.connection.prepare(sql)
    this.statements.set(sql, statement)
    return statement
  }

  private use<T>(work: () => T): T {
    if (!this.connection.open) throw new Error('OpenModel 笔记索引数据库已关闭')
    try {
      return work()
    } catch (error) {
      if (isDamage(error)) this.onDamage()
      throw error
    }
  }
}

const documentColumns = (document: OpenModelNoteIndexDocument): Params => [
  document.noteId,
  document.noteType,
  document.title,
  document.summary,
  document.contentText,
  document.contentHash,
  document.sourceUpdateTime,
  document.resourceSignature,
  document.isEncrypted ? 1 : 0,
  document.indexState ?? 'ready',
  document.pipelineVersion ?? OPEN_MODEL_NOTE_PIPELINE_VERSION,
  document.tokenizerVersion ?? OPEN_MODEL_NOTE_TOKENIZER_VERSION,
  document.extractorVersion ?? OPEN_MODEL_NOTE_EXTRACTOR_VERSION,
  document.indexedAt ?? Date.now(),
]
