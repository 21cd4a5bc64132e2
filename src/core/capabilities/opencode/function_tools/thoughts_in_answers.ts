/**
 * Some model servers, mostly local ones, leave a model's thoughts in its answer: `<think>…</think>` at the beginning.
 * Here they move to where other servers send them, before the agent server sees them, so whatever reads its messages
 * finds thoughts and answer apart. The model server gets them back as it has sent them: some refuse the other form, and
 * some models need their thoughts to go on.
 */
import { fieldsOf } from '../../../../base/is_record.ts'
import { listOf, parseJson, textOf } from '../../../../base/read_values.ts'

const OPENING = '<think>'
const CLOSING = '</think>'
/** The closing tag may go on in the next piece. */
const POSSIBLE_END = /\s*(?:<[/a-z]*)?$/
/** Begins the thoughts that were moved. Nobody sees it, and trimming removes it. */
const MOVED = '\uFEFF'

export function separateThoughts(send: typeof fetch): typeof fetch {
  const separated = async (input: string | URL | Request, init?: RequestInit) => {
    const address = input instanceof Request ? input.url : input.toString()
    if (init?.method !== 'POST' || !/\/chat\/completions(?:\?|$)/.test(address)) return send(input, init)
    const { body } = init
    const response = await send(input, typeof body === 'string' ? { ...init, body: withThoughtsBack(body) } : init)
    if (!response.ok || !response.body) return response
    const { status, statusText, headers } = response
    const answer = response.body
      .pipeThrough(new TextDecoderStream())
      .pipeThrough(thoughtSeparator())
      .pipeThrough(new TextEncoderStream())
    return new Response(answer, { status, statusText, headers })
  }
  return Object.assign(separated, send)
}

function withThoughtsBack(body: string): string {
  if (!body.includes(MOVED)) return body
  const request = fieldsOf(parseJson(body))
  const messages = listOf(request.messages).map((message) => {
    const { reasoning_content, ...others } = fieldsOf(message)
    const thoughts = textOf(reasoning_content)
    if (!thoughts.startsWith(MOVED)) return message
    return { ...others, content: `${OPENING}\n${thoughts.trim()}\n${CLOSING}\n\n${textOf(others.content)}` }
  })
  return JSON.stringify({ ...request, messages })
}

/** Takes one answer's event stream in pieces of any length. What follows the thoughts passes unchanged. */
function thoughtSeparator(): TransformStream<string, string> {
  const answer = new AnswerText()
  let rest = ''
  return new TransformStream({
    transform(piece, controller) {
      const lines = (rest + piece).split('\n')
      rest = lines.pop() ?? ''
      controller.enqueue(lines.map((line) => `${translate(line, answer)}\n`).join(''))
    },
    flush: (controller) => controller.enqueue(translate(rest, answer)),
  })
}

function translate(line: string, answer: AnswerText): string {
  if (answer.state === 'answer' || !line.startsWith('data:')) return line
  const payload = fieldsOf(parseJson(line.slice('data:'.length)))
  const choice = fieldsOf(listOf(payload.choices)[0])
  const delta = fieldsOf(choice.delta)
  const said = textOf(delta.content)
  // A server that tells thoughts and answer apart leaves no thoughts in the answer.
  if (delta.reasoning_content || delta.reasoning) answer.state = 'answer'
  const isLast = !!choice.finish_reason || listOf(delta.tool_calls).length > 0
  const { thoughts, content } = answer.take(said, isLast)
  if (!thoughts && content === said) return line
  const separated = { ...delta, content, ...(thoughts && { reasoning_content: thoughts }) }
  return `data: ${JSON.stringify({ ...payload, choices: [{ ...choice, delta: separated }] })}`
}

class AnswerText {
  state: 'start' | 'thoughts' | 'after-thoughts' | 'answer' = 'start'
  /** May yet turn out to be a tag, or the space around one. */
  private held = ''
  private hasThoughts = false

  /** `isLast`: nothing that is held can become a tag any more. */
  take(piece: string, isLast: boolean): { thoughts: string; content: string } {
    let text = this.held + piece
    let thoughts = ''
    this.held = ''
    if (this.state === 'start') {
      const start = text.trimStart()
      if (start.startsWith(OPENING)) {
        this.state = 'thoughts'
        text = start.slice(OPENING.length)
      } else if (isLast || !OPENING.startsWith(start)) this.state = 'answer'
    }
    if (this.state === 'thoughts') {
      const [before = '', ...after] = text.split(CLOSING)
      const end = after.length || isLast ? before.trimEnd().length : before.search(POSSIBLE_END)
      thoughts = before.slice(0, end)
      if (thoughts && !this.hasThoughts) thoughts = MOVED + thoughts.trimStart()
      this.hasThoughts ||= !!thoughts
      if (after.length) this.state = 'after-thoughts'
      text = after.length ? after.join(CLOSING) : before.slice(end)
    }
    if (this.state === 'after-thoughts') {
      text = text.trimStart()
      if (text) this.state = 'answer'
    }
    if (this.state === 'answer') return { thoughts, content: text }
    this.held = text
    return { thoughts, content: '' }
  }
}
