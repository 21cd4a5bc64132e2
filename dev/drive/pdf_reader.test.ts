import { afterEach, beforeEach, expect, test } from 'vitest'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { connect, type DrivenWindow, type Driver } from './driver.ts'

let cloud: RunningCloud
let program: ProgramProcess
let driver: Driver
let main: DrivenWindow
let userId: string

beforeEach(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }))
  await cloud.control.seedSample({ userId })
  program = new ProgramProcess(cloud.url)
  program.setVariable('STRIVO_SELFTEST', '1')
  program.start()
  await signIn(program, cloud, userId)
  driver = await connect(program.folders.appData)
  main = await driver.window('main')
  await main.click('text==我知道了')
  await main.waitGone('text==我知道了') // it takes clicks until it has faded
  await main.click('text=文档空间')
  await main.click('text=书架')
})

afterEach(async () => {
  driver?.close()
  await program?.remove()
  await cloud?.close()
})

/** The first double click fetches the book. */
async function openBook(name: string): Promise<DrivenWindow> {
  await main.wait(`text=${name}`)
  const isOpen = async () => {
    const row = `[...document.querySelectorAll('.shelf-list [data-local-id]')].find((row) => row.textContent.includes('${name}'))`
    await program.evaluate('main', `${row}.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))`)
    return (await driver.windows()).some((window) => window.name === 'reader')
  }
  await expect.poll(isOpen, { interval: 500 }).toBe(true)
  return driver.window('reader')
}

const stored = (name: string) => {
  const book = cloud.store
    .table<Record<string, unknown>>('books')
    .all(userId)
    .find((one) => one['name'] === name)
  return JSON.parse(String(book?.['bookReadInfo'])) as Record<string, unknown>
}
const notesInCloud = () =>
  cloud.store
    .table<{ status: number; cloudFileUrls: string[] }>('bookNotes')
    .all(userId)
    .filter(({ status }) => !status)

test('a PDF shows the notes of the notebook in their places, deletes them there too, and tells how far it was read', async () => {
  const reader = await openBook('木拱桥图说')
  const { lastModified } = stored('木拱桥图说.pdf')
  await reader.click('text=编木')
  const marks = `[...document.querySelectorAll('[data-page-number="3"] .pdf-marks > *')].map((mark) => mark.className)`
  await expect.poll(() => program.evaluate('reader', marks)).toContain('pagenote')
  const hasText = `!!document.querySelector('[data-page-number="3"] .textLayer .endOfContent')`
  await expect.poll(() => program.evaluate('reader', hasText)).toBe(true)
  // the library would focus the text of a page that was jumped to, and the browser would scroll away from the heading
  const takesFocus = `(() => {
    const text = document.querySelector('[data-page-number="3"] .textLayer')
    text.focus()
    return document.activeElement === text
  })()`
  expect(await program.evaluate('reader', takesFocus)).toBe(false)

  await reader.click('text==桥面越重，咬得越紧')
  await reader.click('[title=删除图片]')
  await reader.click('text==确定')
  await reader.waitGone('[title=删除图片]')
  await expect
    .poll(() => notesInCloud().map(({ cloudFileUrls }) => cloudFileUrls))
    .toEqual([[], [], [], ['book_page.png']])

  const marked = { selector: '.pdf-note .highlight', text: '单独一套都站不稳' }
  const { rect } = await reader.wait(marked)
  await reader.clickAt(rect.x + 9, rect.y + 9, 'right')
  await reader.choose('删除')
  await reader.click('text==确定')
  await reader.waitGone(marked)
  await expect.poll(() => notesInCloud().length).toBe(3)

  await reader.click('#winClose')
  await expect.poll(() => stored('木拱桥图说.pdf')['lastModified']).not.toBe(lastModified)
  const { pdfBookJson, readProgress } = stored('木拱桥图说.pdf')
  expect([JSON.parse(String(pdfBookJson)), readProgress]).toEqual([{ curPage: 3, totalPage: 5 }, 60])

  await openBook('木拱桥图说')
  await expect.poll(() => program.evaluate('reader', `document.querySelector('[aria-label=页码]').value`)).toBe('3')
})

test('Chinese text shows although the document brings no fonts', async () => {
  const reader = await openBook('县志·桥梁卷')
  const ink = `(() => {
    const canvas = document.querySelector('.page canvas')
    if (!canvas) return 0
    const { data } = canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height)
    return data.filter((value, i) => i % 4 === 0 && value < 128).length
  })()`
  await expect.poll(() => program.evaluate('reader', ink)).toBeGreaterThan(2000)
  await reader.wait({ selector: '.textLayer', text: '凡例' }) // it comes after the picture
})
