import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { openEditor, putCaret, saved } from './testing.ts'
import type { NoteEditor } from './types.ts'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'

let editor: NoteEditor
beforeAll(async () => {
  editor = await openEditor()
})
beforeEach(() => {
  window.deviceType = 'electron'
  editor.setContent('<p>ab</p>', { isNoteInit: true })
  putCaret(editor, 'ab')
})
afterAll(() => editor.remove())

test('one run of letters is one step; an arrow key ends the run', async () => {
  const announced: string[] = []
  editor.on('TypingUndo', () => announced.push('x'))
  await userEvent.keyboard('cd{ArrowLeft}e')
  expect([saved(editor), announced.length]).toEqual(['<p>abced</p>', 2])
  editor.undoManager.undo()
  expect(saved(editor)).toBe('<p>abcd</p>')
  editor.undoManager.undo()
  expect([saved(editor), editor.undoManager.hasUndo()]).toEqual(['<p>ab</p>', false])
  editor.undoManager.redo()
  expect(saved(editor)).toBe('<p>abcd</p>')
})

test('text that comes without a key, as from an emoji panel, is a step of its own', async () => {
  await userEvent.keyboard('c{ArrowRight}')
  await (cdp() as unknown as { send(method: string, params: unknown): Promise<unknown> }).send('Input.insertText', {
    text: '茶',
  })
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(saved(editor)).toBe('<p>abc</p>')
  await userEvent.keyboard('{Control>}y{/Control}')
  expect(saved(editor)).toBe('<p>abc茶</p>')
})

test('panel commands leave no step on the desktop, elsewhere they do', () => {
  const run = (name: string) => {
    editor.execCommand(name)
    return editor.undoManager.data.length
  }
  editor.addCommand('clearfocustask', () => void (editor.getBody().firstElementChild!.textContent += 'x'))
  expect(run('ClearFocusTask')).toBe(1)
  window.deviceType = 'web'
  expect(run('ClearFocusTask')).toBe(2)
})

test('addUndo closes a typing run and does nothing without one', async () => {
  const { undoManager } = editor
  editor.execCommand('addUndo')
  expect(undoManager.data).toHaveLength(1)
  await userEvent.keyboard('c')
  editor.execCommand('addUndo')
  expect([undoManager.data.length, undoManager.getIndex(), undoManager.typing]).toEqual([2, 1, false])
})

const STEPS = [
  '{Enter}',
  'x',
  '{Backspace}',
  '{Tab}',
  '{Shift>}{Tab}{/Shift}',
  '{ArrowUp}',
  '{End}',
  '{Control>}b{/Control}',
  '{Control>}2{/Control}',
  '{Control>}4{/Control}',
]
const COMMANDS = ['InsertOrderedList', 'InsertUnorderedList', 'inserttask', 'InsertHorizontalRule', 'Underline']

test('undo leads back through every state, redo forth again', async () => {
  for (const seed of [1, 2, 1046, Number(import.meta.env['VITE_FRESH_SEED'])]) {
    let random = seed
    const pick = <T>(list: readonly T[]): T => {
      random = (Math.imul(random, 1103515245) + 12345) & 0x7fffffff
      return list[(random >> 8) % list.length] as T
    }
    editor.setContent('<p>one</p><ol><li>two</li></ol><p>three</p>', { isNoteInit: true })
    const states = [saved(editor)]
    const record = () => void states.push(saved(editor))
    editor.on('AddUndo', record)
    putCaret(editor, 'two')
    for (let step = 0; step < 40; step++) {
      if (pick([true, false, false])) editor.execCommand(pick(COMMANDS))
      else await userEvent.keyboard(pick(STEPS))
    }
    editor.undoManager.add()
    editor.undoManager.typing = false
    editor.off('AddUndo', record)
    for (const state of states.toReversed().slice(1)) {
      editor.undoManager.undo()
      expect([seed, saved(editor)]).toEqual([seed, state])
    }
    for (const state of states.slice(1)) {
      editor.undoManager.redo()
      expect([seed, saved(editor)]).toEqual([seed, state])
    }
  }
})

test.each([
  ['undo leads back to where the typing began', 'xy{Control>}z{/Control}', '<p>今z天</p>'],
  ['undo of a bold word', '{Control>}b{/Control}xy{Control>}z{/Control}', '<p>今z天</p>'],
  ['redo of a bold word', '{Control>}b{/Control}xy{Control>}zy{/Control}', '<p>今<strong>xyz</strong>天</p>'],
  ['redo, which leaves alone what was typed since', 'xy{Control>}z{/Control}v{Control>}y{/Control}', '<p>今vz天</p>'],
  [
    'undo of a new line behind an italic word',
    '{Control>}i{/Control}x{ArrowRight}{Enter}{Control>}z{/Control}',
    '<p>今<em>x</em>天z</p>',
  ],
  [
    'undo of a word with a further mark',
    '{Control>}b{/Control}x{Control>}i{/Control}y{Control>}u{/Control}v{Control>}z{/Control}',
    '<p>今<strong>x<em>yz</em></strong>天</p>',
  ],
])('writing goes on at the same place after %s', async (_case, keys, expected) => {
  editor.setContent('<p>今天</p>', { isNoteInit: true })
  putCaret(editor, '今')
  await userEvent.keyboard(keys)
  await userEvent.keyboard('z')
  expect(saved(editor)).toBe(expected)
})

test.each([
  ['undo of what was typed there', '{Shift}', 'x{Control>}z{/Control}z', '<p>今贴z天</p>'],
  ['a further mark', '{Control>}b{/Control}', '{Control>}i{/Control}z', '<p>今<strong>贴<em>z</em></strong>天</p>'],
])('writing goes on behind pasted words after %s', async (_case, keysBefore, keys, expected) => {
  editor.setContent('<p>今天</p>', { isNoteInit: true })
  putCaret(editor, '今')
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', '贴')
  await userEvent.keyboard(keysBefore)
  editor.getBody().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  await userEvent.keyboard(keys)
  expect(saved(editor)).toBe(expected)
})

test('a command that comes in the middle of a word leaves no half word to come back to', async () => {
  await userEvent.keyboard('c')
  await composeWord('yu s')
  editor.execCommand('mceAutoResize')
  await finishWord('于是')
  editor.undoManager.undo()
  expect(saved(editor)).toBe('<p>ab</p>')
  editor.undoManager.redo()
  expect(saved(editor)).toBe('<p>abc于是</p>')
})

test('an undo level leaves the caret alone, since an input method may be composing there', async () => {
  await userEvent.keyboard('{Control>}b{/Control}')
  let hasMoved = false
  editor.on('SetSelectionRange', () => (hasMoved = true))
  editor.undoManager.beforeChange()
  expect(hasMoved).toBe(false)
})
