/**
 * Measures page turns in a mixture note of 200 pages, each with 4 tiles of handwriting and 100 KB of text.
 *
 *   npx node dev/bench/mixture_note.ts
 */
import { link, mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import sharp from 'sharp'
import { buildStale } from '../../scripts/build_stale.ts'
import { delay } from '../../src/base/async.ts'
import type { MixtureNoteContent } from '../../src/base/model/mixture_note_model.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { startCloud } from '../cloud/cloud.ts'
import { GoalTable } from './goal_table.ts'
import { pageMemoryMb } from './page_memory.ts'

const PAGES = 200
const TURNS_A_CALL = 20
const LINE = '村里老木匠说，桥不怕老，**怕没人走**。石墩迎水的一面是尖的，三节苗和五节苗两套拱在这里咬住。\n'
const TILES = [0, 1, 2, 3]

const HELPERS = `
  const frame = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }
  const shows = (page) =>
    document.querySelector('.text-layer-wrapper iframe')?.contentDocument.querySelector('h1')?.textContent === 'page ' + page &&
    [...document.querySelectorAll('.hw-layer-wrapper img')].every((tile) => tile.src && tile.complete)`

const OPEN = `(async () => {${HELPERS}
  const row = () => [...document.querySelectorAll('.g-list-item')].find((one) => one.textContent.includes('厚本'))
  await until(row)
  row().click()
  await until(() => shows(0))
})()`

const TURN = (from: number, to: number) => `(async () => {${HELPERS}
  const turns = []
  for (let page = ${from}; page < ${to}; page++) {
    const start = performance.now()
    document.querySelector('[aria-label="下一页"]').click()
    await until(() => shows(page))
    turns.push(performance.now() - start)
  }
  return turns
})()`

await buildStale()
const cloud = await startCloud()
const program = new ProgramProcess(cloud.url)
const table = new GoalTable()
try {
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  program.start()
  await waitFor('login')
  const login = cloud.control.logIn({ userId })
  await program.evaluate(
    'login',
    `loginBridge.saveUserInfo(${JSON.stringify(cloud.accounts.loginAnswer(login))})
     shell.send('login_success', ${JSON.stringify(login)})`,
  )
  await waitFor('main')
  await cloud.close()
  await makeNote(userId)
  await program.evaluate('main', OPEN)
  await table.calibrate()
  const turns: number[] = []
  const memory: number[] = []
  for (let page = 1; page < PAGES; page += TURNS_A_CALL) {
    turns.push(...((await program.evaluate('main', TURN(page, Math.min(page + TURNS_A_CALL, PAGES)))) as number[]))
    memory.push(pageMemoryMb(program))
  }
  console.error(`MB after every ${TURNS_A_CALL} turns: ${memory.map(Math.round).join(' ')}`)
  const times = turns.toSorted((a, b) => a - b)
  table.add('a page turn', times[PAGES / 2] ?? 0, 300)
  table.add('9 of 10 page turns', times[PAGES * 0.9] ?? 0, 300)
  // the browser's caches fill during the first turns
  table.add('MB of growth, turn 60 to 200', Math.min(...memory.slice(-3)) - Math.min(...memory.slice(2, 5)), 30, '')
} finally {
  await program.remove()
}
table.print()

async function makeNote(userId: string): Promise<void> {
  const { noteId, content } = (await program.evaluate(
    'main',
    `api.createMixtureNote({ noteName: '厚本' }).then(({ data }) => data)`,
  )) as { noteId: string; content: MixtureNoteContent }
  const folder = String(
    await program.evaluate('main', `shell.cacheJoin([shell.imagePath, '${userId}', '${noteId}', 'res'])`),
  )
  await mkdir(folder, { recursive: true })
  const strokes = Array.from({ length: 16 }, (_none, row) => `M400 ${row * 150 + 100}${'q20-70 40 0t40 0'.repeat(22)}`)
  const drawing = `<svg width="2560" height="2560"><path d="${strokes.join('')}" fill="none" stroke="black" stroke-width="5"/></svg>`
  await sharp(Buffer.from(drawing)).toFile(join(folder, 'tile.png'))
  const text = LINE.repeat(Math.ceil(100_000 / Buffer.byteLength(LINE)))
  const pages = Array.from({ length: PAGES }, async (_none, index) => {
    await writeFile(join(folder, `${index}.bin`), `# page ${index}\n${text}`)
    await Promise.all(TILES.map((tile) => link(join(folder, 'tile.png'), join(folder, `${index}_${tile}.png`))))
    const hwSrc = Object.fromEntries(TILES.map((tile) => [`${tile}_hw.png`, `${index}_${tile}.png`]))
    return { ...content.pages[0], index, id: index, bgMode: 1, hwCount: 4, hwSrc, src: { 'page.bin': `${index}.bin` } }
  })
  const json = JSON.stringify({ ...content, pages: await Promise.all(pages) })
  await program.evaluate('main', `api.saveMixtureNote('${noteId}', ${JSON.stringify(json)}).then(({ code }) => code)`)
}

async function waitFor(window: string): Promise<void> {
  while (!(await program.windows()).includes(window)) await delay(50)
}
