import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { composeWord, finishWord } from './testing/input_method.ts'
import { keepForgottenWords } from './forgotten_words.ts'

test.each([
  ['the word went on as another one', 't', 'ti', '提', 'biao提'],
  ['it began with the same letter', 'b', 'bi', '笔', 'biao笔'],
  ['it was only deleted letter by letter', 'bia', 'bi', '笔', '笔'],
])('letters that an input method has forgotten stay: %s', async (_case, first, next, word, expected) => {
  const field = document.createElement('textarea')
  document.body.append(field)
  onTestFinished(() => field.remove())
  keepForgottenWords(field)
  field.focus()
  for (const letters of ['b', 'bi', 'bi a', 'biao', first, next]) await composeWord(letters)
  await finishWord(word)
  await userEvent.keyboard('!')
  expect(field.value).toBe(`${expected}!`)
})
