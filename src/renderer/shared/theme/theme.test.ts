import { afterAll, expect, test } from 'vitest'
import { cdp } from 'vitest/browser'
import '../theme/tokens.css'
import { isLinux } from '../../../base/env.ts'
import { setMainHeaderHeight } from './theme.ts'

interface Emulation {
  send(method: 'Emulation.setEmulatedMedia', settings: object): Promise<unknown>
}

const browser = cdp() as unknown as Emulation
const prefer = async (value: string) =>
  browser.send('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value }] })

afterAll(async () => prefer(''))

function look(selector: string): { filter: string; background: string } {
  const element = document.querySelector(selector)
  if (!element) throw new Error(selector)
  const { filter, backgroundColor } = getComputedStyle(element)
  return { filter, background: backgroundColor }
}

test('the page follows the preferred scheme at once: handwriting is inverted, papers stay as they are', async () => {
  document.body.innerHTML = `
    <div class="read-images"></div>
    <div class="fusion-note-page-container"><div class="background-layer"><div class="bg-render bg-1"></div></div></div>`
  await prefer('light')
  await expect.poll(() => look('body').background).toBe('rgb(255, 255, 255)')
  await prefer('dark')
  await expect.poll(() => look('body').background).toBe('rgb(17, 20, 24)')
  await expect.poll(() => look('.read-images').filter).toBe('invert(1) hue-rotate(180deg)')
  expect(look('.bg-render').filter).toBe('none')
  await prefer('light')
  await expect
    .poll(() => [look('body').background, look('.read-images').filter])
    .toEqual(['rgb(255, 255, 255)', 'none'])
})

test('the root element tells the platform and the height of the title bar', () => {
  const root = document.documentElement
  expect(isLinux).toBe(true)
  expect([...root.classList].filter((name) => name.startsWith('jmq-platform'))).toEqual(['jmq-platform-linux'])
  setMainHeaderHeight(false)
  expect(root.style.getPropertyValue('--main-header-height')).toBe('32px')
})
