import { expect, test } from 'vitest'
import type { OpencodeAgentRunPayload, OpencodeAgentRunResult } from '../../../base/assistant/chat_stream.ts'
import { type RunOutcome, type RunPorts, runAutomationTask } from './automation_run.ts'
import { createAutomationTask } from './automation_task.ts'

const content = { name: '早上的提要', action: '总结昨天新增的笔记', sendApps: ['1'] }
const task = createAutomationTask({ ...content, triggerType: 'time', scheduleType: 'daily', time: '08:30' }, 1)

async function run(answer: RunPorts['runTurn'], ports: Partial<RunPorts> = {}) {
  let outcome: Partial<RunOutcome> = {}
  const pushed: string[] = []
  const saved: string[] = []
  await runAutomationTask({ task, kind: 'time', startedAt: 1 }, (news) => void (outcome = { ...outcome, ...news }), {
    runTurn: answer,
    push: async ({ reply }) => {
      pushed.push(reply)
      return { success: true }
    },
    saveChat: async ({ assistantText, uid }) => {
      saved.push(assistantText)
      return { chatId: 'c1', syncTime: '', uid }
    },
    ...ports,
  })
  return { outcome, pushed, saved }
}

const answering = (result: Partial<OpencodeAgentRunResult>) => async () =>
  ({ ok: true, resultStatus: 'completed', sessionId: 's1', ...result }) as const
const failure = (reason: string) => `${reason}\n早上的提要自动任务执行失败，请在PC端查看详情。`

test('the answer becomes a chat and a message; the assistant is told what started it', async () => {
  let asked: OpencodeAgentRunPayload = {}
  const { outcome, pushed, saved } = await run((payload) => {
    asked = payload
    return answering({ reply: '公交卡的余额不足', subText: '没有完成：创建日程' })()
  })
  expect(outcome).toEqual({
    executionStatus: 'success',
    lastError: '',
    lastNotificationError: '',
    lastSessionId: 's1',
    lastChatId: 'c1',
  })
  const told = ['公交卡的余额不足\n\n没有完成：创建日程']
  expect([pushed, saved]).toEqual([told, told])
  expect(asked.userMessage).toBe('总结昨天新增的笔记')
  expect(asked.conversationContext).toMatch(/任务触发：每天 08:30\n触发来源：定时调度\n.*strivo_note_/s)
})

test.each([
  ['a turn that fails', { ok: false, error: '溪溪Tessary已关闭' }, '溪溪Tessary已关闭'],
  ['a turn that fails in English', { ok: false, error: 'Cannot find module' }, 'Cannot find module'],
  ['a turn that needed somebody', { ok: false, reply: '有两项日程。', error: '这一步需要您同意' }, '这一步需要您同意'],
  ['a turn without a model', { reply: '请先充值', refusal: '请先充值' }, '请先充值'],
  [
    'a turn that fails after a change',
    { ok: false, error: '中断', subText: '改动：已创建日程' },
    '中断\n改动：已创建日程',
  ],
])('%s is a failed run, and WeChat hears of it', async (_case, result, lastError) => {
  const { outcome, pushed, saved } = await run(answering(result))
  expect(outcome).toMatchObject({ executionStatus: 'error', lastError })
  expect([pushed, saved]).toEqual([[failure(lastError)], []])
})

test('over its time the turn is stopped, and the run tells that and what was changed', async () => {
  const stopped = { ok: false, error: '回答已暂停', subText: '改动：已创建日程' }
  const endless: RunPorts['runTurn'] = (_payload, signal) =>
    new Promise((resolve) => signal.addEventListener('abort', () => resolve(answering(stopped)())))
  const { outcome, pushed } = await run(endless, { limitMs: 5 })
  const lastError = '自动任务执行超时，已停止本次任务\n改动：已创建日程'
  expect([outcome.lastError, pushed]).toEqual([lastError, [failure(lastError)]])
})

test('a message that does not reach WeChat does not make the run fail', async () => {
  const push = async () => ({ success: false, error: '微信未连接' }) as const
  const { outcome, saved } = await run(answering({ reply: '好了' }), { push })
  expect(outcome).toMatchObject({ executionStatus: 'success', lastNotificationError: '微信未连接', lastChatId: 'c1' })
  expect(saved).toEqual(['好了'])
})
