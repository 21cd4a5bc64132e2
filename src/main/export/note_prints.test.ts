import { execFileSync } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PDFDocument } from '@cantoo/pdf-lib'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningCloud, startCloud } from '../../../dev/cloud/cloud.ts'
import { until } from '../../../dev/drive/driver.ts'
import { WAIT_MS } from '../../../dev/time_limits.ts'
import type { StoredNote } from '../../base/model/note_model.ts'
import { ProgramProcess } from '../testing/program_process.ts'
import { signIn } from '../testing/sign_in.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'prints-'))
let cloud: RunningCloud
let program: ProgramProcess
let notes: StoredNote[]

/** The notes that are exported here; the first sync brings them one after the other. */
const NOTE_NAMES = ['封面纸样对比', '廊桥选题会纪要', '第三章结构', '周末']

beforeAll(async () => {
  cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  await cloud.control.seedSample({ userId })
  program = new ProgramProcess(cloud.url)
  program.start()
  await signIn(program, cloud, userId)
  await program.evaluate(
    'main',
    `heard = []
     shell.send('CENTRE_MSG_SUBSCRIBE_R', { event: 'export_progress', on: true })
     shell.on('CENTRE_MSG_DISTRIBUTE_R', (_record, { event, data }) => event === 'export_progress' && heard.push(data))
     1`,
  )
  notes = await until(WAIT_MS, 'the notes have not come', async () => {
    const list = (await program.evaluate('main', `api.getList().then(({ data }) => data)`)) as StoredNote[] | undefined
    const names = new Set(list?.map((note) => note.noteName))
    return NOTE_NAMES.every((name) => names.has(name)) ? list : undefined
  })
})
afterAll(async () => {
  await program?.remove()
  await cloud?.close()
  await removeFolder(folder)
})

/** Asks for all of them at once; gives what the pages hear of each. */
async function exportAll(
  jobs: readonly (readonly [event: string, noteName: string, file: string, modules?: string])[],
) {
  await program.evaluate('main', 'heard.length = 0')
  for (const [event, noteName, file, modules] of jobs) {
    const { noteId, type } = notes.find((note) => note.noteName === noteName) ?? {}
    const data = JSON.stringify({ noteId, filepath: join(folder, file), modules })
    await program.evaluate('main', `api.downloadNoteAttachments('${noteId}', '${type}').then(() => 1)`)
    await program.evaluate('main', `shell.send('CENTRE_MSG_REQUEST_CLIENT', { event: '${event}', data: ${data} }); 1`)
  }
  const heard = () =>
    program.evaluate('main', 'heard') as Promise<{ what: string; data: { filename?: string; msg?: string } }[]>
  await expect.poll(async () => (await heard()).length).toBe(jobs.length)
  const told = await heard()
  return told.map(({ what, data }) => `${what} ${data.filename?.slice(folder.length + 1) ?? data.msg}`).toSorted()
}

test('notes of every kind become files that other programs can read, and leave nothing behind', async () => {
  const outcomes = await exportAll([
    ['export_pdf', '封面纸样对比', 'pages.pdf', 'page'],
    ['export_docx', '封面纸样对比', 'pages.docx', 'page'],
    ['export_pdf', '廊桥选题会纪要', 'text.pdf'],
    ['export_png', '廊桥选题会纪要', 'text.png'],
    ['export_png', '第三章结构', 'map.png'],
    ['export_md', '第三章结构', 'map.md'],
  ])
  expect(outcomes).toEqual([
    'success map.md',
    'success map.png',
    'success pages.docx',
    'success pages.pdf',
    'success text.pdf',
    'success text.png',
  ])
  const textOf = (file: string) => execFileSync('pdftotext', [join(folder, file), '-'], { encoding: 'utf8' })
  expect(textOf('pages.pdf')).toContain('印厂寄来四种，编号甲乙丙丁')
  expect(textOf('text.pdf')).toContain('桥不怕老，怕没人走。')
  // the photo of the text, and the page with its handwriting
  const pictures = readFileSync(join(folder, 'pages.docx'), 'latin1').match(/word\/media\/\w+\.\w{3}/g)
  expect(new Set(pictures).size).toBe(2)
  expect(readFileSync(join(folder, 'map.md'), 'utf8')).toMatch(/^# 第三章/)
  for (const file of ['text.png', 'map.png'])
    expect(readFileSync(join(folder, file)).readUInt32BE(16)).toBeGreaterThan(1000)

  const { cacheRoot } = program.folders
  const written = () => readdirSync(join(cacheRoot, 'data'), { recursive: true, encoding: 'utf8' })
  await expect.poll(() => written().filter((name) => name.endsWith('.html'))).toEqual([])
  expect(readdirSync(join(cacheRoot, 'temp', 'export-note'))).toEqual([])
  await expect.poll(() => program.windows()).toEqual(['main'])
})

test('a very long page is printed whole, on sheets that readers open', async () => {
  const noteId = notes.find(({ noteName }) => noteName === '封面纸样对比')?.noteId
  const page = `{ content: '行\\n'.repeat(2400) + '末', hwCount: 2 }`
  await program.evaluate('main', `api.saveRichMixtureNote('${noteId}', 0, ${page}).then(() => 1)`)
  expect(await exportAll([['export_pdf', '封面纸样对比', 'long.pdf', 'page']])).toEqual(['success long.pdf'])
  const written = execFileSync('pdftotext', [join(folder, 'long.pdf'), '-'], { encoding: 'utf8' })
  expect(written.replace(/[^行末]/g, '')).toBe(`${'行'.repeat(2400)}末`)
  const sheets = (await PDFDocument.load(readFileSync(join(folder, 'long.pdf')))).getPages()
  expect(Math.max(...sheets.map((sheet) => sheet.getHeight()))).toBeLessThanOrEqual(14_400)
})

test('a note leaves through the export window, which closes when it is told to', async () => {
  const { noteId: id, noteName, type: noteType } = notes.find((note) => note.noteName === '周末') ?? {}
  const filepath = join(folder, 'weekend.docx')
  const request = { name: 'export', type: 'word', exportType: 0, id, noteName, noteType, filepath }
  await program.evaluate('main', `shell.send('new_window', ${JSON.stringify(request)}); 1`)
  const shown = () => program.evaluate('export', 'document.body.innerText').catch(() => '') // not open yet
  await expect.poll(shown).toContain('文件导出完成')
  expect(readFileSync(filepath, 'latin1')).toMatch(/^PK/)
  await program.evaluate('export', `document.querySelector('.strivo-button--primary').click()`)
  await expect.poll(() => program.windows()).toEqual(['main'])
})

test('without a place for what is made on the way an export says so, and the next one works', async () => {
  const place = join(program.folders.cacheRoot, 'temp', 'export-note')
  rmSync(place, { recursive: true, force: true })
  writeFileSync(place, '')
  expect(await exportAll([['export_docx', '封面纸样对比', 'no.docx', 'page']])).toEqual([
    expect.stringMatching(/^error/),
  ])
  rmSync(place)
  expect(await exportAll([['export_docx', '封面纸样对比', 'yes.docx', 'page']])).toEqual(['success yes.docx'])
})
