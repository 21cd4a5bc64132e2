import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestCloud } from '../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { userId } = cloud.session
const { UserContext } = await import('../../platform/runtime/user_context.ts')
Object.assign(UserContext.getInstance(), cloud.session, {
  cachePath: cloud.folder,
  booksPath: `${cloud.folder}/books`,
})
const { openNoteStores } = await import('../../domains/note/open_note_stores.ts')
const { openBookStores } = await import('../../domains/book/open_book_stores.ts')
const { BookService } = await import('../../domains/book/service/book_service.ts')
const { DocumentDownloads } = await import('./document_download.ts')
const { isFileHere } = await import('./nodes.ts')

beforeAll(async () => {
  await openNoteStores()
  await openBookStores()
})
afterAll(() => cloud.close())

async function documentInCloud(name: string) {
  const books = BookService.getInstance()
  const cloudBook = { cloudId: name, name, extension: 'docx', fileUrl: `${name}.docx`, fileSize: 4, status: 0 }
  const localId = await books.createByRemote(cloudBook)
  const current = () => {
    const document = books.getById(localId)
    if (!document) throw new Error('the document is gone')
    return document
  }
  return { document: current(), isHere: () => isFileHere(current()) }
}

test('a document is fetched in the background', async () => {
  await cloud.objects.put(userId, 'attachment', '合同.docx', Buffer.from('text'))
  const { document, isHere } = await documentInCloud('合同')
  expect(new DocumentDownloads().start(document).message).toContain('尚未下载完成')
  await expect.poll(isHere).toBe(true)
})

test('who asks again hears that the cloud does not have the file', async () => {
  const { document, isHere } = await documentInCloud('丢了')
  const downloads = new DocumentDownloads()
  await expect.poll(() => downloads.start(document).message).toContain('没有下载成功')
  expect(isHere()).toBe(false)
})
