import { createApp } from 'vue'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { LAST_SAVE_EVENT } from '../../../base/last_save.ts'
import type { TodoLine } from '../../schedule/things/todo_lines.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'
import '../../shared/theme/tokens.css'
import App from './app.vue'

let todos: ThingsRecord[] = []
let refusal = ''
let app: ReturnType<typeof createApp> | undefined

const todo = (id: string, title = id) => ({ id, title, doneFlag: 0, localId: 'a' }) as ThingsRecord
const update = () => fakeBridge.raise('notify_msg', { event: 'update', dirId: 'a' })
const lines = () => [...document.querySelectorAll('.todo-editor-list-item')].map((line) => line.textContent)
const saveAtEnd = async () => {
  const detail: Promise<unknown>[] = []
  window.dispatchEvent(new CustomEvent(LAST_SAVE_EVENT, { detail }))
  return Promise.all(detail)
}

function openNote(): void {
  document.body.innerHTML = '<div id="page"></div>'
  app = createApp(App).use(svgIconPlugin)
  app.mount('#page')
  update()
}

beforeEach(() => {
  fakeBridge.reset()
  refusal = ''
  todos = [todo('茶叶'), todo('伞')]
  fakeBridge.onCore('/things/getDirListV2', () => [{ localId: 'a', name: '进山' }] as never)
  fakeBridge.onCore('/things/list', () => todos)
  fakeBridge.onCore('/things/listAll', () => todos)
  fakeBridge.onCore('/things/updateThings', ({ id, ...fields }) => {
    if (refusal) return { code: 500, msg: refusal }
    todos = todos.map((one) => (one.id === id ? { ...one, ...fields } : one))
    return undefined
  })
  fakeBridge.onCore('/things/add', ({ id, title }) => {
    todos = [todo(id, title), ...todos]
    return id
  })
  openNote()
})
afterEach(() => app?.unmount())

test('what is written stays through a reload, and goes again once the core takes it', async () => {
  await page.getByText('伞').click()
  refusal = '磁盘已满'
  await userEvent.keyboard('{End}两把{Enter}相机')
  todos = [todo('地图'), todo('茶叶', '茶叶一斤'), todo('伞')]
  update()
  await expect.poll(lines).toEqual(['地图', '茶叶一斤', '伞两把', '相机'])
  expect(await saveAtEnd()).toEqual(['kept'])
  await composeWord('包')
  refusal = ''
  expect(await saveAtEnd()).not.toContain(false)
  expect(todos.map(({ title }) => title).toSorted()).toEqual(['伞两把', '地图', '相机包', '茶叶一斤'].toSorted())
  expect(fakeBridge.sentOn('notify_main').at(-1)).toEqual({ event: 'update_things', data: { localId: 'a' } })
})

test('lines typed one after the other keep their order when the note is opened again', async () => {
  await page.getByText('伞').click()
  await userEvent.keyboard('{End}{Enter}相机{Enter}电池{Enter}绳子')
  expect(await saveAtEnd()).not.toContain(false)
  expect(todos.map(({ title }) => title)).toEqual(['绳子', '电池', '相机', '茶叶', '伞'])
  app?.unmount()
  todos = [todo('地图'), ...todos]
  openNote()
  await expect.poll(lines).toEqual(['地图', '茶叶', '伞', '相机', '电池', '绳子'])
})

test('a line that gets no answer is backed up', async () => {
  const answer = Promise.withResolvers<undefined>()
  onTestFinished(() => answer.resolve(undefined))
  fakeBridge.onCore('/things/updateThings', () => answer.promise)
  await page.getByText('伞').click()
  await userEvent.keyboard('{End}两把')
  await composeWord('包')
  void saveAtEnd()
  const backups = () => [...fakeBridge.keptDrafts.values()].flat() as { content: { lines: TodoLine[] } }[]
  const kept = () => backups().map(({ content }) => content.lines.map((line) => line.content))
  await expect.poll(kept).toEqual([['茶叶', '伞两把包']])
})

test('the note begins with the words that its killed page has left', async () => {
  app?.unmount()
  const stored = todos.map(({ id, title }) => ({ id, content: title, done: 0 }))
  const lines = stored.map((line) => (line.id === '伞' ? { ...line, content: '伞两把' } : line))
  const content = { dirId: 'a', lines, stored: { lines: stored } }
  const ofNote = { noteId: 'n', type: '10', content: {} }
  fakeBridge.keptDrafts.set('gone', [{ noteId: 'a', type: 'todo-lines', content }, ofNote])
  fakeBridge.onCore('/sync/status', () => ({ triedParts: ['things'] }) as never)
  openNote()
  await expect.element(page.getByText('伞两把')).toBeVisible()
  expect(fakeBridge.keptDrafts.get('gone')).toEqual([ofNote])
})

test('a line is stored without the word that is being composed in it', async () => {
  await page.getByText('伞').click()
  await userEvent.keyboard('{End}两把')
  await composeWord('bao')
  await expect.poll(() => todos.map(({ title }) => title)).toEqual(['茶叶', '伞两把'])
  await finishWord('包')
  expect(await saveAtEnd()).not.toContain(false)
  expect(todos.map(({ title }) => title)).toEqual(['茶叶', '伞两把包'])
})

test('who writes in a line that is deleted elsewhere writes on in it, and it goes once he has left it', async () => {
  await page.getByText('伞').click()
  todos = [todo('茶叶')]
  update()
  await expect.poll(() => fakeBridge.coreCalls.filter(({ route }) => route === '/things/list').length).toBe(2)
  await userEvent.keyboard('{End}两把')
  expect(await saveAtEnd()).not.toContain(false)
  const sent = fakeBridge.coreCalls.filter(({ route }) => route === '/things/updateThings')
  expect(sent.map(({ params }) => params)).toEqual([{ id: '伞', title: '伞两把' }])
  await page.getByText('茶叶').click()
  update()
  await expect.poll(lines).toEqual(['茶叶'])
})

test('the note of a list that is gone closes', async () => {
  await expect.element(page.getByText('进山')).toBeVisible()
  fakeBridge.onCore('/things/getDirListV2', () => [])
  update()
  await vi.waitFor(() => expect(fakeBridge.sentOn('notify_desktop_note')).toEqual([{ event: 'remove', localId: 'a' }]))
})
