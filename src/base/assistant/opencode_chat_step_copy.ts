/** The texts and tool tables of the assistant's steps and dialogs. The core writes them; the pages recognise them. */

export const TOOL_ACTIVITY_KINDS = ['command', 'todo', 'note', 'schedule', 'file', 'web', 'memory', 'tool'] as const
export type ToolActivityKind = (typeof TOOL_ACTIVITY_KINDS)[number]

export const OPENCODE_CHAT_STEP_COPY = {
  assistantThinking: '处理中',
  assistantGenerating: '生成中',
  resultFailed: '请求失败',
  resultStopped: '已停止',
  resultIndeterminate: '执行状态待确认',
  resultCompletedAfterCheck: '已检查执行结果',
  skillMatchedPrefix: '命中技能',
  skillMatchedFallback: '命中技能，正在准备执行',
  skillReadPreparingPrefix: '正在使用技能「',
  skillReadPreparingFallback: '正在准备技能处理请求',
  skillOperating: '正在执行技能操作',
  toolStepPrefix: '正在处理工具步骤：',
  toolStepFallback: '正在处理技能步骤',
  commandPreparing: '准备命令工具',
  waitingPermissionBySkillPrefix: '等待确认技能「',
  waitingPermissionBySkillSuffix: '」执行权限',
  waitingPermission: '等待确认执行权限',
  waitingContinue: '等待确认继续执行',
  permissionTitle: '确认执行权限',
  questionTitlePrefix: '待确认：',
  questionTitleFallback: '确认继续执行',
  questionMessageFallback: 'OpenCode 请求确认后继续执行。',
  questionOptionPrefix: '可选项：',
  skillUseConfirmTitle: '确认使用技能',
  skillUseConfirmButton: '继续使用',
  cancelButton: '取消',
  allowOnceButton: '允许本次',
  rejectButton: '拒绝',
  permissionReplyFailed: '权限回复失败',
  questionReplyFailed: '询问回复失败',
  defaultQuestionAnswer: '确认',
  completedSkillHandlingPrefix: '已完成技能处理：',
  changesPrefix: '改动：',
  noChanges: '无',
  otherStep: '其他操作',
  pictureStep: '生成图片',
  undoneChangesPrefix: '没有完成：',
  unknownChangesPrefix: '无法确认：',
} as const

interface ToolLabel {
  readonly label: string
  readonly kind?: ToolActivityKind
}

/** Our own tools that change the user's data. */
export const CHANGING_TOOL_LABELS = tableOf<ToolLabel>({
  strivo_note_create_file: { label: '创建笔记', kind: 'note' },
  strivo_note_create_folder: { label: '创建文件夹', kind: 'note' },
  strivo_note_rename: { label: '重命名笔记', kind: 'note' },
  strivo_note_move: { label: '移动笔记', kind: 'note' },
  strivo_note_delete: { label: '删除笔记', kind: 'note' },
  strivo_schedule_create: { label: '创建日程', kind: 'schedule' },
  strivo_schedule_update: { label: '更新日程', kind: 'schedule' },
  strivo_schedule_delete: { label: '删除日程', kind: 'schedule' },
  strivo_schedule_operate: { label: '处理日程', kind: 'schedule' },
  strivo_book_upload: { label: '导入书籍' },
  strivo_office_rename: { label: '重命名 Office 文档', kind: 'file' },
  strivo_office_move: { label: '移动 Office 文档', kind: 'file' },
  strivo_office_delete: { label: '删除 Office 文档', kind: 'file' },
  strivo_office_create_folder: { label: '创建 Office 文件夹', kind: 'file' },
  strivo_office_rename_folder: { label: '重命名 Office 文件夹', kind: 'file' },
  strivo_office_move_folder: { label: '移动 Office 文件夹', kind: 'file' },
  strivo_office_delete_folder: { label: '删除 Office 文件夹', kind: 'file' },
  memory: { label: '更新记忆', kind: 'memory' },
})

export const STRIVO_NATIVE_TOOL_ACTIVITY_LABELS: ReadonlyMap<string, ToolLabel> = new Map([
  ...CHANGING_TOOL_LABELS,
  ...tableOf<ToolLabel>({
    strivo_compose: { label: '生成笔记草稿', kind: 'note' },
    strivo_compose_execute: { label: '生成笔记草稿', kind: 'note' },
    strivo_note_read: { label: '读取笔记内容', kind: 'note' },
    strivo_note_file_list: { label: '查找相关笔记', kind: 'note' },
    strivo_note_search: { label: '搜索笔记内容', kind: 'note' },
    strivo_note_list: { label: '浏览笔记目录', kind: 'note' },
    strivo_schedule_overview: { label: '查询日程', kind: 'schedule' },
    strivo_schedule_task_list: { label: '查询待办', kind: 'schedule' },
    strivo_schedule_nimble_list: { label: '查询关注星', kind: 'schedule' },
    strivo_schedule_nimble_detail: { label: '查看关注星详情', kind: 'schedule' },
    strivo_book_health: { label: '检查书籍导入环境' },
    strivo_office_list: { label: '浏览 Office 中心', kind: 'file' },
    strivo_office_read: { label: '读取 Office 文档', kind: 'file' },
    question: { label: '请您选择' },
  }),
])

const READING_SERVER_TOOLS =
  'read grep glob list webfetch websearch skill task todowrite todoread strivo_browser_status strivo_browser_snapshot'

/** What a tool does to the user's data. Of any other, such as a command, nobody can tell. */
export const TOOL_EFFECTS: ReadonlyMap<string, 'reads' | 'changes'> = new Map([
  ...[...STRIVO_NATIVE_TOOL_ACTIVITY_LABELS.keys(), ...READING_SERVER_TOOLS.split(' ')].map(
    (name) => [name, 'reads'] as const,
  ),
  ...[...CHANGING_TOOL_LABELS.keys(), 'write', 'edit', 'multiedit', 'apply_patch'].map(
    (name) => [name, 'changes'] as const,
  ),
])

export const OFFICIAL_SKILL_DISPLAY_NAMES = tableOf({
  mail: '邮件助手',
  docx: 'Word 文档',
  strivo_compose: '内容生成',
  strivo_skill_creator: '技能生成',
  quillet_knowledge_support: '墨屏本使用指南',
  pdf: 'PDF 文档',
  pptx: '演示文稿',
  xlsx: '电子表格',
})

export interface DetailRule extends ToolLabel {
  /** The detail is the first of these fields of the tool's input that has a value. */
  readonly keys: readonly string[]
  readonly limit: number
  /** The place that is searched follows the detail in brackets. */
  readonly isSearch?: true
}

const COMMAND: DetailRule = { label: '运行命令', kind: 'command', keys: ['command', 'cmd', 'script'], limit: 1200 }
const FILE = { kind: 'file', keys: ['filePath', 'path'], limit: 220 } as const
const WEB: DetailRule = { label: '访问网页', kind: 'web', keys: ['url'], limit: 220 }

export const DETAIL_TOOL_ACTIVITY_RULES = tableOf<DetailRule>({
  bash: COMMAND,
  shell: COMMAND,
  powershell: COMMAND,
  read: { label: '读取文件', ...FILE },
  write: { label: '写入文件', ...FILE },
  edit: { label: '编辑文件', ...FILE },
  multiedit: { label: '编辑文件', ...FILE },
  apply_patch: { label: '编辑文件', ...FILE },
  grep: { label: '搜索文本', keys: ['pattern', 'query'], limit: 140, isSearch: true },
  glob: { label: '查找文件', kind: 'file', keys: ['pattern'], limit: 140, isSearch: true },
  webfetch: WEB,
  web_fetch: WEB,
  task: { label: '执行子任务', keys: ['description', 'prompt'], limit: 180 },
})

export const TODO_TOOL_NAMES: readonly string[] = ['todowrite', 'todo_write', 'todo', 'todos']

export const EXPANDABLE_DETAIL_ACTIVITY_LABELS = [
  ...new Set([...DETAIL_TOOL_ACTIVITY_RULES.values()].map(({ label }) => label)),
]

export const TOOL_ACTIVITY_KIND_BY_LEGACY_LABEL: ReadonlyMap<string, ToolActivityKind> = new Map(
  [...STRIVO_NATIVE_TOOL_ACTIVITY_LABELS.values(), ...DETAIL_TOOL_ACTIVITY_RULES.values()].flatMap(({ label, kind }) =>
    kind ? [[label, kind] as const] : [],
  ),
)

export const shortText = (value: unknown, limit = 120): string =>
  typeof value === 'string' ? value.trim().slice(0, limit) : ''

/** The form in which tools and skills stand in the tables. */
export const normalizeToolLookupName = (name: unknown): string => shortText(name).toLowerCase().replaceAll('-', '_')

export const getSkillActivityDisplayName = (name: unknown): string =>
  OFFICIAL_SKILL_DISPLAY_NAMES.get(normalizeToolLookupName(name)) ?? shortText(name)

export function resolveToolActivityKindFromToolName(toolName: unknown): ToolActivityKind {
  const name = normalizeToolLookupName(toolName)
  if (TODO_TOOL_NAMES.includes(name)) return 'todo'
  return (STRIVO_NATIVE_TOOL_ACTIVITY_LABELS.get(name) ?? DETAIL_TOOL_ACTIVITY_RULES.get(name))?.kind ?? 'tool'
}

/** A map, since a model may call a tool "constructor". */
function tableOf<T>(rows: Record<string, T>): ReadonlyMap<string, T> {
  return new Map(Object.entries(rows))
}
