import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import config from '../../../base/config.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { focusFieldsOfNewDialogs } from '../../shared/field_focus.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { openNotePasswordDialog } from './open_note_password_dialog.ts'
import type { PasswordDialogType } from './password_kinds.ts'

focusFieldsOfNewDialogs()
const { NOTE_PWD } = config
const digest = (text: string) => shell.md5Encrypt(text)

beforeEach(() => {
  fakeBridge.reset()
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u1', loginMobile: '13800138000' } }))
  localStorage.setItem('notePwd', JSON.stringify({ u1: digest('Abcd'), u2: 'other' }))
})
afterEach(() => button('取消')?.click())

const button = (text: string) =>
  [...document.querySelectorAll<HTMLButtonElement>('.note-password button')].find(
    (one) => one.textContent?.trim() === text,
  )
const errors = () => [...document.querySelectorAll('.el-form-item__error')].map((one) => one.textContent?.trim())

function open(type: PasswordDialogType) {
  const results: boolean[] = []
  openNotePasswordDialog({ type, title: type, onResult: (isAccepted) => results.push(isAccepted) })
  return results
}

async function submit(...texts: string[]) {
  await vi.waitFor(() => expect(button('确定')).toBeDefined())
  const fields = document.querySelectorAll<HTMLInputElement>('.note-password input')
  texts.forEach((text, place) => {
    const field = fields[place]
    if (!field) throw new Error(`no field for ${text}`)
    field.value = text
    field.dispatchEvent(new Event('input', { bubbles: true }))
  })
  button('确定')?.click()
}

test('the first field has the keyboard from the start, and no complaint', async () => {
  open('Verify')
  await vi.waitFor(() => expect(document.activeElement?.tagName).toBe('INPUT'))
  await userEvent.keyboard('Abcd')
  expect(document.querySelector<HTMLInputElement>('.note-password input')?.value).toBe('Abcd')
  expect(errors()).toEqual([])
})

test('the exact password opens, nothing else does, and the cloud is not asked', async () => {
  const results = open('Verify')
  await submit('abcd')
  await vi.waitFor(() => expect(errors()).toEqual(['密码错误']))
  await submit('Abcd')
  await vi.waitFor(() => expect(document.querySelector('.note-password')).toBeNull())
  expect(results).toEqual([false, true])
  expect(fakeBridge.cloudCalls).toEqual([])
})

test.each([
  ['too short', ['abc', 'abc'], '密码长度4-20字符'],
  ['two different ones', ['abcd', 'abce'], '两次输入密码不一致!'],
])('%s: nothing is sent', async (_case, texts, message) => {
  const results = open('Set')
  await submit(...texts)
  await vi.waitFor(() => expect(errors()).toEqual([message]))
  expect([results, fakeBridge.cloudCalls]).toEqual([[], []])
})

test('who has forgotten the password has confirmed nothing', async () => {
  const onConfirm = vi.fn<() => void>()
  openNotePasswordDialog({ type: 'Verify', title: '取消笔记阅读密码', onConfirm })
  await vi.waitFor(() => expect(button('忘记密码?')).toBeDefined())
  button('忘记密码?')?.click()
  await vi.waitFor(() => expect(document.querySelector('.forget-pwd')).not.toBeNull())
  expect(onConfirm).not.toHaveBeenCalled()
})

test.each([
  ['takes it then', { code: 200 }],
  ['has it already', { code: 500, message: '密码错误' }],
])('a new password that got no answer can be sent again, and the cloud %s', async (_case, answer) => {
  fakeBridge.onCloud(NOTE_PWD.updateNoteReadPwd, () => new Response('', { status: 503 }))
  const results = open('Update')
  await submit('Abcd', 'efgh', 'efgh')
  await vi.waitFor(() => expect(results).toEqual([false]))
  await vi.waitFor(() => expect(button('取消')?.disabled).toBe(false))
  expect(storag.getStorageNotePwd()).toBe(digest('Abcd'))
  fakeBridge.onCloud(NOTE_PWD.updateNoteReadPwd, () => answer)
  fakeBridge.onCloud(NOTE_PWD.getNoteReadPwd, () => ({ code: 200, data: { readPwd: digest('efgh') } }))
  await submit()
  await vi.waitFor(() => expect(storag.getStorageNotePwd()).toBe(digest('efgh')))
  expect(localStorage.getItem('notePwd')).not.toContain(digest('efgh'))
})

test('a wrong code stands under its field', async () => {
  fakeBridge.onCloud(NOTE_PWD.findNoteReadPwd, ({ code }) => ({ code: code === '123456' ? 200 : 700001 }))
  const results = open('Forget')
  await submit('000000', 'efgh', 'efgh')
  await vi.waitFor(() => expect(errors()).toEqual(['验证码错误']))
  await submit('123456')
  await vi.waitFor(() => expect(results).toEqual([false, true]))
  expect(fakeBridge.cloudCalls[1]?.fields).toMatchObject({ mobile: '13800138000', readPwd: digest('efgh') })
})

test.each([
  ['who deletes', 200],
  ['who deletes again, after a lost answer,', 500],
])("%s the password forgets this user's alone and tells the note list", async (_case, code) => {
  fakeBridge.onCloud(NOTE_PWD.deleteNoteReadPwd, () => ({ code }))
  fakeBridge.onCloud(NOTE_PWD.getNoteReadPwd, () => ({ code: 601 }))
  open('Delete')
  await submit('Abcd')
  await vi.waitFor(() => expect(fakeBridge.sentOn('notify_main')).toEqual([{ event: 'remove-note_pwd' }]))
  await vi.waitFor(() => expect(storag.getStorageNotePwd()).toBeUndefined())
  expect(localStorage.getItem('notePwd')).toContain('u2')
})
