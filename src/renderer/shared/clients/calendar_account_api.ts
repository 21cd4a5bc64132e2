import rendererConfig from '../../../base/config.ts'
import { cloudHttpClient } from './cloud_http_client.ts'

const { post } = cloudHttpClient
const { CALENDAR } = rendererConfig

export interface CalendarAccount {
  id: string | number
  [field: string]: unknown
}

/** The CalDAV accounts through which other devices follow the user's calendar. */
export const calendarAccountApi = {
  getAccountList: async (userId: string) => post<CalendarAccount[]>(CALENDAR.getAccountList, { userId }),
  /** `space` names the kind of device that will subscribe. */
  saveAccount: async (userId: string, space: string) => post<CalendarAccount>(CALENDAR.saveAccount, { userId, space }),
  deleteAccount: async (userId: string, id: string | number) => post(CALENDAR.deleteAccount, { userId, id }),
}
