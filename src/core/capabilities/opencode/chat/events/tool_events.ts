/** Follows the tool calls of one prompt and sends their step lines and notices. */
import type { ToolPart } from '@redizozeza-ai/sdk/v2/client'
import {
  normalizeOpencodeToolStepActivity,
  toOpencodeStepActivityPayload,
} from '../../../../../base/assistant/opencode_chat_step_activity.ts'
import { buildSkillMatchedActivity, buildSkillReadPreparingActivity } from '../../../../../base/assistant/step_lines.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { trimText } from '../../common/text_utils.ts'
import { isImageGenerationToolOutputPart, persistImageGenerationToolOutputPart } from '../reply/generated_images.ts'
import type { Turn } from '../turn/turn.ts'
import { emitStrivoOperationToastNotice } from './strivo_operation_feedback.ts'
import { failureOf } from './tool_calls.ts'
import { skillNameOf } from './tool_detection.ts'
import { inspectTaskChildSessionActivity } from './task_child_sessions.ts'

const MAX_SHOWN_OUTPUT_CHARS = 30_000
const MAX_OUTPUT_CHARS = 200_000
const TASK_TOOL_INSPECTION_DELAY_MS = 60_000
const TASK_TOOL_CHILD_ACTIVITY_LOG_INTERVAL_MS = 120_000

export class ToolEvents {
  private readonly outputs = new Set<string>()
  private readonly imageParts = new Map<string, ToolPart>()
  private readonly isRunningById = new Map<string, boolean>()
  private readonly slowTasks = new Map<string, { startedAt: number; loggedAt: number }>()
  private readonly turn: Turn

  constructor(turn: Turn) {
    this.turn = turn
  }

  get isAnyRunning(): boolean {
    return [...this.isRunningById.values()].includes(true)
  }

  get hasWorked(): boolean {
    return this.isRunningById.size > 0
  }

  /** What the completed calls answered. For a picture it is the line that names its new file in this folder. */
  async collectOutputs(imageFolder: string | undefined): Promise<string[]> {
    for (const part of this.imageParts.values()) {
      const line = await persistImageGenerationToolOutputPart(part, imageFolder)
      if (line) this.outputs.add(line)
    }
    return [...this.outputs]
  }

  onPart(part: ToolPart): void {
    this.turn.toolCalls.take(part)
    const { id, state } = part
    const toolName = trimText(part.tool, 120).toLowerCase()
    const isImage = state.status === 'completed' && isImageGenerationToolOutputPart(part)
    if (isImage) this.imageParts.set(id, part)
    if (toolName === 'invalid') return void this.isRunningById.delete(id)
    const isRunning = state.status === 'pending' || state.status === 'running'
    this.isRunningById.set(id, isRunning)
    if (!isRunning) this.slowTasks.delete(id)
    else if (toolName === 'task' && !this.slowTasks.has(id))
      this.slowTasks.set(id, { startedAt: Date.now(), loggedAt: 0 })
    const metadata = fieldsOf('metadata' in state ? state.metadata : part.metadata)
    this.warnOfCostlyRead(id, metadata)
    const said = state.status === 'completed' ? state.output : state.status === 'error' ? state.error : metadata.output
    const output = trimText(said, MAX_OUTPUT_CHARS)
    const shown = isImage ? '' : output.slice(0, MAX_SHOWN_OUTPUT_CHARS)
    const { view, skillName } = buildToolActivity(toolName, state.input, shown)
    const failure = failureOf(state, metadata)
    if (view)
      this.turn.stream.emitToolActivity(view.text, { view: { ...view, ...(failure && { failure }) }, partId: id })
    if (state.status !== 'completed') return
    if (output && !isImage) this.outputs.add(output)
    if (skillName) this.turn.skillsUsed.add(skillName)
    emitStrivoOperationToastNotice(part, this.turn.ids.requestId, this.turn.stream)
  }

  /** A sub-agent that has worked for a minute or more is described in the log, every two minutes. */
  logSlowTasks(): void {
    for (const task of this.slowTasks.values()) {
      const now = Date.now()
      if (now - task.startedAt < TASK_TOOL_INSPECTION_DELAY_MS) continue
      if (now - task.loggedAt < TASK_TOOL_CHILD_ACTIVITY_LOG_INTERVAL_MS) continue
      task.loggedAt = now
      void inspectTaskChildSessionActivity(this.turn.runtime, this.turn.sessionId, task.startedAt).then((activity) =>
        assistantLogger.info('[opencode-chat] a sub-agent is still at work', { ...this.turn.ids, ...activity }),
      )
    }
  }

  private warnOfCostlyRead(partId: string, metadata: Record<string, unknown>): void {
    const message = trimText(metadata.strivoHighCostReadNotice, 300)
    if (!message) return
    const reason = trimText(metadata.strivoHighCostReadReason, 80) || 'bulk'
    const key = `strivo-high-cost-read:${this.turn.ids.requestId}:${reason}:${partId}`
    this.turn.stream.emitNotice({ level: 'warning', message, key })
  }
}

function buildToolActivity(toolName: string, input: Record<string, unknown>, output: string) {
  const skillName = trimText(findSkillName(toolName, input, output), 120)
  const text =
    toolName === 'skill'
      ? buildSkillMatchedActivity(skillName)
      : skillName && buildSkillReadPreparingActivity(skillName)
  const view = toOpencodeStepActivityPayload(normalizeOpencodeToolStepActivity({ toolName, text, input, output }))
  return { view, skillName }
}

/** The agent uses a skill by loading it, or by reading a file of its folder. */
function findSkillName(toolName: string, input: Record<string, unknown>, output: string): string | undefined {
  if (toolName === 'skill') return skillNameOf(output)
  if (toolName !== 'read') return undefined
  const path = /<path>(.*?)<\/path>/.exec(output)?.[1] ?? trimText(input.filePath ?? input.path, 1200)
  return /[/\\]skills[/\\]([^/\\]+)/i.exec(path)?.[1]
}
