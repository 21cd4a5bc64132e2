/** Whole files to and from the object store, streamed through the user's proxy. */
import { renameWhenFree } from '../../../base/node/whole_file.ts'
import { createReadStream, createWriteStream } from 'node:fs'
import { rm, stat } from 'node:fs/promises'
import { resolve } from 'node:path'
import { Readable } from 'node:stream'
import { text as readText } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { type Dispatcher, interceptors, request } from 'undici'
import { KeyedQueue } from '../../../base/async.ts'
import { isLocalApi, isThisComputer } from '../../../base/loopback_host.ts'
import { CLOUD_IDLE_TIMEOUT_MS, getRequestOption } from './request_config.ts'
import { IdleTimeout } from './idle_timeout.ts'
import { spareMemory } from '../../../base/node/spare_memory.ts'
import { TransferError } from './transfer_error.ts'

const DOWNLOAD_IDLE_TIMEOUT_MS = 5000
const MAX_REDIRECTS = 5

export interface TransferOptions {
  /** How long no byte may move; without it the transfer may wait as long as it likes. */
  readonly idleTimeoutMs?: number
  readonly signal?: AbortSignal
  /** The way out; the core's own when left out. */
  readonly dispatcher?: Dispatcher
  /** After each chunk. `total` is 0 when the server does not tell it. */
  readonly onBytes?: (bytes: number, total: number) => void
}

const running = new Map<string, Promise<void>>()
const targets = new KeyedQueue()

/**
 * Fetches an address into a file, by way of "TARGET.down": whatever stands at the target is complete. A target that
 * exists is left as it is, and two downloads of one target share one transfer. The folder must exist.
 */
export function downloadFile(url: string, target: string, idleTimeoutMs = DOWNLOAD_IDLE_TIMEOUT_MS): Promise<void> {
  const key = resolve(target)
  const fetchMissing = async () => {
    if (!(await stat(key).catch(() => undefined))) await replaceFile(url, key, '.down', { idleTimeoutMs })
  }
  const transfer = running.get(key) ?? fetchMissing().finally(() => running.delete(key))
  running.set(key, transfer)
  return transfer
}

/** Fetches into TARGET + `suffix` and replaces the target only when all is there. Answers the size in bytes. */
export function replaceFile(url: string, target: string, suffix: string, options: TransferOptions): Promise<number> {
  // one at a time for each target: they would share the temporary file
  return targets.run(resolve(target), () => download(url, target, target + suffix, options))
}

/** Puts a file at a presigned address; fulfilled with the answer's status and text once the store has it all or not. */
export async function putFile(
  url: string,
  path: string,
  options: TransferOptions & { readonly answerTimeoutMs?: number } = { idleTimeoutMs: CLOUD_IDLE_TIMEOUT_MS },
): Promise<{ status: number; text: string }> {
  const { size } = await stat(path)
  const idleTimeout = new IdleTimeout(options.idleTimeoutMs)
  async function* content() {
    yield* counted(idleTimeout.watch(spareMemory(createReadStream(path))), size, options)
    if (options.answerTimeoutMs && !isOver) idleTimeout.restart(options.answerTimeoutMs)
  }
  let isOver = false
  try {
    const { statusCode, body } = await request(url, {
      dispatcher: options.dispatcher ?? getRequestOption().dispatcher,
      method: 'PUT',
      // The store signs the type too: it must be there, and empty.
      headers: { 'Content-Type': '', 'Content-Length': String(size) },
      body: Readable.from(content(), { objectMode: false }),
      signal: either(idleTimeout.signal, options.signal),
    })
    return { status: statusCode, text: await readText(idleTimeout.watch(body)) }
  } finally {
    isOver = true
    idleTimeout.end()
  }
}

async function download(url: string, target: string, beside: string, options: TransferOptions): Promise<number> {
  const idleTimeout = new IdleTimeout(options.idleTimeoutMs)
  try {
    const { dispatcher = getRequestOption().dispatcher } = options
    const { statusCode, headers, body } = await request(url, {
      dispatcher: dispatcher.compose(
        refuseLocal(new URL(url)),
        interceptors.redirect({ maxRedirections: MAX_REDIRECTS }),
      ),
      signal: either(idleTimeout.signal, options.signal),
    })
    if (statusCode !== 200) {
      await body.dump()
      throw new TransferError(statusCode < 300 ? 'partial' : 'refused', `下载失败，状态码：${statusCode}`)
    }
    const pieces = counted(idleTimeout.watch(spareMemory(body)), Number(headers['content-length']) || 0, options)
    const file = createWriteStream(beside, { flush: true })
    await pipeline(pieces, file).catch((error: unknown) => {
      body.destroy()
      throw TransferError.ofBody(error)
    })
    options.signal?.throwIfAborted()
    await renameWhenFree(beside, target)
    return file.bytesWritten
  } catch (error) {
    await rm(beside, { force: true }).catch(() => undefined) // the first failure is the one to report
    throw error
  } finally {
    idleTimeout.end()
  }
}

async function* counted(pieces: AsyncIterable<Uint8Array>, total: number, { onBytes }: TransferOptions) {
  let bytes = 0
  for await (const piece of pieces) {
    yield piece
    onBytes?.((bytes += piece.length), total)
  }
}

/** The API of this computer in any case, its other servers when one on the web leads there. */
const refuseLocal =
  (given: URL): Dispatcher.DispatcherComposeInterceptor =>
  (dispatch) =>
  (options, handler) => {
    const url = new URL(options.path, options.origin)
    if (isLocalApi(url) || (isThisComputer(url) && !isThisComputer(given)))
      throw new TransferError('refused', '下载失败：地址不是文件')
    return dispatch(options, handler)
  }

const either = (own: AbortSignal, callers?: AbortSignal) => (callers ? AbortSignal.any([own, callers]) : own)
