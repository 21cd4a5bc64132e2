import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createApp, h, nextTick, ref } from 'vue'
import RichComposer from './rich_composer.vue'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'

type Composer = InstanceType<typeof RichComposer>

afterEach(() => document.body.replaceChildren())

function show(text = '') {
  const value = ref(text)
  const composer = ref<Composer>()
  const place = document.body.appendChild(document.createElement('div'))
  const setValue = (next: string) => (value.value = next)
  createApp({
    render: () => h(RichComposer, { ref: composer, modelValue: value.value, 'onUpdate:modelValue': setValue }),
  }).mount(place)
  const editor = place.querySelector<HTMLElement>('[role=textbox]')
  if (!composer.value || !editor) throw new Error('no composer')
  return { value, composer: composer.value, editor, tokens: () => editor.querySelectorAll('[role=button]').length }
}

test('typed text, lines and tokens are one text, which can be undone', async () => {
  const { value, composer, editor } = show()
  composer.focus()
  await userEvent.keyboard('ab{Enter}c')
  expect(value.value.trimEnd()).toBe('ab\nc')
  composer.insertSkillToken('pdf', { start: 1, end: 1 }, { displayName: 'PDF 文档' })
  expect(value.value.trimEnd()).toBe('apdf b\nc')
  expect(composer.getSubmitBodyText()).toBe('a\u2063/pdf\u2062PDF 文档\u2063 b\nc')
  composer.insertSkillToken('plan', { start: 0, end: 0 }, { kind: 'command' })
  expect(composer.collectInlineCommandTokens()).toEqual([{ name: 'plan', displayName: 'plan' }])
  expect(composer.getSubmitBodyText()).toBe('a\u2063/pdf\u2062PDF 文档\u2063 b\nc')

  value.value = ''
  await nextTick()
  expect([value.value, editor.querySelectorAll('br').length]).toEqual(['', 1])
  await userEvent.keyboard('x')
  composer.replaceTextRange('一二', { start: 1, end: 1 })
  expect(value.value).toBe('x一二')
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(value.value).toBe('x')
})

test('a token goes as a whole, and only when the caret is beside it', async () => {
  const { value, composer, tokens } = show('ab')
  composer.insertSkillToken('pdf', { start: 2, end: 2 })
  composer.setSelectionRange(2)
  await userEvent.keyboard('{Backspace}')
  expect([value.value, tokens()]).toEqual(['apdf ', 1])
  composer.setSelectionRange(1)
  await userEvent.keyboard('{Delete}')
  expect([value.value.trim(), tokens(), composer.selectionStart]).toEqual(['a', 0, 1])
  composer.insertSkillToken('pdf', { start: 0, end: 0 })
  composer.setSelectionRange(3)
  await userEvent.keyboard('{Backspace}')
  expect(tokens()).toBe(0)
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([tokens(), value.value.trim()]).toEqual([1, 'pdf a'])
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([tokens(), value.value.trim()]).toEqual([0, 'a'])
})

test('before a token, a dropped word or letter leaves nothing, a line break is one, and End goes to the end', async () => {
  const { value, composer } = show('ab')
  composer.insertSkillToken('pdf', { start: 0, end: 0 })
  await userEvent.keyboard('{Home}x{Backspace}')
  expect(value.value).toBe('pdf ab')
  for (const text of ['qing', '', '请']) await composeWord(text)
  await finishWord('请')
  await expect.poll(() => value.value).toBe('请pdf ab')
  await userEvent.keyboard('{Backspace}')
  await userEvent.keyboard('{End}c')
  expect(value.value).toBe('pdf abc')
  composer.setSelectionRange(0)
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}')
  expect(value.value).toBe('\npdf abc')
})

test('inserted text keeps its lines, and marks in it stay text', () => {
  const { value, composer, tokens } = show('ab')
  composer.replaceTextRange('一\n二 \u2063/pdf\u2063', { start: 1, end: 2 })
  expect([value.value.trimEnd(), tokens()]).toEqual(['a一\n二 \u2063/pdf\u2063', 0])
})

test('an unfinished Chinese word is no text yet', async () => {
  const { value, composer, editor } = show()
  composer.focus()
  await composeWord('ni')
  expect([value.value, editor.textContent]).toEqual(['', 'ni'])
  await finishWord('你')
  await expect.poll(() => value.value).toBe('你')
  await userEvent.keyboard('{Backspace}')
  expect([value.value, editor.querySelectorAll('br').length]).toEqual(['', 1])
})

test('the caret is where it was when the focus comes back by itself', async () => {
  const { value, composer, editor } = show()
  composer.focus()
  await userEvent.keyboard('廊桥{ArrowLeft}')
  const dialog = document.body.appendChild(document.createElement('button'))
  dialog.textContent = '确认'
  await userEvent.click(dialog)
  getSelection()?.selectAllChildren(dialog)
  editor.focus()
  await userEvent.keyboard('上')
  expect(value.value).toBe('廊上桥')
})

test('the caret is behind a skill that another window has put in', async () => {
  const { value, composer, editor } = show()
  composer.focus()
  await userEvent.keyboard('廊桥')
  editor.dispatchEvent(new FocusEvent('blur'))
  composer.insertSkillToken('pdf')
  editor.dispatchEvent(new FocusEvent('focus'))
  await userEvent.keyboard('好')
  expect(value.value).toBe('廊桥pdf 好')
})
