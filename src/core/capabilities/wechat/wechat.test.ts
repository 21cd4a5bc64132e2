/** WeChat from the QR code to the answer: a real core, the bridge as a process of its own, and the development cloud. */
import { existsSync, readFileSync, readdirSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { windowsLacks } from '../../../../dev/testing/windows_lacks.ts'
import { startCloud } from '../../../../dev/cloud/cloud.ts'
import { script } from '../../../../dev/model/scripted_model.ts'
import { START_MS } from '../../../../dev/time_limits.ts'
import type { WechatRemoteStream } from '../../../base/assistant/remote_control.ts'
import { AssistantHome } from '../../testing/assistant_home.ts'
import { callAssistant } from '../../testing/chat_client.ts'
import { type CoreProcess, startCore } from '../../testing/core_process.ts'

const cloud = await startCloud()
const { control } = cloud
const { userId } = control.createAccount({ mobile: '13800000001', password: 'secret1' })
const home = await AssistantHome.create()
const folder = join(home.runtimeRoot, 'vireduvu-wechat-acp')
const loginFile = join(folder, 'accounts', userId, 'token.json')
let core = await start()

afterAll(async () => {
  await core.stop()
  for (const pid of bridges()) process.kill(pid)
  await Promise.all([home.remove(), cloud.close()])
})

function start(user = userId): Promise<CoreProcess> {
  const session = control.logIn({ userId: user })
  return startCore({ userId: user, session, cloud: cloud.url, appData: home.appData, env: home.env })
}

/** The bridges that run with this test's folders, however they were started. */
function bridges(): number[] {
  return readdirSync('/proc').flatMap((name) => {
    try {
      const command = readFileSync(`/proc/${name}/cmdline`, 'utf8')
      return command.includes(`${folder}/`) && command.includes('--agent') ? [Number(name)] : []
    } catch {
      return [] // no process, or one that has just ended
    }
  })
}

async function bind(by?: string) {
  const made = await callAssistant(core, 'POST /wechat/runtime/create-qrcode', { body: {} })
  const { qrcode } = made.success ? made.data : { qrcode: '' }
  const check = () => callAssistant(core, 'POST /wechat/runtime/check-qrcode', { body: { qrcode } })
  expect(await check()).toEqual({ success: true, status: 'wait', linked: false })
  control.scanWechatCode({ by })
  return check()
}

const readJson = (path: string): unknown => JSON.parse(readFileSync(path, 'utf8'))
const runAddress = () =>
  (readJson(join(folder, 'runtime-config.json')) as { remoteControl: { runUrl: string } }).remoteControl.runUrl
const boundUser = () => (readJson(loginFile) as { userId: string }).userId
const status = () => callAssistant(core, 'GET /remote/:provider/status', { path: '/remote/wechat/status' })
const isEnabledInCloud = () => (control.state({ userId }).remoteControl?.[0] as { isEnabled?: string })?.isEnabled
type SavedMessage = { role: string; content: string; uid: string; attachments: object[] }
const chats = () => control.state({ userId }).chats as { messages: SavedMessage[] }[]

/** A bridge with an agent of its own, which uses the account's models. */
function actAsAgent() {
  const fromUserId = boundUser()
  const [base = '', key = ''] = runAddress().split('/remote-control/wechat/run?key=')
  const post = (path: string, body: object, headers = {}) =>
    fetch(base + path, { method: 'POST', headers, body: JSON.stringify(body) })
  const tools = [{ type: 'function', function: { name: 'read' } }]
  return {
    sync: async (event: object) => {
      const answer = await post(`/wechat/remote-sync?key=${key}`, { fromUserId, ...event })
      return ((await answer.json()) as { accepted: boolean }).accepted
    },
    run: (turn: object) => post(`/wechat/remote-run?key=${key}`, { fromUserId, ...turn }),
    ask: (messages: object[]) => {
      const call = { model: 'builtin_sse/deepseek-v4-flash', messages, tools, stream: true }
      return post('/chat/completions', call, { authorization: `Bearer ${key}` })
    },
  }
}

/** What the pages are told of turns from here on. */
function followTurns() {
  const seen = core.events.length
  return () =>
    core.events
      .slice(seen)
      .flatMap(({ event, data }) => (event === 'mentra-wechat-remote-chat-stream' ? (data as WechatRemoteStream) : []))
}

/** What WeChat gets for this message. */
async function say(letter: Parameters<typeof control.writeFromWechat>[0]): Promise<string> {
  const count = control.wechatMessages().length
  control.writeFromWechat(letter)
  await expect.poll(() => control.wechatMessages().length, { timeout: START_MS }).toBe(count + 1)
  return control.wechatMessages()[count]?.text ?? ''
}

test('a confirmed code binds the account: login stored, bridge running, cloud told', async () => {
  expect(await bind()).toMatchObject({ success: true, linked: true, runtime: { running: true } })
  expect(bridges()).toHaveLength(1)
  expect(isEnabledInCloud()).toBe('1')
  for (const path of [loginFile, join(folder, 'runtime-config.json'), join(folder, 'runtime-profile.json')])
    expect(statSync(path).mode & 0o777, path).toBe(windowsLacks('permissions') ? 0o666 : 0o600)
  expect(await status()).toMatchObject({ configured: true, connected: true, enabled: true })
})

test('a message runs a turn that remembers the one before, and stands once in the history', async () => {
  expect(await say({ text: `廊桥？${script({ say: '桥上有屋\n\n\n\n木拱' })}` })).toBe('桥上有屋\n\n木拱')
  expect(await say({ text: `再说一次 ${script({ say: '木拱' })}` })).toBe('木拱')
  await expect.poll(() => chats()[0]?.messages).toHaveLength(4)
  const [chat, ...others] = chats()
  expect(others).toEqual([])
  expect(chat?.messages.map(({ role }) => role)).toEqual(['user', 'assistant', 'user', 'assistant'])
  expect(new Set(chat?.messages.map(({ uid }) => uid)).size).toBe(2)
  expect(JSON.stringify(home.model.calls.at(-1)?.body)).toContain('桥上有屋')
  const stages = () =>
    core.events.flatMap(({ event, data }) =>
      event === 'mentra-wechat-remote-chat-stream' ? toLine(data as WechatRemoteStream) : [],
    )
  const toLine = (stage: WechatRemoteStream) => (stage.stage === 'progress' ? stage.progress.message : stage.stage)
  await expect
    .poll(() => stages().filter((line) => /start|正在思考|done/.test(line)))
    .toEqual(['start', '正在思考', 'done', 'start', '正在思考', 'done'])
})

test('a picture goes to the agent as a file, and belongs to the question alone', async () => {
  const picture = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
  expect(await say({ text: `这是什么？${script({ say: '一个点' })}`, picture })).toBe('一个点')
  expect(JSON.stringify(home.model.calls.at(-1)?.body)).toContain('照片-')
  const attached = () =>
    chats()[0]
      ?.messages.slice(-2)
      .map(({ role, attachments }) => [role, attachments.length])
  await expect.poll(attached).toEqual([
    ['user', 1],
    ['assistant', 0],
  ])
})

test('the text ends with what was changed, also after a stop', async () => {
  const write = { tool: 'write', args: { filePath: join(home.home, '说明.md'), content: '木拱' } }
  expect(await say({ text: `写下来 ${script(write, { say: '写好了' })}` })).toBe('写好了\n\n改动：写入文件「说明.md」')
  const stored = { content: '写好了\n\n改动：写入文件「说明.md」', subText: '改动：写入文件「说明.md」' }
  await expect.poll(() => chats()[0]?.messages.at(-1)).toMatchObject(stored)

  const told = followTurns()
  const text = say({ text: `再写 ${script(write, { say: '接着', end: 'hang' })}` })
  await expect.poll(() => told().at(-1), { timeout: START_MS }).toMatchObject({ stage: 'delta' })
  await callAssistant(core, 'POST /chat/stop', { body: { requestId: told().at(-1)?.requestId } })
  expect(await text).toBe('已停止\n\n改动：写入文件「说明.md」')
  expect(told().at(-1)).toMatchObject({ stage: 'done', replyText: '', subText: '改动：写入文件「说明.md」' })
})

test('a greeting gets its text without a model', async () => {
  const calls = home.model.calls.length
  expect(await say({ text: '你好呀，在吗？' })).toMatch(/^你好，我是溪溪/)
  expect(home.model.calls).toHaveLength(calls)
})

test('only the bound user, through the bridge, starts a turn, and each message only one', async () => {
  const [runUrl, fromUserId] = [runAddress(), boundUser()]
  const before = JSON.stringify(chats())
  const post = async (url: string, sender: string, headers: Record<string, string> = {}) => {
    const turn = { promptText: `只一次 ${script({ say: '一次' })}`, contextToken: 'c1', fromUserId: sender }
    const response = await fetch(url, { method: 'POST', headers, body: JSON.stringify(turn) })
    return { status: response.status, ...((await response.json()) as { reply?: string }) }
  }
  expect(await post(runUrl, 'somebody')).toMatchObject({ status: 403 })
  expect(await post(runUrl, fromUserId, { origin: 'https://page.example' })).toMatchObject({ status: 401 })
  expect(await post(runUrl.replace(/\?.*/, ''), fromUserId)).toMatchObject({ status: 401 })
  expect(JSON.stringify(chats())).toBe(before)
  const calls = home.model.calls.length
  const answers = await Promise.all([post(runUrl, fromUserId), post(runUrl, fromUserId)])
  expect(answers).toMatchObject([{ reply: '一次' }, { reply: '一次' }])
  expect(home.model.calls).toHaveLength(calls + 1)
})

test('an agent of the bridge has its messages, model calls and answers in one chat, each once', async () => {
  const { sync, ask } = actAsAgent()
  const question = { type: 'incoming', contextToken: 'own-agent', promptText: '你好，代理' }
  expect([await sync(question), await sync(question)]).toEqual([true, true])
  const answer = await ask([{ role: 'user', content: '你好，代理' }])
  expect([answer.status, await answer.text()]).toEqual([200, expect.stringContaining('[DONE]')])
  const reply = { type: 'reply', contextToken: 'own-agent', replyText: '代理的回答' }
  expect([await sync(reply), await sync(reply)]).toEqual([true, false])
  const ends = () => chats().flatMap((chat) => chat.messages.map(({ content }) => content))
  await expect.poll(() => ends().filter((text) => text.includes('代理'))).toEqual(['你好，代理', '代理的回答'])
  const [called] = control.requests({ path: 'chat/completions' }).slice(-1)
  expect(control.readChat({ userId, chatId: called?.fields.chatId ?? '' }).messages.at(-1)?.content).toBe('代理的回答')
})

test('the page follows the steps of such an agent, and can stop it', async () => {
  const { sync, ask } = actAsAgent()
  const promptText = script({ tool: 'read', args: { filePath: '/a.md' } }, { say: '想到一半', end: 'hang' })
  await sync({ type: 'incoming', contextToken: 'stopped-agent', promptText })
  const told = followTurns()
  const messages = [{ role: 'user', content: promptText }]
  await (await ask(messages)).text()
  await expect.poll(() => told().at(-1)).toMatchObject({ stage: 'activity', toolActivity: '读取文件：/a.md' })

  messages.push({ role: 'assistant', content: '' }, { role: 'tool', content: '' })
  const reading = (await ask(messages)).text().catch(() => 'broken off')
  await expect.poll(() => told().at(-1)).toMatchObject({ stage: 'delta' })
  const { requestId } = told().at(-1) ?? {}
  expect(await callAssistant(core, 'POST /chat/stop', { body: { requestId } })).toMatchObject({ stopped: true })
  expect(await reading).toBe('broken off')
  expect(await (await ask(messages)).text()).toContain('回答已暂停')
  await expect.poll(() => told().at(-1)).toMatchObject({ stage: 'done', replyText: '' })
})

test('a turn for such an agent that is stopped before it has changed anything ends on the page', async () => {
  const { sync, run } = actAsAgent()
  const turn = { contextToken: 'stopped-turn', promptText: script({ say: '想到一半', end: 'hang' }) }
  const told = followTurns()
  await sync({ type: 'incoming', ...turn })
  const answer = run(turn)
  await expect.poll(() => told().at(-1), { timeout: START_MS }).toMatchObject({ stage: 'delta' })
  await callAssistant(core, 'POST /chat/stop', { body: { requestId: told().at(-1)?.requestId } })
  expect(await (await answer).json()).toMatchObject({ success: true, stopped: true, reply: '' })
  await expect.poll(() => told().at(-1)).toMatchObject({ stage: 'done', replyText: '' })
})

test('after a logout the bridge says so until the next core comes', async () => {
  const calls = home.model.calls.length
  const mark = join(home.runtimeRoot, 'wechat-remote-desktop-login-state.json')
  writeFileSync(mark, '{"loggedOut":true}')
  expect(await say({ text: '明天有什么日程' })).toMatch(/^当前电脑端账号已退出登录/)
  rmSync(mark)
  expect(await say({ text: '后天有什么日程' })).toMatch(/^当前电脑端账号已退出登录/)
  expect(home.model.calls).toHaveLength(calls)
})

test('a restart, a killed core and another account leave one bridge; a stop and the end of the core none', async () => {
  const [first] = bridges()
  core.child.kill('SIGTERM')
  await core.exited
  expect(bridges()).toEqual([])
  core = await start()
  await expect.poll(bridges).toHaveLength(1)
  expect(bridges()).not.toContain(first)
  expect(await say({ text: `还在吗 ${script({ say: '在' })}` })).toBe('在')

  core.child.kill('SIGKILL')
  await core.exited
  const [left] = bridges()
  core = await start()
  await expect.poll(() => bridges().filter((pid) => pid !== left)).toHaveLength(1)
  expect(await bind('wx-second')).toMatchObject({ linked: true })
  expect(bridges()).toHaveLength(1)
  expect(await say({ text: `换了人 ${script({ say: '你好' })}`, from: 'wx-second' })).toBe('你好')

  expect(await callAssistant(core, 'POST /wechat/runtime/stop', { body: {} })).toMatchObject({ success: true })
  expect([bridges(), isEnabledInCloud()]).toEqual([[], '0'])
  expect(await callAssistant(core, 'POST /wechat/runtime/start', { body: {} })).toMatchObject({ success: true })
  expect(bridges()).toHaveLength(1)
})

test('a binding that cannot be checked stays, and one that has ended goes', async () => {
  const validate = () => callAssistant(core, 'POST /wechat/runtime/validate-binding', { body: {} })
  expect(await validate()).toMatchObject({ valid: true })
  control.fault({ path: 'getconfig', status: 500 })
  expect(await validate()).toMatchObject({ uncertain: true, configured: true })
  expect(bridges()).toHaveLength(1)
  control.unbindWechat()
  expect(await validate()).toMatchObject({ cleared: true, error: expect.stringContaining('请重新扫码') })
  expect([bridges(), existsSync(loginFile)]).toEqual([[], false])
  expect(await validate()).toMatchObject({ reason: 'not-configured' })
})

test('another account has no part in a binding, and one of its own; the first finds hers again', async () => {
  expect(await bind()).toMatchObject({ linked: true })
  core.child.kill('SIGKILL')
  await core.exited
  storeAsEarlierVersions()
  core = await start(control.createAccount({ mobile: '13800000002', password: 'secret1' }).userId)
  await expect.poll(bridges, { timeout: START_MS }).toEqual([])
  expect(await status()).toMatchObject({ configured: false, connected: false })
  await callAssistant(core, 'DELETE /remote/:provider/config', { path: '/remote/wechat/config' })
  expect(await bind('wx-other')).toMatchObject({ linked: true })
  await core.stop()
  core = await start()
  await expect.poll(status, { timeout: START_MS }).toMatchObject({ configured: true, connected: true })
  expect(boundUser()).toBe('wx-demo')
})

/** One binding for the whole computer, which names its account. */
function storeAsEarlierVersions(): void {
  const login = readJson(loginFile) as object
  writeFileSync(join(folder, 'token.json'), JSON.stringify({ ...login, desktopUserId: userId }))
  renameSync(join(folder, 'accounts'), join(home.runtimeRoot, 'gone'))
  const path = join(home.runtimeRoot, 'remote-control.json')
  const { accounts, ...shared } = readJson(path) as { accounts: Record<string, object> }
  writeFileSync(path, JSON.stringify({ ...shared, ...accounts[userId] }))
}

test('the secrets of the other channels are stored protected, and survive a change of another one', async () => {
  const path = '/remote/qq/config'
  const appSecret = 'q'.repeat(400)
  await callAssistant(core, 'POST /remote/:provider/config', { path, body: { provider: 'qq', appId: 'a1', appSecret } })
  await callAssistant(core, 'POST /remote/:provider/config', {
    path: '/remote/dingtalk/config',
    body: { provider: 'dingtalk', clientId: 'c1' },
  })
  expect(readFileSync(join(home.runtimeRoot, 'remote-control.json'), 'utf8')).not.toContain('qqq')
  expect(await callAssistant(core, 'GET /remote/:provider/config', { path })).toMatchObject({ appId: 'a1', appSecret })
  const check = (provider: 'qq' | 'dingtalk') =>
    callAssistant(core, 'POST /remote/:provider/test', { path: `/remote/${provider}/test`, body: { provider } })
  expect([await check('qq'), await check('dingtalk')]).toEqual([
    { success: true },
    { success: false, error: '请先填写完整配置' },
  ])
})

test('no log holds a token', () => {
  const logs = [core.output, readFileSync(join(folder, 'diagnostics.log'), 'utf8')].join()
  expect(logs).not.toMatch(/bot\.[\da-f]{8}-|[?&]key=[\da-f]{8}/)
})
