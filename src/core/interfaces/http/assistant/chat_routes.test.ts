/** Turns through a real core and the real agent server, with a scripted model. */
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { Random } from '../../../../../dev/bench/random.ts'
import { type ScriptStep, script, textOf } from '../../../../../dev/model/scripted_model.ts'
import { RANDOM_WALK } from '../../../../../dev/time_limits.ts'
import type { OpencodeAgentRunPayload } from '../../../../base/assistant/chat_stream.ts'
import { delay } from '../../../../base/async.ts'
import { AssistantHome } from '../../../testing/assistant_home.ts'
import { ChatStream, callAssistant } from '../../../testing/chat_client.ts'
import { startCore } from '../../../testing/core_process.ts'

const STOPPED = { ok: false, error: '回答已暂停', resultStatus: 'failed' }
const SERVER_GONE = '溪溪服务连接失败，请稍后重试'

const home = await AssistantHome.create()
const core = await startCore({ appData: home.appData, env: home.env })
afterAll(async () => {
  await core.stop()
  await home.remove()
})

const ask = (steps: ScriptStep[], payload: OpencodeAgentRunPayload = {}) =>
  new ChatStream(core, { userMessage: script(...steps), ...payload })
const stop = (body: OpencodeAgentRunPayload) => callAssistant(core, 'POST /chat/stop', { body })
const openCalls = () => home.model.calls.filter(({ isOpen }) => isOpen)
const lastCall = () => home.model.calls.findLast(({ body }) => body.tools?.length)?.body
const serverPids = () =>
  home.agentProcesses().flatMap(({ pid, command }) => (/^\S+opencode serve/.test(command) ? pid : []))

/** A turn whose model has said something and then never ends. */
async function hang(payload: OpencodeAgentRunPayload = {}): Promise<ChatStream> {
  const turn = ask([{ say: '说到一半', end: 'hang' }], payload)
  await expect.poll(() => turn.text).toBe('说到一半')
  return turn
}

test('the warm-up and a turn that was stopped in advance start no server', async () => {
  const before = serverPids()
  expect(await callAssistant(core, 'GET /runtime/warmup')).toEqual({
    success: true,
    model: 'local/m1',
    reason: 'lazy-runtime',
  })
  expect(await stop({ requestId: 'early' })).toEqual({ success: true, stopped: true, requestId: 'early' })
  expect(await ask([], { requestId: 'early' }).result()).toMatchObject(STOPPED)
  expect(await stop({})).toEqual({ success: true, stopped: false })
  expect(serverPids()).toEqual(before)
})

test.each<[string, ScriptStep]>([
  ['apart', { think: 'let me think', say: '先列个清单。' }],
  ['in its answer', { say: '<think>\nlet me think\n</think>\n\n先列个清单。', pace: 20 }],
])(
  'thinking that the model sends %s, steps and text arrive in order; the result is the last message',
  async (_way, said) => {
    const todos = [{ content: '读笔记', status: 'in_progress', priority: 'high' }]
    const last = '  缩进 😀\n\n'.repeat(500)
    const turn = ask(
      [
        { ...said, tool: 'todowrite', args: { todos } },
        { say: '  缩进 😀\n\n', repeat: 500 },
      ],
      { chatId: 'c1' },
    )
    const result = await turn.result()
    expect(result).toMatchObject({ ok: true, reply: last.trim(), resultStatus: 'completed', model: 'local/m1' })
    expect(turn.text).toBe(`先列个清单。${last}`)
    expect(turn.of('delta').length).toBeGreaterThan(1000)
    const thoughts = turn.of('reasoning').map(({ text }) => text)
    expect(thoughts.at(-1)).toBe('let me think')
    // each piece comes without its outer blanks
    expect(thoughts.filter((text) => !'letmethink'.startsWith(text.replaceAll(' ', '')))).toEqual([])
    const line = '更新待办清单：1 项（1. [进行中] 读笔记）'
    expect(turn.of('toolActivity').at(-1)).toMatchObject({ toolActivity: line, toolActivityKind: 'todo' })
    expect(turn.of('progress').filter(({ kind, message }) => kind === 'step' && message === line)).toHaveLength(1)
    const kinds = new Set(turn.frames.map(({ event }) => event).filter((event) => event !== 'progress'))
    expect([...kinds]).toEqual(['sessionStatus', 'reasoning', 'delta', 'toolActivity', 'result', 'done'])
    expect(turn.frames.at(-1)?.data).toEqual({ requestId: turn.requestId, sessionId: result.sessionId, chatId: 'c1' })
  },
)

test('the next turn remembers the last, with its quotation; sessions are made, listed and read', async () => {
  await ask([]).result()
  const server = serverPids()
  const made = await callAssistant(core, 'POST /sessions', { body: { title: '读书会' } })
  const sessionId = made.success ? made.sessionId : made.error
  await ask([], { sessionId, userMessage: '总结一下', reference: { type: '0', content: '春眠不觉晓' } }).result()
  await ask([], { sessionId, userMessage: '再短一点' }).result()
  const told = lastCall()?.messages.slice(1).map(textOf)
  expect(told).toEqual([expect.stringContaining('总结一下春眠不觉晓'), '好的。', expect.stringContaining('再短一点')])
  const listed = await callAssistant(core, 'GET /sessions', { path: `/sessions?search=${encodeURI('读书')}&limit=0` })
  expect(listed.sessions).toMatchObject([{ id: sessionId, title: '读书会' }])
  const read = await callAssistant(core, 'GET /sessions/:sessionId/messages', {
    path: `/sessions/${sessionId}/messages`,
  })
  expect(read.messages.map(({ content }) => content)).toEqual(['总结一下春眠不觉晓', '好的。', '再短一点', '好的。'])
  const open = (id: string) =>
    callAssistant(core, 'POST /sessions/:sessionId/switch', { path: `/sessions/${id}/switch` })
  expect(await open(sessionId)).toEqual({ success: true, sessionId })
  expect(await open('ses_gone')).toMatchObject({ success: false, error: expect.stringContaining('ses_gone') })
  expect(await open('abc')).toMatchObject({ success: false, error: '会话不存在或不可访问' })
  expect(serverPids()).toEqual(server)
})

test.each<[string, (turn: ChatStream) => Promise<unknown>]>([
  ['its request', ({ requestId }) => stop({ requestId })],
  ['its session', ({ sessionId }) => stop({ sessionId })],
  ['its chat', () => stop({ chatId: 'to-stop' })],
  ['closing the stream', (turn) => turn.close().then(() => vi.waitUntil(() => !openCalls().length))],
])('a stop by %s cuts the model call, and the session answers again at once', async (way, stopIt) => {
  const turn = await hang({ chatId: 'to-stop' })
  await stopIt(turn)
  const next = ask([{ say: '下一个' }], { sessionId: turn.sessionId })
  expect([(await next.result()).reply, next.text]).toEqual(['下一个', '下一个'])
  expect(turn.of('result')).toMatchObject(way === 'closing the stream' ? [] : [STOPPED])
  await expect.poll(openCalls).toEqual([])
})

test('the next turn is not refused when it overtakes the closing of the stream', async () => {
  const { sessionId } = await ask([]).result()
  for (let round = 0; round < 4; round++) {
    const first = await hang({ sessionId })
    const next = ask([{ say: '接着说' }], { sessionId })
    await first.close()
    expect(await next.result()).toMatchObject({ reply: '接着说' })
  }
})

test('a stop ends its turn while the server is frozen, and the session answers when it wakes', async () => {
  const turn = await hang()
  const frozen = serverPids()
  for (const pid of frozen) process.kill(pid, 'SIGSTOP')
  await stop({ requestId: turn.requestId }).finally(() => frozen.map((pid) => process.kill(pid, 'SIGCONT')))
  expect(await turn.result()).toMatchObject(STOPPED)
  expect(await ask([{ say: '醒了' }], { sessionId: turn.sessionId }).result()).toMatchObject({ reply: '醒了' })
})

test("a stop reaches a sub-agent's model call", async () => {
  const prompt = script({ say: '…', end: 'hang' })
  const turn = ask([{ tool: 'task', args: { description: '查资料', subagent_type: 'general', prompt } }])
  await expect.poll(() => openCalls().some(({ headers }) => headers['x-parent-session-id'])).toBe(true)
  await stop({ requestId: turn.requestId })
  expect([await turn.result(), turn.text]).toMatchObject([STOPPED, ''])
  await expect.poll(openCalls).toEqual([])
})

test('a running turn beats, and is disturbed neither by a second one, a late stop nor other chats', async () => {
  const first = ask([])
  const { sessionId } = await first.result()
  const waiting = ask([{ end: 'hang' }], { sessionId })
  await expect.poll(() => waiting.of('sessionStatus')).not.toEqual([])
  expect((await ask([], { sessionId }).result()).error).toBe('上一条请求仍在处理中，请稍后再试。')
  await stop({ requestId: first.requestId, sessionId })
  const other = await ask([{ say: '另一个' }], { selectedModel: 'local/m2' }).result()
  expect([other.reply, other.model, lastCall()?.model]).toEqual(['另一个', 'local/m2', 'm2'])
  await expect.poll(() => waiting.of('progress')[0]).toMatchObject({ kind: 'heartbeat', message: '处理中' })
  expect([waiting.of('result'), openCalls().map(({ body }) => body.model)]).toEqual([[], ['m1']])
  await stop({ sessionId })
})

test.each<[string, ScriptStep[], OpencodeAgentRunPayload, object]>([
  ['a model that refuses', [{ fail: 400 }], {}, { ok: false, error: expect.stringContaining('scripted failure 400') }],
  ['a model that says nothing', [{}], {}, { ok: false, error: '模型未返回可展示的回复，请检查模型配置或稍后重试。' }],
  ['an empty message', [], { userMessage: ' ' }, { ok: false, error: 'Message is empty and cannot be sent.' }],
  ['a lost session', [], { sessionId: 'ses_gone' }, { ok: true, reply: '好的。' }],
  ['work without a word', [{ tool: 'todowrite', args: { todos: [] } }, {}, {}], {}, { resultStatus: 'indeterminate' }],
])('%s ends its turn and not the next', async (_case, steps, payload, outcome) => {
  const result = await ask(steps, payload).result()
  expect(result).toMatchObject(outcome)
  expect((await ask([{ say: '照常' }], { sessionId: result.sessionId }).result()).reply).toBe('照常')
})

test('when a model call breaks off and is repeated, its first half is taken back', async () => {
  const turn = ask([
    { say: '先查一下。', tool: 'todowrite', args: { todos: [] } },
    { say: '完整的一句话。', firstTry: { say: '完整的', end: 'cut' } },
  ])
  expect([(await turn.result()).reply, turn.text]).toEqual(['完整的一句话。', '先查一下。完整的一句话。'])
  expect(turn.of('sessionStatus')).toContainEqual(
    expect.objectContaining({ type: 'retry', attempt: 1, message: 'Connection reset by server' }),
  )
})

test('when the repeated call fails for good, its first half stays', async () => {
  // A connection that breaks at once takes along what nobody has read yet.
  const outcome = await ask([{ fail: 400, firstTry: { say: '有四座，', pace: 500, end: 'cut' } }]).result()
  expect(outcome).toMatchObject({
    ok: false,
    reply: '有四座，',
    error: expect.stringContaining('scripted failure 400'),
  })
})

test('a compaction shows as progress, and its summary is no part of the reply', async () => {
  const turn = ask([{ tool: 'todowrite', args: { todos: [] }, promptTokens: 5_000_000 }])
  expect([(await turn.result()).reply, turn.text]).toEqual(['好的。', '好的。'])
  const stages = turn.of('progress').flatMap(({ eventKey }) => eventKey ?? [])
  expect(stages).toEqual(['create', 'process', 'replay', 'done'].map((stage) => `compaction:${stage}`))
})

test('a conversation that the model finds too long is compacted once, not for ever', async () => {
  const tooLong: ScriptStep = { fail: 400, failText: 'prompt is too long' }
  const { sessionId } = await ask([]).result()
  expect((await ask([{ say: '装下了', firstTry: tooLong }], { sessionId }).result()).reply).toBe('装下了')
  expect(await ask([tooLong], { sessionId }).result()).toMatchObject({ ok: false })
})

test('switching off ends the turns and the server, and refuses new turns', async () => {
  const file = join(core.folders.cacheRoot, 'config', 'mentra_vidi_feature_config.json')
  onTestFinished(() => home.writeFile(file, '{}'))
  const running = await Promise.all([hang(), hang()])
  await home.writeFile(file, '{"enabled":false}')
  core.send('mentra_vidi_stop_runtime', { reason: 'feature-disabled' })
  for (const turn of [...running, ask([])]) expect((await turn.result()).error).toBe('溪溪Tessary已关闭')
  expect((await callAssistant(core, 'GET /sessions')).success).toBe(false)
  await expect.poll(() => home.agentProcesses()).toEqual([])
})

test(
  'random turns, stops, failures and a killed server: each turn ends once, with its own text',
  RANDOM_WALK,
  async () => {
    const seed = Number(process.env.SEED ?? Math.floor(Math.random() * 1e9))
    const rounds = Number(process.env.ROUNDS ?? 1)
    console.log(`SEED=${seed}`)
    const chats = [0, 1, 2].map((chat) => ({ random: new Random(seed + chat), sessionId: '' }))
    let turns = 0

    async function play(chat: (typeof chats)[number], action: string, mayLoseServer = false) {
      const { random } = chat
      const [say, repeat] = [`<${++turns}>`, 1 + random.below(300)]
      const isStopped = action === 'stop'
      const step: ScriptStep = action === 'fail' ? { fail: 400 } : { say, repeat }
      const turn = ask([isStopped && random.below(2) ? { ...step, end: 'hang' } : step], { sessionId: chat.sessionId })
      if (isStopped) await delay(random.below(random.pick([20, 600]))).then(() => stop({ requestId: turn.requestId }))
      const { ok, reply, error, sessionId } = await turn.result()
      chat.sessionId = sessionId ?? chat.sessionId
      const whole = action === 'fail' ? '' : say.repeat(repeat)
      const errors = [
        action === 'fail' && 'scripted failure 400',
        isStopped && STOPPED.error,
        mayLoseServer && SERVER_GONE,
      ]
      expect(turn.text, `SEED=${seed}`).toBe(ok ? whole : whole.slice(0, turn.text.length))
      expect(ok ? [whole] : errors, `SEED=${seed}`).toContainEqual(ok ? reply : error)
    }

    const playAll = (count: number, mayLoseServer = false) =>
      Promise.all(
        chats.map(async (chat) => {
          for (let turn = 0; turn < count; turn++)
            await play(chat, chat.random.pick(['answer', 'answer', 'stop', 'stop', 'fail']), mayLoseServer)
        }),
      )
    for (let round = 0; round < rounds; round++) {
      await playAll(6)
      const victim = await hang()
      const playing = playAll(1, true)
      await delay(new Random(seed + round).below(300))
      for (const pid of serverPids()) process.kill(pid, 'SIGKILL')
      expect((await victim.result()).error).toBe(SERVER_GONE)
      await playing
      await Promise.all(chats.map((chat) => play(chat, 'answer')))
    }
    await expect.poll(openCalls).toEqual([])
    for (const { sessionId } of chats) expect((await stop({ sessionId })).stopped).toBe(false)
  },
)
