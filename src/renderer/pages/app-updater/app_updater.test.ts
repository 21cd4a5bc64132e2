import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { App } from 'vue'
import config from '../../../base/config.ts'
import { startPage } from '../../shared/start_page.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import AppUpdater from './app.vue'

const LATEST = { packageVersion: '5.0.2.0', packageMd5: 'abc', packageRemark: '并排看两页\r\n保留目录' }
let app: App

beforeEach(async () => {
  fakeBridge.reset()
  await page.viewport(320, 352)
  fakeBridge.onCloud(config.URL_UPDATE.get_product_info_other, () => ({ code: 200, data: LATEST }))
  document.body.appendChild(document.createElement('div')).id = 'app'
  app = startPage(AppUpdater)
  await vi.waitUntil(() => /V5\.0\.2\.0.*下载.*并排看两页\n保留目录/s.test(shown()))
})
afterEach(() => {
  app.unmount()
  document.body.replaceChildren()
})

const shown = () => document.body.innerText
const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const orders = () => fakeBridge.sentOn('CENTRE_MSG_REQUEST_CLIENT').map(({ event }) => event)
const windowCalls = () => fakeBridge.sent.map(({ channel }) => channel).filter((name) => /close|hide|show/.test(name))

test('a download goes on in the background, and its end brings the window back', async () => {
  await press('立即下载')
  fakeBridge.raiseCore('app_updater', { what: 'progress', data: { file_size: null, file_downloaded: 9 } })
  await press('后台下载')
  expect([orders(), windowCalls()]).toEqual([['app_updater'], ['win-op-hide']])
  fakeBridge.raiseCore('app_updater', { what: 'progress', data: { file_size: 8, file_downloaded: 8 } })
  fakeBridge.raiseCore('app_updater', { what: 'success' })
  await expect.poll(shown).toContain('已下载完毕')
  expect(windowCalls()).toEqual(['win-op-hide', 'win-op-show'])
  fakeBridge.files.set(shell.pkgPath, 'package')
  await press('安装并重启')
  fakeBridge.raiseCore('app_updater', { what: 'install_error', data: 'EACCES' })
  await expect.poll(shown).toContain('软件安装失败')
  await press('稍后安装')
  expect([orders().at(-1), windowCalls().at(-1)]).toEqual(['app_install', 'win-op-close'])
})

test('a failed download can be tried again, or put off', async () => {
  await press('后台下载')
  fakeBridge.raiseCore('app_updater', { what: 'error', data: -1 })
  // the address of the package has run out meanwhile
  const renewed = { ...LATEST, packageUrl: 'https://p/2' }
  fakeBridge.onCloud(config.URL_UPDATE.get_product_info_other, () => ({ code: 200, data: renewed }))
  await press('重新下载')
  await expect.poll(shown).toContain('正在下载最新版本')
  await expect.poll(orders).toEqual(['app_updater', 'app_cancel', 'app_updater'])
  expect(fakeBridge.sentOn('CENTRE_MSG_REQUEST_CLIENT').at(-1)?.data).toMatchObject({ onLine: renewed })
  fakeBridge.raise('bridge:changed', { port: 46589 }) // the core has started anew, without the download
  await expect.poll(shown).toContain('下载失败')
  await press('稍后安装')
  expect(windowCalls().at(-1)).toBe('win-op-close')
})

test('a package that lies there is offered for installation; a missing one is offered anew', async () => {
  fakeBridge.raise('get_data', { name: 'appUpdater', softStatus: 3 })
  await expect.poll(shown).toContain('是否立即安装')
  await press('安装并重启')
  await expect.poll(shown).toContain('未检测到更新包，请先下载更新包再安装')
  await expect.poll(shown).toContain('是否立即下载')
  await userEvent.keyboard('{Escape}')
  expect([orders(), windowCalls()]).toEqual([[], ['win-op-close']])
})
