import { expect, onTestFinished, test } from 'vitest'
import { openEditor } from './testing.ts'

test('in a long note no character has to wait for its slice of the font', async () => {
  const editor = await openEditor()
  onTestFinished(() => editor.remove())
  const { fonts } = editor.getDoc()
  const areLoaded = () => ['400', '700'].map((weight) => fonts.check(`${weight} 18px "LXGW WenKai"`, '饕餮\u200B'))
  editor.setContent('<p>短</p>')
  expect(areLoaded()).toEqual([false, false])
  const slices = fonts.size
  editor.setContent('<p>长</p>'.repeat(400))
  await editor.fontLoading
  expect(areLoaded()).toEqual([true, true])
  expect([...fonts].filter((face) => face.family.includes('LXGW') && face.status === 'loaded')).toHaveLength(slices)
})
