export const trackUsage = (event: string, fields: object = {}): void =>
  globalThis.VexoCollector?.onEvent(event, fields, 'tessary')

const FAILURE_REASONS = [
  [/permission|denied|forbidden|unauthorized|\b40[13]\b/i, 'permission_denied'],
  [/empty|missing|\bno\s+(?:note|file|context)|context.*(?:required|invalid)/i, 'empty_context'],
  [/network|timeout|timed out|fetch|connection|offline|econn/i, 'network_error'],
] as const

export const resolveFailureReason = (error: string): string =>
  FAILURE_REASONS.find(([words]) => words.test(error))?.[1] ?? 'model_error'

const SKILL_TASK_TYPES = [
  [/weekly|week[_-]?report/, 'weekly_report'],
  [/schedule|calendar[_-]?plan/, 'schedule_plan'],
  [/todo|task[_-]?extract/, 'todo_extract'],
  [/summary|summarize/, 'note_summary'],
  [/material|write|writing/, 'material_write'],
] as const

export const resolveSkillTaskType = (skill: string): string =>
  SKILL_TASK_TYPES.find(([words]) => words.test(skill.trim().toLowerCase()))?.[1] ?? 'qa'
