import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ExportRequest } from '../../../base/note_export/export_messages.ts'
import type { PagePrint } from '../../../base/note_export/print_jobs.ts'
import { type CoreProcess, startCore } from '../../testing/core_process.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

let appData: string
let core: CoreProcess
beforeAll(async () => {
  appData = await mkdtemp(join(tmpdir(), 'prints-'))
  core = await startCore({ appData })
})
afterAll(async () => {
  await core.stop()
  await removeFolder(appData)
})

async function newNote(noteName: string, html: string): Promise<string> {
  const { data } = await core.call('/note/createNote', { html, contentText: html, noteName })
  return data?.noteId ?? ''
}

test('each PDF has a page of its own, in which the name is text and fills no other place', async () => {
  const names = ['{content}', '<b>桥</b>']
  const pages: string[] = []
  for (const name of names) {
    core.events.length = 0
    const noteId = await newNote(name, `<p>${name.length} 字</p>`)
    core.send('export_pdf', { noteId, filepath: `/to/${name.length}.pdf` })
    const order = (await core.waitFor('print_to_pdf')) as PagePrint
    expect(order).toMatchObject({ noteId, filepath: `/to/${name.length}.pdf` })
    pages.push(order.htmlPath)
  }
  const [first = '', second = ''] = await Promise.all(pages.map((page) => readFile(page, 'utf8')))
  expect(first).toContain('<h1 class="printed-title">{content}</h1>')
  expect(first).toContain('<p>9 字</p>')
  expect(second).toContain('<title>&lt;b&gt;桥&lt;&#x2F;b&gt;</title>')
  const style = /href="(file:[^"]+)"/.exec(first)?.[1] ?? ''
  expect(existsSync(new URL(style))).toBe(true)
})

test('a report and the AI summary of a note are printed like a note', async () => {
  const pageOf = async (request: ExportRequest) => {
    core.events.length = 0
    core.send('export_pdf', request)
    const { htmlPath } = (await core.waitFor('print_to_pdf')) as PagePrint
    const html = await readFile(htmlPath, 'utf8')
    await rm(htmlPath)
    return html
  }
  const reportDate = '2026-03-02'
  await core.call('/scheduleReport/createReportLocal', { reportDate, html: '<h2>今天</h2>', type: 0 })
  expect(await pageOf({ filepath: '/report.pdf', reportDate })).toContain('<h2>今天</h2>')
  const noteId = await newNote('会', '')
  await writeFile(join(core.folders.data, noteId, 'aigc_json'), '{"keywords":"桥","meetingSummary":"短"}')
  const summary = await pageOf({ noteId, filepath: '/ai.pdf', isAigc: true, modules: '["meetingSummary"]' })
  expect(summary).toContain('会议总结')
  expect(summary).not.toContain('关键词')
})

test('who asks for a transcript that is not there gets no pages either', async () => {
  core.events.length = 0
  const { data } = await core.call('/note/createMixtureNote', { noteName: '页' })
  core.send('export_pdf', { noteId: data?.noteId ?? '', filepath: '/pages.pdf', modules: '["page","audio"]' })
  expect(await core.waitFor('export_progress')).toMatchObject({ what: 'error', data: { msg: '录音转写内容不可用' } })
  core.send('export_pdf', { noteId: data?.noteId ?? '', filepath: '/pages.pdf' })
  expect(await core.waitFor('print_to_pdf')).toMatchObject({ moduleOrder: ['page'] })
})

test('what is printed has its pictures, although the note goes before they are drawn', async () => {
  core.events.length = 0
  const noteId = await newNote('图', '<p><img data-mce-jmq-id="桥 1.png"><img data-mce-jmq-id="photo.png"></p>')
  const folder = join(core.folders.data, noteId)
  await mkdir(join(folder, 'res'), { recursive: true })
  await writeFile(join(folder, 'res', '桥 1.png'), 'picture')
  const lying = sharp({ create: { width: 40, height: 20, channels: 3, background: 'red' } }).jpeg()
  await lying.withMetadata({ orientation: 6 }).toFile(join(folder, 'res', 'photo.png'))
  core.send('export_pdf', { noteId, filepath: '/picture.pdf' })
  const { htmlPath } = (await core.waitFor('print_to_pdf')) as PagePrint
  await rm(folder, { recursive: true })
  const sources = [...(await readFile(htmlPath, 'utf8')).matchAll(/<img[^>]* src="([^"]+)"/g)]
  const [picture, photo] = await Promise.all(sources.map(([, source = '']) => readFile(new URL(source))))
  expect(String(picture)).toBe('picture')
  // Chromium prints a photo that lies on its side as bare pixels, ten times as large
  expect(await sharp(photo).metadata()).toMatchObject({ format: 'jpeg', width: 20, height: 40 })
})

test('the page hears how a print went, and no page outlives the next start', async () => {
  core.events.length = 0
  core.send('print_to_pdf', { event: 'error', msg: '坏', filepath: '/a.pdf', noteId: 'n' })
  expect(await core.waitFor('export_progress')).toEqual({
    what: 'error',
    data: { filename: '/a.pdf', noteId: 'n', msg: '坏' },
  })
  const written = async () => (await readdir(core.folders.data)).filter((name) => name.includes('.html'))
  expect(await written()).toHaveLength(4)
  await core.stop()
  core = await startCore({ appData })
  await expect.poll(written).toEqual([])
})
