/**
 * The shelf with 2,000 books, or as many as you name, ten to a folder: how long the click in the sidebar, and then one
 * on a folder, take until the first books are shown.
 *
 *   npx node dev/bench/shelf.ts [500]
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { until } from '../drive/driver.ts'
import { START_MS } from '../time_limits.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { median } from './reference.ts'

/**
 * The wait before measuring asks for exactly this number of books, so it has to match what the
 * cloud is seeded with.
 */
const BOOKS = Number(process.argv[2] ?? 2000)

/**
 * `timed` acts, looks once a frame whether the result is there, and counts one more frame. `ids`
 * joins the ids of the books shown: with no books the text is empty and counts as false, so it
 * serves as the test for the first books as well as for a change of books.
 */
const HELPERS = `
  const frame = () => new Promise(requestAnimationFrame)
  const all = (selector) => [...document.querySelectorAll(selector)]
  const timed = async (act, isDone) => {
    const start = performance.now()
    act()
    while (!isDone()) await frame()
    await frame()
    return performance.now() - start
  }
  const entry = (name) => all('.m-sidebar_content button').find((one) => one.textContent.includes(name))
  const ids = () => all('.shelf [data-local-id]').map((book) => book.dataset.localId).join()`

/**
 * Each round goes to another page first and waits for it, so that every opening starts from
 * outside the shelf. The first of the six times is kept apart by the caller.
 */
const OPEN_SHELF = `(async () => {${HELPERS}
  const times = []
  for (let i = 0; i < 6; i++) {
    entry('日程').click()
    while (!document.querySelector('.schedule-page')) await frame()
    times.push(await timed(() => entry('文档空间').click(), ids))
  }
  return times
})()`

/**
 * A folder counts as open when the ids shown differ from those before the click, so two folders
 * clicked in a row must not show the same books. Folders whose count reads 0 are passed over, as
 * no book would appear in them.
 */
const OPEN_FOLDERS = `(async () => {${HELPERS}
  // the folders of the tab before it are there until the next frame, and a click on them leads nowhere
  const folderNames = () => all('.book-pane__folders [role=treeitem]').map((one) => one.textContent).join()
  const others = folderNames()
  all('.header-tabs [role=tab]')[1].dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  while (!folderNames() || folderNames() === others) await frame()
  const times = []
  const folders = all('.book-pane__folders [role=treeitem]').filter((one) => one.querySelector('small').textContent !== '0')
  for (const folder of folders) {
    const before = ids()
    times.push(await timed(() => folder.click(), () => ids() !== before))
  }
  return times
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
const inMain = (code: string) => program.evaluate('main', code)
try {
  // The books are put into the cloud before the program starts, and reach it by way of the sync
  // after the sign-in.
  await cloud.control.seedLarge({ userId, notes: 50, folders: 5, schedules: 10, things: 10, books: BOOKS })
  program.start()
  await signIn(program, cloud, userId)
  const count = () => inMain(`api.getBooks({}).then(({ data }) => data.length)`)
  // Measuring while books are still arriving would mix the sync into the figures.
  await until(START_MS, 'the shelf has not come', async () => (await count()) === BOOKS || undefined)
  await table.calibrate()
  // The first opening is only printed; the goal is held against the median of the other five.
  const [first = 0, ...again] = (await inMain(OPEN_SHELF)) as number[]
  console.log(`the first opening took ${first.toFixed(0)} ms`)
  table.add(`open it with ${BOOKS} books`, median(again), 150)
  table.add('open a folder', median((await inMain(OPEN_FOLDERS)) as number[]), 100)
} finally {
  // Runs after a failure too, the program going before its cloud. The table below is printed only
  // when nothing was thrown.
  await program.remove()
  await cloud.close()
}
table.print()
