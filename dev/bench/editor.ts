/**
 * Measures the editor in the running program on a note of 5,000 blocks of all kinds: opening, letters, Enter, the
 * numbering of lists, and a copy of just under 50,000 characters. Keys are timed from their press to the picture that
 * shows what they did, while the note is saved again and again.
 *
 *   npx node dev/bench/editor.ts
 */
import { setTimeout as delay } from 'node:timers/promises'
import { buildStale } from '../../scripts/build_stale.ts'
import { startCloud } from '../cloud/cloud.ts'
import { Computer } from '../road/computer.ts'
import { GoalTable } from './goal_table.ts'
import { median } from './reference.ts'

/**
 * The kinds take turns, so 5,000 blocks are 500 rounds of the ten below.
 */
const BLOCKS = 5000
const RUNS = 15
const LETTERS = 60
/**
 * The least time from one press to the next; 60 letters thus take at least 7.2 seconds.
 */
const KEY_MS = 120
const LINE = '村里老木匠说的，小满想拿来做书名。'
/**
 * The order counts: the caret is later put into child 2503, and 2503 % 10 is 3, the plain ordered
 * list, whose first element is the `li` that the caret needs.
 */
const KINDS = [
  `<h2>${LINE}</h2>`,
  `<p>${LINE}${LINE}</p>`,
  `<p>${LINE}<strong>桥</strong><span style="color: #b03a2e;">${LINE}</span></p>`,
  `<ol data-mce-type="orderList" start="1"><li>${LINE}</li></ol>`,
  `<ol role="presentation"><li style="list-style-type: none;" data-lw="1"><ol start="1"><li>${LINE}</li></ol></li></ol>`,
  `<ol data-mce-type="orderList" start="2"><li>${LINE}</li></ol>`,
  `<ul data-mce-type="unorderList"><li>${LINE}</li></ul>`,
  `<ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item">${LINE}</li></ul>`,
  `<p style="--quote-level: 0;" data-level="0" data-mce-type="quoteList">${LINE}</p>`,
  `<p>${LINE}</p>`,
]

/**
 * Goes in front of every script for the page. `drawn` sets its timeout within a frame callback, so
 * it resolves after that frame's work. `timed` waits for a frame before each run, which keeps
 * leftover drawing out of the figure. `open` goes by the title as well as the editable body, since
 * the body of the note before may still be there.
 */
const HELPERS = `
  const drawn = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  const until = async (isDone) => { while (!isDone()) await drawn() }
  const editor = () => window.mceditorJmq?.get('editor')
  const rowOf = (name) => [...document.querySelectorAll('.g-list-item')].find((row) => row.textContent.includes(name))
  const timed = async (work, count) => {
    const times = []
    for (let run = 0; run < count; run++) { await drawn(); const start = performance.now(); await work(); times.push(performance.now() - start) }
    return times
  }
  const open = async (name) => {
    await until(() => rowOf(name))
    rowOf(name).click()
    await until(() => editor()?.getBody()?.isContentEditable && JSHook.getMceTitle() === name)
    await drawn()
  }`

await buildStale()
const cloud = await startCloud()
const computer = new Computer(cloud)
const table = new GoalTable()
/**
 * Each call is a function of its own: a body must `return` what it wants to hand back, and only
 * what hangs on `window`, such as `keys`, lasts until the next call.
 */
const inPage = (body: string) => computer.evaluate('main', `(async () => {${HELPERS}\n${body}})()`)
try {
  cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  await computer.start('login')
  await computer.signInByCode('13800000001')
  const long = Array.from({ length: BLOCKS }, (_none, index) => KINDS[index % KINDS.length]).join('\n')
  const notes = JSON.stringify([
    { noteName: '短', html: '<p>字</p>', contentText: '字' },
    { noteName: '长', html: long, contentText: '字' },
  ])
  await inPage(`for (const note of ${notes}) await api.createNote(note)`)
  await computer.sync()
  await table.calibrate()
  // The short note is opened before each timed run, so that the long one is really opened anew and
  // not just clicked again.
  await report(
    'open',
    1000,
    `const times = []
     for (let run = 0; run < 5; run++) { await open('短'); times.push(...(await timed(() => open('长'), 1))) }
     return times`,
  )
  // a long note is drawn piece by piece
  await inPage(`await until(() => editor().getBody().lastElementChild.offsetHeight)
    const item = editor().getBody().children[${BLOCKS / 2 + 3}].firstElementChild
    editor().focus()
    editor().selection.setCursorLocation(item, 1)
    item.scrollIntoView()
    const frame = editor().getWin()
    frame.addEventListener('keydown', ({ key, timeStamp }) => void keys.push({ key, timeStamp }), true)
    for (const type of ['keydown', 'input']) frame.addEventListener(type, () => {
      const key = keys.at(-1)
      void drawn().then(() => (key.time = frame.performance.now() - key.timeStamp))
    }, true)`)
  // The capturing listener has noted each press with its `timeStamp`. Both keydown and input then
  // set `time` after the next drawing, and the later one wins, so a letter is timed up to the
  // picture that follows its insertion.
  const letters = await timeKeys('a', Array(LETTERS).fill('a'))
  table.add('9 of 10 letters', at(letters, 0.9), 50)
  table.add('the slowest letter', at(letters, 1), 150)
  // Fifteen pairs of a letter and Enter, of which only the Enters are counted. The letter gives
  // every new line some text before it is broken again.
  table.add('Enter', median(await timeKeys('Enter', Array(RUNS).fill(['a', 'Enter']).flat())), 120)
  await report('numbering', 20, `return timed(() => editor().execCommand('UpdateListStore'), ${RUNS})`)
  // The selection grows by whole blocks while the running sum is below 49,900. The sum never
  // shrinks, so no later block can slip in once the limit is passed.
  await report(
    'copy',
    150,
    `const range = editor().dom.createRng()
     range.setStart(editor().getBody().firstElementChild, 0)
     let length = 0
     for (const block of editor().getBody().children) if ((length += block.textContent.length) < 49900) range.setEndAfter(block)
     editor().selection.setRng(range)
     const copy = () => new ClipboardEvent('copy', { clipboardData: new DataTransfer(), bubbles: true, cancelable: true })
     return timed(() => editor().getBody().dispatchEvent(copy()), 7)`,
  )
} finally {
  await computer.remove()
  await cloud.close()
}
table.print()

/** The times of one of the keys that are pressed. */
async function timeKeys(timed: string, keys: readonly string[]): Promise<number[]> {
  // A fresh array for every series, or the presses of the one before would be counted again. The
  // listeners look `keys` up by name at each press and so find the new one.
  await inPage('window.keys = []')
  // the press of a letter tells when it began, and writes nothing by itself
  const type = async (key: string) => {
    await computer.window.press(key)
    if (key !== 'Enter') await computer.window.insert(key)
  }
  // The next key waits for both the press and the pause. A slow press therefore stretches the
  // rhythm, and presses don't overlap.
  for (const key of keys) await Promise.all([type(key), delay(KEY_MS)])
  const times = `keys.filter(({ key }) => key === '${timed}').map(({ time }) => time)`
  // The last key gets its `time` only after a drawing, hence the wait before the list is read.
  return (await inPage(`await drawn(); await drawn(); return ${times}`)) as number[]
}

/**
 * The value that the given share of the times doesn't exceed: for 60 times and 0.9, ceil(54) - 1
 * is index 53 of the sorted copy. A share of 1 gives the slowest, and an empty list gives 0.
 */
function at(times: readonly number[], share: number): number {
  return times.toSorted((one, other) => one - other)[Math.ceil(times.length * share) - 1] ?? 0
}

/**
 * The body must return an array of milliseconds. Its median is held against the goal, while the
 * slowest is only printed.
 */
async function report(name: string, goal: number, body: string): Promise<void> {
  const times = (await inPage(body)) as number[]
  console.log(`${name}: slowest ${Math.max(...times).toFixed(0)} ms`)
  table.add(name, median(times), goal)
}
