/** Local copies of the pictures on the assistant's welcome cards. */
import { createHash } from 'node:crypto'
import { createReadStream, existsSync } from 'node:fs'
import { mkdir, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { Response as ServerResponse } from 'express'
import { IMAGE_MIME_BY_EXTENSION } from '../../../../base/assistant/attachment_types.ts'
import type { IconCacheResult } from '../../../../base/assistant/assistant_settings.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { writeWholeFile } from '../../../../base/node/whole_file.ts'
import { proxyFetch } from '../../../platform/http/proxy_fetch.ts'
import { resolveOpenVidiPath } from '../common/path/strivo_paths.ts'
import { trimText } from '../common/text_utils.ts'

const ICON_FETCH_TIMEOUT_MS = 12_000
const MAX_ICON_BYTES = 5_242_880
const PUBLIC_PATH = '/opencode/home-welcome-icons'
const SAFE_NAME = /^[\da-f]{64}(\.(?:png|jpe?g|webp|gif|svg|ico|bmp|avif))$/i

const cacheFolder = () => resolveOpenVidiPath('home-welcome-icons')

/** A picture that was cached once stays available while its address is not. Never fails. */
export async function cacheMentraHomeWelcomeIcon(
  iconUrl: unknown,
  timeoutMs = ICON_FETCH_TIMEOUT_MS,
): Promise<IconCacheResult> {
  const url = trimText(iconUrl, 2000)
  if (!/^https?:\/\//i.test(url)) return { success: false, error: 'invalid icon url' }
  const hash = createHash('sha256').update(url).digest('hex')
  const found = (fileName: string) => ({ success: true, fileName, publicPath: `${PUBLIC_PATH}/${fileName}` }) as const
  try {
    const { bytes, extension } = await download(url, AbortSignal.timeout(timeoutMs))
    await mkdir(cacheFolder(), { recursive: true })
    await writeWholeFile(join(cacheFolder(), hash + extension), bytes)
    return found(hash + extension)
  } catch (error) {
    const names = await readdir(cacheFolder()).catch(() => [])
    const earlier = names.find((name) => name.startsWith(`${hash}.`) && SAFE_NAME.test(name))
    return earlier
      ? found(earlier)
      : { success: false, error: errorMessage(error).slice(0, 300) || 'cache icon failed' }
  }
}

/** False when there is no such picture; nothing has been sent then. */
export async function serveMentraHomeWelcomeIcon(fileName: unknown, response: ServerResponse): Promise<boolean> {
  const name = trimText(fileName, 260)
  const extension = SAFE_NAME.exec(name)?.[1]?.toLowerCase() ?? ''
  const type = IMAGE_MIME_BY_EXTENSION[extension]
  const path = join(cacheFolder(), name)
  if (!type || !existsSync(path)) return false
  response.setHeader('Content-Type', type)
  response.setHeader('Cache-Control', 'public, max-age=31536000, immutable')
  await pipeline(createReadStream(path), response)
  return true
}

async function download(url: string, signal: AbortSignal): Promise<{ bytes: Buffer; extension: string }> {
  const response = await proxyFetch(url, { signal })
  if (!response.ok) throw new Error(`download failed ${response.status}`)
  const chunks: Uint8Array[] = []
  let size = 0
  for await (const chunk of response.body ?? []) {
    chunks.push(chunk)
    size += chunk.length
    if (size > MAX_ICON_BYTES) break
  }
  if (size === 0 || size > MAX_ICON_BYTES) throw new Error('invalid icon size')
  return { bytes: Buffer.concat(chunks), extension: extensionOf(url, response.headers.get('Content-Type')) }
}

function extensionOf(url: string, contentType: string | null): string {
  const inPath = /\.\w+$/.exec(new URL(url).pathname)?.[0].toLowerCase() ?? ''
  if (inPath in IMAGE_MIME_BY_EXTENSION) return inPath
  const type = trimText(contentType, 120).split(';')[0]?.trim().toLowerCase()
  return Object.entries(IMAGE_MIME_BY_EXTENSION).find(([, one]) => one === type)?.[0] ?? '.png'
}
