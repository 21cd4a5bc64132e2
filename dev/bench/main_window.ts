/**
 * Measures the main window on 10,000 notes in 2,000 folders: the folder tree after a reload, a folder's notes after a
 * click, and what a day of such clicks and reloads leaves in the page.
 *
 *   npx node dev/bench/main_window.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { openBench } from './open_bench.ts'

const PAGE_HELPERS = `
  const frame = () => new Promise(requestAnimationFrame)
  const rows = () => [...document.querySelectorAll('.folder-tree .sidebar-row')]
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }
  const timed = async (act, isDone) => { const start = performance.now(); act(); await until(isDone); return performance.now() - start }
  const title = () => document.querySelector('.m-note-list-header h1')?.textContent
  const choose = (row) => { const name = row.querySelector('.cut').textContent; return timed(() => row.click(), () => title() === name) }
  await until(() => rows().length > 9) // only those in sight are there`

const TIMES = `(async () => {${PAGE_HELPERS}
  const reloads = []
  for (let run = 0; run < 9; run++) {
    // stands at the top, so that it can be seen
    await api.createDir('!' + run, '0')
    const isThere = () => rows().some((row) => row.textContent.includes('!' + run))
    reloads.push(await timed(() => main.emitEvent('REFRESH_BAR'), isThere))
  }
  const clicks = []
  for (const row of rows().slice(1, 10)) clicks.push(await choose(row))
  return { reloads, clicks }
})()`

const DAY = `(async () => {${PAGE_HELPERS}
  for (let run = 0; run < 200; run++) {
    await choose(rows()[1 + (run % 9)])
    main.emitEvent('REFRESH_BAR')
  }
  await new Promise((resolve) => setTimeout(resolve, 1000))
  return { elements: document.querySelectorAll('*').length }
})()`

const median = (times: readonly number[]) => Math.round(times.toSorted((a, b) => a - b)[times.length >> 1] ?? 0)

const { cloud, program, userId } = await openBench()
await makeDataFolder({ appData: program.folders.appData, userId, folders: 2000 })
program.start()
await signIn(program, cloud, userId)
// an empty cloud would take the folders away
await cloud.close()

const { reloads, clicks } = (await program.evaluate('main', TIMES)) as { reloads: number[]; clicks: number[] }
console.log(`folder tree after a reload: ${median(reloads)} ms; a folder's notes after a click: ${median(clicks)} ms`)
for (let round = 1; round <= 4; round++) {
  console.log(`after ${round * 200} clicks and reloads:`, await program.evaluate('main', DAY))
}
await program.remove()
