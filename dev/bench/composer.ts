/**
 * Measures the assistant's composer on 20,000 notes in 2,000 folders: the note picker, and a key in a long draft.
 *
 *   npx node dev/bench/composer.ts
 */
import { setTimeout as delay } from 'node:timers/promises'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { openBench } from './open_bench.ts'

/**
 * The text repeated below has 6 characters, and `repeat` drops the fraction: 5000 / 6 gives 833
 * rounds, which are 4,998 characters.
 */
const DRAFT_LENGTH = 5000

/**
 * `timed` waits for at least one frame before it looks whether the act is done, so every figure
 * includes a drawing. `repeated` returns the middle of the sorted times, index 4 of 9 or 30 of 60.
 * The picker is opened and closed once beforehand, which keeps its first building out of the
 * median. Each filter run replaces the selected text with another number and ends when the rows
 * read differently, so neighbouring numbers must give different rows. For a key, `offsetHeight`
 * forces the layout inside the measured time.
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
  const repeated = async (times, measure) => {
    const found = []
    for (let run = 0; run < times; run++) found.push(await measure(run))
    return found.sort((a, b) => a - b)[times >> 1]
  }
  await timed(() => all('.m-sidebar_vidi_tab')[0].click(), () => all('[title="添加笔记"]').length)
  const rows = () => all('.picker-row').length
  const open = () => timed(() => all('[title="添加笔记"]')[0].click(), rows)
  const close = () => timed(() => all('.picker-dialog [title="关闭"]')[0].click(), () => !rows())
  await open()
  await close()
  const opened = await repeated(9, async () => {
    const time = await open()
    await close()
    return time
  })
  await open()
  const field = all('.picker-dialog input')[0]
  const first = () => [...all('.picker-row')].map((row) => row.textContent).join()
  const filtered = await repeated(9, async (run) => {
    field.focus()
    field.select()
    const before = first()
    return timed(() => document.execCommand('insertText', false, String(run + 1)), () => first() !== before)
  })
  await close()
  const editor = all('.mentra-rich-composer')[0]
  editor.focus()
  document.execCommand('insertText', false, '桥屋里有风 '.repeat(${DRAFT_LENGTH / 6}))
  await frame()
  const key = await repeated(60, async () => {
    const start = performance.now()
    document.execCommand('insertText', false, '字')
    editor.dispatchEvent(new KeyboardEvent('keyup', { key: 'a', bubbles: true }))
    await Promise.resolve()
    void editor.offsetHeight
    return performance.now() - start
  })
  return { opened, filtered, key }
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  // The notes are written before the program starts, so it finds them on the disk and needs no
  // sync to get them.
  await makeDataFolder({ appData: program.folders.appData, userId, notes: 20_000, folders: 2000 })
  program.setVariable('STRIVO_FLAGS', 'isAssistantOff=0,isOpenModelOff=0')
  program.start()
  await signIn(program, cloud, userId)
  // an empty cloud would take the folders away
  cloud.control.fault({ path: 'dir', cut: 'before', count: Infinity })
  // What sign-in has set going gets five seconds to settle, or it would slow both the reference
  // job and the first measures.
  await delay(5000)
  await table.calibrate()
  // The names must match the object that the script returns, since the cast checks nothing at run
  // time.
  const times = (await program.evaluate('main', MEASURE)) as Record<'opened' | 'filtered' | 'key', number>
  table.add('open the picker of 20,000 notes', times.opened, 300)
  table.add('filter it', times.filtered, 100)
  table.add(`a key in a draft of ${DRAFT_LENGTH} characters`, times.key, 16)
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
