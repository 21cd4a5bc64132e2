/*
 * Opens the main window on a platform declared as Windows 10 and measures it in a real page. The
 * layout has to start at the very top without window buttons of its own, move down while a
 * question is asked and come back once it is answered. A second case compares rectangles to show
 * that a notice overlaps no button.
 */
import 'element-plus/dist/index.css'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { h } from 'vue'
import type { HostPlatform } from '../../../../base/env.ts'
import { removedThings } from '../../../notes/open/removed_things.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import '../../../shared/theme/tokens.css'
import { closeMainWindow, folder, openMainWindow } from '../testing.ts'

// Hoisted above the imports, so that modules which look at the platform while they load already
// find it.
vi.hoisted(() => {
  const platform: HostPlatform = { platform: 'win32', release: '10.0', mode: 'test', isMas: false, overrides: '' }
  Object.assign(globalThis, { strivoPlatform: platform })
})

beforeEach(() => openMainWindow([folder('0', '默认')], []))
afterEach(() => {
  DoneMessage.close()
  closeMainWindow()
})

/**
 * Gives undefined while the element is absent, so polling for 0 also waits until the layout is
 * there.
 */
const top = (selector: string) => document.querySelector(selector)?.getBoundingClientRect().top

test('below a title bar of the system the window has none of its own, but room for a question', async () => {
  await expect.poll(() => top('.main-layout')).toBe(0)
  expect(document.querySelector('.win-buttons')).toBeNull()
  removedThings.value = ['t1']
  const question = page.getByRole('status').filter({ hasText: '1 个待办' })
  await expect.element(question).toBeVisible()
  const { bottom } = question.element().getBoundingClientRect()
  expect(top('.main-layout')).toBeGreaterThanOrEqual(bottom)
  await page.getByRole('button', { name: '留着' }).click()
  await expect.poll(() => top('.main-layout')).toBe(0)
})

test('a notice covers no control', async () => {
  // Without waiting for the buttons, the list of covered ones would be empty for the wrong reason.
  await expect.element(page.getByRole('button', { name: '笔记' }).last()).toBeVisible()
  DoneMessage.success({ message: h('div', ['部分笔记没有导出，请检查网络连接后', h('b', '再试一次')]) })
  const notice = await vi.waitUntil(() => document.querySelector('.el-message'))
  const { left, right, top, bottom } = notice.getBoundingClientRect()
  const covered = [...document.querySelectorAll('button')].filter((button) => {
    const place = button.getBoundingClientRect()
    return place.left < right && place.right > left && place.top < bottom && place.bottom > top
  })
  expect(covered.map(({ textContent }) => textContent)).toEqual([])
})
