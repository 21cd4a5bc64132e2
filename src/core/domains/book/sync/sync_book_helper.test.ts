/** What comes with a book: its cover, its reading notes and their pictures. */
import { existsSync } from 'node:fs'
import { readFile, readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestCloud } from '../../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { userId } = cloud.session
const { UserContext } = await import('../../../platform/runtime/user_context.ts')
const booksPath = join(cloud.folder, 'books')
Object.assign(UserContext.getInstance(), cloud.session, { cachePath: cloud.folder, booksPath })
const { openNoteStores } = await import('../../note/open_note_stores.ts')
const { openBookStores } = await import('../open_book_stores.ts')
const { BookService } = await import('../service/book_service.ts')
const { BookNoteService } = await import('../service/book_note_service.ts')
const { syncBookHelper: helper } = await import('./sync_book_helper.ts')
const books = () => BookService.getInstance()

beforeAll(async () => {
  await openNoteStores()
  await openBookStores()
})
afterAll(() => cloud.close())

test('pictures are fetched once, and no name from outside leaves the folder of the book', async () => {
  await cloud.objects.put('public', 'image', 'cover.png', Buffer.from('cover'))
  cloud.objects.publish('public', 'image', 'cover.png')
  await cloud.objects.put(userId, 'image', 'page.png', Buffer.from('page'))
  const fields = { name: '茶经', fileUrl: 'tea.epub', thumb: 'cover.png', status: 0, parentFolderId: '0' }
  const cloudBook = cloud.shelf.saveBook(userId, fields)
  const cloudId = String(cloudBook['cloudId'])
  const cloudFileUrls = ['page.png', '../../escaped.png']
  cloud.shelf.saveNote(userId, { noteCloudId: 'n1', bookCloudId: cloudId, status: 0, cloudFileUrls })

  const localId = await books().createByRemote(cloudBook)
  await helper.downloadCovers()
  const cover = join(booksPath, localId, 'tea.png')
  expect([books().getById(localId)?.thumbPath, await readFile(cover, 'utf8')]).toEqual([cover, 'cover'])

  expect(await helper.syncBookNote(cloudId, localId)).toBe(true)
  await helper.doDownload(localId)
  expect(await readdir(join(booksPath, localId))).toEqual(['page.png', 'tea.png'])
  expect(existsSync(join(booksPath, '../escaped.png'))).toBe(false)

  // Without the bad name the book is complete, and nothing is asked for again until its notes change.
  cloud.shelf.saveNote(userId, { noteCloudId: 'n1', bookCloudId: cloudId, cloudFileUrls: ['page.png'] })
  await helper.syncBookNote(cloudId, localId)
  await helper.doDownload(localId)
  cloud.control.clearRequests()
  await helper.doDownload(localId)
  expect(cloud.control.requests()).toEqual([])
})

test('a cover never takes the place of the book', async () => {
  const localId = await books().createByRemote({ cloudId: 'scan', fileUrl: 'scan.png', thumb: 'cover.png', status: 0 })
  const file = join(booksPath, localId, 'scan.png')
  await writeFile(file, 'book')
  await helper.downloadCovers()
  const paths = [file, books().getById(localId)?.thumbPath ?? '']
  expect(await Promise.all(paths.map((path) => readFile(path, 'utf8')))).toEqual(['book', 'cover'])
})

const noteWith = (...ulImagePath: string[]) => markedNote({}, ulImagePath)
const markedNote = (marked: object, ulImagePath: string[]) => {
  const privateData = { ...marked, readPage: 3, page: 2, totalPage: ulImagePath.length, ulImagePath }
  const content = JSON.stringify({ readNoteInfo: JSON.stringify({ updateTime: 1, privateData }) })
  return { noteCloudId: 'n2', bookCloudId: 'b', status: 0, cloudFileUrls: ulImagePath, content }
}

test.each([
  ['a note without marked text goes', {}, 1],
  ['marked text stays', { marker: '桥', textLineDatas: [{ str: '桥' }] }, 0],
])('a picture taken out of a note goes from the cloud too; with the last one %s', async (_case, marked, status) => {
  const note = cloud.shelf.saveNote(userId, markedNote(marked, ['a.png', 'b.png']))
  const notes = BookNoteService.getInstance()
  await notes.storeCloud([note as never])
  await notes.deleteImg('n2', 'b.png')
  const info = () => JSON.parse(JSON.parse(notes.getBookNoteById('n2')?.content ?? '').readNoteInfo).privateData
  expect(info()).toEqual({ ...marked, readPage: 3, page: 1, totalPage: 1, ulImagePath: ['a.png'] })
  await notes.deleteImg('n2', 'a.png')
  expect(notes.getBookNoteById('n2')).toMatchObject({ status, localAction: 2, cloudFileUrls: [] })
  expect(await helper.pushBookNote('b')).toBe(true)
  expect(notes.getBookNoteById('n2')?.localAction).toBe(0)
  const stored = cloud.control.state({ userId })['bookNotes']
  expect(stored).toContainEqual(expect.objectContaining({ noteCloudId: 'n2', status, cloudFileUrls: [] }))
})

test('a page that the notebook has added stays when another one is taken out here', async () => {
  const pages = () => [
    notes.getBookNoteById('n2')?.cloudFileUrls,
    cloud.control
      .state({ userId })
      ['bookNotes']?.find((note) => (note as { noteCloudId: string }).noteCloudId === 'n2'),
  ]
  const notes = BookNoteService.getInstance()
  const stored = cloud.shelf.saveNote(userId, noteWith('a.png', 'b.png'))
  await notes.storeCloud([stored as never])
  await notes.deleteImg('n2', 'a.png')
  const newer = cloud.shelf.saveNote(userId, noteWith('a.png', 'b.png', 'c.png'))
  cloud.control.fault({ path: 'getBookNoteDetail', body: '{"code":200}' })
  await helper.pushBookNote('b')
  expect(pages()).toMatchObject([['b.png'], { cloudFileUrls: ['a.png', 'b.png', 'c.png'] }])
  await notes.storeCloud([newer as never])
  expect(pages()[0]).toEqual(['b.png', 'c.png'])
  await helper.pushBookNote('b')
  expect(pages()).toMatchObject([['b.png', 'c.png'], { status: 0, cloudFileUrls: ['b.png', 'c.png'] }])
})

test('a note that was deleted here stays deleted when the notebook has written on in it', async () => {
  const notes = BookNoteService.getInstance()
  await notes.storeCloud([cloud.shelf.saveNote(userId, noteWith('a.png')) as never])
  await notes.deleteById('n2')
  await notes.storeCloud([cloud.shelf.saveNote(userId, noteWith('a.png', 'b.png')) as never])
  expect(notes.getList('b')).toEqual([])
  await helper.pushBookNote('b')
  expect(notes.getBookNoteById('n2')).toMatchObject({ status: 1, localAction: 0 })
})
