/** A note's files on their way from and to the cloud, with everything that can go wrong there. */
import { existsSync } from 'node:fs'
import { mkdir, readFile, readdir, rm, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { NOTE_TYPE } from '../../../../../base/constants.ts'
import { startTestCloud } from '../../../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { UserContext } = await import('../../../../platform/runtime/user_context.ts')
const data = join(cloud.folder, 'data')
Object.assign(UserContext.getInstance(), cloud.session, { cachePath: data })
const { webApi } = await import('../../../../platform/http/webapi.ts')
const { openNoteStores } = await import('../../open_note_stores.ts')
const { NoteDao } = await import('../../repo/note_dao.ts')
const { NoteListDao } = await import('../../repo/note_list_dao.ts')
const { upgradeNoteList } = await import('../note_maintenance.ts')
const { MindNoteService } = await import('../../service/mind_note_service.ts')
const { NoteDownloadHelper } = await import('./note_download_helper.ts')
const { SyncRecordNoteHelper } = await import('./sync_record_note_helper.ts')
const { NoteUploadHelper } = await import('./note_upload_helper.ts')

const { userId } = cloud.session
const res = join(data, 'n1', 'res')
const files = new NoteDownloadHelper('n1')
/** Each test has a recording of its own. */
let recording = ''
let recordings = 0

beforeAll(async () => {
  await mkdir(data, { recursive: true })
  await openNoteStores()
})
beforeEach(async () => {
  recording = join(res, `${++recordings}.opus`)
  await mkdir(res, { recursive: true })
})
afterEach(async () => {
  cloud.control.clearFaults()
  await rm(join(data, 'n1'), { recursive: true, force: true })
})
afterAll(() => cloud.close())

/** The notebook stores an object, or one more part of it. */
async function store(dir: string, objectName: string, content: string, increment: 0 | 1 = 0): Promise<void> {
  const file = join(cloud.folder, 'source')
  await writeFile(file, content)
  const { data: answer } = await webApi.getUploadUrl({ userId, dir, objectName, size: content.length, increment })
  expect(await webApi.uploadFile({ file, url: answer.data?.url ?? '' })).toMatchObject({ code: 0 })
}

/** The notebook records on. */
async function say(...parts: string[]): Promise<void> {
  for (const part of parts) await store('shorthand', basename(recording), part, 1)
}
const hear = () => files.downloadAttach('shorthand', basename(recording), recording, 1)
const hearAgain = () => files.downloadAttachAgain('shorthand', basename(recording), recording)
const heard = () => readFile(recording, 'utf8')
const fetched = () => cloud.control.requests().filter(({ method }) => method === 'GET').length

test('a recording that grows gets its new parts only, and costs one question when it has not grown', async () => {
  let said = ''
  for (const part of ['first, ', 'second, ', 'third']) {
    const before = fetched()
    await say(part)
    said += part
    expect(await Promise.all([hear(), hear()])).toEqual([true, true])
    expect([await heard(), await hear(), fetched() - before]).toEqual([said, true, 1])
  }
  expect(JSON.parse(await readFile(`${recording}.txt`, 'utf8'))).toHaveLength(3)
})

test.each([
  ['after the new file, before its list', () => rm(`${recording}.txt`)],
  ['while the file was put together', () => writeFile(`${recording}.down`, 'first, sec')],
  ['and the file has gone', () => rm(recording)],
  ['and the list is damaged', () => writeFile(`${recording}.txt`, '["')],
])('a recording has each part once when a download was cut off %s', async (_case, cutOff) => {
  await say('first, ', 'second, ')
  await hear()
  await cutOff()
  await say('third')
  expect([await hear(), await heard()]).toEqual([true, 'first, second, third'])
  expect(existsSync(`${recording}.down`)).toBe(false)
})

test.each([
  ['no connection', { path: 'getDownloadUrl', cut: 'before' }],
  ['a cloud that answers with a failure', { path: 'getDownloadUrl', code: 500 }],
  ['an address that has expired', { path: '', status: 403 }],
  ['a part that breaks off', { path: '', cut: 'middle' }],
] as const)('%s leaves what is there, and nothing unfinished', async (_case, fault) => {
  const order = () => {
    // The address itself is still given; what it names fails.
    if (!fault.path) cloud.control.fault({ path: 'getDownloadUrl', delay: 0 })
    cloud.control.fault(fault)
  }
  await say('first, ')
  await hear()
  await say('second')
  for (const attempt of [hear, hearAgain]) {
    order()
    expect([await attempt(), await heard()]).toEqual([false, 'first, '])
  }
  await store('attachment', 'text.txt', 'text')
  order()
  const text = join(res, 'text.txt')
  expect([await files.downloadAttach('attachment', 'text.txt', text), existsSync(text)]).toEqual([false, false])
  expect([await hear(), await heard()]).toEqual([true, 'first, second'])
})

test('a broken recording is fetched anew although file and list say that it is complete', async () => {
  await say('first, ', 'second')
  await hear()
  for (const name of await readdir(res)) if (!name.endsWith('.txt')) await writeFile(join(res, name), 'noise')
  expect([await hear(), await heard()]).toEqual([true, 'noise'])
  expect([await hearAgain(), await heard()]).toEqual([true, 'first, second'])
})

test('a recording that the cloud has deleted goes; one that it has never had stays', async () => {
  const own = join(res, 'own.opus')
  await Promise.all([writeFile(own, 'said here'), writeFile(join(res, 'old.opus'), 'gone')])
  await MindNoteService.getInstance().addChangeItem('n1', { fid: 'own.opus', type: 'shorthand' })
  for (const name of ['own.opus', 'old.opus'])
    expect(await files.downloadAttach('shorthand', name, join(res, name), 1)).toBe(false)
  expect(await readdir(res)).toEqual(['own.opus'])
  expect(await files.downloadAttach('attachment', '../note_json', join(res, 'x'))).toBe(false)
})

test.each([
  ['', 'Good morning', ['Good ', 'morning']],
  ['with a word that was edited here', 'Good evening', ['Good', 'evening']],
  ['that the cloud has lost', '', ['Good', 'morning']],
])('a transcript without blanks %s gets those that the cloud has', async (_case, inCloud, words) => {
  const transcript = (said: readonly string[]) => JSON.stringify(said.map((content) => ({ content, type: 1 })))
  const name = `said-${inCloud.length}${words.length}-${words[1]}.txt`
  await NoteDao.getInstance().saveNoteJson('n1', {
    type: NOTE_TYPE.RECORD,
    content: { text: { onlineTransferTextPath: name } },
  })
  await mkdir(res, { recursive: true })
  const here = words.map((word) => word.trim())
  await writeFile(join(res, name), transcript(here))
  if (inCloud) await store('attachment', name, transcript(['Good ', 'morning']))
  expect(await SyncRecordNoteHelper.getInstance().restoreBlanks('n1')).toBe(true)
  expect(await readFile(join(res, name), 'utf8')).toBe(transcript(words))
  expect(await readdir(res)).toEqual([name])
})

test('after an upgrade only the transcript that could not be had is tried again, and not with every sync', async () => {
  const segments = (...words: string[]) => JSON.stringify(words.map((content) => ({ content, type: 1 })))
  const paths = ['n1', 'n2'].map((noteId) => join(data, noteId, 'res', `${noteId}-said.txt`))
  for (const [place, noteId] of ['n1', 'n2'].entries()) {
    const name = `${noteId}-said.txt`
    const content = { text: { onlineTransferTextPath: name } }
    await NoteDao.getInstance().saveNoteJson(noteId, { type: NOTE_TYPE.RECORD, content })
    await NoteListDao.getInstance().insertNoteList({ noteId, type: NOTE_TYPE.RECORD })
    await mkdir(join(data, noteId, 'res'), { recursive: true })
    await writeFile(paths[place] ?? '', segments('Good', 'morning'))
    await store('attachment', name, segments('Good ', 'morning'))
  }
  const upgradeAfter = async (minutes: number) => {
    cloud.control.clearRequests()
    await upgradeNoteList(Date.now() + minutes * 60_000)
    const texts = await Promise.all(paths.map((path) => readFile(path, 'utf8')))
    return [texts.filter((text) => text.includes('Good ')).length, cloud.control.requests({ path: 'said.txt' }).length]
  }
  cloud.control.fault({ path: 'n1-said.txt', status: 500, count: Infinity })
  await NoteListDao.getInstance().setVersion(4)
  expect([(await upgradeAfter(0))[0], NoteListDao.getInstance().getVersion()]).toEqual([1, 3])
  cloud.control.clearFaults()
  expect(await upgradeAfter(1)).toEqual([1, 0])
  expect(await upgradeAfter(61)).toEqual([2, 1])
  expect(await upgradeAfter(122)).toEqual([2, 0])
})

test("the assistant's quick look is stored once there is one, and stays when it cannot be had", async () => {
  const ask = async (answer: object) => {
    cloud.control.fault({ path: 'getNoteModuleTask', body: JSON.stringify(answer) })
    return [await files.downloadAiModule('n1', 'task', 'quickLook'), await NoteDao.getInstance().getNoteQuickLook('n1')]
  }
  expect(await ask({ code: 200, data: {} })).toEqual([true, null])
  expect(await ask({ code: 200, data: { quickLook: ['一'] } })).toEqual([true, ['一']])
  expect(await ask({ code: 601001 })).toEqual([false, ['一']])
})

test('the command-line session leaves pictures and sound out', async () => {
  const user = UserContext.getInstance()
  user.sessionScope = 'cli'
  const target = join(res, 'text.txt')
  expect([await files.downloadAttach('image', 'a.png', join(res, 'a.png')), existsSync(join(res, 'a.png'))]).toEqual([
    true,
    false,
  ])
  user.sessionScope = 'desktop'
  expect(await files.downloadAttach('attachment', basename(target), target)).toBe(true)
})

test('changed files go up in their order; one that nobody has is reported once, one that fails is kept', async () => {
  const notes = MindNoteService.getInstance()
  const upload = async () => {
    const { code, data: names } = await new NoteUploadHelper().uploadChanges('n1', NOTE_TYPE.MIND)
    return [code === 0 && names, (await notes.getAllAttachChanges('n1')).map(({ fid }) => fid)]
  }
  expect(await upload()).toEqual([[], []])
  await store('attachment', 'in-cloud.txt', 'there')
  for (const fid of ['a.json', 'in-cloud.txt', 'b.png', 'nowhere.txt', 'c.json']) {
    if (/^[abc]\./.test(fid)) await writeFile(join(res, fid), fid)
    await notes.addChangeItem('n1', { fid, type: fid.endsWith('png') ? 'image' : 'attachment' })
  }
  cloud.control.fault({ path: 'getUploadUrl', code: 500 })
  expect(await upload()).toEqual([false, ['a.json', 'in-cloud.txt', 'b.png', 'nowhere.txt', 'c.json']])
  cloud.control.fault({ path: 'attachment/a.json', status: 403 })
  expect((await upload())[1]).toHaveLength(5)
  expect(await upload()).toEqual([false, ['c.json']])
  expect(await upload()).toEqual([['c.json'], []])
  const answer = await webApi.getDowloadUrl({ userId, dir: 'image', objectName: 'b.png' })
  expect(answer.data.data?.code).toBe(true)
  expect((await new NoteUploadHelper().uploadChanges('n1', 'no kind')).code).not.toBe(0)
})
