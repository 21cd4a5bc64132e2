/** The assistant's JSON files. People edit them by hand, with editors that write UTF-16 and byte order marks. */
import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { readStored, readWholeFile, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { type AssistantLogger, assistantLogger } from './assistant_logger.ts'

interface ReadOptions {
  readonly logger?: AssistantLogger
  readonly loggerMessage?: string
}

const READ_FAILED = '[opencode] read json failed'

/** Never fails and changes nothing. Whoever is going to write the file back reads it with `readJsonFileForUpdate`. */
export async function readJsonFile(path: string, fallback: unknown, options: ReadOptions = {}): Promise<unknown> {
  const { logger = assistantLogger, loggerMessage = READ_FAILED } = options
  try {
    const bytes = path ? await readWholeFile(path) : undefined
    return bytes ? parse(bytes, fallback) : fallback
  } catch (error) {
    logger.warn(loggerMessage, { path, error })
    return fallback
  }
}

/** A damaged file is set aside, and one that cannot be read is a failure: the next write loses nothing. */
export async function readJsonFileForUpdate(path: string, fallback: unknown, options: ReadOptions = {}) {
  const { logger = assistantLogger, loggerMessage = READ_FAILED } = options
  const stored = await readStored(path, (bytes) => parse(bytes, fallback))
  if (stored.kind === 'damaged') logger.warn(loggerMessage, { path, setAsidePath: stored.setAsidePath })
  return stored.kind === 'found' ? stored.value : fallback
}

export async function writeJsonFile(path: string, value: unknown): Promise<void> {
  await mkdir(dirname(path), { recursive: true })
  await writeWholeFile(path, JSON.stringify(value, null, 2), { mode: 0o600, isShared: true })
}

export function decodeJsonBuffer(bytes: Buffer): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return bytes.toString('utf16le', 2)
  if (bytes[0] === 0xfe && bytes[1] === 0xff)
    return Buffer.from(bytes.subarray(2, bytes.length - (bytes.length % 2)))
      .swap16()
      .toString('utf16le')
  if (bytes[0] === 0xef && bytes[1] === 0xbb && bytes[2] === 0xbf) return bytes.toString('utf8', 3)
  const narrow = bytes.toString('utf8')
  if (!narrow.includes('\0')) return narrow
  const wide = bytes.toString('utf16le')
  return (wide.split('\0').length - 1) / Math.max(wide.length, 1) < 0.05 ? wide : narrow
}

export function normalizeJsonText(text: unknown): string {
  // oxlint-disable-next-line no-control-regex -- these are what it removes
  return typeof text === 'string' ? text.replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f]/g, '').trim() : ''
}

function parse(bytes: Buffer, fallback: unknown): unknown {
  const text = normalizeJsonText(decodeJsonBuffer(bytes))
  try {
    return text ? JSON.parse(text) : fallback
  } catch {
    // The parser's own message quotes the file, which may hold keys.
    throw new SyntaxError('not valid JSON')
  }
}
