import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { copyAgainByDay } from './copy_by_day.ts'

vi.mock('../../shared/theme/night.ts', () => ({ isNight: { value: true } }))

test('what is copied from an answer by night has the colours of the day', async () => {
  const root = document.documentElement
  root.style.colorScheme = 'dark'
  document.body.innerHTML = '<div class="answer"><p>明天上午</p></div>'
  getSelection()?.selectAllChildren(document.querySelector('p') ?? document.body)
  const schemes: string[] = []
  addEventListener('copy', () => {
    schemes.push(getComputedStyle(root).colorScheme)
    copyAgainByDay()
  })
  await userEvent.keyboard('{Control>}c{/Control}')
  await expect.poll(() => schemes).toEqual(['dark', 'light'])
  expect(getComputedStyle(root).colorScheme).not.toBe('light')
})
