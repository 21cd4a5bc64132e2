import 'element-plus/dist/index.css'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import rendererConfig from '../../base/config.ts'
import { closeMainWindow, openMainWindow, shownNotice } from '../pages/main/testing.ts'
import { mainRouter } from '../shared/main_router.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import '../shared/theme/tokens.css'
// Loaded beforehand: the note list's own start would overtake a navigation that waits for them.
import './schedule_page.vue'
import './calendar/calendar.vue'
import { shownItem } from './calendar/calendar_edits.ts'

const { deleteAccount, getAccountList, saveAccount } = rendererConfig.CALENDAR
const click = (name: string) => page.getByRole('button', { name, exact: true }).click()

async function openCalendar(): Promise<void> {
  await openMainWindow([], [{ noteId: 'n1', noteName: '桥', type: '10', createTime: 1 }])
  await expect.element(page.getByText('桥', { exact: true })).toBeVisible()
  fakeBridge.onCore('/schedule/getScheduleList', () => [])
  fakeBridge.onCore('/schedule/getScheduleDate', () => [])
  fakeBridge.onCore('/things/list', () => [])
  fakeBridge.onCore('/sync/syncSchedule', () => true as const)
}
afterEach(closeMainWindow)

test('a password for another calendar is shown once, and a refusal says so', async () => {
  await openCalendar()
  fakeBridge.onCloud(getAccountList, () => ({ code: 200, data: [{ id: 1, space: 'iPad', createTime: 43_200_000 }] }))
  fakeBridge.onCloud(saveAccount, () => ({ code: 500 }))
  await mainRouter.push('/layout/schedule/calendar')
  const open = async () => {
    await click('日历设置')
    await click('CalDAV配置')
    await expect.element(page.getByText(/^1970年01月01日/)).toBeVisible()
  }
  await open()
  await click('生成')
  await expect.poll(shownNotice).toBe('生成失败请重试')
  fakeBridge.onCloud(saveAccount, () => ({ code: 200, data: { username: 'u', password: 'geheim', url: 'https://c' } }))
  await click('生成')
  await expect.element(page.getByText('geheim')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByText('geheim')).not.toBeInTheDocument()
  await open()
  await expect.element(page.getByRole('button', { name: '生成', exact: true })).toBeVisible()
  expect(document.body.textContent).not.toContain('geheim')
  // its deletion gets no answer
  fakeBridge.onCloud(deleteAccount, () => ({ code: 500 }))
  await click('删除')
  await expect.poll(shownNotice).toBe('删除失败请重试')
  fakeBridge.onCloud(getAccountList, () => ({ code: 200, data: [] }))
  await click('删除')
  await expect.element(page.getByText(/^1970年01月01日/)).not.toBeInTheDocument()
})

test.each([
  ['leads to its end', () => click('完成')],
  [
    'closes by key after a click beside it',
    async () => {
      await userEvent.click(document.querySelector('.learning-step-dialog') as Element, { position: { x: 5, y: 5 } })
      await userEvent.keyboard('{Escape}')
    },
  ],
])('the guide %s, once', async (_how, end) => {
  await openCalendar()
  localStorage.removeItem('learningStudyV1')
  shownItem.value = { mode: 'schedule_edit', day: '2026-01-01' }
  await mainRouter.push('/layout/schedule/calendar')
  await expect.element(page.getByRole('button', { name: '保存' })).toBeVisible()
  expect(document.querySelector('.learning-step-dialog')).toBeNull() // it waits
  await userEvent.keyboard('{Escape}')
  await click('下一步')
  await click('下一步')
  await end()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(localStorage.getItem('learningStudyV1')).toBe('true')
})
