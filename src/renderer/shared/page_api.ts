import { calendarAccountApi } from './clients/calendar_account_api.ts'
import { coreApi } from './clients/core_api.ts'
import { notePasswordApi } from './clients/note_password_api.ts'
import { setting } from './clients/settings_api.ts'
import { webapi } from './clients/web_api.ts'

/** The calls that every page has as `api`. */
export const pageApi = { ...coreApi, ...setting, ...webapi, ...calendarAccountApi, ...notePasswordApi }

type SharedApi = typeof pageApi

/** A window that joins further modules to its `api` adds their types here, by declaration merging. */
export interface PageApi extends SharedApi {}

declare global {
  var api: PageApi
}
