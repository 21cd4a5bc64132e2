/**
 * A book of 20 MB with a chapter of 1 MB, and a text of 20 MB: how long they take from the request until they are
 * shown, the first time and again, and how long a page takes to turn.
 *
 *   npx node dev/bench/reader.ts
 */
import { randomBytes } from 'node:crypto'
import { createWriteStream, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { until } from '../drive/driver.ts'
import { START_MS } from '../time_limits.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { median } from './reference.ts'

const SENTENCE = '九开间的桥屋横在溪上，瓦是黑的，板壁是旧红的，两头各有一棵大樟树。'
const CHAPTERS = 60
const LONG_CHAPTER = 30
const PICTURE_BYTES = 320_000

const paragraphs = (bytes: number): string[] =>
  Array.from({ length: Math.ceil(bytes / 300) }, (_none, i) => `${i} ${SENTENCE.repeat(3)}`)

async function writeEpub(path: string): Promise<void> {
  const zip = new ZipFile()
  const add = (name: string, text: string) => zip.addBuffer(Buffer.from(text), name)
  const all = Array.from({ length: CHAPTERS }, (_none, i) => i)
  const list = (entry: (i: number) => string) => all.map(entry).join('')
  add('META-INF/container.xml', '<container><rootfiles><rootfile full-path="p.opf"/></rootfiles></container>')
  add(
    'p.opf',
    `<package><manifest><item id="t" href="t.ncx" media-type="application/x-dtbncx+xml"/>${list((i) => `<item id="c${i}" href="${i}.xhtml"/>`)}</manifest><spine toc="t">${list((i) => `<itemref idref="c${i}"/>`)}</spine></package>`,
  )
  const point = (i: number) =>
    `<navPoint><navLabel><text>${i}</text></navLabel><content src="${i}.xhtml#h"/></navPoint>`
  add('t.ncx', `<ncx><navMap>${list(point)}</navMap></ncx>`)
  for (const i of all) {
    const lines = paragraphs(i === LONG_CHAPTER ? 1_000_000 : 30_000)
    add(
      `${i}.xhtml`,
      `<html><body><h1 id="h">${i}</h1><img src="${i}.jpg"/>${lines.map((line) => `<p>${line}</p>`).join('')}</body></html>`,
    )
    zip.addBuffer(randomBytes(PICTURE_BYTES), `${i}.jpg`, { compress: false })
  }
  zip.end()
  await pipeline(zip.outputStream, createWriteStream(path))
}

const SHOWN = `(async () => {
  while (!document.querySelector('.chapter-renderer-chapter') || document.querySelector('.reader-cover'))
    await new Promise(requestAnimationFrame)
  return Date.now()
})()`

const TURNS = `(async () => {
  const frame = () => new Promise(requestAnimationFrame)
  const count = () => document.querySelector('.chapter-renderer-footer').textContent
  const times = []
  for (let i = 0; i < 30; i++) {
    const before = count()
    const start = performance.now()
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight' }))
    while (count() === before) await new Promise((resolve) => setTimeout(resolve))
    await frame()
    times.push(performance.now() - start)
  }
  return times
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  program.start()
  await signIn(program, cloud, userId)
  const folder = program.folders.appData
  await writeEpub(join(folder, 'bench.epub'))
  writeFileSync(join(folder, 'bench.txt'), paragraphs(20_000_000).join('\n'))

  const open = async (type: string, index: number): Promise<number> => {
    const request = { name: 'reader', file: join(folder, `bench.${type}`), type, localId: type, index }
    const start = (await program.evaluate(
      'main',
      `shell.send('new_window', ${JSON.stringify(request)}), Date.now()`,
    )) as number
    const end = await until(START_MS, 'the book does not show', async () => {
      try {
        return (await program.evaluate('reader', SHOWN)) as number
      } catch {
        return undefined // the window is not there yet
      }
    })
    return end - start
  }
  const close = async () => {
    await program.evaluate('reader', 'shell.close()')
    await until(START_MS, 'the window stays', async () => {
      try {
        await program.evaluate('reader', '1')
        return undefined
      } catch {
        return true
      }
    })
  }
  const measureOpening = async (type: string) => {
    const times: number[] = []
    for (let i = 0; i < 4; i++) {
      times.push(await open(type, 0))
      await close()
    }
    const [first = 0, ...again] = times
    table.add(`${type} of 20 MB, first opening`, first, 3000)
    table.add(`${type} of 20 MB, opened again`, median(again), 1000)
  }
  const measureTurns = async (chapter: string, index: number) => {
    const shown = await open('epub', index)
    console.log(`the ${chapter} opened in ${shown} ms`)
    table.add(`a page turn in a ${chapter}`, median((await program.evaluate('reader', TURNS)) as number[]), 50)
    await close()
  }
  await table.calibrate()
  await measureOpening('epub')
  await measureTurns('usual chapter', 3)
  await measureTurns('chapter of 1 MB', LONG_CHAPTER)
  await measureOpening('txt')
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
