import { afterAll, beforeAll, expect } from 'vitest'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { script } from '../model/scripted_model.ts'
import { story } from '../testing/story.ts'
import { START_MS } from '../time_limits.ts'
import { Computer } from './computer.ts'
import { reportFailures } from './failure_report.ts'

/** What the assistant does without anybody at the desk: the notebook's questions, and her timed tasks. */

const step = story()
let cloud: RunningCloud
let userId: string
let desk: Computer

beforeAll(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }))
  desk = new Computer(cloud)
  desk.program.setVariable('STRIVO_FLAGS', 'isAssistantOff=0,isOpenModelOff=0')
  await desk.start('login')
  await desk.signInByCode('13800000001')
})

afterAll(async () => {
  await desk?.remove()
  await cloud?.close()
})

reportFailures(() => ({ desk }))

const told = (chatId: string) =>
  cloud.control.linkFrames({ userId }).flatMap((frame) => (frame.chatId === chatId ? frame.type : []))
const contents = (chatId: string) => cloud.control.readChat({ userId, chatId }).messages.map(({ content }) => content)
const isInGateway = () => cloud.gateway.isLinked(userId)
/** The program drops a socket that takes too long, though the gateway may have accepted it already. */
const isLinked = async () =>
  isInGateway() && (await desk.evaluate('main', `!!document.querySelector('.link-status.is-open')`))
const texts = (selector: string) =>
  desk.evaluate('main', `[...document.querySelectorAll('${selector}')].map((one) => one.textContent.trim())`)

async function ask(question: string): Promise<void> {
  await desk.window.type('.mentra-rich-composer', question)
  await desk.window.press('Enter')
}

step('a question is answered once, in the background, however often it is announced', async () => {
  await expect.poll(isLinked).toBe(true)
  const text = `廊桥？${script({ say: '桥上有屋' })}`
  const { chatId } = cloud.control.askFromNotebook({ text })
  cloud.gateway.tell(userId, 'Question', chatId)
  await expect.poll(() => told(chatId), { timeout: START_MS }).toEqual(['Answer'])
  cloud.gateway.tell(userId, 'Question', chatId)
  await expect.poll(() => told(chatId)).toEqual(['Answer', 'Answer'])
  expect(contents(chatId)).toEqual([text, '桥上有屋'])
  expect(await texts('.answer')).toEqual([])
})

step('in the chat on screen the answer shows as it is written, and a newer question takes its place', async () => {
  const { chatId } = cloud.control.askFromNotebook({ text: `甲 ${script({ say: '先说一半', end: 'hang' })}` })
  await desk.window.click({ selector: '.history-item > .cut', text: '甲' })
  await desk.window.wait({ selector: '.answer', text: '先说一半' })
  cloud.control.askFromNotebook({ chatId, text: `乙 ${script({ say: '乙的回答' })}` })
  await desk.window.wait({ selector: '.answer', text: '乙的回答' })
  expect(await texts('.answer')).toEqual(['先说一半', '乙的回答'])
  await expect.poll(() => told(chatId)).toEqual(['Answer', 'Answer'])
})

step('a stop on the notebook ends its answer, before the first word too', async () => {
  const { chatId } = cloud.control.askFromNotebook({ text: `丙 ${script({ say: '丙的前半句', end: 'hang' })}` })
  await desk.window.click({ selector: '.history-item > .cut', text: '丙' })
  await desk.window.wait({ selector: '.answer', text: '丙的前半句' })
  const waiting = cloud.control.askFromNotebook({ text: '丁' })
  cloud.control.stopFromNotebook({ userId, chatId: waiting.chatId })
  cloud.control.stopFromNotebook({ userId, chatId })
  await desk.window.wait('text==已停止')
  await expect.poll(() => [told(chatId), told(waiting.chatId)]).toEqual([['Answer'], ['Stop']])
  expect(contents(waiting.chatId)).toEqual(['丁'])
})

step('what is asked here is told there, and what a broken link has held back follows in order', async () => {
  await desk.window.press('n', 'control')
  cloud.control.dropNotebookLink({ userId })
  await ask(`戊 ${script({ say: '戊的回答' })}`)
  await desk.window.wait({ selector: '.answer', text: '戊的回答' })
  const asked = () =>
    cloud.control
      .linkFrames({ userId })
      .filter(({ type }) => type !== 'Closed')
      .slice(-2)
  await expect.poll(asked).toMatchObject([{ type: 'Question' }, { type: 'Answer' }])
  expect(contents(asked()[0]?.chatId ?? '')).toHaveLength(2)
})

step('what another computer asks in the same chat is left to it, and the notebook is answered beside it', async () => {
  const { chatId = '' } = cloud.control.linkFrames({ userId }).findLast(({ type }) => type === 'Answer') ?? {}
  const createTime = Date.now() + 60_000 // its clock is fast
  const question = { role: 'user', content: '己', uid: 'u-other', sid: `mentra-${createTime}-other`, createTime }
  cloud.chats.write({ userId, chatId, messages: [question] })
  await ask(`庚 ${script({ say: '庚的回答' })}`)
  await desk.window.wait({ selector: '.answer', text: '庚的回答' })
  cloud.control.askFromNotebook({ chatId, text: `辛 ${script({ say: '辛的回答' })}` })
  await expect.poll(() => contents(chatId).at(-1)).toBe('辛的回答')
  expect(contents(chatId).filter((text) => !String(text).includes('script'))).toEqual([
    '戊的回答',
    '己',
    '庚的回答',
    '辛的回答',
  ])
})

step('put offline by the gateway, the link returns only when the user asks for it', async () => {
  cloud.control.putLinkOffline({ userId })
  await desk.window.wait('text==墨屏本已连到另一台电脑-点击切换到这台')
  await desk.evaluate('main', `void dispatchEvent(new Event('online'))`)
  await desk.window.wait('text==墨屏本已连到另一台电脑-点击切换到这台')
  expect(isInGateway()).toBe(false)
  await desk.window.click('text==墨屏本已连到另一台电脑-点击切换到这台')
  await expect.poll(isLinked).toBe(true)
})

step('timed tasks are written, switched and deleted in the account', async () => {
  const tasks = () => cloud.control.state({ userId }).automationTasks
  await desk.window.click('[title="更多"]')
  await desk.waitForWindow('mentra-settings')
  const { window } = desk
  await window.click('text==自动任务')
  await window.click('text==新建任务')
  await window.type('#automation-name', '提要')
  await window.type('#automation-action', '总结昨天的笔记')
  await window.click('[aria-label="执行时间"]')
  await window.insert('705')
  await window.press('Enter')
  await window.click('text==保存')
  await window.wait({ selector: '.job', text: '每天 07:05' })
  const made = { taskName: '提要', scheduleType: '1', executeTime: '07:05', sendApp: '1' }
  expect(tasks()).toMatchObject([{ ...made, isEnabled: '1' }])

  await window.click('.job .el-switch')
  await window.wait('text==当前已停用')
  await window.click('text==总结昨天的笔记')
  await window.type('#automation-name', '早上的提要')
  await window.click('text==保存')
  await window.wait('text=自动任务已更新')
  expect(tasks()).toMatchObject([{ ...made, taskName: '早上的提要', isEnabled: '0' }])

  await window.click({ selector: '.job button', text: '早上的提要' })
  await window.click('text==删除')
  await window.click('text==确定')
  await window.wait('text=暂无自动任务')
  expect(tasks()).toEqual([])
})

step('an account is bound by its QR code, and what it writes is answered there and in the chat on screen', async () => {
  const { control } = cloud
  await desk.window.click('text==远程控制')
  await desk.window.click('text==管理配置')
  await desk.window.wait('.qr-code')
  control.scanWechatCode({ state: 'expired' })
  await desk.window.wait('text=微信二维码已过期')
  await desk.window.click('text==重新扫码')
  await desk.window.wait('.qr-code')
  control.scanWechatCode()
  await desk.window.wait('text=微信机器人服务运行中')
  await desk.window.press('Escape')

  await desk.waitForWindow('main')
  await desk.window.press('n', 'control')
  control.writeFromWechat({ text: `己 ${script({ say: '己的前半句', end: 'hang' })}` })
  await desk.window.wait({ selector: '.answer', text: '己的前半句' })
  await desk.window.click('[aria-label="终止生成"]')
  await desk.window.wait('text==已停止')
  control.writeFromWechat({ text: `庚 ${script({ say: '庚的回答' })}` })
  await desk.window.wait({ selector: '.answer', text: '庚的回答' })
  expect(await texts('.answer')).toEqual(['己的前半句', '庚的回答'])
  await expect.poll(() => control.wechatMessages().map(({ text }) => text)).toEqual(['庚的回答'])
  const [chat] = (control.state({ userId }).chats as { messages: { content: string }[] }[]).slice(-1)
  expect(chat?.messages.map(({ content }) => content.split(' ')[0])).toEqual(['己', '己的前半句', '庚', '庚的回答'])
  await desk.waitForWindow('mentra-settings')
})

step('the link ends with its switch and with the login, and says why', async () => {
  const ends = () => cloud.control.linkFrames({ userId }).flatMap(({ reason }) => reason || [])
  await desk.window.click('text==通用设置')
  await desk.window.click('.setting:last-child .el-switch')
  await expect.poll(() => ends().at(-1)).toBe('office book connection disabled')
  await desk.window.click('.setting:last-child .el-switch')
  await expect.poll(isLinked).toBe(true)
  await desk.waitForWindow('main')
  await desk.window.click('.header-user')
  await desk.window.click('text==退出登录')
  await expect.poll(() => ends().at(-1)).toBe('mentra logout')
  expect(isInGateway()).toBe(false)
})
