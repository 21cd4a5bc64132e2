import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { App } from 'vue'
import config from '../../../base/config.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { startPage } from '../../shared/start_page.ts'
import { userActions } from '../../shared/store/user_state.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'
import FeedbackList from './app.vue'

const { URL_SETTINGS } = config
const SERVICE = { fromUserId: 's', fromUserType: 2, fromUserName: '客服' }
let app: App
let talks: Record<string, object[]>
let isRefusing: boolean

beforeEach(async () => {
  fakeBridge.reset()
  await page.viewport(800, 600)
  userActions.asyncUpdateUser({ detail: { userId: 'u1', userName: '南枝' } })
  talks = { 2: [{ id: 1, ...SERVICE, msg: '<b>您好</b>\r\n请重试' }], 1: [] }
  isRefusing = false
  const report = (id: number) => ({ describe: `第${id}条反馈`, module: '同步', type: '产品故障' })
  const list = [2, 1].map((id) => ({ id, feedback: report(id), solvedName: '处理中', unReadCount: 1, createTime: 0 }))
  fakeBridge.onCloud(URL_SETTINGS.user_feedback_list, () => ({ code: 200, data: { list } }))
  fakeBridge.onCloud(URL_SETTINGS.user_feedback_detail, ({ feedbackId = '' }) => ({
    code: 200,
    data: { feedback: report(Number(feedbackId)), solvedName: '处理中', msgList: talks[feedbackId] },
  }))
  fakeBridge.onCloud(URL_SETTINGS.user_feedback_submitmsg, async ({ feedbackId = '', msg }) => {
    if (isRefusing) {
      await composeWord('三') // the user writes on meanwhile
      return { code: 500 }
    }
    talks[feedbackId]?.push({ id: 9, fromUserId: 'u1', fromUserType: 1, fromUserName: '南枝', msg })
    return { code: 200 }
  })
  document.body.appendChild(document.createElement('div')).id = 'app'
  app = startPage(FeedbackList)
  await vi.waitUntil(() => /<b>您好<\/b>\s+请重试/.test(shown()))
})
afterEach(() => {
  DoneMessage.close()
  app.unmount()
  document.body.replaceChildren()
})

const shown = () => document.body.innerText
const box = () => page.getByRole('textbox', { name: '回复' })
const unread = () => page.getByRole('img', { name: '有新回复' }).elements().length

test('a choice marks the replies as read, and the window hears of new ones by itself', async () => {
  expect(unread()).toBe(1)
  await page.getByText('第1条反馈').click()
  await expect.poll(unread).toBe(0)
  expect(fakeBridge.sentOn('notify_main')).toContainEqual({ event: 'update-feedback__number' })
  talks['1']?.push({ id: 2, ...SERVICE, msg: '已经修好了' })
  await expect.poll(shown).toContain('已经修好了')
})

test('a refused reply comes back into its box, and goes out with its line break', async () => {
  isRefusing = true
  await box().click()
  await userEvent.keyboard('  {Enter}')
  expect(fakeBridge.cloudCalls.filter(({ url }) => url === URL_SETTINGS.user_feedback_submitmsg)).toEqual([])
  await box().fill('')
  await userEvent.keyboard('第一行{Shift>}{Enter}{/Shift}第二行{Enter}')
  await expect.poll(shown).toContain('回复没有发出，请重试')
  await finishWord('三')
  await expect.element(box()).toHaveValue('第一行\n第二行\n三')
  isRefusing = false
  await page.getByRole('button', { name: '发送' }).click()
  await expect.element(box()).toHaveValue('')
  await expect.element(box()).toHaveFocus()
  await expect.poll(shown).toContain('第一行\n第二行\n三')
})

test('an account without reports is told so only once the cloud has said it', async () => {
  app.unmount()
  fakeBridge.onCloud(URL_SETTINGS.user_feedback_list, () => ({ code: 500 }))
  app = startPage(FeedbackList)
  await expect.poll(shown).toContain('反馈加载失败，正在重试')
  fakeBridge.onCloud(URL_SETTINGS.user_feedback_list, () => ({ code: 200 }))
  await expect.poll(shown).toContain('暂无反馈')
})
