/**
 * Measures turns of the calendar, from the click to the drawn period, on 3,000 events, 200 series and 10,000 notes.
 *
 *   npx node dev/bench/calendar.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { openBench } from './open_bench.ts'
import { median } from './reference.ts'

/**
 * Fills the data folder, signs the program in and runs one script in its main window, which
 * creates 3,200 entries, opens the calendar and times each view and six turns in it. Entries below
 * 3,000 are single events from 300 days back to 64 ahead: number 299 is yesterday at 10:00, as 299
 * % 365 - 300 is -1 and 299 % 11 adds 2 hours to 8:00. The rest are series that began 400 days ago
 * and repeat on one of three sets of weekdays. Each time includes further frames after its
 * condition holds, so that the period is drawn.
 */
const TURNS = `(async () => {
  const frame = () => new Promise(requestAnimationFrame)
  const all = (selector) => [...document.querySelectorAll(selector)]
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }
  await until(() => all('.g-list-item').length > 3)
  const today = new Date().setHours(8, 0, 0, 0)
  const make = (i) => {
    const isSeries = i >= 3000
    const start = today + ((isSeries ? -400 : (i % 365) - 300) * 24 + (i % 11)) * 3600000
    const repeat = isSeries && { repeatDays: ['1_2_3_4_5', '3', '2_6'][i % 3], repeatStartTime: start, repeatEndTime: 0 }
    const times = { startTime: start, startDay: start, endTime: start + 3600000, endDay: start + 3600000 }
    return api.createLocalSchedule({ id: i + 1, uuid: 'e' + i, title: '例会 ' + i, configTime: true, ...times, ...repeat })
  }
  for (let i = 0; i < 3200; i += 100) await Promise.all(Array.from({ length: 100 }, (_, j) => make(i + j)))
  const time = async (element, isDone = () => true) => {
    const start = performance.now()
    element.click()
    await until(isDone)
    await frame()
    return Math.round(performance.now() - start)
  }
  const entry = all('.sidebar-row').find((row) => row.textContent.includes('日程'))
  const open = await time(entry, () => all('.item-event.is-calendar').length)
  const views = {}
  for (const view of all('.view-menu__items li')) {
    const turns = [await time(view)]
    for (let turn = 0; turn < 6; turn++) turns.push(await time(all('[aria-label=向前]')[0]))
    views[view.textContent.trim()] = turns
  }
  return { open, views }
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
// The folder is filled before the program starts, so the notes are there when it first opens its
// data.
await makeDataFolder({ appData: program.folders.appData, userId })
program.start()
try {
  // Signing in still needs the cloud, which is why it can't be closed any sooner than right after
  // this.
  await signIn(program, cloud, userId)
  // an empty cloud would take the folders away
  await cloud.close()
  await table.calibrate()
  const { open, views } = (await program.evaluate('main', TURNS)) as { open: number; views: Record<string, number[]> }
  console.log('ms to each view, then for six turns:', JSON.stringify(views))
  table.add('first opening', open, 300)
  // The first entry of each view is the switch to it and is dropped; the median of its six turns
  // counts. Taking the largest median keeps quick views from hiding a slow one.
  table.add('a turn in its slowest view', Math.max(...Object.values(views).map((turns) => median(turns.slice(1)))), 100)
} finally {
  await program.remove()
}
table.print()
