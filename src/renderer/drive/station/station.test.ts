import { type App, createApp, h, ref, vShow, withDirectives } from 'vue'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import config from '../../../base/config.ts'
import type { TransferReply } from '../../../base/transfer.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'
import { filePortManager } from './file_port_manager.ts'
import { type FileStationItem, ITEM_STATUS, ITEM_TYPE } from './file_station_item.ts'
import { fileStationStore } from './file_station_store.ts'
import { uploadFileStationFiles } from './fileport_service.ts'
import FileportPanel from './fileport_panel.vue'
import { retryItem, saveToDrive, stationState, stopSelecting } from './station_actions.ts'
import { fileStationList, initFileStationStore, reloadFileStationList } from './station_list.ts'
import { finishLeftTexts } from './transfer_results.ts'
import { handleFilePortPush } from './station_pushes.ts'

const FOLDER = '/documents/StrivoFiles/u1'
const { URL_GT, URL_COMMON, URL_USER, FILE, IMAGE } = config

/** What the cloud holds. */
let cloud: FileStationItem[]
let app: App | undefined

type Sent = { id: string; filepath: string; type: number; removeTask?: 1 }
const sent = () => fakeBridge.sentOn('bridge:transfer' as never) as Sent[]
const reply = (what: TransferReply['what'], fields = {}) =>
  fakeBridge.raise(
    'bridge:transfer-message' as never,
    JSON.stringify({ what, task: sent().at(-1), ...fields }) as never,
  )
const notices = () => fakeBridge.sentOn('notify_main')
const newest = () => fileStationList.value[0]

const isInView = ref(true)

function showPanel(): void {
  const root = document.body.appendChild(document.createElement('div'))
  root.style.cssText = 'display: flex; height: 600px; width: 900px'
  const panel = () => withDirectives(h(FileportPanel, { active: isInView.value }), [[vShow, isInView.value]])
  app = createApp({ render: panel }).use(svgIconPlugin)
  app.mount(root)
}

const fromPhone = (fileId: string): FileStationItem => ({
  fileId,
  name: `${fileId}.pdf`,
  size: 5,
  source: 3,
  serviceIdentifier: 'oss',
  createTime: 1000,
  paramsJSON: { objectName: `${fileId}-object.pdf`, docType: 'pdf' },
})
const push = (fileId: string, messageId: number) => ({
  event: 'dadoz-message',
  data: { messageId, content: JSON.stringify({ msgType: 'filePort', fileId }) },
})

beforeEach(async () => {
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u1' } }))
  cloud = []
  fakeBridge.onCloud(URL_GT.getFilePortList, () => ({ code: 200, data: { list: cloud, sysTime: 1 } }))
  fakeBridge.onCloud(URL_GT.getFilePortDetail, ({ fileId }) => ({
    code: 200,
    data: cloud.find((item) => item.fileId === fileId),
  }))
  fakeBridge.onCloud(URL_GT.saveFilePort, ({ name }) => ({ code: 200, data: { fileId: `cloud of ${name}`, name } }))
  fakeBridge.onCloud(URL_USER.getUserSettings, () => ({ code: 200, data: {} }))
  fakeBridge.onCloud(URL_COMMON.get_server_time, () => ({ code: 200, data: 2000 }))
  fakeBridge.onCloud(URL_COMMON.get_upload_url, () => ({ code: 200, data: { url: 'http://store/up' } }))
  fakeBridge.onCloud(URL_COMMON.get_download_url, ({ objectName }) => ({
    code: 200,
    data: { code: true, url: [`http://store/${objectName}`] },
  }))
  fakeBridge.answer('bridge:readFileMd5', () => 'abc')
  appStore.updateActiveBookMenu('book_offcie')
  await initFileStationStore()
  await fileStationStore.removeAll()
  await reloadFileStationList()
})
afterEach(() => {
  app?.unmount()
  app = undefined
  document.body.replaceChildren()
  stopSelecting()
  for (const item of fileStationList.value) filePortManager.removeTask(item)
  fakeBridge.reset()
})

test('a pushed file is fetched once and told elsewhere in the program', async () => {
  cloud = [fromPhone('f1')]
  await Promise.all([handleFilePortPush(push('f1', 1)), handleFilePortPush(push('f1', 1))])
  await expect.poll(sent).toHaveLength(1)
  expect(sent()[0]).toMatchObject({ type: 0, url: 'https://store/f1-object.pdf', filepath: `${FOLDER}/f1_f1.pdf` })
  reply('success', { task: { ...sent()[0], size: 9 } })
  await expect.poll(newest).toMatchObject({ status: ITEM_STATUS.DONE, size: 9 })
  expect(fileStationList.value).toHaveLength(1)
  await expect.poll(notices).toContainEqual({
    what: 'docuSuccess',
    data: { msg: '已收到文件', name: 'f1.pdf', filepath: `${FOLDER}/f1_f1.pdf` },
  })
})

test('a file that is pushed again while it arrives is fetched anew and gets done', async () => {
  cloud = [fromPhone('f2')]
  await handleFilePortPush(push('f2', 5))
  await expect.poll(sent).toHaveLength(1)
  await handleFilePortPush(push('f2', 6))
  await expect.poll(() => sent().map(({ removeTask }) => removeTask)).toEqual([undefined, 1, undefined])
  reply('success')
  await expect.poll(newest).toMatchObject({ status: ITEM_STATUS.DONE })
})

test('a text that comes while the list is being read is not missed', async () => {
  const answered = Promise.withResolvers<void>()
  let reads = 0
  fakeBridge.onCloud(URL_GT.getFilePortList, async () => {
    const list = cloud
    reads += 1
    await answered.promise
    return { code: 200, data: { list, sysTime: 1 } }
  })
  const text = { serviceIdentifier: 'text', paramsJSON: { content: '桥' } }
  cloud = [{ ...fromPhone('t1'), ...text }]
  const first = handleFilePortPush(push('t1', 3))
  await expect.poll(() => reads).toBe(1)
  cloud = [...cloud, { ...fromPhone('t2'), ...text }]
  await handleFilePortPush(push('t2', 4))
  answered.resolve()
  await first
  const ids = fileStationList.value.map(({ fileId }) => fileId)
  expect(ids).toHaveLength(2)
  expect(ids).toEqual(expect.arrayContaining(['t1', 't2']))
})

test("a WeChat file is deciphered before it counts as received, and fails when it can't be", async () => {
  const paramsJSON = { type: 'pdf', download_url: 'https://files.weixin.example/1', key_base64: 'k', iv_base64: 'i' }
  cloud = [{ ...fromPhone('w1'), source: 0, createTime: Date.now(), paramsJSON }]
  let isBroken = true
  fakeBridge.answer('bridge:decryption', (...args) => {
    expect(args).toEqual([`${FOLDER}/w1_w1.pdf`, `${FOLDER}/w1_w1.pdf.decode`, 'k', 'i'])
    if (isBroken) throw new Error('no key')
  })
  await handleFilePortPush(push('w1', 2))
  await expect.poll(sent).toHaveLength(1)
  reply('success')
  await expect.poll(newest).toMatchObject({ status: ITEM_STATUS.FAILED })
  isBroken = false
  const item = newest()
  if (item) await retryItem(item)
  await expect.poll(sent).toHaveLength(2)
  reply('success')
  await expect.poll(newest).toMatchObject({ status: ITEM_STATUS.DONE })
})

test('a text whose answer is lost has been sent, once', async () => {
  showPanel()
  fakeBridge.onCloud(URL_GT.saveFilePort, ({ name, params }) => {
    cloud = [{ ...fromPhone('t1'), name, source: 0, paramsJSON: JSON.parse(params ?? '') }]
    throw new TypeError('Failed to fetch')
  })
  await userEvent.type(page.getByRole('textbox'), '一{Enter}')
  await expect.poll(newest).toMatchObject({ fileId: 't1', isLocalUpload: 1 })
  await expect.element(page.getByRole('textbox')).toHaveValue('')
  expect(fileStationList.value).toHaveLength(1)
})

test('a text that came back because nobody could say if the cloud has it is sent again only when it has not', async () => {
  showPanel()
  const lose = () => {
    throw new TypeError('Failed to fetch')
  }
  let saves = 0
  fakeBridge.onCloud(URL_GT.saveFilePort, ({ name, params }) => {
    saves += 1
    cloud = [{ ...fromPhone('t1'), name, source: 2, paramsJSON: JSON.parse(params ?? '') }]
    fakeBridge.onCloud(URL_GT.getFilePortList, lose)
    return lose()
  })
  const box = page.getByRole('textbox')
  await userEvent.type(box, '一{Enter}')
  await expect.element(box).toHaveValue('一')
  fakeBridge.onCloud(URL_GT.getFilePortList, () => ({ code: 200, data: { list: cloud, sysTime: 1 } }))
  await page.getByRole('button', { name: '刷新' }).click()
  await expect.poll(newest).toMatchObject({ fileId: 't1' })
  await userEvent.type(box, '{Enter}')
  await expect.poll(() => fileStationList.value).toMatchObject([{ fileId: 't1', isLocalUpload: 1 }])
  expect(saves).toBe(1)
})

test('a text that an earlier run could not send comes back to the box, unless the cloud has it', async () => {
  const sentText = (name: string) => ({
    name,
    isLocalUpload: 1,
    source: 2,
    serviceIdentifier: 'text',
    createTime: 1000,
    paramsJSON: { objectName: `${name}.link`, content: name },
  })
  for (const name of ['一', '二']) await fileStationStore.add(sentText(name))
  await reloadFileStationList()
  cloud = [{ ...sentText('一'), fileId: 't1' }]
  let asked = 0
  fakeBridge.onCloud(URL_GT.getFilePortList, () => ({ code: (asked += 1) && 500 }))
  await finishLeftTexts()
  expect([asked, fileStationList.value.length]).toEqual([1, 2])
  fakeBridge.onCloud(URL_GT.getFilePortList, () => ({ code: 200, data: { list: cloud, sysTime: 1 } }))
  showPanel()
  await expect.element(page.getByRole('textbox')).toHaveValue('二')
  await expect.poll(() => fileStationList.value).toMatchObject([{ name: '一', fileId: 't1', isLocalUpload: 1 }])
  await page.getByRole('textbox').clear()
})

test('a text goes out by the button, after which typing goes on, and with Enter; it comes back to the box when the cloud refuses it', async () => {
  showPanel()
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  await userEvent.keyboard('一{Shift>}{Enter}{/Shift}二')
  await page.getByRole('button', { name: '发送' }).click()
  await expect.poll(newest).toMatchObject({ fileId: 'cloud of 一\n二', isLocalUpload: 1 })
  fakeBridge.onCloud(URL_GT.saveFilePort, async () => {
    await composeWord('四') // the user writes on meanwhile
    return { code: 500 }
  })
  await userEvent.keyboard('三{Enter}')
  await expect.element(page.getByText('上传失败')).toBeVisible()
  await finishWord('四')
  await expect.element(page.getByRole('textbox')).toHaveValue('三\n四')
  // the login may be what was refused, and the page about to close
  expect(Object.values(localStorage)).toContain('三\n四')
  await expect.poll(() => fileStationList.value).toHaveLength(1)
})

test.each([500, 200])('what an answer with %i left out comes with the next text that is sent', async (code) => {
  cloud = [fromPhone('p1')]
  fakeBridge.onCloud(URL_GT.getFilePortList, () => ({ code }))
  showPanel()
  await expect.element(page.getByText('无需数据线，电脑和墨屏本间轻松互传文件')).toBeVisible()
  fakeBridge.onCloud(URL_GT.getFilePortList, () => ({ code: 200, data: { list: cloud, sysTime: 1 } }))
  await userEvent.keyboard('一{Enter}')
  await expect.element(page.getByText('p1.pdf')).toBeVisible()
})

test('a dropped file that no other device can get has failed; one click sends it again', async () => {
  showPanel()
  fakeBridge.files.set('/home/a.pdf', 'x')
  const file = new File(['x'], 'a.pdf')
  fakeBridge.paths.set(file, '/home/a.pdf')
  const folder = new File(['-'], 'folder')
  fakeBridge.paths.set(folder, '/home/folder')
  const dataTransfer = new DataTransfer()
  for (const dropped of [folder, file]) dataTransfer.items.add(dropped)
  fakeBridge.onCloud(URL_GT.saveFilePort, () => ({ code: 500 }))
  const drop = (data: DataTransfer) =>
    page
      .getByRole('textbox')
      .element()
      .dispatchEvent(new DragEvent('drop', { dataTransfer: data, bubbles: true, cancelable: true }))
  const words = new DataTransfer()
  words.setData('text/plain', 'words')
  expect(drop(words), 'words are left to the browser, which puts them into the box').toBe(true)
  expect(drop(dataTransfer)).toBe(false)
  await expect.poll(sent).toHaveLength(1)
  reply('progress', { progress: 100 })
  expect(document.body.textContent).not.toContain('上传成功')
  reply('success')
  await expect.element(page.getByRole('button', { name: '重试' })).toBeVisible()
  fakeBridge.onCloud(URL_GT.saveFilePort, () => ({ code: 200, data: { fileId: 'f9' } }))
  DoneMessage.html('没有传到', 'error') // stays until it is closed
  await expect.element(page.getByText('没有传到')).toBeVisible()
  await page.getByRole('button', { name: '重试' }).click()
  await expect.element(page.getByText('没有传到')).not.toBeInTheDocument()
  await expect.poll(sent).toHaveLength(2)
  reply('success')
  await expect.element(page.getByText('上传成功')).toBeVisible()
  expect(newest()).toMatchObject({ fileId: 'f9', status: ITEM_STATUS.DONE })
})

test('it takes the typing whenever it comes into view', async () => {
  isInView.value = false
  showPanel()
  document.body.appendChild(document.createElement('input')).focus() // the field of another tab
  isInView.value = true
  await expect.element(page.getByRole('textbox', { name: '发送的内容' })).toHaveFocus()
})

test('what an unknown kind of device has sent stands in the list', async () => {
  cloud = [{ ...fromPhone('u1'), source: 7 }]
  showPanel()
  await expect.element(page.getByText('u1.pdf')).toBeVisible()
})

test('a file that cannot be read is named, and the others are sent', async () => {
  for (const path of ['/home/one.pdf', '/home/two.pdf']) fakeBridge.files.set(path, 'x')
  await uploadFileStationFiles(['/home/one.pdf', '/home/gone.pdf', '/home/two.pdf'], ITEM_TYPE.FILE)
  await reloadFileStationList()
  expect(fileStationList.value.map(({ name }) => String(name)).toSorted()).toEqual(['one.pdf', 'two.pdf'])
  expect([...document.querySelectorAll('.el-message')].at(-1)?.textContent).toContain('gone.pdf 上传失败')
})

test('an upload tells why the cloud refuses it', async () => {
  fakeBridge.files.set('/home/a.pdf', 'x')
  fakeBridge.onCloud(URL_COMMON.get_upload_url, () => ({ code: 500, message: '云空间不足' }))
  await uploadFileStationFiles(['/home/a.pdf'], ITEM_TYPE.FILE)
  await expect.poll(notices).toMatchObject([{ what: 'docuError', data: { msg: '云空间不足', name: 'a.pdf' } }])
})

test('a picture keeps the thumbnail that it came with when it goes into the drive', async () => {
  const picture = { objectName: 'p.jpg', docType: 'jpg', dir: 'image', thumbnail: 'image/small.jpg' }
  fakeBridge.onCloud(IMAGE.addPic, () => ({ code: 200 }))
  await saveToDrive([{ ...fromPhone('p1'), id: 1, paramsJSON: picture }])
  expect(JSON.parse(String(fakeBridge.cloudCalls.at(-1)?.fields['pic']))).toMatchObject({
    thumbnail: 'image/small.jpg',
  })
})

test('a sent file that is gone from here is fetched back, and stays on the own side', async () => {
  const paramsJSON = { objectName: 'own.pdf', docType: 'pdf' }
  const own = { isLocalUpload: 1, mode: 0, status: ITEM_STATUS.DONE, source: 2, filepath: '/home/gone.pdf', paramsJSON }
  await fileStationStore.add({ ...fromPhone('o1'), ...own })
  await reloadFileStationList()
  showPanel()
  await page.getByText('o1.pdf').click()
  await expect.poll(sent).toHaveLength(1)
  expect(sent()[0]).toMatchObject({ type: 0, url: 'https://store/own.pdf', filepath: `${FOLDER}/o1_o1.pdf` })
  reply('success')
  await expect
    .poll(newest)
    .toMatchObject({ status: ITEM_STATUS.DONE, isLocalUpload: 1, filepath: `${FOLDER}/o1_o1.pdf` })
})

test('an item that is deleted while its download begins stays away', async () => {
  const answered = Promise.withResolvers<void>()
  let isAsked = false
  fakeBridge.onCloud(URL_COMMON.get_download_url, async () => {
    isAsked = true
    await answered.promise
    return { code: 200, data: { code: true, url: ['http://store/d1'] } }
  })
  const id = await fileStationStore.add(fromPhone('d1'))
  const download = retryItem({ ...fromPhone('d1'), id })
  await expect.poll(() => isAsked).toBe(true)
  await fileStationStore.remove(id)
  answered.resolve()
  await download
  expect(await fileStationStore.getAll()).toEqual([])
  expect(sent()).toEqual([])
})

test('older items come in above without moving those in view', async () => {
  for (let i = 1; i <= 45; i += 1) await fileStationStore.add({ ...fromPhone(`p${i}`), createTime: i * 1000 })
  await reloadFileStationList()
  showPanel()
  await expect.element(page.getByText('p45.pdf')).toBeVisible()
  const area = document.querySelector('.station__area')
  const count = () => document.querySelectorAll('.file-block').length
  const top = (name: string) => page.getByText(name, { exact: true }).element().getBoundingClientRect().top
  for (const [oldest, shown] of [['p26.pdf', 40] as const, ['p6.pdf', 45] as const]) {
    area?.scrollTo(0, 0)
    const before = top(oldest)
    await expect.poll(count).toBe(shown)
    await expect.poll(() => Math.abs(top(oldest) - before)).toBeLessThan(2)
  }
})

test('a long history shows its first page while the rest is read', async () => {
  const rest = Promise.withResolvers<void>()
  fakeBridge.onCloud(URL_GT.getFilePortList, async ({ page: number }) => {
    if (Number(number) > 1) await rest.promise
    const list = Array.from({ length: Number(number) > 1 ? 1 : 100 }, (_, i) => ({
      ...fromPhone(`h${number}-${i}`),
      createTime: 200_000 - Number(number) * 1000 - i,
    }))
    return { code: 200, data: { list, sysTime: 1 } }
  })
  showPanel()
  await expect.element(page.getByText('h1-0.pdf')).toBeVisible()
  rest.resolve()
  await expect.poll(() => fileStationList.value).toHaveLength(101)
})

test('a selection that the drive takes only in part does not say that it is saved', async () => {
  for (const name of ['a', 'b']) await fileStationStore.add({ ...fromPhone(name), status: ITEM_STATUS.DONE })
  await reloadFileStationList()
  fakeBridge.onCloud(FILE.addDoc, ({ doc = '' }) => ({ code: doc.includes('b.pdf') ? 500 : 200 }))
  stationState.isSelecting = true
  showPanel()
  for (const name of ['a.pdf', 'b.pdf']) await page.getByText(name).click()
  await expect.element(page.getByText('已选2项')).toBeVisible()
  await page.getByRole('button', { name: '保存至文档云' }).click()
  await expect.element(page.getByText('上传失败，请重试')).toBeVisible()
  expect(document.body.textContent).not.toContain('已保存')
  await saveToDrive(fileStationList.value.filter(({ name }) => name === 'a.pdf'))
  await expect.element(page.getByText('已保存')).toBeVisible()
})

test('a validity that the cloud has refused is not marked the next time', async () => {
  fakeBridge.onCloud(URL_USER.saveFilePortSetting, () => ({ code: 500 }))
  showPanel()
  stationState.expiry.isShown = true
  await page.getByRole('radio', { name: '7天' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => stationState.expiry.isShown).toBe(false)
  stationState.expiry.isShown = true
  await expect.element(page.getByRole('radio', { name: '永久' })).toBeChecked()
  stationState.expiry.isShown = false
})
