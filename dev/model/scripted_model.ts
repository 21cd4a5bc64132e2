/**
 * A model that speaks the OpenAI chat protocol on loopback and does what the last user message tells it to:
 *
 *     script({ tool: 'strivo_note_read', args: { id: '7' } }, { think: '…', say: '读完了' })
 *
 * Each step answers one model call of the turn, also those in which the program asks for a better answer. After the last
 * step, or without a script, it says `DEFAULT_REPLY`.
 */
import { once } from 'node:events'
import { type IncomingHttpHeaders, type ServerResponse, createServer } from 'node:http'
import { json } from 'node:stream/consumers'
import { delay } from '../../src/base/async.ts'

export const DEFAULT_REPLY = '好的。'

export interface ScriptStep {
  readonly think?: string
  readonly say?: string
  /** Says it this many times, for long answers from a short script. */
  readonly repeat?: number
  /** Characters per piece of the stream; 4 by default. */
  readonly pieceLength?: number
  /** Waits this long after each piece of what it says, in ms. */
  readonly pace?: number
  readonly tool?: string
  readonly args?: object
  /** Further calls in the same answer, which the agent runs at the same time. */
  readonly besides?: readonly { readonly tool: string; readonly args: object }[]
  /** After what it says, the answer never ends ("hang"), its connection breaks ("cut") or its limit is reached ("full") or a piece is malformed. */
  readonly end?: 'hang' | 'cut' | 'full' | 'malformed'
  /** Answers with this HTTP status. The agent server repeats a call after 429 and 5xx. */
  readonly fail?: number
  /** The text of that failure. */
  readonly failText?: string
  /** Takes this step's place when it is asked for the first time in this process. */
  readonly firstTry?: ScriptStep
  /** The size of the conversation that the model reports. Above the model's limit, the agent server compacts it. */
  readonly promptTokens?: number
}

export interface ChatRequest {
  readonly model: string
  readonly messages: readonly {
    role: string
    content?: string | readonly { text?: string; image_url?: { url: string } }[] | null
  }[]
  readonly max_tokens?: number
  readonly tools?: readonly { function: { name: string; description: string; parameters: Record<string, unknown> } }[]
}

export interface ModelCall {
  readonly headers: IncomingHttpHeaders
  readonly body: ChatRequest
  /** By `performance.now()`. */
  readonly receivedAt: number
  /** False once the answer has ended or the caller has gone. */
  isOpen: boolean
}

export interface ScriptedModel {
  /** A provider's `baseUrl`. */
  readonly url: string
  readonly calls: readonly ModelCall[]
  close(): Promise<void>
}

/** Encoded, so that it survives inside any prompt and inside another script. */
export const script = (...steps: ScriptStep[]): string =>
  `[[script ${Buffer.from(JSON.stringify(steps)).toString('hex')}]]`

export const textOf = ({ content }: ChatRequest['messages'][number]): string =>
  typeof content === 'string' ? content : (content ?? []).map((part) => part.text ?? '').join('\n')

/** As data URLs. */
export const picturesOf = ({ content }: ChatRequest['messages'][number]): string[] =>
  typeof content === 'string' ? [] : (content ?? []).flatMap(({ image_url: picture }) => picture?.url ?? [])

export async function startScriptedModel(): Promise<ScriptedModel> {
  const calls: ModelCall[] = []
  const server = createServer((request, response) => {
    json(request)
      .then((body) => {
        const call: ModelCall = {
          headers: request.headers,
          body: body as ChatRequest,
          receivedAt: performance.now(),
          isOpen: true,
        }
        calls.push(call)
        response.on('close', () => (call.isOpen = false))
        return answerScripted(call.body, response)
      })
      .catch(() => response.writeHead(400).end())
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()
  if (typeof address !== 'object' || !address) throw new Error('no port')
  return {
    url: `http://127.0.0.1:${address.port}/v1`,
    calls,
    async close() {
      server.close().closeAllConnections()
      await once(server, 'close')
    },
  }
}

let toolCalls = 0
const triedSteps = new Set<string>()

/** Answers one chat request as an event stream. */
export async function answerScripted(request: ChatRequest, response: ServerResponse): Promise<void> {
  const planned = currentStep(request)
  const step = planned.firstTry && !triedSteps.has(JSON.stringify(planned)) ? planned.firstTry : planned
  if (planned.firstTry) triedSteps.add(JSON.stringify(planned))
  const {
    think = '',
    say = '',
    repeat = 1,
    pieceLength = 4,
    tool,
    args = {},
    besides = [],
    end,
    fail,
    promptTokens = 10,
  } = step
  if (fail) {
    const error = { message: step.failText ?? `scripted failure ${fail}`, type: 'upstream_error', code: fail }
    return void response.writeHead(fail, { 'content-type': 'application/json' }).end(JSON.stringify({ error }))
  }
  response.writeHead(200, { 'content-type': 'text/event-stream' })
  const send = (delta: object, finish_reason: string | null = null, usage?: object) => {
    const choices = [{ index: 0, delta, finish_reason }]
    const chunk = { id: 'scripted', object: 'chat.completion.chunk', created: 1, model: request.model, choices, usage }
    response.write(`data: ${JSON.stringify(chunk)}\n\n`)
  }
  const piecesOf = (text: string) => text.match(new RegExp(`.{1,${pieceLength}}`, 'gsu')) ?? []
  send({ role: 'assistant', content: '' })
  for (const piece of piecesOf(think)) send({ reasoning_content: piece })
  for (const piece of piecesOf(say.repeat(repeat))) {
    send({ content: piece })
    if (step.pace) await delay(step.pace)
  }
  if (end === 'malformed') response.end('data: {"choices":7}\n\n')
  if (end === 'cut') response.write('\n', () => response.destroy())
  if (end && end !== 'full') return
  for (const [index, one] of (tool ? [{ tool, args }, ...besides] : []).entries()) {
    const written = JSON.stringify(one.args)
    const call = { name: one.tool, arguments: end === 'full' ? written.slice(0, -2) : written }
    send({ tool_calls: [{ index, id: `call_${++toolCalls}`, type: 'function', function: call }] })
  }
  send({}, end === 'full' ? 'length' : tool ? 'tool_calls' : 'stop', {
    prompt_tokens: promptTokens,
    completion_tokens: 5,
    total_tokens: promptTokens + 5,
  })
  response.end('data: [DONE]\n\n')
}

/** Not one that the program quotes from earlier in the chat. */
export const scriptIn = (prompt: string): string | undefined =>
  [...prompt.replace(/^近期对话上下文：\n[^]*?^附件：$/m, '').matchAll(/\[\[script ([\da-f]+)\]\]/g)].at(-1)?.[1]

/** The agent server sends the pictures that a tool has read in a message of their own. */
const TOOL_MEDIA = 'Attached media from tool result:'
/** How the program's own prompts begin, with which it has an answer corrected or finished. */
const CORRECTION = /^(?:你刚才已经执行过这个请求|上一条候选|上一条回答达到|强制工具)/

/** The user's last message, and how often the program was not content with the answer. */
export function findQuestion(messages: ChatRequest['messages']): { place: number; corrections: string[] } {
  const isMedia = (message: ChatRequest['messages'][number]) => textOf(message).startsWith(TOOL_MEDIA)
  const isOwn = (message: ChatRequest['messages'][number]) => CORRECTION.test(textOf(message)) || isMedia(message)
  const place = messages.findLastIndex((message) => message.role === 'user' && !isOwn(message))
  const later = messages.slice(place + 1).filter((message) => message.role === 'user' && !isMedia(message))
  return { place, corrections: later.map(textOf) }
}

function currentStep({ messages, tools }: ChatRequest): ScriptStep {
  // A request without tools asks for the session's title.
  if (!tools?.length) return { say: '对话' }
  const { place, corrections } = findQuestion(messages)
  const user = messages[place]
  const encoded = user && scriptIn(textOf(user))
  const steps = encoded ? (JSON.parse(Buffer.from(encoded, 'hex').toString()) as ScriptStep[]) : []
  const count = (wanted: string) => messages.slice(place).filter(({ role }) => role === wanted).length
  // An answer without text is no longer among the messages of the next call.
  const at = corrections.length ? count('tool') + corrections.length : count('assistant')
  return steps[at] ?? { say: DEFAULT_REPLY }
}
