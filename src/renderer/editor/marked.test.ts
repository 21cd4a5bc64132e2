import { afterAll, beforeAll, expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'
import { textsIn } from '../shared/text_ranges.ts'
import { randomNumbers } from './random_html.ts'
import { openEditor, putCaret, shape } from './testing.ts'
import type { NoteEditor } from './types.ts'

type Below = (limit: number) => number

const session = cdp() as unknown as { send(method: string, params?: unknown): Promise<unknown> }

let editor: NoteEditor
beforeAll(async () => {
  editor = await openEditor()
})
afterAll(() => editor.remove())

const quote = (level: number) => (text: string) =>
  `<p data-mce-type="quoteList" data-level="${level}" style="--quote-level: ${level};">${text}</p>`
const list = (tag: string, type: string) => (text: string) =>
  `<${tag} data-mce-type="${type}"><li>${text}</li></${tag}>`
const deeper = (text: string) =>
  `<ul data-mce-type="unorderList"><li style="list-style-type: none;" data-lw="1">${list('ul', 'unorderList')(text)}</li></ul>`
const LINES: readonly ((text: string) => string)[] = [
  (text) => `<p>${text}</p>`,
  (text) => `<h1>${text}</h1>`,
  (text) => `<h2>${text}</h2>`,
  quote(0),
  quote(1),
  list('ul', 'unorderList'),
  list('ol', 'orderList'),
  deeper,
  () => '<p><br></p>',
]

/** Lines and tables in which each letter stands once. */
function randomNote(below: Below): string {
  let letter = 0x4e00
  const word = () => String.fromCodePoint(...Array.from({ length: 2 + below(3) }, () => letter++))
  const text = () => (below(4) ? word() : `${word()}<strong>${word()}</strong>${word()}`)
  const table = () => {
    const columns = 1 + below(3)
    const cell = () => `<td>${below(5) ? word() : `<p>${text()}</p><p>${text()}</p>`}</td>`
    const row = () => `<tr>${Array.from({ length: columns }, cell).join('')}</tr>`
    return `<table><tbody>${Array.from({ length: 1 + below(3) }, row).join('')}</tbody></table>`
  }
  const block = () => (below(4) ? LINES[below(LINES.length)]!(text()) : table())
  return `${Array.from({ length: 3 + below(4) }, block).join('')}<p>${text()}</p>`
}

/** From any letter to any other with the mouse, or some steps on with the keys. Answers what is highlighted then. */
async function selectAnything(below: Below): Promise<string> {
  const texts = textsIn(editor.getBody()).filter(({ data }) => letters(data))
  const pick = () => {
    const text = texts[below(texts.length)]!
    return [text, below(text.data.length)] as const
  }
  const [text, at] = pick()
  if (below(2)) {
    const [start, end] = [placeOf(text, at), placeOf(...pick())]
    const mouse = (type: string, place: { x: number; y: number }) =>
      session.send('Input.dispatchMouseEvent', { type, button: 'left', buttons: 1, clickCount: 1, ...place })
    await mouse('mousePressed', start)
    await mouse('mouseMoved', { x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 })
    await mouse('mouseMoved', end)
    await mouse('mouseReleased', end)
  } else {
    editor.selection.setCursorLocation(text, at)
    editor.nodeChanged()
    const keys = Array.from({ length: 1 + below(5) }, () => KEYS[below(KEYS.length)]).join('')
    await userEvent.keyboard(`{Shift>}${keys}{/Shift}`)
  }
  const cells = [...editor.getBody().querySelectorAll(':is(td,th)[data-mce-selected]')]
  return letters(cells.map((cell) => cell.textContent).join('') || String(editor.selection.getSel()))
}

const KEYS = '{ArrowRight} {ArrowRight} {ArrowLeft} {ArrowDown} {ArrowDown} {ArrowUp} {End} {Home}'.split(' ')
const letters = (text: string) => text.replace(/\P{Script=Han}/gu, '')
const without = (text: string, taken: string) => text.replace(new RegExp(`[${taken}]`, 'gu'), '')
const hasMarkedCells = () => editor.getBody().querySelector('[data-mce-selected]') !== null

function placeOf(text: Text, at: number): { x: number; y: number } {
  const range = editor.dom.createRng()
  range.setStart(text, at)
  range.setEnd(text, at + 1)
  const box = range.getBoundingClientRect()
  let [x, y] = [box.x + 2, box.y + box.height / 2]
  for (let frame: Element | null = editor.iframeElement; frame; frame = frame.ownerDocument.defaultView!.frameElement) {
    const outer = frame.getBoundingClientRect()
    x += outer.x
    y += outer.y
  }
  return { x, y }
}

function findLetter(letter: string): [Text, number] {
  const text = textsIn(editor.getBody()).find(({ data }) => data.includes(letter))!
  return [text, text.data.indexOf(letter)]
}

const ctrl = (key: string) => userEvent.keyboard(`{Control>}${key}{/Control}`)

async function compose(word: string) {
  for (const text of ['b', 'bi']) {
    await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', windowsVirtualKeyCode: 229 })
    await composeWord(text)
    await session.send('Input.dispatchKeyEvent', { type: 'keyUp', windowsVirtualKeyCode: 66 })
  }
  await finishWord(word)
}

/** A cell's only line may be a paragraph or not. */
const look = () => shape(editor).replace(/<td><p>((?:(?!<\/p>).)*)<\/p><\/td>/g, '<td>$1</td>')
/** The words of each line and cell. When a line has been joined to the rest of another one, its kind is gone. */
const lines = (html: string) => html.replace(/<\/?(?:strong|br)>/g, '').replace(/(?:<[^>]*>)+/g, '|')

/** Seeds that once failed, and a new one at each run. */
const SEEDS = [2, 3, 5, 9, 10, 13, 18, 22, 58, 63, 134, Number(import.meta.env['VITE_FRESH_SEED'])]

interface Selected {
  /** The note, and the letters that are not marked. */
  readonly before: string
  readonly rest: string
  readonly isCells: boolean
}

/** What is seen after something was done with the selection, and what must be seen. */
const ACTIONS: Readonly<Record<string, (selected: Selected) => Promise<[seen: unknown[], expected: unknown[]]>>> = {
  async deleting({ before, rest }) {
    await userEvent.keyboard('{Backspace}')
    const left = letters(look())
    await ctrl('z')
    return [
      [left, look()],
      [rest, before],
    ]
  },
  async 'cutting and pasting back'({ before, rest }) {
    const { startOffset, endOffset } = editor.selection.getRng()
    const seen = startOffset && !endOffset ? lines : String
    await ctrl('x')
    const left = letters(look())
    await ctrl('v')
    return [
      [left, seen(look())],
      [rest, seen(before)],
    ]
  },
  async composing({ before, rest, isCells }) {
    await compose('笔')
    const now = letters(look())
    await ctrl('z')
    // a word takes the place of one of the cells, and leaves the others
    const left = isCells ? without(now, without(now, rest)) : now.replace('笔', '')
    return [
      [now.includes('笔'), left, look()],
      [true, rest, before],
    ]
  },
}

test.each(Object.entries(ACTIONS))('%s changes what is highlighted and nothing else', async (_name, act) => {
  for (const seed of SEEDS) {
    const below = randomNumbers(seed * 7919)
    editor.setContent(randomNote(below), { isNoteInit: true })
    editor.execCommand('UpdateListStore')
    editor.focus()
    const before = look()
    const marked = await selectAnything(below)
    if (!marked) continue
    const [seen, expected] = await act({ before, rest: without(letters(before), marked), isCells: hasMarkedCells() })
    expect([seed, ...seen]).toEqual([seed, ...expected])
  }
})

test('what is cut and pasted anywhere else is there, and so is all around it', async () => {
  for (const seed of SEEDS) {
    const below = randomNumbers(seed * 104_729)
    editor.setContent(randomNote(below), { isNoteInit: true })
    const before = letters(look())
    const marked = await selectAnything(below)
    if (!marked) continue
    const isCells = hasMarkedCells()
    await ctrl('x')
    const rest = letters(look())
    const texts = textsIn(editor.getBody()).filter(({ data }) => letters(data))
    const place = texts[below(texts.length)]
    // cells are laid over those at the caret
    if (!place || (isCells && place.parentElement?.closest('td'))) continue
    editor.selection.setCursorLocation(place, below(place.data.length + 1))
    await ctrl('v')
    const now = letters(look())
    expect([seed, now.length, without(now, without(now, rest))]).toEqual([seed, before.length, rest])
    expect([seed, now]).toEqual([seed, expect.stringContaining(marked)])
    expect(editor.getBody().querySelector(':is(p,h1,h2,li,strong) :is(td,p)')).toBeNull()
  }
})

test('a line that is moved takes its end along, and the line that it is put before keeps its kind', async () => {
  editor.setContent('<p>甲</p><ol><li>乙</li></ol><h1>丙</h1>', { isNoteInit: true })
  putCaret(editor, '甲', 0)
  await userEvent.keyboard('{Shift>}{ArrowDown}{/Shift}')
  await ctrl('x')
  expect(shape(editor)).toBe('<ol><li>乙</li></ol><h1>丙</h1>')
  putCaret(editor, '丙', 0)
  await ctrl('v')
  expect(shape(editor)).toBe('<ol><li>乙</li></ol><p>甲</p><h1>丙</h1>')
})

test('between a table and the line above it nothing is marked, so cutting changes nothing', async () => {
  editor.setContent('<p>甲乙</p><table><tbody><tr><td>丙</td></tr></tbody></table><p>丁</p>')
  const before = shape(editor)
  putCaret(editor, '丙', 0)
  await userEvent.keyboard('{Shift>}{ArrowLeft}{/Shift}')
  await ctrl('x')
  expect(shape(editor)).toBe(before)
})

test('a selection from the middle of one cell into another marks both, and pasting fills them again', async () => {
  editor.setContent('<table><tbody><tr><td>甲乙</td><td>丙丁</td><td>戊</td></tr></tbody></table><p>己</p>')
  const before = shape(editor)
  const [, text] = textsIn(editor.getBody())
  putCaret(editor, '甲')
  const place = { button: 'left', buttons: 1, clickCount: 1, modifiers: 8, ...placeOf(text!, 1) }
  for (const type of ['mousePressed', 'mouseReleased'])
    await session.send('Input.dispatchMouseEvent', { type, ...place })
  expect(editor.dom.select('td[data-mce-selected]').map((cell) => cell.textContent)).toEqual(['甲乙', '丙丁'])
  await ctrl('x')
  expect(letters(shape(editor))).toBe('戊己')
  await ctrl('v')
  expect(shape(editor)).toBe(before)
})

test.each([
  ['丁己辛癸', '丙丁戊己庚辛壬'],
  ['庚戊丙乙', '乙丙丁戊己庚辛'],
])('a drag over %s marks all rows on its way', async (way, marked) => {
  const row = (one: string, other: string) => `<tr><td>${one}</td><td>${other}</td></tr>`
  const rows = row('丙', '丁') + row('戊', '己') + row('庚', '辛')
  editor.setContent(`<p>甲乙</p><table><tbody>${rows}</tbody></table><p>壬癸</p>`)
  const places = Array.from(way, (letter) => placeOf(...findLetter(letter)))
  const mouse = (type: string, place: { x: number; y: number }) =>
    session.send('Input.dispatchMouseEvent', { type, button: 'left', buttons: 1, clickCount: 1, ...place })
  await mouse('mousePressed', places[0]!)
  for (const place of places.slice(1)) await mouse('mouseMoved', place)
  await mouse('mouseReleased', places.at(-1)!)
  expect(letters(String(editor.selection.getSel()))).toBe(marked)
  // the table's own buttons stand where the mouse is
  await mouse('mouseMoved', { x: 1, y: 1 })
})
