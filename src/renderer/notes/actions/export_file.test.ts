import { beforeEach, expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { exportFILE } from './export_file.ts'

let folder = ''
beforeEach(() => {
  fakeBridge.reset()
  folder = '/out'
  fakeBridge.answer('bridge:chooseSaveFolder' as never, (() => folder) as never)
})

const content = (noteId: string) =>
  ({
    silent: {
      pages: [
        {
          blocks: [
            { type: 1, src: {} },
            { type: 2, src: { 'audio.opus': 'x' } },
          ],
        },
      ],
    },
    written: { pages: [{ blocks: [{ type: 1, src: { 'audio.opus': 'x' } }] }] },
    mixed: { audioSrc: { 'audio.opus': 'x' } },
  })[noteId]

test.each([
  ['text', 'rich', '10', 'word', [{ modules: '', params: { showRole: true, showTime: true, textIndent: true } }]],
  ['the sound of a recording', 'recording', '2', 'mp3', [{ modules: '' }]],
  ['the sound of a handwritten note', 'written', '1', 'mp3', [{ filepath: '/out' }]],
  ['the sound of a mixture note', 'mixed', '20', 'opus', [{ filepath: '/out' }]],
  ['no sound', 'silent', '1', 'mp3', []],
  ['a note that cannot be read', 'missing', '20', 'mp3', []],
] as const)('%s', async (_case, noteId, type, format, expected) => {
  fakeBridge.onCore('/note/getDetail', () =>
    content(noteId) ? { note: { type, content: content(noteId) }, mindPos: [] } : { code: 500, msg: 'no' },
  )
  await exportFILE(format, { noteId, type, noteName: 'a &lt; b' })
  const common = { name: 'export', type: format, id: noteId, noteName: 'a < b', noteType: type, exportType: 0 }
  expect(fakeBridge.sentOn('new_window')).toMatchObject(expected.map((one) => ({ ...common, ...one })))
})

test('nothing happens when no folder is chosen', async () => {
  folder = ''
  fakeBridge.onCore('/note/getDetail', () => ({ note: { type: '1', content: content('written') }, mindPos: [] }))
  await exportFILE('mp3', { noteId: 'written', type: '1' })
  expect(fakeBridge.sentOn('new_window')).toEqual([])
})
