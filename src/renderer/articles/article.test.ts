import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { type App, createApp, h } from 'vue'
import config from '../../base/config.ts'
import { svgIconPlugin } from '../icons/ai_svg.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import { DoneMessage } from '../shared/reset_message.ts'
import '../shared/theme/tokens.css'
import Article from './article.vue'
import ArticleTools from './article_tools.vue'

const { user_articleAcount, user_articleList, user_deleteArticle } = config.URL_SETTINGS
const article = (articleId: number, fields: object = {}) => ({
  articleId,
  title: `文${articleId}`,
  contentText: '',
  contentHtml: '',
  url: `https://site.example/${articleId}`,
  type: 1,
  updateTime: 1,
  ...fields,
})

let articles: ReturnType<typeof article>[]
let app: App

beforeEach(async () => {
  fakeBridge.reset()
  await page.viewport(1000, 600)
  fakeBridge.onCloud(user_articleAcount, () => ({ code: 200, data: { count: articles.length } }))
  fakeBridge.onCloud(user_articleList, ({ page: index }) => {
    return { code: 200, data: articles.slice(Number(index) * 20, Number(index) * 20 + 20) }
  })
})
afterEach(() => app.unmount())

function open(embedded: boolean) {
  const root = document.body.appendChild(document.createElement('div'))
  root.style.cssText = 'display:flex;height:600px'
  app = createApp({ render: () => h(Article, { embedded }) }).use(svgIconPlugin)
  app.mount(root)
}
const titles = () => [...document.querySelectorAll('.article-row h3')].map(({ textContent }) => textContent)
const shownPage = () => (fakeBridge.sentOn('show-web-page') as { url?: string }[]).at(-1)?.url

test('the list goes on at its end, shows outside text as text, and never shows an address that is none of the web', async () => {
  articles = Array.from({ length: 45 }, (_none, i) => article(i))
  articles[1] = article(1, { title: '&lt;b&gt;粗&amp;细', contentText: '<p>一&nbsp;二</p>', url: 'file:///etc/passwd' })
  articles[2] = article(2, { type: 4, url: '', contentHtml: '<b>字</b><img src=x onerror="window.broken = 1">' })
  open(true)
  await vi.waitFor(() => expect(titles()).toHaveLength(20))
  expect(titles()[1]).toBe('<b>粗&细')
  expect(document.querySelectorAll('.article-row p')[1]?.textContent).toBe('一二')
  expect(shownPage()).toBe('https://site.example/0')

  await userEvent.click(page.getByText('<b>粗&细'))
  expect(shownPage()).toBeUndefined()
  await userEvent.click(page.getByText('文2', { exact: true }))
  await expect.element(page.getByText('字', { exact: true })).toBeVisible()
  expect(document.querySelector('.article-text')?.innerHTML).not.toContain('onerror')

  const rows = document.querySelector('.article-rows')
  rows?.scrollTo({ top: rows.scrollHeight })
  await vi.waitFor(() => expect(titles()).toHaveLength(40))
})

test('an outage of the cloud is told, and the list comes with the next change', async () => {
  articles = [article(1)]
  fakeBridge.onCloud(user_articleAcount, () => new Response('', { status: 502 }))
  open(true)
  await expect.poll(() => document.querySelector('.el-message')?.textContent).toContain('网络连接失败')
  await vi.waitFor(() => expect(titles()).toEqual(['文1']))
  fakeBridge.onCloud(user_articleList, () => new Response('', { status: 502 }))
  fakeBridge.raise('notify_article', { event: 'add_article' })
  await vi.waitFor(() => expect(titles()).toEqual([]))
  expect(document.body.textContent).not.toContain('加载中')
})

test('what was asked about is deleted, although another article was added meanwhile; a failure keeps the question', async () => {
  articles = [article(1), article(2)]
  const deleted: string[] = []
  const refusal = { code: 500, data: null }
  const failures = [refusal, new Response('', { status: 502 })]
  fakeBridge.onCloud(user_deleteArticle, ({ ids = '' }) => {
    deleted.push(ids)
    const failure = failures.shift()
    if (failure) return failure
    articles = articles.filter(({ articleId }) => String(articleId) !== ids)
    return { code: 200, data: null }
  })
  open(false)
  fakeBridge.answer('capture-article-browserview', () => 'data:image/png;base64,')
  await userEvent.click(page.getByText('文2', { exact: true }), { button: 'right' })
  const [menu] = fakeBridge.sentOn('bridge:context-menu') as { id: number }[]
  fakeBridge.raise('bridge:context-menu-choose', { id: menu?.id ?? 0, path: [0] })
  await expect.element(page.getByText('你确定要永久删除该网文吗')).toBeVisible()
  expect(fakeBridge.sentOn('hide-article-browserview')).toHaveLength(1)

  articles = [article(3), ...articles]
  fakeBridge.raise('notify_article', { event: 'add_article' })
  await vi.waitFor(() => expect(titles()).toEqual(['文3', '文1', '文2']))
  const confirm = page.getByRole('button', { name: '删除', exact: true })
  while (failures.length) {
    articles = [article(3 + failures.length), ...articles]
    await userEvent.click(confirm)
    await expect.element(page.getByText('删除失败')).toBeVisible()
    await vi.waitFor(() => expect(titles()).toHaveLength(articles.length))
    DoneMessage.close()
    await expect.element(page.getByText('删除失败')).not.toBeInTheDocument()
  }
  await userEvent.click(confirm)
  await vi.waitFor(() => expect(titles()).toEqual(['文4', '文5', '文3', '文1']))
  expect(deleted).toEqual(['2', '2', '2'])
})

test('the tip of one button takes no click on the next', async () => {
  const onAdd = vi.fn<() => void>()
  app = createApp(ArticleTools, { article: article(1), canAdd: true, onAdd }).use(svgIconPlugin)
  app.mount(document.body.appendChild(document.createElement('div')))
  await userEvent.hover(page.getByRole('button', { name: '复制链接' }))
  await expect.element(page.getByRole('tooltip')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: '添加网文' }), { timeout: 2000 })
  expect(onAdd).toHaveBeenCalledOnce()
})

test('in the window of its own, too, a page that does not load is offered again', async () => {
  articles = [article(1)]
  open(false)
  await vi.waitFor(() => expect(fakeBridge.sentOn('set-article-badge')).toHaveLength(1))
  fakeBridge.raise('web-page-state', 'failed')
  await userEvent.click(page.getByRole('button', { name: '重试' }))
  expect(fakeBridge.sentOn('set-article-badge').at(-1)).toEqual({ url: 'https://site.example/1', type: 1 })
  expect(fakeBridge.sentOn('set-article-badge')).toHaveLength(2)
})
