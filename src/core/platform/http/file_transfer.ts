/** Whole files to and from the object store, streamed through the user's proxy. */
import { createReadStream, createWriteStream } from 'node:fs'
import { rename, rm, stat } from 'node:fs/promises'
import { resolve } from 'node:path'
import { Readable } from 'node:stream'
import { text as readText } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { interceptors, request } from 'undici'
import { CLOUD_IDLE_TIMEOUT_MS, getRequestOption } from './request_config.ts'
import { IdleTimeout } from './idle_timeout.ts'
import { spareMemory } from './spare_memory.ts'

const DOWNLOAD_IDLE_TIMEOUT_MS = 5000
const MAX_REDIRECTS = 5

const running = new Map<string, Promise<void>>()

/**
 * Fetches an address into a file, by way of "TARGET.down": whatever stands at the target is complete. A target that
 * exists is left as it is, and two downloads of one target share one transfer. The folder must exist.
 */
export function downloadFile(url: string, target: string, idleTimeoutMs = DOWNLOAD_IDLE_TIMEOUT_MS): Promise<void> {
  const key = resolve(target)
  const transfer = running.get(key) ?? download(url, key, idleTimeoutMs).finally(() => running.delete(key))
  running.set(key, transfer)
  return transfer
}

/** Puts a file at a presigned address; fulfilled with the answer's status and text once the store has it all or not. */
export async function putFile(url: string, path: string): Promise<{ status: number; text: string }> {
  const { size } = await stat(path)
  const idleTimeout = new IdleTimeout(CLOUD_IDLE_TIMEOUT_MS)
  try {
    const { statusCode, body } = await request(url, {
      ...getRequestOption(),
      method: 'PUT',
      // The store signs the type too: it must be there, and empty.
      headers: { 'Content-Type': '', 'Content-Length': String(size) },
      body: Readable.from(idleTimeout.watch(spareMemory(createReadStream(path)))),
      signal: idleTimeout.signal,
    })
    return { status: statusCode, text: await readText(idleTimeout.watch(body)) }
  } finally {
    idleTimeout.end()
  }
}

async function download(url: string, target: string, idleTimeoutMs: number): Promise<void> {
  if (await stat(target).catch(() => undefined)) return
  const beside = `${target}.down`
  const idleTimeout = new IdleTimeout(idleTimeoutMs)
  try {
    const { dispatcher } = getRequestOption()
    const { statusCode, body } = await request(url, {
      dispatcher: dispatcher.compose(interceptors.redirect({ maxRedirections: MAX_REDIRECTS })),
      signal: idleTimeout.signal,
    })
    if (statusCode !== 200) {
      await body.dump()
      throw new Error(`下载失败，状态码：${statusCode}`)
    }
    await pipeline(idleTimeout.watch(spareMemory(body)), createWriteStream(beside, { flush: true }))
    await rename(beside, target)
  } catch (error) {
    await rm(beside, { force: true }).catch(() => undefined) // the first failure is the one to report
    throw error
  } finally {
    idleTimeout.end()
  }
}
