import { fieldsOf } from '../../../../base/is_record.ts'
import type {
  ChangeScope,
  EventChange,
  EventFields,
  EventRef,
  ShownOccurrence,
} from '../../../../base/schedule/event_changes.ts'

type FieldType = 'number' | 'boolean' | 'string'

/** What pages may set of an event. */
const FIELDS: Readonly<Partial<Record<keyof EventFields, FieldType>>> = {
  title: 'string',
  summary: 'string',
  desc: 'string',
  extInfo: 'string',
  startTime: 'number',
  endTime: 'number',
  startDay: 'number',
  endDay: 'number',
  startTimeStr: 'string',
  endTimeStr: 'string',
  timeZone: 'string',
  configTime: 'boolean',
  hasScheduleTime: 'boolean',
  advanceTime: 'number',
  allDayAdvTime: 'number',
  repeatDays: 'string',
  repeatStartTime: 'number',
  repeatEndTime: 'number',
}
const DAY = /^\d{4}-\d{2}-\d{2}$/
const SCOPES = ['one', 'future', 'all'] as const satisfies readonly ChangeScope[]

/** Throws for what is no change of an event. */
export function readEventChange(json: string): EventChange {
  const sent = fieldsOf(JSON.parse(json))
  if (sent['kind'] === 'create') {
    const fields = eventFields(sent['fields'])
    if (!fields.startTime || !fields.endTime || !fields.startDay || !fields.endDay) throw new TypeError('no times')
    return { kind: 'create', fields: fields as EventFields }
  }
  const event = eventRef(sent['event'])
  if (sent['kind'] === 'edit') {
    const edit = fieldsOf(sent['edit'])
    const [fields, following] = [edit['fields'], edit['following']].map(eventFields)
    const shown = shownOccurrence(edit['shown'])
    const shownLinks = typeof edit['shownLinks'] === 'string' ? edit['shownLinks'] : undefined
    return { kind: 'edit', event, edit: { fields: fields ?? {}, following, shown, shownLinks, ...occurrence(edit) } }
  }
  if (sent['kind'] === 'delete') return { kind: 'delete', event, deletion: occurrence(fieldsOf(sent['deletion'])) }
  throw new TypeError('no change of an event')
}

function eventFields(sent: unknown): Partial<EventFields> {
  const fields = fieldsOf(sent)
  return Object.fromEntries(
    Object.entries(FIELDS).flatMap(([name, type]) => (typeof fields[name] === type ? [[name, fields[name]]] : [])),
  )
}

function eventRef(sent: unknown): EventRef {
  const { id, uuid } = fieldsOf(sent)
  return { id: Number(id) || 0, uuid: typeof uuid === 'string' ? uuid : undefined }
}

function shownOccurrence(sent: unknown): ShownOccurrence | undefined {
  const { start, end } = fieldsOf(sent)
  return typeof start === 'number' && typeof end === 'number' ? { ...eventFields(sent), start, end } : undefined
}

function occurrence({ day, scope }: Readonly<Record<string, unknown>>): { day: string; scope: ChangeScope } {
  const known = SCOPES.find((one) => one === scope)
  if (typeof day !== 'string' || !DAY.test(day) || !known) throw new TypeError('no occurrence')
  return { day, scope: known }
}
