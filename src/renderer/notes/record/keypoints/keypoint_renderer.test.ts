import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import '../../../shared/testing/fake_bridge.ts'
import { readKeypointContent } from './keypoint_content.ts'
import { formatKeypointTime, KeypointGlobals } from './keypoint_globals.ts'
import { KeypointRenderer } from './keypoint_renderer.ts'

let renderer: KeypointRenderer
let events: unknown[][]

const NAMES = [
  'add-task',
  'generate-right-now',
  'recommend-command',
  'markdown-stream-start',
  'markdown-stream-progress',
  'markdown-stream-end',
] as const

beforeEach(() => {
  document.body.innerHTML = '<div id="points" style="width: 600px; height: 300px; overflow: auto"></div>'
  events = []
  renderer = new KeypointRenderer({ id: '#points', config: { renderType: 'PCRender', streamIntervalMs: 0 } })
  for (const name of NAMES) renderer.on(name, (...args: unknown[]) => events.push([name, ...args]))
  renderer.setContent('')
})
afterEach(() => renderer.destroy())

const waiting = (startDuration: number, name = '') => ({ startDuration, name, status: 0, code: 0, children: [] })
const point = (name: string, content: string) => ({ type: KeypointRenderer.CUSTOM_TASK_TYPE, name, content })
const wishes = (...texts: string[]) => ({ type: 1, name: '还可以问', content: JSON.stringify(texts) })
const find = (suffix: string) => [...document.querySelectorAll<HTMLElement>(`.ai_realtime_keypoint-${suffix}`)]
const textsOf = (suffix: string) => find(suffix).map((element) => element.textContent)
const stored = () => JSON.parse(renderer.getContent()) as { content: string; tasks: { startDuration: number }[] }

test('key points are announced, written out in pieces, and stored without what could be asked next', async () => {
  renderer.addTask(waiting(0))
  await expect.poll(() => textsOf('minutes-to-generate')).toEqual(['正在识别场景，6分钟后生成要点...'])
  expect(stored().tasks).toEqual([])

  const children = [point('进度', '一二三四**五**'), wishes('然后呢')]
  renderer.updateTask({ ...waiting(0, '例会'), status: 1, children })
  await expect.poll(() => events.at(-1)?.[0]).toBe('markdown-stream-end')
  const progress = events.flatMap(([, info]) => {
    const { chunkIndex, totalChunks, renderedChars } = info as Record<string, number>
    return chunkIndex ? [[chunkIndex, totalChunks, renderedChars]] : []
  })
  expect(progress).toEqual([1, 2, 3].map((index) => [index, 3, index * 3]))
  expect(textsOf('item-title')).toEqual(['00:00:00Mentra-例会'])
  expect(find('item-content')[0]?.querySelector('strong')?.textContent).toBe('五')

  renderer.addTask({ ...waiting(300, '例会'), status: 1, children: [point('分工', '老周去'), wishes('谁去')] })
  await expect.poll(() => textsOf('recommend-task-item')).toEqual(['谁去→'])
  expect(find('item-title').map(({ classList }) => classList.contains('active'))).toEqual([false, true])
  const { content, tasks } = stored()
  expect([content.includes('老周去'), content.includes('谁去'), tasks.length]).toEqual([true, false, 2])
})

test('what ended empty goes after a while, a failure stays with its reason', async () => {
  renderer.addTask({ ...waiting(0, '例会'), status: 1 })
  renderer.addTask({ ...waiting(100), status: 1, children: [point('进度', '一')] })
  renderer.addTask({ ...waiting(300, '例会'), status: 1, code: 5, msg: '没有听清' })
  await expect.poll(() => textsOf('item-title-time')).toEqual(['00:00:00', '00:01:40', '00:05:00'])
  await expect.poll(() => textsOf('item-title-time')).toEqual(['00:01:40', '00:05:00'])
  expect(textsOf('empty-sence')).toEqual(['没有听清'])
})

test('nothing runs that a name, a text or a stored block brings', async () => {
  const evil = '<img src="x" onerror="document.title = 1">'
  renderer.setContent(JSON.stringify({ content: `<div>${evil}</div>`, tasks: [waiting(0, '旧')] }))
  renderer.addTask({ ...waiting(9, evil), status: 1, children: [point(evil, evil), wishes(evil)] })
  await expect.poll(() => find('item-container')).toHaveLength(1)
  renderer.updateTask({ ...waiting(9, evil), status: 1, children: [point(evil, evil)] })
  await expect.poll(() => events.at(-1)?.[0]).toBe('markdown-stream-end')
  expect(document.querySelectorAll('[onerror]')).toHaveLength(0)
})

test('clicks ask for to-dos at their end, for the next key points and for an answer', async () => {
  renderer.addTask(waiting(0, '例会'))
  await expect.poll(() => find('btn-rightnow')).toHaveLength(1)
  await userEvent.click(find('btn-rightnow')[0]!)
  expect([events.pop(), textsOf('minutes-to-generate')]).toEqual([['generate-right-now'], ['要点生成中...']])

  const todo = point('要做', '- [ ] 打电话')
  renderer.updateTask({ ...waiting(0, '例会'), status: 1, children: [todo, wishes('打给谁')] })
  await expect.poll(() => find('recommend-task-item')).toHaveLength(1)
  const item = document.querySelector<HTMLElement>('.vizevid-task-item')!
  events = []
  const { width } = item.getBoundingClientRect()
  for (const x of [width / 2, width - 5, width - 5]) await userEvent.click(item, { position: { x, y: 5 } })
  await userEvent.click(find('recommend-task-item')[0]!)
  expect(events).toEqual([
    ['add-task', '打电话'],
    ['recommend-command', JSON.stringify({ request: '打给谁', content: [todo] })],
  ])
})

test.each([
  ['', '', 0],
  [' \n', '', 0],
  ['<p>a</p>', '<p>a</p>', 0],
  ['42', '42', 0],
  ['{"content":"<p>a</p>","tasks":"b"}', '<p>a</p>', 0],
  ['{"content":1,"tasks":[{"startDuration":1}]}', '', 1],
])('stored as %j', (text, content, count) => {
  const read = readKeypointContent(text)
  expect([read.content, read.tasks.length]).toEqual([content, count])
})

test('the countdown tells whole minutes, never less than one', () => {
  vi.useFakeTimers()
  const shown: number[] = []
  KeypointGlobals.intervalUpdateTask(120, Date.now() / 1000, (minutes) => shown.push(minutes))
  vi.advanceTimersByTime(300_000)
  KeypointGlobals.clearIntervalUpdateTask()
  vi.useRealTimers()
  expect(shown).toEqual([2, 1])
  expect([3725, 360_000].map(formatKeypointTime)).toEqual(['01:02:05', '100:00:00'])
})

test.each([
  [{ streamMinChunkSize: 5, streamMaxChunkSize: 2 }, [2, 5, 0]],
  [{ streamMinChunkSize: 0, streamMaxChunkSize: 4.7, streamIntervalMs: -1 }, [3, 4, 60]],
])('stream settings %j', (given, expected) => {
  expect(Object.values(renderer.setMarkdownStreamConfig(given))).toEqual(expected)
})
