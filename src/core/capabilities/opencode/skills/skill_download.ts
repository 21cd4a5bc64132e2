/** Fetches a skill package from a hub, directly: the user's proxy does not apply. Failures carry the user's text. */
import { createHash } from 'node:crypto'
import { open } from 'node:fs/promises'
import type { IncomingMessage } from 'node:http'
import { get as httpsGet } from 'node:https'
import { fieldsOf } from '../../../../base/is_record.ts'
import { get as httpGet } from '../../../../base/node/http_module.ts'
import { trimText } from '../common/text_utils.ts'

const MAX_SKILL_PACKAGE_BYTES = 64 << 20
const MAX_REDIRECTS = 5
const DOWNLOAD_IDLE_TIMEOUT_MS = 30_000
const REDIRECT_STATUSES = [301, 302, 303, 307, 308]
const ZIP_SIGNATURES = ['504b0304', '504b0506', '504b0708']
const ZIP_MEDIA_TYPE = /^(?:|application\/(?:zip|x-zip|x-zip-compressed|octet-stream)|binary\/octet-stream)$/
const HEADERS = { Accept: 'application/zip, application/octet-stream;q=0.9', 'User-Agent': 'Strivo-PC-VozivAvo' }
const TOO_LARGE = '技能 ZIP 包过大，已超过 64 MB 上限'

interface PackageDownload {
  readonly url: URL
  readonly packagePath: string
  /** The caller will compare the digest, so the line need not be trusted. */
  readonly hasDigest: boolean
  readonly idleTimeoutMs?: number
}

export function validateVozivAvoDownloadUrl(address: unknown, hasDigest: boolean, base?: URL): URL {
  const text = trimText(address, 2000)
  if (!text) throw new Error('技能下载地址为空')
  const url = URL.parse(text, base?.href)
  if (!url) throw new Error('技能下载地址格式不正确')
  if (!/^https?:$/.test(url.protocol) || !url.host) throw new Error('技能下载地址只支持绝对 HTTP(S) 地址')
  // A skill is code: on an open line it could be exchanged unnoticed.
  const isLoopback = /^(?:localhost|127(?:\.\d+){3}|\[::1\])$/.test(url.hostname)
  if (url.protocol === 'http:' && !hasDigest && !isLoopback)
    throw new Error('技能包缺少 SHA-256 摘要，只能通过 HTTPS 地址下载')
  return url
}

export async function downloadVozivAvoPackage(download: PackageDownload) {
  let { url } = download
  for (let redirects = 0; ; redirects++) {
    const response = await request(url, download.idleTimeoutMs ?? DOWNLOAD_IDLE_TIMEOUT_MS)
    try {
      const { location } = response.headers
      if (!location || !REDIRECT_STATUSES.includes(response.statusCode ?? 0)) {
        validateVozivAvoDownloadMetadata(response)
        return await downloadResponseToFile(response, download.packagePath)
      }
      if (redirects === MAX_REDIRECTS) throw new Error('技能包下载重定向次数过多')
      url = validateVozivAvoDownloadUrl(location, download.hasDigest, url)
    } finally {
      response.destroy()
    }
  }
}

function request(url: URL, timeout: number): Promise<IncomingMessage> {
  return new Promise((resolve, reject) => {
    let response: IncomingMessage | undefined
    const call = (url.protocol === 'https:' ? httpsGet : httpGet)(url, { headers: HEADERS, timeout, agent: false })
    call.on('response', (answer) => resolve((response = answer)))
    call.on('timeout', () => (response ?? call).destroy(new Error('技能包下载超时')))
    call.on('error', reject)
  })
}

function validateVozivAvoDownloadMetadata({ statusCode = 0, headers }: IncomingMessage): void {
  if (statusCode < 200 || statusCode > 299) throw new Error(`技能包下载状态异常（${statusCode}）`)
  if (Number(headers['content-length']) > MAX_SKILL_PACKAGE_BYTES) throw new Error(TOO_LARGE)
  if (!ZIP_MEDIA_TYPE.test(trimText(headers['content-type']?.split(';')[0], 200).toLowerCase()))
    throw new Error('技能下载响应不是受支持的 ZIP 内容类型')
}

async function downloadResponseToFile(body: AsyncIterable<Buffer>, path: string) {
  const hash = createHash('sha256')
  let head = ''
  let size = 0
  const file = await open(path, 'wx')
  try {
    for await (const chunk of body) {
      if (size < 4) head += chunk.toString('hex', 0, 4 - size)
      size += chunk.length
      if (size > MAX_SKILL_PACKAGE_BYTES) throw new Error(TOO_LARGE)
      hash.update(chunk)
      await file.writeFile(chunk)
    }
  } catch (error) {
    // Node reports a body that is shorter than its declared length in this way too.
    throw fieldsOf(error).code === 'ECONNRESET' ? new Error('技能包下载连接提前中断', { cause: error }) : error
  } finally {
    await file.close()
  }
  return { sha256: hash.digest('hex'), hasZipSignature: ZIP_SIGNATURES.includes(head) }
}
