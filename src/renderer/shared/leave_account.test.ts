import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { RELAY_CHANNEL } from '../../base/ipc/envelope.ts'
import { asDriveUpload } from './drive_uploads.ts'
import { leaveAccount } from './leave_account.ts'
import { bindSyncModuleAction, SYNC_MODULE } from './sync/sync_registry.ts'
import { fakeBridge } from './testing/fake_bridge.ts'

test.each([
  ['something has not reached the cloud, after it was tried', () => true],
  ['the core does not say so', () => Promise.reject(new Error('no core'))],
  ['it does not say so of documents', () => false],
])('who signs out is told at once, and asked when %s', async (_case, answer) => {
  fakeBridge.onCore('/sync/hasUnsentChanges', answer)
  fakeBridge.onCore('/sync/getUnsentDocuments', () => new Promise<never>(() => {})) // nor does a core that hangs
  onTestFinished(() => fakeBridge.onCore('/sync/getUnsentDocuments', () => []))
  const left = leaveAccount()
  await expect.poll(() => document.body.textContent).toContain('正在退出登录')
  await expect.poll(() => fakeBridge.coreCalls.length).toBeGreaterThan(1)
  fakeBridge.raiseCore('sync_error', { event: 'all', source: 'manual', msg: '' })
  await page.getByRole('button', { name: '取消' }).click()
  await left
  expect(fakeBridge.sentOn('logout')).toEqual([])
})

test('who signs out is asked while a file is on its way to the cloud drive', async () => {
  fakeBridge.onCore('/sync/hasUnsentChanges', () => false)
  const upload = Promise.withResolvers<void>()
  const uploaded = asDriveUpload(() => upload.promise)
  const left = leaveAccount()
  await expect.poll(() => document.body.textContent).toContain('还有文件正在上传到云盘')
  // notes that stay on top would cover the question
  const places = () =>
    fakeBridge.sent.map(({ channel }) => channel).filter((channel) => /^win-op-(?:un)?top$/.test(channel))
  expect(places().at(-1)).toBe('win-op-top')
  await page.getByRole('button', { name: '取消' }).click()
  await left
  expect(places().at(-1)).toBe('win-op-untop')
  upload.resolve()
  await uploaded
  expect(fakeBridge.sentOn('logout')).toEqual([])
})

test('who signs out hears which documents are newer here than in the cloud', async () => {
  fakeBridge.onCore('/sync/hasUnsentChanges', () => false)
  fakeBridge.onCore('/sync/getUnsentDocuments', () => ['纸样.docx'])
  onTestFinished(() => fakeBridge.onCore('/sync/getUnsentDocuments', () => []))
  const left = leaveAccount()
  await expect.poll(() => document.body.textContent).toContain('纸样.docx')
  await page.getByRole('button', { name: '取消' }).click()
  await left
  expect(fakeBridge.sentOn('logout')).toEqual([])
})

test('who cannot store his last words, and would rather stay, stays signed in', async () => {
  fakeBridge.onCore('/sync/hasUnsentChanges', () => false)
  fakeBridge.answer('may-log-out', () => false)
  onTestFinished(() => fakeBridge.answer('may-log-out', () => true))
  await leaveAccount()
  await expect.poll(() => document.querySelector('.el-message')).toBeNull()
  expect(fakeBridge.sentOn('logout')).toEqual([])
})

test('words in other windows are stored before the core says whether all is sent, and asked about only once', async () => {
  const steps: string[] = []
  fakeBridge.answer('may-log-out', () => steps.push('stored') > 0)
  onTestFinished(() => fakeBridge.answer('may-log-out', () => true))
  fakeBridge.onCore('/sync/hasUnsentChanges', () => steps.push('asked') < 0)
  await leaveAccount()
  expect(steps).toEqual(['stored', 'asked'])
})

test('who signs out during a sync is not asked about what the next one sends, although that one fails', async () => {
  let isStored = false
  bindSyncModuleAction(SYNC_MODULE.OPEN_NOTE, async () => void (isStored = true))
  // what the core does with requests during a run
  const isFollowed = (message: unknown) => JSON.stringify(message).includes('"source":"manual"')
  let looks = 0
  fakeBridge.onCore('/sync/hasUnsentChanges', () => {
    if (!isFollowed(fakeBridge.sentOn(RELAY_CHANNEL.REQUEST))) return isStored
    looks += 1
    if (looks === 1) fakeBridge.raiseCore('sync_error', { event: 'all', source: 'silent', msg: '' })
    return looks < 4
  })
  await leaveAccount()
  expect(looks).toBe(4)
  expect(fakeBridge.sentOn('logout')).toHaveLength(1)
})
