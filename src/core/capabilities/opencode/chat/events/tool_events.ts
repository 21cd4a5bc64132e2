/** Follows the tool calls of one prompt and sends their step lines and warnings. */
import type { ToolPart } from '@redizozeza-ai/sdk/v2/client'
import {
  normalizeOpencodeToolStepActivity,
  toOpencodeStepActivityPayload,
} from '../../../../../base/assistant/opencode_chat_step_activity.ts'
import { buildSkillMatchedActivity, buildSkillReadPreparingActivity } from '../../../../../base/assistant/step_lines.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { trimText } from '../../common/text_utils.ts'
import type { Turn } from '../turn/turn.ts'

const MAX_OUTPUT_CHARS = 30_000

export class ToolEvents {
  readonly completedToolNames = new Set<string>()
  readonly toolOutputs = new Set<string>()
  private readonly isRunningById = new Map<string, boolean>()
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

  onPart(part: ToolPart): void {
    const { id, state } = part
    const toolName = trimText(part.tool, 120).toLowerCase()
    if (toolName === 'invalid') return void this.isRunningById.delete(id)
    this.isRunningById.set(id, state.status === 'pending' || state.status === 'running')
    const metadata = fieldsOf('metadata' in state ? state.metadata : part.metadata)
    this.warnOfCostlyRead(id, metadata)
    if (state.status === 'error') return
    const output = trimText(state.status === 'completed' ? state.output : metadata.output, MAX_OUTPUT_CHARS)
    const { view, skillName } = buildToolActivity(toolName, state.input, output)
    if (view) this.turn.stream.emitToolActivity(view.text, { view, partId: id })
    if (state.status !== 'completed') return
    this.completedToolNames.add(toolName)
    if (output) this.toolOutputs.add(output)
    if (skillName) this.turn.skillsUsed.add(skillName)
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
  if (toolName === 'skill')
    return (/<skill_content\s[^>]*?name="([^"]+)"/i.exec(output) ?? /skill:\s*([\w.-]+)/i.exec(output))?.[1]
  if (toolName !== 'read') return undefined
  const path = /<path>(.*?)<\/path>/.exec(output)?.[1] ?? trimText(input.filePath ?? input.path, 1200)
  return /[/\\]skills[/\\]([^/\\]+)/i.exec(path)?.[1]
}
