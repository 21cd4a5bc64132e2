/** Talks to a test core's assistant as the chat page does. */
import type { AssistantRoute, AssistantRoutes } from '../../base/assistant/assistant_routes.ts'
import type {
  ChatFrames,
  ChatSseFrame,
  OpencodeAgentRunPayload,
  OpencodeAgentRunResult,
  TurnIds,
} from '../../base/assistant/chat_stream.ts'
import type { CoreProcess } from './core_process.ts'

const JSON_HEADERS = { 'Content-Type': 'application/json' }

/** The `data` of a route's answer. `path` is the route's own with its parameters or a query filled in. */
export async function callAssistant<R extends AssistantRoute>(
  core: CoreProcess,
  route: R,
  { body, path }: { body?: AssistantRoutes[R]['params']; path?: string } = {},
): Promise<AssistantRoutes[R]['data']> {
  const [method, pattern] = route.split(' ')
  const init = { method, ...(body ? { headers: JSON_HEADERS, body: JSON.stringify(body) } : {}) }
  const response = await core.request(`/opencode${path ?? pattern}`, init)
  return ((await response.json()) as { data: AssistantRoutes[R]['data'] }).data
}

/** One turn, read as it arrives. */
export class ChatStream {
  readonly requestId: string
  readonly frames: ChatSseFrame[] = []
  /** Fulfilled at the end of the stream, however it came. */
  readonly ended: Promise<void>
  onFrame?: (frame: ChatSseFrame) => void
  private readonly reader: Promise<ReadableStreamDefaultReader<string> | undefined>

  constructor(core: CoreProcess, payload: OpencodeAgentRunPayload) {
    this.requestId = payload.requestId ?? crypto.randomUUID()
    const body = JSON.stringify({ ...payload, requestId: this.requestId })
    this.reader = core
      .request('/opencode/chat/stream', { method: 'POST', headers: JSON_HEADERS, body })
      .then((response) => response.body?.pipeThrough(new TextDecoderStream()).getReader())
    this.ended = this.read().catch(() => undefined) // the missing "done" tells of a broken stream
  }

  /** The pieces so far, joined. */
  get text(): string {
    return this.of('delta').reduce((text, { delta, replaceContent }) => (replaceContent ? delta : text + delta), '')
  }

  get sessionId(): string | undefined {
    return this.frames.at(-1)?.data.sessionId
  }

  of<E extends keyof ChatFrames>(event: E): (TurnIds & ChatFrames[E])[] {
    return this.frames.flatMap((frame) => (frame.event === event ? [frame.data as TurnIds & ChatFrames[E]] : []))
  }

  /** Fails unless the stream ends with exactly one result and one "done". */
  async result(): Promise<OpencodeAgentRunResult> {
    await this.ended
    const events = this.frames.map(({ event }) => event)
    const ending = events.slice(events.findIndex((event) => ['result', 'error', 'done'].includes(event))).join()
    const [result] = this.of('result')
    if (!result || ending !== 'result,done') throw new Error(`the stream ended with: ${ending}`)
    return result
  }

  async close(): Promise<void> {
    await (await this.reader)?.cancel()
  }

  private async read(): Promise<void> {
    const reader = await this.reader
    let rest = ''
    for (let piece = await reader?.read(); piece && !piece.done; piece = await reader?.read()) {
      const blocks = (rest + piece.value).split('\n\n')
      rest = blocks.pop() ?? ''
      for (const block of blocks) {
        const [, event, data = ''] = /^event: (\w+)\ndata: ([^\n]*)$/.exec(block) ?? []
        const frame = { event, data: JSON.parse(data) as unknown } as ChatSseFrame
        this.frames.push(frame)
        this.onFrame?.(frame)
      }
    }
  }
}
