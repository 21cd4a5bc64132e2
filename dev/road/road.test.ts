import { afterAll, beforeAll, expect } from 'vitest'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import type { CloudNote } from '../cloud/notes/notes.ts'
import { asset } from '../cloud/seed/assets.ts'
import { story } from '../testing/story.ts'
import { Computer } from './computer.ts'
import { reportFailures } from './failure_report.ts'

/** What a user does with the program, from the first start to the logout, on two computers of one account. */

const PHONE = '13800000001'
const step = story()
let cloud: RunningCloud
let userId: string
let desk: Computer
let laptop: Computer

beforeAll(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: PHONE, password: 'secret1', userName: '南枝' }))
  desk = new Computer(cloud)
  laptop = new Computer(cloud)
})

afterAll(async () => {
  await Promise.all([desk?.remove(), laptop?.remove()])
  await cloud?.close()
})

reportFailures(() => ({ desk, laptop }))

/** The parts of the open note, with each picture that can be seen. */
const shownText = (computer: Computer) =>
  computer.inText(`[
    document.querySelector('#vizevid-title').value,
    ...[...document.querySelectorAll('h1, p, li')].map((part) =>
      part.className.includes('task') ? '[] ' + part.innerText : part.tagName === 'LI' ? '* ' + part.innerText : part.innerText),
    ...[...document.images].map((image) => image.naturalWidth > 0 ? 'picture' : 'nothing'),
  ].map((text) => text.trim()).filter(Boolean)`)

const inCloud = () => cloud.control.state({ userId }).notes as CloudNote[]

step('a note with words, a list, a task and a picture gets a folder and a flag, and reaches the cloud', async () => {
  await desk.start('login')
  await desk.signInByCode(PHONE)
  // well before it is needed: no hand opens a dialog while the core still makes the folder
  await desk.newFolder('家里')
  await desk.newTextNote('周末采购')
  await desk.write('先看冰箱', '* 牛奶', '鸡蛋', '', '[] 还书', '', '')
  await desk.pastePicture(asset('books_1.png'))
  await desk.moveNote('周末采购', '家里')
  await desk.chooseForNote('周末采购', '旗标')
  await desk.sync()
  const summary = '先看冰箱\n牛奶\n鸡蛋\n还书'
  await expect.poll(inCloud).toMatchObject([{ noteName: '周末采购', dirName: '家里', isTop: 1, summary }])
})

step('another computer gets all of it, and what is changed there comes back', async () => {
  await laptop.start('login')
  await laptop.signInByCode(PHONE)
  await laptop.open('周末采购')
  const parts = ['* 牛奶', '* 鸡蛋', '[] 还书', 'picture']
  await expect.poll(() => shownText(laptop)).toEqual(['周末采购', '先看冰箱', ...parts])
  expect(await laptop.notes()).toEqual([expect.stringMatching(/^周末采购 .* 家里 /)])
  await laptop.window.wait('.g-list-item .tags .ai-svg') // its flag
  await laptop.writeOn('和米缸')
  await laptop.sync()
  await desk.syncUntil('text=和米缸')
  await expect.poll(() => shownText(desk)).toEqual(['周末采购', '先看冰箱和米缸', ...parts])
})

const BOTH = [expect.stringContaining('先看冰箱和米缸，在桌前'), expect.stringContaining('先看冰箱和米缸，在路上')]
/** By their texts: which of the two is named as the copy follows from who was second. */
const listed = async (computer: Computer) =>
  (await computer.notes()).map((note) => note.slice(note.indexOf('先看'))).toSorted()

step('what both write while they are offline is kept, each in a note of its own', async () => {
  cloud.control.fault({ path: '', cut: 'before', count: Infinity })
  await desk.writeOn('，在桌前')
  await laptop.writeOn('，在路上')
  await desk.sync()
  await desk.window.wait('text=同步失败')
  cloud.control.clearFaults()
  await Promise.all([desk.sync(), laptop.sync()])
  // whichever comes second is told
  await Promise.any([desk, laptop].map((computer) => computer.answer('确认')))
  await Promise.all([desk.sync(), laptop.sync()])
  await expect.poll(() => listed(laptop)).toEqual(BOTH)
  await expect.poll(() => listed(desk)).toEqual(BOTH)
  await Promise.all([desk, laptop].map(({ window }) => window.waitGone('text==确认')))
})

step('a crash takes nothing, not even what was written a moment before', async () => {
  await desk.open('在桌前')
  await desk.writeOn('写完')
  await desk.crash()
  await desk.start('main')
  await expect
    .poll(() => listed(desk))
    .toEqual(expect.arrayContaining([expect.stringContaining('在桌前写完'), BOTH[1]]))
  for (const text of ['在桌前写完', '在路上']) {
    await desk.open(text)
    const shown = [expect.stringContaining(text), '* 牛奶', '* 鸡蛋', '[] 还书', 'picture']
    await expect
      .poll(() => shownText(desk))
      .toEqual([expect.stringMatching(/^周末采购(（冲突副本，来自 .+）)?$/), ...shown])
  }
})

step('the logout leads back to the login window', async () => {
  await desk.window.click('[aria-label="账号"]')
  await desk.window.click('text==退出登录')
  await desk.waitForWindow('login')
  await expect.poll(() => desk.windows()).toEqual(['login'])
})
