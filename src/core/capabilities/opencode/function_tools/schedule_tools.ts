/** Events ("event"), to-dos ("task") and follow stars ("nimble"). */
import { z } from 'zod'
import { fieldsOf } from '../../../../base/is_record.ts'
import { trimText } from '../common/text_utils.ts'
import { type ToolCall, ToolError, badArguments, defineDeletion, defineTool } from './define_tool.ts'
import { rememberRename } from './former_names.ts'
import { day, offset, text, time, title } from './fields.ts'
import { linkTo, pageOf, recordsOf, textPageOf, withTimeTexts } from './presentation.ts'
import { withOccurrences } from './repeating_events.ts'
import { findToDoList, inList, listOfNamesake } from './to_do_lists.ts'
import {
  assertFieldsFit,
  assertScopeFits,
  assertTextStays,
  completeEvent,
  askToShorten,
  timeOrDay,
  openEnd,
  putOff,
  NO_END,
} from './schedule_arguments.ts'
import {
  KINDS,
  type Kind,
  wordsOf,
  nameOf,
  keysOf,
  deletionQuestion,
  seriesText,
  wholeSeriesText,
  timeAndWeekday,
  dayText,
  pastText,
  describe,
} from './schedule_words.ts'

const BASE = '/open-model-schedule'

const kind = z.enum(['event', 'task', 'nimble']).describe('event 是日程，task 是待办，nimble 是关注星')
const id = text('查询结果中该事项的 id')
const uuid = text('日程的 uuid，查询结果中有就一并传入').optional()
const oneOf = (values: readonly number[], description: string) =>
  z
    .number()
    .refine((value) => values.includes(value), `只能是 ${values.join('、')}`)
    .optional()
    .describe(description)

const itemFields = {
  startTime: time('日程的开始时间，全天日程只写日期').optional(),
  endTime: time('日程的结束时间。用户没有说就不要传，也不要根据提醒时间推算').optional(),
  desc: text('日程的备注。修改时会取代原有的全部备注，要保留的也写上').optional(),
  repeatDays: z
    .string()
    .regex(/^[1-7](_[1-7])*$/, '须形如 1_3_5')
    .optional()
    .describe('日程每周重复的星期，1 是周一，7 是周日，用下划线连接，如 1_3_5。只能按周重复，没有每月或每年'),
  repeatEndTime: day('重复日程的最后一天，新建时不传表示一直重复；修改时传 0 表示不再有最后一天')
    .or(z.literal(NO_END))
    .optional(),
  expireTime: time('待办的截止时间').optional(),
  localId: text('待办所在清单的 localId，来自 strivo_schedule_task_list 的 lists；"0" 是收集箱（默认）').optional(),
  advanceTime: oneOf([-1, 0, 5, 10, 15, 30], '有具体时刻的事项提前几分钟提醒：0、5、10、15 或 30；-1 不提醒'),
  allDayAdvTime: oneOf(
    [-1, 800, 900, -800, -900, -1900],
    '只有日期的事项何时提醒：800、900 是当天 8 点、9 点；-800、-900、-1900 是前一天 8 点、9 点、19 点；-1 不提醒',
  ),
}

export const SCHEDULE_TOOLS = {
  strivo_schedule_create: defineTool(
    '新建日程（会议、约会、某个时间的提醒）或待办。日程必须有 startTime，不传 endTime 时持续 1 小时；待办用 expireTime，可以不传。',
    {
      type: z.enum(['event', 'task']).default('event').describe('event 是日程（默认），task 是待办'),
      title: title('标题，不含时间和提醒要求'),
      ...itemFields,
    },
    async (args, call) => {
      assertFieldsFit(args)
      const list = await findToDoList(call, args.localId)
      const params = args.type === 'event' ? { ...args, ...completeEvent(args) } : { ...args, localId: list?.localId }
      const item = present(args.type, fieldsOf(await call.post(`${BASE}/create`, params)).item)
      const { word, target } = KINDS[args.type]
      const replyText = `已创建${word} ${describe(item)}${inList(list)}${pastText(args, item)}`
      return { data: { type: args.type, item, replyText }, change: { target, kind: 'create' } }
    },
  ),

  strivo_schedule_overview: defineTool(
    '查询某一天（day）或一段日期（startDay 和 endDay）的日程、待办和关注星；都不传时查询今天。也用它得到修改、删除、完成所需的 id。带 occursOn 的是重复日程：occursOn 是它在这段日期里各次的开始时间，startTimeText 和 endTimeText 是第一次的。没有截止时间的和过期未完成的待办不在其中，用 strivo_schedule_task_list 查询；doneFlag=1 表示已完成。',
    {
      day: day('要查询的一天').optional(),
      startDay: day('范围的第一天').optional(),
      endDay: day('范围的最后一天').optional(),
      offset,
    },
    async ({ offset: from, ...days }, call) => {
      if (!days.day && !days.startDay !== !days.endDay) throw badArguments('startDay 和 endDay 须同时传入')
      const now = timeAndWeekday()
      const startDay = days.day ?? days.startDay ?? now.slice(0, 10)
      const endDay = days.day ?? days.endDay ?? startDay
      const asked = startDay === endDay ? { day: startDay } : { startDay, endDay }
      const { events, tasks, nimbles, ...scope } = fieldsOf(await call.get(`${BASE}/overview`, asked))
      // The core adds what is due on the day after.
      const due = distinct('task', tasks).filter(({ item }) => trimText(item.expireTimeText).slice(0, 10) <= endDay)
      const all = [...distinct('event', withOccurrences(events)), ...due, ...distinct('nimble', nimbles)]
      const { items, ...page } = pageOf(all, from)
      const of = (wanted: Kind) => items.filter((one) => one.kind === wanted).map(({ item }) => item)
      return { data: { ...scope, now, events: of('event'), tasks: of('task'), nimbles: of('nimble'), ...page } }
    },
  ),

  strivo_schedule_task_list: defineTool(
    '查询全部待办，包括没有截止时间的；默认只列未完成的，先到期的在前。用它按标题找到要修改、完成或删除的待办；lists 是所有清单，items 中的 localId 是待办所在的清单。',
    {
      keyword: text('标题中的关键词').optional(),
      doneFlag: z.enum(['0', '1']).default('0').describe('"0" 未完成（默认），"1" 已完成。找不到时也查已完成的'),
      offset,
    },
    async ({ offset: from, ...args }, call) => {
      const { items, lists } = fieldsOf(await call.get(`${BASE}/task/list`, args))
      const tasks = recordsOf(items).map((task) => present('task', task))
      return { data: { now: timeAndWeekday(), lists, ...pageOf(tasks, from) } }
    },
  ),

  strivo_schedule_update: defineTool(
    '修改一个日程、待办或关注星，只传要改的字段。先用 strivo_schedule_overview 或 strivo_schedule_task_list 找到目标。只改 startTime 时日程时长不变，只写另一天的日期时时刻也不变；改期后 id 可能变化，以结果为准。完成待办请用 strivo_schedule_operate。',
    {
      type: kind,
      id,
      uuid,
      title: title('新标题').optional(),
      ...itemFields,
      updateScope: z
        .enum(['one', 'future', 'all'])
        .optional()
        .describe('重复日程必须传：one 只改 occurrenceDay 那一次，future 从那一次起改，all 改整个系列'),
      occurrenceDay: day('重复日程改的是哪一天的那一次，或从哪一天起修改').optional(),
      content: text('关注星的新内容').optional(),
      replaceText: z.boolean().optional().describe('用户要改写或去掉原有的日程备注、待办标题或关注星内容时才传 true'),
    },
    async ({ replaceText, ...args }, call) => {
      assertFieldsFit(args)
      if (Object.keys(args).every((name) => ['type', 'id', 'uuid'].includes(name)))
        throw badArguments('没有要修改的字段')
      const words = args.title ?? args.content
      const { type, id: itemId, occurrenceDay } = args
      const item = await findItem(call, { type, id: itemId, uuid: args.uuid })
      const isOne = item.repeatDays && occurrenceDay && args.updateScope !== 'all'
      const old = isOne ? await findOccurrence(call, item, occurrenceDay) : item
      const list = await findToDoList(call, args.localId)
      const texts = args.type === 'event' ? [old.desc, args.desc] : [old.title ?? old.content, words]
      if (!replaceText) assertTextStays(texts)
      if (args.type === 'event') {
        assertScopeFits(old, args)
        await askToShorten(call, old, args)
      }
      if (words) await rememberRename(keysOf(args.type, old), wordsOf(old), words)
      const change = { ...timeOrDay(old, args), ...openEnd(old, args), ...putOff(old, args), localId: list?.localId }
      const answer = fieldsOf(await call.post(`${BASE}/update`, { ...args, ...change }))
      const updated = present(args.type, answer.item)
      const { word, target } = KINDS[args.type]
      const what = words && words !== wordsOf(old) ? `已将${word}${nameOf(old)}更新为` : `已更新${word}`
      const replyText = `${what} ${describe(updated)}${pastText(args, updated)}`
      return { data: { type: args.type, item: updated, replyText }, change: target && { target, kind: 'update' } }
    },
  ),

  strivo_schedule_delete: defineDeletion(
    '删除一个日程、待办或关注星，无法恢复。先查询找到目标，有多个候选时先问用户要哪一个；之后直接调用，程序会自己请用户确认。重复日程：用户只取消某一天的那一次（如“明天的游泳取消掉”）时必须传 day；要连同全部重复一起删除时传 wholeSeries=true，后来改动过、另有 id 的各次也会一起删除；更早的各次若另有 id，须用其中最早的 id。取消一次之后，它前后各次的 id 不同，再操作前要重新查询。',
    {
      type: kind,
      id,
      uuid,
      day: day('只取消重复日程在这一天的那一次').optional(),
      wholeSeries: z.boolean().optional().describe('用户明确要删除整个重复日程时才传 true'),
    },
    async ({ day: occurrenceDay, wholeSeries, ...target }, call) => {
      const item = await findItem(call, target)
      const isSeries = Boolean(item.repeatDays)
      if (!isSeries && (occurrenceDay || wholeSeries)) throw badArguments('它不是重复日程，不要传 day 和 wholeSeries')
      if (isSeries && Boolean(occurrenceDay) === Boolean(wholeSeries))
        throw badArguments(`这是重复日程（${seriesText(item)}），须在 day 和 wholeSeries 中选一个`)
      // An occurrence that was changed has a name of its own.
      const find = () => (occurrenceDay ? findOccurrence(call, item, occurrenceDay) : findItem(call, target))
      const name = nameOf(await find())
      await call.askToDelete([target.id], async () => {
        const found = await find()
        const question = await deletionQuestion(target.type, found, occurrenceDay)
        return target.type === 'task' ? { question, ...(await listOfNamesake(call, found)) } : { question }
      })
      const answer = fieldsOf(await call.post(`${BASE}/delete`, { ...target, occurrenceDay }))
      const replyText = occurrenceDay
        ? `已删除 ${dayText(occurrenceDay)}的${name}，其他各次保留。`
        : `已删除${KINDS[target.type].word}${name}${isSeries ? `及其全部重复（${wholeSeriesText(item)}）` : ''}`
      return { data: { ...answer, replyText }, change: { target: 'schedule', kind: 'delete' } }
    },
  ),

  strivo_schedule_operate: defineTool(
    '对待办：complete 标记完成，uncomplete 取消完成，move 移到另一个清单。对关注星：top 持续关注，untop 取消持续关注。先查询找到目标。',
    {
      action: z.enum(['complete', 'uncomplete', 'move', 'top', 'untop']).describe('要执行的操作'),
      id,
      type: z.enum(['task', 'nimble']).optional().describe('可以不传，由 action 决定'),
      localId: text('move 的目标清单，来自 strivo_schedule_task_list 的 lists；"0" 是收集箱').optional(),
    },
    async ({ action, id: itemId, localId }, call) => {
      if (action === 'move' && !localId) throw badArguments('move 需要 localId')
      const type = action === 'top' || action === 'untop' ? 'nimble' : 'task'
      const target = { type, id: itemId } as const
      const list = action === 'move' ? await findToDoList(call, localId) : undefined
      await call.post(`${BASE}/operate`, { ...target, action, localId: list?.localId })
      const item = await findItem(call, target)
      return {
        data: {
          type,
          action,
          item,
          replyText: `${OPERATION_REPLIES[action]} ${describe(item)}${inList(list)}`,
        },
      }
    },
  ),

  strivo_schedule_nimble_list: defineTool(
    '查询关注星（用户在手写、录音笔记中标星的片段），最近更新的在前。可按关键词、某一天或一段日期筛选，都不传时返回全部。',
    {
      keyword: text('内容或来源笔记名称中的关键词').optional(),
      day: day('更新于这一天').optional(),
      startDay: day('范围的第一天，须与 endDay 同时传入').optional(),
      endDay: day('范围的最后一天').optional(),
      limit: z.number().int().min(1).optional().describe('最多返回几条'),
      offset,
    },
    async ({ offset: from, ...args }, call) => {
      const { total, items } = fieldsOf(await call.get(`${BASE}/nimble/list`, args))
      const presented = recordsOf(items).map((item) => present('nimble', item))
      return { data: { ...pageOf(presented, from), total } }
    },
  ),

  strivo_schedule_nimble_detail: defineTool(
    '查看一条关注星，可同时取得来源笔记正文的开头（其余用 strivo_note_read 读取）和由它生成的待办。',
    {
      id,
      includeSourceNote: z.boolean().optional().describe('是否附带来源笔记的正文'),
      includeRelatedTasks: z.boolean().optional().describe('是否附带由它生成的待办'),
    },
    async (args, call) => {
      const { item, sourceNote, relatedTasks } = fieldsOf(await call.get(`${BASE}/nimble/detail`, args))
      const note = fieldsOf(sourceNote)
      const data = {
        item: present('nimble', item),
        sourceNote: sourceNote && { ...note, ...textPageOf(note.content), ...linkTo('note', note.id, note.name) },
        relatedTasks: relatedTasks && recordsOf(relatedTasks).map((task) => present('task', task)),
      }
      return { data }
    },
  ),
}

const OPERATION_REPLIES = {
  complete: '已完成待办',
  uncomplete: '已取消完成待办',
  move: '已移动待办',
  top: '已持续关注',
  untop: '已取消持续关注',
}

async function findItem(call: ToolCall, reference: { type: Kind; id: string; uuid?: string }) {
  return present(reference.type, fieldsOf(await call.get(`${BASE}/item`, reference)).item)
}

/** What holds an occurrence of the series now. The core knows the series' own clock, and what was cut off it. */
async function findOccurrence(call: ToolCall, { id, uuid, ...series }: Record<string, unknown>, occurrenceDay: string) {
  const reference = { type: 'event', id: String(id), uuid: trimText(uuid), occurrenceDay } as const
  return findItem(call, reference).catch((error: unknown) => {
    if (error instanceof ToolError && error.code === 500)
      throw badArguments(`${error.message}（${seriesText(series)}）`)
    throw error
  })
}

function present(type: Kind, record: unknown): Record<string, unknown> {
  const item = withTimeTexts(fieldsOf(record))
  if (type !== 'nimble') return { ...item, ...linkTo(type === 'event' ? 'schedule' : 'thing', item.id, item.title) }
  return item.noteName ? { ...item, noteDisplayTitle: linkTo('note', item.noteId, item.noteName).displayTitle } : item
}

/** The core lists an item once for each day of the range that it touches. */
function distinct(type: Kind, list: unknown) {
  const unique = new Map(recordsOf(list).map((item) => [JSON.stringify(item), item]))
  return [...unique.values()].map((item) => ({ kind: type, item: present(type, item) }))
}
