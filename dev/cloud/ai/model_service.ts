/** The built-in models: a script in the user's message is played, any other question gets the development model. */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { json } from 'node:stream/consumers'
import { delay } from '../../../src/base/async.ts'
import { nextRuleStep } from '../../model/rule_model.ts'
import {
  type ChatRequest,
  type ScriptStep,
  answerScripted,
  findQuestion,
  script,
  scriptIn,
  textOf,
} from '../../model/scripted_model.ts'
import type { CloudParts } from '../cloud.ts'
import type { Fault } from '../server/faults.ts'
import { loggedFields } from '../server/request_log.ts'
import { isSignedWell } from '../server/signature.ts'

export const MODEL_SERVICE_PATH = '/vidi-gateway/lm/sse/chat/completions'

const CONTINUATION = '上一段回答在流式输出时意外中断'

/**
 * Logs the call before waiting for anything, so a call that is held up, cut or left silent still
 * shows in the log, with status 0. Delays and broken connections come before the signature and
 * account checks, the faults that send an error after them.
 */
export async function serveModelCall(
  { accounts, requests }: CloudParts,
  request: IncomingMessage,
  response: ServerResponse,
  { pathname: path, searchParams: query }: URL,
  fault: Fault = { path },
): Promise<void> {
  const body = (await json(request)) as ChatRequest
  const userId = query.get('userId') ?? ''
  const fields = loggedFields([...query, ['model', body.model]])
  const logged = requests.add({ time: Date.now(), method: 'POST', path, userId, fields, status: 0, code: 0 })
  if (fault.delay) await delay(fault.delay)
  await fault.until
  if (fault.cut === 'before') return void request.socket.destroy()
  if (fault.silent) return
  logged.status = fault.status ?? 200
  // The HTTP status stays 200 unless the fault names another; the refusal itself is in the body's
  // code.
  const refuse = (code: number, msg: string) => {
    logged.code = code
    response.writeHead(logged.status, { 'content-type': 'application/json' }).end(JSON.stringify({ code, msg }))
  }
  if (!isSignedWell(query, 'post')) return refuse(403, '签名错误')
  if (!accounts.all().some((account) => account.userId === userId)) return refuse(406, '用户不存在')
  if (fault.code) return refuse(fault.code, '开发云端按要求返回的错误')
  if (fault.status || fault.body)
    return void response.writeHead(logged.status, { 'content-type': 'text/html' }).end(fault.body)

  await answerQuestion(body, response, fault.cut !== undefined)
}

export async function answerQuestion(body: ChatRequest, response: ServerResponse, isCut = false): Promise<void> {
  const question = body.messages[findQuestion(body.messages).place]
  // A script is played from the request as it stands, so isCut has no effect on it.
  if (question && scriptIn(textOf(question))) return answerScripted(body, response)
  const step = stepFor(body)
  const { say = '' } = step
  // A cut step keeps just the first half of its text: of 9 characters, slice(0, 4.5) leaves 4.
  const played: ScriptStep = isCut ? { say: say.slice(0, say.length / 2), end: 'cut' } : step
  await answerScripted({ ...body, messages: [{ role: 'user', content: script(played) }] }, response)
}

/** Asked to continue a broken answer, it says the rest. */
function stepFor(request: ChatRequest): ScriptStep {
  // With a single message, asked stays empty and the ordinary path is taken.
  const [said = '', asked = ''] = request.messages.slice(-2).map(textOf)
  if (!asked.startsWith(CONTINUATION)) return nextRuleStep(request)
  // The last two messages, the broken answer and the request to go on, are left out to get the
  // full answer again. If that has 10 characters and 4 were already said, the remaining 6 are
  // returned. This relies on the model answering the same history in the same way.
  const whole = nextRuleStep({ ...request, messages: request.messages.slice(0, -2) })
  return { ...whole, say: whole.say?.slice(said.length) }
}
