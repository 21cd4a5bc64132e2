/*
 * Runs a real cloud and talks to it as devices do, over HTTP and a WebSocket. Two devices share
 * one account, so that what the computer writes can be read back by the other. The tests also
 * share one store, so they limit their questions by time, by day or by the last packet received
 * and do not count on an empty account.
 */
import { createCipheriv, createHash } from 'node:crypto'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { DES_KEY, READER_SECRET } from '../../src/base/settings.ts'
import { startCloud, type RunningCloud } from './cloud.ts'
import { TestDevice } from './test_device.ts'

let cloud: RunningCloud
let computer: TestDevice
let other: TestDevice

beforeAll(async () => {
  cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  computer = new TestDevice(cloud, userId)
  other = new TestDevice(cloud, userId)
})
afterAll(() => cloud.close())

/**
 * The server expects the password in hex, encrypted as the devices do it. With the same key three
 * times, encrypting, decrypting and encrypting again comes to single DES; this mode takes no
 * initial vector, hence the null.
 */
const encrypted = (password: string) => {
  const cipher = createCipheriv('des-ede3', Buffer.from(DES_KEY.repeat(3)), null)
  return cipher.update(password, 'utf8', 'hex') + cipher.final('hex')
}

test('register, sign in by password and by code, and replace a forgotten password', async () => {
  const account = '13900000001'
  // Has a code sent and reads it from the cloud's control, where the last message to a number can
  // be looked up.
  const newCode = async () => {
    await computer.call('common/sms/pushLogin', { mobile: account })
    return cloud.control.lastSms({ mobile: account }).code
  }
  const signIn = async (password: string) =>
    (await computer.call('user/jmqLogin', { account, pwd: encrypted(password) })).code
  // The password has Chinese characters in it, so the test also covers that both sides read its
  // bytes as UTF-8.
  const registration = { account, code: await newCode(), pwd: encrypted('密码one1') }

  // The wrong code goes first: a failed attempt must neither create the account nor use up the
  // right code, which the next line still needs.
  expect((await computer.call('user/registerUser', { ...registration, code: 'wrong' })).code).toBe(700001)
  expect((await computer.call('user/registerUser', registration)).data.detail.loginMobile).toBe(account)
  expect([await signIn('密码one1'), await signIn('other')]).toEqual([200, 500])

  const code = await newCode()
  expect((await computer.call('user/codeLogin', { account, code })).data.detail.userToken).toBeTruthy()
  // A code is good for one sign-in, so the same call fails the second time.
  expect((await computer.call('user/codeLogin', { account, code })).code).toBe(700001)
  await computer.call('user/jmqFindPassWord', { account, code: await newCode(), pwd: encrypted('two2') })
  // The new password replaces the old one; it does not stand beside it.
  expect([await signIn('密码one1'), await signIn('two2')]).toEqual([500, 200])
})

test('a to-do, a repeating schedule and a book come back in their own types, without what is only local', async () => {
  // Taken from the server's clock before anything is saved, so that each question below finds the
  // new records and not older ones.
  const since = cloud.store.now()
  const thing = { id: 't1', title: '买菜', delFlag: 0, doneFlag: '', isTop: 1, hasScheduleTime: false, localId: '0' }
  await computer.call('note/schedule/saveThings', { ...thing, localActionV2: 2 })
  const things = await other.call('note/schedule/getAllThings', { doneFlag: '', synTime: since, fromNote: -1 })
  // Numbers and the boolean must come back as such, although they travelled as form fields.
  // doneFlag and localActionV2 were sent but are not expected here.
  expect(things.data).toEqual([
    {
      id: 't1',
      title: '买菜',
      delFlag: 0,
      isTop: 1,
      hasScheduleTime: false,
      localId: '0',
      ...stamped(things, 'synTime'),
    },
  ])
  // Asking again with the time that came beside the last answer brings nothing, as nothing was
  // saved since.
  expect((await other.call('note/schedule/getAllThings', { synTime: things.sysTime })).data).toEqual([])

  const schedule = { uuid: 'u1', title: '周会', repeatDays: '1_3', repeatEndTime: 0, configTime: true, desc: '' }
  await computer.call('note/schedule/saveRepeatSchedule', schedule)
  const schedules = await other.call('note/schedule/getRepeatScheduleList', { syncTime: since })
  expect(schedules.data).toEqual([{ ...schedule, ...stamped(schedules, 'syncTime') }])

  const book = { localId: 'b1', cloudId: '', name: '茶经', fileSize: 5, fileLocalPath: '/home/me', localActionV2: 2 }
  const save = async () => computer.call('note/cloudBook/saveCloudBookFile', { bookFile: JSON.stringify(book) })
  const { cloudId } = (await save()).data
  // The second save sends exactly the same book, so the cloud can recognise it only by its
  // localId; a new cloudId would mean a duplicate.
  expect((await save()).data.cloudId).toBe(cloudId)
  const books = await other.call('note/cloudBook/getCloudBookFileList', { syncTime: since })
  // The local id, the local path and localActionV2 stay behind.
  expect(books.data).toEqual([{ cloudId, name: '茶经', fileSize: 5, ...stamped(books, 'syncTime') }])
})

/**
 * The fields that the cloud adds. A stamp cannot be known beforehand, so it is copied from the
 * answer itself. The tests above may use this constant, as they run only after the whole module is
 * loaded.
 */
const stamped = ({ data }: { data: Record<string, unknown>[] }, name: string) => ({
  userId: computer.session.userId,
  [name]: data[0]?.[name],
})

test('the schedules of one day are kept per device', async () => {
  const day = { dayTime: '2026-03-05', createTime: 1 }
  const upload = (sn: string, title: string) =>
    computer.upload('schedule/synUserSchedule', JSON.stringify({ scheduleList: [{ title }] }), { ...day, sn })
  await upload('', 'desk 1')
  await upload('nb', 'notebook')
  // The third upload replaces the first, and its stamp is the latest of the day, so the day must
  // be listed once with this one.
  const { synTime } = (await upload('', 'desk 2')).data
  const { data: days } = await other.call('note/schedule/getUserAllSchedule')
  expect(days).toEqual([{ dayTime: '2026-03-05', synTime }])
  const { data: files } = await other.call('note/schedule/getUserDaySchedule', { day: '2026-03-05' })
  const titles = files.map((file: { content: { scheduleList: { title: string }[] } }) => file.content.scheduleList[0])
  expect(titles).toEqual([{ title: 'desk 2' }, { title: 'notebook' }])
})

test('a push reaches the bound devices of the account, names the writer, and asks for its receipt', async () => {
  const socket = new WebSocket(`${cloud.url.replace('http', 'ws')}/ws`)
  const packets: { cmd: number; flags: number; sessionId: number; body: { content?: string } }[] = []
  // Looks through all packets received so far, so a packet that arrived before the call counts
  // too.
  const next = async (cmd: number) => {
    await expect.poll(() => packets.some((packet) => packet.cmd === cmd)).toBe(true)
  }
  socket.addEventListener('message', ({ data }) => packets.push(JSON.parse(String(data))))
  await new Promise((resolve) => socket.addEventListener('open', resolve))
  const send = (cmd: number, body: unknown, sessionId = 1) =>
    socket.send(JSON.stringify({ cmd, flags: 16, sessionId, body }))

  // Each step waits for its packet before the next one starts: the tag may change only after the
  // socket has named its device and its user, or the push would have nowhere to go.
  send(2, { deviceId: 'd1' })
  await next(2)
  send(5, { userId: other.session.userId })
  await next(11)
  await computer.call('note/tags/updateTag', { tag: '工作', tempId: 'local1' })
  await next(15)
  const [{ flags, sessionId, body } = { flags: 0, sessionId: 0, body: {} }] = packets.slice(-1)
  const { userId, sn } = computer.session
  // The content of a push is JSON text inside the JSON packet and has to be parsed once more. Its
  // sourceSn must be that of the writer, not of the receiver.
  expect({ flags, ...JSON.parse(body.content ?? '{}') }).toEqual({
    flags: 24,
    type: 1,
    userId,
    params: { sourceSn: sn },
  })
  // The receipt goes back under the session id of the push, which is how the cloud knows which one
  // has arrived.
  send(23, null, sessionId)
  await expect.poll(() => cloud.push.acknowledged.has(sessionId)).toBe(true)
  socket.close()
})

test('the reading service knows its own signature only', async () => {
  const query = 'Type=1&phoneString=a%20b&userId=0'
  // The signature covers the query exactly as it is sent, with the blank still written as %20,
  // followed by the secret.
  const sign = createHash('md5').update(`${query}&${READER_SECRET}`).digest('hex')
  const ask = async (signature: string) => (await fetch(`${cloud.url}/user/userId?${query}&sign=${signature}`)).json()
  expect(await ask(sign)).toMatchObject({ returnCode: '0000', data: { userId: expect.any(String) } })
  expect(await ask('0')).toMatchObject({ returnCode: '1001' })
})
