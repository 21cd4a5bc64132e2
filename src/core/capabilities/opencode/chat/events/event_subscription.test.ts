/** The engine in this process, so that a test can break the real server's event stream and look at what is left. */
import { afterAll, expect, test, vi } from 'vitest'
import { type ScriptStep, script } from '../../../../../../dev/model/scripted_model.ts'
import type { ChatStreamEvent } from '../../../../../base/assistant/chat_stream.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'

// The assistant's platform flag is read when its module loads.
vi.stubEnv('STRIVO_FLAGS', 'isAssistantOff=0')
/**
 * Imported dynamically because static imports are hoisted and would run before the flag is
 * stubbed.
 */
const { openAgentHarness } = await import('../../../../testing/agent_harness.ts')
const { createRequestReplyHandlers } = await import('../asks/request_reply_handlers.ts')
const { TurnRegistry } = await import('../turn/turn_registry.ts')
const { TurnService } = await import('../turn/turn_service.ts')
const { EventRouter } = await import('./event_router.ts')
const { EventSubscription } = await import('./event_subscription.ts')

/** Decides the fate of an event: "cut" ends the stream, and the event is lost with all that were behind it. */
let fault: (type: string) => 'cut' | 'junk' | undefined = () => undefined

/**
 * The router, the turn service and the reply handlers share this registry; without that, a reply
 * could not find the turn whose ask it answers.
 */
const turns = new TurnRegistry()
const subscription = new EventSubscription(new EventRouter(turns))
const harness = await openAgentHarness({
  onRuntimeReady: (runtime) => subscription.open(withFaults(runtime)),
  onRuntimeDisposed: () => subscription.close(),
})
const service = new TurnService(harness.bootstrap, turns)
const { replyOpencodePermissionRequest } = createRequestReplyHandlers(turns)
afterAll(() => harness.close())

/**
 * Wraps only the event stream. The turn service gets its runtime from the harness, so its prompts
 * and replies go through the unaltered client.
 */
function withFaults(runtime: RuntimeRef): RuntimeRef {
  async function* spoil(stream: AsyncIterable<{ type: string }>) {
    for await (const event of stream) {
      const fate = fault(event.type)
      if (fate === 'cut') return
      // The junk goes ahead of the genuine event, which still follows. The text can therefore be
      // complete only if the subscription survives each bad item and reads on.
      if (fate === 'junk') yield* [null, 'text', { type: event.type }, { type: 'session.created', properties: {} }]
      yield event
    }
  }
  const subscribe: (...args: Parameters<RuntimeRef['client']['event']['subscribe']>) => unknown = async (...args) => ({
    stream: spoil((await runtime.client.event.subscribe(...args)).stream),
  })
  // Inherits the rest from the real client and overrides `event` on the new object alone, so the
  // original is not changed.
  const client: RuntimeRef['client'] = Object.create(runtime.client, { event: { value: { subscribe } } })
  return { ...runtime, client }
}

const bash: ScriptStep = { tool: 'bash', args: { command: 'true', description: 'asks' } }
/**
 * The inner script becomes the sub-agent's prompt, so the permission is asked in a child session
 * rather than in the turn's own.
 */
const bySubAgent = { tool: 'task', args: { subagent_type: 'general', description: 'helps', prompt: script(bash) } }
/**
 * The tool call ends the first message and makes the model go on in a second one, so a cut can
 * fall into either.
 */
const long: ScriptStep[] = [
  { say: '第一段。', repeat: 200, tool: 'todowrite', args: { todos: [] } },
  { say: '第二段。', repeat: 200 },
]
const whole = '第一段。'.repeat(200) + '第二段。'.repeat(200)

test.each<[string, 'cut' | 'junk', string, number, ScriptStep[], string]>([
  ['in the first message', 'cut', 'message.part.delta', 50, long, whole],
  ['in the last message', 'cut', 'message.part.delta', 300, long, whole],
  ['before the turn has begun', 'cut', 'message.updated', 1, long, whole],
  ['at an ask', 'cut', 'permission.asked', 1, [{ ...bash, say: '我来。' }], '我来。好的。'],
  ["at a sub-agent's ask", 'cut', 'permission.asked', 1, [bySubAgent, { say: '做完了。' }], '做完了。'],
  ['amid the text', 'junk', 'message.part.delta', 50, long, whole],
])(
  'a fault of the event stream %s (%s) loses nothing and doubles nothing',
  async (_where, fate, type, nth, steps, text) => {
    let seen = 0
    // Counts events of the chosen type only and strikes once: with `nth` at 50, the 50th is hit,
    // and the 51st passes even on the renewed stream.
    fault = (one) => (one === type && ++seen === nth ? fate : undefined)
    let streamed = ''
    const emit = ({ event, data }: ChatStreamEvent) => {
      // Appends without looking at `replaceContent`, so text that was sent twice would show up
      // doubled.
      if (event === 'delta') streamed += data.delta
      else if (event === 'permissionRequest') void replyOpencodePermissionRequest({ ...data, reply: 'once' })
      else throw new Error('a failing sink does no harm either')
    }
    const result = await service.run({ requestId: 'r', userMessage: script(...steps) }, { emit })
    // `seen >= nth` proves that the fault did occur; without it, a run with too few events would
    // pass untested. The empty registry shows that the turn was removed.
    expect([result.ok, streamed, seen >= nth, turns.all()]).toEqual([true, text, true, []])
  },
)

test('an answer that does not reach the agent can be given again', async () => {
  fault = () => undefined
  const emit = async ({ event, data }: ChatStreamEvent) => {
    const [turn] = turns.all()
    const runtime = turn?.runtime
    if (event !== 'permissionRequest' || !turn || !runtime) return
    const permission = { reply: () => Promise.reject(new Error('the connection is gone')) }
    // Replaces the permission client on this turn's runtime only, so the reply fails while the
    // event stream and the prompt go on.
    turn.runtime = { ...runtime, client: Object.create(runtime.client, { permission: { value: permission } }) }
    const answer = { ...data, reply: 'allow_once' }
    const failure = { success: false, response: 'once', error: '溪溪服务连接失败，请稍后重试' }
    expect(await replyOpencodePermissionRequest(answer)).toMatchObject(failure)
    turn.runtime = runtime
    // The same answer is given again once the runtime is restored. It succeeds only if the failed
    // attempt has not used up the ask.
    expect(await replyOpencodePermissionRequest(answer)).toMatchObject({ success: true, response: 'once' })
  }
  const answered = await new Promise((resolve, reject) => {
    // The sink returns nothing to the service, so a failed expectation inside `emit` would go
    // unnoticed. Passing it to `reject` makes the test fail at once instead of waiting on an
    // unanswered ask.
    const sink = { emit: (frame: ChatStreamEvent) => void emit(frame).catch(reject) }
    service.run({ requestId: 'r', userMessage: script(bash, { say: '做完了。' }) }, sink).then(resolve, reject)
  })
  expect(answered).toMatchObject({ ok: true, reply: '做完了。' })
})
