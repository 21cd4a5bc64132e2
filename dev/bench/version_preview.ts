/**
 * Measures the comparison of two versions of a text note in the main window.
 *
 *   npx node dev/bench/version_preview.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'

const NAME = '廊桥选题会纪要'

const MEASURE = `(async () => {
  const frame = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  const until = async (find) => { let found; while (!(found = await find())) await frame(); return found }
  const byText = (selector, text) => [...document.querySelectorAll(selector)].find((one) => one.textContent.includes(text))
  const { noteId } = await until(async () => (await api.getList()).data?.find((note) => note.noteName === '${NAME}'))
  const sentence = '村里老木匠说桥不怕老怕没人走石墩迎水的一面是尖的三节苗五节苗两套拱在这里咬住'
  const paragraphs = (change) => Array.from({ length: 1000 }, (_none, at) =>
    '<p>' + String.fromCharCode(0x4e00 + at) + sentence + (at % 3 ? '' : change) + sentence + '</p>').join('')
  const lists = (word) => '<ul>' + ('<li>' + word + ('<ul><li>桥').repeat(8) + '</li></ul>'.repeat(8) + '</li>').repeat(27000) + '</ul>'
  for (const html of [paragraphs('甲'), paragraphs('乙'), lists('甲'), lists('乙'), '<p>完</p>']) {
    const payload = { title: '', html, extContent: '' }
    const { code, msg } = await api.captureNoteHistory({ noteId, noteType: '10', reason: 'timer', sessionId: 's', sessionEpoch: 1, payload })
    if (code !== 200) throw new Error(msg)
  }
  ;(await until(() => byText('.g-list-item', '${NAME}'))).click()
  await until(() => /[1-9]/.test(document.querySelector('.tox-statusbar')?.textContent ?? ''))
  ;(await until(() => byText('.el-dropdown-menu__item', '历史版本'))).click()
  await until(() => document.querySelector('.rich-history-preview__frame'))
  async function show(version) {
    let [isLoaded, longest, last] = [false, 0, performance.now()]
    const start = last
    await frame()
    document.addEventListener('load', ({ target }) => (isLoaded ||= target.srcdoc?.length > 50000), true)
    byText('.history-list b', version).click()
    for (let after = 0; after < 2; after += isLoaded) {
      await frame()
      longest = Math.max(longest, performance.now() - last)
      last = performance.now()
    }
    return { total: last - start, longest }
  }
  return [await show('版本2'), await show('版本4')]
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  await cloud.control.seedSample({ userId })
  program.start()
  await signIn(program, cloud, userId)
  await table.calibrate()
  const [paragraphs, lists] = (await program.evaluate('main', MEASURE)) as { total: number; longest: number }[]
  table.add('1,000 paragraphs: from the click until compared and drawn', paragraphs?.total ?? NaN, 1000)
  table.add('5 MB of nested lists: the longest frame', lists?.longest ?? NaN, 1000)
  table.add('until drawn', lists?.total ?? NaN, 10_000)
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
