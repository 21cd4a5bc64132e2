import { parseIfJson } from '../../../base/assistant/chat_store.ts'
import type { ChatSseFrame, ChatStreamEvent, OpencodeAgentRunResult } from '../../../base/assistant/chat_stream.ts'
import { delay } from '../../../base/async.ts'
import { isRecord } from '../../../base/is_record.ts'
import { extractBridgeErrorMessage } from './bridge_error.ts'

/** What has arrived is read without a break; so much of it may stand before keys and frames. */
const READING_MS = 10

export type ChatStreamResult = Pick<OpencodeAgentRunResult, 'ok'> & Partial<OpencodeAgentRunResult>

/** Hands each frame on as soon as it is whole, and gives the turn's result. Fails when the connection does. */
export async function readChatEventStream(
  body: ReadableStream<Uint8Array>,
  emit: (event: ChatStreamEvent) => void,
): Promise<ChatStreamResult> {
  const reader = body.getReader()
  const decoder = new TextDecoder()
  let result: ChatStreamResult | undefined
  let isDone = false
  let rest = ''
  let pause = performance.now() + READING_MS
  for (let hasEnded = false; !hasEnded && !(isDone && result);) {
    if (performance.now() > pause) {
      if (!document.hidden) await delay(0) // a hidden page has neither, and its timers are slow
      pause = performance.now() + READING_MS
    }
    const chunk = await reader.read()
    hasEnded = chunk.done
    const pieces = (rest + decoder.decode(chunk.value, { stream: !hasEnded })).split('\n\n')
    rest = hasEnded ? '' : (pieces.pop() ?? '')
    for (const frame of pieces.flatMap((piece) => parseSseFrame(piece) ?? [])) {
      if (frame.event === 'result') result = frame.data
      else if (frame.event === 'error')
        result ??= { ok: false, error: extractBridgeErrorMessage(frame.data) || '调用失败' }
      else if (frame.event === 'done') isDone = true
      else emit(frame)
    }
  }
  await reader.cancel().catch(() => undefined) // the turn is over either way
  return result ?? { ok: false, error: '响应为空' }
}

function parseSseFrame(text: string): ChatSseFrame | undefined {
  const valuesOf = (name: string) =>
    text.split('\n').flatMap((line) => (line.startsWith(name) ? [line.slice(name.length).trim()] : []))
  const data = parseIfJson(valuesOf('data:').join('\n'))
  // The core writes the frames from the same table; an event that this page does not know is passed over later.
  return isRecord(data) ? ({ event: valuesOf('event:').at(-1), data } as unknown as ChatSseFrame) : undefined
}
