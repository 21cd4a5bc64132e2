/** What a run leaves in the cloud account. */
import { afterAll, beforeEach, expect, test } from 'vitest'
import type { CloudChat } from '../../../../dev/cloud/ai/chats.ts'
import { startTestCloud } from '../../testing/test_cloud.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'

const cloud = await startTestCloud()
const { userId } = cloud.session
Object.assign(UserContext.getInstance(), cloud.session, { cachePath: `${cloud.folder}/strivo/data/${userId}` })
const { saveAutomationChatHistoryTurn, sendWaitingRuns } = await import('./automation_chat_history.ts')
const { readTaskStanding, reportAutomationRun } = await import('./automation_cloud_report.ts')
const { createAutomationTask } = await import('./automation_task.ts')
const { MentraChatLocalDao } = await import('../chat_store/mentra_chat_local_dao.ts')

afterAll(() => cloud.close())
beforeEach(() => cloud.control.clearFaults())

const tasksInCloud = () => cloud.control.state({ userId }).automationTasks ?? []
const chatsInCloud = () => (cloud.control.state({ userId }).chats ?? []) as CloudChat[]

test.each([false, true])('a run becomes an unread chat here and there; omitsUid: %s', async (omitsUid) => {
  cloud.control.setChatBehaviour({ omitsUid })
  const texts = {
    userText: '总结笔记',
    assistantText: '两条',
    requestId: `automation-${omitsUid}`,
    uid: `u-${omitsUid}`,
  }
  const saved = await saveAutomationChatHistoryTurn({ taskId: 't1', taskName: '提要', ...texts })
  const inCloud = chatsInCloud().find(({ chatId }) => chatId === saved?.chatId)
  expect(inCloud).toMatchObject({
    readFlag: 0,
    messages: [{ content: '总结笔记' }, { content: '两条', uid: texts.uid }],
  })
  const [local] = await MentraChatLocalDao.getInstance().listChatSummaries(userId)
  expect(local).toMatchObject({ chatId: saved?.chatId, name: '提要', readFlag: false, lastMessagePreview: '两条' })
})

const LOST = { cut: 'after' } as const
test.each([
  ['the question is refused', [{ status: 500 }]],
  ['the answer is refused', [{ delay: 1 }, { status: 500 }]],
  ['the question gets no answer', [LOST]],
  ['the answer gets no answer', [{ delay: 1 }, LOST]],
])('a run is one whole chat here when %s, and there with the next try', async (what, faults) => {
  for (const fault of faults) cloud.control.fault({ path: 'saveChat', ...fault })
  const ids = { taskId: 't1', taskName: what, requestId: `automation-${what}`, uid: what }
  await saveAutomationChatHistoryTurn({ ...ids, userText: '天气如何', assistantText: '晴' })
  const chats = MentraChatLocalDao.getInstance()
  const here = async () => {
    const own = (await chats.listChatSummaries(userId)).filter(({ name }) => name === what)
    const details = await Promise.all(own.map(({ chatId }) => chats.getChatDetail(userId, chatId)))
    return details.map((chat) => ({ isRead: chat?.readFlag, texts: chat?.messages.map(({ content }) => content) }))
  }
  const whole = [{ isRead: false, texts: ['天气如何', '晴'] }]
  expect(await here()).toEqual(whole)
  cloud.control.fault({ path: 'getChatDetail', status: 500 })
  expect(await sendWaitingRuns()).toBe(false)
  expect(await sendWaitingRuns()).toBe(true)
  expect(await here()).toEqual(whole)
  const inCloud = chatsInCloud().filter(({ messages }) => messages.some(({ uid }) => uid === what))
  expect(inCloud.map(({ messages }) => messages.map(({ content }) => content))).toEqual([['天气如何', '晴']])
})

test('the report keeps what was changed elsewhere, and brings no deleted task back', async () => {
  const given = { name: '提要', action: '总结', triggerType: 'time', scheduleType: 'daily', time: '08:30' }
  const run = { ...createAutomationTask(given, 1), id: 't1', lastRunAt: new Date('2026-04-15T08:30').getTime() }
  expect(await reportAutomationRun(run, userId)).toBe(true)
  expect(tasksInCloud()).toEqual([])

  const row = { id: 't1', taskName: '改过的', executionContent: '总结', executeTime: '10:00', triggerType: '1' }
  cloud.store.table('automationTasks').set(userId, 't1', row)
  await reportAutomationRun(run, userId)
  const lastExecutionTime = '2026-04-15 08:30:00'
  expect(tasksInCloud()).toMatchObject([{ taskName: '改过的', executeTime: '10:00', lastExecutionTime }])

  const later = { ...run, lastRunAt: run.lastRunAt + 86_400_000 }
  cloud.control.fault({ path: 'getTaskList', code: 500 })
  expect(await reportAutomationRun(later, userId)).toBe(false)
  await reportAutomationRun(later, userId)
  await reportAutomationRun(run, userId)
  expect(tasksInCloud()).toMatchObject([{ taskName: '改过的', lastExecutionTime: '2026-04-16 08:30:00' }])
})

test('the account says whether a task that is due here is still to be run', async () => {
  const given = { name: '提要', action: '总结', triggerType: 'time', scheduleType: 'daily', time: '08:30' }
  const due = { ...createAutomationTask(given, 1), id: 't2', nextRunAt: new Date('2026-04-15T08:30').getTime() }
  const standing = async (row?: object) => {
    if (row) cloud.store.table('automationTasks').set(userId, 't2', { id: 't2', isEnabled: '1', ...row })
    return readTaskStanding(due, userId)
  }
  expect(await standing()).toBe('deleted')
  expect(await standing({ lastExecutionTime: '2026-04-14 08:31:00' })).toBe('due')
  expect(await standing({ lastExecutionTime: '2026-04-15 08:31:00' })).toBe('served')
  expect(await standing({ isEnabled: '0' })).toBe('disabled')
  cloud.control.fault({ path: 'getTaskList', status: 500 })
  expect(await standing()).toBe('due')
})
