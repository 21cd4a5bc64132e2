import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick } from 'vue'
import type { MenuItem } from '../../base/bridge_types.ts'
import config from '../../base/config.ts'
import type { IpcEnvelope } from '../../base/ipc/envelope.ts'
import { type BookRecord, BookStatus, type ListedBookFolder } from '../../base/model/book_model.ts'
import { closeMainWindow, folder, openMainWindow } from '../pages/main/testing.ts'
import { openHit } from '../notes/search/open_hit.ts'
import { HIT, type SearchHit } from '../notes/search/search_hits.ts'
import { changeBook, filesStatus, refreshBookshelf, switchKind } from '../shared/bookshelf/files_status.ts'
import { mainRouter } from '../shared/main_router.ts'
import { appStore } from '../shared/store/app_store.ts'
import { dragOnto } from '../shared/testing/drag_onto.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import '../shared/theme/tokens.css'

const FOLDER = '/app/strivo/books/u1/b1'
const FILE = `${FOLDER}/合同.docx`
const SHELF_FOLDER = { localId: 'f1', cloudId: 'c1', name: '书稿', parentFolderId: '0', sourceFrom: 1, length: 0 }
const contract = (fields: Partial<BookRecord> = {}) =>
  ({
    localId: 'b1',
    cloudId: 'cloud1',
    name: '合同.docx',
    extension: 'docx',
    bookSource: 4,
    sourceFrom: 1,
    localDirId: '0',
    mode: 1,
    transferStatus: 3,
    fileUrl: 'old.docx',
    fileLocalPath: FILE,
    localFileTime: 1,
    status: 0,
    ...fields,
  }) as BookRecord

/** What the core has on the shelf, and in which order records and files went to the cloud. */
let books: BookRecord[]
let sent: string[]
const stored = (localId: string) => books.find((book) => book.localId === localId)

beforeEach(async () => {
  sent = []
  books = [contract()]
  await openMainWindow([folder('0', '默认')])
  const update = (localId: string | undefined, fields: object): undefined => {
    books = books.map((book) => (book.localId === localId ? { ...book, ...numbers(fields) } : book))
  }
  fakeBridge.onCore('/book/listV2', () => books)
  fakeBridge.onCore('/book/getDirList', () => [SHELF_FOLDER as ListedBookFolder])
  fakeBridge.onCore('/book/getBook', ({ localId }) => stored(localId))
  fakeBridge.onCore('/book/update', ({ localId, ...fields }) => update(localId, fields))
  fakeBridge.onCore('/book/updateStatus', ({ localId, ...fields }) => update(localId, fields))
  fakeBridge.onCore('/book/moveFolder', ({ localId, localDirId }) => {
    for (const id of localId.split(',')) update(id, { localDirId })
    return true as const
  })
  fakeBridge.onCore('/book/add', (fields) => {
    books = [...books, { ...numbers(fields), status: 0 } as BookRecord]
    return String((fields as { localId: string }).localId)
  })
  fakeBridge.onCore('/book/addBookMapping', () => undefined)
  fakeBridge.onCore('/sync/syncBook', () => true as const)
  fakeBridge.onCore('/sync/pushOneBook', ({ localId }) => {
    sent.push(`record of ${stored(localId)?.name}`)
    update(localId, { cloudId: `cloud of ${localId}` })
    return books.filter((book) => book.localId === localId)
  })
  const address = { code: 200, data: { code: true, url: ['http://store/object'] } }
  fakeBridge.onCloud(config.URL_COMMON.get_upload_url, () => ({ code: 200, data: { url: 'http://store/object' } }))
  fakeBridge.onCloud(config.URL_COMMON.get_download_url, () => address)
  fakeBridge.onCloud(config.URL_SETTINGS.user_articleAcount, () => ({ code: 200, data: { count: 0 } }))
  fakeBridge.onCloud(config.URL_SETTINGS.user_articleList, () => ({ code: 200, data: [] }))
  fakeBridge.answer('bridge:readFileMd5', () => 'md5')
  Object.assign(filesStatus, { bookList: [], bookDirList: [], checkedBookIds: [], batchMode: false })
  appStore.updateActiveBookMenu('book_offcie')
  switchKind(1, '1')
})
afterEach(closeMainWindow)

/** Parameters cross to the core as text. */
const numbers = (fields: object): Partial<BookRecord> =>
  Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [
      name,
      /Status|Time$|^(?:mode|sourceFrom|bookSource)$/.test(name) ? Number(value) : value,
    ]),
  )

const changedAt = (mtimeMs: number) => ({ size: 4, mtimeMs, kind: 'file', isExecutable: false }) as const

const openShelf = () => mainRouter.push('/layout/book')
const rows = () => [...document.querySelectorAll('.shelf-list [data-local-id]')].map((row) => row.textContent)

/** Looks out from before the act on: on a busy machine a notice can be gone when the click is reported as done. */
const withNotice = (act: () => Promise<unknown>, ...notices: string[]) =>
  Promise.all([
    vi.waitFor(() => notices.forEach((notice) => expect(document.body.textContent).toContain(notice))),
    act(),
  ])

interface Task {
  id: string
  name?: string
  filepath: string
}
const tasks = () => fakeBridge.sentOn('bridge:transfer') as unknown as Task[]
function finishTransfer(): void {
  const task = tasks().at(-1)
  sent.push(`file ${task?.filepath}`)
  fakeBridge.raise('bridge:transfer-message', JSON.stringify({ what: 'success', task }))
}

const askedOfCore = (event: string) =>
  (fakeBridge.sentOn('CENTRE_MSG_REQUEST_CLIENT') as IpcEnvelope[]).filter((message) => message.event === event)

test('files go up one at a time, each before its record; a save meanwhile is not forgotten', async () => {
  await openShelf()
  const chosen = ['/home/一.docx', '/home/二.DOCX', '/home/合同.docx', '/home/图.png']
  for (const path of chosen) fakeBridge.files.set(path, 'text')
  fakeBridge.answer('bridge:showOpenDialog', () => ({ canceled: false, filePaths: chosen }))
  await vi.waitFor(() => expect(rows()).toHaveLength(1))
  const importChosen = () => page.getByText('本地导入').click()
  await withNotice(importChosen, '合同.docx 已存在', '存在不支持上传的文件类型')
  await vi.waitFor(() => expect(rows()).toHaveLength(3))
  await vi.waitFor(() => expect(tasks()).toHaveLength(1))

  fakeBridge.answer('bridge:fileStatuses', (paths) => paths.map((path) => changedAt(path.includes('一.docx') ? 5 : 1)))
  finishTransfer()
  await vi.waitFor(() => expect(tasks()).toHaveLength(2))
  finishTransfer()
  await vi.waitFor(() => expect(sent).toHaveLength(4))
  for (const name of ['一.docx', '二.DOCX']) {
    const file = sent.findIndex((one) => one.startsWith('file') && one.includes(name))
    expect(sent.indexOf(`record of ${name}`)).toBeGreaterThan(file)
  }
  await vi.waitFor(() => expect(rows().find((row) => row?.includes('一.docx'))).toContain('有更新'))
  expect(rows().find((row) => row?.includes('二.DOCX'))).not.toContain('有更新')
})

const clash = JSON.stringify({ name: '合同.docx', fileUrl: 'new.docx', fileLocalPath: '/etc/passwd' })

test('both versions are kept: the local one is safe before the cloud replaces anything', async () => {
  books = [contract({ localEdit: '1', remoteEdit: '1', remoteClashData: clash })]
  fakeBridge.files.set(FILE, 'local')
  fakeBridge.onCore('/book/add', () => ({ code: 500, msg: '磁盘已满', data: undefined }))
  await openShelf()
  const keepBoth = async () => {
    await userEvent.hover(page.getByRole('button', { name: '有冲突', exact: true }))
    await page.getByText('两者都保留').click()
  }
  await withNotice(keepBoth, '本地版本没有保存，请重试')
  expect([stored('b1')?.fileUrl, tasks()]).toEqual(['old.docx', []])

  fakeBridge.onCore('/book/add', (fields) => {
    books = [...books, { ...numbers(fields), status: 0 } as BookRecord]
    return 'new'
  })
  await keepBoth()
  await vi.waitFor(() => expect(tasks()).toHaveLength(1))
  finishTransfer()
  await vi.waitFor(() => expect(tasks()).toHaveLength(2))
  expect(tasks().map(({ filepath }) => filepath.split('/').at(-1))).toEqual(
    expect.arrayContaining(['[本地]合同.docx', '[云端]合同.docx']),
  )
  expect(stored('b1')).toMatchObject({ name: '[云端]合同.docx', fileUrl: 'new.docx' })
  expect(stored('b1')?.fileLocalPath).toBe(`${FOLDER}/[云端]合同.docx`)
  finishTransfer()
  // until the file's time is noted; the next test's document would get it
  await vi.waitFor(() => expect(stored('b1')).toMatchObject({ transferStatus: 3, localEdit: '0' }))
})

test.each(['epub', 'azw3'])('a book in the cloud opens by itself once it is here: %s', async (extension) => {
  const name = `茶.${extension}`
  books = [contract({ transferStatus: 0, fileLocalPath: '', name, extension, fileUrl: name })]
  await openShelf()
  await page.getByRole('button', { name, exact: true }).dblClick()
  await vi.waitFor(() => expect(tasks()).toHaveLength(1))
  const epub = tasks()[0]?.filepath.replace('azw3', 'epub') ?? ''
  fakeBridge.files.set(tasks()[0]?.filepath ?? '', 'text')
  // the page reads the book while it is converted, and gets the answer after it has heard of the new file
  const heard = Promise.withResolvers<void>()
  fakeBridge.onCore('/book/getBook', async () => {
    const book = stored('b1')
    if (askedOfCore('mobi2epub').length) await heard.promise
    return book
  })
  fakeBridge.onCore('/book/update', async ({ localId, ...fields }) => {
    if (fields.fileLocalPath === epub) {
      heard.resolve()
      await vi.waitUntil(() => filesStatus.bookList[0]?.fileLocalPath !== epub)
    }
    books = books.map((book) => (book.localId === localId ? { ...book, ...numbers(fields) } : book))
    return undefined
  })
  finishTransfer()
  if (extension !== 'epub') {
    await vi.waitUntil(() => askedOfCore('mobi2epub').length === 1)
    fakeBridge.files.set(epub, 'text')
    fakeBridge.raiseCore('convert_mobi2epub', { type: 1, localId: 'b1', path: epub, msg: '' })
  }
  await vi.waitFor(() =>
    expect(fakeBridge.sentOn('new_window')).toContainEqual(
      expect.objectContaining({ name: 'reader', localId: 'b1', file: epub }),
    ),
  )
})

test('who opens a book of the cloud sees at once that it is coming, and still does when the shelf is read again', async () => {
  books = [contract({ transferStatus: 0, fileLocalPath: '', name: '茶.epub', extension: 'epub' })]
  const address = Promise.withResolvers<object>()
  fakeBridge.onCloud(config.URL_COMMON.get_download_url, () => address.promise)
  const folders = Promise.withResolvers<ListedBookFolder[]>()
  fakeBridge.onCore('/book/getDirList', () => folders.promise)
  const mkdirs = vi.fn<() => void>()
  fakeBridge.answer('bridge:mkdirs', mkdirs)
  await openShelf()
  await page.getByRole('button', { name: '茶.epub', exact: true }).dblClick()
  const ring = page.getByRole('progressbar', { name: '正在下载' })
  await expect.element(ring).toBeVisible()
  // the page's first look at the shelf ends only now, and takes what is under way without a transfer for interrupted
  folders.resolve([])
  await vi.waitFor(() => expect(mkdirs).toHaveBeenCalled())
  await refreshBookshelf()
  expect(ring.query()).not.toBeNull()
  address.resolve({ code: 500 })
  // the next test has a book with the same id
  await vi.waitFor(() => expect(stored('b1')).toMatchObject({ transferStatus: BookStatus.Fail }))
})

test('what was read on another computer shows after a silent sync, and opens the book', async () => {
  books = [contract({ name: '茶.epub', extension: 'epub' })]
  await openShelf()
  await vi.waitFor(() => expect(rows()[0]).toContain('未读'))
  books = [{ ...stored('b1'), progress: 30 } as BookRecord]
  fakeBridge.raiseCore('sync_done', { msg: '同步完成', event: 'book', source: 'silent' })
  fakeBridge.files.set(FILE, 'text')
  await page.getByText('已读30.0%').dblClick()
  const reader = expect.objectContaining({ name: 'reader', localId: 'b1' })
  await vi.waitFor(() => expect(fakeBridge.sentOn('new_window')).toContainEqual(reader))
})

test('no book moves between the two clicks of a double click', async () => {
  books = ['甲', '乙'].map((name, i) => contract({ localId: name, name: `${name}.epub`, lastModified: 9 - i }))
  await openShelf()
  const order = () => rows().map((row) => row?.trim()[0])
  await vi.waitFor(() => expect(order()).toEqual(['甲', '乙']))
  const book = page.getByText('乙.epub').element()
  book.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  const useBook = () => changeBook('乙', { lastModified: 10 })
  useBook()
  await nextTick()
  expect(order()).toEqual(['甲', '乙'])
  // the shelf may just have been read again
  await expect.poll(() => (useBook(), order())).toEqual(['乙', '甲'])
})

test('a document that was never fetched comes in the version that the cloud has now', async () => {
  books = [contract({ transferStatus: 0, fileLocalPath: '', remoteEdit: '1', remoteClashData: clash })]
  await openShelf()
  await page.getByRole('button', { name: '云端书籍，点击下载' }).click()
  await vi.waitFor(() => expect(tasks()).toMatchObject([{ objectName: 'new.docx' }]))
  finishTransfer()
  await vi.waitFor(() => expect(stored('b1')).toMatchObject({ fileUrl: 'new.docx', remoteEdit: '0', localEdit: '0' }))
  await vi.waitFor(() => expect(stored('b1')?.transferStatus).toBe(3))
})

test('a document saved since the last look is not overwritten by the newer one in the cloud', async () => {
  books = [contract({ remoteEdit: '1', remoteClashData: clash })]
  fakeBridge.files.set(FILE, 'local')
  let savedAt = 1
  fakeBridge.answer('bridge:fileStatuses', (paths) => paths.map(() => changedAt(savedAt)))
  window.addEventListener('click', () => (savedAt = 9), { capture: true, once: true })
  await openShelf()
  await page.getByText('有更新').click()
  await expect.element(page.getByText('有冲突')).toBeVisible()
  expect(tasks()).toEqual([])
})

test('a document that another device has sent during the upload is a conflict, not an update', async () => {
  books = [contract({ localEdit: '1' })]
  fakeBridge.files.set(FILE, 'local')
  fakeBridge.onCore('/sync/pushOneBook', () => {
    books = books.map((book) => ({ ...book, remoteEdit: '1', remoteClashData: clash }))
    return books
  })
  await openShelf()
  await page.getByText('有更新').click()
  await vi.waitFor(() => expect(tasks()).toHaveLength(1))
  finishTransfer()
  await expect.element(page.getByText('有冲突')).toBeVisible()
})

test('a book is dragged into a folder and found there', async () => {
  await openShelf()
  const row = page.getByRole('button', { name: '合同.docx' })
  const target = page.getByRole('treeitem', { name: /书稿/ })
  await withNotice(() => dragOnto(row, target), '已移动至 书稿')
  expect(stored('b1')?.localDirId).toBe('f1')
  await page.getByRole('treeitem', { name: /书稿/ }).click()
  expect(document.querySelector('.book-control h1')?.textContent).toBe('书稿')
  expect(rows()).toHaveLength(1)
})

test('a ticked book takes the others along, but none that a filter hides', async () => {
  const names = ['合同.docx', '报价.docx', '账目.xlsx']
  books = names.map((name) => contract({ localId: name, name, extension: name.split('.')[1] ?? '' }))
  await openShelf()
  await page.getByRole('button', { name: '选择' }).click()
  for (const name of names) await page.getByRole('button', { name, exact: true }).click()
  filesStatus.bookTypeFilter = 'doc'
  await expect.element(page.getByRole('button', { name: '账目.xlsx' })).not.toBeInTheDocument()
  const target = page.getByRole('treeitem', { name: /书稿/ })
  await userEvent.dragAndDrop(page.getByRole('button', { name: '报价.docx', exact: true }), target)
  await vi.waitFor(() => expect(books.map(({ localDirId }) => localDirId)).toEqual(['f1', 'f1', '0']))
})

test('while books are chosen, the one that was opened last does not look ticked', async () => {
  books = ['甲', '乙'].map((name) => contract({ localId: name, name: `${name}.docx` }))
  await openShelf()
  await page.getByRole('button', { name: '列表模式' }).click()
  const last = page.getByRole('button', { name: '甲.docx', exact: true })
  const colour = () => getComputedStyle(last.element()).backgroundColor
  await last.click()
  await page.getByRole('button', { name: '选择' }).click()
  const unticked = colour()
  await last.click()
  expect(colour()).not.toBe(unticked)
})

test('who comes back from another tab finds the shelf as it is now, with nothing ticked or filtered', async () => {
  await openShelf()
  await vi.waitFor(() => expect(rows()).toHaveLength(1))
  Object.assign(filesStatus, { checkedBookIds: ['b1'], bookTypeFilter: 'doc' })
  appStore.updateActiveBookMenu('book_article')
  await nextTick()
  books = [...books, contract({ localId: 'b2', name: '账目.xlsx' })]
  appStore.updateActiveBookMenu('book_offcie')
  await vi.waitFor(() => expect(rows()).toHaveLength(2))
  expect(filesStatus).toMatchObject({ checkedBookIds: [], bookTypeFilter: 'all' })
})

test('the shelf is sorted the other way round without opening the menu again', async () => {
  books = [contract({ createTime: 1 }), contract({ localId: 'b2', name: '乙.docx', createTime: 2 })]
  await openShelf()
  await page.getByRole('button', { name: /^排序：/ }).click()
  const byAddition = page.getByRole('menuitem', { name: '添加时间' })
  await byAddition.click()
  await expect.poll(() => rows()[0]).toContain('乙.docx')
  await byAddition.click()
  await expect.poll(() => rows()[0]).toContain('合同.docx')
})

test('what comes while another view is open is counted until the file station is opened', async () => {
  for (let times = 0; times < 2; times++) fakeBridge.raise('notify_main', { event: 'show-docu__number' })
  await page.getByRole('button', { name: /^文档空间 ?2$/ }).click()
  await page.getByRole('tab', { name: /^文件驿站 ?2$/ }).click()
  await expect.element(page.getByRole('tab', { name: '文件驿站', exact: true })).toBeVisible()
  expect(document.querySelector('.news-count')).toBeNull()
})

test('a search hit leads to its book, also when the shelf was never opened', async () => {
  const names = Array.from({ length: 60 }, (_, i) => `书${i}.epub`)
  books = names.map((name) => contract({ localId: name, name, extension: 'epub', sourceFrom: 0 }))
  await openHit({ type: HIT.BOOK, item: { localId: '书50.epub' } } as SearchHit)
  const found = page.getByRole('button', { name: '书50.epub', exact: true })
  await expect.element(found).toHaveClass('is-current')
})

async function chooseInMenu(title: string, wanted: string): Promise<void> {
  const choose = (entries: MenuItem[]) => entries.find(({ label }) => label?.trim() === wanted)?.click?.()
  Object.assign(globalThis, { main: { ...main, contextMenu: choose } })
  await page.getByTitle(title).click({ button: 'right' })
}

test('a document that loses its flag keeps its place among those changed last', async () => {
  books = [contract({ isTop: 1, lastModified: 1 })]
  fakeBridge.onCore('/book/updateTop', () => true as const)
  await openShelf()
  await chooseInMenu('合同.docx', '取消旗标')
  await expect.poll(() => filesStatus.bookList[0]).toMatchObject({ isTop: 0, lastModified: 1 })
})

async function openFolderName(): Promise<void> {
  await openShelf()
  await chooseInMenu('书稿', '重命名')
  await expect.element(page.getByLabelText('输入文件夹名称')).toHaveFocus()
}

test('a folder that is renamed elsewhere while its name is open here, but not changed, keeps its new one', async () => {
  await openFolderName()
  fakeBridge.onCore('/book/getDirList', () => [{ ...SHELF_FOLDER, name: '定稿' } as ListedBookFolder])
  await refreshBookshelf()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByTitle('定稿')).toBeVisible()
  expect(fakeBridge.coreCalls.filter(({ route }) => route === '/book/renameDir')).toEqual([])
})

test('the name of a folder is typed on while its row moves, and stored while the shelf is being read', async () => {
  const other = (localId: string) => ({ ...SHELF_FOLDER, localId, name: localId }) as ListedBookFolder
  const named = SHELF_FOLDER as ListedBookFolder
  fakeBridge.onCore('/book/getDirList', () => [other('甲'), other('乙'), named])
  fakeBridge.onCore('/book/renameDir', () => true as const)
  await openFolderName()
  await userEvent.keyboard('{End}二')
  fakeBridge.onCore('/book/getDirList', () => [named, other('甲'), other('乙')])
  await refreshBookshelf()
  await nextTick()
  await userEvent.keyboard('稿')
  const { promise: hangs, resolve } = Promise.withResolvers<BookRecord[]>()
  fakeBridge.onCore('/book/listV2', () => hangs)
  const refresh = refreshBookshelf()
  await userEvent.keyboard('{Enter}')
  const renamed = () =>
    fakeBridge.coreCalls.flatMap(({ route, params }) => (route === '/book/renameDir' ? [params] : []))
  await expect.poll(renamed).toEqual([{ localId: 'f1', newName: '书稿二稿' }])
  resolve(books)
  await refresh
})
