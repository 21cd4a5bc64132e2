import { ElDropdown, ElDropdownItem, ElDropdownMenu } from 'element-plus'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createApp, h } from 'vue'
import { returnToTextAfterDialogs } from './dialog_return.ts'
import { confirmDeletion } from './dialogs/confirm_deletion.ts'
import { focusFieldsOfNewDialogs } from './field_focus.ts'

focusFieldsOfNewDialogs()
returnToTextAfterDialogs()

const QUESTION = { title: '清空', question: '确定要清空吗？', action: '清空', refusal: '继续写', isForGood: true }
let text: HTMLElement
let answers: boolean[]
const ask = async () => answers.push(await confirmDeletion(QUESTION))

beforeEach(() => {
  answers = []
  const [frame, button] = [document.createElement('iframe'), document.createElement('button')]
  button.textContent = '菜单'
  button.addEventListener('click', () => void ask())
  document.body.append(frame, button)
  text = frame.contentDocument?.body ?? frame
  text.contentEditable = 'true'
  text.innerHTML = '<p>桥上的人</p>'
  text.focus()
  text.ownerDocument.getSelection()?.collapse(text.querySelector('p')?.firstChild ?? null, 1)
})
afterEach(() => document.body.replaceChildren())

const refuse = () => page.getByRole('button', { name: '继续写' })

test.each([
  ['a press on a button, and another one that refuses', () => page.getByText('菜单').click(), () => refuse().click()],
  ['a question that comes while somebody writes, and Enter', () => void ask(), () => userEvent.keyboard('{Enter}')],
  ['a press on a button, and Escape', () => page.getByText('菜单').click(), () => userEvent.keyboard('{Escape}')],
])('the cursor is back in the text after %s', async (_case, open, close) => {
  await open()
  await expect.element(refuse()).toHaveFocus()
  await close()
  await expect.poll(() => answers).toEqual([false])
  await userEvent.keyboard('头')
  expect(text.textContent).toBe('桥头上的人')
})

test('what takes a while shows in its dialog, which cannot be left meanwhile', async () => {
  const work = Promise.withResolvers<void>()
  const answer = confirmDeletion({ ...QUESTION, act: () => work.promise })
  const button = page.getByRole('button', { name: '清空' })
  await button.click()
  await expect.element(button).toHaveClass('is-loading')
  await userEvent.keyboard('{Escape}')
  await expect.element(button).toBeVisible()
  work.resolve()
  expect(await answer).toBe(true)
  await expect.element(button).not.toBeInTheDocument()
})

test('the cursor is back in the text after Escape has closed a menu', async () => {
  const lines = () => h(ElDropdownMenu, () => h(ElDropdownItem, () => '第一项'))
  const menu = () => h(ElDropdown, { trigger: 'click' }, { default: () => h('button', '更多'), dropdown: lines })
  const app = createApp(menu)
  app.mount(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())
  await page.getByText('更多').click()
  const line = page.getByText('第一项')
  await expect.poll(() => document.activeElement?.closest('.el-popper')).toBeTruthy()
  await userEvent.keyboard('{Escape}')
  await expect.element(line).not.toBeVisible()
  await userEvent.keyboard('头')
  expect(text.textContent).toBe('桥头上的人')
})

test.each(['{Enter}', '{Escape}'])('the cursor is back in the text after a name that %s ends', async (key) => {
  const button = document.createElement('button')
  button.textContent = '新建文件夹'
  button.addEventListener('click', () => {
    const field = document.body.appendChild(document.createElement('input'))
    field.addEventListener('keydown', () => field.remove())
    field.focus()
  })
  document.body.append(button)
  await page.getByText('新建文件夹').click()
  await userEvent.keyboard(key)
  await expect.poll(() => document.activeElement?.localName).toBe('iframe')
  await userEvent.keyboard('头')
  expect(text.textContent).toBe('桥头上的人')
})

test('nothing is written into the text that has taken the place of the former one', async () => {
  await page.getByText('菜单').click()
  await expect.element(refuse()).toHaveFocus()
  text.innerHTML = '<p>另一篇</p>'
  await refuse().click()
  await expect.poll(() => answers).toEqual([false])
  await userEvent.keyboard('头')
  expect(text.textContent).toBe('另一篇')
})
