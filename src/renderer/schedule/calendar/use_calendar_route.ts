import { onUnmounted, ref, watch } from 'vue'
import { firstDayOf, occurrenceOn, ruleDaysOn } from '../../../base/schedule/repeat_rule.ts'
import { onDay, startDayOf } from '../../../base/schedule/schedule_days.ts'
import { localDay, middayOf } from '../../../base/utils/local_days.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { calendarDataStatus, reloadCalendar, selectDate } from '../calendar_state.ts'
import { shownItem } from './calendar_edits.ts'

/** Follows links and search hits. Answers the id of the event that is to be marked. */
export function useCalendarRoute() {
  const markedId = ref('')

  async function follow(): Promise<void> {
    const route = mainRouter.currentRoute.value
    if (route.name !== 'calendar') return
    const { date, id } = route.params
    const day = typeof date === 'string' ? localDay(middayOf(date)) : ''
    if (day) selectDate(day)
    markedId.value = typeof id === 'string' ? id : ''
    if (!id || route.query['openDetail'] !== '1') return

    await reloadCalendar()
    const named = calendarDataStatus.localSchedules.filter((one) => String(one.id) === id || one.uuid === id)
    const event = named.find(onDay(day)) ?? named[0]
    if (!event || mainRouter.currentRoute.value.fullPath !== route.fullPath) return
    const ruleDay = event.repeatDays && (ruleDaysOn(event, day)[0] ?? firstDayOf(event))
    const ownDay = ruleDay ? localDay(occurrenceOn(event, ruleDay).start) : startDayOf(event)
    selectDate(ownDay)
    if (shownItem.value?.event?.uuid !== event.uuid)
      shownItem.value = { mode: 'schedule_info', day: ownDay, event, ruleDay }
  }

  watch(() => mainRouter.currentRoute.value.fullPath, follow, { immediate: true })
  // The same link a second time does not change the route.
  onUnmounted(main.onEvent('selectEvent', () => void follow()))
  return markedId
}
