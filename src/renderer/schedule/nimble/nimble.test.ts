import 'element-plus/dist/index.css'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { LAST_SAVE_EVENT } from '../../../base/last_save.ts'
import type { NimbleRecord } from '../../../base/model/nimble_model.ts'
import { closeMainWindow, openMainWindow, shownNotice } from '../../pages/main/testing.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord } from '../../shared/testing/input_method.ts'
import '../../shared/theme/tokens.css'
import './nimble.vue'
import { nimbleDataStatus } from './nimble_state.ts'
import '../schedule_page.vue'

const DAY_MS = 86_400_000
const star = (content: string, daysAgo: number, starFlag = false) =>
  ({ localId: content, noteId: 'n1', content, updateTime: Date.now() - daysAgo * DAY_MS, starFlag }) as NimbleRecord
const lines = () =>
  [...document.querySelectorAll('.nimble :is(.group-head, .line-item)')].map((line) => line.textContent.trim())

afterEach(closeMainWindow)

test('stars stand by day; one that the core does not let go stays where it was', async () => {
  await openMainWindow([], [{ noteId: 'n1', noteName: '桥', type: '10', createTime: 1 }])
  await expect.element(page.getByText('桥', { exact: true })).toBeVisible()
  let stars = [star('老的', 40, true), star('昨天记的', 1), star('', 0), star('今天记的', 0)]
  fakeBridge.onCore('/nimble/list', ({ days }) => (Number(days) ? stars.slice(0, 2) : stars))
  fakeBridge.onCore('/nimble/setIsTop', () => ({ code: 500, msg: '磁盘已满' }) as never)
  const update = ({ localId, content }: { localId: string; content: string }) => {
    stars = stars.map((one) => (one.localId === localId ? { ...one, content } : one))
    return undefined
  }
  await mainRouter.push('/layout/schedule/nimble')
  const byDay = ['持续关注1', '老的', '今天1', '今天记的', '昨天1', '昨天记的']
  await expect.poll(lines).toEqual(byDay)
  await page.getByTitle('取消持续关注').click()
  await vi.waitFor(() => expect(shownNotice()).toBe('磁盘已满'))
  await expect.poll(lines).toEqual(byDay)
  const { promise: hangs, resolve } = Promise.withResolvers<void>()
  fakeBridge.onCore('/nimble/update', (params) => hangs.then(() => update(params)))
  const kept = () => [...fakeBridge.keptDrafts.values()].flat()
  await page.getByText('今天记的').click()
  await userEvent.keyboard('，改了')
  const draft = { type: 'star-words', content: { name: '今天记的，改了', former: ['今天记的'] } }
  await expect.poll(kept).toMatchObject([draft])
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('今天记的，改了')).toBeVisible()
  expect(kept()).toMatchObject([draft])
  resolve()
  await expect.poll(kept).toEqual([])
  await page.getByText('昨天记的').click()
  await composeWord('吗')
  const saves: Promise<unknown>[] = []
  window.dispatchEvent(new CustomEvent(LAST_SAVE_EVENT, { detail: saves }))
  await Promise.all(saves)
  expect(stars.map(({ content }) => content)).toContain('昨天记的吗')
  fakeBridge.onCore('/nimble/update', () => ({ code: 500, msg: '此笔记已加密' }))
  await page.getByText('昨天记的吗').click()
  await userEvent.keyboard('？')
  saves.length = 0
  window.dispatchEvent(new CustomEvent(LAST_SAVE_EVENT, { detail: saves }))
  expect(await Promise.all(saves)).toContain(false)
  await page.getByRole('button', { name: '最近七天' }).click()
  await expect.poll(lines).toEqual(['持续关注1', '老的', '昨天1', '昨天记的吗'])
})

test('what others change of stars is shown, but not under a star that somebody is editing, nor taken back', async () => {
  await openMainWindow([], [])
  let stars = [star('老的', 2, true), star('昨天记的', 1)]
  const sent: string[] = []
  fakeBridge.onCore('/nimble/list', () => stars)
  fakeBridge.onCore('/nimble/update', ({ content }) => void sent.push(content))
  const changeElsewhere = (localId: string, content: string) => {
    stars = stars.map((one) => (one.localId === localId ? { ...one, content, updateTime: Date.now() } : one))
    fakeBridge.raiseCore('sync_done', { msg: '', event: 'notes', source: 'silent' })
    return vi.waitFor(() => expect(nimbleDataStatus.nimbleList).toEqual(stars))
  }
  await mainRouter.push('/layout/schedule/nimble')
  await page.getByText('昨天记的').click()
  const field = page.getByPlaceholder('输入内容').element()
  await changeElsewhere('昨天记的', '别处写的')
  expect(document.activeElement).toBe(field)
  await userEvent.keyboard('{Enter}')
  await expect.poll(lines).toEqual(['持续关注1', '老的', '今天1', '别处写的'])
  expect(sent).toEqual([])
})
