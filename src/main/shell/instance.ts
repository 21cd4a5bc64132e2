/** One running program for each data folder: a second start hands its command line over and ends. */
import { createHash, randomBytes } from 'node:crypto'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { type Server, connect, createServer } from 'node:net'
import { join } from 'node:path'
import { delay } from '../../base/async.ts'

const TRIES = 5
const PAUSE_MS = 100
const ANSWER_MS = 3_000
const LONGEST_MESSAGE = 1_000_000

interface SecondStart {
  readonly argv: readonly string[]
  readonly cwd: string
}

/**
 * True for the first instance, which then hears of every later start. False for a later one, whose command line has
 * been taken over. `folder` belongs to the copy: copies with folders of their own run side by side.
 */
export async function isFirstInstance(folder: string, onSecond: (start: SecondStart) => void): Promise<boolean> {
  mkdirSync(folder, { recursive: true })
  const endpoint = endpointOf(folder)
  const keyFile = join(folder, 'instance.key')
  for (let attempt = 0; attempt < TRIES; attempt++) {
    const key = randomBytes(16).toString('hex')
    if (await listen(endpoint, key, onSecond)) {
      writeFileSync(keyFile, key, { mode: 0o600 })
      return true
    }
    if (await forwardCommandLine(endpoint, keyFile)) return false
    // a socket file outlives a killed program
    if (process.platform === 'darwin') rmSync(endpoint, { force: true })
    await delay(PAUSE_MS)
  }
  return false
}

/** A name that vanishes with its owner (Linux, Windows), so that nothing stale stays behind; elsewhere a file. */
function endpointOf(folder: string): string {
  const name = `strivo-${createHash('sha256').update(folder).digest('hex').slice(0, 24)}`
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`
  return process.platform === 'linux' ? `\0${name}` : join(folder, 'instance.sock')
}

async function listen(endpoint: string, key: string, onSecond: (start: SecondStart) => void): Promise<boolean> {
  const server: Server = createServer({ allowHalfOpen: true }, (socket) => {
    let text = ''
    socket.setEncoding('utf8')
    socket.on('error', () => socket.destroy())
    socket.on('data', (part: string) => {
      text += part
      if (text.length > LONGEST_MESSAGE) socket.destroy()
    })
    socket.on('end', () => {
      const start = readStart(text, key)
      if (!start) return socket.destroy()
      socket.end('ok')
      onSecond(start)
    })
  })
  return new Promise((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) => {
      if (error.code === 'EADDRINUSE') resolve(false)
      else reject(error)
    })
    server.listen(endpoint, () => {
      server.unref()
      resolve(true)
    })
  })
}

/** Only who can read the key file in the program's own folder may speak. */
function readStart(text: string, key: string): SecondStart | undefined {
  try {
    const message = JSON.parse(text) as Partial<SecondStart & { key: string }>
    if (message.key !== key || !Array.isArray(message.argv)) return undefined
    return { argv: message.argv.map(String), cwd: String(message.cwd) }
  } catch {
    return undefined // not one of ours
  }
}

function forwardCommandLine(endpoint: string, keyFile: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect({ path: endpoint, allowHalfOpen: true }, () => {
      socket.end(JSON.stringify({ key: readKey(keyFile), argv: process.argv, cwd: process.cwd() }))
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
