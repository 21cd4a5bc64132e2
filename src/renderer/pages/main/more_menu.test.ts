import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { closeMainWindow } from './testing.ts'
import { openText, openWithNotes, textNote } from './testing_editor.ts'

afterEach(closeMainWindow)

const isShown = (selector: string) => document.querySelector(selector)?.checkVisibility() ?? false

async function choose(entry: string) {
  await page.getByRole('button', { name: '更多' }).last().click()
  await page.getByRole('menuitem', { name: entry }).click()
}

test("a text note's menu opens the shortcuts, and page information whose switch hides the word count", async () => {
  await openWithNotes([textNote('a')], () => '<p>〔a〕</p>')
  await openText('a')
  const [frame, statusBar] = ['.tox-edit-area__iframe', '.tox-statusbar'].map((name) => document.querySelector(name)!)
  expect(frame?.getBoundingClientRect().bottom).toBe(statusBar?.getBoundingClientRect().top)
  await choose('快捷键')
  await expect.poll(() => isShown('.note-help')).toBe(true)
  await choose('页面信息')
  await expect.poll(() => isShown('.note-help')).toBe(false)
  await expect.element(page.getByText('字数统计', { exact: true })).toBeVisible()
  expect(isShown('.tox-statusbar')).toBe(true)
  await page.elementLocator(document.querySelector('.ai-tools-pageinfo .el-switch')!).click()
  await expect.element(page.getByText('字数统计', { exact: true })).not.toBeInTheDocument()
  expect([isShown('.tox-statusbar'), localStorage.getItem('toxWordCount')]).toEqual([false, '0'])
  theEditor()?.focus()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => isShown('.ai-tools-pageinfo')).toBe(false)
})
