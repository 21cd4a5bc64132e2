import { expect, test } from 'vitest'
import { readChatEventStream } from './chat_event_stream.ts'

const frame = (event: string, data: object) => `event: ${event}\ndata: ${JSON.stringify(data)}\n\n`

async function read(text: string, chunkBytes: number) {
  const bytes = new TextEncoder().encode(text)
  const body = new ReadableStream<Uint8Array>({
    start(controller) {
      for (let at = 0; at < bytes.length; at += chunkBytes) controller.enqueue(bytes.slice(at, at + chunkBytes))
      controller.close()
    },
  })
  const pieces: string[] = []
  const result = await readChatEventStream(body, ({ event, data }) => event === 'delta' && pieces.push(data.delta))
  return { pieces, result }
}

test.each([1, 2, 7, 1000])('chunks of %i bytes lose no frame and break no character', async (size) => {
  const pieces = ['廊桥😀', '\n\n', ' 雨']
  const text =
    pieces.map((delta) => frame('delta', { delta })).join('') + frame('done', {}) + frame('result', { ok: true })
  expect(await read(text.trimEnd(), size)).toEqual({ pieces, result: { ok: true } })
})

test.each([
  [frame('done', {}), '响应为空'],
  [frame('error', { error: '<html><title>504 Gateway Time-out</title>' }), '模型服务响应超时，请稍后重试。'],
  [frame('error', { error: '{"error":{"message":"502 Bad Gateway nginx"}}' }), '模型服务网关异常，请稍后重试。'],
  [frame('error', { error: '积分不足' }), '积分不足'],
])('a stream without a result fails in words (%#)', async (text, error) => {
  expect((await read(text, 64)).result).toEqual({ ok: false, error })
})

test('an answer that arrives faster than it can be read leaves time for keys', async () => {
  const bytes = new TextEncoder().encode(frame('delta', { delta: '桥' }))
  let left = 20
  const body = new ReadableStream<Uint8Array>({
    pull: (controller) => (left-- ? controller.enqueue(bytes) : controller.close()),
  })
  let areKeysHeard = false
  setTimeout(() => (areKeysHeard = true))
  const heard: boolean[] = []
  await readChatEventStream(body, () => {
    for (const end = performance.now() + 3; performance.now() < end;);
    heard.push(areKeysHeard)
  })
  expect(heard).toHaveLength(20)
  expect(heard.at(-1)).toBe(true)
})
