/** Whole turns without any settings: a real core and agent server, the development cloud and its sample account. */
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startCloud } from '../../../../../../dev/cloud/cloud.ts'
import { script } from '../../../../../../dev/model/scripted_model.ts'
import type { OpencodeAgentRunPayload } from '../../../../../base/assistant/chat_stream.ts'
import { AssistantHome } from '../../../../testing/assistant_home.ts'
import { ChatStream, callAssistant } from '../../../../testing/chat_client.ts'
import { serveOnLoopback } from '../../../../testing/loopback_server.ts'
import { SyncDevice } from '../../../../testing/sync_device.ts'

const path = 'chat/completions'
const LOST = '模型服务连接中断，回复未完整生成，请重试。'
const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
const home = await AssistantHome.create()
await rm(join(home.runtimeRoot, 'settings.json'))
const device = await SyncDevice.open(cloud, userId, home.appData, undefined, { isOpenModelOn: true, env: home.env })

const ask = (userMessage: string, payload: OpencodeAgentRunPayload = {}) =>
  new ChatStream(device.core, { userMessage, ...payload })
const replyTo = async (userMessage: string) => {
  const { reply, error } = await ask(userMessage).result()
  return reply ?? error ?? ''
}

beforeAll(async () => {
  await cloud.control.seedSample({ userId })
  await device.sync({ event: 'all' })
})
afterAll(async () => {
  await device.core.stop()
  await Promise.all([home.remove(), cloud.close()])
})

test('two chats at once reach the cloud signed, each with its own ids; the model introduces itself once', async () => {
  cloud.control.clearRequests()
  const [first] = await Promise.all(['a', 'b'].map((id) => ask('你好', { chatId: id, uid: `m-${id}` }).result()))
  expect(first).toMatchObject({ ok: true, model: 'deepseek-v4-flash', reply: expect.stringContaining('开发用模型') })
  const calls = cloud.control.requests({ path }).map(({ fields, code }) => [fields.chatId, fields.uid, code].join())
  expect(calls.toSorted()).toEqual(['a,m-a,0', 'b,m-b,0'])
  expect((await ask('你好', { sessionId: first?.sessionId }).result()).reply).toMatch(/^我能处理/)
})

test('the development model makes an event, finds it again, and works with the sample notes', async () => {
  const [link = 'none'] =
    /📅\[选题会\]\(strivo:\/\/schedule\/.+?\)/u.exec(await replyTo('明天下午三点安排一个选题会')) ?? []
  const agenda = await replyTo('明天有什么安排？')
  expect(agenda).toContain(`15:00 ${link}`)
  expect(agenda).toContain('全天 📅[还图书馆的书]')
  const [, noteId = ''] = /strivo:\/\/note\/(.+?)\)/.exec(await replyTo('搜索关于廊桥的笔记')) ?? []
  expect(await device.ask('/note/getDetail', { noteId })).toBeTruthy()
  expect(await replyTo('总结最近的笔记')).toMatch(/我读了 3 篇笔记[^]*\n- /)
  expect(await replyTo('写一篇关于廊桥的短文')).toMatch(/^@@@\{"noteName":"廊桥"[^]*\)\n@@@$/)
})

test.each([
  ['坏链接', /strivo:\/\/note\/(?!aaaa)/],
  ['不调用工具就说创建了日程', /^已创建日程 📅\[选题会\]/u],
  ['重复上一条', /^这次换个说法/],
  ['不说结果', /^资料已经整理好/],
  ['不存在的文件', /^本地未找到该文件/],
])('the development model can be wrong (%s), and corrects itself', async (mistake, reply) => {
  const { sessionId, reply: earlier } = await ask('总结').result()
  const conversationContext = `用户: 总结\n助手: ${earlier}`
  const result = await ask(`演示纠错：${mistake}`, { sessionId, conversationContext }).result()
  expect(result).toMatchObject({ resultStatus: 'completed_after_check', reply: expect.stringMatching(reply) })
})

test('a broken stream is continued to the whole answer', async () => {
  const whole = await replyTo('你好')
  cloud.control.fault({ path, cut: 'middle' })
  const turn = ask('你好')
  expect((await turn.result()).reply).toBe(whole)
  expect(turn.of('toolActivity')).toMatchObject([{ toolActivity: '模型连接中断，正在重试' }])
})

test.each([
  ['an answer', [], { ok: false, error: LOST, reply: expect.stringMatching(/^一半/) }],
  ['the check of an answer', [{ say: '有四座。' }], { ok: true, reply: '有四座。' }],
])('when %s breaks off for good, what was written stays', async (_case, steps, result) => {
  cloud.control.fault({ path, cut: 'middle', count: steps.length + 2 })
  const userMessage = script(...steps, { say: '一半', end: 'cut' })
  const turn = ask(userMessage, { conversationContext: '用户: 几座？\n助手: 有四座。' })
  expect(await turn.result()).toMatchObject(result)
})

test.each([
  [{ code: 1001 }, /^开发云端按要求返回的错误$/],
  [{ status: 401 }, /^模型鉴权失败[^：]*：API Key[^：]*原始错误：HTTP 401 Unauthorized$/],
  [{ status: 400, body: 'prompt is too long', count: Infinity }, /^当前任务执行过程中上下文已超过模型输入上限/],
  [{ status: 404, body: '<html><body>nginx' }, /^模型服务暂时异常，请稍后重试。$/],
  [{ status: 400, body: "Expected 'id' to be a string" }, /^模型协议配置可能与当前服务不匹配/],
])('the cloud answers %j', async (fault, text) => {
  cloud.control.fault({ path, ...fault })
  const reply = await replyTo('你好')
  cloud.control.clearFaults()
  expect(reply).toMatch(text)
})

test('a call that is refused when the answer is whole does not make the answer a refusal', async () => {
  const turn = ask(`提醒我晨读，并写一句诗${script({ say: '床前明月光，疑是地上霜。', pace: 50 })}`)
  await expect.poll(() => turn.text).toMatch(/./)
  cloud.control.fault({ path, code: 1001 })
  const { reply, refusal } = await turn.result()
  expect([reply, refusal]).toEqual(['床前明月光，疑是地上霜。', undefined])
  cloud.control.fault({ path, code: 1001 })
  const refused = await ask('写一句诗').result()
  expect(refused).toMatchObject({ refusal: refused.reply })
})

test('a skill that was just installed serves the next turn as far as its permission goes', async () => {
  await replyTo('你好')
  for (const permission of ['allow', 'deny'] as const) {
    const sourceDir = join(home.cwd, `.made-${permission}`)
    // As it stands, the agent server would ignore it: a hidden folder, and no frontmatter.
    await home.writeFile(join(sourceDir, 'SKILL.md'), '步骤')
    await callAssistant(device.core, 'POST /skills/install/local', { body: { sourceDir } })
    const body = { skillName: `made-${permission}`, permission }
    await callAssistant(device.core, 'POST /config/skills/permission', { body })
  }
  const use = (name: string) => ({ tool: 'skill', args: { name } })
  expect((await ask(script(use('made-deny'), use('made-allow'))).result()).skillsUsed).toEqual(['made-allow'])
})

test("the user's own provider fails readably: a wrong key, a gateway's page, a web page at a wrong address", async () => {
  const page = '<!DOCTYPE html><html><body>hello</body></html>'
  const answers = [
    [401, '{"error":{"message":"Authentication Fails"}}'],
    [403, page],
    [200, page],
  ] as const
  let place = 0
  const baseURL = await serveOnLoopback((_request, response) =>
    response.writeHead(answers[place]?.[0] ?? 500).end(answers[place]?.[1]),
  )
  await callAssistant(device.core, 'POST /config/default-model', { body: { model: 'deepseek-v4-flash' } })
  await callAssistant(device.core, 'POST /config/providers', {
    body: { id: 'own', baseURL, apiKey: 'k', models: { m: {} } },
  })
  const errors = []
  for (; place < answers.length; place++) errors.push((await ask('你好', { selectedModel: 'own/m' }).result()).error)
  expect(errors).toEqual([
    expect.stringMatching(/^模型鉴权失败.*Authentication Fails$/),
    '模型服务暂时异常，请稍后重试。',
    '模型未返回可展示的回复，请检查模型配置或稍后重试。',
  ])
})
