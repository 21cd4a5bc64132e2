import type { Database } from 'better-sqlite3-multiple-ciphers'
import { OPEN_MODEL_NOTE_TOKENIZER_VERSION } from './tokenizer.ts'

export const OPEN_MODEL_NOTE_SCHEMA_VERSION = 2
export const OPEN_MODEL_NOTE_SCOPE_MODE = 'event-driven-incremental-v1'
export const OPEN_MODEL_NOTE_PIPELINE_VERSION = 1
export const OPEN_MODEL_NOTE_EXTRACTOR_VERSION = 1

const MIGRATIONS = new Map([
  [1, applyMigrationToVersion1],
  [2, applyMigrationToVersion2],
])

/** Brings the file to the current version, all steps or none. A file of a later version is refused untouched. */
export function initializeSchema(connection: Database): void {
  const stored = Number(connection.pragma('user_version', { simple: true }))
  if (stored > OPEN_MODEL_NOTE_SCHEMA_VERSION) throw new Error(`OpenModel 笔记索引版本过高：${stored}`)
  if (stored === OPEN_MODEL_NOTE_SCHEMA_VERSION) return
  const upgrade = connection.transaction(() => {
    for (let version = stored + 1; version <= OPEN_MODEL_NOTE_SCHEMA_VERSION; version++) {
      const migrate = MIGRATIONS.get(version)
      if (!migrate) throw new Error(`缺少 OpenModel 笔记索引 migration：v${version}`)
      migrate(connection, Date.now())
      connection.pragma(`user_version = ${version}`)
    }
  })
  upgrade.immediate()
}

function applyMigrationToVersion1(connection: Database, now: number): void {
  connection.exec(`
    CREATE TABLE open_model_note_documents (
      note_id TEXT PRIMARY KEY,
      note_type TEXT NOT NULL,
      title TEXT NOT NULL DEFAULT '',
      summary TEXT NOT NULL DEFAULT '',
      content_text TEXT NOT NULL DEFAULT '',
      content_hash TEXT NOT NULL DEFAULT '',
      source_update_time INTEGER NOT NULL DEFAULT 0,
      resource_signature TEXT NOT NULL DEFAULT '',
      is_encrypted INTEGER NOT NULL DEFAULT 0,
      index_state TEXT NOT NULL DEFAULT 'ready',
      pipeline_version INTEGER NOT NULL DEFAULT 1,
      tokenizer_version INTEGER NOT NULL DEFAULT 1,
      extractor_version INTEGER NOT NULL DEFAULT 1,
      indexed_at INTEGER NOT NULL DEFAULT 0
    );
    CREATE VIRTUAL TABLE open_model_note_fts USING fts5(
      note_id UNINDEXED, title_tokens, summary_tokens, content_tokens
    );
    CREATE TABLE open_model_note_jobs (
      note_id TEXT PRIMARY KEY,
      kind TEXT NOT NULL,
      source TEXT NOT NULL,
      source_update_time INTEGER NOT NULL DEFAULT 0,
      state TEXT NOT NULL DEFAULT 'pending',
      retry_count INTEGER NOT NULL DEFAULT 0,
      next_attempt_at INTEGER NOT NULL DEFAULT 0,
      error_code TEXT NOT NULL DEFAULT '',
      created_at INTEGER NOT NULL,
      updated_at INTEGER NOT NULL
    );
    CREATE INDEX open_model_note_jobs_state_idx ON open_model_note_jobs (state, next_attempt_at, updated_at);
    CREATE TABLE open_model_note_meta (key TEXT PRIMARY KEY, value TEXT NOT NULL);
  `)
  writeMeta(connection, { scope_mode: OPEN_MODEL_NOTE_SCOPE_MODE, schema_migration_1_at: now })
}

/** Documents that another pipeline has built are indexed again. */
function applyMigrationToVersion2(connection: Database, now: number): void {
  const versions = {
    pipeline_version: OPEN_MODEL_NOTE_PIPELINE_VERSION,
    tokenizer_version: OPEN_MODEL_NOTE_TOKENIZER_VERSION,
    extractor_version: OPEN_MODEL_NOTE_EXTRACTOR_VERSION,
  }
  writeMeta(connection, { ...versions, schema_migration_2_at: now, schema_migrated_at: now })
  const reindex = connection.prepare(`
    INSERT INTO open_model_note_jobs (note_id, kind, source, source_update_time, created_at, updated_at)
    SELECT note_id, 'metadata-updated', 'open-model', source_update_time, @now, @now
    FROM open_model_note_documents
    WHERE pipeline_version <> @pipeline_version OR tokenizer_version <> @tokenizer_version
      OR extractor_version <> @extractor_version
    ON CONFLICT (note_id) DO UPDATE SET kind = excluded.kind, source = excluded.source, state = 'pending',
      next_attempt_at = 0, error_code = '', updated_at = excluded.updated_at
  `)
  reindex.run({ ...versions, now })
}

function writeMeta(connection: Database, values: Readonly<Record<string, string | number>>): void {
  const write = connection.prepare('INSERT OR REPLACE INTO open_model_note_meta (key, value) VALUES (?, ?)')
  for (const [key, value] of Object.entries(values)) write.run(key, String(value))
}
