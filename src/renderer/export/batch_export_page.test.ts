import { afterEach, beforeEach, expect, test } from 'vitest'
import { type App, createApp } from 'vue'
import { userEvent } from 'vitest/browser'
import type { CoreRequests } from '../../base/core_events.ts'
import type { StoredNote } from '../../base/model/note_model.ts'
import { svgIconPlugin } from '../icons/ai_svg.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import BatchExportPage from './batch_export_page.vue'

let app: App
let place: HTMLElement
beforeEach(() => {
  fakeBridge.reset()
  fakeBridge.answer(
    'bridge:showSaveDialog' as never,
    ((options: unknown) => {
      proposed = options
      return { canceled: false, filePath: '/out/周报.docx' }
    }) as never,
  )
  fakeBridge.answer('bridge:showOpenDialog' as never, (() => ({ canceled: false, filePaths: ['/out'] })) as never)
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u1' } }))
  place = document.body.appendChild(document.createElement('div'))
  app = createApp(BatchExportPage).use(svgIconPlugin)
  app.mount(place)
})
afterEach(() => {
  app.unmount()
  place.remove()
})
let proposed: unknown

const open = (request: object) => fakeBridge.raise('get_data', { name: 'export', ...request })
const answer = (what: 'success' | 'error', data: object) =>
  fakeBridge.raiseCore('export_progress', { what, data } as never)
const isDownloaded = (noteId: string) => fakeBridge.files.set(`/app/strivo/data/u1/${noteId}/downloadInfo2.json`, '{}')
/** What the core was asked to export, by the name of the message. */
const asked = () => requests().map(({ event, filepath }) => [event, filepath])
const requests = () =>
  fakeBridge
    .sentOn('CENTRE_MSG_REQUEST_CLIENT')
    .map(({ event, data }) => ({ event, ...(data as CoreRequests['export_docx'] | undefined) }))
const shown = () => expect.poll(() => place.textContent)
const isClosed = () => fakeBridge.sent.some(({ channel }) => channel === 'win-op-close')

test('one note: a name is proposed, its files are fetched, and only its own answer ends the export', async () => {
  fakeBridge.onCore('/sync/downloadNoteAttachments', () => true)
  open({ type: 'word', id: 'n1', noteName: 'a/b:c?', noteType: '10', exportType: 0 })
  await expect.poll(() => fakeBridge.coreCalls.map(({ params }) => params)).toEqual([{ noteId: 'n1', noteType: '10' }])
  expect(proposed).toMatchObject({ defaultPath: 'a-b：c？.docx' })
  expect(asked()).toEqual([])
  fakeBridge.raiseCore('note_downloaded', { noteId: 'another' })
  fakeBridge.raiseCore('note_downloaded', { noteId: 'n1' })
  await expect.poll(asked).toEqual([['export_docx', '/out/周报.docx']])

  answer('success', { noteId: 'n1', filename: '/out/earlier.docx' })
  answer('error', { noteId: 'n0', msg: 'of another note' })
  await shown().toContain('正在导出')
  answer('success', { noteId: 'n1', filename: '/out/周报.docx' })
  await shown().toMatch(/文件导出完成.*部分附件没有下载下来/)
  await expect.poll(() => document.activeElement?.textContent).toBe('关闭')
  await userEvent.click(place.querySelector('footer button') as Element)
  expect(fakeBridge.sentOn('bridge:show-item-in-folder')).toEqual(['/out/周报.docx'])
  expect(isClosed()).toBe(false)
  await userEvent.keyboard('{Escape}')
  expect(isClosed()).toBe(true)
})

test('a folder: each failure is named, and the rest goes on', async () => {
  const note = (noteId: string, noteName: string, type = '10') => ({ noteId, noteName, type }) as StoredNote
  localStorage.setItem('web_picture_notes', '["b"]')
  const notes = [
    note('a', '周报'),
    note('m', '导图', '21'),
    note('b', '周报'),
    note('c', '1 &lt; 2', '2'),
    note('d', '木拱', '2'),
  ]
  fakeBridge.onCore('/list/listInDirById', () => notes)
  for (const { noteId } of notes) isDownloaded(noteId)
  fakeBridge.files.set('/out/未命名/封面.docx', 'of an earlier export')
  open({ type: 'word', id: 'd1', folderName: '..', exportType: 1 })
  await expect.poll(asked).toEqual([['export_docx', '/out/未命名/周报.docx']])
  fakeBridge.files.set('/out/未命名/周报.docx', '')
  await shown().toContain('正在将4篇笔记导出至本地（0/4）')

  answer('success', { noteId: 'a', filename: '/out/未命名/周报.docx', missingPictures: 2, missingTexts: 1 })
  await expect.poll(() => asked().at(-1)).toEqual(['export_docx', '/out/未命名/周报(1).docx'])
  answer('error', { noteId: 'b', msg: 'EBUSY: locked' })
  await expect.poll(() => asked().at(-1)).toEqual(['export_docx', '/out/未命名/1 - 2.docx'])
  fakeBridge.raise('bridge:changed', { port: 46589 }) // the core has crashed, and its successor knows of nothing
  await expect.poll(() => asked().at(-1)).toEqual(['export_docx', '/out/未命名/木拱.docx'])
  answer('error', { noteId: 'd', msg: '记录笔记手写图片缺失：0fc5_sheet.png' })

  await shown().toContain('成功：1失败：3未导出：1网络图片要先在笔记上方点“显示网络图片”才会导出')
  expect(requests().map(({ params }) => params?.loadsWebPictures)).toEqual([false, true, false, false])
  await userEvent.click(
    [...place.querySelectorAll('button')].find((one) => one.textContent.includes('查看')) as Element,
  )
  const rows = [...place.querySelectorAll('tbody tr')].map((row) => [...row.children].map((cell) => cell.textContent))
  expect(rows).toEqual([
    ['1', '周报', '文件导出失败，当前文件被占用'],
    ['2', '1 < 2', '文件导出失败，请重试'],
    ['3', '木拱', '记录笔记手写图片缺失：0fc5_sheet.png'],
    ['4', '周报', '文件里缺少 2 张图片、1 段文字'],
    ['5', '导图', '思维导图请单独打开，导出为图片或 Markdown'],
  ])
})

test.each([
  [
    'has only notes without sound',
    () => [{ noteId: 'a', type: '10' } as StoredNote],
    '该文件夹内没有可导出的笔记：没有录音',
  ],
  ['cannot be read', () => ({ code: 500, msg: '笔记列表没有读出来' }), '笔记列表没有读出来'],
])('a folder that %s says so', async (_case, list, text) => {
  fakeBridge.onCore('/list/listInDirById', list)
  open({ type: 'mp3', id: 'd1', folderName: '会议', exportType: 1 })
  await shown().toContain(text)
  expect(place.textContent).not.toContain('文件导出完成')
})

test('a copy is followed under the name that the user gave it', async () => {
  open({ type: 'docx', noteName: '合同.docx', filepath: '/books/1.docx', isCopy: true, exportType: 0 })
  await shown().toContain('正在导出')
  expect(proposed).toMatchObject({ defaultPath: '合同.docx' })
  answer('error', { filename: '/out/周报.docx', msg: 'EACCES: permission denied' })
  await shown().toContain('所选位置不可写入')
  expect(isClosed()).toBe(false)

  open({ type: 'docx', noteName: '合同.docx', filepath: '/books/1.docx', isCopy: true, exportType: 0 })
  await shown().toContain('正在导出')
  answer('error', { filename: '/out/周报.docx' })
  await expect.poll(() => place.querySelector('h1')?.textContent).toBe('导出失败')
})

test('without a target nothing is exported', async () => {
  fakeBridge.answer('bridge:showSaveDialog' as never, (() => ({ canceled: true, filePath: '' })) as never)
  open({ type: 'word', id: 'n1', noteName: '', noteType: '10', exportType: 0 })
  await expect.poll(isClosed).toBe(true)
  expect(asked()).toEqual([])
})
