import { onScopeDispose } from 'vue'
import { pageStorage } from '../../base/page_storage.ts'
import { listOf } from '../../base/read_values.ts'
import { readReminderNotice } from '../../base/schedule/reminder_notice.ts'
import { localDay, localMinute } from '../../base/utils/local_days.ts'
import { coreApi } from '../shared/clients/core_api.ts'

const MINUTE_MS = 60_000
const FIRST_POLL_MS = 5000
/** After a sleep, reminders up to this age are still shown. */
const CATCH_UP_MS = 60 * MINUTE_MS

/** What was shown in the last minute, which a new start of the program asks for again. */
const SHOWN_KEY = 'shown_reminders_'

type AskCore = (
  day: string,
  minute: string,
) => Promise<{ code: number; data?: { id: unknown; series?: string }[] | undefined }>

/** Shows due reminders as long as the caller lives. */
export function useReminderPoll(): void {
  const polls = [
    createReminderPoll('schedule', coreApi.getNeedRemindSchedule, Date.now()),
    createReminderPoll('thing', coreApi.getNeedRemindThing, Date.now()),
  ]
  const pollAll = () => {
    // with the minute, since reminders are for full minutes
    timer = window.setTimeout(pollAll, MINUTE_MS - (Date.now() % MINUTE_MS))
    for (const poll of polls)
      poll(Date.now()).catch((error: unknown) => shell.logger.error('[reminder] poll failed', error))
  }
  let timer = window.setTimeout(pollAll, FIRST_POLL_MS)
  onScopeDispose(() => window.clearTimeout(timer))
}

/** The core answers for one exact minute, so each poll asks for every minute since the last answered one. */
export function createReminderPoll(type: 'schedule' | 'thing', ask: AskCore, since: number) {
  const shown = new Set(listOf(pageStorage.getJson(SHOWN_KEY + type)))
  let answered = since
  return async (now: number): Promise<void> => {
    // The last minute is asked for again: an item may have been made in the rest of it.
    const from = Math.min(Math.max(answered, now - CATCH_UP_MS), now)
    for (let time = from - (from % MINUTE_MS); time <= now; time += MINUTE_MS) {
      const [day, minute] = [localDay(time), localMinute(time)]
      const { code, data = [] } = await ask(day, minute)
      if (code !== 200) return
      answered = time
      for (const item of data) {
        const key = [item.series ?? item.id, day, minute].join(' ')
        if (shown.has(key)) continue
        shown.add(key)
        pageStorage.setJson(
          SHOWN_KEY + type,
          [...shown].filter((one) => String(one).endsWith(`${day} ${minute}`)),
        )
        const needNoticeItem = JSON.stringify({ ...item, msgType: type })
        shell.send('show-msg', { type, needNoticeItem, notice: readReminderNotice(needNoticeItem) })
      }
    }
  }
}
