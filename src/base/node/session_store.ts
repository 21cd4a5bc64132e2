import { mkdir, rm, truncate } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { homedir } from 'node:os'
import { isRecord } from '../is_record.ts'
import type { LoginSessionRecord } from '../page_records.ts'
import { coreAppData } from './app_folders.ts'
import { cacheDir } from './cache_path.ts'
import { isProtected, protectSecret, revealSecret } from './secrets.ts'
import { readWholeFile, writeWholeFile } from './whole_file.ts'

/** "cli" is the command-line daemon's; everything else is the desktop program's. */
export type SessionScope = 'desktop' | 'cli'

export interface LoginSession extends LoginSessionRecord {
  account?: string
}

/** As stored: with whatever else the sign-in answered. */
export interface StoredSession extends LoginSession {
  /** when it was saved, in milliseconds */
  updatedAt: number
  [field: string]: unknown
}

const SECRET_FIELDS = ['token', 'secret', 'userToken', 'refreshToken'] as const
const NEEDED_FIELDS = ['userId', 'sn', 'userToken', 'refreshToken'] as const

export function getSessionFilePath(scope: SessionScope = 'desktop'): string {
  return scope === 'cli'
    ? join(machineFolder(scope), 'cli', 'offline_info.json')
    : join(machineFolder(scope), 'offline_info')
}

export async function saveSession(session: LoginSession, scope: SessionScope = 'desktop'): Promise<void> {
  const folder = machineFolder(scope)
  const path = getSessionFilePath(scope)
  await mkdir(dirname(path), { recursive: true })
  const stored: Record<string, unknown> = { ...session }
  delete stored.updatedAt
  for (const field of SECRET_FIELDS)
    if (typeof session[field] === 'string') stored[field] = protectSecret(folder, session[field])
  const text = JSON.stringify({ ...stored, updatedAt: Date.now() })
  await writeWholeFile(path, text, { mode: 0o600, isShared: true })
}

/** Null when nobody is signed in or the file is of no use. Never fails. */
export async function loadSession(scope: SessionScope = 'desktop'): Promise<StoredSession | null> {
  try {
    const bytes = await readWholeFile(getSessionFilePath(scope))
    const record: unknown = bytes ? JSON.parse(bytes.toString('utf8')) : null
    if (!isRecord(record)) return null
    const session: Record<string, unknown> = { ...record }
    for (const field of SECRET_FIELDS) {
      const value = session[field]
      if (typeof value === 'string') session[field] = revealSecret(machineFolder(scope), value)
    }
    if (NEEDED_FIELDS.some((field) => !session[field])) return null
    return { ...session, secret: session.secret ?? '' } as StoredSession
  } catch {
    return null // whatever is wrong with the file, the user signs in again and the next save replaces it
  }
}

/** An earlier version stored the secrets in clear; from now on they are protected. */
export async function protectStoredSession(scope: SessionScope = 'desktop'): Promise<void> {
  const session = await loadSession(scope)
  const text = session && (await readWholeFile(getSessionFilePath(scope)))?.toString('utf8')
  if (!text) return
  const stored = JSON.parse(text) as Record<string, unknown>
  const isPlain = SECRET_FIELDS.some((field) => typeof stored[field] === 'string' && !isProtected(stored[field]))
  if (isPlain) await saveSession(session, scope)
}

export async function deleteSession(scope: SessionScope = 'desktop'): Promise<void> {
  const path = getSessionFilePath(scope)
  // One that another program holds can still be emptied, for which also a full disk has room.
  await rm(path, { force: true }).catch(() => truncate(path))
}

/** The folder "strivo" that holds the scope's session and the key to it; main process and core find the same one. */
function machineFolder(scope: SessionScope): string {
  if (scope === 'cli') return join(process.env.APPDATA || homedir(), 'strivo')
  if (cacheDir) return cacheDir
  const user = process.argv.indexOf('--user')
  const cacheRoot = user < 0 ? undefined : process.argv[user + 2]
  return join(cacheRoot ? dirname(cacheRoot) : coreAppData(), 'strivo')
}
