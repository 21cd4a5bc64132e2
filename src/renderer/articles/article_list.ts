/** The user's article collection, which lies in the cloud only. */
import { computed, reactive, ref, shallowRef } from 'vue'
import { isRecord } from '../../base/is_record.ts'
import storag from '../../base/utils/storage_utils.ts'
import { isWebAddress } from '../../base/web_address.ts'
import type { CloudBody, CloudReply } from '../shared/clients/cloud_http_client.ts'
import { setting } from '../shared/clients/settings_api.ts'
import { DoneMessage } from '../shared/reset_message.ts'

export interface ArticleRecord {
  readonly articleId: string | number
  readonly title: string
  readonly contentText: string
  readonly contentHtml: string
  readonly url: string
  readonly type: number
  readonly updateTime: number
}

/** A text of its own, without a page on the web. */
export const TEXT_CLIP = 4
const PAGE_SIZE = 20
/** The cloud's search, which the collection does not offer. */
const EVERYTHING = ''

export function useArticleList() {
  const articles = shallowRef<readonly ArticleRecord[]>([])
  const active = shallowRef<ArticleRecord>()
  const total = ref(0)
  const isLoading = ref(false)
  const isAllLoaded = computed(() => articles.value.length >= total.value)
  let page = 0
  /** A page that was asked for before a reload belongs to the old list. */
  let reloads = 0

  async function readPage(page: number): Promise<ArticleRecord[] | undefined> {
    const answer = await bodyOf(setting.getArticleList(storag.getUserId(), EVERYTHING, page, PAGE_SIZE))
    return answer && toArticles(answer.data)
  }

  /** From the first page; selects the article of that id, or the first one. */
  async function reload(keptId?: string): Promise<void> {
    const run = (reloads += 1)
    page = 0
    isLoading.value = true
    const count = await bodyOf(setting.getArticleAcount(EVERYTHING, storag.getUserId()))
    if (run !== reloads) return
    if (count) total.value = Number(isRecord(count.data) && count.data['count']) || 0
    const records = (await readPage(0)) ?? []
    if (run !== reloads) return
    isLoading.value = false
    articles.value = records
    active.value = records.find(({ articleId }) => String(articleId) === keptId) ?? records[0]
  }

  async function loadMore(): Promise<void> {
    if (isAllLoaded.value || isLoading.value) return
    const run = reloads
    const records = await readPage(page + 1)
    if (!records || run !== reloads) return
    page += 1
    articles.value = [...articles.value, ...records]
  }

  /** False when the cloud has refused, or does not answer properly. */
  async function remove({ articleId }: ArticleRecord): Promise<boolean> {
    return (await answerOf(setting.deleteArticle(String(articleId))))?.code === 200
  }

  return reactive({ articles, active, isLoading, reload, loadMore, remove })
}

export const canCopy = (article: ArticleRecord | undefined): boolean =>
  !!(article?.type === TEXT_CLIP ? article.contentText : article?.url)

/** The page that the article shows and opens, if that is one on the web. */
export const pageOf = (article: ArticleRecord | undefined): string | undefined =>
  article && article.type !== TEXT_CLIP && isWebAddress(article.url) ? article.url : undefined

/** Undefined, which the user is told, when the cloud refuses or does not answer properly. */
async function bodyOf(reply: Promise<CloudReply>): Promise<CloudBody | undefined> {
  const answer = await answerOf(reply)
  if (answer?.code === 200) return answer
  DoneMessage.error(answer?.message || '网络连接失败')
  return undefined
}

const answerOf = (reply: Promise<CloudReply>): Promise<CloudBody | void> =>
  reply.then(
    ({ data }) => data,
    (error: unknown) => shell.logger.error('[articles] no answer of the cloud', error),
  )

const toArticles = (data: unknown): ArticleRecord[] => (Array.isArray(data) ? data.filter(isRecord).map(toArticle) : [])

function toArticle(record: Readonly<Record<string, unknown>>): ArticleRecord {
  const text = (name: string) => (typeof record[name] === 'string' ? record[name] : '')
  return {
    articleId: record['articleId'] as string | number,
    title: decoded(text('title')),
    contentText: decoded(text('contentText').replace(/<[^<>]*>|&nbsp;/g, '')),
    contentHtml: text('contentHtml'),
    url: text('url').trim(),
    type: Number(record['type']),
    updateTime: Number(record['updateTime']),
  }
}

/** Character references become the signs they stand for; markup stays text. */
function decoded(text: string): string {
  if (!text.includes('&')) return text
  return new DOMParser().parseFromString(text.replaceAll('<', '&lt;'), 'text/html').body.textContent
}
