import { errorMessage } from '../../base/error_message.ts'
import type { ScheduleRecord } from '../../base/model/schedule_model.ts'
import type { EventChange } from '../../base/schedule/event_changes.ts'
import { eventUuid, nextItemId } from '../../base/schedule/item_ids.ts'
import { cloudDayOf } from '../../base/schedule/schedule_days.ts'
import { coreApi } from '../shared/clients/core_api.ts'

interface Answer {
  readonly code: number
  readonly msg: string
  readonly data?: unknown
}

/** Stores all of a change and pushes its days, or takes back what was made and answers the reason of the refusal. */
export async function applyEventChange(
  change: EventChange,
  known: readonly ScheduleRecord[],
): Promise<string | undefined> {
  const created: ScheduleRecord[] = []
  const refusal = await store(change, new Set(known.map(({ id }) => id)), created).catch(errorMessage)
  if (refusal)
    for (const { id, uuid } of created) {
      const { code } = await coreApi.deleteLocalSchedule(id, uuid)
      if (code !== 200) shell.logger.error('[schedule] a half-made change could not be taken back', id)
    }
  const changed = refusal ? created : [...created, change.update, change.remove].filter((event) => !!event)
  for (const day of new Set(changed.map(cloudDayOf))) void pushDay(day)
  return refusal
}

async function store(
  { create, update, remove }: EventChange,
  taken: ReadonlySet<number>,
  created: ScheduleRecord[],
): Promise<string | undefined> {
  for (const fields of create) {
    const id = nextItemId((one) => taken.has(one))
    const event = { ...fields, id, uuid: eventUuid(id, fields.repeatDays), delFlag: 0 }
    const refusal = refusalOf(await coreApi.createLocalSchedule({ ...event }))
    if (refusal) return refusal
    created.push(event)
  }
  if (update) return refusalOf(await coreApi.updateLocalSchedule({ ...update }))
  if (!remove) return undefined
  // An event that is gone already counts as deleted.
  const { code, msg } = await coreApi.deleteLocalSchedule(remove.id, remove.uuid)
  return code === 200 ? undefined : msg || '日程删除失败'
}

/** The core also refuses with code 200: then its data is a text, or missing. */
function refusalOf({ code, msg, data }: Answer): string | undefined {
  if (code !== 200) return msg || '保存失败'
  if (typeof data === 'string') return data || '保存失败'
  return data ? undefined : '保存失败'
}

/** What fails here waits for the next sync. */
async function pushDay(day: string): Promise<void> {
  const { code, msg } = await coreApi.pushOneSchedule(day)
  if (code !== 200) shell.logger.error('[schedule] push failed', day, msg)
}
