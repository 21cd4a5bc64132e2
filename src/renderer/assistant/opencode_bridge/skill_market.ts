/** The cloud's market of skills. */
import rendererConfig from '../../../base/config.ts'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { listOf } from '../../../base/read_values.ts'
import { setting } from '../../shared/clients/settings_api.ts'
import { cutFirstText, firstText } from '../history_store/loose_values.ts'

export type SkillMarketItem = NonNullable<ReturnType<typeof normalizeSkillMarketItem>>

const FAILED = '获取技能列表失败'
const MOST_PER_PAGE = 100

export async function searchSkillMarket(wanted: { query?: string; page?: number; pageSize?: number } = {}) {
  const page = Math.max(1, Math.floor(Number(wanted.page)) || 1)
  const pageSize = Math.min(MOST_PER_PAGE, Math.max(1, Math.floor(Number(wanted.pageSize ?? 12)) || 12))
  const body = fieldsOf((await setting.getSkills(cutFirstText(120, wanted.query), page, pageSize)).data)
  const refuse = ({ message, msg }: Readonly<Record<string, unknown>>) =>
    new Error(cutFirstText(300, message, msg) || FAILED)
  if (body.code !== 200 || body.success !== true) throw refuse(body)
  const answer = fieldsOf(body.data)
  if (answer.code !== 0) throw refuse(answer)
  if (!isRecord(answer.data) || !Array.isArray(answer.data.skills)) throw new Error('技能列表响应结构异常')
  return normalizeSkillMarketPage(answer.data, { page, pageSize })
}

export function normalizeSkillMarketPage(
  reply: Readonly<Record<string, unknown>>,
  { page, pageSize }: { page: number; pageSize: number },
) {
  const skills = listOf(reply.skills).flatMap((entry) => normalizeSkillMarketItem(entry) ?? [])
  const given = Math.floor(Number(firstText(reply.total) || NaN))
  const total = given >= 0 ? given : skills.length
  const pageCount = Math.ceil(total / pageSize)
  const sources = [...Map.groupBy(skills, ({ source }) => source)].map(([id, items]) => ({
    id,
    label: items[0]?.sourceName || id,
    total: items.length,
  }))
  const trust = [
    { id: 'verified', label: '已验证' },
    { id: 'unverified', label: '未验证' },
  ].map((level) => ({ ...level, total: skills.filter(({ trustLevel }) => trustLevel === level.id).length }))
  return {
    success: true,
    skills,
    sources,
    filters: { trust },
    server: { baseURL: '', version: '' },
    pagination: { page, pageSize, total, pageCount, hasPrev: page > 1, hasNext: page < pageCount },
  } as const
}

/** Undefined for an entry without an id. */
export function normalizeSkillMarketItem(raw: unknown) {
  const entry = fieldsOf(raw)
  const [namespace, publisher] = [fieldsOf(entry.namespace), fieldsOf(entry.publisher)]
  const id = cutFirstText(160, namespace.canonicalName, entry.slug, entry.name)
  if (!id) return undefined
  const source = cutFirstText(80, entry.source) || 'vozivavo'
  const owners = [publisher.name, publisher.certifiedName, namespace.handle, entry.ownerName]
  const categories = listOf(entry.subCategories).map((one) => firstText(one, fieldsOf(one).name))
  const tags = [...listOf(entry.tags), ...categories, entry.category].flatMap((tag) => cutFirstText(60, tag) || [])
  const isVerified = entry.verified === true
  const needsKey = String(fieldsOf(entry.labels).requires_api_key).toLowerCase() === 'true'
  const digest = cutFirstText(80, entry.sha256).toLowerCase()
  const sha256 = /^[\da-f]{64}$/.test(digest) ? digest : ''
  const downloadUrl = sanitizeSkillDownloadUrl(entry.downloadUrl)
  // A skill is code: on an open line it could be exchanged unnoticed.
  const isAvailable = downloadUrl.startsWith('https:') || (downloadUrl !== '' && sha256 !== '')
  return {
    id,
    directoryName: cutFirstText(160, entry.slug, namespace.canonicalName, entry.name),
    name: cutFirstText(160, entry.name, entry.slug, namespace.publicSlug, namespace.displayName),
    description: cutFirstText(1000, entry.description_zh, entry.description),
    source,
    sourceName: cutFirstText(160, ...owners) || source,
    version: cutFirstText(80, entry.version),
    tags: [...new Set(tags)],
    trustLevel: isVerified ? 'verified' : 'unverified',
    verify: isVerified
      ? { status: 'passed', summary: '服务端已标记为验证技能' }
      : { status: 'unknown', summary: '服务端未提供验证标记' },
    permissions: needsKey ? ['需要 API Key'] : [],
    canonicalUrl: cutFirstText(1000, entry.homepage, entry.upstream_url),
    sha256,
    packagePath: '',
    downloadUrl,
    updatedAt: readUpdateTime(entry.updated_at),
    installState: isAvailable ? 'available' : 'unavailable',
    installWarnings: isAvailable ? [] : ['服务端未提供可用的技能下载地址'],
  } as const
}

function readUpdateTime(value: unknown): number {
  const number = Number(firstText(value) || NaN)
  if (number > 0) return number < 1e12 ? number * 1000 : number
  return Math.max(0, Date.parse(firstText(value)) || 0)
}

/** The empty text for an address of this computer or its network, which the cloud has no business to name. */
export function sanitizeSkillDownloadUrl(value: unknown): string {
  const url = URL.parse(cutFirstText(2000, value))
  if (!url || !/^https?:$/.test(url.protocol) || !url.hostname) return ''
  return isPrivateHost(url.hostname.toLowerCase().replace(/^\[|\]$/g, '')) && !isDevelopmentCloud(url) ? '' : url.href
}

const PRIVATE_IPV4 = [
  [0, 0, 8],
  [10, 0, 8],
  [127, 0, 8],
  [100, 64, 10],
  [169, 254, 16],
  [172, 16, 12],
  [192, 0, 16],
  [192, 168, 16],
  [198, 18, 15],
] as const

function isPrivateHost(host: string): boolean {
  if (host === 'localhost' || host.endsWith('.localhost')) return true
  if (host.includes(':')) {
    const first = Number.parseInt(host, 16) || 0
    return host.startsWith('::') || first >> 9 === 0xfc00 >> 9 || first >> 6 === 0xfe80 >> 6 || first >> 8 === 0xff
  }
  if (!/^\d+(?:\.\d+){3}$/.test(host)) return false
  const [a = 0, b = 0] = host.split('.').map(Number)
  const start = a * 256 + b
  return a >= 224 || PRIVATE_IPV4.some(([one, two, bits]) => start >> (16 - bits) === (one * 256 + two) >> (16 - bits))
}

/** The development cloud lies on this computer, and its packages with it. */
const isDevelopmentCloud = ({ host }: URL): boolean =>
  URL.parse(rendererConfig.URL_MENTRA_CHAT.getSkills)?.host === host && isPrivateHost(host.replace(/:\d+$/, ''))

export function mergeSkillMarketPage(
  current: readonly SkillMarketItem[],
  incoming: readonly SkillMarketItem[],
  isReplaced: boolean,
): SkillMarketItem[] {
  if (isReplaced) return [...incoming]
  const merged = new Map([...current, ...incoming].map((item) => [item.id, item]))
  return [...merged.values()]
}

export const hasMoreSkillMarketItems = (list: { pageItemCount: number; loaded: number; total: number }): boolean =>
  list.pageItemCount > 0 && list.loaded < list.total
