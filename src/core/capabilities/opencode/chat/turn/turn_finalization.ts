/**
 * Picks the text for the user and checks what it claims to have done. Each check may have the answer corrected once;
 * what a correction brings is checked too, but not corrected again.
 */
import { basename } from 'node:path'
import type { OpencodeAgentRunResult } from '../../../../../base/assistant/chat_stream.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { isPathInsideDirectory } from '../../workspace/orvel_workspace.ts'
import { changeAroundCode } from '../reply/code_spans.ts'
import {
  buildDuplicateReplyCorrectionPrompt,
  buildExecutionStatusCheckPrompt,
  buildFinalReplyFileCorrectionPrompt,
  buildStrivoFinalLinkCorrectionPrompt,
} from '../reply/correction_prompts.ts'
import { findExactDuplicateAssistantReply } from '../reply/duplicate_reply.ts'
import {
  type FinalReplyFileTarget,
  type FinalReplyFileVerification,
  resolveFinalReplyRequiredFileExtensions,
  summarizeFinalReplyFileVerification,
  verifyFinalReplyFileTargets,
} from '../reply/final_file_link_verification.ts'
import {
  summarizeStrivoFinalLinkVerification,
  verifyStrivoFinalReplyLinks,
} from '../reply/strivo_final_link_verification.ts'
import { type Answer, type CorrectionSession, attemptCorrection, corrected, messageOf } from './corrections.ts'
import { correctForcedTools } from './forced_tool_check.ts'
import type { PendingResult } from './reply_choice.ts'

const WRONG_LINK_MESSAGE = '最终回复中的本地链接无法确认存在，请重试或重新发起查询。'
const MISSING_FILE_MESSAGE = '最终回复中的本地文件无法确认存在，请重试。'

export interface ConversationFinalizationInput extends CorrectionSession {
  readonly result: PendingResult
}

type Outcome = Answer & Pick<OpencodeAgentRunResult, 'workspaceFilesCreated'>

/** Fails when no answer is left that can be given to the user. */
export async function finalizeTurn(input: ConversationFinalizationInput): Promise<Outcome> {
  let answer = await checkExecution(input)
  answer = await correctForcedTools(input, answer)
  answer = await checkRepetition(input, answer)
  answer = await checkLinks(input, answer)
  answer = await checkFiles(input, answer)
  if (answer.resultStatus !== 'completed') answer = { ...answer, reply: await keepTrue(input, answer.reply) }
  const workspaceFilesCreated = resolveVerifiedOrvelWorkspaceFiles(input, verifyFiles(input, answer.reply))
  return { ...answer, ...(workspaceFilesCreated.length && { workspaceFilesCreated }) }
}

/** The agent has worked but said nothing. */
async function checkExecution(input: ConversationFinalizationInput): Promise<Answer> {
  const { text: reply, kind } = input.result
  if (kind === 'reply') return { reply, resultStatus: 'completed' }
  const checked = await attemptCorrection(
    input,
    'execution-status-check',
    buildExecutionStatusCheckPrompt(messageOf(input)),
  )
  const isEmpty = !checked || checked.kind !== 'reply' || checked.text.slice(0, 400).includes('未返回可展示的最终结果')
  return isEmpty ? { reply, resultStatus: 'indeterminate' } : corrected(checked.text)
}

async function checkRepetition(input: CorrectionSession, answer: Answer): Promise<Answer> {
  const context = input.turn.context.payload.conversationContext
  const repeated = findExactDuplicateAssistantReply(context, answer.reply, messageOf(input))
  if (!repeated) return answer
  const prompt = buildDuplicateReplyCorrectionPrompt(messageOf(input), repeated)
  const checked = await attemptCorrection(input, 'duplicate-reply-correction', prompt)
  return checked?.kind === 'reply' ? corrected(checked.text) : answer
}

async function checkLinks(input: CorrectionSession, answer: Answer): Promise<Answer> {
  const { turn } = input
  const verification = await turn.unlessStopped(verifyStrivoFinalReplyLinks(answer.reply))
  if (!verification.failures.length) return answer
  const summary = summarizeStrivoFinalLinkVerification(verification)
  assistantLogger.warn('[opencode-chat] strivo final link verification', { ...turn.ids, ...summary })
  turn.stream.emitProgress('step', '链接未命中，正在重新生成…', 'thinking')
  const prompt = buildStrivoFinalLinkCorrectionPrompt(messageOf(input), answer.reply, verification)
  const checked = await attemptCorrection(input, 'strivo-final-link-correction', prompt)
  if (checked?.kind !== 'reply') throw new Error(WRONG_LINK_MESSAGE)
  return corrected(checked.text)
}

async function checkFiles(input: CorrectionSession, answer: Answer): Promise<Answer> {
  const verification = verifyFiles(input, answer.reply)
  // The lines below the answer tell whether there is one.
  if (verification.hasFileSuccessClaim && !verification.results.length)
    assistantLogger.info('[opencode-chat] 最终回复声称已生成本地文件，但没有可校验的文件路径', input.turn.ids)
  if (verification.ok) return answer
  const summary = summarizeFinalReplyFileVerification(verification)
  assistantLogger.warn('[opencode-chat] final file link verification', { ...input.turn.ids, ...summary })
  const prompt = buildFinalReplyFileCorrectionPrompt(messageOf(input), answer.reply, verification)
  const checked = await attemptCorrection(input, 'final-file-link-correction', prompt)
  const isProven = checked?.kind === 'reply' && verifyFiles(input, checked.text).ok
  return isProven ? corrected(checked.text) : { reply: checked?.text ?? answer.reply, resultStatus: 'indeterminate' }
}

/** Nothing that a check has found missing may stand in the result as if it were there. */
async function keepTrue(input: CorrectionSession, given: string): Promise<string> {
  let reply = given
  for (;;) {
    const { failures } = await input.turn.unlessStopped(verifyStrivoFinalReplyLinks(reply))
    const [missing] = failures
    if (!missing) break
    // An address that is only written out, not linked, is an example. As code it leads nowhere.
    const shown = changeAroundCode(reply, (text) => writeAsCode(text, missing.target.raw))
    if (shown === reply) throw new Error(WRONG_LINK_MESSAGE)
    reply = shown
  }
  // A file that exists elsewhere may stay, since the user may have named it, and so may a path that is only written out:
  // that of a file that was deleted or renamed, for one.
  const { failures } = verifyFiles(input, reply, () => true)
  const isLinked = ({ raw, source }: FinalReplyFileTarget) => source === 'file-uri' || reply.includes(`](${raw}`)
  if (failures.some(({ target }) => target && isLinked(target))) throw new Error(MISSING_FILE_MESSAGE)
  return reply
}

const writeAsCode = (text: string, address: string): string =>
  text.split(address).reduce((before, after) => before + (before.endsWith('](') ? address : `\`${address}\``) + after)

const verifyFiles = (input: CorrectionSession, reply: string, mayLieElsewhere = isChosenByUser(input)) =>
  verifyFinalReplyFileTargets(reply, {
    requiredExtensions: resolveFinalReplyRequiredFileExtensions(messageOf(input)),
    allowedRoots: allowedRootsOf(input),
    mayLieElsewhere,
  })

/** He has named the file, or was asked about writing it. */
const isChosenByUser = (input: CorrectionSession) => (path: string) =>
  [messageOf(input), ...input.turn.shownAsks].some((text) => text.includes(basename(path)))

function allowedRootsOf({ turn }: CorrectionSession): string[] {
  const { dailyPath = '', rootPath = '' } = turn.prepared?.workspace ?? {}
  return [...new Set([dailyPath, rootPath])].filter(Boolean)
}

/** The files of the workspace that the reply announces. */
function resolveVerifiedOrvelWorkspaceFiles(
  input: CorrectionSession,
  { ok, hasFileSuccessClaim, results }: FinalReplyFileVerification,
): string[] {
  if (!ok || !hasFileSuccessClaim) return []
  const paths = results.flatMap(({ target }) => target?.path ?? [])
  return [...new Set(paths)].filter((path) => allowedRootsOf(input).some((root) => isPathInsideDirectory(path, root)))
}
