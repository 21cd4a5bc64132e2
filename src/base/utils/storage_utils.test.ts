import { beforeEach, expect, test } from 'vitest'
import type { StorageArea } from '../page_storage.ts'
import storag from './storage_utils.ts'

const entries = new Map<string, string>()
const area: StorageArea = {
  getItem: (key) => entries.get(key) ?? null,
  setItem: (key, value) => void entries.set(key, value),
  removeItem: (key) => void entries.delete(key),
}
const seal = {
  protect: (text: string) => `#${btoa(text)}`,
  restore: (text: string) => (text[0] === '#' ? atob(text.slice(1)) : text),
}
Object.defineProperty(globalThis, 'localStorage', { value: area })
Object.defineProperty(globalThis, 'shell', { value: seal })

beforeEach(() => {
  entries.clear()
  entries.set('userInfo', '{"detail":{"userId":"u1"}}')
})

test('each user has settings, password digest and consents of their own', () => {
  storag.setRendererStorage('u1', { font: 1 })
  storag.setRendererStorage('7', { font: 2 })
  storag.setRendererStorage('u1', { font: 3 })
  storag.setStorageNotePwd('digest-1')
  storag.setMixAigcAgree('1.0')
  storag.setMixAigcAgree('1.0')
  expect(storag.getRendererStorage('u1')).toEqual({ font: 3 })
  expect(storag.getRendererStorage(7)).toEqual({})
  expect(entries.get('notePwd')).not.toContain('digest-1')
  expect(storag.getStorageNotePwd()).toBe('digest-1')
  expect(entries.get('mixAigcAgree')).toBe('["u1_1.0"]')

  entries.set('userInfo', '{"detail":{"userId":"u2"}}')
  expect([storag.getStorageNotePwd(), storag.getMixAigcAgree('1.0')]).toEqual([undefined, false])
  storag.setStorageNotePwd('digest-2')
  storag.removeStorageNotePwd()
  entries.set('userInfo', '{"detail":{"userId":"u1"}}')
  expect(storag.getStorageNotePwd()).toBe('digest-1')
})

test('a damaged entry counts as absent and is left alone, except consents', () => {
  for (const key of ['rendererInfo', 'notePwd', 'mixAigcAgree']) entries.set(key, '{broken')
  expect([storag.getRendererStorage('u1'), storag.getStorageNotePwd(), storag.getMixAigcAgree('1')]).toEqual([
    {},
    undefined,
    false,
  ])
  storag.setRendererStorage('u1', {})
  storag.setStorageNotePwd('d')
  storag.setMixAigcAgree('1')
  expect([entries.get('rendererInfo'), entries.get('notePwd'), entries.get('mixAigcAgree')]).toEqual([
    '{broken',
    '{broken',
    '["u1_1"]',
  ])
})

test('without a user nothing personal is stored', () => {
  entries.set('userInfo', 'x')
  storag.setStorageNotePwd('d')
  storag.setMixAigcAgree('1')
  expect(storag.getUserId()).toBe('')
  expect([...entries.keys()]).toEqual(['userInfo'])
})
