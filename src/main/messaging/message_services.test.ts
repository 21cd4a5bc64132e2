import type { ChildProcess } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import dbus from 'dbus-next'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { type RunningCloud, startCloud } from '../../../dev/cloud/cloud.ts'
import { connect, type Driver } from '../../../dev/drive/driver.ts'
import { hasPrograms, startBus, Watcher } from '../shell/test_programs.ts'
import { ProgramProcess } from '../testing/program_process.ts'
import { signIn } from '../testing/sign_in.ts'

const hasPanel = hasPrograms('dbus-daemon')
const watcher = new Watcher()
let panel: dbus.MessageBus | undefined
let daemon: ChildProcess | undefined
let cloud: RunningCloud
let program: ProgramProcess
let driver: Driver
let userId: string

beforeAll(async () => {
  cloud = await startCloud()
  vi.stubEnv('STRIVO_SELFTEST', '1')
  vi.stubEnv('STRIVO_FLAGS', 'isAssistantOff=0,isOpenModelOff=0')
  if (hasPanel) {
    const bus = await startBus()
    daemon = bus.daemon
    vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', bus.address)
    panel = dbus.sessionBus({ busAddress: bus.address })
    panel.export('/StatusNotifierWatcher', watcher)
    await panel.requestName('org.kde.StatusNotifierWatcher', 0)
  }
  ;({ userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }))
})

// the tests share one program, until one of them ends it
beforeEach(async () => {
  if (program?.isRunning) return
  driver?.close()
  await program?.remove()
  watcher.registered.length = 0
  program = new ProgramProcess(cloud.url, { isFirstStart: true })
  program.start()
  await signIn(program, cloud, userId)
  driver = await connect(program.folders.appData)
  await driver.window('main')
})

afterAll(async () => {
  driver?.close()
  panel?.disconnect()
  await program?.remove()
  daemon?.kill()
  await cloud?.close()
  vi.unstubAllEnvs()
})

/** Runs in the main page; a promise is waited for. */
const inPage = (expression: string) => program.evaluate('main', expression)
const invoke = (channel: string, ...args: unknown[]) =>
  inPage(`shell.invoke(${[channel, ...args].map((arg) => JSON.stringify(arg)).join()})`)
const send = (channel: string, ...args: unknown[]) =>
  inPage(`shell.send(${[channel, ...args].map((arg) => JSON.stringify(arg)).join()})`)

test('the first start proposes a text size for the screen; a chosen one reaches all pages and stays', async () => {
  const proposed = { level: 'medium', isAutoSet: false, recommendedLevel: 'medium' }
  expect(await invoke('font-size-check-first-time')).toEqual({ isFirstTime: true, config: proposed })
  await invoke('font-size-reset-first-time')
  expect(await invoke('font-size-check-first-time')).toMatchObject({ isFirstTime: false })

  expect(await invoke('font-size-save', 'huge')).toBe(false)
  expect(await invoke('font-size-save', 'large')).toBe(true)
  expect(await inPage('document.documentElement.dataset.fontSize')).toBe('medium')
  await send('broadcast-font-size', { level: 'large' })
  await expect.poll(() => inPage('document.documentElement.dataset.fontSize')).toBe('large')
  const stored: unknown = JSON.parse(program.readFile('browser/config/font_size.config.json'))
  expect(stored).toEqual({ ...proposed, level: 'large' })
})

test('theme and attachment setting are kept, and the theme holds at once', async () => {
  expect([await invoke('theme-get'), await invoke('autoload-get')]).toEqual(['light', '0'])
  await send('change-theme', 'dark')
  await send('change-autoload', '1')
  await expect.poll(() => inPage(`matchMedia('(prefers-color-scheme: dark)').matches`)).toBe(true)
  await expect.poll(() => invoke('theme-get')).toBe('dark')
  await expect.poll(() => invoke('autoload-get')).toBe('1')
  program.writeFile('theme_info', 'Dark')
  program.writeFile('autoload_info', '1\n')
  expect([await invoke('theme-get'), await invoke('autoload-get')]).toEqual(['light', '0'])
})

test('a page works on its own window', async () => {
  const main = async () => (await driver.windows())[0]
  await send('win-op-set-position', { x: 10.6, y: 20.4 })
  await expect.poll(() => invoke('win-op-position')).toEqual([11, 20])
  await send('win-op-set-position', { x: '5', y: 5 })
  await inPage('shell.setSize(1210, 720)')
  await send('win-op-title', '书桌')
  await expect.poll(main).toMatchObject({ title: '书桌', bounds: { x: 11, y: 20, width: 1210, height: 720 } })
  await send('win-op-hide')
  await expect.poll(main).toMatchObject({ visible: false })
  await send('win-op-show')
  await expect.poll(main).toMatchObject({ visible: true })
})

test('files and pictures go to the clipboard and back', async () => {
  const picture = join(program.folders.temp, '图 片.png')
  // notes name all pictures so
  writeFileSync(picture, '<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>')
  expect(await invoke('read_clipboard_files')).toEqual([])
  await send('write_clipboard', [picture])
  await expect.poll(() => invoke('read_clipboard_files')).toEqual([picture])
  await send('write_clipboard_image', picture)
  await expect.poll(() => inPage('String.fromCharCode(...shell.readImageToPNG().slice(1, 4))')).toBe('PNG')
})

test('windows send each other notices, and a view that opens is synced', async () => {
  // the page's own notices may come in between
  await inPage(`{ const notices = heard = []; for (const channel of ['notify_main', 'notify_cloud', 'notify_person']) {
    shell.on(channel, (_event, notice) => notice.isTest && notices.push([channel, notice]))
  } }`)
  await send('notify_person', { event: 'un-read-count', data: 1, isTest: true })
  await send('notify_cloud', { what: 'updateCloudStorage', isTest: true })
  await send('notify_main', { event: 'theme', data: 'dark', isTest: true })
  const notices = [
    ['notify_cloud', { what: 'updateCloudStorage', isTest: true }],
    ['notify_main', { event: 'theme', data: 'dark', isTest: true }],
  ]
  await expect.poll(() => inPage('heard')).toEqual(notices)

  cloud.control.clearRequests()
  await send('set_sync', { event: 'notes' })
  await expect.poll(() => cloud.control.requests().length).toBeGreaterThan(0)
})

test('the switch of the assistant reaches every window, and its file keeps it', async () => {
  await inPage(
    `configs = []; shell.on('mentra-vidi-feature-config-changed', (_event, config) => configs.push(config)); 1`,
  )
  expect(await invoke('mentra-vidi-feature-config-get')).toEqual({ enabled: true })
  expect(await invoke('mentra-vidi-feature-config-save', { enabled: false })).toEqual({ enabled: false })
  expect(await invoke('mentra-vidi-feature-config-save', { enabled: 'true' })).toEqual({ enabled: false })
  await expect.poll(() => inPage('configs')).toEqual([{ enabled: false }, { enabled: false }])
  expect(await invoke('mentra-vidi-feature-config-save', { enabled: true })).toEqual({ enabled: true })
})

test('the program starts with the desktop when the user wants that', async () => {
  const answers = []
  for (const action of ['q', 'a', 'q', 'd', 'q', 'x']) answers.push(await invoke('autorun', action))
  expect(answers).toEqual([false, true, true, true, false, false])
})

test('outside tools reach the core at the stored port, and a switch that a page saves holds at once', async () => {
  const { port } = (await invoke('open-model-config-get')) as { port: number }
  const health = async (): Promise<unknown> => (await fetch(`http://127.0.0.1:${port}/open-model-note/health`)).json()
  expect(await health()).toMatchObject({ code: 200 })
  const off = { note: { enabled: false } }
  expect(await invoke('open-model-config-save', off)).toMatchObject({ ...off, port })
  expect(await health()).toMatchObject({ code: 503 })
})

test('a copy that cannot replace itself looks for no newer version, and says so', async () => {
  const state = { enabled: false, status: 'disabled', currentVersion: expect.stringMatching(/^[\d.]+$/) as string }
  expect(await invoke('silent-updater-get-state')).toEqual(state)
  expect(await invoke('silent-updater-download')).toEqual({ ok: false, state, error: 'updater-disabled' })
})

test('a message on a channel that nobody serves is logged', async () => {
  await send('no-such-subject')
  await expect.poll(() => program.readFile('log/app.log')).toContain(`Nobody listens to 'no-such-subject'`)
})

test.skipIf(!hasPanel)('leaving from the tray asks once while the assistant is on', async () => {
  const main = await driver.window('main')
  await expect.poll(() => watcher.registered).toHaveLength(1)
  const menuObject = await panel?.getProxyObject(watcher.registered[0] ?? '', '/MenuBar')
  const menu = menuObject?.getInterface('com.canonical.dbusmenu')
  const [, layout] = (await menu?.GetLayout?.(0, -1, [])) ?? []
  const items = layout[2].map(({ value }: { value: [number, { label: { value: string } }] }) => value)
  expect(items).toHaveLength(2)
  const leave = () => menu?.Event?.(items[1][0], 'clicked', new dbus.Variant('s', ''), 0)

  await leave()
  await main.wait('text=是否退出墨笺笔记桌面端？')
  await leave()
  expect(await inPage(`document.querySelectorAll('dialog').length`)).toBe(1)
  await main.click('dialog [aria-label="关闭"]')
  await main.waitGone('text=是否退出墨笺笔记桌面端？')

  // with the notes hidden the question has a window of its own
  await send('win-op-hide')
  await leave()
  await expect.poll(() => program.windows()).toEqual(['main (hidden)', 'window'])
  const confirm = `document.querySelector('dialog button.default')`
  await expect.poll(() => program.evaluate('window', `${confirm}?.textContent`)).toBe('确定')
  // the window may go before it answers
  await program.evaluate('window', `setTimeout(() => ${confirm}.click())`).catch(() => undefined)
  expect(await program.exited()).toBe(0)
  expect(program.exists('selftest/bridge.json')).toBe(false)
  await expect.poll(() => program.processes()).toEqual([])
})
