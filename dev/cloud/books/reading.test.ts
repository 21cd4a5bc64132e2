import { setTimeout as wait } from 'node:timers/promises'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startCloud, type RunningCloud } from '../cloud.ts'
import { asset } from '../seed/assets.ts'
import { TestDevice } from '../test_device.ts'

let cloud: RunningCloud
let device: TestDevice
const noteNamed = (name: string) => {
  const note = cloud.notes.list.all(device.session.userId).find(({ noteName }) => noteName === name)
  if (!note) throw new Error(`no note named ${name}`)
  return note
}

beforeAll(async () => {
  cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  await cloud.control.seedSample({ userId })
  device = new TestDevice(cloud, userId)
})
afterAll(() => cloud.close())

test('a picture of a sample page is read line by line, another one gives no words', async () => {
  const read = async (picture: Buffer) => {
    const { data } = await device.call('common/thrid/getOcrResult', { imageBase64: picture.toString('base64') })
    return data.pages[0].lines.map((line: { words: { content: string }[] }) =>
      line.words.map((w) => w.content).join(''),
    )
  }
  const photo = sharp(asset('kaogong_2.png')).flatten({ background: '#fff' }).resize({ width: 900 })
  expect((await read(await photo.jpeg({ quality: 60 }).toBuffer())).slice(0, 2)).toEqual([
    '轮人为轮，斩三材必以其时。',
    '三材：毂、辐、牙。',
  ])
  expect(await read(asset('covered_bridge.jpg'))).toEqual([])
})

test('a summary is made of what was said, once its task is done', async () => {
  const { noteId } = noteNamed('周三编前会')
  const { data: task } = await device.upload('generateAigcPc', '{}', { noteId, cid: 'c1' })
  const ask = (module: string) => device.call('note/ai/getTask', { reqId: task.id, module })
  expect((await ask('speechSummary')).code).toBe(601001)
  await wait(1600)
  const { data } = await ask('speechSummary')
  expect(data.data.map((one: { data: { title: string } }) => one.data.title)).toEqual(['南枝', '老周', '小满'])
  expect((await device.call('note/ai/getTask', { reqId: 'none', module: 'keywords' })).code).toBe(601003)
})

test('a shared note opens with its code only', async () => {
  const { noteId } = noteNamed('廊桥选题会纪要')
  const { data } = await device.upload('shareNoteNewPc', '', { noteId, days: 7, code: 'a1b2' })
  const open = async (query: string) => (await fetch(data.restrictedUrl + query)).text()
  expect(await open('')).not.toContain('四个人，一壶茶')
  expect(await open('?code=a1b2')).toContain('四个人，一壶茶')
})

test.each([
  ['第三章结构', 'shareMindNotePc', {}, ['<li>'], []],
  ['桥屋的样子', 'shareNoteNewPc', {}, ['<img', '<audio'], []],
  ['封面纸样对比', 'shareMixNote', {}, ['<img', '2B 铅笔'], ['updateSN']],
  [
    '周三编前会',
    'shareRecordPcV3.action',
    { modules: '["trans","handwrite"]', pages: '0' },
    ['<h4>', '<img'],
    ['<audio', '结论'],
  ],
  [
    '周三编前会',
    'shareRecordPcV3.action',
    { modules: '["audio","3","handwrite"]', pages: '1' },
    ['<audio', '结论'],
    ['<h4>', '<img'],
  ],
])('the link to %s (%s %j) shows what was shared', async (name, call, options, shown, hidden) => {
  const { data } = await device.upload(call, '', { noteId: noteNamed(name).noteId, ...options })
  const html = await (await fetch(data.restrictedUrl)).text()
  expect([...shown, ...hidden].filter((part) => html.includes(part))).toEqual(shown)
})
