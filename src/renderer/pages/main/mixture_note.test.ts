import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createApp } from 'vue'
import { RANDOM_WALK, WAIT_MS } from '../../../../dev/time_limits.ts'
import { delay } from '../../../base/async.ts'
import { STALE_REVISION } from '../../../base/constants.ts'
import type { MixturePage } from '../../../base/model/mixture_note_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { FusionHostApi } from '../../fusion/host_api.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import MixtureExport from '../../notes/mixture/mixture_export.vue'
import { showPage } from '../../notes/mixture/page_host.ts'
import { noteContent, PageInfoModule, shownPositions } from '../../notes/mixture/page_info.ts'
import { runPageCommand } from '../../notes/mixture/page_operations.ts'
import { notePicturePath } from '../../notes/note_resources.ts'
import { flushDrafts } from '../../notes/open/drafts.ts'
import { refreshCurrentNote } from '../../notes/open/open_note.ts'
import { closeNoteAndGoHome, listClick } from '../../notes/state/note_list_state.ts'
import { noteListState } from '../../notes/state/list_values.ts'
import { exportFormatsOf } from '../../shared/dialogs/note_export_formats.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { closeMainWindow, core, finishPull, folder, openMainWindow, shownNotice } from './testing.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'

afterEach(async () => {
  await closeNoteAndGoHome()
  await flushDrafts()
  closeMainWindow()
})

type Mishap = 'refused' | 'lost' | 'stale' | undefined

/** A core with these notes. A page is its text, or null when its file is missing. Each save renames the file. */
async function openWithNotes(texts: Record<string, (string | null)[]>) {
  const record = (noteId: string): StoredNote => ({
    noteId,
    noteName: noteId,
    type: '20',
    dir: '0',
    isDel: 0,
    appDel: 0,
    localActionV2: 0,
    ...(noteId === 'copy' && { oldNoteId: 'a' }),
  })
  await openMainWindow([folder('0', '默认')], Object.keys(texts).map(record))
  let files = 0
  const write = (noteId: string, text: string | null) => {
    const name = `${(files += 1)}.bin`
    if (text !== null) fakeBridge.files.set(notePicturePath(noteId, name), text)
    return { 'page.bin': name }
  }
  const newPage = (id: number, src = {}) => ({ id, src, hwCount: 2, pageState: 0 }) as MixturePage
  const notes = new Map(
    Object.entries(texts).map(([id, all]) => [id, all.map((text, at) => newPage(at, write(id, text)))]),
  )
  const pagesOf = (noteId: string) => notes.get(noteId) ?? []
  const fileOf = (noteId: string, { src }: MixturePage) => notePicturePath(noteId, src['page.bin'])
  const textOf = (noteId: string, one: MixturePage) =>
    String(fakeBridge.files.get(fileOf(noteId, one)) ?? '')
      .replace(/^---\n.*?\n---\n/s, '')
      .trim()
  const store = {
    pagesOf,
    audioSrc: {},
    revision: '',
    texts: (noteId: string) => pagesOf(noteId).map((one) => textOf(noteId, one)),
    mishap: (_noteId: string): Mishap => undefined,
    slowness: () => 0,
    beforeCreation: Promise.resolve(),
    onInsert: (_noteId: string, _at: number, _isCopy: boolean) => {},
    onDelete: (_noteId: string, _at: number) => {},
  }
  const detail = (noteId: string) => {
    const pages = structuredClone(pagesOf(noteId)).map((one, index) => ({ ...one, index }))
    const note = { type: '20', content: { source: 'K9', pages, audioSrc: store.audioSrc } }
    return { prop: record(noteId), note, revision: store.revision }
  }
  const change = (
    route: string,
    apply: (pages: MixturePage[], params: Record<string, string>, at: number) => unknown,
  ) =>
    fakeBridge.onCore(
      route as '/note/getDetail',
      (async (params: Record<string, string>) => {
        const { noteId = '', index, pageId } = params
        const mishap = store.mishap(noteId)
        await delay(store.slowness())
        if (mishap === 'refused' || mishap === 'stale')
          return { code: mishap === 'stale' ? STALE_REVISION : 500, msg: '不行' }
        const pages = pagesOf(noteId)
        const at = pageId === undefined ? Number(index) : pages.findIndex(({ id }) => id === Number(pageId))
        if (at < 0) return { code: STALE_REVISION, msg: '没有这一页' }
        apply(pages, params, at)
        const answer = detail(noteId)
        await delay(store.slowness())
        return mishap ? { code: 500, msg: '超时' } : answer
      }) as never,
    )
  const insert = (pages: MixturePage[], at: number, src: object) =>
    pages.splice(at + 1, 0, newPage(Math.max(...pages.map(({ id }) => id)) + 1, src))
  change('/note/saveRichMixtureNote', (pages, { noteId = '', content = '' }, at) => {
    const saved = pages[at] as MixturePage
    fakeBridge.files.delete(fileOf(noteId, saved))
    saved.src = write(noteId, content)
  })
  change('/note/addMixtureNote', (pages, { noteId = '' }, at) => {
    insert(pages, at, {})
    store.onInsert(noteId, at, false)
  })
  change('/note/copyMixtureNote', (pages, { noteId = '' }, at) => {
    insert(pages, at, write(noteId, textOf(noteId, pages[at] as MixturePage)))
    store.onInsert(noteId, at, true)
  })
  change('/note/deleteMixtureNote', (pages, { noteId = '' }, at) => {
    pages.splice(at, 1)
    store.onDelete(noteId, at)
  })
  change('/note/updateMixturePageState', (pages, { pageState }, at) =>
    Object.assign(pages[at] as MixturePage, { pageState: Number(pageState) }),
  )
  change('/note/saveMixtureRecordNote', () => {})
  fakeBridge.onCore('/note/getRealId', ({ noteId }) => ({ noteId }))
  fakeBridge.onCore('/sync/pushOneNote', () => ({ code: 200, msg: '成功' }))
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => detail(noteId) as never)
  fakeBridge.onCore('/note/createMixtureNote', async () => {
    await store.beforeCreation
    notes.set('new', [newPage(0)])
    return record('new') as never
  })
  fakeBridge.onCore('/note/copyForDraft', ({ noteId, content }) => {
    const { pages } = JSON.parse(content) as { pages: MixturePage[] }
    for (const one of pages) fakeBridge.files.set(fileOf('copy', one), textOf(noteId, one))
    notes.set('copy', pages)
    return record('copy')
  })
  return store
}

const calls = (route: string) => fakeBridge.coreCalls.filter((call) => call.route === route).map((call) => call.params)
const body = () => PageInfoModule.renderer?.getEditor()?.getBody()
/** Nothing while the page cannot be written on. */
const editedText = () => (body()?.isContentEditable ? body()?.textContent : undefined)
const footer = () => document.querySelector('.mixture-page-count')?.textContent.trim()
const button = (name: string) => page.getByRole('button', { name, exact: true })

async function open(noteId: string) {
  await listClick(core.notes.find((note) => note.noteId === noteId) as StoredNote, true)
  await expect.poll(() => PageInfoModule.session?.noteId).toBe(noteId)
}

async function type(keys: string) {
  await expect.poll(editedText).toBeDefined()
  const editor = PageInfoModule.renderer?.getEditor()
  editor?.focus()
  editor?.selection.select(editor.getBody().lastElementChild as Element, true)
  editor?.selection.collapse(false)
  await userEvent.keyboard(keys)
}

async function choose(pageNumber: number, label: string) {
  await button('页面操作')
    .nth(pageNumber - 1)
    .click()
  await page.getByRole('menuitem', { name: label, exact: true }).click()
}

test('pages turn by buttons, keys and number, past hidden ones, and only what was typed into is saved', async () => {
  const store = await openWithNotes({ a: ['hidden', 'one', 'hidden', 'two', 'three'] })
  for (const at of [0, 2]) Object.assign(store.pagesOf('a')[at] as MixturePage, { pageState: 1 })
  await open('a')
  await expect.poll(editedText).toBe('one')
  await button('下一页').click()
  await expect.poll(editedText).toBe('two')
  await userEvent.keyboard('{ArrowRight}')
  await expect.poll(() => [editedText(), footer()]).toEqual(['three', '3/3'])
  await button('3/3').click()
  await userEvent.keyboard('x0{Enter}')
  await expect.poll(() => [editedText(), footer()]).toEqual(['one', '1/3'])
  await type('1')
  await button('下一页').click()
  await expect.poll(() => store.texts('a')[1]).toBe('one1')
  expect(calls('/note/saveRichMixtureNote').map(({ summary }) => summary || '')).toEqual([''])
})

test('what is typed right after making a note stands in it', async () => {
  const store = await openWithNotes({ a: ['one'] })
  noteListState.supportMixNote = true
  const isTyped = Promise.withResolvers<void>()
  store.beforeCreation = isTyped.promise
  await button('笔记').last().click()
  await page.getByRole('menuitem', { name: '笔记', exact: true }).click()
  expect(document.activeElement?.tagName).toBe('TEXTAREA') // at once, or letters are lost
  await composeWord('lang qiao')
  await expect.poll(() => page.getByRole('menuitem').length).toBe(0) // the menu wants to give the keyboard back
  await finishWord('廊桥')
  isTyped.resolve()
  await expect.poll(() => document.activeElement?.tagName).toBe('IFRAME')
  await userEvent.keyboard('st')
  await expect.poll(() => store.texts('new')).toEqual(['廊桥st'])
  await userEvent.keyboard('{Control>}zz{/Control}')
  await expect.poll(() => store.texts('new')).toEqual([''])
})

test('who clicks and types before the text has come finds the words at the place of the click, or at the end', async () => {
  const text = 'first\n\nsecond'
  await openWithNotes({ a: [text, text, text] })
  await open('a')
  await expect.poll(editedText).toBe('firstsecond')
  const wrapper = () => document.querySelector('.text-layer-wrapper') as Element
  const toPage = (frame: Element, { left, top }: DOMRect) => {
    const [outer, inner] = [wrapper().getBoundingClientRect(), frame.getBoundingClientRect()]
    return { x: inner.left + left - outer.left, y: inner.top + top + 5 - outer.top }
  }
  const range = new Range()
  range.setStart(body()?.lastElementChild?.firstChild as Text, 2)
  const inSecond = toPage(
    document.querySelector('.text-layer-wrapper iframe') as Element,
    range.getBoundingClientRect(),
  )
  const host = FusionHostApi.MCEAPI
  const { getLocalData } = host
  const turnAndWrite = async (position: { x: number; y: number }) => {
    const isClicked = Promise.withResolvers<void>()
    host.getLocalData = async (request) => {
      await isClicked.promise
      return (await getLocalData?.(request)) ?? ''
    }
    await button('下一页').click()
    await userEvent.click(wrapper(), { position })
    await userEvent.keyboard('x')
    isClicked.resolve()
    await expect.poll(() => document.activeElement?.tagName).toBe('IFRAME')
    await userEvent.keyboard('y')
  }
  await turnAndWrite(inSecond)
  await expect.poll(editedText).toBe('firstsexycond')
  await turnAndWrite({ x: 300, y: 400 })
  await expect.poll(editedText).toBe('firstsecondxy')
})

test('typing without a pause is stored before twenty letters, at ten a second, are written', async () => {
  const store = await openWithNotes({ a: ['一'] })
  await open('a')
  await type('字')
  const stored = () => store.texts('a')[0]?.replace('一', '')
  const more = () => body()?.ownerDocument.execCommand('insertText', false, '字')
  await vi.waitUntil(() => more() && stored(), { interval: 100, timeout: 2 * WAIT_MS })
  expect(stored()?.length).toBeLessThan(20)
})

test.each([
  ['the arrow', () => button('下一页').click()],
  [
    'its number',
    async () => {
      await page.getByTitle('跳到页码').click()
      await userEvent.keyboard('2{Enter}')
    },
  ],
])('who turns to another page by %s goes on behind its text', async (_case, turn) => {
  await openWithNotes({ a: ['one', 'two'] })
  await open('a')
  await type('x')
  await turn()
  await expect.poll(() => [editedText(), body()?.matches(':focus')]).toEqual(['two', true])
  await userEvent.keyboard('x')
  expect(editedText()).toBe('twox')
})

test('the first page gives the summary, and Ctrl+S tells whether it was stored', async () => {
  const store = await openWithNotes({ a: ['# one'] })
  store.mishap = () => 'refused'
  await open('a')
  await type('{Enter}100%25')
  fakeBridge.raise('keydown', { key: 'S' })
  await expect.poll(shownNotice).toBe('不行')
  store.mishap = () => undefined
  fakeBridge.raise('keydown', { key: 'S' })
  await expect.poll(shownNotice).toBe('保存成功')
  expect([store.texts('a'), calls('/note/saveRichMixtureNote').at(-1)?.['summary']]).toEqual([
    ['# one\n100%25'],
    'one\n100%25',
  ])
})

test('the menu of a page copies, hides and deletes; a refusal leaves the pages as the core has them', async () => {
  const store = await openWithNotes({ a: ['one', 'two'] })
  await open('a')
  await type('1')
  await button('目录').click()
  await choose(1, '复制')
  await expect.poll(() => [editedText(), footer()]).toEqual(['one1', '2/3'])
  await choose(2, '隐藏')
  await expect.poll(() => [editedText(), footer(), body()?.matches(':focus')]).toEqual(['two', '2/2', true])
  store.mishap = () => 'refused'
  await choose(1, '删除')
  await button('确定').click()
  await expect.poll(shownNotice).toBe('删除页面失败，请重试')
  store.mishap = () => undefined
  await type('2')
  await choose(1, '删除')
  await button('确定').click()
  await expect.poll(footer).toBe('1/1')
  expect(store.texts('a')).toEqual(['one1', 'two2'])
  await button('页面操作').nth(1).click()
  await expect.element(page.getByRole('menuitem', { name: '删除' })).toHaveAttribute('aria-disabled', 'true')
})

test('pages without a picture get one, and an edited page a new one when its note is left', async () => {
  await openWithNotes({ drawn: ['one', 'two'], next: ['three'] })
  let pictures = 0
  fakeBridge.onCore('/note/saveCaptureMixtureNote', () => ({ name: `${(pictures += 1)}.png`, updateTime: 5 }))
  let answered = 0
  /** Answers as the main process does, which has one page at a time to draw. */
  const drawnPages = () => {
    const asked = fakeBridge.sentOn('mixture_capturePNG')
    expect(asked.length - answered).toBeLessThan(2)
    for (const { noteId, pageIndex, pageId, filepath } of asked.slice(answered))
      fakeBridge.raise('capturePNG_result', { event: 'success', noteId, pageIndex, pageId, filepath })
    answered = asked.length
    return asked.filter(({ noteId }) => noteId === 'drawn').map(({ pageIndex }) => pageIndex)
  }
  fakeBridge.raise('capturePNG_result', { event: 'error', noteId: '', pageIndex: 0, pageId: 0, filepath: '' })
  await open('drawn')
  await expect.poll(drawnPages).toEqual([0, 1])
  await expect.poll(() => noteContent.value.pages.every(({ src }) => src['thumbnail.jpeg'])).toBe(true)
  await type('!')
  await open('next')
  await expect.poll(drawnPages).toEqual([0, 1, 0])
  expect(calls('/note/saveRichMixtureNote')).toHaveLength(1)
})

test('pages that another device has replaced take no command, and what is typed then stays with the shown page', async () => {
  const store = await openWithNotes({ a: ['one', 'two'] })
  await open('a')
  await type('1')
  store.mishap = (noteId) => (noteId === 'a' ? 'stale' : undefined)
  await button('目录').click()
  await choose(1, '添加新页面')
  await userEvent.keyboard('2')
  await expect.poll(shownNotice).toBe('不行')
  await expect.poll(editedText).toBe('one12')
  expect(calls('/note/addMixtureNote')).toMatchObject([{ revision: '', pageId: '0' }])
  await page.getByRole('button', { name: '确认' }).click()
})

test('a page command waits for what a sync has just brought, and is then carried out', async () => {
  const store = await openWithNotes({ a: ['one', 'two'] })
  await open('a')
  await expect.poll(editedText).toBe('one')
  let isFirst = true
  store.mishap = () => {
    if (!isFirst) return undefined
    isFirst = false
    store.revision = 'r1'
    return 'stale'
  }
  await button('目录').click()
  await choose(2, '隐藏')
  await expect.poll(() => store.pagesOf('a').map(({ pageState }) => pageState)).toEqual([0, 1])
  expect(calls('/note/updateMixturePageState').map(({ revision }) => revision)).toEqual(['', 'r1'])
})

test('what is typed right after adding a page stands on it, and goes on there after hiding another', async () => {
  const store = await openWithNotes({ a: ['one', 'two'] })
  store.slowness = () => 50
  await open('a')
  await expect.poll(editedText).toBe('one')
  await button('目录').click()
  await choose(1, '添加新页面')
  await composeWord('xin')
  await finishWord('新')
  await expect.poll(() => store.texts('a')).toEqual(['one', '新', 'two'])
  await choose(3, '隐藏')
  await userEvent.keyboard('x')
  await expect.poll(() => store.texts('a')).toEqual(['one', '新x', 'two'])
})

test('the notebook writes around the page and the cursor of who writes here; one who would lose them is asked', async () => {
  const store = await openWithNotes({ a: ['one', 'two'] })
  await open('a')
  await type('1{ArrowLeft}')
  await expect.poll(() => store.texts('a')).toEqual(['one1', 'two'])
  const [first, second] = store.pagesOf('a') as [MixturePage, MixturePage]
  const bring = (pages: MixturePage[], revision: string) => {
    store.pagesOf('a').splice(0, Infinity, ...pages)
    store.revision = revision
    finishPull('a', revision)
  }
  bring([{ ...second, id: 7 }, first, second], 'r1')
  await expect.poll(footer).toBe('2/3')
  await userEvent.keyboard('2')
  await expect.poll(() => store.texts('a')).toEqual(['two', 'one21', 'two'])

  fakeBridge.files.set(notePicturePath('a', 'newer.bin'), 'zero\n\none21')
  bring([{ ...first, src: { 'page.bin': 'newer.bin' } }, second], 'r2')
  await expect.poll(editedText).toBe('zeroone21')
  await userEvent.keyboard('3')
  await expect.poll(editedText).toBe('zeroone231')

  await expect.poll(() => calls('/note/saveRichMixtureNote').at(-1)?.['content']).toContain('231')
  bring([second], 'r3')
  await expect.element(button('重新加载')).toBeVisible()
  expect(editedText()).toBe('zeroone231')
  await button('重新加载').click()
  await expect.poll(editedText).toBe('two')
  await userEvent.keyboard('45')
  await expect.poll(editedText).toBe('two45')
})

test.each([
  ['in it: it stays, and its reader is told', 1, ['one', '新']],
  ['in another one: it goes', 0, ['新']],
])('a page is to be deleted, and behind the question another device writes %s', async (_case, at, texts) => {
  const store = await openWithNotes({ a: ['one', 'two'] })
  await open('a')
  await expect.poll(editedText).toBe('one')
  await button('目录').click()
  await choose(2, '删除')
  fakeBridge.files.set(notePicturePath('a', 'newer.bin'), '新')
  Object.assign(store.pagesOf('a')[at] as MixturePage, { src: { 'page.bin': 'newer.bin' } })
  store.revision = 'r1'
  finishPull('a', 'r1')
  await expect.poll(() => PageInfoModule.session?.revision).toBe('r1')
  await button('确定').click()
  const isTold = () => shownNotice() === '删除页面失败：笔记已在别处修改，请查看后重试'
  await expect.poll(() => [isTold(), store.texts('a')]).toEqual([at === 1, texts])
})

test('words on a page that the conflict copy lacks go into another copy, which has it', async () => {
  const store = await openWithNotes({ a: ['one', 'two'] })
  store.mishap = (noteId) => (noteId === 'a' ? 'stale' : undefined)
  await open('a')
  await button('下一页').click()
  await type('1')
  await expect.poll(() => store.texts('copy')).toEqual(['one', 'two1'])
  store.pagesOf('copy').pop()
  await type('2')
  await expect.poll(() => store.texts('copy')).toEqual(['one', 'two12'])
  await page.getByRole('button', { name: '确认' }).click()
  await expect.poll(() => [PageInfoModule.session?.noteId, footer()]).toEqual(['copy', '2/2'])
  await expect.poll(() => userEvent.keyboard('3').then(editedText)).toMatch(/^two123+$/)
})

test('a missing text locks its page only; a damaged recording and odd marks hide nothing', async () => {
  const store = await openWithNotes({ a: [null, 'two'] })
  const influence = '{"top":0.1,"bottom":0.2}'
  const nimbleInfoList = [null, { type: 9, content: '记号', temporaryId: 'm', index: 1, influence }]
  Object.assign(store.pagesOf('a')[1] as MixturePage, { nimbleInfoList })
  store.audioSrc = { 'audio.json': 'audio' }
  fakeBridge.files.set(notePicturePath('a', 'audio'), '{"record')
  await open('a')
  await expect.element(page.getByText(/这一页的文字还没有下载/)).toBeVisible()
  await expect.poll(() => body()?.isContentEditable).toBe(false)
  await button('目录').click()
  await page.getByRole('tab', { name: '标记' }).click()
  await button('记号').click()
  await expect.poll(() => [editedText(), document.querySelector('.nimble.active')?.id]).toEqual(['two', 'numble-m'])
  expect([document.querySelector('.ai-audio-btn'), calls('/note/saveRichMixtureNote')]).toEqual([null, []])
})

test('an edit of the transcript goes to its own note when another one is opened', async () => {
  const store = await openWithNotes({ a: ['one'], b: ['other'] })
  store.audioSrc = { 'audio.json': 'audio' }
  const audio = (w: string) =>
    JSON.stringify({ duration: 75 * 60_000, recordFragmentList: [{ bg: 0, ed: 9, type: 0, content: w }] })
  for (const noteId of ['a', 'b']) fakeBridge.files.set(notePicturePath(noteId, 'audio'), audio(`word-${noteId}`))
  await open('a')
  await page.getByText('75:00').click()
  await page.getByText('word-a').click()
  await userEvent.keyboard('{End}!')
  await open('b')
  await expect.element(page.getByText('word-b')).toBeVisible()
  await flushDrafts()
  const saved = calls('/note/saveMixtureRecordNote').map(({ noteId, content }) => [
    noteId,
    String(content).includes('word-a!'),
  ])
  expect(saved).toEqual([['a', true]])
})

test('what is typed into a note that was replaced meanwhile goes into a copy of the whole note', async () => {
  const store = await openWithNotes({ replaced: ['one', 'two'] })
  store.mishap = (noteId) => (noteId === 'copy' ? undefined : 'stale')
  await open('replaced')
  await button('下一页').click()
  await expect.poll(editedText).toBe('two')
  await type('2')
  await expect.poll(() => store.texts('copy')).toEqual(['one', 'two2'])
  expect(store.texts('replaced')).toEqual(['one', 'two'])
})

test('an export asks for pages or transcript only where there is a transcript', async () => {
  const store = await openWithNotes({ plain: ['one'], recorded: ['two'] })
  store.audioSrc = { 'audio.json': 'audio' }
  fakeBridge.files.set(notePicturePath('recorded', 'audio'), '{"recordFragmentList":[{"bg":0,"ed":9,"content":"a"}]}')
  const holder = document.body.appendChild(document.createElement('div'))
  holder.style.cssText = 'position: fixed; top: 300px; left: 300px; z-index: 100'
  const menu = createApp(MixtureExport, { exportData: exportFormatsOf('20') }).use(svgIconPlugin)
  menu.mount(holder)
  onTestFinished(() => menu.unmount())
  const exportAs = async (format: string) => {
    await page.elementLocator(holder).getByRole('button').click()
    await page.getByRole('tab', { name: '导出为' }).click()
    await button(format).click()
  }
  await open('plain')
  await exportAs('Word')
  await open('recorded')
  await expect.poll(() => PageInfoModule.audioRecord).toBeDefined()
  await exportAs('Word')
  await page.getByRole('checkbox', { name: '切换导出页面内容' }).click()
  await expect.element(button('确定')).toBeDisabled()
  await page.getByRole('checkbox', { name: '切换导出录音转写' }).click()
  await button('确定').click()
  await expect
    .poll(() => fakeBridge.sentOn('new_window'))
    .toMatchObject([
      { id: 'plain', modules: '["page"]' },
      { id: 'recorded', modules: '["audio"]' },
    ])
})

const seed = Number(import.meta.env['VITE_FRESH_SEED'] ?? 1)

test(
  `every page holds what was typed into it while the core is slow and refuses (seed ${seed})`,
  RANDOM_WALK,
  async () => {
    let state = seed + 1
    const below = (limit: number) => Math.floor(((state = (state * 48_271) % 2_147_483_647) / 2_147_483_647) * limit)
    const typed: Record<string, string[]> = { a: ['A', 'B', 'C'], b: ['D', 'E'] }
    const store = await openWithNotes(structuredClone(typed))
    store.slowness = () => below(60)
    store.mishap = () => (['refused', 'lost'] as const)[below(7)]
    store.onInsert = (noteId, at, isCopy) => typed[noteId]?.splice(at + 1, 0, isCopy ? (typed[noteId][at] ?? '') : '')
    store.onDelete = (noteId, at) => typed[noteId]?.splice(at, 1)
    let noteId = 'a'
    await open(noteId)
    const anyPage = () => below(noteContent.value.pages.length)
    const write = async () => {
      await expect.poll(editedText).toBeDefined()
      const [texts = [], at, letter] = [
        typed[noteId],
        PageInfoModule.currentPageIndex,
        String.fromCharCode(97 + below(26)),
      ]
      expect(editedText()).toBe(texts[at])
      await type(letter)
      texts[at] += letter
    }
    const turn = () => showPage(shownPositions.value[below(shownPositions.value.length)])
    const operate = () => void runPageCommand((['add', 'copy', 'hide', 'show'] as const)[below(4)] ?? 'add', anyPage())
    const remove = async () => {
      if (shownPositions.value.length < 2 || PageInfoModule.isChangingPages) return
      void runPageCommand('delete', anyPage())
      await button('确定').click()
      await expect.poll(() => document.querySelector('.ai-delete')).toBeNull()
    }
    const leave = () => (below(3) ? open((noteId = noteId === 'a' ? 'b' : 'a')) : refreshCurrentNote(noteId))
    const actions: (() => unknown)[] = [
      write,
      write,
      write,
      write,
      turn,
      turn,
      turn,
      operate,
      operate,
      leave,
      leave,
      remove,
    ]
    for (let step = 0; step < 90; step++) await actions[below(actions.length)]?.()

    store.mishap = () => undefined
    await closeNoteAndGoHome()
    await flushDrafts()
    await flushDrafts()
    // a page that was saved ends with an empty line, on which the next letter is typed
    const letters = (id: string) => store.texts(id).map((text) => text.replaceAll('\n', ''))
    expect({ a: letters('a'), b: letters('b') }).toEqual(typed)
  },
)

test('a picture of a website that is dropped into a page is kept with the note, as a kind that pages hold', async () => {
  const store = await openWithNotes({ web: ['one'] })
  const drawing = btoa('<svg xmlns="http://www.w3.org/2000/svg" width="30" height="20"/>')
  fakeBridge.answer('fetch_picture', (address) =>
    address === 'https://x.invalid/y.svg' ? `data:image/svg+xml;base64,${drawing}` : '',
  )
  const kinds: string[] = []
  fakeBridge.onCore('/note/addMixtureImgFile', ({ srcPath }) => {
    const bytes = fakeBridge.files.get(srcPath) as Uint8Array
    kinds.push(String.fromCharCode(...bytes.slice(1, 4)))
    return { objectName: 'kept.png', imagePath: '/res/kept.png', updateTime: 5, attachmentSrc: {} }
  })
  await open('web')
  await type('!')
  const place = body()!.firstElementChild!
  const { left, top } = place.getBoundingClientRect()
  const dataTransfer = new DataTransfer()
  dataTransfer.setData('text/html', '<img src="https://x.invalid/y.svg">')
  const at = { clientX: left + 2, clientY: top + 4 }
  place.dispatchEvent(new DragEvent('drop', { dataTransfer, ...at, bubbles: true, cancelable: true }))
  await expect.poll(() => store.texts('web').join()).toContain('kept.png')
  expect([kinds, store.texts('web').join()]).toEqual([['PNG'], expect.not.stringContaining('x.invalid')])
})
