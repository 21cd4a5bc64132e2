import { isLocalApi } from '../../loopback_host.ts'
import { type SafeImageMime, detectSafeHistoryImageMime } from './image_format.ts'
import { NoteHistoryError } from './error.ts'

export interface NoteHistoryRemoteImage {
  readonly bytes: Buffer
  /** What the bytes are, whatever the server says. */
  readonly contentType: SafeImageMime
  /** Where redirects have led. */
  readonly finalUrl: string
}

interface RemoteImageOptions {
  readonly timeoutMs?: number
  readonly maxRedirects?: number
  readonly maxBytes?: number
  readonly fetch?: typeof fetch
}

/** Fetches pictures of earlier versions from the web, and nothing that is not a picture. */
export class NoteHistoryRemoteImageLoader {
  private readonly timeoutMs: number
  private readonly maxRedirects: number
  private readonly maxBytes: number
  private readonly fetch: typeof fetch

  constructor({ timeoutMs, maxRedirects = 3, maxBytes, fetch: send = fetch }: RemoteImageOptions = {}) {
    this.timeoutMs = timeoutMs || 8000
    this.maxRedirects = maxRedirects
    this.maxBytes = maxBytes || 20 << 20
    this.fetch = send
  }

  async load(address: string): Promise<NoteHistoryRemoteImage> {
    let current = this.validateUrl(address)
    for (let request = 0; ; request++) {
      const answer = await this.request(current)
      if (answer.kind === 'image') return { ...recognised(answer.bytes, answer.claimedType), finalUrl: current }
      if (request >= this.maxRedirects) throw missing('远程图片重定向次数超限')
      if (!answer.location) throw missing('远程图片重定向缺少地址')
      current = this.validateUrl(answer.location, current)
    }
  }

  validateUrl(address: string, base?: string): string {
    const url = URL.parse(address, base)
    if (!url) throw new NoteHistoryError('INVALID_REQUEST', '远程图片 URL 无效')
    if (!isPlainWebAddress(url)) throw new NoteHistoryError('INVALID_REQUEST', '远程图片重定向协议或凭据非法')
    return url.href
  }

  private async request(url: string): Promise<Answer> {
    try {
      const response = await this.fetch(url, {
        redirect: 'manual',
        credentials: 'omit',
        referrerPolicy: 'no-referrer',
        headers: { Accept: 'image/*' },
        signal: AbortSignal.timeout(this.timeoutMs),
      })
      const { status, headers } = response
      if (status >= 200 && status < 300)
        return { kind: 'image', bytes: await this.readBody(response), claimedType: headers.get('content-type') ?? '' }
      await response.body?.cancel()
      if (status >= 300 && status < 400) return { kind: 'redirect', location: headers.get('location') }
    } catch (cause) {
      if (cause instanceof NoteHistoryError) throw cause
      throw new NoteHistoryError('RESOURCE_MISSING', '远程图片请求失败或超时', { cause })
    }
    throw missing('远程图片响应失败')
  }

  private async readBody(response: Response): Promise<Buffer> {
    const parts: Uint8Array[] = []
    let size = Number(response.headers.get('content-length')) > this.maxBytes ? Infinity : 0
    if (size === 0)
      for await (const part of response.body ?? []) {
        parts.push(part)
        size += part.length
        if (size > this.maxBytes) break
      }
    else await response.body?.cancel()
    if (size > this.maxBytes) throw missing('远程图片超过大小限制')
    return Buffer.concat(parts)
  }
}

type Answer =
  | { readonly kind: 'image'; readonly bytes: Buffer; readonly claimedType: string }
  | { readonly kind: 'redirect'; readonly location: string | null }

/** A web address that carries no login and leads to no API of this computer. */
export const isPlainWebAddress = (url: URL): boolean =>
  (url.protocol === 'http:' || url.protocol === 'https:') && !url.username && !url.password && !isLocalApi(url)

function recognised(bytes: Buffer, claim: string): Pick<NoteHistoryRemoteImage, 'bytes' | 'contentType'> {
  const contentType = detectSafeHistoryImageMime(bytes)
  if (!contentType) throw missing('远程图片内容无法识别')
  const claimed = claim.split(';', 1).join().trim().toLowerCase()
  if (claimed.startsWith('image/') && claimed !== contentType) throw missing('远程图片内容与响应类型不匹配')
  return { bytes, contentType }
}

const missing = (message: string): NoteHistoryError => new NoteHistoryError('RESOURCE_MISSING', message)
