/** The times from which the sync asks for changes, in `sync_db.json`; an absent one counts as 0. */
export interface SyncTimes {
  note?: number
  noteDir?: number
  relations?: number
  things?: number
  book?: number
  schedule?: number
  scheduleReport?: number
  singleSchedule?: ScheduleDayTime[]
}

export interface ScheduleDayTime {
  /** "YYYY-MM-DD" */
  day: string
  synTime: number
  state: number
}
