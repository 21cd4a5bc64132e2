/** The tools inside the real agent server, on a real core with the sample account. */
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startCloud } from '../../../../../dev/cloud/cloud.ts'
import { script } from '../../../../../dev/model/scripted_model.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { openAgentHarness, outputOf, runScriptedTurn } from '../../../testing/agent_harness.ts'
import { LOCAL_MODEL_KEY } from '../../../testing/assistant_home.ts'
import { SyncDevice } from '../../../testing/sync_device.ts'
import type { RuntimeRef } from '../chat/runtime/runtime_bootstrap.ts'
import { formatTime } from './fields.ts'

const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
const device = await SyncDevice.open(cloud, userId, undefined, undefined, { isOpenModelOn: true })
const harness = await openAgentHarness()
let runtime: RuntimeRef

beforeAll(async () => {
  await cloud.control.seedSample({ userId })
  UserContext.getInstance().port = device.core.port
  const models = [{ id: 'm1' }, { id: 'm2', input: ['text', 'pdf'] }]
  const local = { baseUrl: harness.home.model.url, apiKey: LOCAL_MODEL_KEY, models }
  await harness.home.writeSettings({ browser: { enabled: ' Yes ' }, models: { providers: { local } } })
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
  kind: string
  displayTitle: string
  isEncrypted?: boolean
  startTimeText: string
  createTimeText?: string
  occursOn?: string[]
}
type Data = Item &
  Record<'items' | 'events' | 'tasks', Item[]> & { item: Item; content: string; replyText: string; nextOffset?: number }

async function call(name: string, args: object = {}, reply?: 'reject') {
  const { tools, asks } = await runScriptedTurn(runtime, [{ tool: `strivo_${name}`, args }], { reply })
  const [part] = tools
  const envelope = JSON.parse(outputOf(part)) as { code: number; msg: string; data: Data }
  const metadata = part?.state.status === 'completed' ? part.state.metadata : {}
  return { ...envelope, metadata, asked: asks.map((ask) => [ask.metadata.question, ask.metadata.list]) }
}

const changed = (target: string, kind: string) => ({ ok: true, operationFeedback: { target, kind, verified: true } })

test('the model is told what each argument means, and must give only those without a default', async () => {
  await call('note_list')
  const tools = harness.home.model.calls.findLast(({ body }) => body.tools?.length)?.body.tools ?? []
  const parametersOf = (name: string) => tools.find((tool) => tool.function.name === name)?.function.parameters
  expect(parametersOf('strivo_schedule_create')).toMatchObject({
    required: ['title'],
    properties: { type: { enum: ['event', 'task'] }, startTime: { description: expect.stringContaining('HH:mm') } },
  })
  const descriptionOf = (name: string) => tools.find((tool) => tool.function.name === name)?.function.description
  expect(descriptionOf('webfetch')).toContain('用户在本条消息中写出')
  expect(parametersOf('bash')).toMatchObject({ required: ['command', 'description'] })
  expect([descriptionOf('bash'), descriptionOf('read')]).toEqual([
    expect.not.stringContaining('GitHub'),
    expect.stringContaining('their skills: pdf'),
  ])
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
  expect((await call('note_read', { id: open?.id })).data).toMatchObject({
    displayTitle,
    createTimeText: open?.createTimeText,
    content: expect.stringMatching(/./),
  })
  const locked = items.find((item) => item.isEncrypted)
  expect((await call('note_read', { id: locked?.id })).data.replyText).toBe('该笔记已加密，内容不可读取')
  expect((await call('note_list', { parentId: 0, endTime: '2001-01-01' })).data.items).toEqual([])
})

test.each([
  ['note_read', { noteId: '7' }, 400, /noteId.*可用参数：id、offset/],
  ['note_read', { id: 'none' }, 500, /文件不存在/],
  ['note_list', { parentId: '审稿' }, 400, /须是文件夹的 id/],
  ['note_delete', { type: 'folder', id: 'none' }, 404, /文件夹不存在/],
  ['note_delete', { id: 'none', confirmed: true }, 400, /confirmed/],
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

test('a search begins with what bears just that name', async () => {
  await call('note_create_folder', { name: '三脚架' })
  await call('note_create_file', { name: '买什么', markdown: '一个三脚架' })
  const found = async () => (await call('note_search', { keyword: '三脚架' })).data.items
  await expect.poll(found).toMatchObject([{ type: 'folder' }, { matchSource: expect.any(String) }])
})

test('a note is made, read in pages, renamed, moved, and deleted when the user agrees', async () => {
  const folder = (await call('note_create_folder', { name: '助手的文件夹' })).data
  const markdown = '很长的一句话。'.repeat(2000)
  const made = await call('note_create_file', { name: '周报[a<b]', markdown })
  const { id } = made.data
  expect(made).toMatchObject({
    data: { replyText: `已创建笔记 📝[周报［a＜b］](strivo://note/${id})` },
    metadata: changed('note', 'create'),
  })
  const first = await call('note_read', { id })
  const rest = await call('note_read', { id, offset: first.data.nextOffset })
  expect([first.data.content + rest.data.content, rest.data.nextOffset]).toEqual([markdown, undefined])
  expect(first.metadata).toHaveProperty('strivoHighCostReadNotice')

  expect(await call('note_rename', { id, name: '周报' })).toMatchObject({
    data: { replyText: `笔记「周报[a<b]」已重命名为 📝[周报](strivo://note/${id})` },
    metadata: changed('note', 'update'),
  })
  expect((await call('note_move', { id: [id], parentId: folder.id })).metadata).toMatchObject(changed('note', 'move'))
  const titles = async () => (await call('note_list', { parentId: folder.id })).data.items.map(({ title }) => title)
  const refused = await call('note_delete', { id }, 'reject')
  const question = '删除笔记「周报」（溪溪改名前叫「周报[a<b]」）？\n删除后可以在回收站找回。'
  expect(refused).toMatchObject({ code: 403, asked: [[question, '']] })
  expect(await titles()).toEqual(['周报'])
  // The sync gives the folder another id, and the conversation knows only the first one.
  await device.sync()
  const listed = (await call('note_list')).data.items.find(({ name }) => name === '助手的文件夹')
  expect(listed?.id).not.toBe(folder.id)
  const ofFolder = await call('note_delete', { type: 'folder', id: folder.id }, 'reject')
  expect(ofFolder.asked).toEqual([
    [expect.stringContaining('「助手的文件夹」？\n其中的 1 项内容'), '周报（溪溪改名前叫「周报[a<b]」）'],
  ])
  expect(await call('note_delete', { id })).toMatchObject({
    data: { replyText: '已删除笔记「周报」，可在回收站找回。' },
    metadata: changed('note', 'delete'),
  })
  expect(await titles()).toEqual([])
  const emptied = await call('note_delete', { type: 'folder', id: folder.id })
  expect(emptied.data.replyText).toBe('已删除文件夹「助手的文件夹」。')
})

test('of two notes with one name, the question before a deletion tells which one goes', async () => {
  const addFolder = async (name: string, parentId?: string) =>
    (await call('note_create_folder', { name, parentId })).data.id
  const ofLastYear = await addFolder('会议', await addFolder('去年'))
  const ofThisYear = await addFolder('会议', await addFolder('今年'))
  for (const [name, place, other] of [
    ['寄语', '0', '0'],
    ['校样', ofLastYear, ofThisYear],
  ]) {
    await call('note_create_file', { name, parentId: other })
    const { id } = (await call('note_create_file', { name, parentId: place })).data
    const { asked } = await call('note_delete', { id }, 'reject')
    expect(asked).toEqual([[expect.stringMatching(/^删除笔记「..」（\d{4}-\d\d-\d\d \d\d:\d\d 修改）？/), '']])
  }
})

test('of two things with one name, the question before a deletion tells where the one lies that goes', async () => {
  const questionOf = async (name: string, args: object) => (await call(name, args, 'reject')).asked.flat().join('\n')
  const [parentId, other] = [
    (await call('note_create_folder', { name: '例会用' })).data.id,
    (await call('note_create_folder', { name: '家用' })).data.id,
  ]
  const { id } = (await call('note_create_folder', { name: '草稿', parentId })).data
  await call('note_create_folder', { name: '草稿', parentId: other })
  expect(await questionOf('note_delete', { type: 'folder', id })).toMatch(/^删除文件夹「草稿」（在「例会用」中）？/)

  await device.sync({ event: 'things' })
  await call('schedule_create', { type: 'task', title: '交水费' })
  const task = (await call('schedule_create', { type: 'task', title: '交水费', localId: '进山要带的' })).data.item
  expect(await questionOf('schedule_delete', { type: 'task', id: task.id })).toMatch(
    /^删除待办「交水费」.*清单：进山要带的$/s,
  )
})

test('each of several deletions at once is asked about as it is by then, and done', async () => {
  const deleteAll = async (kind: string, ...all: object[]) => {
    const [first, ...besides] = all.map((args) => ({ tool: `strivo_${kind}_delete`, args }))
    const { tools, asks } = await runScriptedTurn(runtime, [{ ...first, besides }])
    expect(tools.map((one) => JSON.parse(outputOf(one)).code)).toEqual(all.map(() => 200))
    return asks.map(({ metadata }) => [metadata.question, metadata.list].join('\n').replace(/\n.*\n/, ''))
  }
  const weekly = { title: '游泳', startTime: '2038-03-03 18:00', repeatDays: '3' }
  const series = { type: 'event', id: (await call('schedule_create', weekly)).data.item.id }
  expect(await deleteAll('schedule', { ...series, day: '2038-03-10' }, { ...series, day: '2038-03-24' })).toEqual([
    '删除 2038 年 3 月 10 日 18:00 的日程「游泳」？',
    '删除 2038 年 3 月 24 日 18:00 的日程「游泳」？',
  ])

  await device.sync({ event: 'things' })
  const addToDo = async (localId: string) => {
    const toDo = { type: 'task', title: '取体检报告', localId }
    return { type: 'task', id: (await call('schedule_create', toDo)).data.item.id }
  }
  expect(await deleteAll('schedule', await addToDo('收集箱'), await addToDo('进山要带的'))).toEqual([
    '删除待办「取体检报告」？清单：收集箱',
    '删除待办「取体检报告」？',
  ])

  const folder = { type: 'folder', id: (await call('note_create_folder', { name: '周会用' })).data.id }
  const addNote = async (parentId: string) => ({
    id: (await call('note_create_file', { name: '周会', parentId })).data.id,
  })
  expect(await deleteAll('note', await addNote('0'), await addNote(folder.id), folder)).toEqual([
    '删除笔记「周会」（在默认文件夹中）？',
    '删除笔记「周会」？',
    '删除文件夹「周会用」？',
  ])
})

test('events and to-dos are made, found, changed and ended', async () => {
  const review = { title: '评审', desc: '带样张', startTime: '2031-05-06 15:00', advanceTime: '15' }
  const event = await call('schedule_create', review)
  expect(event).toMatchObject({
    data: {
      replyText: `已创建日程 📅[评审](strivo://schedule/${event.data.item.id})，时间：2031-05-06 15:00 至 16:00，提醒：2031-05-06 14:45`,
      item: { remindTimeText: '2031-05-06 14:45' },
    },
    metadata: changed('schedule', 'create'),
  })
  const task = await call('schedule_create', { type: 'task', title: '交稿', expireTime: '2031-05-07' })
  expect(task.metadata).toMatchObject(changed('todo', 'create'))
  const moved = await call('schedule_update', { type: 'event', id: event.data.item.id, startTime: '2031-05-07 09:00' })
  expect(moved.data.replyText).toContain('2031-05-07 09:00 至 10:00')
  expect(moved.data.item).toMatchObject({ desc: '带样张' })
  const remark = (desc: string, more = {}) =>
    call('schedule_update', { type: 'event', id: moved.data.item.id, desc, ...more })
  expect(await remark('带尺子')).toMatchObject({ code: 400, msg: expect.stringContaining('“带样张”') })
  expect((await remark('带样张，带尺子')).data.item).toMatchObject({ desc: '带样张，带尺子' })
  expect((await remark('什么也不带', { replaceText: true })).data.item).toMatchObject({ desc: '什么也不带' })
  const added = await call('schedule_update', { type: 'task', id: task.data.item.id, title: '带样张' })
  expect(added).toMatchObject({ code: 400, msg: expect.stringContaining('“交稿”') })
  const done = await call('schedule_operate', { action: 'complete', id: task.data.item.id })
  expect(done.data.item).toMatchObject({ doneFlag: 1 })

  const ours = async () => {
    const { events, tasks } = (await call('schedule_overview', { startDay: '2031-05-06', endDay: '2031-05-08' })).data
    return [...events, ...tasks].filter(({ title }) => /^(评审|交稿)$/.test(title)).map((item) => item.displayTitle)
  }
  expect((await call('schedule_overview', { day: '2031-05-06' })).data.tasks).toEqual([])
  const taskLink = `✅[交稿](strivo://thing/${task.data.item.id})`
  expect(await ours()).toEqual([moved.data.item.displayTitle, taskLink])
  const target = { type: 'event', id: moved.data.item.id }
  const refused = await call('schedule_delete', target, 'reject')
  expect(refused.asked).toEqual([['删除日程「评审」（2031 年 5 月 7 日 09:00）？\n删除后无法恢复。', undefined]])
  expect(await ours()).toHaveLength(2)
  expect([(await call('schedule_delete', target)).data.replyText, await ours()]).toEqual([
    '已删除日程「评审」',
    [taskLink],
  ])
})

test('a to-do that is put off keeps its hour and the chosen reminder, or none', async () => {
  const putOff = async (advanceTime: number, expireTime = '2031-01-14 19:10') => {
    const task = { type: 'task', title: '关火', expireTime: '2031-01-14 19:00', advanceTime }
    const { id } = (await call('schedule_create', task)).data.item
    return (await call('schedule_update', { type: 'task', id, expireTime })).data.item
  }
  expect(await putOff(15)).toMatchObject({ remindTimeText: '2031-01-14 18:55', hasScheduleTime: true })
  expect(await putOff(0)).toMatchObject({ remindTimeText: '2031-01-14 19:10', hasScheduleTime: true })
  expect(await putOff(-1)).toMatchObject({ hasScheduleTime: false })
  expect(await putOff(15, '2031-01-15')).toMatchObject({ remindTimeText: '2031-01-15 18:45', hasScheduleTime: true })
  expect(await putOff(15, '2031-01-14')).toMatchObject({ expireTimeText: '2031-01-14', configTime: false })
})

test('an event becomes all-day with its date, timed again with a time, and keeps that on another day', async () => {
  const { item } = (await call('schedule_create', { title: '看样', startTime: '2031-01-14 19:00' })).data
  const startAt = async (startTime: string) =>
    (await call('schedule_update', { type: 'event', id: item.id, startTime })).data.item
  expect(await startAt('2031-01-14')).toMatchObject({ configTime: false, startTimeText: '2031-01-14' })
  const timed = { configTime: true, startTimeText: '2031-01-14 11:30', endTimeText: '2031-01-14 12:30' }
  expect(await startAt('2031-01-14 11:30')).toMatchObject(timed)
  const moved = { configTime: true, startTimeText: '2031-01-15 11:30', endTimeText: '2031-01-15 12:30' }
  expect(await startAt('2031-01-15')).toMatchObject(moved)
})

test('an event on a day that has passed is not reported as if it would remind', async () => {
  const { id } = (await call('schedule_create', { title: '读书会', startTime: '2031-01-14 19:00' })).data.item
  const moved = await call('schedule_update', { type: 'event', id, startTime: '2021-01-14 19:00' })
  expect(moved.data.replyText).toContain('这一天已经过去')
  const made = await call('schedule_create', { title: '读书会', startTime: '2021-01-14' })
  expect(made.data.replyText).toContain('这一天已经过去')
  const today = await call('schedule_create', { title: '读书会', startTime: formatTime(Date.now()).slice(0, 10) })
  expect(today.data.replyText).not.toContain('过去')
})

test('a to-do without a due time is found, ticked and deleted by the tools that made it', async () => {
  const { id } = (await call('schedule_create', { type: 'task', title: '想书名 <二>' })).data.item
  const found = async (args = {}) => (await call('schedule_task_list', { keyword: '书名 <', ...args })).data.items
  expect(await found()).toMatchObject([{ id, title: '想书名 <二>', localId: '0' }])
  const asLink = { type: 'task', id, title: `✅[想书名](strivo://thing/${id})` }
  expect(await call('schedule_update', asLink)).toMatchObject({ code: 400, msg: expect.stringContaining('纯文本') })
  await call('schedule_operate', { action: 'complete', id })
  expect([await found(), await found({ doneFlag: 1 })]).toMatchObject([[], [{ id }]])
  const deleted = await call('schedule_delete', { type: 'task', id })
  expect([deleted.code, await found({ doneFlag: 1 })]).toEqual([200, []])
})

test('a to-do goes into the list that is named, and into none that is not there', async () => {
  await device.sync({ event: 'things' })
  const task = { type: 'task', title: '头灯' }
  expect(await call('schedule_create', { ...task, localId: '进山要带' })).toMatchObject({
    code: 400,
    msg: expect.stringContaining('收集箱、'),
  })
  const made = (await call('schedule_create', { ...task, localId: '进山要带的' })).data
  expect(made.replyText).toMatch(/，清单：进山要带的$/)
  const moved = await call('schedule_operate', { action: 'move', id: made.item.id, localId: '收集箱' })
  expect(moved.data).toMatchObject({ item: { localId: '0' }, replyText: expect.stringMatching(/，清单：收集箱$/) })
})

test('a repeating event has no end unless it is given one, and is shown once with the times at which it occurs', async () => {
  const made = await call('schedule_create', { title: '站会', startTime: '2032-03-01 09:00', repeatDays: '1_3' })
  expect(made.data.replyText).toContain('，时间：2032-03-01 09:00 至 10:00，重复：每周一、三，自 2032 年 3 月 1 日')
  const { events } = (await call('schedule_overview', { startDay: '2032-03-07', endDay: '2032-03-13' })).data
  expect(events.filter(({ title }) => title === '站会')).toMatchObject([
    { occursOn: ['2032-03-08 09:00', '2032-03-10 09:00'] },
  ])
})

test('of a repeating event one day is cancelled, and the whole series only when that is said', async () => {
  const made = await call('schedule_create', { title: '晨泳', startTime: '2033-03-02 18:00', repeatDays: '3' })
  const target = { type: 'event', id: made.data.item.id }
  const rule = '每周三，自 2033 年 3 月 2 日'
  for (const choice of [{}, { day: '2033-03-10' }, { day: '2033-03-09', wholeSeries: true }])
    expect(await call('schedule_delete', { ...target, ...choice })).toMatchObject({
      code: 400,
      msg: expect.stringContaining(rule),
      asked: [],
    })
  const days = async () => {
    const { events } = (await call('schedule_overview', { startDay: '2033-03-01', endDay: '2033-03-24' })).data
    return events.filter(({ title }) => title === '晨泳').flatMap(({ occursOn = [] }) => occursOn)
  }
  const one = await call('schedule_delete', { ...target, day: '2033-03-09' })
  expect([one.asked, one.data.replyText, (await days()).toSorted()]).toEqual([
    [['删除 2033 年 3 月 9 日 18:00 的日程「晨泳」？\n其他各次保留。', undefined]],
    '已删除 2033 年 3 月 9 日的「晨泳」，其他各次保留。',
    ['2033-03-02 18:00', '2033-03-16 18:00', '2033-03-23 18:00'],
  ])
  // this id now ends before that day, and still stands for the rest
  await call('schedule_delete', { ...target, day: '2033-03-16' })
  expect((await days()).toSorted()).toEqual(['2033-03-02 18:00', '2033-03-23 18:00'])
  await call('schedule_update', { ...target, title: '比赛', updateScope: 'one', occurrenceDay: '2033-03-23' })
  const renamed = await call('schedule_delete', { ...target, day: '2033-03-23' }, 'reject')
  expect(renamed.asked).toEqual([[expect.stringContaining('「比赛」（溪溪改名前叫「晨泳」）'), undefined]])
  const whole = await call('schedule_delete', { ...target, wholeSeries: true })
  const question = `删除日程「晨泳」及其全部重复（${rule}起，包括后来改动过的）？\n删除后无法恢复。`
  expect([whole.asked, await days()]).toEqual([[[question, undefined]], []])
})

test('the question of a deletion gives the name that the user knows, also after another id', async () => {
  const made = await call('schedule_create', { title: '外婆生日', startTime: '2034-03-02 18:00' })
  const target = { type: 'event', id: made.data.item.id }
  const renamed = await call('schedule_update', { ...target, title: '测试' })
  expect(renamed.data.replyText).toMatch(/^已将日程「外婆生日」更新为 📅\[测试\]/u)
  const moved = await call('schedule_update', { ...target, title: '垃圾', startTime: '2034-03-04 18:00' })
  const { id } = moved.data.item
  expect(id).not.toBe(target.id)
  const refused = await call('schedule_delete', { ...target, id }, 'reject')
  expect(refused.asked).toEqual([
    [expect.stringContaining('「垃圾」（溪溪改名前叫「外婆生日」、「测试」）'), undefined],
  ])
})

test('two names that were exchanged hide nothing from the question of a deletion', async () => {
  const make = async (title: string) => (await call('schedule_create', { type: 'task', title })).data.item.id
  const [manuscript, rules] = [await make('长篇'), await make('体例')]
  await call('schedule_update', { type: 'task', id: rules, title: '长篇', replaceText: true })
  await call('schedule_update', { type: 'task', id: manuscript, title: '体例', replaceText: true })
  const refused = await call('schedule_delete', { type: 'task', id: manuscript }, 'reject')
  expect(refused.asked).toEqual([[expect.stringContaining('「体例」（溪溪改名前叫「长篇」）'), undefined]])
})

test('an update that gives a series fewer days or an earlier end asks', async () => {
  const made = await call('schedule_create', { title: '瑜伽', startTime: '2035-03-05 18:00', repeatDays: '1_3' })
  const target = { type: 'event', id: made.data.item.id }
  const titles = async () =>
    (await call('schedule_overview', { day: '2035-03-21' })).data.events.map((one) => one.title)
  const fromLater = { repeatDays: '1', updateScope: 'future', occurrenceDay: '2035-03-12' }
  for (const [change, start] of [
    [{ repeatEndTime: '2035-03-14' }, 5],
    [{ repeatDays: '1' }, 5],
    [fromLater, 12],
    [{ ...fromLater, repeatDays: '2_4', startTime: '2035-03-27 18:00' }, 27],
  ] as const) {
    const refused = await call('schedule_update', { ...target, ...change }, 'reject')
    const question = new RegExp(`减少日程「瑜伽」的重复[^]*以后是每周.+，自 2035 年 3 月 ${start} 日`)
    expect(refused).toMatchObject({ code: 403, asked: [[expect.stringMatching(question), undefined]] })
    expect(await titles()).toContain('瑜伽')
  }
  // what stands behind a cancelled day loses its Wednesdays, too
  await call('schedule_delete', { ...target, day: '2035-03-28' })
  const { asked } = await call('schedule_update', { ...target, repeatDays: '1' }, 'reject')
  expect(asked).toEqual([[expect.stringMatching(/现在是每周一、三，自 2035 年 3 月 5 日起。/), undefined]])
  const later = { startTime: '2035-03-05 19:00', updateScope: 'all' }
  const allOnFriday = await call('schedule_update', { ...target, startTime: '2035-03-09', updateScope: 'all' })
  expect(allOnFriday).toMatchObject({ code: 400, msg: expect.stringContaining('须传 repeatDays') })
  for (const change of [{ repeatDays: '1_3_5' }, later, { repeatDays: '2_4_6' }])
    expect((await call('schedule_update', { ...target, ...change })).asked).toEqual([])
})

test('a single event that begins to repeat has no end, and a last day can be taken away', async () => {
  const { item } = (await call('schedule_create', { title: '交稿', startTime: '2037-03-01 10:00' })).data
  const weekly = await call('schedule_update', { type: 'event', id: item.id, repeatDays: '7' })
  expect(weekly.data.replyText).toMatch(/每周日，自 2037 年 3 月 1 日，提醒|每周日，自 2037 年 3 月 1 日$/)
  const inJune = async () => (await call('schedule_overview', { day: '2037-06-07' })).data.events
  expect(await inJune()).toMatchObject([{ title: '交稿' }])
  const series = { type: 'event', id: weekly.data.item.id }
  await call('schedule_update', { ...series, repeatEndTime: '2037-03-29' })
  expect(await inJune()).toEqual([])
  await call('schedule_update', { ...series, repeatEndTime: 0 })
  expect(await inJune()).toMatchObject([{ title: '交稿' }])
})

test('"move everything on Thursday" leaves the other weeks of a series alone', async () => {
  const made = await call('schedule_create', { title: '周会', startTime: '2036-03-06 16:00', repeatDays: '4' })
  const change = { type: 'event', id: made.data.item.id, startTime: '2036-03-13 17:00' }
  expect(await call('schedule_update', change)).toMatchObject({
    code: 400,
    msg: expect.stringContaining('updateScope'),
  })
  const scope = { updateScope: 'one', occurrenceDay: '2036-03-13' }
  expect(await call('schedule_update', { ...change, ...scope, startTime: '2036-03-06 17:00' })).toMatchObject({
    code: 400,
    msg: expect.stringContaining('写 2036-03-13'),
  })
  const moved = await call('schedule_update', { ...change, ...scope })
  expect(moved).toMatchObject({ code: 200, asked: [] })
  expect(moved.data.replyText).toContain('2036-03-13 17:00 至 18:00')
  const timeOn = async (day: string) => {
    const { events } = (await call('schedule_overview', { day })).data
    return events.find(({ title }) => title === '周会')?.startTimeText.slice(-5)
  }
  expect(await Promise.all(['2036-03-06', '2036-03-13', '2036-03-20'].map(timeOn))).toEqual(['16:00', '17:00', '16:00'])
})

test('follow stars are listed, opened and changed', async () => {
  const [star] = (await call('schedule_nimble_list')).data.items
  const { id } = star ?? {}
  expect((await call('schedule_nimble_detail', { id, includeSourceNote: true })).data).toMatchObject({
    sourceNote: { displayTitle: expect.stringContaining('strivo://note/') },
  })
  expect((await call('schedule_operate', { action: 'top', id })).data.item).toMatchObject({ starFlag: true })
  const change = { type: 'nimble', id, content: '改过' }
  expect((await call('schedule_update', change)).code).toBe(400)
  expect((await call('schedule_update', { ...change, replaceText: true })).data.replyText).toContain('「改过」')
})

test('a book is imported, and an office folder lives from its making to its confirmed end', async () => {
  const source = join(harness.home.cwd, '手册.txt')
  await harness.home.writeFile(source, '第一章')
  expect((await call('book_health')).data).toMatchObject({ status: 'ok' })
  expect((await call('book_upload', { source })).data.replyText).toBe('已将《手册.txt》导入书架。')

  const localId = (await call('office_create_folder', { name: '合同甲' })).data.id
  await call('office_rename_folder', { localId, name: '合同乙' })
  expect((await call('office_move_folder', { localId, parentId: '0' })).code).toBe(200)
  const names = async () => (await call('office_list', { keyword: '合同乙' })).data.items.map(({ name }) => name)
  expect(await call('office_delete_folder', { localId }, 'reject')).toMatchObject({ code: 403 })
  expect(await names()).toEqual(['合同乙'])
  const deleted = await call('office_delete_folder', { localId })
  expect([deleted.metadata, await names()]).toMatchObject([changed('document', 'delete'), []])
})

test('an office document is read in pages or by its path, renamed, moved, and deleted when the user agrees', async () => {
  const documents = async (args = {}) =>
    (await call('office_list', args)).data.items.filter(({ kind }) => kind === 'document')
  await device.sync({ event: 'book' })
  const localId = (await documents())[0]?.id ?? ''
  // only the cloud has it so far
  const fetched = (await call('office_read', { localId })).data
  expect(fetched).toMatchObject({ contentType: 'file', localPath: expect.stringMatching(/\.docx$/) })
  const download = async (extension: string, content: string) => {
    const fileLocalPath = join(device.core.folders.cacheRoot, `contract.${extension}`)
    await harness.home.writeFile(fileLocalPath, content)
    await device.ask('/book/update', { localId, fileLocalPath, extension, transferStatus: 3 })
    return fileLocalPath
  }
  const localPath = await download('docx', 'PK')
  expect((await call('office_read', { localId })).data).toMatchObject({ contentType: 'file', localPath })
  const text = '合同的一条。'.repeat(2500)
  await download('txt', text)
  const first = (await call('office_read', { localId })).data
  const rest = (await call('office_read', { localId, offset: first.nextOffset })).data
  expect(first.content + rest.content).toBe(text)

  const parentId = (await call('office_create_folder', { name: '已签' })).data.id
  await call('office_rename', { localId, name: '定稿.txt' })
  expect((await call('office_move', { localId, parentId })).data.replyText).toBe('已移动 Office 文档「定稿.txt」')
  const ofFolder = await call('office_delete_folder', { localId: parentId }, 'reject')
  expect(ofFolder.asked).toEqual([
    [expect.stringContaining('「已签」？\n其中的 1 项内容'), expect.stringContaining('定稿.txt（溪溪改名前叫')],
  ])
  expect(await documents({ parentId })).toMatchObject([{ name: '定稿.txt' }])
  const namesake = (await documents()).find(({ id }) => id !== localId)?.id
  await call('office_rename', { localId: namesake, name: '定稿.txt' })
  const questionFor = async (id?: string) => (await call('office_delete', { localId: id }, 'reject')).asked[0]?.[0]
  expect(await questionFor(localId)).toMatch(/「定稿.txt」（在「已签」中，.+ 修改）/)
  expect(await questionFor(namesake)).toMatch(/「定稿.txt」（在「合同与报价」中，.+ 修改）/)
  const deleted = await call('office_delete', { localId })
  expect([deleted.metadata, await documents({ parentId })]).toMatchObject([changed('document', 'delete'), []])
})

test.each([
  ['m1', 'a.pdf', /请用技能 pdf/],
  ['m1', 'a.docx', /请用技能 docx/],
  ['m2', 'a.pdf', /^PDF read successfully/],
])('a model hears how to read what it cannot: %s with %s', async (model, file, told) => {
  await harness.home.writeFile(join(harness.home.cwd, file), '%PDF-1.4')
  const step = { tool: 'read', args: { filePath: join(harness.home.cwd, file) } }
  const { tools } = await runScriptedTurn(runtime, [step], { model: `local/${model}` })
  expect(outputOf(tools[0])).toMatch(told)
})

test('a sub-agent hands over its answer, also when its conversation was compacted after it', async () => {
  const prompt = script({ say: '四座桥都在。', promptTokens: 5_000_000 })
  const task = { description: '查桥', subagent_type: 'general', prompt }
  const { tools } = await runScriptedTurn(runtime, [{ tool: 'task', args: task }])
  expect(outputOf(tools[0])).toContain('四座桥都在。')
})
