import { NOTE_TYPE } from '../../../base/constants.ts'
import { type ByNoteType, ofNoteType } from '../../../base/note_types.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { filterYMDTime } from '../../../base/utils/time_utils.ts'
import { accountApi } from '../clients/account_api.ts'

const NOTE_ICONS: ByNoteType<string> = {
  [NOTE_TYPE.RICH]: 'SVG_richIcon',
  [NOTE_TYPE.COMPLEX]: 'SVG_complexIcon',
  [NOTE_TYPE.RECORD]: 'SVG_recordIcon',
  [NOTE_TYPE.MIXTURE]: 'SVG_fusionIcon',
  [NOTE_TYPE.MIND]: 'SVG_mindIcon',
}

/** As device reports name it: every system but macOS counts as Windows. */
export const getPlatformName = (): 'Mac' | 'Windows' => (shell.isMac ? 'Mac' : 'Windows')

/** The icon of a note's kind, a `NOTE_TYPE` code; "" for any other value. */
export const getNoteTypeIcon = (kind: unknown): string =>
  (typeof kind === 'string' && ofNoteType(NOTE_ICONS, kind)) || ''

/** "2026-03-01", or "2026-03-01,2026-03-09" for the first and the last of several days. */
export function formatDateRange(dates: readonly Date[]): string {
  const ends = dates.length > 1 ? [dates[0], dates.at(-1)] : dates
  return ends.map((date) => filterYMDTime(Number(date))).join(',')
}

/** After a sign-in: the terms have been accepted, and the account learns of this computer. Nobody waits for it. */
export function reportLoginDevice(userId: string, status: number): void {
  storag.setStrivoPrivacy()
  accountApi.saveDeviceStatus(getPlatformName(), userId, status).catch((error: unknown) => {
    console.error('[account] this computer is reported at the next sign-in', error)
  })
}
