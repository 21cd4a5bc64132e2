import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { NoteHistoryCaptureCoordinator } from './capture_coordinator.ts'

const MINUTE = 60_000
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function open() {
  const page = { text: 'a', refuses: false, versions: [] as string[] }
  const coordinator = new NoteHistoryCaptureCoordinator<string>({
    isDirty: () => false,
    getPayload: () => page.text,
    submitCapture: async (reason, payload) => !page.refuses && page.versions.push(`${reason} ${payload}`) > 0,
  })
  coordinator.setInitialBaseline(() => 'a')
  const type = (text: string) => {
    page.text += text
    coordinator.markContentChanged()
  }
  return { page, coordinator, type }
}

test('a version follows a pause of two minutes, or ten minutes of writing', async () => {
  const { page, type } = open()
  type('b')
  await vi.advanceTimersByTimeAsync(2 * MINUTE - 1)
  expect(page.versions).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  for (let minute = 0; minute < 10; minute++) {
    type(String(minute))
    await vi.advanceTimersByTimeAsync(MINUTE)
  }
  expect(page.versions).toEqual(['switch a', 'timer ab', 'timer ab0123456789'])
})

test('no change makes no version; a refusal and a change during a capture are made up for, in order', async () => {
  const { page, coordinator, type } = open()
  type('')
  expect(await coordinator.capture('switch')).toBe(false)
  type('b')
  page.refuses = true
  expect(await coordinator.capture('manual')).toBe(false)
  page.refuses = false
  const first = coordinator.capture('manual')
  type('c')
  await Promise.all([first, coordinator.capture('switch')])
  expect(await coordinator.capture('switch')).toBe(false)
  expect(page.versions).toEqual(['switch a', 'manual ab', 'switch abc'])
})

test('a text that vanished comes between the one that was found and the one that is left', async () => {
  const { page, coordinator, type } = open()
  type('bcd')
  const former = coordinator.captureFormer(page.text)
  page.text = 'x'
  coordinator.markContentChanged()
  await Promise.all([former, coordinator.capture('switch')])
  expect(page.versions).toEqual(['switch a', 'timer abcd', 'switch x'])
})
