/**
 * Measures, on 2,000 to-dos in 100 lists, how long a list takes to open and a tick to show, and how long a key takes in
 * a note of 500 lines on the desktop.
 *
 *   npx node dev/bench/todo_lists.ts
 */
import { setTimeout as delay } from 'node:timers/promises'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { median } from './reference.ts'

const LISTS = `(async () => {
  const frame = () => new Promise(requestAnimationFrame)
  const all = (selector) => [...document.querySelectorAll(selector)]
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }
  const lists = []
  for (let i = 0; i < 100; i++) lists.push((await api.addThingsDirList('清单' + (i + 1))).data.localId)
  const sizes = lists.map((_, i) => (i === 99 ? 500 : 15))
  for (const [i, localId] of lists.entries())
    await Promise.all(Array.from({ length: sizes[i] }, (_, j) => api.addThings({ title: '第 ' + j + ' 件事', localId })))
  await until(() => all('.sidebar-row').some((row) => row.textContent.includes('日程')))
  all('.sidebar-row').find((row) => row.textContent.includes('日程')).click()
  await until(() => all('.calendar-radio-group button').length)
  all('.calendar-radio-group button')[1].click()
  await until(() => all('.things-pane .done-ring').length === 100)
  const time = async (element, isDone) => {
    const start = performance.now()
    element.click()
    await until(isDone)
    return Math.round(performance.now() - start)
  }
  const times = { open: [], tick: [] }
  for (const name of ['清单100', '清单50', '清单100', '清单7', '清单100']) {
    const row = all('.things-pane .sidebar-row').find((one) => one.querySelector('.cut')?.textContent === name)
    times.open.push(await time(row, () => all('.things-page h1')[0].textContent.trim() === name && all('.m-things-item').length))
  }
  for (let i = 0; i < 5; i++) {
    const box = all('.m-things-item:not(.is-done) .tick-box')[i]
    times.tick.push(await time(box, () => !box.isConnected || box.ariaChecked === 'true'))
    await new Promise((resolve) => setTimeout(resolve, 500))
  }
  shell.send('notify_desktop_note', { event: 'add', localId: lists[99] })
  return times
})()`

const TYPING = `(async () => {
  const frame = () => new Promise(requestAnimationFrame)
  const lines = () => document.querySelectorAll('.todo-editor-list-item')
  while (lines().length < 500) await frame()
  const line = lines()[250]
  document.querySelector('.todo-editor-container').focus()
  getSelection().collapse(line.firstChild, 2)
  const times = []
  for (let i = 0; i < 40; i++) {
    const start = performance.now()
    document.execCommand('insertText', false, '字')
    times.push(performance.now() - start)
    await frame()
  }
  return times
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
program.start()
try {
  await waitFor('login')
  const login = cloud.control.logIn({ userId })
  await program.evaluate(
    'login',
    `loginBridge.saveUserInfo(${JSON.stringify(cloud.accounts.loginAnswer(login))})
     shell.send('login_success', ${JSON.stringify(login)})`,
  )
  await waitFor('main')
  await table.calibrate()
  const { open, tick } = (await program.evaluate('main', LISTS)) as Record<'open' | 'tick', number[]>
  table.add('open a list', median(open), 100)
  table.add('a tick', median(tick), 100)
  await waitFor('desktop-note')
  table.add(
    'a key in a desktop note of 500 lines',
    median((await program.evaluate('desktop-note', TYPING)) as number[]),
    50,
  )
} finally {
  await program.remove()
  await cloud.close()
}
table.print()

async function waitFor(window: string): Promise<void> {
  while (!(await program.windows()).includes(window)) await delay(50)
}
