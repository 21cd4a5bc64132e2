import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { App, Component } from 'vue'
import config from '../../../base/config.ts'
import type { UploadRequest } from '../../../base/transfer.ts'
import FeedbackWindow from '../../pages/feedback/app.vue'
import FeedbackPage from '../../pages/personal-center/feedback.vue'
import { DoneMessage } from '../../shared/reset_message.ts'
import { startPage } from '../../shared/start_page.ts'
import { userActions } from '../../shared/store/user_state.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'

const { URL_COMMON, URL_SETTINGS } = config
const DESCRIPTION = '翻页以后墨迹断了一截'
let app: App | undefined
let reports: Record<string, unknown>[]
let packed: string[]

beforeEach(async () => {
  fakeBridge.reset()
  await page.viewport(642, 600)
  userActions.asyncUpdateUser({ detail: { userId: 'u1' } })
  localStorage.setItem('version', '{"ver":"5.0.1.0"}')
  reports = []
  packed = []
  fakeBridge.onCloud(URL_SETTINGS.user_feedback, ({ feedback, platform }) => {
    reports.push(JSON.parse(feedback ?? '') as Record<string, unknown>)
    return { code: platform === 'strivo_pc' ? 200 : 500 }
  })
  fakeBridge.onCloud(URL_COMMON.get_upload_url, () => ({ code: 200, data: { url: 'https://objects.example/a' } }))
  fakeBridge.answer('bridge:yazlzip', (paths, target) => {
    packed = paths
    fakeBridge.files.set(target, 'zip')
    return ''
  })
})
afterEach(() => {
  DoneMessage.close()
  app?.unmount()
  document.body.replaceChildren()
})

function open(form: Component) {
  document.body.appendChild(document.createElement('div')).id = 'app'
  app = startPage(form)
}
const shown = () => document.body.innerText
const press = (name: string) => page.getByRole('button', { name }).click()
async function choose(placeholder: string, label: string) {
  await page.getByText(placeholder).click()
  await page.getByRole('option', { name: label, exact: true }).click()
}
async function fill({ describe = DESCRIPTION, address = 'nan@example.com' } = {}) {
  await choose('请选择功能模块', '写作笔记')
  await choose('请选择反馈类型', '产品故障')
  await page.getByPlaceholder('简要描述你的问题').fill(describe)
  await page.getByPlaceholder('请输入邮箱或手机号').fill(address)
}
const upload = async () =>
  (await vi.waitUntil(() => fakeBridge.sentOn('CENTRE_MSG_REQUEST_CLIENT').at(-1))).data as UploadRequest

test('the window sends every log with the report, and only its own upload counts', async () => {
  for (const name of ['note.log', 'APP.LOG', 'log.zip', 'crash/a.log'])
    fakeBridge.files.set(`/app/strivo/log/${name}`, '')
  fakeBridge.files.set(shell.updaterInstallLogPath, '')
  open(FeedbackWindow)
  await fill({ address: '😀' })
  await press('提交')
  const request = await upload()
  expect(packed).toEqual(['/app/strivo/log/APP.LOG', '/app/strivo/log/note.log', shell.updaterInstallLogPath])
  expect(request).toMatchObject({ filepath: shell.zipLogPath, size: 3, uploadType: 92 })
  expect(request.objectName).toMatch(/^[0-9a-f]{32}\.zip$/)
  fakeBridge.raiseCore('upload_progress', { what: 'success', data: { ...request, id: '1', dbid: 'another window' } })
  fakeBridge.raiseCore('upload_progress', { what: 'success', data: { ...request, id: '2' } })
  await expect.poll(shown).toContain('提交成功')
  expect(reports).toEqual([
    {
      userId: 'u1',
      app_version: '5.0.1.0',
      module: '写作笔记',
      objectName: request.objectName,
      describe: DESCRIPTION,
      address: '😀',
      logName: request.objectName,
      ConfirmLoading: true,
      type: '产品故障',
    },
  ])
  await vi.waitUntil(() => fakeBridge.sent.some(({ channel }) => channel === 'win-op-close'))
})

test('the page sends no logs when the user wants none, and is empty again afterwards', async () => {
  open(FeedbackPage)
  await fill()
  await page.getByText('发送日志文件以便解决问题').click()
  await press('提交')
  await expect.poll(shown).toContain('请选择功能模块')
  expect(reports).toMatchObject([{ objectName: '', logName: '' }])
  expect(packed).toEqual([])
})

test.each([
  [{ describe: '九个字的描述还差一' }, '问题描述字数限制最低10个字'],
  [{ address: '' }, '请输入邮箱或手机号'],
  [{ address: '☎ 138' }, '联系方式不能包含表情符号'],
])('the page refuses %o', async (fields, message) => {
  open(FeedbackPage)
  await fill(fields)
  await press('提交')
  await expect.poll(() => document.querySelector('.el-message')?.textContent).toContain(message)
  expect(reports).toEqual([])
})

test.each<[string, () => void, string]>([
  [
    'packed',
    () => fakeBridge.answer('bridge:yazlzip', () => Promise.reject(new Error('ENOSPC'))),
    '问题反馈日志压缩失败',
  ],
  ['sent anywhere', () => fakeBridge.onCloud(URL_COMMON.get_upload_url, () => ({ code: 500 })), '问题反馈日志上传失败'],
])('logs that cannot be %s leave the form as it is', async (_case, breakIt, message) => {
  breakIt()
  open(FeedbackWindow)
  await fill()
  await press('提交')
  await expect.poll(shown).toContain(message)
  await expect.element(page.getByRole('button', { name: '提交' })).toBeEnabled()
  await expect.element(page.getByPlaceholder('简要描述你的问题')).toHaveValue(DESCRIPTION)
  expect(reports).toEqual([])
})
