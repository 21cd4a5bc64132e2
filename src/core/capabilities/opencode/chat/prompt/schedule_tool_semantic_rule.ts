/** Tells the model which tools a calendar request needs: many answer that it is done and have called none. */
import { trimText } from '../../common/text_utils.ts'

export interface ForcedScheduleToolRule {
  readonly ruleId: string
  readonly intent: 'create' | 'update'
  readonly target: 'event' | 'task' | 'mixed'
  readonly requiredTools: readonly string[]
  readonly promptBlock: string
}

const IGNORED = /[\s，。！？、；：,.!?;:（）()[\]{}"'“”‘’]/g
const HELP = /怎么|如何|怎样|在哪|哪里|入口|教程|说明|介绍|是什么|能不能|可以吗|支持/
const DELEGATION = /帮我|替我|给我|为我|请|提醒我/
const QUERY = /有什么|有没有|查看|查询|列出|看看|哪些|多少|是否/
const EVENT = /日程|事件|会议|开会|行程|预约|约会|提醒/
const TASK = /待办|任务|todo|事项|清单|deadline|ddl/
const CREATE = /新建|新增|创建|添加|加一?[个条]|建一?个|设置提醒|设个提醒|提醒我|记得|帮我记/
const CREATE_ON_REQUEST = /安排|预约/
const UPDATE =
  /编辑|修改|更改|改成|改为|调整|变更|延期|延后|推迟|改到|挪到|移动到|换到|重命名|改名|补充|更新|提前[到至为成在]/
const EXPLICIT = /帮我|替我|给我|为我|请|麻烦|需要|想要|我要|我想|提醒我|记得/
const REMINDER_LEAD = /提前(?:\d+|[一二两三四五六七八九十半]+)(?:分钟|小时|天|周)?提醒/
export const TARGET_WORDS = { task: '任务/待办', event: '事件/日程', mixed: '事件（日程）或任务（待办）' }

export function resolveForcedScheduleToolRule(message: string): ForcedScheduleToolRule | undefined {
  const text = trimText(message, 3000).toLowerCase().replace(IGNORED, '')
  const [isEvent, isTask] = [EVENT.test(text), TASK.test(text)]
  if ((!isEvent && !isTask) || QUERY.test(text) || (HELP.test(text) && !DELEGATION.test(text))) return undefined
  const isExplicit = EXPLICIT.test(text)
  const isCreate = CREATE.test(text) || (isExplicit && CREATE_ON_REQUEST.test(text))
  const isUpdate = UPDATE.test(text) && !(isCreate && REMINDER_LEAD.test(text))
  if (!isCreate && !(isExplicit && isUpdate)) return undefined
  return buildRule(isUpdate ? 'update' : 'create', isEvent && isTask ? 'mixed' : isTask ? 'task' : 'event')
}

function buildRule(intent: ForcedScheduleToolRule['intent'], target: ForcedScheduleToolRule['target']) {
  const ruleId = `schedule-${intent}-${target}`
  const words = TARGET_WORDS[target]
  const isCreate = intent === 'create'
  const requiredTools = isCreate ? ['strivo_schedule_create'] : ['strivo_schedule_overview', 'strivo_schedule_update']
  const promptBlock = [
    '强制工具语义规则：',
    `- 本轮用户输入已被规则 ${ruleId} 识别为“${isCreate ? '新增' : '编辑'}${words}”请求。`,
    `- 这不是普通问答，必须在最终答复前调用以下原生工具：${requiredTools.join(' / ')}。`,
    isCreate
      ? `- 新增 ${words} 必须直接调用 strivo_schedule_create；如果关键信息缺失，由工具链按既有能力报错或追问，禁止跳过工具直接编造“已创建”。`
      : `- 编辑已有 ${words} 时，必须先调用 strivo_schedule_overview 定位真实 id 或 uuid，再调用 strivo_schedule_update；未定位到目标前禁止声称已更新。`,
    '- 只有工具返回成功结果后，才能向用户说明已完成；工具失败或没有返回可验证结果时，必须说明未完成或无法确认。',
    // The rule sees only words; the model understands what is wanted.
    '- 如果用户并不想改动自己的日程或待办，例如要翻译或撰写文字、处理笔记，或者只想了解情况，以上各条不适用。',
  ].join('\n')
  return { ruleId, intent, target, requiredTools, promptBlock }
}
