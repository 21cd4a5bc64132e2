import 'element-plus/dist/index.css'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { type App, createApp, h, nextTick, ref } from 'vue'
import type { SearchResultPage } from '../../../base/core_events.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import '../../shared/theme/tokens.css'
import GlobalSearch from './global_search.vue'
import { markKeyword, type Shortening } from './mark_keyword.ts'
import { openHit } from './open_hit.ts'
import type { SearchHit } from './search_hits.ts'

const note = (noteId: string, more: object = {}) =>
  ({ type: 0, item: { noteId, noteName: `桥 ${noteId}`, type: '10', dir: '0', ...more } }) as SearchHit
const thing = { type: 1, item: { id: 't1', localId: 'd1', title: '问守桥人', doneFlag: 0 } } as SearchHit
const nimble = { type: 2, item: { localId: 'm1', content: '桥不怕老' } } as SearchHit
const schedule = { type: 3, item: { id: 0, uuid: 's1', title: '看桥', startDay: 1_775_000_000_000 } } as SearchHit
const book = { type: 4, item: { localId: 'b1', name: '木拱桥' } } as SearchHit

const isVisible = ref(false)
let app: App | undefined
const box = () => document.querySelector<HTMLInputElement>('.search-box input')
const names = () => [...document.querySelectorAll('.hit .name')].map((name) => name.textContent)
const asked = () =>
  fakeBridge
    .sentOn('CENTRE_MSG_REQUEST_CLIENT')
    .filter(({ event }) => event.startsWith('search_') || event === 'start_search')
    .map(({ event, data }) => (event === 'start_search' ? (data as { keyword: string }).keyword : 'next'))
const answer = (keyword: string, data: readonly SearchHit[], more: Partial<SearchResultPage> = {}) =>
  fakeBridge.raiseCore('search_note_result', { keyword, data: [...data], isStart: false, end: false, ...more })

function type(keyword: string) {
  const input = box()
  if (!input) throw new Error('there is no search box')
  input.value = keyword
  input.dispatchEvent(new Event('input'))
}

/** The kit's boxes are drawn; the real one cannot be seen, but hears a click. */
async function tick(name: string) {
  const checkbox = page.getByRole('checkbox', { name })
  await vi.waitFor(() => (checkbox.element() as HTMLElement).click())
  return checkbox
}

async function search(keyword: string) {
  type(keyword)
  await vi.waitFor(() => expect(asked().at(-1)).toBe(keyword))
}

beforeEach(() => {
  fakeBridge.reset()
  fakeBridge.onCore('/dir/list', () => [{ dirId: 'd1', tempId: '', dirName: '廊 &lt;桥' }] as never)
  isVisible.value = true
  const hide = () => (isVisible.value = false)
  const view = () => h(GlobalSearch, { searchVisible: isVisible.value, onHandleSearchHide: hide })
  app = createApp({ render: view }).use(svgIconPlugin)
  app.mount(document.body.appendChild(document.createElement('div')))
})
afterEach(() => {
  app?.unmount()
  document.body.replaceChildren()
})

test('hits stream in, and every page but the last asks for one more', async () => {
  type('a')
  await search('桥')
  expect(asked()).toEqual(['桥'])
  answer('桥', [note('1'), thing], { isStart: true })
  answer('桥', [note('2')])
  await vi.waitFor(() => expect(names()).toEqual(['桥 1', '桥 2', '问守桥人']))
  expect(document.querySelector('.ai-keyword')?.textContent).toBe('桥')
  expect(document.querySelector('.is-turning')).not.toBeNull()
  answer('桥', [], { endFlag: 31 })
  await vi.waitFor(() => expect(document.querySelector('.is-turning')).toBeNull())
  expect(asked()).toEqual(['桥', 'next', 'next'])
})

test('a new word ends the old search, under both forms of its keyword', async () => {
  await search('c++')
  answer(String.raw`c\+\+`, [note('old')], { isStart: true })
  await search('c')
  const before = asked().length
  answer(String.raw`c\+\+`, [note('late')])
  answer('c++', [], { endFlag: 31 })
  expect(asked().length).toBe(before)
  answer('c', [note('new')], { isStart: true })
  await vi.waitFor(() => expect(names()).toEqual(['桥 new']))
  // the same word once more: what still comes of its first search does not count
  isVisible.value = false
  await vi.waitFor(() => expect(document.querySelector('.search-veil')?.checkVisibility()).toBe(false))
  isVisible.value = true
  await vi.waitFor(() => expect(asked().filter((word) => word === 'c').length).toBe(2))
  answer('c', [note('late')])
  answer('c', [note('again')], { isStart: true })
  await vi.waitFor(() => expect(names()).toEqual(['桥 again']))
  expect(document.activeElement).toBe(box())
  await vi.waitFor(() => expect(document.getSelection()?.toString()).toBe('c'))
})

test('a syllable that is still being typed is not searched for', async () => {
  box()?.dispatchEvent(new CompositionEvent('compositionstart'))
  type('qiao')
  await nextTick()
  expect(document.querySelector('.search-results')).toBeNull()
  type('桥')
  box()?.dispatchEvent(new CompositionEvent('compositionend'))
  await vi.waitFor(() => expect(asked()).toEqual(['桥']))
})

test('the arrow keys choose a hit and Enter opens it, the first one even before it is found', async () => {
  const opened: unknown[] = []
  appEvent.only('switch-tabs', (_type, noteId) => opened.push(noteId))
  await search('桥')
  await userEvent.keyboard('{Enter}')
  expect(opened).toEqual([])
  answer('桥', [note('1'), note('2'), schedule], { isStart: true, endFlag: 31 })
  await vi.waitFor(() => expect(opened).toEqual(['1']))
  isVisible.value = true
  await vi.waitFor(() => expect(document.activeElement).toBe(box()))
  answer('桥', [note('1'), note('2'), schedule], { isStart: true, endFlag: 31 })
  const current = () => document.querySelector('.hit.is-current')?.textContent
  await vi.waitFor(() => expect(current()).toContain('桥 1'))
  await userEvent.keyboard('{ArrowUp}')
  expect(current()).toMatch(/看桥.*月\d\d日 全天/)
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  await vi.waitFor(() => expect(opened).toEqual(['1', '2']))
})

test('the wheel leads through many hits, of which only those in sight are drawn', async () => {
  await search('桥')
  const many = Array.from({ length: 300 }, (_, place) => note(`n${place}`, { summary: place % 2 ? '' : '木拱' }))
  answer('桥', [...many, book], { isStart: true, endFlag: 31 })
  await vi.waitFor(() => expect(names().length).toBeGreaterThan(3))
  const view = document.querySelector('.search-list')!.getBoundingClientRect()
  expect(view.bottom).toBeLessThanOrEqual(innerHeight)
  expect(names().length).toBeLessThan(30)
  await userEvent.wheel(document.querySelector('.hit')!, { delta: { y: 100_000 } })
  await vi.waitFor(() => expect(names().at(-1)).toBe('木拱桥'))
  const last = [...document.querySelectorAll('.hit')].at(-1)!.getBoundingClientRect()
  expect(view.bottom - last.bottom).toBeCloseTo(8, 0)
})

test('at a large text size, the last hit of a tab that was clicked is in sight when the keys go to it', async () => {
  document.documentElement.dataset['fontSize'] = 'large'
  onTestFinished(() => document.documentElement.removeAttribute('data-font-size'))
  await search('桥')
  const many = Array.from({ length: 100 }, (_, place) => note(`n${place}`, { summary: '木拱' }))
  answer('桥', [...many, book], { isStart: true, endFlag: 31 })
  await page.getByRole('tab', { name: '笔记' }).click()
  await userEvent.keyboard('{ArrowUp}')
  await expect.poll(() => document.querySelector('.hit.is-current .name')?.textContent).toBe('桥 n99')
  const bottom = (selector: string) => document.querySelector(selector)?.getBoundingClientRect().bottom ?? 0
  await expect.poll(() => bottom('.search-list') - bottom('.hit.is-current')).toBeCloseTo(0, 0)
})

test('clearing the box ends the search and hides its hits', async () => {
  await search('桥')
  answer('桥', [note('1')], { isStart: true })
  await userEvent.click(page.getByRole('button', { name: '清空' }))
  await vi.waitFor(() => expect(document.querySelector('.search-results')).toBeNull())
  const before = asked().length
  answer('桥', [note('2')])
  expect(asked().length).toBe(before)
  expect(appStore.globalSearchKey).toBe('')
  await search('x')
  answer('x', [], { endFlag: 31, isStart: true })
  await expect.element(page.getByText('没有找到包含“x”的结果，请尝试其他关键词')).toBeVisible()
})

test('the keyboard stays in the box after a click on a tab or beside the hits, and goes back to the text in the editor', async () => {
  document.body.tabIndex = -1 // as the kit leaves it
  isVisible.value = false
  await nextTick()
  const text = document.body.appendChild(document.createElement('iframe')).contentDocument!.body
  text.contentEditable = 'true'
  text.focus()
  isVisible.value = true
  await expect.poll(() => document.activeElement).toBe(box())
  await search('桥')
  answer('桥', [note('1')], { isStart: true, endFlag: 31 })
  await userEvent.click(page.getByRole('tab', { name: '日程' }))
  await userEvent.click(document.querySelector('.search-empty')!)
  expect(document.activeElement).toBe(box())
  isVisible.value = false
  await expect.poll(() => document.activeElement?.tagName).toBe('IFRAME')
  await userEvent.keyboard('x')
  expect(text.textContent).toBe('x')
})

test('folders and formats narrow the notes tab alone; a locked note shows nothing of its text', async () => {
  await search('桥')
  const locked = note('locked', { dir: 'd1', isEncrypt: 1, summary: 'secret' })
  answer('桥', [note('plain'), { ...locked, searchSummary: 'secret' } as SearchHit, book], { isStart: true })
  await vi.waitFor(() => expect(names().length).toBe(3))
  expect(document.body.textContent).toContain('此笔记已加密')
  expect(document.body.innerHTML).not.toContain('secret')
  await userEvent.click(page.getByRole('tab', { name: '笔记' }))
  await userEvent.click(page.getByRole('button', { name: '筛选' }))
  await userEvent.fill(page.getByRole('textbox', { name: '查找文件夹' }), '<桥')
  await tick('廊 <桥')
  await vi.waitFor(() => expect(names()).toEqual(['桥 locked']))
  await tick('写作笔记')
  await expect.element(page.getByText('暂无笔记')).toBeVisible()
  await userEvent.click(page.getByRole('tab', { name: '全部' }))
  await vi.waitFor(() => expect(names().length).toBe(3))
})

test('a refused tick goes back and says why', async () => {
  let refusal = { code: 500, msg: '磁盘已满' }
  fakeBridge.onCore('/things/setIsDone', () => refusal)
  fakeBridge.onCore('/sync/pushOneThings', () => true as const)
  await search('桥')
  answer('桥', [thing], { isStart: true })
  const done = await tick('完成')
  await expect.element(page.getByText('磁盘已满')).toBeVisible()
  await expect.element(done).not.toBeChecked()
  refusal = { code: 200, msg: '' }
  await tick('完成')
  await vi.waitFor(() => expect(fakeBridge.coreCalls.at(-1)?.route).toBe('/sync/pushOneThings'))
  await expect.element(done).toBeChecked()
  expect(isVisible.value).toBe(true)
})

test('each kind opens in its place', async () => {
  const heard: unknown[] = []
  const events = ['THINGS_SEARCH', 'change-calendar-mode', 'selectEvent', 'BOOK_CHANGE_DIR'] as const
  const ends = events.map((event) => main.onEvent(event, (payload) => heard.push([event, payload])))
  appEvent.only('switch-tabs', (...args) => heard.push(args))
  const view = { render: () => '' }
  for (const path of ['/layout/schedule/things/:dir/:id', '/layout/schedule/calendar/:day/:id'])
    mainRouter.addRoute({ path, component: view })
  mainRouter.addRoute({ path: '/layout/book', name: 'book', component: view })
  const open = async (hit: SearchHit) => {
    await openHit(hit)
    return mainRouter.currentRoute.value.path
  }

  await open(note('n1'))
  expect(heard.splice(0)).toEqual([['10', 'n1']])
  expect(await open(thing)).toBe('/layout/schedule/things/d1/t1')
  const thingEvents = [
    ['change-calendar-mode', 'things'],
    ['THINGS_SEARCH', { dirId: 'd1', id: 't1' }],
  ]
  expect(heard.splice(0)).toEqual(thingEvents)
  await open(thing)
  expect(heard.splice(0)).toEqual(thingEvents)
  expect(await open(schedule)).toMatch(/^\/layout\/schedule\/calendar\/2026-0[34]-\d\d\/s1$/)
  expect(heard.splice(0)).toEqual([
    ['selectEvent', { date: new Date(new Date(1_775_000_000_000).setHours(0, 0, 0, 0)), id: 's1' }],
    ['change-calendar-mode', 'calendar'],
  ])
  expect(await open(book)).toBe('/layout/book')
  expect(heard.splice(0)).toEqual([['BOOK_CHANGE_DIR', 'b1']])
  await open(nimble)
  expect(fakeBridge.sentOn('new_window')).toEqual([{ name: 'nimble-star' }])
  for (const end of ends) end()
})

const LONG = `${'x'.repeat(20)}桥${'y'.repeat(20)}`
test.each<[string, string, string, Shortening, string]>([
  ['letters of any case', 'The Bridge', 'bridge', 'from', 'The [Bridge]'],
  ['signs of a pattern', 'a c++ b', String.raw`c\+\+`, 'from', 'a [c++] b'],
  ['a tag', 'a &lt;b> c', '&lt;b>', 'from', 'a [<b>] c'],
  ['a dot is any letter', 'abc', 'a.c', 'from', '[abc]'],
  ['no pattern at all', 'a{2}b', '{2}', 'from', 'a[{2}]b'],
  ['a pattern that fits nothing', 'x a|', 'a|', 'from', 'x [a|]'],
  ['a blank behind the word', '看桥', '桥 ', 'from', '看[桥]'],
  ['not there', LONG, 'z', 'around', LONG],
  ['far in a note', LONG, '桥', 'around', `...xxxxx[桥]${'y'.repeat(20)}`],
  ['behind an emoji', `${'x'.repeat(40)}😀yyyy桥`, '桥', 'around', '...yyyy[桥]'],
  ['early in a note', `abc桥${'y'.repeat(40)}`, '桥', 'around', `...abc[桥]${'y'.repeat(34)}`],
  ['after dots of its own', `...abc桥${'y'.repeat(40)}`, '桥', 'around', `...abc[桥]${'y'.repeat(34)}`],
  ['a text of 40 letters', LONG.slice(1), '桥', 'around', `${'x'.repeat(19)}[桥]${'y'.repeat(20)}`],
  ['two words side by side', 'a 桥 路 b', '桥 路', 'from', 'a [桥 路] b'],
  ['two words where they are closest', `桥${'x'.repeat(60)}路yy桥z路`, '桥 路', 'from', '...xx路yy[桥]z[路]'],
  ['one of two words', '看路', '桥 路', 'from', '看[路]'],
  ['words that overlap', '看廊桥屋', '桥屋 廊桥', 'from', '看[廊桥][屋]'],
  ['a word behind what is shown', `桥${'x'.repeat(50)}路`, '桥 路', 'around', `...[桥]${'x'.repeat(34)}`],
  ['far in another text', `${'x'.repeat(60)}桥yy`, '桥', 'from', '...xxxxx[桥]yy'],
])('marks %s', (_case, text, keyword, shortening, expected) => {
  const pieces = markKeyword(text, keyword, shortening)
  expect(pieces.map((piece) => (piece.isHit ? `[${piece.text}]` : piece.text)).join('')).toBe(expected)
})
