/** One computer's events with their sync, in the process of the test: a hundred random walks take seconds. */
import { mkdtemp, readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Calendar } from '../../../dev/cloud/planner/calendar.ts'
import { type Call, Refusal } from '../../../dev/cloud/server/call.ts'
import type { Faults } from '../../../dev/cloud/server/faults.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import type { ScheduleRecord } from '../../base/model/schedule_model.ts'
import type { EventChange } from '../../base/schedule/event_changes.ts'
import { queryFields } from '../../base/utils/query_text.ts'
import { SyncTimeDao } from '../domains/note/repo/sync_time_dao.ts'
import { SyncTimeService } from '../domains/note/service/sync_time_service.ts'
import { ScheduleRepo } from '../domains/schedule/repo/schedule_repo.ts'
import { ScheduleService } from '../domains/schedule/service/schedule_service.ts'
import { ScheduleApi } from '../domains/schedule/sync/schedule_api.ts'
import { SyncCalendarDomain } from '../domains/sync/sync_calendar_domain.ts'
import type { CloudClient } from '../platform/http/core_http_client.ts'

export class CalendarCopy {
  zone: string
  readonly schedules: ScheduleService
  readonly folder: string
  private readonly sync: SyncCalendarDomain

  /** `known` is the folder of an earlier run. */
  static async open(cloud: CloudClient, userId: string, zone: string, known?: string): Promise<CalendarCopy> {
    const folder = known ?? (await mkdtemp(join(tmpdir(), 'calendar-')))
    const owner = { userId, cachePath: folder, booksPath: folder }
    const [repo, times] = [new ScheduleRepo(owner), new SyncTimeDao(owner)]
    await Promise.all([repo.open(), times.open()])
    return new CalendarCopy(folder, new ScheduleService(repo), new SyncTimeService(() => times), cloud, zone)
  }

  private constructor(
    folder: string,
    schedules: ScheduleService,
    times: SyncTimeService,
    cloud: CloudClient,
    zone: string,
  ) {
    this.folder = folder
    this.schedules = schedules
    this.zone = zone
    const context = { sendSyncDone: () => undefined, sendSyncError: () => undefined }
    this.sync = new SyncCalendarDomain(context, schedules, times, new ScheduleApi(cloud))
  }

  /** By the clock of this computer. */
  here<T>(work: () => T): T {
    process.env['TZ'] = this.zone
    return work()
  }

  change = (change: EventChange) => this.here(() => this.schedules.applyChange(change))
  syncEvents = (): Promise<boolean> => this.here(() => this.sync.syncEvents())
  events = (): readonly ScheduleRecord[] => this.schedules.getAllSchedule()
  close = (): Promise<void> => removeFolder(this.folder)
}

/** Answers as the development cloud does, without a network. */
export function cloudInProcess(calendar: Calendar, faults: Faults, userId: string): CloudClient {
  const routes = Object.entries(calendar.routes())
  async function answer(url: string, fields: object, file?: string): Promise<string> {
    const path = new URL(url).pathname
    const fault = faults.take(path)
    const beside = {}
    const handle = routes.find(([route]) => path.endsWith(route))?.[1]
    if (typeof handle !== 'function') throw new Error(`no route ${path}`)
    // Others have their turn meanwhile, as on a network.
    await new Promise((resolve) => setImmediate(resolve))
    await fault?.until
    if (fault?.cut === 'before') throw new Error('cut')
    if (fault?.code) return JSON.stringify({ code: fault.code })
    const call = { fields: queryFields(fields), file, userId, beside } as unknown as Call
    const data = outcomeOf(() => handle(call))
    if (fault?.cut) throw new Error('cut')
    await new Promise((resolve) => setImmediate(resolve))
    return fault?.body ?? JSON.stringify({ ...data, ...beside })
  }
  const sent = (fields: object) => Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined))
  const client = {
    post: async (url: string, fields: object) => ({
      status: 200,
      headers: {},
      data: JSON.parse(await answer(url, sent(fields))) as object,
    }),
    requestData: async (url: string, { file, ...fields }: { file: { path: string } }) => {
      try {
        return { code: 0, response: await answer(url, fields, await readFile(file.path, 'utf8')), data: undefined }
      } catch (err) {
        return { code: -1, err }
      }
    },
  }
  return client as unknown as CloudClient
}

function outcomeOf(work: () => unknown) {
  try {
    return { code: 200, data: work() }
  } catch (error) {
    if (error instanceof Refusal) return { code: error.code, msg: error.message }
    throw error
  }
}
