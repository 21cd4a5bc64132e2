/** The notebook's own kinds of notes in a real core, pulled from a cloud. */
import { existsSync } from 'node:fs'
import { readFile, readdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { startCloud } from '../../../../../dev/cloud/cloud.ts'
import { NOTE_ACTION_V2, NOTE_TYPE, STALE_REVISION } from '../../../../base/constants.ts'
import type { MixtureNoteContent } from '../../../../base/model/mixture_note_model.ts'
import { SyncDevice } from '../../../testing/sync_device.ts'

/**
 * One cloud and one device serve all tests here, so a note changed by one test is met in that
 * state by the later ones.
 */
const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
let device: SyncDevice
/**
 * Keyed by the names that the notes had after the first sync. A test that renames a note in the
 * cloud therefore does not keep later tests from finding it.
 */
let ids: ReadonlyMap<string, string>
/**
 * An unknown name gives an empty id, so a misspelt one shows up as a failing request, not as an
 * error here.
 */
const idOf = (name: string) => ids.get(name) ?? ''

beforeAll(async () => {
  // The sample has to be in the cloud before the device syncs, or there would be no notes to
  // collect ids from.
  await cloud.control.seedSample({ userId })
  device = await SyncDevice.open(cloud, userId)
  await device.sync()
  const notes = (await device.notes()).filter((note) => note.type !== NOTE_TYPE.RICH)
  ids = new Map(notes.map(({ noteName = '', noteId }) => [noteName, noteId]))
})
// A fault that a test has set would otherwise hit the requests of the next one.
afterEach(() => cloud.control.clearFaults())
afterAll(async () => {
  // The device is undefined if the setup failed before opening it; the cloud still has to be
  // closed then.
  await device?.close()
  await cloud.close()
})

const ask: SyncDevice['ask'] = (route, params) => device.ask(route, params)
/**
 * Gives the whole answer with its code, for requests that are expected to fail, whereas `ask`
 * gives the data. The loose type of the parameters lets a test send incomplete ones.
 */
const call = <R extends Parameters<SyncDevice['ask']>[0]>(route: R, params: object) =>
  device.core.call(route, params as never)
/**
 * Without a name this is the folder of the note's files itself.
 */
const res = (noteId: string, name = '') => join(device.core.folders.data, noteId, 'res', name)
const fileOf = (noteId: string, name = '') => readFile(res(noteId, name), 'utf8')
/**
 * The list of files that the note has noted as changed, read from disk because the tests compare
 * it with the files that are really there.
 */
const changes = async (noteId: string) => {
  const text = await readFile(join(device.core.folders.data, noteId, 'change.json'), 'utf8')
  return (JSON.parse(text) as { changes: { fid: string; type: string }[] }).changes
}
const content = async <T = MixtureNoteContent>(noteId: string) =>
  (await ask('/note/getDetail', { noteId })).note?.content as T
const record = (noteId: string) => ask('/list/getById', { noteId })

/**
 * The picture lies outside the folders of the notes, so a note that shows it later must have taken
 * its own copy.
 */
async function picture(name: string, width: number, height: number): Promise<string> {
  const path = join(device.core.folders.appData, name)
  const image = { width, height, channels: 3, background: '#336699' } as const
  await writeFile(path, await sharp({ create: image }).png().toBuffer())
  return path
}

test('pages are made, written, copied, moved, hidden and deleted; ids, places and files stay right', async () => {
  const { noteId } = await ask('/note/createMixtureNote', { contentText: '# 一\n正文' })
  // The summary is the text without its Markdown: the heading mark is dropped and the line break
  // stays.
  expect(await record(noteId)).toMatchObject({ type: '20', summary: '一\n正文', localActionV2: NOTE_ACTION_V2.CREATE })
  expect((await record(noteId))?.noteName).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)

  // The new page comes behind the one at the given index, so the text below goes to index 1.
  await ask('/note/addMixtureNote', { noteId, index: 0 })
  await ask('/note/saveRichMixtureNote', { noteId, index: 1, content: '第二页', hwCount: 3, summary: '新' })
  const before = (await content(noteId)).pages[1]
  // Leaves out hwCount and summary, which must keep the values 3 and 新 of the save before instead
  // of being reset.
  const saved = await ask('/note/saveRichMixtureNote', { noteId, index: 1, content: '第二页，改过' })
  const [first, second] = (saved.note.content as MixtureNoteContent).pages
  expect([first?.id, second?.id, second?.hwCount, saved.prop.summary]).toEqual([0, 1, 3, '新'])
  expect(await fileOf(noteId, second?.src['page.bin'])).toBe('第二页，改过')
  // Each save writes the text to a file of a new name; the file of the version before must not
  // stay behind.
  expect(existsSync(res(noteId, before?.src['page.bin']))).toBe(false)

  const srcPath = await picture('inserted.png', 30, 20)
  const { objectName } = await ask('/note/addMixtureImgFile', { noteId, srcPath, index: 1 })
  await ask('/note/copyMixtureNote', { noteId, pageId: 1 })
  const [, source, copy] = (await content(noteId)).pages
  const filesOf = (page = source) => [page?.src, page?.attachmentSrc].flatMap((files) => Object.values(files ?? {}))
  // The copy gets the next id and stands right behind its source.
  expect(copy).toMatchObject({ id: 2, index: 2, hwCount: 3 })
  // The text of a page names its pictures by these keys, so the key stays the same in the copy
  // while the file behind it is a different one.
  expect(Object.keys(copy?.attachmentSrc ?? {})).toEqual([objectName])
  // No file may belong to both pages, since deleting or rewriting one page removes its files.
  expect(filesOf().filter((name) => filesOf(copy).includes(name))).toEqual([])

  // The order is given in ids. Each id stays with its page, and the indexes are counted anew: page
  // 2 gets index 0, page 0 gets 1 and page 1 gets 2.
  await ask('/note/moveMixtureNote', { noteId, pageIds: '2,0,1' })
  await ask('/note/updateMixturePageState', { noteId, pageId: 0, pageState: 1 })
  const moved = (await content(noteId)).pages
  expect(moved.map(({ id, index, pageState }) => [id, index, pageState])).toEqual([
    [2, 0, 0],
    [0, 1, 1],
    [1, 2, 0],
  ])
  // its picture was asked for when it was the second page
  await ask('/note/saveCaptureMixtureNote', { noteId, index: 1, pageId: 1, filePath: srcPath })
  // Page 1 stands at index 2 by now, so the id decides and the outdated index 1 is ignored;
  // otherwise page 0 would show the picture of another page.
  const isPictured = (await content(noteId)).pages.map(({ src }) => 'thumbnail.jpeg' in src)
  expect(isPictured).toEqual([false, false, true])
  await ask('/note/deleteMixtureNote', { noteId, pageId: 1 })
  // the page that stood there before is gone, and another one has its place
  for (const route of ['/note/saveRichMixtureNote', '/note/addMixtureNote'] as const)
    expect((await call(route, { noteId, index: 1, pageId: 1, content: '迷路的字' })).code).toBe(STALE_REVISION)
  // Neither refused request has added a page or changed the order.
  const left = (await content(noteId)).pages
  expect(left.map(({ id, index }) => [id, index])).toEqual([
    [2, 0],
    [0, 1],
  ])
  const stored = await readdir(res(noteId))
  // The text and the thumbnail of the deleted page are gone with it, but its inserted picture
  // stays in the folder.
  expect(new Set(stored)).toEqual(new Set([...left.flatMap(filesOf), objectName]))
  // Compared as sorted lists, not as sets, so a file noted twice would fail as well as one that is
  // missing or already deleted.
  expect((await changes(noteId)).map(({ fid }) => fid).toSorted()).toEqual(stored.toSorted())
  // Without a page id there is nothing to be outdated: an index beyond the last page is a plain
  // error, and the same goes for an unknown id.
  expect(await call('/note/saveRichMixtureNote', { noteId, index: 7, content: '迷路的字' })).toMatchObject({
    code: 500,
  })
  expect(await call('/note/updateMixturePageState', { noteId, pageId: 9, pageState: 1 })).toMatchObject({ code: 500 })
})

test('a page from the notebook is copied with its handwriting, also when its files are still in the cloud', async () => {
  const noteId = idOf('封面纸样对比')
  const [source] = (await content(noteId)).pages
  // With the local files gone, the copying has to fetch them from the cloud first.
  for (const name of Object.values(source?.hwSrc ?? {})) await rm(res(noteId, name), { force: true })
  cloud.control.fault({ path: 'getDownloadUrl', code: 500, count: 20 })
  // A page whose files cannot be fetched is not copied in part; the request fails and works again
  // once the cloud answers.
  expect(await call('/note/copyMixtureNote', { noteId, pageId: source?.id })).toEqual({ code: 500, msg: '服务异常' })
  cloud.control.clearFaults()
  await ask('/note/copyMixtureNote', { noteId, pageId: source?.id ?? 0 })
  const [, copy] = (await content(noteId)).pages
  // These two lists are not taken over from the source.
  expect(copy).toMatchObject({ nimbleInfoList: [], recordSignList: [] })
  const types = new Map((await changes(noteId)).map(({ fid, type }) => [fid, type]))
  for (const group of ['hwSrc', 'src'] as const)
    for (const [role, name] of Object.entries(copy?.[group] ?? {})) {
      const former = source?.[group][role] ?? ''
      expect(name).not.toBe(former)
      // Reading the source's file here also shows that it was fetched again, since it had been
      // removed above.
      expect((await readFile(res(noteId, name))).equals(await readFile(res(noteId, former)))).toBe(true)
      // The type follows the file name: a png or jpg is noted as an image, the rest as an
      // attachment.
      expect(types.get(name)).toBe(/png|jpg/.test(name) ? 'image' : 'attachment')
    }
})

test('minutes and transcript share a file and never lose one another', async () => {
  const noteId = idOf('封面纸样对比')
  const former = (await content(noteId)).audioSrc['audio.json'] ?? ''
  const fragments = [{ content: '甲', bg: 0, ed: 10 }]
  // The file is in the cloud only, and both come at once.
  await rm(res(noteId, former), { force: true })
  // Both requests read the same file, change their part and write it under a new name. If they
  // overlapped, the later one would drop the part of the other.
  await Promise.all([
    ask('/note/saveMeetingsummary', { noteId, content: '<p>纪要</p>' }),
    ask('/note/saveMixtureRecordNote', { noteId, content: JSON.stringify(fragments) }),
  ])
  const name = (await content(noteId)).audioSrc['audio.json'] ?? ''
  const stored = JSON.parse(await fileOf(noteId, name)) as object
  expect(stored).toMatchObject({ html: '<p>纪要</p>', recordFragmentList: fragments })
  // Neither request sends a duration, so it can only come from the former file, which therefore
  // was fetched and not replaced by a fresh one.
  expect(stored).toHaveProperty('duration')
  expect(existsSync(res(noteId, former))).toBe(false)

  // Leaves the note with a name whose file is missing. No later test uses this note.
  await rm(res(noteId, name))
  const lost = await call('/note/saveMixtureRecordNote', { noteId, content: '[]' })
  // Starting from an empty file would lose the minutes, so the save fails, and the note goes on
  // naming the same file.
  expect(lost).toEqual({ code: 500, msg: '保存记录笔记内容失败' })
  expect((await content(noteId)).audioSrc['audio.json']).toBe(name)
  expect(await call('/note/saveMeetingsummary', { noteId: idOf('三校记录'), content: 'x' })).toMatchObject({
    code: 500,
  })
})

test('large pictures are stored smaller, and turned ones under a new name', async () => {
  const { noteId } = await ask('/note/createMixtureNote', {})
  const srcPath = await picture('large.png', 3240, 2000)
  const added = await ask('/note/addMixtureImgFile', { noteId, srcPath, index: 0, objectName: 'pic_1.png' })
  // Both sides are halved, from 3240 by 2000 to 1620 by 1000, and the stored format is jpeg
  // although the asked name ends in png.
  expect(await sharp(added.imagePath).metadata()).toMatchObject({ format: 'jpeg', width: 1620, height: 1000 })
  const { objectName } = added
  const turned = await ask('/note/rotateMixtureAttachImage', { noteId, objectName, pageId: 0 })
  // A quarter turn swaps width and height.
  expect(await sharp(turned.newPath).metadata()).toMatchObject({ width: 1000, height: 1620 })
  // The former picture stays attached, because the text of the page may still name it.
  expect((await content(noteId)).pages[0]?.attachmentSrc).toEqual({
    [objectName]: objectName,
    [turned.newObjectName]: turned.newObjectName,
  })
  const gone = await call('/note/rotateMixtureAttachImage', { noteId, objectName, pageId: 5 })
  expect(gone).toEqual({ code: 500, msg: '旋转图片失败' })
  // The test never creates this file, so the refusal does not depend on what is in it.
  const gif = await call('/note/addMixtureImgFile', { noteId, srcPath: '/tmp/x.gif', index: 0 })
  expect(gif).toEqual({ code: 500, msg: '图片格式错误' })
  const reference = `![image]({"name":"${objectName}","width":9})\n@[图](1)({"timeName":"7"})`
  await ask('/note/attachmentSrcMiss', { noteId, key: 'mm_pic_7.png', index: 0 })
  await ask('/note/saveRichMixtureNote', { noteId, index: 0, content: reference })
  // The list follows the text of the page: timeName 7 leads to mm_pic_7.png, while the turned
  // picture is attached but not named in the text and so is left out.
  expect(await ask('/note/getImages', { noteId, type: '20' })).toEqual([objectName, 'mm_pic_7.png'])
  const capture = () => ask('/note/saveCaptureMixtureNote', { noteId, index: 0, filePath: srcPath })
  const { updateTime } = (await record(noteId)) ?? {}
  // The second capture starts after the first has ended, so it is clear which one has to remain.
  const [shown, newer] = [await capture(), await capture()]
  expect(existsSync(res(noteId, shown.name))).toBe(false)
  expect((await content(noteId)).pages[0]?.src['thumbnail.jpeg']).toBe(newer.name)
  // A new thumbnail is no edit: the time of the last change stays as it was.
  expect(await record(noteId)).toMatchObject({ updateTime, thumbInfo: { thumbnail: newer.name } })
})

interface Written {
  isSelfOcr?: boolean
  /**
   * Seen in the contents below: blocks of type 0 hold handwriting as a picture, type 1 a sound and
   * type 2 a text. The roles in src stay the same while the file names behind them change with
   * each version.
   */
  pages: { src: Record<string, string>; blocks: { id: number; type: number; src: Record<string, string> }[] }[]
}

test('the cloud reads every page; the words stand with their blocks and outlive a download', async () => {
  const noteId = idOf('读《考工记》札记')
  await ask('/note/complexPageOCR', { noteId })
  const read = await content<Written>(noteId)
  expect(read.isSelfOcr).toBe(true)
  const texts: string[] = []
  for (const { src, blocks } of read.pages) {
    const { words } = JSON.parse(await fileOf(noteId, src['convertText_v1.json'])) as { words: { content: string }[] }
    texts.push(words.map((word) => word.content).join(''))
    const writing = blocks.find((block) => block.type === 0)
    const file = JSON.parse(await fileOf(noteId, writing?.src['words.json'])) as { words: string[]; regions: object[] }
    // White space is ignored, since the words of the page and those of the block may be divided
    // differently.
    expect(file.words.join('').replace(/\s/g, '')).toBe(texts.at(-1)?.replace(/\s/g, ''))
    // A word and its place belong together by position, so both lists need the same length.
    expect(file.regions).toHaveLength(file.words.length)
    const { html, ocrInfo, contentText } = await ask('/note/complexToHtml', { wordsList: JSON.stringify(words) })
    expect(contentText.replace(/\s/g, '')).toBe(texts.at(-1)?.replace(/\s/g, ''))
    expect(html).toContain('<span data-ocr-id="ocr_sentence_0">')
    // The key is the id of the span in the html above, which ties a sentence to its place in the
    // picture.
    expect(ocrInfo).toMatchObject({ version: 1, ocr_sentence_0: [{ rectF: { left: expect.any(Number) as number } }] })
  }
  expect(texts[0]).toContain('天有时，地有气，材有美，工有巧。')
  expect(texts[1]).toContain('轮人为轮')

  // A change in the cloud makes the next sync download the note, whose content there could replace
  // the local one.
  cloud.control.changeNote({ userId, noteId, note: { noteName: '改名' } })
  cloud.control.fault({ path: 'getOcrResult', code: 500 })
  expect(await call('/note/complexPageOCR', { noteId, pageId: 1 })).toEqual({ code: 500, msg: 'OCR转写失败' })
  await device.sync()
  // Neither the failed reading nor the download may take away the words that were read before.
  expect(await content<Written>(noteId)).toMatchObject({
    isSelfOcr: true,
    pages: read.pages.map(({ src }) => ({ src })),
  })
})

test('handwriting in several blocks of a page is read as one picture, and each block keeps its own words', async () => {
  const blocksOf = async (name: string) => (await content<Written>(idOf(name))).pages.flatMap((page) => page.blocks)
  const pictures = [...(await blocksOf('五月想读的书')), ...(await blocksOf('桥屋的样子'))]
    .filter(({ type }) => type === 0)
    .map(({ src }) => src['image.png'])
  // Gives the ids 1 and 3, which leaves 2 for the sound that is put between the two.
  const writing = pictures.map((image, place) => ({ id: place * 2 + 1, type: 0, src: { 'image.png': image } }))
  const sound = { id: 2, type: 1, src: { 'audio.opus': 'x.opus' } }
  const page = { id: 1, src: {}, blocks: [writing[0], sound, writing[1]] }
  const note = { noteName: '两块', type: NOTE_TYPE.COMPLEX }
  const body = { content: JSON.stringify({ version: 2, pages: [page] }) }
  const { noteId } = cloud.control.createNote({ userId, note, content: body })
  await device.sync()
  await ask('/note/complexPageOCR', { noteId })
  const words = (await content<Written>(noteId)).pages[0]?.blocks.map(({ src }) => src['words.json'])
  // The sound block gets no words, and it must not shift the words of the second handwriting to
  // the wrong block.
  expect(words).toEqual([expect.stringMatching(/^local_\d{13}\.json$/), undefined, expect.stringMatching(/^local_/)])
  const [first, second] = await Promise.all([words?.[0], words?.[2]].map((name) => fileOf(noteId, name)))
  expect(JSON.parse(first ?? '')).toMatchObject({ words: expect.arrayContaining(['案', '馆']) as string[] })
  const { words: read, regions } = JSON.parse(second ?? '') as { words: string[]; regions: { top: number }[] }
  // Starts with the first word of the second picture, so no words of the first one have slipped
  // in.
  expect(read.join('').trim()).toMatch(/^九开间.*说得清。\s*$/s)
  // Places count from the top of the block, not of the page.
  expect(regions[read.indexOf('九')]?.top).toBeCloseTo(27 / 9.2, 0)
})

test('mind maps and texts in handwritten pages, and the pictures of their blocks', async () => {
  const noteId = idOf('桥屋的样子')
  const blocks = async () => (await content<Written>(noteId)).pages.flatMap((page) => page.blocks)
  const block = (await blocks()).find(({ src }) => src['mind_map.json'])
  const former = block?.src ?? {}
  const png = (await readFile(await picture('mind.png', 8, 8))).toString('base64')
  const save = (mindData: string, blockId = block?.id ?? 0) =>
    call('/note/saveComplexNoteMind', { noteId, filename: former['mind_map.json'], mindData, pngData: png, blockId })
  // Broken JSON and an unknown block are both refused before anything is replaced: the block still
  // names its former files.
  expect(await save('{"data"')).toEqual({ code: 500, msg: '写作思维导图保存失败' })
  expect(await save('{}', 99_999)).toEqual({ code: 500, msg: '写作思维导图保存失败' })
  expect((await blocks()).find(({ id }) => id === block?.id)?.src).toEqual(former)
  expect(await save('{"data":{"text":"桥"}}')).toMatchObject({ code: 200 })
  // The names have to be read again, as the save has put new files in place of the former ones.
  const src = (await blocks()).find(({ id }) => id === block?.id)?.src ?? {}
  expect(await fileOf(noteId, src['mind_map.json'])).toBe('{"data":{"text":"桥"}}')
  expect(existsSync(res(noteId, former['mind_map.json']))).toBe(false)
  expect(await ask('/note/getImages', { noteId, type: '1' })).toContain(src['background_image.png'])
})

test('a conflict copy of a handwritten note has the content that the page had read, takes its edit and is uploaded', async () => {
  const noteId = idOf('五月想读的书')
  const stored = await content<Written>(noteId)
  const read = {
    ...stored,
    pages: [
      ...stored.pages,
      { id: 8, blocks: [null] },
      { id: 9, blocks: [{ id: 7, type: 2, src: { 'transfer.txt': 'a.txt' } }] },
    ],
  }
  const copy = await ask('/note/copyForDraft', { noteId, type: NOTE_TYPE.COMPLEX, content: JSON.stringify(read) })
  // Comes with the file name and block id that the page knew before the copy was made, and has to
  // find its block in the copy.
  await ask('/note/saveComplexNoteText', { noteId: copy.noteId, filename: 'a.txt', html: '迟到的字', blockId: 7 })
  await device.sync()
  // The copy is made with a local id; after the upload this route gives the id that the cloud
  // knows it by.
  const { noteId: copyId } = await ask('/note/getRealId', { noteId: copy.noteId })
  const noteName = expect.stringMatching(/^五月想读的书（冲突副本，来自 .*）$/) as string
  expect(cloud.notes.get(userId, copyId)).toMatchObject({ noteName, type: NOTE_TYPE.COMPLEX })
  const block = (await content<Written>(copyId)).pages.at(-1)?.blocks[0]
  expect(await fileOf(copyId, block?.src['transfer.txt'])).toBe('迟到的字')
  // The copying and the late edit have left the original as it was.
  expect(await content(noteId)).toEqual(stored)
  const { noteName: nextName } = await ask('/note/copyForDraft', { noteId: copyId, type: NOTE_TYPE.COMPLEX })
  // A copy of a copy gets a counter and no second conflict mark.
  expect(nextName).toBe(`${copy.noteName}(1)`)
})

test('the copy of a handwritten note that is gone for good is a new note, which keeps name, folder, lock, summary and edit', async () => {
  const read = await content<Written>(idOf('读《考工记》札记'))
  const { dir } = cloud.notes.get(userId, idOf('读《考工记》札记')) ?? {}
  // No note has this id, so whatever the copy keeps can come only from these values. The folder is
  // taken from an existing note.
  const known = { noteId: 'gone', noteName: '删了的', isEncrypt: 1, summary: '轮人', type: NOTE_TYPE.COMPLEX, dir }
  const copy = await ask('/note/copyForDraft', { ...known, content: JSON.stringify(read) })
  expect(copy.summary).toBe('轮人')
  const { id = 0, src } = read.pages[1]?.blocks[1] ?? {}
  const filename = src?.['transfer.txt'] ?? ''
  await ask('/note/saveComplexNoteText', { noteId: copy.noteId, filename, html: '迟到的字', blockId: id })
  await device.sync()
  const { noteId } = await ask('/note/getRealId', { noteId: copy.noteId })
  expect(cloud.notes.get(userId, noteId)).toMatchObject({
    noteName: '删了的',
    isEncrypt: 1,
    type: NOTE_TYPE.COMPLEX,
    dir,
  })
  const { pages } = await content<Written>(noteId)
  // The page without an edit keeps its content, including the names of its files.
  expect(pages[0]).toEqual(read.pages[0])
  expect(await fileOf(noteId, pages[1]?.blocks[1]?.src['transfer.txt'])).toBe('迟到的字')
})

test('a text goes to the page at its position, also where the stored indexes have a gap', async () => {
  const { noteId } = await ask('/note/createMixtureNote', {})
  const made = await content(noteId)
  // The stored indexes are 0, 2 and 3, so index 2 means the third page by position but the second
  // by its stored number.
  const pages = [0, 2, 3].map((index) => ({ ...made.pages[0], id: index, index }))
  await ask('/note/saveMixtureNote', { noteId, content: JSON.stringify({ ...made, pages }) })
  await ask('/note/saveRichMixtureNote', { noteId, index: 2, content: '末页' })
  expect((await content(noteId)).pages.map(({ src }) => 'page.bin' in src)).toEqual([false, false, true])
})

test('a content that a page has read before brings back no file that has gone since', async () => {
  const noteId = idOf('读《考工记》札记')
  // Read before the two changes below, so it still names the files that they replace.
  const stale = JSON.stringify(await content(noteId))
  const text = (await content<Written>(noteId)).pages.flatMap((page) => page.blocks).find(({ type }) => type === 2)
  const filename = text?.src['transfer.txt'] ?? ''
  await Promise.all([
    ask('/note/saveComplexNoteText', { noteId, filename, html: '<font>新</font>', blockId: text?.id ?? 0 }),
    ask('/note/complexPageOCR', { noteId, pageId: 2 }),
  ])
  // The outdated content must not win over the newer text, yet its summary is accepted.
  await ask('/note/saveComplexNote', { noteId, content: stale, summary: '摘要' })
  const now = (await content<Written>(noteId)).pages.flatMap((page) => page.blocks).find(({ id }) => id === text?.id)
  expect(await fileOf(noteId, now?.src['transfer.txt'])).toBe('<font>新</font>')
  expect(await record(noteId)).toMatchObject({ summary: '摘要' })
})

test('transcripts of recordings get new versions; the summary goes with them', async () => {
  const noteId = idOf('周三编前会')
  const nameIn = async () =>
    (await content<{ text: { onlineTransferTextPath: string } }>(noteId)).text.onlineTransferTextPath
  const former = await nameIn()
  const query = new URLSearchParams({ noteId, content: '[{"content":"改"}]', summary: '改' }).toString()
  // The same query is refused as PUT and accepted as GET.
  expect((await device.core.request(`/note/saveRecordNote?${query}`, { method: 'PUT' })).status).toBe(404)
  expect(await (await device.core.request(`/note/saveRecordNote?${query}`)).json()).toMatchObject({ code: 200 })
  expect(await fileOf(noteId, await nameIn())).toBe('[{"content":"改"}]')
  expect(existsSync(res(noteId, former))).toBe(false)
  expect(await record(noteId)).toMatchObject({ summary: '改' })
  // The added mark is a field that the note did not have, and it must be stored along with the
  // rest.
  const changed = JSON.stringify({ ...(await content<object>(noteId)), mark: 1 })
  await ask('/note/saveRecordContent', { noteId, content: changed })
  expect(await content<object>(noteId)).toMatchObject({ mark: 1 })
  // The content was saved without a summary, which leaves the former one in place.
  expect(await record(noteId)).toMatchObject({ summary: '改' })
  expect(await call('/note/getNoteQuickLookById', { noteId })).toEqual({
    code: 500,
    msg: `${noteId} 没有获取到本地章节速览`,
  })
})

test('changes to one note at once all survive, whatever their route', async () => {
  const { noteId } = await ask('/note/createMixtureNote', {})
  await ask('/note/addMixtureNote', { noteId, index: 0 })
  const srcPath = await picture('small.png', 5, 5)
  // Eight requests change the same note together. If two of them started from the same stored
  // state, the one that writes last would undo the other.
  await Promise.all([
    ...[0, 1].map((index) => ask('/note/saveRichMixtureNote', { noteId, index, content: `页${index}` })),
    ...[0, 0, 1].map((index) => ask('/note/addMixtureImgFile', { noteId, srcPath, index })),
    ask('/note/updateMixturePageState', { noteId, pageId: 1, pageState: 1 }),
    ask('/note/saveMixtureRecordNote', { noteId, content: '[]' }),
    ask('/list/setTop', { noteId }),
  ])
  const { pages, audioSrc } = await content(noteId)
  expect(await Promise.all(pages.map((page) => fileOf(noteId, page.src['page.bin'])))).toEqual(['页0', '页1'])
  // The same picture is added three times, twice to the first page; each time it needs a name of
  // its own, or the two would count as one.
  expect(pages.map((page) => Object.keys(page.attachmentSrc).length)).toEqual([2, 1])
  expect(pages[1]?.pageState).toBe(1)
  expect(existsSync(res(noteId, audioSrc['audio.json']))).toBe(true)
  expect(await record(noteId)).toMatchObject({ isTop: 1 })
})
