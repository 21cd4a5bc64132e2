import { renameWhenFree } from '../../base/node/whole_file.ts'
import { createWriteStream, mkdirSync } from 'node:fs'

import { dirname } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { DownloadTask } from '../../base/bridge_calls.ts'
import { errorMessage } from '../../base/error_message.ts'

/** Two components that show the same picture ask for it at the same moment. */
const running = new Map<string, Promise<void>>()

/**
 * Fetches an address into a file. Only a good and complete answer becomes the file: an error page would pass for the
 * picture or the transcript ever after. Redirects are not followed.
 */
export function downloadFile(send: typeof fetch, { download_url, filepath }: DownloadTask): Promise<void> {
  const known = running.get(filepath)
  if (known) return known
  const download = fetchInto(send, download_url, filepath).finally(() => running.delete(filepath))
  running.set(filepath, download)
  return download
}

async function fetchInto(send: typeof fetch, address: string, filepath: string): Promise<void> {
  const response = await send(parse(address), { redirect: 'manual' })
  if (!response.ok || !response.body) {
    await response.body?.cancel()
    throw new Error(`下载失败: ${response.status}`)
  }
  mkdirSync(dirname(filepath), { recursive: true })
  const partial = `${filepath}.temp`
  await pipeline(Readable.fromWeb(response.body), createWriteStream(partial))
  await renameWhenFree(partial, filepath)
}

function parse(address: string): URL {
  try {
    return new URL(address)
  } catch (error) {
    throw new Error(`错误: ${errorMessage(error)}`, { cause: error })
  }
}
