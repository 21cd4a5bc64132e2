/** What a run tells the assistant, and what is made of its answer. */
import { trimText } from '../opencode/common/text_utils.ts'
import { triggerLabelOf } from './automation_schedule.ts'
import type { AutomationTask } from './automation_task.ts'

export type AutomationRunKind = 'time' | 'note-upsert' | 'document-import'

export interface ConditionPayload {
  readonly noteId?: string
  readonly noteName?: string
  readonly noteType?: number
  readonly docName?: string
  readonly docExt?: string
  readonly docSize?: number
}

const NOTE_WORDS = '笔记|文件夹|note|folder'
const ACTION_WORDS = '查询|查找|搜索|列出|读取|总结|汇总|整理|归纳|统计|创建|新建|新增|修改|更新|删除|移动|重命名'
const NOTE_AUTOMATION_ACTION_PATTERN = new RegExp(
  `(?:${NOTE_WORDS}).{0,40}(?:${ACTION_WORDS})|(?:${ACTION_WORDS}).{0,40}(?:${NOTE_WORDS})`,
  'i',
)

export function buildExecutionContext(
  { name, action, trigger }: Pick<AutomationTask, 'name' | 'action' | 'trigger'>,
  kind: AutomationRunKind,
  payload: ConditionPayload = {},
): string {
  const { noteId, noteName, docName, docExt, docSize } = payload
  const sources = {
    time: ['触发来源：定时调度'],
    'note-upsert': ['触发来源：创建或修改笔记', noteName && `笔记名称：${noteName}`, noteId && `笔记 ID：${noteId}`],
    'document-import': [
      '触发来源：导入文档',
      docName && `文档名称：${docName}`,
      docExt && `文档类型：${docExt}`,
      Number.isFinite(docSize) && `文档大小：${docSize}`,
    ],
  }
  const isAboutNotes = NOTE_AUTOMATION_ACTION_PATTERN.test(action.slice(0, 2000))
  return [
    '你正在执行一个 Mentra 自动任务。',
    `任务名称：${name}`,
    `任务触发：${triggerLabelOf(trigger)}`,
    ...sources[kind],
    isAboutNotes &&
      '执行内容涉及真实笔记或文件夹数据时，必须先调用匹配的 strivo_note_* 工具取得真实结果；查询今天/昨天/本周等相对日期时，按当前本地时间换算 startTime/endTime。',
    isAboutNotes &&
      '禁止只回复“我来查询”“我会查看”“正在处理”等准备动作；最终回复必须直接给出已查到的笔记汇总、未查到结果，或明确说明工具调用失败原因。',
    '请依据执行内容直接完成任务，并在回复里简洁说明结果。',
  ]
    .filter(Boolean)
    .join('\n')
}

export const buildAutomationFailureWechatReply = (taskName: string, lastError: string): string =>
  [trimText(lastError, 180), `${trimText(taskName, 120) || '未命名'}自动任务执行失败，请在PC端查看详情。`]
    .filter(Boolean)
    .join('\n')
