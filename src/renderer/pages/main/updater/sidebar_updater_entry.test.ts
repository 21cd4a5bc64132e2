import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { App } from 'vue'
import config from '../../../../base/config.ts'
import type { SilentUpdaterState } from '../../../../base/page_records.ts'
import { startPage } from '../../../shared/start_page.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import Entry from './sidebar_updater_entry.vue'

const READY: SilentUpdaterState = {
  enabled: true,
  status: 'downloaded',
  currentVersion: '5.0.1.0',
  targetVersion: 'v5.0.2.0',
}
const VERSIONS = { from_version: '5.0.1.0', target_version: 'v5.0.2.0' }
let app: App
let onEvent: ReturnType<typeof vi.fn<(event: string, fields?: unknown) => void>>

beforeEach(() => {
  fakeBridge.reset()
  onEvent = vi.fn<(event: string, fields?: unknown) => void>()
  globalThis.VexoCollector = { onEvent }
  fakeBridge.onCloud(config.URL_ABOUTUS.get_pc_last_update_info, ({ appId, version }) => ({
    code: 200,
    data: { versionName: ` ${version} `, des: `<p>1、${appId}</p><p>- 重复日程</p><p>2、书架</p>` },
  }))
})
afterEach(() => {
  app.unmount()
  globalThis.VexoCollector = undefined
  document.body.replaceChildren()
})

function open(state: SilentUpdaterState & { installedVersion?: typeof VERSIONS }) {
  fakeBridge.answer('silent-updater-get-state', () => state)
  document.body.appendChild(document.createElement('div')).id = 'app'
  app = startPage(Entry)
}
const change = (state: Partial<SilentUpdaterState>) =>
  fakeBridge.raise('silent_updater', { event: '', state: { ...READY, ...state } })
const shown = () => document.body.innerText
const entry = () => page.getByRole('button', { name: '新版本' })

test('the panel tells what the new version brings; its button installs, and may fail', async () => {
  open({ ...READY, installedVersion: VERSIONS })
  fakeBridge.answer('silent-updater-install-now', () => ({ ok: false, state: { ...READY, status: 'error' } }))
  await entry().hover()
  await expect.poll(shown).toMatch(/V5\.0\.2\.0 已准备好.*1、jmq-PC\s+重复日程\s+2、书架/s)
  await page.getByRole('button', { name: '立即重启' }).click()
  await vi.waitUntil(() => onEvent.mock.calls.length === 3)
  expect(onEvent.mock.calls).toEqual([
    ['app_update_success', VERSIONS],
    ['app_update_click', VERSIONS],
    ['app_update_fail', { ...VERSIONS, fail_stage: 'install', fail_reason: 'install_error' }],
  ])
  await expect.element(entry()).not.toBeInTheDocument()
  change({})
  await expect.element(entry()).toBeVisible()
})

test('whoever keeps the program running after all can install later', async () => {
  open(READY)
  fakeBridge.answer('silent-updater-install-now', () => ({ ok: true, state: READY }))
  await entry().hover()
  await page.getByRole('button', { name: '立即重启' }).click()
  await expect.element(entry()).not.toBeInTheDocument()
  fakeBridge.raise('silent_updater', { event: 'downloaded', state: READY })
  await expect.element(entry()).toBeVisible()
})

test.each([
  ['checking', 'check'],
  ['available', 'download'],
  ['downloading', 'download'],
  ['preparing', 'install'],
] as const)('a failure while "%s" is reported once', async (status, stage) => {
  open({ ...READY, status })
  await vi.waitUntil(() => app)
  change({ status })
  change({ status: 'error' })
  change({ status: 'error' })
  const fields = { ...VERSIONS, fail_stage: stage, fail_reason: `${stage}_error` }
  expect(onEvent.mock.calls).toEqual([['app_update_fail', fields]])
})
