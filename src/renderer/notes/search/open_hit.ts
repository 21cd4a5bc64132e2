import { nextTick } from 'vue'
import { appEvent } from '../../../base/event/app_event.ts'
import { typedKeyword } from '../../../base/search_keyword.ts'
import { startDayOf } from '../../../base/schedule/schedule_days.ts'
import { timeOn } from '../../../base/utils/local_days.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { leaveRecord } from '../open/leave_record.ts'
import { markSearchedWord } from '../state/searched_note.ts'
import { HIT, type SearchHit } from './search_hits.ts'

/** Shows a hit where it lives, unless the user stays with what runs in the open note. */
export async function openHit(hit: SearchHit): Promise<void> {
  if (!(await leaveRecord())) return
  if (hit.type === HIT.NOTE) {
    markSearchedWord(hit.item.noteId, typedKeyword(appStore.globalSearchKey).trim())
    appEvent.emit('switch-tabs', hit.item.type, hit.item.noteId)
    return
  }
  appEvent.emit('hide-mce')
  appEvent.emit('hide-mind')
  switch (hit.type) {
    case HIT.THING: {
      const { id, localId } = hit.item
      const path = `/layout/schedule/things/${encodeURIComponent(localId)}/${encodeURIComponent(id)}`
      if (!mainRouter.currentRoute.value.fullPath.includes(path)) await mainRouter.push(path)
      main.emitEvent('change-calendar-mode', 'things')
      main.emitEvent('THINGS_SEARCH', { dirId: localId, id })
      return
    }
    case HIT.NIMBLE:
      shell.send('new_window', { name: 'nimble-star' })
      return
    case HIT.SCHEDULE: {
      const [day, id] = [startDayOf(hit.item), hit.item.id || hit.item.uuid]
      await mainRouter.push(`/layout/schedule/calendar/${day}/${encodeURIComponent(id)}`)
      main.emitEvent('selectEvent', { date: new Date(timeOn(day)), id })
      main.emitEvent('change-calendar-mode', 'calendar')
      return
    }
    case HIT.BOOK:
      await mainRouter.push({ name: 'book' })
      await nextTick() // the shelf hears it once it is there
      main.emitEvent('BOOK_CHANGE_DIR', hit.item.localId)
  }
}
