import { appEvent } from '../../../../base/event/app_event.ts'
import { filterYMDTime } from '../../../../base/utils/time_utils.ts'
import { textOrNumberOf } from '../../../../base/read_values.ts'
import { coreApi } from '../../../shared/clients/core_api.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'

interface LinkedSchedule {
  readonly id?: unknown
  readonly uuid?: unknown
  readonly startTime?: unknown
  readonly startDay?: unknown
}

interface LinkedThing {
  readonly id?: unknown
  readonly localId?: unknown
}

/** "tessary" when the assistant showed the link. */
type LinkSource = 'tessary' | 'note_detail'

export async function openScheduleLink(id: string, source: LinkSource = 'note_detail'): Promise<void> {
  const answer = await coreApi.getLocalScheduleList()
  if (answer.code !== 200 || !Array.isArray(answer.data)) return DoneMessage.warning('暂时无法验证该日程，无法打开')
  const schedules = answer.data as readonly LinkedSchedule[]
  const schedule = schedules.find((one) => textOrNumberOf(one.id) === id || one.uuid === id)
  if (!schedule) return DoneMessage.warning('该日程已删除或不存在，无法打开')
  const time = Number(schedule.startTime || schedule.startDay || 0)
  if (!time) return DoneMessage.warning('该日程缺少时间信息，无法打开')

  const shownId = textOrNumberOf(schedule.id) || textOrNumberOf(schedule.uuid) || id
  leaveNote('event', source)
  await mainRouter.push({
    path: `/layout/schedule/calendar/${filterYMDTime(time)}/${encodeURIComponent(shownId)}`,
    query: { openDetail: '1', ...queryOf(source) },
  })
  main.emitEvent('selectEvent', { date: new Date(time), id: shownId })
  main.emitEvent('change-calendar-mode', 'calendar')
}

export async function openThingLink(linked: string, source: LinkSource = 'note_detail'): Promise<void> {
  const id = linked.trim()
  if (!id) return DoneMessage.warning('该任务已删除或不存在，无法打开')
  const answer = await coreApi.getThings({})
  if (answer.code !== 200 || !Array.isArray(answer.data)) return DoneMessage.warning('暂时无法验证该任务，无法打开')
  const thing = (answer.data as readonly LinkedThing[]).find((one) => textOrNumberOf(one.id) === id)
  if (!thing) return DoneMessage.warning('该任务已删除或不存在，无法打开')

  const dirId = textOrNumberOf(thing.localId) || '0'
  leaveNote('task', source)
  await mainRouter.push({
    path: `/layout/schedule/things/${encodeURIComponent(dirId)}/${encodeURIComponent(id)}`,
    query: queryOf(source),
  })
  main.emitEvent('change-calendar-mode', 'things')
  main.emitEvent('THINGS_SEARCH', { dirId, id })
}

function leaveNote(kind: 'event' | 'task', source: LinkSource): void {
  globalThis.VexoCollector?.onEvent('schedule_detail_view', { schedule_type: kind, source_page: source }, 'schedule')
  appEvent.emit('hide-mce')
  appEvent.emit('hide-mind')
}

const queryOf = (source: LinkSource) => (source === 'tessary' ? { source_page: 'tessary_result' } : {})
