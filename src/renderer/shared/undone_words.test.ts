import { afterEach, beforeAll, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { skipHalfWords, unmarkUndoneWords } from './undone_words.ts'
import { composeWord, finishWord } from './testing/input_method.ts'

beforeAll(() => {
  unmarkUndoneWords()
  skipHalfWords()
})
afterEach(() => document.body.replaceChildren())

const FIELDS = ['<textarea></textarea>', '<input>', '<div contenteditable="plaintext-only"></div>']

function openField(markup: string): HTMLInputElement {
  document.body.innerHTML = markup
  const field = document.body.firstElementChild as HTMLInputElement
  field.focus()
  return field
}

test.each(FIELDS)('a word typed after another was undone replaces nothing in %s', async (markup) => {
  const field = openField(markup)
  await userEvent.keyboard('廊桥下雪{Home}')
  await composeWord('今天')
  await finishWord('今天')
  await userEvent.keyboard('{Control>}z{/Control}明')
  expect(field.value ?? field.textContent).toBe('明廊桥下雪')
})

test.each(FIELDS)('a marked word that comes back is marked again in %s', async (markup) => {
  const field = openField(markup)
  await userEvent.keyboard('廊桥下雪{Home}{Shift>}{ArrowRight}{ArrowRight}{/Shift}')
  await userEvent.keyboard('today it')
  await userEvent.keyboard('{Control>}z{/Control}明')
  expect(field.value ?? field.textContent).toBe('明下雪')
})

test('undo and redo leave out the letters of a word', async () => {
  const field = openField('<textarea></textarea>')
  await userEvent.keyboard('廊桥')
  for (const letters of ['x', 'xia', 'xia xue']) {
    await composeWord(letters)
    field.setSelectionRange(field.selectionStart, field.selectionEnd)
  }
  await finishWord('下雪')
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.poll(() => field.value).toBe('廊桥')
  await userEvent.keyboard('{Control>}y{/Control}')
  await expect.poll(() => field.value).toBe('廊桥下雪')
})
