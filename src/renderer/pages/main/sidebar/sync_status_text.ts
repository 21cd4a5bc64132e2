import dayjs from 'dayjs'
import { SYNC_MENUS } from '../../../shared/main_config/main.config.ts'
import type { syncState } from '../../../shared/sync/sync_state.ts'

type SyncStatus = Pick<typeof syncState, 'inSync' | 'isSyncError' | 'syncInfo' | 'syncTime'>

/**
 * What the sync button says: one line, or two with the time of the last successful sync below. `hasUnsent` is the
 * core's word on changes that wait, and undefined until it has answered.
 */
export function syncStatusText(
  { inSync, isSyncError, syncInfo, syncTime }: SyncStatus,
  hasUnsent: boolean | undefined,
  now: number,
): readonly string[] {
  if (inSync) return ['同步中']
  const namesOf = (type: string) =>
    SYNC_MENUS.filter(({ event }) => syncInfo[event]?.type === type).map((row) => row.name)
  const [done, failed] = [namesOf('success'), namesOf('error')]
  const ago = timeAgo(syncTime, now)
  const last = syncTime ? `最后同步时间：${ago}` : '尚未同步成功'
  // no part reports a core that has stopped, and a push that is fetched later puts the reports aside
  if (failed.length === SYNC_MENUS.length || (isSyncError && !failed.length)) return ['同步失败，请稍后重试', last]
  if (failed.length) {
    const successes = done.length && !hasUnsent ? `所有${done.join('/')}已同步 ` : ''
    return [`${successes}${failed.join('/')}未同步，请稍后重试 `, last]
  }
  if (hasUnsent) return ['有修改尚未同步，点击立即同步', last]
  if (hasUnsent === undefined || !syncTime) return [last]
  return done.length === SYNC_MENUS.length ? [`${ago} 所有数据已同步`] : ['所有数据已同步！', last]
}

function timeAgo(time: number, now: number): string {
  const minutes = Math.floor((now - time) / 60_000)
  if (minutes >= 0 && minutes < 1440) {
    if (minutes >= 60) return `${Math.floor(minutes / 60)}小时${minutes % 60}分钟前`
    return minutes ? `${minutes}分钟前` : '刚刚'
  }
  const [from, to] = [dayjs(time), dayjs(now)]
  return from.isSame(to, 'month') ? `${to.diff(from, 'day')}天前` : from.format('YYYY-MM-DD')
}
