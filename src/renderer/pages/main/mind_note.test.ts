import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { STALE_REVISION } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import type { MindMapNode } from '../../mind/data/mind_map_node.ts'
import { branch, shape } from '../../mind/testing.ts'
import { notePicturePath } from '../../notes/note_resources.ts'
import { flushDrafts } from '../../notes/open/drafts.ts'
import { closeNoteAndGoHome, listClick, noteListState } from '../../notes/state/note_list_state.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { closeMainWindow, core, finishPull, folder, openMainWindow, shownNotice } from './testing.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'
import { unsentText } from '../../shared/unsent_text.ts'

afterEach(async () => {
  await closeNoteAndGoHome()
  await flushDrafts()
  closeMainWindow()
})

/** A core with one mind note for each entry: its map, the text of a damaged file, or null for a missing file. */
async function openWithMaps(maps: Record<string, MindMapNode | string | null | undefined>) {
  const record = (noteId: string): StoredNote => {
    const noteName = maps[noteId] === undefined ? '中心主题' : noteId
    return { noteId, noteName, type: '21', dir: '0', isDel: 0, appDel: 0, localActionV2: 0 }
  }
  await openMainWindow([folder('0', '默认')], Object.keys(maps).map(record))
  // nobody can click a note before the list shows it
  await expect.poll(() => noteListState.noteList.length).toBeGreaterThan(0)
  const store = {
    refusal: 0,
    revision: '',
    beforeCreation: Promise.resolve(),
    positions: new Map<string, unknown>(),
    named: new Set<string>(),
  }
  const write = (noteId: string, json: string) => fakeBridge.files.set(notePicturePath(noteId, 'map.txt'), json)
  const content = (noteId: string) => ({ src: store.named.has(noteId) ? { 'mind_map.json': 'map.txt' } : {} })
  for (const [noteId, map] of Object.entries(maps)) {
    if (map !== undefined) store.named.add(noteId)
    if (map) write(noteId, typeof map === 'string' ? map : JSON.stringify(map))
  }
  fakeBridge.onCore('/note/getRealId', ({ noteId }) => ({ noteId }))
  fakeBridge.onCore('/sync/pushOneNote', () => ({ code: 200, msg: '成功' }))
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => ({
    prop: core.notes.find((note) => note.noteId === noteId) ?? record(noteId),
    note: { type: '21', content: content(noteId) },
    revision: store.revision,
    mindPos: store.positions.has(noteId) ? [{ noteId, type: '21', data: store.positions.get(noteId) }] : [],
  }))
  fakeBridge.onCore('/note/saveMindNote', ({ noteId, mindData }) => {
    if (store.refusal && noteId !== 'copy') return { code: store.refusal, msg: '不行' }
    write(noteId, mindData)
    store.named.add(noteId)
    return { type: '21', content: content(noteId), updateTime: 9 }
  })
  fakeBridge.onCore('/note/saveMindNotePos', ({ noteId, posData }) => {
    store.positions.set(noteId, JSON.parse(posData))
    return { updateTime: 0, mindThumbnail: '' }
  })
  fakeBridge.onCore('/note/saveMindNoteName', () => 9)
  const create = async () => {
    await store.beforeCreation
    return { ...record('copy'), type: '21' } as never
  }
  fakeBridge.onCore('/note/createMindNote', create)
  fakeBridge.onCore('/note/copyForDraft', create)
  return store
}

const calls = (route: string) => fakeBridge.coreCalls.filter((call) => call.route === route).map((call) => call.params)
const saves = () =>
  calls('/note/saveMindNote').map((save) => `${String(save['noteId'])}: ${shape(JSON.parse(String(save['mindData'])))}`)
const stored = (noteId: string) =>
  shape(JSON.parse(String(fakeBridge.files.get(notePicturePath(noteId, 'map.txt')) ?? 'null')))
const shownTexts = () =>
  [...document.querySelectorAll('.qtx-text')]
    .map((text) => text.textContent)
    .sort()
    .join(' ')
const clickNode = (text: string) => {
  const all = page.getByText(text, { exact: true })
  return all.nth(all.elements().findIndex((one) => one.closest('.qtx-node'))).click()
}

async function open(noteId: string, texts: string) {
  await listClick(
    core.notes.find((note) => note.noteId === noteId)!,
    true,
  )
  await expect.poll(shownTexts).toBe(texts)
}

test('each change and each undo is saved with a thumbnail; opening and clicking save nothing', async () => {
  await openWithMaps({ a: branch('A', 'A1'), b: branch('B') })
  await open('b', 'B')
  await clickNode('B')
  await open('a', 'A A1')
  await clickNode('A1')
  await userEvent.keyboard('{Delete}')
  await expect.poll(saves).toEqual(['a: A'])
  await page.getByRole('button', { name: '撤销' }).click()
  await expect.poll(saves).toEqual(['a: A', 'a: A(A1)'])
  await expect
    .poll(() =>
      calls('/note/saveMindNotePos').map(({ noteId, png }) => `${String(noteId)} ${String(png).slice(0, 14)}`),
    )
    .toEqual(['a data:image/png', 'a data:image/png'])
})

test('a map is shown although its note gets its cloud id, and another folder, while it is read', async () => {
  await openWithMaps({ local1: branch('A') })
  fakeBridge.onCore('/note/getRealId', () => ({ noteId: 'cloud1' }))
  fakeBridge.answer('bridge:readFile', (path) => {
    const [former, moved] = ['local1', 'cloud1'].map((noteId) => notePicturePath(noteId, 'map.txt')) as [string, string]
    if (path === moved) return String(fakeBridge.files.get(moved))
    fakeBridge.files.set(moved, fakeBridge.files.get(former) ?? '')
    fakeBridge.files.delete(former)
    return ''
  })
  await listClick(core.notes[0]!, true)
  await expect.poll(shownTexts).toBe('A')
})

test('a branch that is deleted with what was just written in it is a version, also when the map is left at once', async () => {
  await openWithMaps({ a: branch('A', branch('B', '1', '2', '3')), c: branch('C') })
  fakeBridge.onCore('/note-history/capture', () => ({ created: false as const, reusedVersionId: 'v' }))
  const versions = () =>
    calls('/note-history/capture').map(({ payloadJson }) => shape(JSON.parse(String(payloadJson)).mindData))
  await open('a', '1 2 3 A B')
  await clickNode('3')
  await userEvent.keyboard('new{Enter}')
  await expect.poll(() => stored('a')).toBe('A(B(1 2 new))')
  await clickNode('B')
  await userEvent.keyboard('{Delete}')
  await open('c', 'C')
  await expect.poll(versions).toEqual(['A(B(1 2 3))', 'A(B(1 2 new))', 'A'])
})

test('a text is stored while its node is open; name and picture follow once it is closed', async () => {
  await openWithMaps({ a: branch('A') })
  const names = () => calls('/note/saveMindNoteName').map(({ noteName }) => noteName)
  const pictures = () => calls('/note/saveMindNotePos').filter(({ png }) => png).length
  const saveByHand = async () => {
    fakeBridge.raise('keydown', { key: 'S' })
    await expect.poll(shownNotice).toBe('保存成功')
  }
  await makeMap()
  await expect.poll(pictures).toBe(1)
  await userEvent.keyboard('old ')
  await composeWord('lang qiao')
  await expect.poll(() => stored('copy')).toBe('old ')
  await saveByHand()
  await finishWord('廊桥')
  await expect.poll(() => stored('copy')).toBe('old 廊桥')
  await saveByHand()
  expect([names(), pictures()]).toEqual([[], 1])
  await userEvent.keyboard('s{Enter}')
  await expect.poll(() => [stored('copy'), names(), pictures()]).toEqual(['old 廊桥s', ['old 廊桥s'], 2])
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.poll(() => stored('copy')).toBe('中心主题')
})

test('what is being typed goes into its own note, and undo in the next one does not bring it', async () => {
  await openWithMaps({ a: branch('A'), b: branch('B') })
  await open('a', 'A')
  await clickNode('A')
  await userEvent.keyboard('typed')
  await open('b', 'B')
  await clickNode('B')
  await userEvent.keyboard('{Control>}z{/Control}')
  fakeBridge.raise('keydown', { key: 'S' })
  await expect.poll(shownNotice).toBe('保存成功')
  expect([shownTexts(), stored('a'), stored('b')]).toEqual(['B', 'typed', 'B'])
})

test('what is typed in the outline goes into its own note, and the next note shows its own items', async () => {
  await openWithMaps({ a: branch('A', 'A1'), b: branch('B', 'B1') })
  await open('a', 'A A1')
  await clickNode('A1')
  await page.getByRole('button', { name: '大纲模式' }).click()
  await expect.poll(() => document.activeElement?.className).toBe('outline-view-content')
  await userEvent.keyboard('x')
  await expect.poll(saves).toEqual(['a: A(A1x)'])
  await userEvent.keyboard('y')
  await open('b', 'B B1')
  await expect.poll(saves).toEqual(['a: A(A1x)', 'a: A(A1xy)'])
  expect(document.querySelector('.outline-view')?.textContent).toBe('B1')
})

test.each([
  ['missing', null],
  ['damaged', '{"data":{"te'],
])('a map that is %s leaves the canvas empty and is not saved over', async (_case, file) => {
  await openWithMaps({ a: branch('A'), bad: file })
  await open('a', 'A')
  await open('bad', '')
  await expect.element(page.getByText('思维导图没有读出来')).toBeVisible()
  fakeBridge.raise('keydown', { key: 'S' })
  fakeBridge.files.set(notePicturePath('bad', 'map.txt'), JSON.stringify(branch('here')))
  await page.getByRole('button', { name: '重试' }).click()
  await expect.poll(shownTexts).toBe('here')
  expect(saves()).toEqual([])
})

test('a new note takes its topic at once, and names itself after it once', async () => {
  await openWithMaps({ a: branch('A') })
  await makeMap()
  await expect.poll(() => calls('/note/saveMindNotePos')).toHaveLength(1)
  await userEvent.keyboard(`${'n'.repeat(85)}{Enter}`)
  await expect.poll(() => calls('/note/saveMindNotePos')).toHaveLength(2)
  await userEvent.keyboard('other{Enter}')
  await expect.poll(() => calls('/note/saveMindNotePos')).toHaveLength(3)
  expect(calls('/note/saveMindNoteName')).toEqual([{ noteId: 'copy', noteName: 'n'.repeat(80) }])
})

test('a new map of another computer is not written by looking at it, and shows what comes from there', async () => {
  const store = await openWithMaps({ fresh: undefined, b: branch('B') })
  await open('fresh', '中心主题')
  await open('b', 'B')
  await open('fresh', '中心主题')
  fakeBridge.files.set(notePicturePath('fresh', 'map.txt'), JSON.stringify(branch('A', 'A1')))
  store.named.add('fresh')
  store.revision = 'r1'
  finishPull('fresh', 'r1')
  await expect.poll(shownTexts).toBe('A A1')
  const placeOfMap = () => document.querySelector('.qtx-node')?.getBoundingClientRect().x
  const shownAt = placeOfMap()
  await open('b', 'B')
  await open('fresh', 'A A1')
  expect([shownAt, calls('/note/saveMindNotePos')]).toEqual([placeOfMap(), []])
  await clickNode('A1')
  await userEvent.keyboard('{Delete}')
  await expect.poll(saves).toEqual(['fresh: A'])
})

async function makeMap() {
  await page.getByRole('button', { name: '笔记' }).last().click()
  await page.getByRole('menuitem', { name: '思维导图' }).click()
}

test.each([
  ['s', 't{Enter}', '廊桥st'],
  ['s{Tab}t{Enter}', '{Shift}', '廊桥s(t)'],
  ['{Enter}s{Enter}{Enter}t', '{Enter}', 's(t)'],
])(
  'what is typed right after making a map is in it: %j before it is there, then %j',
  async (before, after, expected) => {
    const store = await openWithMaps({ a: branch('root') })
    const isTyped = Promise.withResolvers<void>()
    store.beforeCreation = isTyped.promise
    await makeMap()
    await composeWord('lang qiao')
    await finishWord('廊桥')
    await userEvent.keyboard(before)
    isTyped.resolve()
    await expect.poll(hasMapKeyboard).toBe(true)
    await userEvent.keyboard(after)
    await expect.poll(() => stored('copy')).toBe(expected)
  },
)

test('the topic of a new map begins with all lines that were typed for a note that the core refused', async () => {
  await openWithMaps({ a: branch('root') })
  unsentText('new_note').keep('信\n纸\n')
  await makeMap()
  await userEvent.keyboard('墨{Enter}')
  await expect.poll(() => stored('copy')).toBe('信 纸 墨')
})

const hasMapKeyboard = () => !!document.activeElement?.closest('.qtx-container')

async function finishTopic() {
  await finishWord('廊桥')
  await expect.poll(hasMapKeyboard).toBe(true)
  await userEvent.keyboard('{Enter}')
}

test.each([
  ['shows while it is composed', '', finishTopic, '廊桥'],
  ['is that of a child after Tab', '{Tab}', finishTopic, '中心主题(廊桥)'],
  [
    'stays when a click elsewhere ends it, and so does the keyboard',
    '',
    () => userEvent.click(page.getByText('搜索', { exact: true }).first()),
    'lang qiao',
  ],
])('the first word in a new map %s', async (_case, keys, end, expected) => {
  await openWithMaps({ a: branch('root') })
  await makeMap()
  await expect.poll(shownTexts).toBe('中心主题')
  if (keys) await userEvent.keyboard(keys)
  await expect.poll(() => document.querySelectorAll('.qtx-node')).toHaveLength(keys ? 2 : 1)
  await composeWord('lang qiao')
  const box = () => document.querySelector<HTMLElement>('.qtx-node-edit-wrap')
  await expect.poll(() => [box()?.textContent, box()?.style.opacity]).toEqual(['lang qiao', '1'])
  await end()
  await expect.poll(() => stored('copy')).toBe(expected)
  expect(hasMapKeyboard()).toBe(end === finishTopic)
})

test('what is typed before a new outline is there stands in its title and its items', async () => {
  const store = await openWithMaps({ a: branch('A', 'A1') })
  await open('a', 'A A1')
  await page.getByRole('button', { name: '大纲模式' }).click()
  const isTyped = Promise.withResolvers<void>()
  store.beforeCreation = isTyped.promise
  await makeMap()
  await userEvent.keyboard('s{Enter}t{Enter}{Tab}u')
  isTyped.resolve()
  await expect.poll(() => stored('copy')).toBe('s(t(u))')
})

test('the first word in a new outline is its title', async () => {
  await openWithMaps({ a: branch('A', 'A1') })
  await open('a', 'A A1')
  await page.getByRole('button', { name: '大纲模式' }).click()
  await makeMap()
  const title = () => document.querySelector<HTMLInputElement>('.outline-view-title')
  await expect.poll(() => title()?.value).toBe('中心主题')
  await composeWord('lang qiao')
  await expect.poll(() => title()?.value).toBe('lang qiao')
  await finishWord('廊桥')
  await expect.poll(() => document.activeElement).toBe(title())
  await userEvent.keyboard('s')
  await expect.poll(() => stored('copy')).toBe('廊桥s')
  await userEvent.keyboard('t{Enter}')
  await expect.poll(() => calls('/note/saveMindNoteName').map(({ noteName }) => noteName)).toEqual(['廊桥st'])
})

test('a stored view is shown; one that was changed is saved alone, and comes back', async () => {
  const store = await openWithMaps({ a: branch('A'), b: branch('B') })
  store.positions.set('b', { state: { scale: 0.75, x: 80, y: 80 } })
  await open('a', 'A')
  await page.getByRole('button', { name: '重置缩放' }).click()
  await expect.element(page.getByRole('button', { name: '重置缩放' })).toHaveTextContent('100%')
  await open('b', 'B')
  await expect.element(page.getByRole('button', { name: '重置缩放' })).toHaveTextContent('150%')
  await open('a', 'A')
  await expect.element(page.getByRole('button', { name: '重置缩放' })).toHaveTextContent('100%')
  await expect.poll(() => [saves(), calls('/note/saveMindNotePos').map(({ png }) => png || '')]).toEqual([[], ['']])
})

test('a refused save is said, shown again with its note, and stored later', async () => {
  const store = await openWithMaps({ a: branch('A'), b: branch('B') })
  await open('a', 'A')
  store.refusal = 500
  await clickNode('A')
  await userEvent.keyboard('kept')
  fakeBridge.raise('keydown', { key: 'S' })
  await expect.poll(shownNotice).toBe('不行')
  await open('b', 'B')
  await open('a', 'kept')
  store.refusal = 0
  await expect.poll(() => stored('a')).toBe('kept')
})

test('an edit of a map that a sync has replaced goes into a copy', async () => {
  const store = await openWithMaps({ a: branch('A') })
  await open('a', 'A')
  store.refusal = STALE_REVISION
  await clickNode('A')
  await userEvent.keyboard('mine{Enter}')
  await expect.poll(() => [stored('a'), stored('copy')]).toEqual(['A', 'mine'])
  await page.getByRole('button', { name: '确认' }).click()
})

test('a branch from the notebook comes in around the text that is written, and leaving the map makes no copy', async () => {
  const store = await openWithMaps({ a: branch('A', 'B'), c: branch('C') })
  const bring = (map: MindMapNode, revision: string) => {
    fakeBridge.files.set(notePicturePath('a', 'map.txt'), JSON.stringify(map))
    store.revision = revision
    finishPull('a', revision)
  }
  const withText = (text: string) => ({ data: { text, uid: 'B' }, children: [] })
  await open('a', 'A B')
  await clickNode('B')
  await userEvent.keyboard('st')
  await expect.poll(() => stored('a')).toBe('A(st)')
  await userEvent.keyboard('{ArrowLeft}')
  bring(branch('A', 'N', withText('st')), 'r1')
  await expect.poll(shownTexts).toContain('N')
  await userEvent.keyboard('x')
  await expect.poll(() => stored('a')).toBe('A(N sxt)')

  bring(branch('A', 'N'), 'r2')
  await expect.element(page.getByRole('button', { name: '重新加载' })).toBeVisible()
  store.refusal = STALE_REVISION
  await open('c', 'C')
  await flushDrafts()
  expect([calls('/note/copyForDraft'), stored('a')]).toEqual([[], 'A(N)'])
})
