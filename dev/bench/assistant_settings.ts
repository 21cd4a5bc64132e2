/**
 * Measures the assistant's settings with 300 models of an own provider and 300 skills.
 *
 *   npx node dev/bench/assistant_settings.ts
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { until } from '../drive/driver.ts'
import { START_MS } from '../time_limits.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { median } from './reference.ts'

/**
 * Gives the account 300 models and writes 300 skill folders before the program starts, then opens
 * the settings window and runs one script in it. The script returns a single time for the models
 * and five each for filtering the skills and showing them again, of which the medians count.
 * `COUNT` is also written into the script's text, so its conditions follow the number seeded.
 */
const COUNT = 300

/**
 * `models` runs from the end of the last matching response, not from the click, so the cloud's own
 * time is left out; both values are on the page's `performance` clock. The wait for more than
 * `COUNT` visible skills needs at least one skill besides those written here. Each run clears the
 * filter again, so that the next one starts from the full list.
 */
const MEASURE = `(async () => {
  const frame = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  const all = (selector) => document.querySelectorAll(selector)
  const timed = async (act, isDone) => {
    const start = performance.now()
    act()
    do await frame(); while (!isDone())
    return performance.now() - start
  }
  const chooseTab = (place) => all('.side-list button')[place].click()
  const isUsable = () => all('.default-model .el-select__wrapper:not(.is-disabled)').length
  await timed(() => chooseTab(0), isUsable)
  const answered = performance
    .getEntriesByType('resource')
    .filter(({ name }) => /getUserModel|VidiSidebar/.test(name))
    .map(({ responseEnd }) => responseEnd)
  const models = performance.now() - Math.max(...answered)
  chooseTab(1)
  await timed(() => {}, () => all('.skill:not([style*=none])').length > ${COUNT})
  const write = (text) => {
    const field = all('.view-tabs input')[0]
    field.focus()
    document.execCommand('selectAll')
    document.execCommand(text ? 'insertText' : 'delete', false, text)
  }
  const filter = []
  const unfilter = []
  for (let run = 0; run < 5; run++) {
    filter.push(await timed(() => write('技能 7'), () => all('.skill:not([style*=none])').length < 50))
    unfilter.push(await timed(() => write(''), () => all('.skill:not([style*=none])').length > ${COUNT}))
  }
  return { models, filter, unfilter }
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  cloud.models.seedSample(
    userId,
    Array.from({ length: COUNT }, (_none, at) => `model-${at}`),
  )
  const home = join(program.folders.appData, 'home')
  for (let at = 0; at < COUNT; at++) {
    const folder = join(home, '.strivo', 'skills', `skill-${at}`)
    await mkdir(folder, { recursive: true })
    // The filter 技能 7 looks for this description: it fits 7 and 70 to 79, so 11 of these 300, well
    // below the script's limit of 50.
    await writeFile(join(folder, 'SKILL.md'), `---\nname: skill-${at}\ndescription: 技能 ${at} 的说明\n---\n`)
  }
  // This must be the folder that the skills were just written to, and it must be set before the
  // program starts.
  program.setVariable('USERPROFILE', home)
  program.setVariable('STRIVO_FLAGS', 'isAssistantOff=0,isOpenModelOff=0')
  program.start()
  await signIn(program, cloud, userId)
  await table.calibrate()
  await program.evaluate('main', `shell.send('new_window', { name: 'mentraSettings', initialTab: 'memory' })`)
  // The message only asks for the window; the script can't run in it before it is listed.
  await until(START_MS, 'no settings', async () => (await program.windows()).find((name) => name === 'mentra-settings'))
  const times = (await program.evaluate('mentra-settings', MEASURE)) as {
    models: number
    filter: number[]
    unfilter: number[]
  }
  table.add(`${COUNT} models usable after the cloud's answer`, times.models, 300)
  table.add(`filter ${COUNT} skills`, median(times.filter), 50)
  table.add('show them all again', median(times.unfilter), 50)
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
