/**
 * Measures the list and the grid with 10,000 notes: a change of sort or section, frames over 50 ms while they scroll,
 * where their time went, and how long cards stay without their preview when the scrolling ends.
 *
 *   npx node dev/bench/scroll_cards.ts
 */
import { setTimeout as delay } from 'node:timers/promises'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { openBench } from './open_bench.ts'

/**
 * The scripts look for blank cards in each tenth frame and average over FRAMES / 10 samples, here
 * 40, so it has to stay a multiple of 10.
 */
const FRAMES = 400

/**
 * Pasted in right behind the opening brace of each script's async function, so every script has
 * its own copy. `until` lets one more frame pass after its condition holds, which means a measured
 * time includes the frame after the change. It has no time limit: a condition that never comes
 * true keeps the script waiting for good.
 */
const PAGE_HELPERS = `
  const frame = () => new Promise(requestAnimationFrame)
  const all = (selector) => [...document.querySelectorAll(selector)]
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }`

/** From the click to the frame with other rows: the median of each kind of change. */
const CHANGES = `(async () => {${PAGE_HELPERS}
  await until(() => all('.g-list-item').length > 3)
  const rows = () => all('.g-list-item').map((row) => row.dataset.noteId).join()
  const medianOf = async (find) => {
    const times = []
    for (let run = 0; run < 10; run++) {
      const target = await find(run % 2)
      const [before, start] = [rows(), performance.now()]
      target.click()
      await until(() => rows() !== before)
      times.push(performance.now() - start)
    }
    return Math.round(times.sort((a, b) => a - b)[5])
  }
  const entries = () => all('.el-dropdown-menu__item')
  const findOrder = async (which) => {
    const find = () => entries().find((one) => one.textContent.includes(['由远到近', '由近到远'][which]))
    await until(() => !entries().length)
    all('[aria-label=排序与视图]')[0].click()
    await until(find)
    return find()
  }
  const sections = [all('.folder-tree .sidebar-row')[1], all('.note-pane > .sidebar-row')[0]]
  return { sort: await medianOf(findOrder), section: await medianOf((which) => sections[which]) }
})()`

/**
 * Has to run before the cards can be scrolled. The menu entries are in the page only some frames
 * after the click on the button, hence the wait between the two clicks. It ends once more than
 * three cards are there.
 */
const SHOW_GRID = `(async () => {${PAGE_HELPERS}
  await until(() => all('.g-list-item').length > 3)
  all('[aria-label=排序与视图]')[0].click()
  await until(() => all('.el-dropdown-menu__item').some((one) => one.textContent.includes('网格视图')))
  all('.el-dropdown-menu__item').find((one) => one.textContent.includes('网格视图')).click()
  await until(() => all('.list-card__item').length > 3)
})()`

/** Scrolls by so many pixels a frame, then waits until every visible card has its preview. */
const scroll = (area: string, step: number) => `(async () => {${PAGE_HELPERS}
  const area = all('${area} .el-scrollbar__wrap')[0]
  area.scrollTop = 0
  await new Promise((next) => setTimeout(next, 500))
  const slow = []
  const observer = new PerformanceObserver((list) => {
    for (const { duration, scripts, renderStart, styleAndLayoutStart, startTime } of list.getEntries())
      slow.push([duration, renderStart - startTime, styleAndLayoutStart - renderStart, startTime + duration - styleAndLayoutStart].map(Math.round).join('/') + ' ' + scripts.map((one) => Math.round(one.duration) + ' ' + one.invoker).join(', '))
  })
  observer.observe({ type: 'long-animation-frame' })
  const times = []
  let blank = 0
  const isBlank = (card) => { const { top, bottom } = card.getBoundingClientRect(); return bottom > 60 && top < innerHeight && !card.querySelector('.draft-img') }
  for (let count = 0, last = performance.now(); count < ${FRAMES}; count++) {
    area.scrollTop += ${step}
    await frame()
    const now = performance.now()
    times.push(now - last)
    last = now
    if (count % 10 === 0) blank += all('.list-card__item').filter(isBlank).length
  }
  const start = performance.now()
  await until(() => {
    const shown = all('.list-card__item').filter((card) => { const { top, bottom } = card.getBoundingClientRect(); return bottom > 60 && top < innerHeight })
    return shown.every((card) => card.querySelector('.draft-img') && [...card.querySelectorAll('img')].every((one) => one.complete))
  })
  await new Promise((next) => setTimeout(next, 100))
  observer.disconnect()
  times.sort((a, b) => a - b)
  return {
    over50: times.filter((time) => time > 50).length, median: Math.round(times[times.length >> 1]), worst: Math.round(times.at(-1)),
    blankWhileScrolling: blank / ${FRAMES / 10}, completeAfter: Math.round(performance.now() - start - 100), slow: slow.slice(0, 12),
  }
})()`

/**
 * The notes are written into the program's folder before it starts, so that it finds them there at
 * its first start.
 */
const { cloud, program, userId } = await openBench()
await makeDataFolder({ appData: program.folders.appData, userId, handwritten: 0.3 })
program.start()
await signIn(program, cloud, userId)
// an empty cloud would take the folders away
await cloud.close()
// the sync with which it starts
await delay(3000)
// Each kind of change is clicked ten times, with `run % 2` switching between two targets. That
// switch is needed: a click that left the same rows in place would never end the wait. Of the ten
// sorted times the one at index 5 is given, the upper of the two middle ones.
console.log('change of sort and of section (ms):', await program.evaluate('main', CHANGES))
// The list has to come before SHOW_GRID. With 400 frames, 40 px a frame ask for 16,000 px and 600
// px for 240,000; the browser stops at the end of the area if that comes first.
for (const step of [40, 600]) await report('.note-rows', step)
await program.evaluate('main', SHOW_GRID)
for (const step of [40, 120, 600]) await report('.cards', step)
await program.remove()

/**
 * In `slow`, up to 12 long frames are told as whole length / before rendering / rendering before
 * layout / the rest, then the scripts. A frame from 1000 that lasts 80 ms, renders from 1050 and
 * lays out from 1060 reads `80/50/10/20`. `completeAfter` has the 100 ms taken off again that the
 * observer gets for its last entries.
 */
async function report(area: string, step: number): Promise<void> {
  console.log(`${area}, ${step} px a frame:`, await program.evaluate('main', scroll(area, step)))
}
