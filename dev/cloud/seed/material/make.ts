/**
 * Makes the files of the sample notes: handwriting, pictures, books and recordings. `../assets.ts` starts it.
 *
 *     node dev/cloud/seed/material/make.ts FOLDER
 */
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { chromium } from 'playwright'
import { findBrowser } from '../../../../src/main/shell/browser.ts'
import { makeBooks } from './books.ts'
import { drawHandwriting, drawPictures, drawThumbnails } from './pictures.ts'
import { canSpeak, makeRecordings } from './voices.ts'

const LONGEST_WAIT_MS = 120_000

const [, , target] = process.argv
if (!target) throw new Error('say which folder to make')
mkdirSync(dirname(target), { recursive: true })

// The system frees this lock even when its owner is killed. Who waited for it finds the work done.
const lock = new DatabaseSync(join(dirname(target), 'lock'), { timeout: LONGEST_WAIT_MS })
lock.exec('BEGIN EXCLUSIVE')
if (!existsSync(target)) await make(target)
lock.close()

async function make(finished: string): Promise<void> {
  const voices = canSpeak() ? '' : '; recordings stay quiet without espeak-ng and opusenc'
  console.log(`[setup] making pictures, books and recordings for the sample notes (a few seconds)${voices} …`)
  const folder = `${finished}.unfinished`
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(folder)
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] })
  try {
    const [writing, drawing] = await Promise.all([browser.newPage(), browser.newPage()])
    await Promise.all([
      makeRecordings(folder),
      drawHandwriting(writing, folder),
      drawPictures(drawing, folder).then(() => makeBooks(drawing, folder)),
    ])
    await drawThumbnails(folder)
  } finally {
    await browser.close()
  }
  renameSync(folder, finished)
}
