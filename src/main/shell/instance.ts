/** One running program for each data folder. Any other start passes on its arguments and ends. */
import { createHash, randomBytes } from 'node:crypto'
import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import { type Server, connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { delay } from '../../base/async.ts'
import { SOCKET_PATH_BYTES } from '../../base/node/app_folders.ts'
import { takeLock } from '../../base/node/file_lock.ts'
import { makePrivateFolder } from '../../base/node/private_folder.ts'

const TRIES = 20
const PAUSE_MS = 100
const ANSWER_MS = 3_000
const LONGEST_MESSAGE = 1_000_000

/**
 * True for the first instance, which then hears of every later start. False for a later one, whose command line has
 * been taken over. `folder` belongs to the copy: copies with folders of their own run side by side.
 */
export async function isFirstInstance(folder: string, onSecond: (argv: readonly string[]) => void): Promise<boolean> {
  makePrivateFolder(folder)
  const keyFile = join(folder, 'instance.key')
  for (let attempt = 0; attempt < TRIES; attempt++) {
    if (isFree(folder)) {
      await hearLaterStarts(folder, keyFile, onSecond).catch(tellDeaf)
      return true
    }
    if (await forwardCommandLine(folder, readKey(keyFile))) return false
    await delay(PAUSE_MS)
  }
  // on another computer that shares this folder; the core's own lock keeps the notes whole
  return true
}

/** Holds the folder from then on. A file system without locks keeps nobody from starting. */
function isFree(folder: string): boolean {
  try {
    return takeLock(join(folder, 'instance.lock')) !== undefined
  } catch (error) {
    console.error('[program] its folder cannot be locked', error)
    return true
  }
}

/**
 * In the user's private folder, where nobody else can listen. Where that is impossible, as on Windows, the name is new
 * with each start, so that nobody else can have taken it.
 */
function endpointOf(folder: string, key: string): string {
  const path = join(folder, 'instance.sock')
  if (process.platform !== 'win32' && Buffer.byteLength(path) <= SOCKET_PATH_BYTES) return path
  const name = `strivo-${createHash('sha256').update(key).digest('hex').slice(0, 24)}`
  return process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`)
}

/** When this fails, as on a full disk, the program runs all the same. */
async function hearLaterStarts(
  folder: string,
  keyFile: string,
  onSecond: (argv: readonly string[]) => void,
): Promise<void> {
  const key = randomBytes(16).toString('hex')
  writeFileSync(keyFile, key, { mode: 0o600 })
  await listen(endpointOf(folder, key), key, onSecond)
}

const tellDeaf = (error: unknown): void => console.error('[program] no later start can be heard', error)

async function listen(endpoint: string, key: string, onSecond: (argv: readonly string[]) => void): Promise<void> {
  // a socket file outlives a killed program
  if (process.platform !== 'win32') rmSync(endpoint, { force: true })
  const server: Server = createServer((socket) => {
    let text = ''
    socket.setEncoding('utf8')
    socket.on('error', () => socket.destroy())
    socket.on('data', (part: string) => {
      text += part
      if (text.length > LONGEST_MESSAGE) return socket.destroy()
      if (!text.endsWith('\n')) return
      const argv = readStart(text, key)
      if (!argv) return socket.destroy()
      text = ''
      socket.end('ok')
      onSecond(argv)
    })
  })
  await new Promise<void>((resolve) => {
    server.once('error', (error) => {
      tellDeaf(error)
      resolve()
    })
    server.listen(endpoint, () => {
      server.unref()
      resolve()
    })
  })
}

/** Only who can read the key file in the program's own folder may speak. */
function readStart(text: string, key: string): string[] | undefined {
  try {
    const message = JSON.parse(text) as { key?: unknown; argv?: unknown }
    return message.key === key && Array.isArray(message.argv) ? message.argv.map(String) : undefined
  } catch {
    return undefined // not one of ours
  }
}

function forwardCommandLine(folder: string, key: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(endpointOf(folder, key), () => {
      // a pipe of Windows that is closed for writing brings no answer either, so a new line ends the message
      socket.write(`${JSON.stringify({ key, argv: process.argv })}\n`)
    })
    // a busy program reads it later
    socket.setTimeout(ANSWER_MS, () => resolve(true))
    socket.on('data', () => resolve(true))
    socket.on('error', () => resolve(false))
    socket.on('close', () => resolve(false))
  })
}

function readKey(file: string): string {
  try {
    return readFileSync(file, 'utf8')
  } catch {
    return '' // the first instance is about to write it; the next attempt finds it
  }
}
