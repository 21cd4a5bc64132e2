import dayjs from 'dayjs'
import { fieldsOf } from '../../../base/is_record.ts'
import { decodeName } from '../../../base/note_name.ts'
import { firstText } from '../history_store/loose_values.ts'

export type HomeRecommendationStatistics = ReturnType<typeof computeHomeRecommendationStatistics>

const WEEK_MS = 7 * 86_400_000
const UNTITLED = /^(?:未命名|无标题|新建笔记)(?:笔记)?\s*\d*$/

/** The week begins on Monday. */
export function startOfWeek(now: number): number {
  const today = dayjs(now).startOf('day')
  return today.subtract((today.day() + 6) % 7, 'day').valueOf()
}

/** What the recommendations know of the user, under the names that the cloud's texts use as placeholders. */
export function computeHomeRecommendationStatistics(list: readonly unknown[], agenda: readonly unknown[], now: number) {
  const [today, week, recent] = [dayjs(now).startOf('day').valueOf(), startOfWeek(now), now - WEEK_MS]
  const notes = list
    .map(fieldsOf)
    .filter(({ isDel, appDel }) => Number(isDel) !== 1 && Number(appDel) !== 1)
    .map((note) => {
      const times = [note.createTime, note.updateTime].map((time) => Number(time) || 0)
      const lengths = [fieldsOf(note.thumbInfo).audioDuration, note.audioDuration, note.wavTime, note.audioLength]
      const dir = firstText(note.dir)
      return {
        name: decodeName(firstText(note.noteName)),
        times,
        editTime: Math.max(...times),
        isRecording: lengths.some((length) => Number(length) > 0),
        folder: dir || firstText(note.dirName),
        folderName: decodeName(firstText(note.dirName, dir === '0' ? '默认' : dir)),
      }
    })
    .toSorted((a, b) => b.editTime - a.editTime)
  const since = (start: number, among = notes) =>
    among.filter(({ times }) => times.some((time) => time >= start && time <= now))
  const recordings = notes.filter(({ isRecording }) => isRecording)
  const filed = since(recent).filter(({ folder }) => folder)
  const [busiest = []] = [...Map.groupBy(filed, ({ folder }) => folder).values()].toSorted(
    (a, b) => b.length - a.length,
  )

  const endOfToday = dayjs(now).endOf('day').valueOf()
  const schedulesSince = (start: number) => {
    const counted = agenda.map(fieldsOf).filter(({ delFlag, isDel, repeatDays, startTime }) => {
      const isWithin = Number(startTime) >= start && Number(startTime) <= endOfToday
      return Number(delFlag) !== 1 && Number(isDel) !== 1 && (isWithin || firstText(repeatDays))
    })
    return new Set(counted.map((one) => firstText(one.uuid, one.scheduleId, one.id, one.sn))).size
  }
  return {
    today_note_count: since(today).length,
    week_note_count: since(week).length,
    recent_7d_note_count: since(recent).length,
    today_schedule_count: schedulesSince(today),
    week_schedule_count: schedulesSince(week),
    week_recording_note_count: since(week, recordings).length,
    recent_7d_recording_note_count: since(recent, recordings).length,
    latest_recording_note_title: recordings[0]?.name ?? '',
    untitled_note_count: notes.filter(({ name }) => UNTITLED.test(name)).length,
    folder_name: busiest[0]?.folderName ?? '',
    folder_note_count: busiest.length,
  }
}
