import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startCloud, type RunningCloud } from './cloud.ts'
import { signedFields, TestDevice } from './test_device.ts'
import { removeFolder } from '../testing/remove_folder.ts'

let cloud: RunningCloud
let userId: string
let device: TestDevice

beforeAll(async () => {
  cloud = await startCloud()
  userId = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }).userId
  device = new TestDevice(cloud, userId)
})
afterAll(() => cloud.close())

const richFile = (html: string) => JSON.stringify({ type: '10', html, contentText: html, attachments: [] })

test('only well signed calls of a living login count', async () => {
  const path = '/tavik-api/note/tags/getNoteTag'
  const signed = signedFields({ userId, empty: '', text: 'x 中&=+' })
  const codeOf = async (fields: Record<string, string>, from = device) =>
    (await from.send(path, new URLSearchParams(fields))).code
  const { sign: _sign, ...unsigned } = signed

  expect(await codeOf(signed)).toBe(200)
  expect(await codeOf({ ...signed, text: 'y' })).toBe(403)
  expect(await codeOf({ ...signed, more: '1' })).toBe(403)
  expect(await codeOf({ ...signed, appKey: 'other' })).toBe(403)
  expect(await codeOf(unsigned)).toBe(403)
  expect(await codeOf(signedFields({ userId: '1' }))).toBe(403)

  const second = new TestDevice(cloud, userId)
  cloud.control.outdate({ userToken: second.session.userToken })
  expect(await codeOf(signed, second)).toBe(406)
  const { sn, refreshToken } = second.session
  const refreshed = await second.call('user/refreshToken', { sn, refreshToken })
  Object.assign(second.session, { userToken: refreshed.data.userToken })
  expect(await codeOf(signed, second)).toBe(200)
  cloud.control.outdate({ userToken: second.session.userToken, how: 'login' })
  expect(await codeOf(signed, second)).toBe(407)

  cloud.control.outdate({ access: true })
  expect(await codeOf(signed)).toBe(401)
  const { data } = await device.call('auth/oauth/token')
  Object.assign(device.session, { token: data.access_token })
  expect(await codeOf(signed)).toBe(200)
})

test('two devices of one account see each other, another account sees neither', async () => {
  const phone = new TestDevice(cloud, userId)
  const stranger = new TestDevice(cloud, cloud.control.createAccount({ mobile: '13800000002', password: 'x' }).userId)
  const upload = 'small/parseNoteFileToJmqNoteJson'
  const first = { noteSN: 'local1', noteName: encodeURIComponent('周报 100%'), isNew: 0, tag: '', dir: '0' }

  const { data: note } = await device.upload(upload, richFile('one'), first)
  expect((await device.upload(upload, richFile('one'), first)).data.noteSN).toBe(note.noteSN)
  const { data: entries } = await phone.call('note/jmq/getAllNoteByPage', { page: 1, syntime: 0 })
  expect(entries).toMatchObject([{ noteId: note.noteSN, noteName: '周报 100%', type: '10', isDel: 0 }])
  expect((await stranger.call('note/jmq/getNoteDetail', { id: note.noteSN })).code).not.toBe(200)

  // Both edit the same state: the later upload becomes a note of its own.
  const { syntime } = entries[0]
  const edit = { noteSN: note.noteSN, noteName: 'a', isNew: 1, syntime }
  expect((await phone.upload(upload, richFile('phone'), edit)).data.noteSN).toBe(note.noteSN)
  const { data: copy } = await device.upload(upload, richFile('computer'), edit)
  expect(copy).toMatchObject({ oldNoteSN: note.noteSN, oldNoteId: note.noteSN, type: '10' })
  const htmlOf = async (id: string) =>
    JSON.parse((await phone.call('note/jmq/getNoteDetail', { id })).data.content).html
  expect([await htmlOf(note.noteSN), await htmlOf(copy.noteSN)]).toEqual(['phone', 'computer'])

  // A change of properties is news, but makes no content outdated.
  const before = cloud.notes.get(userId, copy.noteSN)
  const since = cloud.store.now()
  await device.call('note/jmq/v2/updateJmqNote', { noteSN: copy.noteSN, noteName: 'b', tag: '-1', updateTime: 7 })
  const { data: changed } = await phone.call('note/jmq/getAllNoteByPage', { page: 1, syntime: since })
  expect(changed).toMatchObject([{ noteId: copy.noteSN, noteName: 'b', updateTime: 7, syntime: before.syntime }])
})

test('faults hit as ordered, and an answer lost after storing leaves the change stored', async () => {
  const path = 'jmq/deleteNote'
  const { noteId } = cloud.control.createNote({ userId, note: { type: '10' }, content: { content: richFile('x') } })
  const remove = () => device.call('note/jmq/deleteNote', { noteId })
  cloud.control.fault({ path, code: 500, count: 2 })
  cloud.control.fault({ path, status: 502 })
  cloud.control.fault({ path, cut: 'after' })

  expect([(await remove()).code, (await remove()).code]).toEqual([500, 500])
  await expect(remove()).rejects.toBeInstanceOf(Error)
  expect(cloud.notes.get(userId, noteId).isDel).toBe(0)
  await expect(remove()).rejects.toBeInstanceOf(Error)
  expect(cloud.notes.get(userId, noteId).isDel).toBe(1)
  expect((await remove()).code).toBe(200)
  const requests = cloud.control.requests({ path })
  expect(requests.map(({ status, code }) => [status, code])).toEqual([
    [200, 500],
    [200, 500],
    [502, 0],
    [200, 200],
    [200, 200],
  ])
  expect(requests.at(-1)).toMatchObject({ userId, fields: { noteId } })
})

test('programs order the cloud about over HTTP, web pages do not', async () => {
  const control = (name: string, body: object, headers = {}) =>
    fetch(`${cloud.url}/control/${name}`, { method: 'POST', headers, body: JSON.stringify(body) })
  const account = { mobile: '13800000009', password: 'secret1' }
  const { userId: made } = (await (await control('createAccount', account)).json()) as { userId: string }
  expect(cloud.accounts.get(made).loginMobile).toBe(account.mobile)
  expect(await (await control('createAccount', account)).json()).toEqual({ message: '该手机号已注册' })
  expect((await control('state', { userId }, { origin: 'https://example.com' })).status).toBe(403)
})

test('objects keep their parts, and addresses open only what they were made for', async () => {
  const place = { dir: 'shorthand', objectName: '录音 1.opus', increment: 1 }
  const put = async (body: string) => {
    const { data } = await device.call('common/common/getUploadUrl', place)
    expect((await fetch(data.url, { method: 'PUT', body, headers: { 'content-type': '' } })).status).toBe(200)
  }
  await put('one')
  await put('two')
  const { data } = await device.call('common/common/getDownloadUrl', place)
  expect(await Promise.all(data.url.map(async (url: string) => (await fetch(url)).text()))).toEqual(['one', 'two'])

  const [first, second] = data.url.map((url: string) => new URL(url))
  expect((await fetch(`${first.origin}${second.pathname}${first.search}`)).status).toBe(403)
  expect((await fetch(first, { method: 'PUT', body: 'x' })).status).toBe(403)
  const missing = await device.call('common/common/getDownloadUrl', { ...place, objectName: 'none' })
  expect(missing.data).toEqual({ code: false })
})

test('everything outlives a restart', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'strivo-cloud-test-'))
  try {
    const first = await startCloud({ folder })
    const owner = first.control.createAccount({ mobile: '13800000003', password: 'x' }).userId
    const before = new TestDevice(first, owner)
    await before.call('note/dir/updateDirListNew', {
      dirArray: JSON.stringify([{ tempId: 'local9', dirName: '工作' }]),
    })
    await first.objects.put(owner, 'image', 'a.png', 'png')
    const state = first.control.state({ userId: owner })
    const last = first.store.now()
    await first.close()

    const second = await startCloud({ folder })
    expect(second.control.state({ userId: owner })).toEqual(state)
    expect(second.store.stamp()).toBeGreaterThan(last)
    Object.assign(before, { url: second.url })
    expect((await before.call('common/common/getDownloadUrl', { dir: 'image', objectName: 'a.png' })).data.code).toBe(
      true,
    )
    await second.close()
  } finally {
    await removeFolder(folder)
  }
})
