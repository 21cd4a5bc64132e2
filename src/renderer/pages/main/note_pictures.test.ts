import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { delay } from '../../../base/async.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { buildCopyPayload } from '../../editor/behaviour/copy.ts'
import { noteResPath } from '../../notes/note_resources.ts'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { noteListState, rememberNoteId } from '../../notes/state/note_list_state.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { closeMainWindow, shownNotice } from './testing.ts'
import { openText, openWithNotes, textNote, textOf, typeText } from './testing_editor.ts'

beforeEach(() => page.viewport(1200, 800))
afterEach(closeMainWindow)

test('pictures from the web load after one click, which the note remembers', async () => {
  const address = 'https://pictures.invalid/a.png'
  const picture = `<p><img src="${address}" alt="a"></p>`
  const store = await openWithNotes(
    [textNote('n2c'), textNote('n2d')],
    ({ noteId }) => `<p>〔${noteId}〕</p>${picture.repeat(2)}`,
  )
  const sources = () => [...theEditor()!.getBody().querySelectorAll('img')].map((image) => image.getAttribute('src'))
  const isAsked = () => theEditor()!.getWin().performance.getEntriesByName(address).length > 0
  await openText('n2c')
  expect(sources()).not.toContain(address)
  typeText('一')
  fakeBridge.raise('keydown', { key: 'S' })
  await expect.poll(() => textOf(store.texts.get('n2c')?.html)).toBe('〔n2c〕一')
  expect(store.texts.get('n2c')?.html.split(`src="${address}"`)).toHaveLength(3)
  expect(isAsked()).toBe(false)

  await userEvent.click(page.getByRole('button', { name: '显示网络图片' }))
  expect(sources()).toEqual([address, address])
  await openText('n2d')
  expect(sources()).not.toContain(address)
  await openText('n2c')
  expect(sources()).toEqual([address, address])
})

test("a picture that names a file outside the user's notes is neither shown nor copied, and stays in the text", async () => {
  const store = await openWithNotes([textNote('n5b')])
  const own = fileAddress(`${noteResPath('other')}/a.png`)
  const outside = ['file:///home/me/a.png', '/home/me/a.png', '../a.png', own.replace('a.png', '../../../a.png')]
  const images = [own, ...outside].map((source) => `<img src="${source}">`).join('')
  store.texts.set('n5b', { html: `<p>〔n5b〕${images}</p>` })
  await openText('n5b')
  const shown = [...theEditor()!.getBody().querySelectorAll('img')].map((image) => image.getAttribute('src'))
  expect(shown).toEqual([own, ...outside.map(() => 'about:invalid')])
  typeText('能写')
  await expect.poll(() => store.texts.get('n5b')?.html).toContain('能写')
  expect(store.texts.get('n5b')?.html).toContain(images)
  theEditor()!.execCommand('SelectAll')
  expect(buildCopyPayload(theEditor()!).html.match(/<img/g)).toHaveLength(1)
})

test('a picture that stood in the text becomes a file of the note', async () => {
  const store = await openWithNotes([textNote('n6a')])
  const inline = `data:image/png;base64,${btoa('picture')}`
  store.texts.set('n6a', { html: `<p>〔n6a〕<img src="${inline}"></p>` })
  fakeBridge.answer('bridge:readFileMd5', () => 'd1')
  fakeBridge.onCore('/note/addImgFile', ({ objectName }) => ({ objectName, imagePath: `/res/${objectName}` }))
  await openText('n6a')
  await expect.poll(() => store.texts.get('n6a')?.html).toContain('data-mce-jmq-id="n6a_d1.png"')
  expect(store.texts.get('n6a')?.html).not.toContain('base64')
})

/** The picture that is chosen next; it is stored as soon as the answer is called. */
function choosePicture(): () => void {
  const stored = Promise.withResolvers<void>()
  fakeBridge.answer('bridge:showOpenDialog', () => ({ canceled: false, filePaths: ['/p/1.PNG', '/p/2.gif'] }))
  fakeBridge.answer('bridge:readFileMd5', () => 'd1')
  fakeBridge.onCore('/note/addImgFile', async ({ objectName }) => {
    await stored.promise
    return { objectName, imagePath: `/res/${objectName}` }
  })
  return stored.resolve
}
const pictures = () => [...theEditor()!.getBody().querySelectorAll('img')].map((one) => one.dataset['mceJmqId'])
const askedToStore = () => fakeBridge.coreCalls.filter(({ route }) => route === '/note/addImgFile').length

test('a chosen picture stands in its note, and never in the one that was opened meanwhile', async () => {
  await openWithNotes([textNote('n11a'), textNote('n11b')])
  const store = choosePicture()
  await openText('n11a')
  window.MCEAPI?.pickImage?.()
  await expect.poll(() => [shownNotice(), askedToStore()]).toEqual(['图片格式不支持', 1])
  await openText('n11b')
  store()
  window.MCEAPI?.pickImage?.()
  await expect.poll(() => pictures()).toEqual(['n11b_d1.png'])
  await openText('n11a')
  expect(pictures()).toEqual([])
})

test('chosen pictures stand in the order chosen, also when the first takes longest to store', async () => {
  await openWithNotes([textNote('n11g')])
  const names = ['large', 'small', 'tiny']
  fakeBridge.answer('bridge:showOpenDialog', () => ({
    canceled: false,
    filePaths: names.map((one) => `/p/${one}.png`),
  }))
  fakeBridge.answer('bridge:readFileMd5', (path) => String(path).slice(3, -4))
  fakeBridge.onCore('/note/addImgFile', async ({ objectName }) => {
    if (objectName.includes('large')) await delay(100)
    return { objectName, imagePath: `/res/${objectName}` }
  })
  await openText('n11g')
  window.MCEAPI?.pickImage?.()
  await expect.poll(() => pictures()).toEqual(names.map((one) => `n11g_${one}.png`))
})

test('a picture stays when its new note gets its cloud id before it is stored', async () => {
  await openWithNotes([textNote('local11')])
  const store = choosePicture()
  await openText('local11')
  window.MCEAPI?.pickImage?.()
  await expect.poll(() => askedToStore()).toBe(1)
  const data = JSON.stringify({ code: 0, data: { isNew: true, oldId: 'local11', newId: 'cloud11' } })
  fakeBridge.raiseCore('push_note_result', { type: 'create', noteId: 'local11', data })
  await expect.poll(() => noteListState.noteId).toBe('cloud11')
  store()
  await expect.poll(() => pictures()).toEqual(['local11_d1.png'])
})

test('a picture copied from a new note is found after that has got its cloud id', async () => {
  await openWithNotes([textNote('n11c')])
  choosePicture()()
  await openText('n11c')
  const file = (noteId: string) => `${window.MCEAPI?.getResPath?.().replace('n11c', noteId)}/a.png`
  rememberNoteId('local11d', 'cloud11d')
  await window.MCEAPI?.addImgFile?.(file('local11d'), 'a.png')
  expect(fakeBridge.coreCalls.find(({ route }) => route === '/note/addImgFile')?.params.srcPath).toBe(file('cloud11d'))
})

test('a pasted picture that finds no room on the disk is told', async () => {
  await openWithNotes([textNote('n11e')])
  await openText('n11e')
  fakeBridge.answer('bridge:writeImgBufferSync', () => {
    throw new Error('ENOSPC')
  })
  await window.MCEAPI?.addImageFromPaste?.(`data:image/png;base64,${btoa('picture')}`)
  await expect.poll(() => shownNotice()).toBe('图片插入失败，请重试')
})

test('a pasted file that is no picture is not worth another try', async () => {
  await openWithNotes([textNote('n11f')])
  await openText('n11f')
  fakeBridge.answer('bridge:getClipboardFile', () => '/p/日记.md')
  fakeBridge.answer('bridge:readFileMd5', () => 'd1')
  fakeBridge.onCore('/note/addImgFile', () => ({ code: 500, msg: '图片格式不支持' }))
  await window.MCEAPI?.addImageFromPaste?.('')
  await expect.poll(() => shownNotice()).toBe('图片格式不支持')
})
