import { afterEach, beforeAll, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { unmarkUndoneWords } from './undone_words.ts'
import { composeWord, finishWord } from './testing/input_method.ts'

beforeAll(unmarkUndoneWords)
afterEach(() => document.body.replaceChildren())

test.each(['<textarea></textarea>', '<input>', '<div contenteditable="plaintext-only"></div>'])(
  'a word typed after another was undone replaces nothing in %s',
  async (markup) => {
    document.body.innerHTML = markup
    const field = document.body.firstElementChild as HTMLInputElement
    field.focus()
    await userEvent.keyboard('廊桥下雪{Home}')
    await composeWord('今天')
    await finishWord('今天')
    await userEvent.keyboard('{Control>}z{/Control}明')
    expect(field.value ?? field.textContent).toBe('明廊桥下雪')
  },
)
