import { expect, test } from 'vitest'
import { separateThoughts } from './thoughts_in_answers.ts'

interface Delta {
  content?: string
  reasoning_content?: string
}

/** What the agent server gets of an answer, as the next request's message; and that as the model server gets it. */
async function exchange(deltas: readonly Delta[]) {
  const events = [...deltas.map((delta) => ({ delta })), { delta: {}, finish_reason: 'stop' }]
  const sent = events.map((choice) => `data: ${JSON.stringify({ choices: [choice] })}\n\n`).join('')
  const bytes = Buffer.from(`${sent}data: [DONE]\n\n`)
  const cut = Array.from({ length: Math.ceil(bytes.length / 50) }, (_, at) => bytes.subarray(at * 50, at * 50 + 50))
  let request = ''
  const ask = separateThoughts(async (_url, init) => {
    request = typeof init?.body === 'string' ? init.body : ''
    return new Response(ReadableStream.from(cut))
  })
  const post = (messages: object[]) =>
    ask('http://a/v1/chat/completions', { method: 'POST', body: JSON.stringify({ messages }) })
  const lines = (await (await post([])).text()).split('\n\n').filter((line) => line.includes('{'))
  const got = lines.map((line) => (JSON.parse(line.slice(5)) as { choices: [{ delta: Delta }] }).choices[0].delta)
  const joined = (name: keyof Delta) => got.map((delta) => delta[name] ?? '').join('')
  const message = { content: joined('content'), reasoning_content: joined('reasoning_content') }
  await post([message])
  return { message, returned: (JSON.parse(request) as { messages: Delta[] }).messages[0] }
}

test.each([
  ['<think>\n想 a < b\n\n再想</thin>\n</think>\n\n答案', '想 a < b\n\n再想</thin>', '答案'],
  ['\n<think>想</think>答<think>案</think>', '想', '答<think>案</think>'],
  ['<think>\n\n</think>\n\n答案', '', '答案'],
  ['<think>\n想到一半 </th', '想到一半 </th', ''],
  ['  用 `<think>想</think>`', '', '  用 `<think>想</think>`'],
  ['<thin', '', '<thin'],
])('of the answer %j, the thoughts are %j', async (said, thoughts, content) => {
  for (const length of [1, 3, 100]) {
    const pieces = said.match(new RegExp(`.{1,${length}}`, 'gs')) ?? []
    const { message, returned } = await exchange(pieces.map((piece) => ({ content: piece })))
    expect([message.reasoning_content.trim(), message.content]).toEqual([thoughts, content])
    const own = thoughts ? { content: `<think>\n${thoughts}\n</think>\n\n${content}` } : message
    expect(returned).toEqual(own)
  }
})

test('a server that sends thoughts apart gets and gives each message unchanged', async () => {
  const message = { content: '<think> 是标签', reasoning_content: '想' }
  expect(await exchange([{ reasoning_content: '想' }, { content: message.content }])).toEqual({
    message,
    returned: message,
  })
})
