import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect } from 'vitest'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { connect, type DrivenWindow, type Driver } from '../drive/driver.ts'
import { story } from '../testing/story.ts'

/** The personal centre in the whole program: each setting reaches its real owner. */

const PHONE = '13800000001'
const step = story()
let cloud: RunningCloud
let userId: string
let program: ProgramProcess
let driver: Driver
let main: DrivenWindow
let centre: DrivenWindow

beforeAll(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: PHONE, password: 'secret1', userName: '南枝' }))
  await cloud.control.seedSample({ userId })
  cloud.accounts.change(userId, { readPwd: '' })
  program = new ProgramProcess(cloud.url, { isFirstStart: true })
  program.setVariable('STRIVO_SELFTEST', '1')
  program.setVariable('STRIVO_FLAGS', 'isAssistantOff=0')
  program.setVariable('HOME', program.folders.appData)
  program.setVariable('XDG_CONFIG_HOME', undefined)
})

afterAll(async () => {
  driver?.close()
  await program?.remove()
  await cloud?.close()
})

const inCentre = (expression: string) => program.evaluate('personal-center', expression)
const look = () =>
  program.evaluate(
    'main',
    `(({ darkreaderScheme, fontSize }) => [darkreaderScheme, fontSize])(document.documentElement.dataset)`,
  )
const switches = () => inCentre(`[...document.querySelectorAll('.el-switch')].map((one) => one.innerText.trim())`)
const account = () => cloud.accounts.get(userId)

async function fill(fields: Record<string, string>) {
  for (const [placeholder, text] of Object.entries(fields)) await centre.type(`placeholder==${placeholder}`, text)
  await centre.click('text==确定')
}

async function codeFor(mobile: string): Promise<string> {
  await centre.click('text==获取验证码')
  const answers = () => cloud.control.requests({ path: 'pushLogin' }).map(({ status }) => status)
  await expect.poll(answers).toEqual([200])
  cloud.control.clearRequests()
  return cloud.control.lastSms({ mobile }).code
}

step('the tip of the first start leads to the settings, which hold at once and after a restart', async () => {
  program.start()
  await signIn(program, cloud, userId)
  await program.evaluate('main', `localStorage.strivoPrivacy = 'v1'`) // as the login page does
  driver = await connect(program.folders.appData)
  await (await driver.window('main')).click('text=更多设置 > 字体大小')
  centre = await driver.window('personal-center')
  await centre.click('text==暗色主题')
  await centre.click('text==大')
  for (const name of ['开机自启动', '缓存文件自动下载', '溪溪Tessary'])
    await centre.click(`[aria-label="${name}"] .el-switch`)
  await expect.poll(look).toEqual(['dark', 'large'])
  await expect.poll(() => inCentre(`JSON.parse(localStorage.fontOptions ?? '[]').length`)).toBeGreaterThan(1)

  driver.close()
  program.stop()
  await program.exited()
  program.start()
  driver = await connect(program.folders.appData)
  main = await driver.window('main')
  await expect.poll(look).toEqual(['dark', 'large'])
  await main.wait('.g-list-item') // a window that has not been painted yet takes no click
  await main.click('.header-user')
  await main.click('text==设置')
  centre = await driver.window('personal-center')
  await centre.click('text==更多设置')
  await expect.poll(switches).toEqual(['是', '是', '关'])
})

step('a window that opens by night gets what it is to show', async () => {
  const payload = { type: 'local', id: 'bridge', filepath: '/none/bridge.png', fileName: 'bridge.png' }
  await driver.ask('openWindow', { name: 'customPrev', payload })
  const preview = await driver.window('custom-prev')
  await preview.wait('text==bridge.png')
  await preview.press('Escape')
})

step('by night the bar over selected words has the colour of other menus', async () => {
  // the first sync moves the rows while one is clicked
  const isOpen = async () => {
    await main.click({ selector: '.g-list-item', text: '进山三天的安排' })
    return main.wait('.tox-edit-area__iframe', 2000).then(Boolean, () => false)
  }
  await expect.poll(isOpen).toBe(true)
  await main.click('.tox-edit-area__iframe')
  await main.press('a', 'control')
  const colourOf = async (selector: string) => {
    await main.wait(selector)
    return program.evaluate('main', `getComputedStyle(document.querySelector('${selector}')).backgroundColor`)
  }
  const bar = await colourOf('.tox-pop__dialog')
  await main.click('text=所有类型')
  expect(await colourOf('.note-list-menu')).toBe(bar)
})

step('the reading password is set, changed, reset and deleted in the cloud', async () => {
  const digests = new Set<unknown>([account().readPwd])
  await centre.click('text==设置阅读密码')
  await fill({ 请输入密码: 'first', 请再次输入密码: 'first' })
  await centre.click('text==修改密码')
  digests.add(account().readPwd)
  await fill({ 请输入旧密码: 'first', 请输入新密码: 'second', 请再次输入新密码: 'second' })
  await centre.wait('text=阅读密码修改成功')
  digests.add(account().readPwd)
  await centre.click('text==忘记密码')
  await fill({ 请输入验证码: await codeFor(PHONE), 请输入新密码: 'third', 请再次输入新密码: 'third' })
  await centre.wait('text=阅读密码找回成功')
  expect(digests.add(account().readPwd).size).toBe(4)
  await centre.click('text==删除密码')
  await fill({ 请输入密码进行验证: 'third' })
  await centre.wait('text==设置阅读密码')
  expect(account().readPwd).toBe('')
})

step('clearing the file station spares what the cloud no longer has', async () => {
  const folder = join(String(await program.evaluate('main', 'docuTransfer.docuPath()')), userId)
  expect(folder).toContain(program.folders.appData)
  mkdirSync(folder, { recursive: true })
  for (const name of ['报告_88.pdf', '已过期_89.pdf', '已删除_188.pdf']) writeFileSync(join(folder, name), 'x')
  const list = [
    { fileId: '88', source: 1, expireTime: 0 },
    { fileId: '89', source: 1, expireTime: 1 },
  ]
  cloud.control.fault({ path: 'getFilePortList', data: { list }, count: Infinity })
  await centre.click('[aria-label="清除缓存"] button')
  await centre.click('text==文件驿站')
  await centre.click('text==删除')
  await centre.wait('text=清除缓存成功')
  cloud.control.clearFaults()
  expect(new Set(readdirSync(folder))).toEqual(new Set(['已过期_89.pdf', '已删除_188.pdf']))
})

step('a new name and a new number reach the cloud, and the name the main window', async () => {
  await centre.click('text==账号')
  await centre.click('[aria-label="修改昵称"]')
  await centre.type('placeholder=请输入昵称', '北窗')
  await centre.press('Enter')
  await main.wait({ selector: '.header-user', text: '北窗' })
  await centre.click('[aria-label="更换手机号"]')
  await fill({ 请输入验证码: await codeFor(PHONE) })
  await centre.type('placeholder=请输入手机号', '13900000002')
  await fill({ 请输入验证码: await codeFor('13900000002') })
  await centre.waitGone('.change-phone')
  expect(account()).toMatchObject({ userName: '北窗', loginMobile: '13900000002' })
})

step('an editor preference reaches the open note, and only differences are stored', async () => {
  await main.click({ selector: '.g-list-item', text: '廊桥选题会纪要' })
  const textSize = () =>
    program.evaluate(
      'main',
      `((text) => text && getComputedStyle(text).fontSize)(document.querySelector('#editor_ifr')?.contentDocument.querySelector('body p'))`,
    )
  await expect.poll(textSize).toBe('18px')
  await inCentre(`location.hash = '#/editor'`)
  await centre.click('[data-key="JmqPFontSize"] [aria-label="增大"]')
  await expect.poll(textSize).toBe('19px')
  await centre.type('[data-key="JmqPFontSize"] input', '很大')
  await centre.press('Enter')
  expect(await inCentre('localStorage.editorElegantSetting')).toBe('{"JmqPFontSize":19}')
  await centre.click('text==恢复默认')
  await expect.poll(textSize).toBe('18px')
})

step('signing out here closes both windows', async () => {
  await centre.click('text==退出登录').catch(() => undefined) // the window may go before it has answered
  await expect.poll(() => program.windows()).toEqual(['login'])
})
