import rendererConfig from '../../../base/config.ts'
import { cloudHttpClient } from './cloud_http_client.ts'

const { post } = cloudHttpClient
const { CALENDAR } = rendererConfig

/** One device that has a password. */
export interface CalDavAccount {
  readonly id: string | number
  /** The kind of device. */
  readonly space: string
  readonly createTime: number
  /** Missing for a password that was never used. */
  readonly updateTime?: number
}

/** What the user types into the other calendar. The cloud tells it once. */
export interface CalDavCredentials {
  readonly username: string
  readonly password: string
  readonly url: string
}

/** The CalDAV accounts through which other devices follow the user's calendar. */
export const calendarAccountApi = {
  getAccountList: async (userId: string) => post<CalDavAccount[]>(CALENDAR.getAccountList, { userId }),
  /** `space`: for which kind of device the password is. */
  saveAccount: async (userId: string, space: string) =>
    post<CalDavCredentials>(CALENDAR.saveAccount, { userId, space }),
  deleteAccount: async (userId: string, id: string | number) => post(CALENDAR.deleteAccount, { userId, id }),
}
