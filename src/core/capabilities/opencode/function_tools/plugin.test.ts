/** The tools inside the real agent server, on a real core with the sample account. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startCloud } from '../../../../../dev/cloud/cloud.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { openAgentHarness, outputOf, runScriptedTurn } from '../../../testing/agent_harness.ts'
import { SyncDevice } from '../../../testing/sync_device.ts'
import type { RuntimeRef } from '../chat/runtime/runtime_bootstrap.ts'

const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
const device = await SyncDevice.open(cloud, userId, undefined, undefined, { isOpenModelOn: true })
const harness = await openAgentHarness()
let runtime: RuntimeRef

beforeAll(async () => {
  await cloud.control.seedSample({ userId })
  UserContext.getInstance().port = device.core.port
  await harness.home.writeSettings({ browser: { enabled: ' Yes ' } })
  ;[runtime] = await Promise.all([harness.bootstrap.ensureRuntime(), device.sync()])
})
afterAll(async () => {
  await Promise.all([harness.close(), device.close()])
  await cloud.close()
})

interface Item {
  id: string
  uuid: string
  title: string
  name: string
  displayTitle: string
  isEncrypted?: boolean
}
type Data = Item &
  Record<'items' | 'events' | 'tasks', Item[]> & { item: Item; content: string; replyText: string; nextOffset?: number }

async function call(name: string, args: object = {}) {
  const [part] = (await runScriptedTurn(runtime, [{ tool: `strivo_${name}`, args }])).tools
  const envelope = JSON.parse(outputOf(part)) as { code: number; msg: string; data: Data }
  return { ...envelope, metadata: part?.state.status === 'completed' ? part.state.metadata : {} }
}

test('the model is told what each argument means, and must give only those without a default', async () => {
  await call('note_list')
  const tools = harness.home.model.calls.findLast(({ body }) => body.tools?.length)?.body.tools ?? []
  const parametersOf = (name: string) => tools.find((tool) => tool.function.name === name)?.function.parameters
  expect(parametersOf('strivo_schedule_create')).toMatchObject({
    required: ['title'],
    properties: { type: { enum: ['event', 'task'] }, startTime: { description: expect.stringContaining('HH:mm') } },
  })
  expect(parametersOf('strivo_note_read')).toMatchObject({ properties: { id: { description: expect.any(String) } } })
})

test('notes are listed, found and read with their links; a locked one gives the fixed reply', async () => {
  const { items } = (await call('note_file_list', { keyword: null })).data
  const open = items.find((item) => !item.isEncrypted)
  const displayTitle = `📝[${open?.title}](strivo://note/${open?.id})`
  expect(open).toMatchObject({ displayTitle, createTimeText: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d$/) })
  expect((await call('note_search', { keyword: open?.title })).data.items).toContainEqual(
    expect.objectContaining({ displayTitle }),
  )
  expect((await call('note_read', { id: open?.id })).data).toMatchObject({ displayTitle, content: /./ })
  const locked = items.find((item) => item.isEncrypted)
  expect((await call('note_read', { id: locked?.id })).data.replyText).toBe('该笔记已加密，内容不可读取')
  expect((await call('note_list', { parentId: 0, endTime: '2001-01-01' })).data.items).toEqual([])
})

test.each([
  ['note_read', { noteId: '7' }, 400, /noteId.*可用参数：id、offset/],
  ['note_read', { id: 'none' }, 500, /文件不存在/],
  ['schedule_create', { title: '会' }, 400, /需要 startTime/],
  ['schedule_create', { title: '会', startTime: '2031-02-30 10:00' }, 400, /startTime 须为有效的本地时间/],
  ['schedule_create', { type: 'task', title: '事', startTime: '2031-02-03' }, 400, /不能使用 startTime.*expireTime/],
  ['schedule_update', { type: 'event', id: 1 }, 400, /没有要修改的字段/],
  ['book_upload', { source: 'book.pdf' }, 400, /绝对路径/],
  ['browser_status', {}, 503, /Chrome 扩展尚未安装/],
  ['browser_navigate', { url: 'https://example.org' }, 503, /浏览器控制服务尚不可用/],
])('%s with %j tells the model what is wrong', async (name, args, code, message) => {
  expect(await call(name, args)).toMatchObject({ code, msg: expect.stringMatching(message), metadata: { ok: false } })
})
