import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import './desktop_note.css'
import { DesktopTodoEditor } from './desktop_todo_editor.ts'
import { encodeCopiedHtml, htmlToPlainText } from '../../editor/model/clipboard_html.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'

let editor: DesktopTodoEditor

/** "|" is where the caret stands, "[" and "]" are the ends of a selection. */
function open(...contents: string[]): void {
  editor.show(
    contents.map((text, place) => ({ id: `l${place}`, content: text.replace(/[[\]|]/, '').replace(']', ''), done: 0 })),
  )
  const selection = document.getSelection()
  const place = (mark: string) => {
    const index = contents.findIndex((text) => text.includes(mark))
    const line = document.getElementById(`l${index}`)
    const offset = contents[index]?.replace(mark === ']' ? '[' : ']', '').indexOf(mark) ?? 0
    return line && ([line.firstChild instanceof Text ? line.firstChild : line, offset] as const)
  }
  const [start, end] = contents.some((text) => text.includes('|')) ? [place('|'), place('|')] : [place('['), place(']')]
  document.querySelector<HTMLElement>('.todo-editor-container')?.focus()
  if (start && end) selection?.setBaseAndExtent(...start, ...end)
}

/** The lines, with the id of those that were there. */
const lines = () => editor.getData().map(({ id, content }) => (id.startsWith('l') ? `${id} ${content}` : content))
const paste = (text: string, html = '') => {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  clipboardData.setData('text/html', html)
  document.activeElement?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
}

beforeEach(() => {
  document.body.innerHTML = '<div class="desktop-note"><main id="app"></main></div>'
  const mount = document.getElementById('app')
  if (mount) editor = new DesktopTodoEditor(mount)
})

test.each([
  ['Enter parts a line', ['茶|叶', '伞'], '{Enter}', ['l0 茶', '叶', 'l1 伞']],
  ['Enter before a line makes room above it', ['|茶叶'], '{Enter}', ['', 'l0 茶叶']],
  ['Enter over several lines takes them away', ['茶[叶', '伞', '相]机'], '{Enter}', ['l0 茶', '机']],
  ['typing over several lines', ['茶[叶', '相]机'], 'x', ['l0 茶x机']],
  ['Backspace at the start joins with the line above', ['茶叶', '|伞'], '{Backspace}', ['l0 茶叶伞']],
  ['Backspace in an empty line', ['茶叶', '|'], '{Backspace}x', ['l0 茶叶x']],
  ['Backspace in an empty first line', ['|', '伞'], '{Backspace}x', ['l1 x伞']],
  ['Backspace in the only, empty line', ['|'], '{Backspace}x', ['l0 x']],
  ['Backspace at the very start', ['|茶叶', '伞'], '{Backspace}', ['l0 茶叶', 'l1 伞']],
  ['Delete at the end joins with the line below', ['茶叶|', '伞'], '{Delete}', ['l0 茶叶伞']],
  ['undo, then redo', ['茶|叶'], 'xy{Control>}zzy{/Control}', ['l0 茶x叶']],
])('%s', async (_case, before, keys, after) => {
  open(...before)
  await userEvent.keyboard(keys)
  expect(lines()).toEqual(after)
})

test('pasted lines stay lines, and markup stays text', async () => {
  open('茶|叶')
  paste('一\r\n<b>二</b>\n三')
  await userEvent.keyboard('x')
  expect(lines()).toEqual(['l0 茶一', '<b>二</b>', '三x叶'])
  expect(editor.isChange).toBe(true)
})

test('tasks copied out of a note come without their boxes', () => {
  open('|')
  const item = (text: string) => `<li class="vizevid-task-item">${text}</li>`
  const copy = encodeCopiedHtml(`<ul class="vizevid-task-container">${item('充电宝')}${item('茶叶')}</ul>`)
  paste(htmlToPlainText(copy), copy)
  expect(lines()).toEqual(['l0 充电宝', '茶叶'])
})

test('a click on its box ticks a line, one on its words does not', async () => {
  open('茶叶', '伞')
  const line = document.getElementById('l1') ?? document.body
  await userEvent.click(line, { position: { x: 40, y: 12 } })
  await userEvent.click(line, { position: { x: 7, y: 12 } })
  expect(editor.getData().map(({ done }) => done)).toEqual([0, 1])
})

test('a word is composed in one step, over several lines too', async () => {
  open('茶[叶', '伞', '相]机')
  await composeWord('zhao')
  expect(editor.isComposing).toBe(true)
  await composeWord("zhao'pian")
  await finishWord('照片')
  expect(lines()).toEqual(['l0 茶照片机'])
  expect([editor.isComposing, editor.isChange]).toEqual([false, true])
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(lines()).toEqual(['l0 茶叶', 'l1 伞', 'l2 相机'])
})

test('the line in which somebody writes stays in its place when another device adds some above it', () => {
  const main = document.querySelector('main')!
  main.style.flex = '0 0 100px'
  open(...'一二三四五六七八'.split(''), '正在写|')
  const top = () => document.getElementById('l8')!.getBoundingClientRect().top
  document.getElementById('l8')!.scrollIntoView({ block: 'nearest' })
  const before = top()
  editor.show([{ id: 'n1', content: '新来的', done: 0 }, { id: 'n2', content: '又一个', done: 0 }, ...editor.getData()])
  expect(top()).toBeCloseTo(before, 0)
})
