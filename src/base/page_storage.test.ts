import { expect, test } from 'vitest'
import { PROTECTED_PREFIX, pageStorage } from './page_storage.ts'

/** As in a browser, the entries are the storage's own members. */
const area: Record<string, string> = Object.create({
  getItem: (key: string) => area[key] ?? null,
  setItem: (key: string, value: string) => void (area[key] = value),
  removeItem: (key: string) => delete area[key],
}) as Record<string, string>
const seal = {
  protect: (text: string) => PROTECTED_PREFIX + btoa(text),
  restore: (text: string) => (text.startsWith(PROTECTED_PREFIX) ? atob(text.slice(PROTECTED_PREFIX.length)) : text),
}
Object.defineProperty(globalThis, 'localStorage', { value: area })
Object.defineProperty(globalThis, 'shell', { value: seal })

test('after a logout no word of the user can be read, and his next login finds them all', () => {
  pageStorage.setJson('unsaved_drafts_u1', ['hushed'])
  pageStorage.setText('unsent_question_u1', 'hushed')
  pageStorage.setJson('lowdbu1', { list: ['hushed'] })
  pageStorage.setText('version', '1')

  for (const _logout of [1, 2]) pageStorage.protectTexts()
  expect(JSON.stringify(area)).not.toContain('hushed')
  expect(area['version']).toBe('1')
  expect(pageStorage.getText('unsent_question_u1')).toBe('hushed')
  expect([pageStorage.getJson('unsaved_drafts_u1'), pageStorage.getJson('lowdbu1')]).toEqual([
    ['hushed'],
    { list: ['hushed'] },
  ])
})
