import { expect, test } from 'vitest'
import type { ChatStreamEvent } from '../../../base/assistant/chat_stream.ts'
import {
  getAssistantExecutionStatusText,
  getAssistantFinalExecutionHistoryEntries,
  getAssistantLatestTodoProcessingEntry,
  getAssistantProcessingHistoryDisplayEntries,
} from './execution_timeline.ts'
import { type ReplyRuntimeState, updateByEvent } from './runtime_parts.ts'
import { normalizeUserTextForModel, resolveDisplayUserText } from './user_text.ts'

const ids = { requestId: 'r', sessionId: 's', chatId: 'c' }
const start: ReplyRuntimeState = {
  ...ids,
  assistantId: 'a',
  uid: 'u',
  status: 'running',
  startedAt: 0,
  runtimeParts: [],
}
const say = (delta: string, more = {}): ChatStreamEvent => ({ event: 'delta', data: { ...ids, delta, ...more } })
const think = (text: string): ChatStreamEvent => ({ event: 'reasoning', data: { ...ids, text, eventKey: 'k' } })
const tool = (toolActivity: string, more = {}): ChatStreamEvent => ({
  event: 'toolActivity',
  data: { ...ids, toolActivity, ...more },
})
const step = (toolActivityEventKey: string, failure?: string) =>
  tool('创建日程', { toolActivityEventKey, toolActivityView: { text: '创建日程', failure } })
const todo = (list: string) => tool(`更新待办清单：2 项（${list}）`, { toolActivityKind: 'todo' })
const after = (...events: ChatStreamEvent[]) => events.reduce(updateByEvent, start)
const contents = (rows: readonly { content: string }[]) => rows.map(({ content }) => content)

test.each<[string, ChatStreamEvent[], string[]]>([
  [
    'text around a step',
    [think('想'), think('想想'), say('一'), say('二'), tool('查询日程'), say('三')],
    ['想想', '一二', '查询日程', '三'],
  ],
  [
    'an answer that starts again',
    [say('旧'), tool('查询日程'), say('新', { replaceContent: true })],
    ['查询日程', '新'],
  ],
  ['a refined step', [tool('正在处理工具步骤：read'), tool('读取文件：a.md'), tool('准备命令工具')], ['读取文件']],
  ['a repeated step', [tool('查询日程'), tool('查询日程'), tool('查询日程')], ['查询日程（第 3 次）']],
  [
    'two calls at once, of which one fails',
    [step('a'), step('b', '未成功'), step('a')],
    ['创建日程', '创建日程（未成功）'],
  ],
  [
    'a step that succeeds at last',
    [tool('删除日程', { toolActivityView: { text: '删除日程', failure: '已拒绝' } }), tool('删除日程')],
    ['删除日程（已拒绝）', '删除日程'],
  ],
  [
    'commands at once, whose lines also come as steps',
    [
      ...['a', 'b'].map((key) => tool(`运行命令：${key}`, { toolActivityEventKey: key })),
      tool('运行命令：a\n输出：1', { toolActivityEventKey: 'a' }),
      {
        event: 'progress',
        data: { ...ids, kind: 'step', message: '运行命令：a\n输出：1', phase: 'tool', elapsedMs: 1 },
      },
    ],
    ['已运行 2 条命令'],
  ],
  [
    'commands',
    [tool('运行命令：a'), tool('运行命令：b'), todo(''), tool('运行命令：c')],
    ['已运行 2 条命令', '运行命令'],
  ],
])('the rows of %s', (_case, events, rows) => {
  expect(contents(getAssistantProcessingHistoryDisplayEntries(after(...events).runtimeParts))).toEqual(rows)
})

test('a finished reply keeps its steps and its last todo list, but does not repeat its answer', () => {
  const { runtimeParts } = after(
    say('我查一下'),
    todo('旧'),
    tool('查询日程'),
    todo('1. [已完成] 读（旧）；汇总'),
    say('没有 安排'),
  )
  expect(contents(getAssistantFinalExecutionHistoryEntries(runtimeParts, '没有安排'))).toEqual(['我查一下', '查询日程'])
  expect(getAssistantLatestTodoProcessingEntry(runtimeParts)?.items).toMatchObject([
    { index: '1', statusKind: 'done', text: '读（旧）' },
    { index: '2', statusKind: 'todo', text: '汇总' },
  ])
})

test('the header tells the time, and a retry until text comes again', () => {
  const retry: ChatStreamEvent = {
    event: 'sessionStatus',
    data: { ...ids, type: 'retry', message: '繁忙', attempt: 2, next: 5600 },
  }
  expect(getAssistantExecutionStatusText(after(retry), 1000)).toBe('繁忙 · 重试中，5 秒后，第 2 次')
  expect(getAssistantExecutionStatusText(after(retry, say('好')), 125_000)).toBe('处理中 · 2m 5s')
})

test.each([
  ['整理这些用户问题：登录失败', '整理这些用户问题：登录失败'],
  ['规则…\n用户问题：明天呢\n\n如果用户使用中文，请…', '明天呢'],
  ['你是应用内助手\n明天呢\n当前本地时间 9:00', '明天呢'],
])('the words of the user in %j', (stored, shown) => {
  expect(resolveDisplayUserText(stored)).toBe(shown)
})

test('the model reads indented code and the empty cell of a pasted table as they are', () => {
  const text = '为什么报错？\nif a:\n    if b:\n        c()\n纸\t\t4821.50'
  expect(normalizeUserTextForModel(text)).toBe(text)
})
