import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type App, createApp, shallowRef } from 'vue'
import type { PermissionRequest, QuestionRequest } from '../../../base/assistant/chat_stream.ts'
import { coreAddress } from '../../shared/clients/core_address.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { createConversation } from '../conversation/conversation.ts'
import { type RuntimeAsk, waitForAnswer } from '../conversation/runtime_parts.ts'
import { replyRuntimeRegistry } from '../conversation/reply_runtime_registry.ts'
import { wantedConversation } from '../conversation/shown_chat.ts'
import { recallAnswer } from './question_answers.ts'
import { confirmSkillUse } from './skill_permission.ts'
import { startUnseenAsks } from './unseen_asks.ts'
import { useRuntimeAsks } from './use_runtime_asks.ts'

const ids = { requestId: 'r1', sessionId: 's1' }
const reply = { ...ids, assistantId: 'a1', uid: 'u1', status: 'running', startedAt: 0, runtimeParts: [] } as const
const permission = (permissionRequestId: string, detail = 'rm -rf ~/草稿'): PermissionRequest => ({
  ...ids,
  permissionRequestId,
  permission: 'bash',
  toolName: 'bash',
  title: '确认执行权限',
  message: '请求执行权限[bash]。确认后将仅允许本次执行。',
  detail,
})
const choices = (...labels: string[]) => labels.map((label) => ({ label, description: '' }))
const question = (questionRequestId: string, header = '路线'): QuestionRequest => ({
  ...ids,
  questionRequestId,
  title: `待确认：${header}`,
  message: '先走哪一条？',
  questions: [
    { header, question: '先走哪一条？', options: choices('东溪', '西溪', '停止'), multiple: false, custom: true },
    { header: '材料', question: '带什么？', options: choices('提纲', '预算'), multiple: true, custom: true },
  ],
})

const conversation = shallowRef(createConversation('c1'))
/** The fields of each answer that reached the core. */
const sent: Record<string, unknown>[] = []
let result: object = { success: true }
let page: App

beforeEach(() => {
  conversation.value = createConversation('c1')
  conversation.value.reply = reply
  sent.length = 0
  result = { success: true }
  for (const kind of ['permission', 'question'])
    fakeBridge.onCloud(`${coreAddress()}/opencode/chat/${kind}-reply`, (fields) => {
      sent.push(fields)
      return { code: 200, data: result }
    })
  page = createApp({ setup: () => (useRuntimeAsks(conversation), () => undefined) })
  page.mount(document.createElement('div'))
})
afterEach(() => {
  page.unmount()
  fakeBridge.reset()
  document.body.replaceChildren()
})

const ask = (request: RuntimeAsk) => (conversation.value.reply = waitForAnswer(reply, request))
const dialog = () => document.querySelector('.el-dialog')
const shown = (text: string) => vi.waitUntil(() => dialog()?.textContent?.includes(text))
const button = (text: string) =>
  vi.waitUntil(() =>
    [...document.querySelectorAll('.el-dialog button')].find((one) => one.textContent?.trim() === text),
  )
const click = async (text: string) => userEvent.click(await button(text))

test('a command is shown whole; no stray key and no click beside the dialog answers', async () => {
  const command = `echo ${'很长的命令 '.repeat(200)}; rm -rf ~/草稿`
  ask(permission('p1', command))
  expect((await vi.waitUntil(() => dialog()?.querySelector('pre')))?.textContent).toBe(command)
  await userEvent.keyboard('{Enter} {Escape}')
  await userEvent.click(document.querySelector('.el-overlay-dialog') ?? document.body, { position: { x: 5, y: 5 } })
  await click('拒绝')
  await expect.poll(() => sent).toEqual([{ permissionRequestId: 'p1', ...ids, reply: 'reject' }])
  expect([dialog(), conversation.value.reply]).toMatchObject([null, { status: 'running' }])
})

test('what is asked out of sight is told, and on the notebook it is refused after a while without a dialog', async () => {
  const ended = Promise.withResolvers<void>()
  const notebook = createConversation('n1')
  const hidden = createConversation('h1')
  const here = conversation.value
  for (const one of [notebook, hidden, conversation.value]) void replyRuntimeRegistry.hold(one, () => ended.promise)
  const openAssistant = vi.fn<() => void>()
  conversation.value = notebook
  notebook.reply = waitForAnswer({ ...reply, isFromNotebook: true }, permission('p0'))
  await shown('rm -rf')
  const stop = startUnseenAsks(openAssistant, 0)
  await click('允许本次')
  await expect.poll(() => sent.splice(0)).toMatchObject([{ permissionRequestId: 'p0', reply: 'allow_once' }])
  conversation.value = here
  notebook.reply = waitForAnswer({ ...reply, isFromNotebook: true }, permission('p1'))
  await expect.poll(() => sent).toMatchObject([{ permissionRequestId: 'p1', reply: 'reject' }])
  expect(sent[0]?.message).toContain('在电脑上打开')
  await expect.poll(() => notebook.reply?.status).toBe('running')
  ask(permission('p3'))
  await shown('rm -rf')
  expect(document.querySelector('.el-message')).toBeNull()
  hidden.reply = waitForAnswer(reply, permission('p2'))
  await expect.poll(() => document.querySelector('.el-message')?.textContent).toContain('溪溪在等您确认')
  expect([sent.length, hidden.reply.status, appStore.isAssistantWaiting]).toEqual([1, 'waiting', true])
  await userEvent.click(document.querySelector('.el-message button') as Element)
  expect([openAssistant.mock.calls.length, wantedConversation.value]).toEqual([1, hidden])
  hidden.reply = undefined
  await expect.poll(() => appStore.isAssistantWaiting).toBe(false)
  stop()
  ended.resolve()
})

test('a long command can be allowed only when its end has been on screen', async () => {
  ask(permission('p1', `ls\n${'echo\n'.repeat(80)}rm -rf ~/草稿`))
  const allow = await button('允许本次')
  await shown('看到末尾后才能继续')
  await userEvent.click(allow, { force: true })
  expect([sent, allow.hasAttribute('disabled')]).toEqual([[], true])
  const text = dialog()?.querySelector('pre')
  await userEvent.click(text ?? document.body)
  await userEvent.wheel(text ?? document.body, { delta: { y: 5000 } })
  await click('允许本次')
  await expect.poll(() => sent).toMatchObject([{ reply: 'allow_once' }])
})

test('a click that was meant for the page answers no question that has just come', async () => {
  const style = document.body.appendChild(document.createElement('style'))
  style.textContent = '.el-dialog { animation-play-state: paused !important }'
  ask(permission('p1'))
  for (const text of ['拒绝', '允许本次']) await userEvent.click(await button(text), { force: true })
  expect([sent, dialog()]).toEqual([[], expect.anything()])
  style.remove()
  await click('允许本次')
  await expect.poll(() => sent).toMatchObject([{ reply: 'allow_once' }])
})

test('a deletion is asked about in its own words', async () => {
  const question = '删除日程「游泳」及其全部重复（每周三，自 3 月 4 日）？删除后无法恢复。'
  ask({ ...permission('p1'), permission: 'strivo_delete', message: question, detail: undefined })
  await shown(question)
  await click('删除')
  await expect.poll(() => sent).toMatchObject([{ reply: 'allow_once' }])
})

test('a skill is named, however long its name', async () => {
  const skillName = '把每周的采访录音整理成可以直接交给编辑的长篇文字稿'
  const message = `请求执行权限[${skillName}]。确认后将仅允许本次执行。`
  ask({ ...permission('p1'), permission: 'skill', skillName, message, detail: undefined })
  expect(await shown(skillName)).toBe(true)
})

test('a double click allows one command, not the next one too', async () => {
  ask(permission('p1', '第一条'))
  await userEvent.dblClick(await button('允许本次'))
  ask(permission('p2', '第二条'))
  await shown('第二条')
  expect(sent).toMatchObject([{ permissionRequestId: 'p1', reply: 'allow_once' }])
})

test('leaving the chat takes the dialog away unanswered, and coming back opens it again', async () => {
  ask(permission('p1'))
  await shown('rm -rf')
  const asking = conversation.value
  conversation.value = createConversation('c2')
  await expect.poll(dialog).toBeNull()
  conversation.value = asking
  await shown('rm -rf')
  asking.reply = undefined // the turn was stopped
  await expect.poll(dialog).toBeNull()
  expect(sent).toEqual([])
})

test.each([
  ['did not reach the agent', { success: false, response: 'once', error: '溪溪服务连接失败' }, 2],
  ['came too late', { success: false, error: '权限申请不存在或已结束' }, 1],
])('an answer that %s says so', async (_case, refusal, answers) => {
  result = refusal
  ask(permission('p1'))
  await click('允许本次')
  await expect.poll(() => document.querySelector('.el-message')?.textContent).toContain(refusal.error)
  result = { success: true }
  if (answers > 1) await click('允许本次')
  await expect.poll(() => sent).toHaveLength(answers)
  await expect.poll(() => [dialog(), conversation.value.reply?.waitingRequest]).toEqual([null, undefined])
})

test('chosen answers are sent in the order of the questions; the same question again needs no dialog', async () => {
  ask(question('q1'))
  await shown('带什么？')
  const focused = () => document.activeElement?.textContent?.trim()
  await expect.poll(focused).toBe('确认')
  const option = (text: string) =>
    [...document.querySelectorAll('label')].find((one) => one.textContent?.includes(text))
  await userEvent.click(option('西溪') ?? document.body)
  await userEvent.click(option('提纲') ?? document.body)
  expect(await button('确认')).toHaveProperty('disabled', true)
  await userEvent.click(option('预算') ?? document.body)
  await userEvent.click(option('提纲') ?? document.body)
  await click('确认')
  const answers = { reply: 'allow_once', 'answers[0][]': '西溪', 'answers[1][]': ['预算', '提纲'] }
  await expect.poll(() => sent).toMatchObject([{ questionRequestId: 'q1', ...answers }])
  await vi.waitUntil(() => recallAnswer(question('q1')))
  ask(question('q2'))
  await expect.poll(() => sent[1]).toMatchObject({ questionRequestId: 'q2', ...answers })
})

test.each([
  ['before the question came', '廊桥', 'DIV', ' {Enter}'],
  ['just as it came', '', 'BUTTON', 'lang {Enter}'],
])('words that somebody began to type %s do not answer it', async (_case, before, focused, keys) => {
  const field = document.body.appendChild(document.createElement('textarea'))
  field.value = before
  field.focus()
  ask(question('q4', `第${before}问`))
  await shown('带什么？')
  await vi.waitUntil(() => !document.querySelector('[class*="-enter-"]'))
  expect(document.activeElement?.tagName).toBe(focused)
  await userEvent.keyboard(keys)
  expect(dialog()).toBeTruthy()
  await click('确认')
  await expect.poll(() => sent).toHaveLength(1)
})

test('a choice that stops the work refuses the question', async () => {
  ask(question('q3', '继续吗'))
  await shown('继续吗')
  await expect.poll(() => document.activeElement?.tagName).toBe('BUTTON')
  // Back past both boxes to the first question, whose last choice is one up from its first.
  await userEvent.keyboard('{Shift>}{Tab}{Tab}{Tab}{/Shift}{ArrowUp}')
  expect((await button('确认')).className).toContain('danger')
  await click('确认')
  await expect.poll(() => sent).toEqual([{ questionRequestId: 'q3', ...ids, reply: 'reject' }])
})

test.each([
  ['周报', undefined, '继续使用', '周报'],
  ['周报', undefined, '取消', '__cancel__'],
  ['周报', 'allow', undefined, ''],
  ['周报', 'ALLOW', '继续使用', '周报'],
  ['pdf', undefined, undefined, ''],
  ['pdf', 'ask', '继续使用', 'pdf'],
  ['pdf', 'deny', undefined, '__deny__'],
  ['别处的', undefined, undefined, ''],
  ['mail, pdf', undefined, undefined, ''],
  ['周报, pdf', undefined, '继续使用', '周报'],
])('the skill %s, set to %s, answered with %s', async (name, stored, answer, decision) => {
  const skills = [
    { name: '周报', displayName: '我的周报', source: 'custom' },
    { name: 'pdf', displayName: 'pdf', source: 'builtin' },
  ]
  const answers = { config: { permission: { skill: { [name]: stored } } }, skills: { success: true, skills } }
  for (const [route, data] of Object.entries(answers))
    fakeBridge.onCloud(`${coreAddress()}/opencode/${route}`, () => ({ code: 200, data }))
  const decided = confirmSkillUse(name)
  if (answer) {
    await shown(`技能「${name === 'pdf' ? 'PDF 文档' : '我的周报'}」当前设置为“询问”`)
    await click(answer)
  }
  expect(await decided).toBe(decision)
})

test('of two skills in one question, one that is switched off holds the question back', async () => {
  const skills = [{ name: 'pdf', displayName: 'PDF 文档', source: 'builtin' }]
  const answers = { config: { permission: { skill: { pdf: 'deny' } } }, skills: { success: true, skills } }
  for (const [route, data] of Object.entries(answers))
    fakeBridge.onCloud(`${coreAddress()}/opencode/${route}`, () => ({ code: 200, data }))
  expect(await confirmSkillUse('mail, pdf')).toBe('__deny__')
})
