import { isRecord } from '../../../../base/is_record.ts'
import {
  type CliNoteQuerySettings,
  isCliDataAccessCapabilities,
  isCliNoteQueryRangeDays,
} from '../../../../base/node/cli_settings.ts'
import { parseJson } from '../../../../base/read_values.ts'

export type CliRemoteSettings = Omit<CliNoteQuerySettings, 'updatedAt'>

/** What outside tools may read, as the user has set it on the page behind the link; null for no setting. */
export function parseCliRemoteSettings(value: unknown): CliRemoteSettings | null {
  if (value === undefined || value === null) return null
  const snapshot = typeof value === 'string' ? parseJson(value) : undefined
  if (isRecord(snapshot) && Object.keys(snapshot).length === 3 && snapshot['version'] === 1) {
    const { noteQueryRangeDays, capabilities } = snapshot
    const isRange = typeof noteQueryRangeDays === 'number' && isCliNoteQueryRangeDays(noteQueryRangeDays)
    if (isRange && isCliDataAccessCapabilities(capabilities)) {
      const { note, schedule, office } = capabilities
      return { noteQueryRangeDays, capabilities: { note, schedule, office } }
    }
  }
  throw new Error('远端设置快照无效')
}
