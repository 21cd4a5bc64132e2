import { fieldsOf } from '../../../../../base/is_record.ts'
import type { ToolCalls } from '../events/tool_calls.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { answerOf } from '../server_calls.ts'
import type { OpenAsk } from './ask_queue.ts'

interface Refusal extends OpenAsk {
  readonly message: string
}

/** The agent hears this with the refusal, and then goes on. */
const REFUSED_BY_USER =
  '用户拒绝了这一步。不要换一种方式去做同一件事，也不要再次申请；其余的工作不需要它时可以继续。最后如实说明做了什么、哪一步因用户拒绝而没有做。'

/**
 * The answers to permission asks on their way to the agent server. One refusal makes it refuse every other open ask of
 * the session, so refusals wait until those are answered.
 */
export class PermissionReplies {
  private refusals: readonly Refusal[] = []
  private readonly toolCalls: ToolCalls

  constructor(toolCalls: ToolCalls) {
    this.toolCalls = toolCalls
  }

  async allow(runtime: RuntimeRef, ask: OpenAsk): Promise<void> {
    this.toolCalls.release(ask.callId)
    await replyPermissionRequest(runtime, ask, 'once')
    await this.sendRefusals(runtime, ask.sessionId)
  }

  async refuse(runtime: RuntimeRef, ask: OpenAsk, message = ''): Promise<void> {
    this.refusals = [...this.refusals, { ...ask, message: message || REFUSED_BY_USER }]
    await this.sendRefusals(runtime, ask.sessionId)
  }

  private async sendRefusals(runtime: RuntimeRef, sessionId: string): Promise<void> {
    if (!this.refusals.some((one) => one.sessionId === sessionId)) return
    const open = await answerOf(runtime.client.permission.list({ directory: runtime.cwd }))
    const due = this.refusals.filter((one) => one.sessionId === sessionId)
    const isDue = ({ id }: { id: string }) => due.some((one) => one.id === id)
    // The server also lists the asks of prompts that were stopped. What is asked at once belongs to one message.
    const messageId = open.find(isDue)?.tool?.messageID
    if (open.some((one) => one.sessionID === sessionId && one.tool?.messageID === messageId && !isDue(one))) return
    this.refusals = this.refusals.filter((one) => one.sessionId !== sessionId)
    for (const refusal of due)
      await replyPermissionRequest(runtime, refusal, 'reject', refusal.message).catch((error: unknown) => {
        // The first refusal has settled the others.
        if (refusal === due[0] || fieldsOf(error).status !== 404) throw error
      })
  }
}

async function replyPermissionRequest(
  { client, cwd: directory }: RuntimeRef,
  { id: requestID }: OpenAsk,
  answer: 'once' | 'reject',
  message?: string,
): Promise<void> {
  await answerOf(client.permission.reply({ requestID, directory, reply: answer, ...(message && { message }) }))
}
