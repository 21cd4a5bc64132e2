import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { HostPlatform } from '../../../../base/env.ts'
import { removedThings } from '../../../notes/open/removed_things.ts'
import { closeMainWindow, folder, openMainWindow } from '../testing.ts'

vi.hoisted(() => {
  const platform: HostPlatform = { platform: 'win32', release: '10.0', mode: 'test', isMas: false, overrides: '' }
  Object.assign(globalThis, { strivoPlatform: platform })
})

beforeEach(() => openMainWindow([folder('0', '默认')], []))
afterEach(closeMainWindow)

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
