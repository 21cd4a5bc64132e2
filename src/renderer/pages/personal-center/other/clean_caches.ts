import { tryEach } from '../../../../base/async.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import storag from '../../../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../../../shared/clients/cloud_http_client.ts'
import { filePortApi } from '../../../shared/clients/file_port_api.ts'

const PAGE_SIZE = 100
/** The dialog stays busy meanwhile. */
const WAIT = { timeoutMs: 15_000 }
const FROM_WECHAT = 0
const WECHAT_KEEPS_MS = 24 * 3_600_000

/** In the order in which they are shown and cleared. */
export const CACHE_KINDS = [
  { kind: 'Book', label: '书架' },
  { kind: 'Office', label: 'Office 中心' },
  { kind: 'Record', label: '记录笔记' },
  { kind: 'Complex', label: '写作笔记' },
  { kind: 'Rich', label: '文字笔记' },
  { kind: 'Document', label: '文件驿站' },
] as const

export type CacheKind = (typeof CACHE_KINDS)[number]['kind']

/** Clears one kind after the other, and answers the labels of those that failed. */
export async function cleanCaches(chosen: ReadonlySet<CacheKind>): Promise<string[]> {
  const failed = await tryEach(
    CACHE_KINDS.filter(({ kind }) => chosen.has(kind)),
    ({ kind }) => clean(kind),
    ({ kind }, error) => shell.logger.error(`[clean_cache] not cleared kind=${kind}`, error),
  )
  return failed.map(({ label }) => label)
}

async function clean(kind: CacheKind): Promise<void> {
  if (kind === 'Document') return personalBridge.cleanCacheDocument(storag.getUserId(), await stationFilesInCloud())
  const { code } = await (kind === 'Book' || kind === 'Office' ? api.cleanCacheBook(kind) : api.cleanCacheNote(kind))
  if (code !== 200) throw new Error(`the core answers ${code}`)
}

/** Items of the file station expire in the cloud; the file here is then the only copy. */
async function stationFilesInCloud(): Promise<string[]> {
  const items: Record<string, unknown>[] = []
  for (let page = 1; items.length === (page - 1) * PAGE_SIZE; page++) {
    const reply = await filePortApi.getFilePortList(storag.getUserId(), page, PAGE_SIZE, 0, WAIT)
    const { list } = fieldsOf(reply.data.data)
    if (!isCloudSuccess(reply) || !Array.isArray(list)) throw new Error(`the cloud answers ${reply.data.code}`)
    items.push(...list.map(fieldsOf))
  }
  return items.filter((item) => !isExpired(item)).map(({ fileId }) => String(fileId))
}

function isExpired({ source, createTime, expireFlag, expireTime }: Record<string, unknown>): boolean {
  const end = Number(source) === FROM_WECHAT ? Number(createTime) + WECHAT_KEEPS_MS : Number(expireTime) || Infinity
  return Boolean(expireFlag) || !(end > Date.now())
}
