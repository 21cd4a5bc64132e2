import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { App } from 'vue'
import config from '../../../../base/config.ts'
import { startPage } from '../../../shared/start_page.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { checkVersion, softStatus } from '../window_state.ts'
import Update from './update.vue'

const LATEST = { packageVersion: '5.0.2.0', packageMinVersion: '5.0.0.0', packageMd5: 'abc', packageUrl: 'https://p' }
let app: App

beforeEach(() => {
  fakeBridge.reset()
  softStatus.value = 0
  fakeBridge.files.set('/program/platform/linux/version_linux.json', '{"ver":"5.0.1.0"}')
  fakeBridge.answer('bridge:readFileMd5', () => 'abc')
  fakeBridge.onCloud(config.URL_ABOUTUS.get_updateLog_info, () => ({ code: 200, info: LOG }))
})
afterEach(() => {
  app.unmount()
  document.body.replaceChildren()
})

const LOG = [
  { iosVersion: '5.0.1.0', publishDate: new Date(2026, 2, 7).getTime(), des: '<p>历史版本<img src="x"></p>' },
  { version: '5.0.0.9', publishDate: new Date(2026, 1, 1).getTime(), des: '<p>思维导图</p>' },
]

async function open(latest: object) {
  fakeBridge.onCloud(config.URL_UPDATE.get_product_info_other, () => ({ code: 200, data: latest }))
  document.body.appendChild(document.createElement('div')).id = 'app'
  app = startPage(Update)
  await vi.waitUntil(() => shown().includes('5.0.0.9'))
}
const shown = () => document.body.innerText
const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const orders = () => fakeBridge.sentOn('CENTRE_MSG_REQUEST_CLIENT')

test('the button leads from the offer over a failure to the installation', async () => {
  await open(LATEST)
  await expect.poll(shown).toContain('V5.0.2.0')
  await press('立即更新')
  expect(orders()).toEqual([{ event: 'app_updater', data: { onLine: LATEST, filePath: shell.pkgPath } }])
  fakeBridge.raiseCore('app_updater', { what: 'progress', data: { file_size: 3, file_downloaded: 1 } })
  await expect.poll(shown).toContain('33%')
  fakeBridge.raiseCore('app_updater', { what: 'error', data: -1 })
  await expect.poll(shown).toContain('点击重试')
  await press('下载失败')
  await expect.poll(() => orders().length).toBe(3)
  fakeBridge.raiseCore('app_updater', { what: 'success' })

  await press('安装并重启')
  await expect.poll(shown).toContain('未检测到更新包，请先下载更新包再安装')
  fakeBridge.files.set(shell.pkgPath, 'package')
  await press('安装并重启')
  expect(orders().map(({ event }) => event)).toEqual(['app_updater', 'app_cancel', 'app_updater', 'app_install'])
  expect(orders().at(-1)?.data).toEqual({ pkgPath: shell.pkgPath, isWin: true, onLine: LATEST })
})

test('the open page offers a version that a later check finds', async () => {
  await open({ ...LATEST, packageVersion: '5.0.1.0' })
  await expect.element(page.getByRole('button', { name: '暂无更新' })).toBeDisabled()
  fakeBridge.onCloud(config.URL_UPDATE.get_product_info_other, () => ({ code: 200, data: LATEST }))
  await checkVersion()
  await press('立即更新')
  expect(shown()).toContain('V5.0.2.0')
})

test('without a newer version there is nothing to press, and one entry of the log is open at a time', async () => {
  await open({ ...LATEST, packageVersion: '5.0.1.0' })
  await expect.element(page.getByRole('button', { name: '暂无更新' })).toBeDisabled()
  await page.getByText('5.0.1.0', { exact: true }).click()
  await expect.poll(shown).toMatch(/更新时间：2026年03月07日\s+历史版本/)
  await page.getByText('5.0.0.9').click()
  await expect.poll(shown).toContain('思维导图')
  expect(shown()).not.toContain('历史版本')
})
