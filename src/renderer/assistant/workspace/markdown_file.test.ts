import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { loadRichEditor } from '../../editor/manager.ts'
import { openEditor, putCaret } from '../../editor/testing.ts'
import type { NoteEditor } from '../../editor/types.ts'
import { editMarkdownFile, showMarkdownFile, textOfFile } from './markdown_file.ts'

afterEach(async () => {
  const manager = await loadRichEditor()
  manager.remove()
  document.body.replaceChildren()
})

function open(editor: NoteEditor, text: string) {
  return showMarkdownFile(text, (html) => {
    editor.setContent(html, { isNoteInit: true })
    return editor.getContent()
  })
}

const FILE = [
  '---\r\nname: 周报\r\n---\r\n',
  '标题\r\n===\r\n\r\n',
  '* [ ] 待办\r\n+ [X]  做完\r\n\r\n',
  '1. 一\r\n   - 子项  \r\n     接着写\r\n2) 二\r\n\r\n',
  '#### 四级 ![图](a.png)\r\n* * *\r\n',
  '```js\r\nif (a * b * c) {\r\n\treturn `x`\r\n}\r\n```\r\n\r\n',
  '| 甲  |  乙 |\r\n| --- | ---: |\r\n| `a` | b  |\r\n\r\n',
  '    缩进 __代码__\r\n\r\n',
  '<b>粗</b> &copy; &#169; \\* <!-- 注 -->\n末行  \r\n\r\n',
].join('')

test.each(['待办', '做完', '子项', '接着写', '二', '四级', 'return', '乙', '代码', '注', '末行'])(
  'a letter typed behind "%s" is all that changes in the file',
  async (place) => {
    const editor = await openEditor()
    const file = open(editor, FILE)!
    expect(textOfFile(editMarkdownFile(file, editor.getContent()))).toBe(FILE)
    putCaret(editor, place)
    await userEvent.keyboard('x')
    expect(textOfFile(editMarkdownFile(file, editor.getContent()))).toBe(FILE.replace(place, `${place}x`))
  },
)

const TABLES = [
  '## 见 [目录](https://a.example/c)\n说明：\n| 节气 | 事 | 谁 |\n|---|---|---|\n| **惊蛰** | [校样](https://a.example/b_c) | `a \\| b` |\n| 春分 |  | `[谷雨].md` |\n| 终端 | Ctrl+` | `a` |\n\n',
  '| 纸 | 价 | 数 |\r\n|:-|:-:|--:|\r\n| - | - | - |\r\n| 合计 | 24 |\r\n| 道林 | 12 | 2\r\n\r\n',
  '```\n| 码 | 值 |\n|---|---|\n```\n',
].join('')

test.each(['节气', '惊蛰', '春分', '谷雨', '终端', '合计', '道林', '码'])(
  'tables show all of their rows; behind "%s" a letter changes its line alone',
  async (place) => {
    const editor = await openEditor()
    const file = open(editor, TABLES)!
    const rows = Array.from(editor.getBody().querySelectorAll('table'), (table) => table.rows.length)
    expect(rows).toEqual([4, 4])
    putCaret(editor, place)
    await userEvent.keyboard('x')
    expect(textOfFile(editMarkdownFile(file, editor.getContent()))).toBe(TABLES.replace(place, `${place}x`))
  },
)

test.each([
  ['an item like its neighbour', '* a\n* b\n', 'a', '{Enter}c', '* a\n* c\n* b\n'],
  ['a task', '* [ ] a\n', 'a', '{Enter}c', '* [ ] a\n* [ ] c\n'],
  ['an item below a numbered one', '1. a\n   - b\n', 'b', '{Enter}c', '1. a\n   - b\n   - c\n'],
  ['a paragraph', 'a\r\nb\r\n', 'b', '{Enter}c', 'a\r\nb\r\n\r\nc\r\n'],
  ['a paragraph in a blank line', '- a\n\nb', 'a', '{ArrowDown}c', '- a\n\nc\n\nb'],
  ['two halves of a line', 'one  two', 'one', '{Enter}', 'one\n\n two'],
  ['a line of code', '```\n  a\n```\n', 'a', '{Enter}c', '```\n  a\nc\n```\n'],
  ['one line less', '* a\n\nb\n\n\nc', 'b', '{Backspace}{Backspace}', '* a\n\n\n\nc'],
])('%s', async (_case, text, place, keys, expected) => {
  const editor = await openEditor()
  const file = open(editor, text)!
  putCaret(editor, place)
  await userEvent.keyboard(keys)
  expect(textOfFile(editMarkdownFile(file, editor.getContent()))).toBe(expected)
})

test('the rule of a table gets each new column', async () => {
  const editor = await openEditor()
  const file = open(editor, '| a | b |\n|:--|--:|\n| c | d |\n')!
  putCaret(editor, 'b')
  editor.execCommand('mceTableInsertColAfter')
  expect(textOfFile(editMarkdownFile(file, editor.getContent()))).toBe('| a | b ||\n|---|---|---|\n| c | d ||\n')
})

test('a file of which the editor loses something cannot be edited', () => {
  expect(showMarkdownFile('a\n\nb', () => 'a\n\n')).toBeUndefined()
})
