import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { pasteBehindWords, wordFinished } from './finished_word.ts'
import { composeWord, finishWord } from './testing/input_method.ts'

pasteBehindWords()

test('what is pasted inside a word stands behind it', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  onTestFinished(() => field.remove())
  await userEvent.fill(field, '贴上')
  field.select()
  await userEvent.cut()
  await composeWord('qian mian')
  await userEvent.paste()
  await finishWord('前面')
  await userEvent.keyboard('!')
  expect(field.value).toBe('前面贴上!')
})

test('a word whose field is taken away holds nobody up', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  await composeWord('qian')
  const finished = wordFinished().then(() => 'finished')
  field.remove()
  const late = new Promise((resolve) => setTimeout(() => resolve('still waiting'), 1000))
  expect(await Promise.race([finished, late])).toBe('finished')
})
