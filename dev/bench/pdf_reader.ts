/**
 * A PDF of 500 pages with 300 notes: how long it takes until its first page shows, and what the window's memory does
 * while all of it is scrolled through.
 *
 *   npx node dev/bench/pdf_reader.ts [FILE.pdf]
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { PDFDocument, StandardFonts } from '@cantoo/pdf-lib'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { until } from '../drive/driver.ts'
import { START_MS } from '../time_limits.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { median } from './reference.ts'

const PAGES = 500
const NOTES = 300
const OPENINGS = 5

async function makePdf(): Promise<Uint8Array> {
  const pdf = await PDFDocument.create()
  const font = await pdf.embedFont(StandardFonts.TimesRoman)
  const line = 'A bridge of woven beams carries its own roof, and the roof keeps the beams dry and pressed together.'
  for (let i = 1; i <= PAGES; i++) {
    const page = pdf.addPage([595, 842])
    for (let row = 0; row < 45; row++)
      page.drawText(`${i}.${row} ${line}`, { x: 50, y: 790 - row * 16, size: 10, font })
  }
  return pdf.save()
}

const makeNote = (i: number) => {
  const rectF = { left: 0.1, top: 0.1 + (i % 40) * 0.03, right: 0.8, bottom: 0.12 + (i % 40) * 0.03 }
  const privateData = { readPage: 1 + (i % PAGES), marker: `note ${i}`, textLineDatas: [{ rectF, str: String(i) }] }
  const readNoteInfo = JSON.stringify({ updateTime: i + 1, privateData })
  return { noteType: 0, content: JSON.stringify({ readNoteInfo }), cloudFileUrls: [], status: 0 }
}

const SHOWN = `(async () => {
  while (!document.querySelector('.page canvas') || document.querySelector('.pdf-cover'))
    await new Promise(requestAnimationFrame)
  return Date.now()
})()`

/** Scrolls on by ten pages, and waits until those in view are drawn. */
const SCROLL = `(async () => {
  const area = document.querySelector('.pdf-scroll')
  area.scrollTop += 10 * document.querySelector('.page').clientHeight
  await new Promise((resolve) => setTimeout(resolve, 150))
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  const book = { name: 'bench.pdf', extension: 'pdf', bookSource: 1, status: 0, sourceFrom: 0, parentFolderId: '0' }
  const bookCloudId = String(cloud.shelf.saveBook(userId, book)['cloudId'])
  for (let i = 0; i < NOTES; i++) cloud.shelf.saveNote(userId, { bookCloudId, ...makeNote(i) })
  program.start()
  await signIn(program, cloud, userId)
  const file = join(program.folders.appData, 'bench.pdf')
  writeFileSync(file, process.argv[2] ? readFileSync(process.argv[2]) : await makePdf())
  await until(START_MS, 'the notes do not come', async () => {
    const answer = (await program.evaluate('main', `api.getBookNoteList('${bookCloudId}')`)) as { data?: unknown[] }
    return answer.data?.length === NOTES || undefined
  })

  // the shelf's page answers the reader
  await program.evaluate('main', `location.hash = '#/layout/book'`)
  await program.evaluate(
    'main',
    `(async () => { while (!document.querySelector('.shelf')) await new Promise(requestAnimationFrame) })()`,
  )
  const request = { name: 'reader', file, type: 'pdf', fileName: 'bench.pdf', localId: 'bench', cloudId: bookCloudId }
  const isOpen = async () => (await program.windows()).includes('reader')
  const open = async (): Promise<number> => {
    const start = await program.evaluate('main', `shell.send('new_window', ${JSON.stringify(request)}), Date.now()`)
    await until(START_MS, 'the window does not open', async () => (await isOpen()) || undefined)
    return Number(await program.evaluate('reader', SHOWN)) - Number(start)
  }
  await table.calibrate()
  const times: number[] = []
  for (let i = 0; i < OPENINGS; i++) {
    if (i) {
      await program.evaluate('reader', 'shell.close()')
      await until(START_MS, 'the window stays', async () => !(await isOpen()) || undefined)
    }
    times.push(await open())
  }
  table.add(`first page of ${PAGES}`, times[0] ?? 0, 1000)
  table.add('when opened again', median(times.slice(1)), 1000)

  const memory = () => {
    const renderers = program.processes().filter(({ command }) => command.includes('--type=renderer'))
    const sizes = renderers.map(
      ({ pid }) => /^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${pid}/smaps_rollup`, 'utf8'))?.[1],
    )
    return Math.round(sizes.reduce((sum, size) => sum + Number(size), 0) / 1024)
  }
  const sizes = [memory()]
  for (let turn = 0; turn < 100; turn++) {
    if (turn === 50) await program.evaluate('reader', `document.querySelector('.pdf-scroll').scrollTop = 0`)
    await program.evaluate('reader', SCROLL)
    if (turn % 10 === 9) sizes.push(memory())
  }
  console.log(`memory of all windows after every 100 pages, twice through: ${sizes.join(', ')} MB (goal: flat)`)
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
