/** Usage reports of the schedule pages. */
import type { ScheduleRecord } from '../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../base/model/things_model.ts'
import { NO_REMINDER, type ReminderFields } from '../../base/schedule/reminders.ts'
import { linkedNotesOf } from './dialog/linked_notes.ts'

type Saved = ReminderFields &
  Partial<Pick<ScheduleRecord, 'repeatDays' | 'summary' | 'extInfo'> & Pick<ThingsRecord, 'expireTime'>>

const TAB_NAMES = { calendar: 'calendar', things: 'task', nimble: 'star' } as const
const VIEW_NAMES = { dayGridMonth: 'month', timeGridWeek: 'week', timeGridDay: 'list' } as const
type Tab = keyof typeof TAB_NAMES
type View = keyof typeof VIEW_NAMES

export function track(event: string, fields: Record<string, string | number>): void {
  globalThis.VexoCollector?.onEvent(event, fields, 'schedule')
}

export function trackHomeView(tab: Tab, view: View): void {
  track('schedule_home_view', { default_tab: TAB_NAMES[tab], current_tab: TAB_NAMES[tab], view_type: VIEW_NAMES[view] })
}

export function trackViewSwitch(before: View, after: View): void {
  if (before !== after)
    track('schedule_view_switch', { view_before: VIEW_NAMES[before], view_after: VIEW_NAMES[after] })
}

export function trackDateSwitch(type: 'date_select' | 'today' | 'prev_month' | 'next_month', view: View): void {
  track('schedule_date_switch', { switch_type: type, view_type: VIEW_NAMES[view] })
}

export function trackTabSwitch(before: Tab, after: Tab): void {
  if (before !== after) track('schedule_tab_switch', { tab_before: TAB_NAMES[before], tab_after: TAB_NAMES[after] })
}

export function trackSave(type: 'event' | 'task', isNew: boolean, item: Saved, isSuccess: boolean): void {
  track('schedule_save', {
    action_type: isNew ? 'create' : 'edit',
    schedule_type: type,
    is_remind: Number(item.hasScheduleTime !== false && (item.advanceTime ?? NO_REMINDER) !== NO_REMINDER),
    repeat_type: repeatTypeOf(item),
    has_deadline: Number(type === 'event' || !!item.expireTime),
    has_memo: Number(!!item.summary?.trim() || linkedNotesOf(item.extInfo).length > 0),
    is_success: Number(isSuccess),
  })
}

function repeatTypeOf({ repeatDays = '' }: Saved): string {
  const codes = repeatDays.split('_').filter(Boolean).toSorted()
  if (codes.join('') === '12345') return 'workday'
  return { 0: 'none', 1: 'weekly', 7: 'daily' }[codes.length] ?? 'custom'
}
