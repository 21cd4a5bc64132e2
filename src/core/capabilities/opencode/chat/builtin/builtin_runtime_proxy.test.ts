/** The proxy between a plain client and a cloud that writes exactly the given bytes. */
import type { ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { json } from 'node:stream/consumers'
import { expect, test } from 'vitest'
import { delay } from '../../../../../base/async.ts'
import { openBuiltinProxy } from '../../../../testing/builtin_proxy.ts'
import { serveOnLoopback } from '../../../../testing/loopback_server.ts'
import { extractTextFromOpenAiLikePayload, parseSseEventChunks, readSseBlocks } from './builtin_sse_transport.ts'

type Answer = (response: ServerResponse) => unknown

const DONE = 'data: [DONE]\n\n'
const LOST = '模型服务连接中断，回复未完整生成，请重试。'
const event = (payload: object) => `data: ${JSON.stringify(payload)}\n\n`
const say = (content: string) => event({ choices: [{ delta: { content } }] })
const begin = (response: ServerResponse) => response.writeHead(200, { 'content-type': 'text/event-stream' })
const streams =
  (text: string): Answer =>
  (response) =>
    begin(response).end(text)
const breaksAfter =
  (text: string): Answer =>
  (response) =>
    begin(response).write(text, () => response.destroy())
const answers =
  (status: number, text: string): Answer =>
  (response) =>
    response.writeHead(status).end(text)

/** The cloud gives the answers in turn, and the last one from then on. */
async function open(...script: Answer[]) {
  const calls: { url?: string; body: unknown; response: ServerResponse }[] = []
  const cloud = await serveOnLoopback((request, response) => {
    void json(request).then((body) => {
      calls.push({ url: request.url, body, response })
      ;(script[calls.length - 1] ?? script.at(-1))?.(response)
    })
  })
  const { url, headers: own, stop, ...told } = await openBuiltinProxy(cloud)
  const call = ({ headers = {}, ...init }: Omit<RequestInit, 'headers'> & { headers?: Record<string, string> } = {}) =>
    fetch(url, {
      method: 'POST',
      body: '{"model":"builtin_sse/glm","messages":[]}',
      headers: { ...own, ...headers },
      ...init,
    })
  return { call, calls, stop, ...told }
}

/** The text that the agent server reads, with "■" for a stop chunk and "¶" for the end marker. */
async function heard(response: Promise<Response>): Promise<string> {
  const read = (data: string) =>
    data === '[DONE]' ? '¶' : data.includes('"stop"') ? '■' : extractTextFromOpenAiLikePayload(JSON.parse(data))
  return parseSseEventChunks(await (await response).text())
    .map(read)
    .join('')
}

test('a call without the secret, from a web page or without a model reaches no cloud', async () => {
  const { call, calls } = await open(streams(DONE))
  const refused = [
    call({ headers: { authorization: '' } }),
    call({ headers: { authorization: 'Bearer guess' } }),
    call({ headers: { origin: 'https://evil.example' } }),
    call({ method: 'GET', body: null }),
    call({ body: '{' }),
    call({ body: '{"model":"a/"}' }),
  ]
  expect((await Promise.all(refused)).map(({ status }) => status)).toEqual([401, 401, 401, 404, 400, 400])
  expect(calls).toEqual([])
})

test("each block passes unchanged as it arrives, and a sub-agent's call belongs to its parent's chat", async () => {
  const first = `: ping\n\n${event({ choices: [{ delta: { tool_calls: [{ function: { name: 'read' } }] } }] })}`
  const { call, calls } = await open((response) => begin(response).write(first))
  const messages = [{ role: 'user', content: [{ type: 'image_url', image_url: { url: 'data:image/png;base64,AA' } }] }]
  const headers = { 'x-session-affinity': 'child', 'x-parent-session-id': 'ses1' }
  const { body } = await call({ body: JSON.stringify({ model: 'builtin_sse/glm', messages }), headers })
  let text = ''
  const reading = Readable.from(body ?? []).forEach((piece: Uint8Array) => void (text += Buffer.from(piece).toString()))
  await expect.poll(() => text).toBe(first)
  calls[0]?.response.end('data: {broken\n\ndata: [DONE]')
  await reading
  expect(text).toBe(`${first}data: {broken\n\n${DONE}`)
  expect(calls).toMatchObject([
    { url: expect.stringMatching(/chatId=c1&.*uid=m1&sign=/), body: { model: 'glm', messages } },
  ])
})

test('a long Chinese answer reaches a reader that falls behind', async () => {
  const blocks = Array<Buffer>(50_000).fill(Buffer.from(say('墨'.repeat(40))))
  blocks.push(Buffer.from(event({ choices: [{ finish_reason: 'stop' }] }) + DONE))
  const { call } = await open((response) => Readable.from(blocks).pipe(begin(response)))
  let bytes = 0
  for await (const piece of (await call()).body ?? []) {
    if (!bytes) await delay(1500)
    bytes += piece.length
  }
  expect(bytes).toBe(Buffer.concat(blocks).length)
})

test('characters and line ends survive a cut after any byte', async () => {
  const bytes = [...Buffer.from('data: 汉😀\r\ndata: b\r\n\r\ndata: c\r\n')].map((byte) => Uint8Array.of(byte))
  expect((await Readable.from(readSseBlocks(Readable.from(bytes))).toArray()).flat()).toEqual([
    'data: 汉😀\ndata: b',
    'data: c',
  ])
})

const NO_TOKENS = { code: 1001, msg: '失败', data: { content: '额度已用完' } }
test.each<[string, Answer, string, string?]>([
  ['a business error in the stream', streams(say('好') + event(NO_TOKENS)), '好额度已用完■¶', '额度已用完'],
  ['a business error before the end marker', streams(event(NO_TOKENS) + DONE), '额度已用完■¶', '额度已用完'],
  ['a business error as plain JSON', answers(200, '{"status":"2","msg":"内容不合规"}'), '内容不合规■¶', '内容不合规'],
  ['a whole reply as plain JSON', answers(200, '{"choices":[{"message":{"content":"你好"}}]}'), '你好■¶'],
  ['an empty stream', streams(''), '内置模型响应为空，请稍后重试。■¶'],
  ['a break after the last chunk', breaksAfter(say('完') + event({ choices: [{ finish_reason: 'stop' }] })), '完■'],
])('%s is an answer, and the turn knows a refusal, as does whoever follows', async (_case, answer, text, refusal) => {
  const { call, calls, refusals, pieces } = await open(answer)
  const told = refusal ? [refusal] : []
  expect([await heard(call()), calls.length, refusals]).toEqual([text, 1, told])
  expect(pieces.filter((piece) => piece === refusal)).toEqual(told)
})

test.each([
  ['breaks', breaksAfter(`${say('前半')}data: {"cho`)],
  ['ends without a finish reason', streams(say('前半'))],
])('a stream that %s is continued visibly from its last whole block', async (_case, first) => {
  const { call, calls, lines, failures } = await open(first, streams(say('后半') + DONE))
  expect(await heard(call())).toBe('前半后半■¶')
  expect(calls[1]?.body).toMatchObject({ messages: [{ role: 'assistant', content: '前半' }, { role: 'user' }] })
  expect([lines, failures]).toEqual([['模型连接中断，正在重试'], []])
})

test.each([
  ['a second break', say('半'), 2],
  ['a break inside a tool call', event({ choices: [{ delta: { tool_calls: [{ index: 0 }] } }] }), 1],
])('%s fails the prompt', async (_case, sent, count) => {
  const { call, calls, failures } = await open(breaksAfter(sent))
  expect(await heard(call())).not.toContain('¶')
  expect([failures, calls.length]).toEqual([[LOST], count])
})

test.each<[number, string, Answer]>([
  [502, '模型服务暂时异常，请稍后重试。', answers(200, '<html><body>请登录无线网络')],
  [502, '模型服务网关异常，请稍后重试。', answers(502, '')],
  [502, '坏了', answers(500, '{"message":"坏了"}')],
  [429, '太快了', answers(429, '{"error":{"message":"太快了"}}')],
  [403, '签名错误', answers(403, '{"code":403,"msg":"签名错误"}')],
  [502, 'fetch failed', (response) => response.destroy()],
])('a failure before the stream is answered %i "%s"', async (status, message, answer) => {
  const { call, lines } = await open(answer)
  const response = await call()
  expect([response.status, await response.json()]).toMatchObject([status, { error: { message } }])
  expect(lines).toEqual(status === 403 ? [] : ['模型服务超时，正在重试'])
})

test("a turn's seventh failure in a row ends it; a stream and other callers' failures do not count", async () => {
  const down = answers(503, '')
  const { call, failures } = await open(down, streams(DONE), down)
  const statuses: number[] = []
  for (const session of ['ses1', 'ses1', 'other', ...Array<string>(7).fill('ses1')])
    statuses.push((await call({ headers: { 'x-session-affinity': session } })).status)
  expect(statuses).toEqual([503, 200, 503, 503, 503, 503, 503, 503, 503, 400])
  expect(failures).toEqual(['模型服务暂时不可用，请稍后重试。'])
})

test.each([
  ['a stop', 'silent'],
  ['a stop', 'streaming'],
  ['an agent server that goes away', 'streaming'],
])('%s cancels a %s cloud call', async (cause, state) => {
  const { call, calls, lines, stop } = await open((response) => state === 'silent' || begin(response).write(say('半')))
  const caller = new AbortController()
  const response = call({ signal: caller.signal })
  const outcome = heard(response).catch(() => 'broken')
  await expect.poll(() => calls).toHaveLength(1)
  if (state === 'streaming') await response
  if (cause === 'a stop') stop.abort()
  else caller.abort()
  await expect.poll(() => calls[0]?.response.destroyed).toBe(true)
  expect([await outcome, lines]).toEqual(['broken', []])
})
