import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { mkdir, readFile, readdir, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { NOTE_SOURCE } from '../../../base/model/note_relations_model.ts'
import type { ExportProgress, ExportRequest } from '../../../base/note_export/export_messages.ts'
import { type CoreProcess, startCore } from '../../testing/core_process.ts'
import { readDocx } from '../../testing/read_docx.ts'

let core: CoreProcess
beforeAll(async () => {
  core = await startCore()
})
afterAll(() => core.stop())

const at = (name: string) => join(core.folders.appData, name)

async function answer(send: () => void): Promise<ExportProgress> {
  core.events.length = 0
  send()
  return core.waitFor('export_progress')
}
const toWord = (request: ExportRequest) => answer(() => core.send('export_docx', request))

async function newNote(html: string, noteName: string): Promise<string> {
  const { data } = await core.call('/note/createNote', { html, contentText: html, noteName })
  return data?.noteId ?? ''
}

test('a note becomes a Word file, and the page hears so under the id that it asked with', async () => {
  const noteId = await newNote('<p>桥不怕老</p>', 'a<b')
  const filepath = at('note.docx')
  expect(await toWord({ noteId, filepath })).toEqual({
    what: 'success',
    data: { filename: filepath, noteId, missingPictures: 0, missingTexts: 0 },
  })
  const { lines, parts } = await readDocx(filepath)
  expect(lines).toEqual(['桥不怕老'])
  expect(parts.get('docProps/core.xml')).toContain('a&lt;b</dc:title>')
})

test('pictures of web pages are in the Word file if the reader allows them, and the others are reported', async () => {
  const picture = await draw('red').toBuffer()
  const asked: unknown[] = []
  const server = createServer(({ url }, response) => {
    asked.push(url)
    if (url === '/a.png') response.end(picture)
    else response.destroy()
  })
  onTestFinished(() => void server.close())
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo
  const data = `data:image/png;base64,${(await draw('blue').toBuffer()).toString('base64')}`
  const sources = ['a.png', 'gone.png'].map((name) => `http://127.0.0.1:${port}/${name}`)
  const noteId = await newNote([...sources, data].map((source) => `<p><img src="${source}"></p>`).join(''), '网页')
  const filepath = at('web.docx')
  expect(await toWord({ noteId, filepath })).toMatchObject({ what: 'success', data: { missingPictures: 2 } })
  expect(asked).toEqual([])
  const allowed = await toWord({ noteId, filepath, params: { loadsWebPictures: true } })
  expect(allowed).toMatchObject({ what: 'success', data: { missingPictures: 1 } })
  expect((await readDocx(filepath)).lines).toEqual(['[picture]', '[picture]'])
})

test('a report becomes a Word file without a note', async () => {
  const reportDate = '2026-03-02'
  await core.call('/scheduleReport/createReportLocal', { reportDate, html: '<h2>今天</h2>', type: 0 })
  expect(await toWord({ filepath: at('report.docx'), reportDate })).toMatchObject({ what: 'success' })
  expect((await readDocx(at('report.docx'))).lines).toEqual(['## 今天'])
})

test('a report is followed by the minutes that it names, unless they or their recording are locked', async () => {
  const [noteId, textNoteId] = [await newNote('<p>录音</p>', '会'), await newNote('<p>预算通过</p>', '纪要')]
  await core.call('/note/createNoteRelations', { noteId, textNoteId, textNoteSource: NOTE_SOURCE.MEETING_SUMMARY })
  const reportDate = '2026-03-03'
  const html = `<p><a data-rep-id="${noteId}">开会</a></p>`
  await core.call('/scheduleReport/createReportLocal', { reportDate, html, type: 0 })
  const linesOfReport = async () => {
    expect(await toWord({ filepath: at('minutes.docx'), reportDate })).toMatchObject({ what: 'success' })
    return (await readDocx(at('minutes.docx'))).lines
  }
  expect(await linesOfReport()).toContain('预算通过')
  for (const locked of [noteId, textNoteId]) {
    await core.call('/list/setEncrypt', { noteId: locked })
    expect(await linesOfReport()).toEqual(['开会'])
    await core.call('/list/cancelEncrypt', { noteId: locked })
  }
})

test('the AI summary takes the chosen parts; without a readable choice there is nothing to export', async () => {
  const noteId = await newNote('<p>x</p>', '会')
  await writeFile(
    join(core.folders.data, noteId, 'aigc_json'),
    JSON.stringify({ keywords: '桥', meetingSummary: '短' }),
  )
  const request = { noteId, filepath: at('summary.docx'), isAigc: true }
  expect(await toWord({ ...request, modules: '["meetingSummary"]' })).toMatchObject({ what: 'success' })
  expect((await readDocx(request.filepath)).lines).toEqual(['会', '会议总结：', '    短'])
  expect(await toWord(request)).toEqual({ what: 'error', data: { msg: '笔记解析失败-1', noteId } })
})

test('a failed export leaves an older file as it was, and nothing beside it', async () => {
  const noteId = await newNote('<p><img data-mce-jmq-id="broken.png"></p>', '坏')
  const res = join(core.folders.data, noteId, 'res')
  await mkdir(res, { recursive: true })
  await writeFile(join(res, 'broken.png'), 'no picture')
  await writeFile(at('old.docx'), 'old')
  expect(await toWord({ noteId, filepath: at('old.docx') })).toMatchObject({ what: 'error', data: { noteId } })
  expect(await readFile(at('old.docx'), 'utf8')).toBe('old')
  expect(await toWord({ noteId: await newNote('', ''), filepath: at('no/folder.docx') })).toMatchObject({
    data: { msg: '文件被占用，写文件失败!' },
  })
  expect((await readdir(core.folders.appData)).filter((name) => name.startsWith('old'))).toEqual(['old.docx'])
})

test('a copy is complete or not there; the source may be the target', async () => {
  await writeFile(at('book.epub'), 'book')
  const copy = (from: string, to: string) =>
    answer(() => core.send('export_copy', { filepath: at(from), savepath: at(to) }))
  expect(await copy('book.epub', 'copy.epub')).toEqual({ what: 'success', data: { filename: at('copy.epub') } })
  expect(await copy('book.epub', 'book.epub')).toMatchObject({ what: 'success' })
  expect(await copy('gone.epub', 'copy.epub')).toEqual({ what: 'error', data: { filename: at('copy.epub') } })
  expect([await readFile(at('copy.epub'), 'utf8'), await readFile(at('book.epub'), 'utf8')]).toEqual(['book', 'book'])
})

test('what pages have drawn is stored, and a picture is merged once both halves are there', async () => {
  const [back, fore] = [at('back.png'), at('fore.png')]
  core.send('merge_pic', { back, fore })
  const data = `data:image/png;base64,${(await draw('blue').toBuffer()).toString('base64')}`
  core.send('canvas2image', { event: 'success', data, eventId: '1', outImage: back })
  await expect.poll(() => existsSync(back)).toBe(true)
  await draw('#0000').toFile(fore)
  await expect.poll(() => existsSync(`${fore}merge.png`)).toBe(true)
  core.send('mind2md', { event: 'success', data: '# 图', eventId: '2', outImage: at('map.md') })
  await expect.poll(() => readFile(at('map.md'), 'utf8').catch(() => '')).toBe('# 图')
  expect([...(await sharp(`${fore}merge.png`).removeAlpha().raw().toBuffer())].slice(0, 3)).toEqual([0, 0, 255])
})

const draw = (background: string) => sharp({ create: { width: 4, height: 4, channels: 4, background } }).png()
