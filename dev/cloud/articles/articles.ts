import { numberField, Refusal, text, textField, type Call, type Json, type Routes } from '../server/call.ts'
import type { Store, Table } from '../server/store.ts'
import { SITE_PATH, sitePage, summaryOf } from './sample_site.ts'

/** A user's collected articles. An address without a host is a page of the cloud's own little site. */
export class Articles {
  private readonly store: Store
  private readonly articles: Table<Json>
  /** Pages that were recognised and not yet collected. */
  private readonly found: Table<Json>

  constructor(store: Store) {
    this.store = store
    this.articles = store.table('articles')
    this.found = store.table('foundArticles')
  }

  add(userId: string, article: Json): void {
    const articleId = this.store.stamp()
    this.articles.set(userId, String(articleId), { articleId, updateTime: this.store.now(), ...article })
  }

  routes(): Routes {
    const path = '/tavik-api/note/article/'
    const newestFirst = ({ userId }: Call) =>
      this.articles.all(userId).toSorted((a, b) => Number(b['updateTime']) - Number(a['updateTime']))
    return {
      [`${path}getListCount`]: (call) => ({ count: newestFirst(call).length }),
      [`${path}getList`]: (call) => {
        const [page, limit] = [numberField(call, 'page'), numberField(call, 'limit', 20)]
        const isOwn = (url: string) => url.startsWith(SITE_PATH)
        return newestFirst(call)
          .slice(page * limit, (page + 1) * limit)
          .map((one) => (isOwn(text(one, 'url')) ? { ...one, url: call.origin + text(one, 'url') } : one))
      },
      [`${path}addTemp`]: (call) => {
        const url = textField(call, 'url').trim()
        const page = readPage(url)
        const title = textField(call, 'title') || page.title
        const id = String(this.store.stamp())
        this.found.set(call.userId, id, { title, url, contentText: page.text, contentHtml: '', type: 1 })
        return id
      },
      [`${path}collectArticle`]: (call) => {
        const article = this.found.get(call.userId, textField(call, 'id'))
        if (!article) throw new Refusal(500, '网页不存在')
        this.add(call.userId, article)
      },
      [`${path}deleteArticle`]: (call) => {
        for (const id of textField(call, 'ids').split(',')) {
          if (!this.articles.get(call.userId, id)) throw new Refusal(500, '网文不存在')
          this.articles.delete(call.userId, id)
        }
      },
    }
  }
}

/** The cloud fetches nothing from the internet: it knows its own site, and names other pages after their host. */
function readPage(address: string): { title: string; text: string } {
  const url = URL.parse(address)
  if (!url) throw new Refusal(500, '识别失败，请检查链接')
  if (!url.pathname.startsWith(SITE_PATH)) return { title: url.hostname, text: address }
  const page = sitePage(url.pathname)
  if (!page) throw new Refusal(500, '网页打不开，请检查链接')
  return { title: page.title, text: summaryOf(page) }
}
