/**
 * Measures search and recycle bin on the screen, on 10,000 notes: from the last letter to the first hit, and how long 500
 * notes take to come back.
 *
 *   npx node dev/bench/search_window.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { openBench } from './open_bench.ts'

/**
 * The last line is a step of its own: whatever script this is pasted into first waits for more
 * than three rows in the list. It therefore has to stand inside an async function.
 */
const PAGE_HELPERS = `
  const frame = () => new Promise(requestAnimationFrame)
  const all = (selector) => [...document.querySelectorAll(selector)]
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }
  await until(() => all('.g-list-item').length > 3)`

/**
 * Setting `value` from a script fires no event, so `type` sends `input` itself. A word is typed as
 * its growing beginnings, `2`, `20`, `202`, `2026`, with 80 ms between them and none after the
 * last, where the clock starts. `whole` follows one search until nothing is turning any more; it
 * is never under 300 ms, and its second figure is the longest gap between two frames' checks.
 */
const SEARCH = `(async () => {${PAGE_HELPERS}
  all('.sidebar-search')[0].click()
  await until(() => all('.search-box input').length)
  const box = all('.search-box input')[0]
  const type = (text) => { box.value = text; box.dispatchEvent(new Event('input')) }
  const times = []
  for (const word of ['纪要', '会', '预算', '计划', '2026', '计划 1', '周']) {
    type('')
    await until(() => !all('.hit').length)
    for (let end = 1; end <= word.length; end++) {
      type(word.slice(0, end))
      if (end < word.length) await new Promise((next) => setTimeout(next, 80))
    }
    const start = performance.now()
    await until(() => all('.hit').length || all('.search-empty').length)
    times.push([word, Math.round(performance.now() - start), all('.hit').length])
  }
  type('计划')
  const start = performance.now()
  let [last, slowest] = [start, 0]
  await until(() => { const now = performance.now(); slowest = Math.max(slowest, now - last); last = now; return now - start > 300 && !all('.is-turning').length })
  const whole = [Math.round(performance.now() - start), Math.round(slowest), all('.search-count')[0]?.textContent]
  type('')
  all('.search-veil')[0].dispatchEvent(new MouseEvent('mousedown'))
  return { times, whole }
})()`

/**
 * Rows are ticked as scrolling brings them into the page, 400 px at a time with two frames to draw
 * them. The loop ends only at the bottom with no unticked row left; the `- 1` allows for a
 * fraction of a pixel in `scrollTop`. The timing buffer is enlarged because a full one drops
 * further entries, and cleared so that only requests after the restoring click are listed. The
 * extra second catches late requests and is not part of `ms`.
 */
const RESTORE = `(async () => {${PAGE_HELPERS}
  const { data } = await api.getList(2, 1)
  await Promise.all(data.slice(0, 500).map(({ noteId }) => api.recycleNote(noteId)))
  all('[aria-label=回收站]')[0].click()
  await until(() => all('.recycle-row').length)
  const list = all('.recycle-table .el-scrollbar__wrap')[0]
  while (list.scrollTop + list.clientHeight < list.scrollHeight - 1 || all('.recycle-row:not(.is-checked)').length) {
    for (const row of all('.recycle-row:not(.is-checked)')) row.click()
    list.scrollTop += 400
    await frame()
    await frame()
  }
  performance.setResourceTimingBufferSize(5000)
  performance.clearResourceTimings()
  const start = performance.now()
  all('.recycle__actions button')[0].click()
  await until(() => !all('.recycle-row').length)
  const ms = Math.round(performance.now() - start)
  await new Promise((next) => setTimeout(next, 1000))
  const asked = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)
  return { ms, lists: asked.filter((path) => path.includes('listInRecycle') || path.includes('/list/list') || path.includes('/dir/')) }
})()`

/**
 * The data folder has to be filled before the start, and the cloud is needed until the sign-in is
 * done.
 */
const { cloud, program, userId } = await openBench()
await makeDataFolder({ appData: program.folders.appData, userId })
program.start()
await signIn(program, cloud, userId)
// an empty cloud would take the folders away
await cloud.close()

// The search is measured first, before 500 of the notes go through the recycle bin.
console.log('last letter to first hit (ms, rows):', JSON.stringify(await program.evaluate('main', SEARCH)))
console.log('500 notes restored:', JSON.stringify(await program.evaluate('main', RESTORE)))
await program.remove()
