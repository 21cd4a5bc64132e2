/** What outside tools may reach through the command-line daemon, for each account. Read anew at every request. */
import { readFileSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { KeyedQueue } from '../async.ts'
import { fieldsOf, isRecord } from '../is_record.ts'
import { type SessionScope, getSessionFilePath } from './session_store.ts'
import { readStored, writeWholeFile } from './whole_file.ts'

export interface CliDataAccessCapabilities {
  readonly note: boolean
  readonly schedule: boolean
  readonly office: boolean
}

export interface CliNoteQuerySettings {
  /** Notes created more days ago are out of reach; 0 sets no limit. */
  readonly noteQueryRangeDays: number
  readonly capabilities: CliDataAccessCapabilities
  /** 0 while nothing was saved. */
  readonly updatedAt: number
}

/** The settings page keeps this order. */
export const CLI_NOTE_QUERY_RANGE_OPTIONS: readonly number[] = [0, 90, 30, 7]
export const DEFAULT_CLI_NOTE_QUERY_RANGE_DAYS = 0
export const CLI_DATA_ACCESS_DENIED_MESSAGE = '当前 CLI 未授权该数据访问能力'

const ALL_ALLOWED: CliDataAccessCapabilities = { note: true, schedule: true, office: true }
const saves = new KeyedQueue()

export const getCliSettingsFilePath = (): string => join(dirname(getSessionFilePath('cli')), 'settings.json')

export const isCliNoteQueryRangeDays = (value: unknown): boolean =>
  (value === null || typeof value !== 'object') && CLI_NOTE_QUERY_RANGE_OPTIONS.includes(Number(value))

export const isCliDataAccessCapabilities = (value: unknown): value is CliDataAccessCapabilities =>
  isRecord(value) &&
  Object.keys(value).length === 3 &&
  Object.keys(ALL_ALLOWED).every((kind) => typeof value[kind] === 'boolean')

/** Never fails: a missing or unusable entry allows everything. */
export function loadCliNoteQuerySettings(userId = '', path = getCliSettingsFilePath()): CliNoteQuerySettings {
  const { noteQueryRangeDays, capabilities = ALL_ALLOWED, updatedAt } = fieldsOf(readAccounts(path)[userId.trim()])
  return isCliNoteQueryRangeDays(noteQueryRangeDays) && isCliDataAccessCapabilities(capabilities)
    ? toEntry(noteQueryRangeDays, capabilities, Number(updatedAt) || 0)
    : toEntry(DEFAULT_CLI_NOTE_QUERY_RANGE_DAYS, ALL_ALLOWED, 0)
}

/** Fails on a file that cannot be read: replacing it would open the other accounts' data to tools again. */
export async function saveCliNoteQuerySettings(
  userId: string,
  settings: unknown,
  path = getCliSettingsFilePath(),
): Promise<CliNoteQuerySettings> {
  const { noteQueryRangeDays, capabilities } = fieldsOf(settings)
  if (!userId.trim()) throw new Error('当前 CLI 账号无效，请重新登录')
  if (!isCliNoteQueryRangeDays(noteQueryRangeDays))
    throw new Error('笔记可查询时间仅支持全部数据、最近90天、最近30天或最近7天')
  if (!isCliDataAccessCapabilities(capabilities)) throw new Error('访问能力配置无效，请重新打开设置页面')
  return saves.run(path, async () => {
    const stored = await readStored(path, (bytes) => accountsOf(bytes.toString('utf8')))
    const entry = toEntry(noteQueryRangeDays, capabilities, Date.now())
    const accounts = { ...(stored.kind === 'found' ? stored.value : {}), [userId.trim()]: entry }
    await mkdir(dirname(path), { recursive: true })
    await writeWholeFile(path, JSON.stringify({ version: 1, accounts }, null, 2), { mode: 0o600, isShared: true })
    return entry
  })
}

/** The desktop program is never restricted. */
export function isCliDataAccessAllowed(
  kind: keyof CliDataAccessCapabilities,
  { sessionScope, userId }: { readonly sessionScope: SessionScope; readonly userId: string },
  load: (userId: string) => CliNoteQuerySettings = loadCliNoteQuerySettings,
): boolean {
  return sessionScope !== 'cli' || (userId.trim() !== '' && load(userId.trim()).capabilities[kind])
}

function toEntry(days: unknown, { note, schedule, office }: CliDataAccessCapabilities, updatedAt: number) {
  return { noteQueryRangeDays: Number(days), capabilities: { note, schedule, office }, updatedAt }
}

const accountsOf = (text: string) => fieldsOf(fieldsOf(JSON.parse(text))['accounts'])

function readAccounts(path: string): Readonly<Record<string, unknown>> {
  try {
    return accountsOf(readFileSync(path, 'utf8'))
  } catch {
    return {} // the defaults hold, and the file stays as it is
  }
}
