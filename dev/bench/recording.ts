/**
 * Measures a recording of two and a half hours, 30,000 words, in the main window, and one with long generated texts and
 * 200 pages.
 *
 *   npx node dev/bench/recording.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { NOTE_TYPE } from '../../src/base/constants.ts'
import type { RunningCloud } from '../cloud/cloud.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'

const LONG = '老木匠谈木拱'
const SHORT = '周三编前会'

const PREPARE = `(async () => {
  const bench = (window.bench = {})
  bench.frame = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  bench.until = async (isDone) => { while (!(await isDone())) await bench.frame(); await bench.frame() }
  bench.timed = async (act) => { const start = performance.now(); await act(); await bench.frame(); return performance.now() - start }
  bench.text = () => document.querySelector('.record-editor-container')
  const find = async (name) => (await api.getList()).data?.find((note) => note.noteName === name)
  await bench.until(async () => (await find('${LONG}')) && (await find('${SHORT}')))
  const letters = '村里老木匠说桥不怕老怕没人走石墩迎水的一面是尖三节苗五牛头两套拱在这咬住'
  const items = Array.from({ length: 30000 }, (_none, at) => {
    const word = { beginTimeMills: at * 300, endTimeMills: at * 300 + 300, type: 2 ** 30 + 1, p: +(at % 40 === 0) }
    const name = { ...word, type: word.type + 2 ** 29, content: '说话人' + (at % 3) }
    return [...(at % 80 ? [] : [name]), { ...word, content: letters.substr((at * 7) % 34, 2) }]
  }).flat()
  const { code } = await api.saveRecordNote((await find('${LONG}')).noteId, JSON.stringify(items), '长录音')
  if (code !== 200) throw new Error('the long transcript was refused')
})()`

const OPEN = `(async () => {
  const { until, text } = bench
  const rowOf = (name) => [...document.querySelectorAll('.g-list-item')].find((row) => row.textContent.includes(name))
  await until(() => rowOf('${LONG}') && rowOf('${SHORT}'))
  for (const button of document.querySelectorAll('.el-dialog button')) if (button.innerText === '我知道了') button.click()
  const open = (name, isLong) => {
    rowOf(name).click()
    return until(() => text() && text().querySelector('.role-name').textContent.startsWith('说话人') === isLong)
  }
  const [first, whole] = [[], []]
  for (let run = 0; run < 3; run++) {
    await open('${SHORT}', false)
    const start = performance.now()
    await open('${LONG}', true)
    first.push(performance.now() - start)
    await until(() => text().children.length === 1125)
    whole.push(performance.now() - start)
  }
  return { first, whole }
})()`

/** The player's own report of a position, as while it plays; the time includes the scrolling's layout. */
const STEPS = `(async () => {
  const slider = document.querySelector('.ai-audio__track input')
  await bench.until(() => !slider.disabled)
  const times = []
  for (let run = 0; run < 60; run++) {
    slider.value = run * 0.3 + 0.1
    const start = performance.now()
    slider.dispatchEvent(new Event('change'))
    times.push(performance.now() - start)
    if (document.querySelector('.highlight')?.getAttribute('b') !== String(run * 300)) throw new Error('no mark')
    await bench.frame()
  }
  return times
})()`

/** Each key is an undo step of its own. */
const KEYS = `(async () => {
  const text = bench.text()
  text.focus()
  const times = []
  for (let run = 0; run < 50; run++) {
    const paragraph = text.querySelectorAll('.para-text')[400 + run]
    getSelection().collapse(paragraph.children[3].firstChild, 1)
    paragraph.scrollIntoView({ block: 'center' })
    await new Promise((done) => setTimeout(done, 510))
    const key = new InputEvent('beforeinput', { inputType: 'insertText', data: 'x', cancelable: true })
    times.push(await bench.timed(() => text.dispatchEvent(key)))
  }
  if (text.textContent.split('x').length !== 51) throw new Error('keys were lost')
  const undos = []
  const undo = () => text.dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyZ', ctrlKey: true }))
  for (let run = 0; run < 20; run++) undos.push(await bench.timed(undo))
  return { times, undos }
})()`

const FULL = '二百页的录音'

/** Each tab is left in between. Pages are counted that were read although nobody has seen them. */
const TABS = `(async () => {
  const { until } = bench
  const press = (name) => [...document.querySelectorAll('[role=tab]')].find((tab) => tab.innerText === name)?.click()
  const row = () => [...document.querySelectorAll('.g-list-item')].find((one) => one.textContent.includes('${FULL}'))
  await until(row)
  row().click()
  await until(() => [...document.querySelectorAll('[role=tab]')].some((tab) => tab.innerText === '实时要点'))
  const editorText = () => document.querySelector('#editor_ifr')?.contentDocument?.body.textContent ?? ''
  const shown = {
    纪要: () => editorText().includes('第0段'),
    实时要点: () => document.querySelector('.record-realtime-keypoint-pane')?.textContent.includes('第0段'),
    手写: () => [...document.querySelectorAll('.write-image-item img')].some((one) => one.complete && one.checkVisibility()),
  }
  const times = {}
  for (const [name, isShown] of Object.entries(shown)) {
    times[name] = []
    for (let run = 0; run < 5; run++) {
      press('转写')
      await until(() => !isShown())
      times[name].push(await bench.timed(() => (press(name), until(isShown))))
    }
  }
  return { ...times, pages: document.querySelectorAll('.write-image-item img').length }
})()`

function addFullRecording(cloud: RunningCloud, userId: string): void {
  const { notes, noteContents } = cloud.control.state({ userId }) as {
    notes: { noteName: string }[]
    noteContents: { content: string }[]
  }
  const source = noteContents[notes.findIndex(({ noteName }) => noteName === SHORT)]
  const content = JSON.parse(source?.content ?? '') as { record: { pageList: object[] } }
  const lines = Array.from(
    { length: 10_000 },
    (_none, line) => `<p>第${line}段，这里是一段比较长的文字，一共有一兆那么多。</p>`,
  )
  const text = lines.join('')
  const blocks = Array.from({ length: 500 }, (_none, at) => lines.slice(at * 20, at * 20 + 20).join(''))
  const keyPoints = blocks.map((block) => `<div class="ai_realtime_keypoint-item-container">${block}</div>`).join('')
  const aiMapData = [
    { tabId: '2', title: '实时要点', content: JSON.stringify({ content: keyPoints, tasks: [] }) },
    { tabId: '3', title: '纪要', content: text },
  ]
  const pageList = Array.from({ length: 200 }, () => content.record.pageList[0])
  const full = JSON.stringify({ ...content, record: { pageList }, summaryContent: { aiMapData } })
  cloud.control.createNote({ userId, note: { type: NOTE_TYPE.RECORD, noteName: FULL }, content: { content: full } })
}

const at = (times: unknown, share: number) =>
  (times as number[]).toSorted((a, b) => a - b)[Math.floor(((times as number[]).length - 1) * share)] ?? 0

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  await cloud.control.seedSample({ userId })
  addFullRecording(cloud, userId)
  program.start()
  await signIn(program, cloud, userId)
  await program.evaluate('main', PREPARE)
  await table.calibrate()
  const opening = (await program.evaluate('main', OPEN)) as { first: number[]; whole: number[] }
  table.add('30,000 words: open', at(opening.first, 0.5), 1500)
  table.add('until its end is drawn', at(opening.whole, 0.5), 1500)
  table.add('a step of the playing mark', at(await program.evaluate('main', STEPS), 0.5), 5)
  const keys = (await program.evaluate('main', KEYS)) as { times: number[]; undos: number[] }
  table.add('a key', at(keys.times, 0.5), 50)
  table.add('9 of 10 keys', at(keys.times, 0.9), 50)
  table.add('undo', at(keys.undos, 0.5), 50)
  const tabs = (await program.evaluate('main', TABS)) as Record<'纪要' | '实时要点' | '手写', number[]> & {
    pages: number
  }
  table.add('minutes of 1 MB', at(tabs.纪要, 0.5), 500)
  table.add('key points of 1 MB', at(tabs.实时要点, 0.5), 500)
  table.add('first of 200 pages', at(tabs.手写, 0.5), 500)
  table.add('pages read of 200', tabs.pages, 5, '')
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
