/**
 * Measures how long a week of 100 events and to-dos, with 50 recordings linked to them, takes to be collected for its
 * report: from the click until the service is asked.
 *
 *   npx node dev/bench/week_report.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { median } from './reference.ts'

const [RECORDINGS, ITEMS] = [50, 100]

const COLLECT = `(async () => {
  const frame = () => new Promise(requestAnimationFrame)
  const all = (selector) => [...document.querySelectorAll(selector)]
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }
  let notes = []
  while (notes.length < ${RECORDINGS}) {
    notes = (await api.getList()).data ?? []
    await new Promise((resolve) => setTimeout(resolve, 200))
  }
  const noon = new Date().setHours(12, 0, 0, 0)
  const times = { startTime: noon, startDay: noon, endTime: noon + 3600000, endDay: noon + 3600000 }
  for (let i = 0; i < ${ITEMS}; i++) {
    const { noteId, noteName } = notes[i % ${RECORDINGS}]
    const extInfo = JSON.stringify([{ noteId, noteName, noteType: 2 }])
    await (i % 2
      ? api.addThings({ title: '事 ' + i, localId: '0', expireTime: noon, extInfo })
      : api.createLocalSchedule({ id: i + 1, uuid: 'e' + i, title: '会 ' + i, configTime: true, ...times, extInfo }))
  }
  all('.sidebar-row').find((row) => row.textContent.includes('日程')).click()
  await until(() => all('.view-menu__items li').length)
  all('.view-menu__items li')[1].click()
  const button = () => all('.schedule-report-list')[0]
  await until(() => button()?.textContent.includes('周报') && !button().disabled)
  const editor = () => window.mceditorJmq?.get('editor')
  await until(() => editor()?.initialized)
  const results = []
  let asked
  editor().addCommand('JmqStartWeeklyReport', (_ui, { data }) => asked(Object.values(data).flat()))
  for (let run = 0; run < 5; run++) {
    const start = performance.now()
    const material = await new Promise((resolve) => { asked = resolve; button().click() })
    results.push(Math.round(performance.now() - start))
    if (material.filter(({ id }) => id).length < ${ITEMS}) throw new Error('minutes are missing')
    all('[title=返回日历]')[0].click()
    await new Promise((resolve) => setTimeout(resolve, 500))
  }
  return results
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
const summaryContent = { aiMapData: [{ tabId: '3', content: 'minutes.txt' }] }
for (let i = 0; i < RECORDINGS; i++)
  cloud.control.createNote({
    userId,
    note: { type: '2', noteName: `会议 ${i}` },
    content: { content: JSON.stringify({ version: 2, summaryContent }) },
  })
program.start()
try {
  await signIn(program, cloud, userId)
  await table.calibrate()
  table.add('its material collected', median((await program.evaluate('main', COLLECT)) as number[]), 2000)
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
