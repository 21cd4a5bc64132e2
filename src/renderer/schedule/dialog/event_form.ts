/** The values of an event's form, and how they depend on each other. */
import {
  type EventEdit,
  type EventFields,
  bringHere,
  remarkOf,
  subjectOf,
  timeFields,
} from '../../../base/schedule/event_changes.ts'
import { NO_REMINDER, reminderChoice, reminderFields } from '../../../base/schedule/reminders.ts'
import { type Occurrence, occurrenceOn } from '../../../base/schedule/repeat_rule.ts'
import { lastDayOf, startDayOf, timesOf as eventTimesOf } from '../../../base/schedule/schedule_days.ts'
import { daysBetween, localDay, localMinute, shiftDay, timeOn } from '../../../base/utils/local_days.ts'
import type { DialogItem } from './dialog_items.ts'
import { type LinkedNoteRef, linkedNotesOf } from './linked_notes.ts'

interface FormTimes {
  startDate: string
  startTime: string
  endDate: string
  endTime: string
}

export interface EventForm extends FormTimes {
  title: string
  remark: string
  isAllDay: boolean
  reminder: number
  repeatDays: string
  links: readonly LinkedNoteRef[]
}

export function eventFormOf({ event, day, ruleDay = day, slot }: DialogItem, now = Date.now()): EventForm {
  if (!event) {
    const blank = { title: '', remark: '', reminder: NO_REMINDER, repeatDays: '', links: [] }
    return { ...blank, ...timesOf(slot ?? nextFullHour(day, now)), isAllDay: slot?.configTime === false }
  }
  const times = timesOf(event.repeatDays ? occurrenceOn(event, ruleDay) : eventTimesOf(event))
  return {
    ...times,
    ...(!event.repeatDays && { startDate: startDayOf(event), endDate: lastDayOf(event) }),
    title: subjectOf(event),
    remark: remarkOf(event),
    isAllDay: !event.configTime,
    reminder: reminderChoice(event),
    repeatDays: event.repeatDays ? (bringHere(event, ruleDay).series.repeatDays ?? '') : '',
    links: linkedNotesOf(event.extInfo),
  }
}

export function eventFieldsOf(form: EventForm): EventFields {
  const { start } = instantsOf(form)
  const { repeatDays } = form
  return {
    ...timeFields(instantsOf(form)),
    ...reminderFields(start, form.isAllDay, form.reminder),
    title: form.title.trim(),
    summary: form.remark,
    desc: form.remark,
    extInfo: JSON.stringify(form.links),
    ...(repeatDays && { repeatDays, repeatStartTime: start, repeatEndTime: 0 }),
  }
}

/** Only what was changed in the form. Another date moves this occurrence alone; all else holds from it on. */
export function eventEditOf(form: EventForm, opened: EventForm, day: string): EventEdit {
  const isNew = (...names: (keyof EventForm)[]) =>
    names.some((name) => JSON.stringify(form[name]) !== JSON.stringify(opened[name]))
  const { title, summary, desc, extInfo } = eventFieldsOf(form)
  const times = instantsOf(form)
  const hasNewTimes = isNew('startDate', 'startTime', 'endDate', 'endTime', 'isAllDay')
  const reminder = reminderFields(times.start, form.isAllDay, form.reminder)
  const following = {
    ...(isNew('title') && { title }),
    ...(isNew('remark') && { summary, desc }),
    ...(isNew('links') && { extInfo }),
    ...(isNew('reminder') && !isNew('isAllDay') && reminder),
  }
  const fields = {
    ...following,
    ...(hasNewTimes && { ...timeFields(times), ...reminder }),
    ...(isNew('repeatDays') && { repeatDays: form.repeatDays }),
  }
  const shownLinks = isNew('links') ? eventFieldsOf(opened).extInfo : undefined
  const old = instantsOf(opened)
  const shown = hasNewTimes ? { ...old, ...reminderFields(old.start, opened.isAllDay, opened.reminder) } : undefined
  return isNew('startDate') && !isNew('repeatDays')
    ? { day, scope: 'one', shown, shownLinks, fields, following }
    : { day, scope: 'future', shown, shownLinks, fields }
}

/** The hour after the current one, on that day. Only from today does it lead into the next day. */
export function nextFullHour(day: string, now: number): Occurrence {
  const next = new Date(now).getHours() + 1
  const hour = day === localDay(now) ? next : Math.min(next, 23)
  return { start: timeOn(day, `${hour}:00`), end: timeOn(day, `${hour + 1}:00`) }
}

export const instantsOf = (times: FormTimes): Occurrence => ({
  start: timeOn(times.startDate, times.startTime),
  end: timeOn(times.endDate, times.endTime),
})

export const timesOf = ({ start, end }: Occurrence): FormTimes => ({
  startDate: localDay(start),
  startTime: localMinute(start),
  endDate: localDay(end),
  endTime: localMinute(end),
})

/** The end keeps its clock time, also across a change of the clocks. */
export const moveStartDate = (times: FormTimes, startDate: string) => ({
  startDate,
  endDate: shiftDay(startDate, daysBetween(times.startDate, times.endDate)),
})

export function moveStartTime(times: FormTimes, startTime: string): FormTimes {
  const { start, end } = instantsOf(times)
  const moved = timeOn(times.startDate, startTime)
  return timesOf({ start: moved, end: moved + Math.max(0, end - start) })
}

/** An end at midnight still belongs to the day that it ends. */
export const endsAtMidnight = (times: FormTimes): boolean =>
  times.endTime === '00:00' && times.endDate === shiftDay(times.startDate, 1)
