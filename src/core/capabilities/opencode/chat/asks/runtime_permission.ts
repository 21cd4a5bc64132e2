/** The asks of the agent server as the user sees them, and the way of his answers back to it. */
import { resolve } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import type {
  PermissionRequest as ServerPermissionRequest,
  QuestionRequest as ServerQuestionRequest,
  ToolPart,
} from '@redizozeza-ai/sdk/v2/client'
import type {
  AgentQuestion,
  PermissionRequest,
  QuestionRequest,
  TurnIds,
} from '../../../../../base/assistant/chat_stream.ts'
import {
  buildCommandPurposeLine,
  buildPermissionRequestMessage,
  buildPermissionRequestTitle,
  buildQuestionRequestMessage,
  buildQuestionRequestTitle,
} from '../../../../../base/assistant/dialog_texts.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../../../base/assistant/opencode_chat_step_copy.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { trimText } from '../../common/text_utils.ts'
import { fromAskableCommand } from '../../function_tools/askable_command.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { answerOf } from '../server_calls.ts'
import type { Turn } from '../turn/turn.ts'
import { showNamedFiles } from './named_files.ts'
import type { PermissionAsk } from './permission_ask.ts'

const CALL_POLL_MS = 20

export async function buildPermissionRequestView(
  request: ServerPermissionRequest,
  ask: PermissionAsk,
  { ids: { requestId, sessionId }, prepared }: Turn,
  runtime: RuntimeRef,
): Promise<PermissionRequest> {
  const call = await readAskingCall(request, runtime)
  const { permission } = ask
  const skillName = permission === 'skill' ? trimText(ask.patterns[0], 120) : ''
  const { dailyPath = '' } = prepared?.workspace ?? {}
  const detail = skillName ? '' : await describe(ask, fieldsOf(call?.state.input), runtime.cwd, dailyPath)
  return {
    permissionRequestId: request.id,
    requestId,
    sessionId,
    ...(skillName && { skillName }),
    permission,
    toolName: trimText(call?.tool, 120),
    title: buildPermissionRequestTitle(permission),
    message: trimText(ask.metadata.question, Infinity) || buildPermissionRequestMessage(skillName || permission),
    ...(detail && { detail }),
  }
}

/** The whole command below what it is for, the whole change, the address, or all that will be deleted. */
async function describe(
  { permission, patterns, metadata, paths }: PermissionAsk,
  call: Record<string, unknown>,
  cwd: string,
  workspace: string,
): Promise<string> {
  if (typeof metadata.question === 'string') return typeof metadata.list === 'string' ? metadata.list : ''
  // Of a call that the agent goes on repeating, the request carries the input.
  const { command, url } = { ...fieldsOf(metadata.input), ...metadata }
  if (typeof command === 'string') {
    const [purpose, workdir] = [trimText(call.description, Infinity), trimText(call.workdir, Infinity)]
    // Where "rm *" runs matters as much as what it says.
    const lines = [buildCommandPurposeLine(purpose), workdir && `cd ${workdir}`, fromAskableCommand(command)]
    const files = workspace ? await showNamedFiles(command, resolve(cwd, workdir), workspace) : []
    return [lines.filter(Boolean).join('\n'), ...files].join('\n\n')
  }
  if (typeof url === 'string') return url
  if (permission !== 'edit') return patterns.join('\n')
  return [paths.join('\n'), readableDiff(metadata.diff)].filter(Boolean).join('\n\n')
}

/** What goes into a file matters as much as its name. Only what stands before a part of the change is left out. */
const readableDiff = (diff: unknown): string =>
  typeof diff === 'string'
    ? diff
        .replace(/^(?:Index: .*\n=+\n)?--- .*\n\+\+\+ .*\n(?=@@ )/gm, '')
        .replace(/^\\ No newline.*\n?/gm, '')
        .replace(/^@@ .*$/gm, '⋯')
        .trim()
    : ''

export function buildQuestionRequestView(
  { id, questions: asked }: ServerQuestionRequest,
  { requestId, sessionId }: TurnIds,
): QuestionRequest {
  const questions = asked.map(normalizeQuestion).filter((one) => one.header || one.question || one.options.length)
  const title = buildQuestionRequestTitle(questions[0]?.header)
  const message = buildQuestionRequestMessage(questions[0]?.question, questions[0]?.options)
  return { questionRequestId: id, requestId, sessionId, title, message, questions }
}

const normalizeQuestion = ({
  header,
  question,
  options,
  multiple,
  custom,
}: ServerQuestionRequest['questions'][number]) =>
  ({
    header: trimText(header, 80),
    question: trimText(question, 1000),
    options: options
      .map(({ label, description }) => ({ label: trimText(label, 80), description: trimText(description, 300) }))
      .filter(({ label }) => label),
    multiple: multiple === true,
    custom: custom !== false,
  }) satisfies AgentQuestion

export const buildDefaultQuestionAnswers = (questions: readonly AgentQuestion[]): string[][] =>
  questions.map(({ options }) => [options[0]?.label ?? COPY.defaultQuestionAnswer])

export async function replyQuestionRequest(
  { client, cwd: directory }: RuntimeRef,
  requestID: string,
  reply: 'reply' | 'reject',
  answers: string[][],
): Promise<void> {
  const request = { requestID, directory }
  await answerOf(reply === 'reply' ? client.question.reply({ ...request, answers }) : client.question.reject(request))
}

/** The server may ask a moment before it has stored the call's input. */
async function readAskingCall(
  { sessionID, tool }: ServerPermissionRequest,
  { client, cwd: directory }: RuntimeRef,
): Promise<ToolPart | undefined> {
  if (!tool) return undefined
  for (;;) {
    const { parts } = await answerOf(client.session.message({ sessionID, messageID: tool.messageID, directory }))
    const call = parts.find((part): part is ToolPart => part.type === 'tool' && part.callID === tool.callID)
    if (call?.state.status !== 'pending') return call
    await sleep(CALL_POLL_MS)
  }
}
