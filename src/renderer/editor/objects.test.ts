import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { openEditor, putCaret, saved, selectText, shape } from './testing.ts'
import type { NoteEditor } from './types.ts'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'

let editor: NoteEditor
beforeAll(async () => {
  editor = await openEditor()
})
beforeEach(() =>
  editor.caretRestriction
    ?.getRules()
    .forEach(({ id }) => id.startsWith('test') && editor.caretRestriction?.unregister(id)),
)
afterAll(() => editor.remove())

const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="200" height="100"/>')}`
const pause = (ms = 30) => new Promise((done) => setTimeout(done, ms))

async function selectPicture(): Promise<HTMLImageElement> {
  const image = editor.getBody().querySelector('img')!
  await image.decode()
  editor.focus()
  editor.selection.select(image)
  editor.nodeChanged()
  await pause()
  return image
}

const session = cdp() as unknown as { send(method: string, params: unknown): Promise<unknown> }

type Mouse = { x: number; y: number; clickCount?: number }
const mouse = (type: string, at: Mouse, modifiers = 0) =>
  session.send('Input.dispatchMouseEvent', {
    type,
    button: 'left',
    buttons: 1,
    clickCount: 1,
    modifiers,
    ...at,
  })

/** The middle of something in the editor, as the mouse counts. */
function middleOf(element: Element) {
  const box = element.getBoundingClientRect()
  let x = box.x + box.width / 2
  let y = box.y + box.height / 2
  for (let frame: Element | null = editor.iframeElement; frame; frame = frame.ownerDocument.defaultView!.frameElement) {
    const outer = frame.getBoundingClientRect()
    x += outer.x
    y += outer.y
  }
  return { x, y }
}

/** Real mouse events, with the pointer's way given from the handle's middle. */
async function drag(name: string, dx: number, dy: number, modifiers = 0) {
  const { x, y } = middleOf(await vi.waitUntil(() => editor.getDoc().getElementById(`mceResizeHandle${name}`)))
  await mouse('mousePressed', { x, y }, modifiers)
  await mouse('mouseMoved', { x: x + dx / 2, y: y + dy / 2 }, modifiers)
  await mouse('mouseMoved', { x: x + dx, y: y + dy }, modifiers)
  await mouse('mouseReleased', { x: x + dx, y: y + dy }, modifiers)
  await pause()
}

test('a picture keeps its proportions, stays within its column and is one undo step', async () => {
  editor.setContent(`<p><img src="${PICTURE}" width="200" height="100"></p>`, { isNoteInit: true })
  const image = await selectPicture()
  await drag('se', 60, 10)
  await expect.poll(() => [image.clientWidth, image.clientHeight]).toEqual([260, 130])
  await drag('se', 110, 0)
  const column = image.parentElement!.clientWidth
  await expect.poll(() => [image.clientWidth, image.clientHeight]).toEqual([column, Math.round(column / 2)])
  await drag('se', -370, -150)
  await expect.poll(() => image.clientWidth).toBeLessThan(20)
  expect(saved(editor)).not.toMatch(/mceResizeHandle|data-mce-selected|resize/)
  editor.undoManager.undo()
  editor.undoManager.undo()
  expect(saved(editor)).toContain('width="260"')
})

test('a picture wider than its column keeps the proportions that it has stored, in an indented line too', async () => {
  editor.setContent(`<p><img src="${PICTURE}" width="3000" height="1000"></p>`, { isNoteInit: true })
  const image = editor.getBody().querySelector('img')!
  await image.decode()
  editor.getBody().style.setProperty('--p-indent', '2em')
  const column = image.parentElement!.getBoundingClientRect()
  const { width, height, right } = image.getBoundingClientRect()
  editor.getBody().style.removeProperty('--p-indent')
  expect(right).toBeCloseTo(column.right, 0)
  expect(width / height).toBeCloseTo(3, 1)
})

test('small pictures side by side become a group without handles, which words take apart', async () => {
  const small = PICTURE.replace('%22100%22', '%2250%22').replace('%22200%22', '%22100%22')
  editor.options.set('enable_image_mult_layout', true)
  editor.setContent('<p>a</p><p><br></p>', { isNoteInit: true })
  editor.selection.setCursorLocation(editor.getBody().lastElementChild!, 0)
  for (const objectName of ['1.png', '2.png']) editor.execCommand('jmqUpdateImage', false, { src: small, objectName })
  const group = /<p[^>]*><picture style="--jmq-inline-ratio: 4;">(?:<img [^>]*>){2}<\/picture>(.*)<\/p>/
  await expect.poll(() => saved(editor)).toMatch(group)
  await selectPicture()
  expect(editor.getBody().querySelector('.mce-resizehandle')).toBeNull()

  editor.selection.setCursorLocation(editor.getBody().querySelector('picture')!, 1)
  await composeWord('hou')
  await finishWord('后')
  expect(editor.getBody().querySelector('picture')).toBeNull()
  await userEvent.keyboard('b')
  expect(editor.getBody().lastElementChild?.childNodes[1]?.textContent).toBe('后b')
})

test('a table gets taller at its lower edge, and its words stay whole', async () => {
  editor.setContent('<table><tbody><tr><td>a1</td><td>b2</td><td>c3</td></tr></tbody></table>', { isNoteInit: true })
  const table = editor.getBody().querySelector('table')!
  const { offsetHeight } = table
  putCaret(editor, 'a1')
  const words = editor.dom.createRng()
  words.selectNodeContents(table.querySelector('td')!)
  await drag('s', 0, 50)
  await expect.poll(() => [words.getClientRects().length, table.offsetHeight]).toEqual([1, offsetHeight + 50])
})

test('a line between two cells moves when it is dragged; a click on it changes nothing', async () => {
  editor.setContent('<table width="400"><tbody><tr><td>a</td><td>b</td></tr></tbody></table>', { isNoteInit: true })
  const [before, cell] = [saved(editor), editor.getBody().querySelector('td')!]
  const { offsetWidth } = cell
  putCaret(editor, 'a')
  await mouse('mouseMoved', middleOf(cell))
  const { x, y } = middleOf(await vi.waitUntil(() => editor.getDoc().querySelector('[data-column="0"]')))
  await mouse('mousePressed', { x, y })
  await mouse('mouseReleased', { x, y })
  expect(saved(editor)).toBe(before)
  await userEvent.keyboard('c')
  expect(cell.textContent).toContain('c')

  await mouse('mousePressed', { x, y })
  for (const dx of [1, 20, 40]) await mouse('mouseMoved', { x: x + dx, y })
  await mouse('mouseReleased', { x: x + 40, y })
  await expect.poll(() => cell.offsetWidth).toBeGreaterThan(offsetWidth + 35)
})

test('a double click shows a stored picture large', async () => {
  const previewImage = vi.fn<(src: string) => void>()
  window.MCEAPI = { ...window.MCEAPI, previewImage }
  editor.setContent(`<p>a <img src="${PICTURE}" data-mce-jmq-id="p.png" width="200" height="100"></p>`)
  const image = await selectPicture()
  const at = middleOf(image)
  for (const clickCount of [1, 2])
    for (const type of ['mousePressed', 'mouseReleased']) await mouse(type, { ...at, clickCount })
  await vi.waitFor(() => expect(previewImage.mock.calls).toEqual([[image.src]]))
})

test('no handles once the caret has left, nor while editing is locked', async () => {
  const handles = () => editor.getDoc().querySelectorAll('.mce-resizehandle').length
  editor.setContent(`<p>a</p><p><img src="${PICTURE}"></p>`)
  await selectPicture()
  await vi.waitFor(() => expect(handles()).toBe(8))
  putCaret(editor, 'a')
  await vi.waitFor(() => expect(handles()).toBe(0))
  await selectPicture()
  await vi.waitFor(() => expect(handles()).toBe(8))
  await composeWord('huan')
  await vi.waitFor(() => expect(handles()).toBe(0))
  await finishWord('换')
  expect(shape(editor)).toBe('<p>a</p><p>换</p>')
  editor.disableModule = { ...editor.disableModule, tableSelection: true }
  editor.setContent(`<p><img src="${PICTURE}"></p>`)
  await selectPicture()
  expect(handles()).toBe(0)
  editor.disableModule = { ...editor.disableModule, tableSelection: false }
})

test('a rule is selected whole; Enter writes behind it, Backspace removes it', async () => {
  editor.setContent('<p>a</p><hr><p>b</p>')
  putCaret(editor, 'a')
  await userEvent.keyboard('{ArrowRight}')
  await vi.waitFor(() => expect(editor.selection.getNode().nodeName).toBe('HR'))
  await userEvent.keyboard('{Enter}x')
  expect(shape(editor)).toBe('<p>a</p><hr><p>x</p><p>b</p>')
  for (const write of [() => userEvent.keyboard('y'), () => composeWord('y')]) {
    editor.setContent('<p>a</p><hr><p>x</p><p>b</p>')
    editor.selection.select(editor.getBody().querySelector('hr')!)
    await write()
    expect(shape(editor)).toBe('<p>a</p><hr><p>y</p><p>x</p><p>b</p>')
  }
  await finishWord('')
  editor.setContent('<p>a</p><hr><p>x</p><p>b</p>')
  editor.selection.select(editor.getBody().querySelector('hr')!)
  await userEvent.keyboard('{Backspace}y')
  expect(shape(editor)).toBe('<p>a</p><p>yx</p><p>b</p>')
})

test('whoever makes a table at the end of a note can write behind it, and undoes both at once', () => {
  editor.setContent('<p><br></p>', { isNoteInit: true })
  editor.selection.setCursorLocation(editor.getBody().firstElementChild!, 0)
  editor.execCommand('mceInsertTable', false, { rows: 1, columns: 1 })
  expect(shape(editor)).toMatch(/^<table.*<\/table><p><br><\/p>$/)
  editor.undoManager.undo()
  expect(shape(editor)).not.toContain('<table')
})

test.each([
  ['equal', 50, (widths: readonly number[]) => Math.max(...widths) - Math.min(...widths) < 3],
  ['as they were dragged', 20, (widths: readonly number[]) => Math.max(...widths) > 2 * Math.min(...widths)],
])('the columns of a table stay %s when one is added', (_case, percent, fits) => {
  editor.setContent('<p><br></p>', { isNoteInit: true })
  editor.selection.setCursorLocation(editor.getBody().firstElementChild!, 0)
  editor.execCommand('mceInsertTable', false, { rows: 2, columns: 2 })
  if (percent < 50)
    editor.dom.select('td').forEach((cell, index) => (cell.style.width = `${index % 2 ? 100 - percent : percent}%`))
  editor.execCommand('mceTableInsertColAfter')
  expect(editor.dom.select('tr:last-child td').map(({ clientWidth }) => clientWidth)).toSatisfy(fits)
  editor.undoManager.undo()
  expect(editor.dom.select('td').length).toBe(4)
})

test('a click below a table that ends the note writes below it', async () => {
  editor.setContent('<p>a</p><table><tbody><tr><td>b</td></tr></tbody></table>', { isNoteInit: true })
  await userEvent.click(editor.iframeElement!, { position: { x: 30, y: 400 } })
  await userEvent.keyboard('x')
  expect(shape(editor)).toMatch(/<\/table><p>x<\/p>$/)
})

test('rules of the caret: order, sides, fallbacks; a failing one is passed over', () => {
  const registry = editor.caretRestriction!
  const element = editor.dom.create('div', { 'data-x': '01' })
  const isRefused = () => (['before', 'after'] as const).map((side) => registry.isRestricted(element, side))
  registry.register({ id: 'test-1', attribute: 'data-x', attributeValue: '1', position: 'both' })
  registry.register({ id: 'test-2', selector: '[[', position: 'both' })
  registry.register({
    id: 'test-3',
    position: 'both',
    predicate: () => {
      throw new Error('rule')
    },
  })
  registry.register({ id: 'test-4', selector: 'div' })
  expect(isRefused()).toEqual([false, false])
  registry.register({ id: 'test-4', selector: 'div', position: 'after' })
  expect(isRefused()).toEqual([false, true])
  expect(() => registry.register({ id: '', selector: 'p' })).toThrow('CaretRestrictionRule must have an id')
  expect(() => registry.register({ id: 'x' })).toThrow('at least one of: selector, attribute, or predicate')
  expect(registry.getRules().map(({ id }) => id)).toEqual([
    'core-hr-restriction',
    'test-1',
    'test-2',
    'test-3',
    'test-4',
  ])
})

test.each([
  ['a dash makes a list', '- a{Enter}b', '<ul><li>a</li></ul><ul><li>b</li></ul>'],
  ['a number too', '1. a', '<ol><li>a</li></ol>'],
  ['a task with Chinese brackets', '【】 a', '<ul class="task-container"><li class="task-item">a</li></ul>'],
  ['number signs a heading', '## a', '<h2>a</h2>'],
  ['not behind other words', 'x- a', '<p>x- a</p>'],
  [
    'deeper and back',
    '- a{Enter}{Tab}b{Enter}c{Shift>}{Tab}{/Shift}',
    '<ul><li>a</li></ul><ul><li><ul><li>b</li></ul></li></ul><ul><li>c</li></ul>',
  ],
  ['an empty item leaves nothing unseen behind', '1. a{Enter}{Backspace}x', '<ol><li>a</li></ol><p>x</p>'],
  ['Backspace leaves the list', '1. a{Enter}b{Home}{Backspace}', '<ol><li>a</li></ol><p>b</p>'],
])('typing: %s', async (_case, keys, expected) => {
  editor.setContent('<p><br></p>', { isNoteInit: true })
  editor.focus()
  editor.selection.setCursorLocation(editor.getBody().firstElementChild!, 0)
  await userEvent.keyboard(keys)
  expect(shape(editor)).toBe(expected)
})

test('joining two lines renumbers what follows', async () => {
  editor.setContent('<ol><li>a</li></ol><ol start="2"><li>b</li></ol><ol start="3"><li>c</li></ol>')
  selectText(editor, 'a', 'b')
  await userEvent.keyboard('x')
  expect(saved(editor).replace(/ data-id="[^"]*"/g, '')).toBe(
    '<ol start="1"><li>x</li></ol><ol start="2"><li>c</li></ol>',
  )
})

test('cut lines leave no shell of a deeper list, and the rest counts on', async () => {
  const deep = (text: string) => `<ol><li data-lw="1"><ol><li>${text}</li></ol></li></ol>`
  editor.setContent(
    `<ol><li>a</li></ol>${deep('b')}${deep('c')}<ol start="2"><li>d</li></ol><ol start="3"><li>e</li></ol>`,
  )
  selectText(editor, 'b', 'd')
  await userEvent.keyboard('{Control>}x{/Control}')
  expect(editor.getBody().querySelector('ol:not(:has(li))')).toBeNull()
  const numbers = [...editor.getBody().querySelectorAll(':scope > ol[start]')].map((list) => list.getAttribute('start'))
  expect(numbers).toEqual(numbers.map((_start, index) => String(index + 1)))
})

test('swept cells are copied all, as a table and as lines', () => {
  const cells = '<tr><td>a</td><td>b</td></tr><tr><td>c</td><td>d</td></tr>'
  editor.setContent(`<table><tbody>${cells}</tbody></table>`)
  selectText(editor, 'd')
  for (const cell of editor.getBody().querySelectorAll('td')) cell.setAttribute('data-mce-selected', '1')
  const data = new DataTransfer()
  editor.getBody().dispatchEvent(new ClipboardEvent('cut', { clipboardData: data, bubbles: true, cancelable: true }))
  expect(data.getData('text/plain')).toBe('a\tb\nc\td')
  expect(data.getData('text/html').replaceAll('\n', '')).toContain(cells)
})

test.each([
  ['at once empties them', async () => {}, ['', '']],
  ['after a letter takes that letter', () => userEvent.keyboard('y'), ['a', '']],
  ['after a Chinese word takes its end', () => finishWord('你好'), ['a', '你']],
])('Backspace in swept cells %s', async (_case, write, expected) => {
  editor.setContent('<table><tbody><tr><td>a</td><td>b</td></tr></tbody></table>')
  const cells = [...editor.getBody().querySelectorAll('td')]
  const [from, to] = [middleOf(cells[0]!), middleOf(cells[1]!)]
  await mouse('mousePressed', from)
  await mouse('mouseMoved', to)
  await mouse('mouseReleased', to)
  await vi.waitFor(() => expect(cells[1]!.hasAttribute('data-mce-selected')).toBe(true))
  await write()
  await userEvent.keyboard('{Backspace}')
  expect(cells.map((cell) => cell.textContent)).toEqual(expected)
})

test('Backspace in an emptied bold cell leaves the cell before alone', async () => {
  editor.setContent('<table><tbody><tr><td>ab</td><td><strong>c</strong></td></tr></tbody></table>')
  putCaret(editor, 'c')
  await userEvent.keyboard('{Backspace>3/}d')
  expect(shape(editor)).toContain('<td>ab</td><td><strong>d</strong></td>')
})

test('the words of a new link are its address until others are typed', async () => {
  editor.setContent('<p>a</p>', { isNoteInit: true })
  putCaret(editor, 'a')
  await userEvent.keyboard('{Control>}k{/Control}')
  await vi.waitFor(() => expect(document.activeElement?.matches('.tox-dialog input')).toBe(true))
  await userEvent.keyboard('https://a.cn{Tab}page{Enter}')
  await vi.waitFor(() => expect(shape(editor)).toBe('<p>a<a href="https://a.cn">page</a></p>'))
})

test('a click on the box ticks a task', async () => {
  editor.setContent('<ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item">a</li></ul>')
  const item = editor.getBody().querySelector('li')!
  const box = item.getBoundingClientRect()
  item.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX: box.left - 10, clientY: box.top + 8 }))
  expect(item.className).toBe('vizevid-task-item active')
  item.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX: box.left + 3, clientY: box.top + 8 }))
  expect(item.className).toBe('vizevid-task-item active')
})

test('a copy carries lists for the editor and numbered lines for others', () => {
  editor.setContent('<ol start="1"><li>a</li></ol><ol start="2"><li>b</li></ol><p>c</p>')
  selectText(editor, 'b', 'c')
  const data = new DataTransfer()
  const event = new ClipboardEvent('copy', { clipboardData: data, bubbles: true, cancelable: true })
  editor.getBody().dispatchEvent(event)
  expect(data.getData('text/plain')).toBe('2. b\nc')
  expect(data.getData('text/html')).toContain('<p>2. b</p>')
})

test('pictures side by side share one line of the column and keep their shape', async () => {
  const source = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="900" height="600"/>')}`
  const image = `<img src="${source}" style="width: 900px; height: 600px;">`
  editor.setContent(`<p><picture style="--jmq-inline-ratio: 3;">${image}${image}</picture></p>`)
  const images = [...editor.getBody().querySelectorAll('img')]
  await Promise.all(images.map((one) => one.decode()))
  const [left, right] = images.map((one) => one.getBoundingClientRect()) as [DOMRect, DOMRect]
  expect(right.top).toBe(left.top)
  expect(right.right).toBeCloseTo(editor.getBody().getBoundingClientRect().right, 0)
  expect(right.width / right.height).toBeCloseTo(1.5, 1)
})

test.each([
  ['on a link takes its place', 2, '<p>甲Ab乙</p>'],
  ['behind a link leaves it', 3, '<p>甲<a href="https://a.cn">链接</a>Ab乙</p>'],
])('what is typed where the arrow keys stand %s', async (_case, steps, expected) => {
  editor.setContent('<p>甲<a href="https://a.cn">链接</a>乙</p>', { isNoteInit: true })
  const before = shape(editor)
  putCaret(editor, '甲', 0)
  await userEvent.keyboard(`${'{ArrowRight}'.repeat(steps)}{Shift>}A{/Shift}b`)
  expect(shape(editor)).toBe(expected)
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(shape(editor)).toBe(before)
})
