/**
 * Secrets at rest. Their key is random and lies in a file that only the user can read, in the per-machine folder, so
 * that every process of the program can use it, also without a desktop.
 */
import { createCipheriv, createDecipheriv, randomBytes, randomUUID } from 'node:crypto'
import {
  closeSync,
  existsSync,
  fsyncSync,
  linkSync,
  mkdirSync,
  openSync,
  readFileSync,
  rmSync,
  statSync,
  writeSync,
} from 'node:fs'
import { join } from 'node:path'
import { PROTECTED_PREFIX as PREFIX } from '../page_storage.ts'
import { renameWhenFreeSync } from './whole_file.ts'

const KEY_FILE = 'secret.key'
const KEY_BYTES = 32
const NONCE_BYTES = 12
const TAG_BYTES = 16

/** The text in the form to be stored; `folder` is the per-machine folder. The empty text stays empty. */
export function protectSecret(folder: string, text: string): string {
  if (text === '') return ''
  const nonce = randomBytes(NONCE_BYTES)
  const cipher = createCipheriv('aes-256-gcm', readOrCreateKey(folder), nonce)
  const sealed = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
  return PREFIX + Buffer.concat([nonce, cipher.getAuthTag(), sealed]).toString('base64')
}

/** False for a text that an earlier version stored in clear. */
export const isProtected = (stored: string): boolean => stored === '' || stored.startsWith(PREFIX)

/** The text behind a stored value; a plain one is the text itself. Throws when the key is not the one it was made with. */
export function revealSecret(folder: string, stored: string): string {
  if (!stored.startsWith(PREFIX)) return stored
  const bytes = Buffer.from(stored.slice(PREFIX.length), 'base64')
  const decipher = createDecipheriv('aes-256-gcm', readKey(folder), bytes.subarray(0, NONCE_BYTES), {
    authTagLength: TAG_BYTES,
  })
  decipher.setAuthTag(bytes.subarray(NONCE_BYTES, NONCE_BYTES + TAG_BYTES))
  return decipher.update(bytes.subarray(NONCE_BYTES + TAG_BYTES), undefined, 'utf8') + decipher.final('utf8')
}

function readKey(folder: string): Buffer {
  const key = readFileSync(join(folder, KEY_FILE))
  if (key.length !== KEY_BYTES) throw new Error(`${KEY_FILE} is damaged`)
  return key
}

function readOrCreateKey(folder: string): Buffer {
  const path = join(folder, KEY_FILE)
  const size = statSync(path, { throwIfNoEntry: false })?.size
  // What a damaged key protected is lost with it; without a new one nobody could sign in again.
  if (size !== undefined && size !== KEY_BYTES) renameWhenFreeSync(path, `${path}.damaged-${Date.now()}`)
  if (size !== KEY_BYTES) createKey(folder)
  return readKey(folder)
}

/** The key appears whole or not at all, and the first process to make one wins. */
function createKey(folder: string): void {
  mkdirSync(folder, { recursive: true })
  const beside = join(folder, `${KEY_FILE}.${randomUUID()}`)
  const handle = openSync(beside, 'wx', 0o600)
  try {
    writeSync(handle, randomBytes(KEY_BYTES))
    fsyncSync(handle)
  } finally {
    closeSync(handle)
  }
  const path = join(folder, KEY_FILE)
  try {
    linkSync(beside, path)
  } catch (error) {
    // Not every file system knows links; there two first starts at the same moment stay a risk.
    if (!existsSync(path)) renameWhenFreeSync(beside, path)
    else if (!isCode(error, 'EEXIST')) throw error
  } finally {
    rmSync(beside, { force: true })
  }
}

function isCode(error: unknown, code: string): boolean {
  return error instanceof Error && 'code' in error && error.code === code
}
