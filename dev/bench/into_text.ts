/**
 * Measures how 200 pages of a mixture note are organised for a model, what others wait for meanwhile, and how a text of
 * 20,000 characters is drawn while it comes.
 *
 *   npx node dev/bench/into_text.ts
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { buildStale } from '../../scripts/build_stale.ts'
import { NOTE_TYPE } from '../../src/base/constants.ts'
import type { MixtureNoteContent } from '../../src/base/model/mixture_note_model.ts'
import { MIXTURE_ARRANGEMENT } from '../../src/base/note_generation.ts'
import { startCore } from '../../src/core/testing/core_process.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { WaitWatch } from './wait_watch.ts'

const PAGES = 200
const LINE = '村里老木匠说，桥不怕老，怕没人走。石墩迎水的一面是尖的，三节苗和五节苗两套拱在这里咬住。'

/** Pieces as a fast model sends them; the longest time between two frames. */
const STREAM = `(async () => {
  const editor = mceditorJmq.get('editor')
  const frame = () => new Promise(requestAnimationFrame)
  const run = (step, md) => editor.execCommand('JmqMdRender' + step, false, { md }, { skip_focus: true })
  editor.setContent('', { isNoteInit: true })
  run('Start', '')
  let [longest, last] = [0, performance.now()]
  for (let sent = 0; sent < 20000; sent += 50) {
    run('Middle', sent % 500 ? ${JSON.stringify(LINE)}.slice(0, 50) : '\\n## 第' + sent + '段\\n- ' + ${JSON.stringify(LINE)}.slice(0, 40) + '\\n')
    await frame()
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
  }
  const end = performance.now()
  run('End', '')
  return [longest, performance.now() - end]
})()`

await buildStale()
const table = new GoalTable()
await table.calibrate()
await measureOrganising()
await measureStream()
table.print()

async function measureOrganising(): Promise<void> {
  const core = await startCore()
  const watch = new WaitWatch(core.port)
  try {
    const { data } = await core.call('/note/createMixtureNote', { noteName: '厚本' })
    const { noteId, content } = data as unknown as { noteId: string; content: MixtureNoteContent }
    const folder = join(core.folders.data, noteId, 'res')
    await mkdir(folder, { recursive: true })
    const words = Array.from(LINE.repeat(8), (character, place) => ({
      content: place % 40 === 39 ? `${character}\n` : character,
      rectF: { left: (place % 40) * 40, top: place * 2, right: (place % 40) * 40 + 40, bottom: place * 2 + 60 },
    }))
    await writeFile(join(folder, 'words.json'), JSON.stringify({ words }))
    await writeFile(join(folder, 'text.bin'), `# 桥\n${`${LINE}\n- ${LINE}\n`.repeat(20)}`)
    const pages = Array.from({ length: PAGES }, (_none, index) => ({
      ...content.pages[0],
      index,
      id: index,
      hwSrc: { 'hw_total_trans.json': 'words.json' },
      src: { 'page.bin': 'text.bin' },
    }))
    await core.call('/note/saveMixtureNote', { noteId, content: JSON.stringify({ ...content, pages }) })
    await watch.longest()
    const start = performance.now()
    const params = { textNoteSource: MIXTURE_ARRANGEMENT, isOcrPrompt: true }
    core.send('gen_rich', { noteId, type: NOTE_TYPE.MIXTURE, params })
    await core.waitFor('mixture_ocr_success')
    table.add(`${PAGES} pages organised`, performance.now() - start, 2000)
    table.add('longest wait for the core meanwhile', await watch.longest(), 100)
  } finally {
    await watch.stop()
    await core.stop()
  }
}

async function measureStream(): Promise<void> {
  const { cloud, program, userId } = await openBench()
  try {
    program.start()
    await signIn(program, cloud, userId)
    await program.evaluate(
      'main',
      `(async () => { while (!window.mceditorJmq?.get('editor')?.initialized) await new Promise((go) => setTimeout(go, 50)) })()`,
    )
    const [frame = 0, end = 0] = (await program.evaluate('main', STREAM)) as number[]
    table.add('longest frame while 20,000 characters come', frame, 100)
    table.add('the end of that text', end, 100)
  } finally {
    await program.remove()
    await cloud.close()
  }
}
