import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { cdp } from 'vitest/browser'
import { openEditor, saved, selectText, shape } from './testing.ts'
import type { NoteEditor } from './types.ts'

interface Session {
  send(method: string, params?: unknown): Promise<unknown>
  on(event: string, listener: (params: { data: unknown }) => void): void
}
const session = cdp() as unknown as Session
const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="60" height="30"/>')}`

let editor: NoteEditor
let onDragStart = (_data: unknown) => {}
beforeAll(async () => {
  editor = await openEditor()
  session.on('Input.dragIntercepted', ({ data }) => onDragStart(data))
  await session.send('Input.setInterceptDrags', { enabled: true })
})
beforeEach(() => {
  window.MCEAPI = {
    addImageFromFile: async () => ({ imagePath: 'file:///dropped.png', objectName: 'dropped.png' }),
  }
})
afterAll(async () => {
  await session.send('Input.setInterceptDrags', { enabled: false })
  editor.remove()
})

/** Where a letter of the text, or a picture, stands on the page. */
function pointAt(what: string | Element, offset = 0) {
  const range = editor.dom.createRng()
  if (typeof what === 'string') {
    selectText(editor, what)
    const { startContainer, startOffset } = editor.selection.getRng()
    range.setStart(startContainer, startOffset + offset)
    range.setEnd(startContainer, startOffset + offset + 1)
  } else range.selectNode(what)
  const box = range.getBoundingClientRect()
  let x = box.x + (typeof what === 'string' ? 1 : box.width / 2)
  let y = box.y + box.height / 2
  for (let frame: Element | null = editor.iframeElement; frame; frame = frame.ownerDocument.defaultView!.frameElement) {
    const outer = frame.getBoundingClientRect()
    x += outer.x
    y += outer.y
  }
  return { x, y }
}

type Point = ReturnType<typeof pointAt>

async function drag(from: Point, to: Point) {
  const mouse = (type: string, at: Point) =>
    session.send('Input.dispatchMouseEvent', { type, ...at, button: 'left', buttons: 1, clickCount: 1 })
  const started = new Promise<unknown>((done) => (onDragStart = done))
  await mouse('mousePressed', from)
  await mouse('mouseMoved', { x: from.x + 6, y: from.y + 6 })
  await mouse('mouseMoved', { x: from.x + 12, y: from.y + 8 })
  const data = await started
  for (const type of ['dragEnter', 'dragOver', 'drop'])
    await session.send('Input.dispatchDragEvent', { type, ...to, data })
  await mouse('mouseReleased', to)
}

test('a dragged paragraph moves, in one undo step', async () => {
  editor.setContent('<p>first line</p><p>second line</p><p>third</p>', { isNoteInit: true })
  const to = pointAt('third')
  const from = pointAt('first line', 2)
  selectText(editor, 'first line')
  await drag(from, to)
  await vi.waitFor(() => expect(shape(editor)).toBe('<p>second line</p><p>first linethird</p>'))
  editor.undoManager.undo()
  expect(shape(editor)).toBe('<p>first line</p><p>second line</p><p>third</p>')
})

test('a picture dropped into a list splits it', async () => {
  editor.setContent(
    `<p>a</p><p><img src="${PICTURE}"></p><ol start="1"><li>one</li></ol><ol start="2"><li>two</li></ol>`,
    {
      isNoteInit: true,
    },
  )
  const image = editor.getBody().querySelector('img')!
  await image.decode()
  const to = pointAt('one', 1)
  await drag(pointAt(image), to)
  await vi.waitFor(() =>
    expect(shape(editor).replace(/src="[^"]*"/, '')).toBe(
      '<p>a</p><ol><li>o</li></ol><p><img ></p><ol><li>ne</li></ol><ol><li>two</li></ol>',
    ),
  )
  expect(saved(editor)).not.toContain('mce-drop-marker')
  await vi.waitFor(() => expect(editor.selection.getNode().nodeName).toBe('IMG'))
  editor.undoManager.undo()
  expect(editor.getBody().querySelectorAll('ol')).toHaveLength(2)
})

test.each([
  [
    'a link arrives',
    '<p>to <a href="https://x.y">page</a> it</p>',
    'a',
    '<p>to it</p><p>ot<a href="https://x.y">page</a>her</p>',
  ],
  ['a line arrives', '<p>above</p><hr>', 'hr', '<p>above</p><p>ot</p><hr><p>her</p>'],
  [
    'the number of a heading stays',
    '<h1><samp>1.</samp>Title</h1>',
    'samp',
    '<h1><samp>1.</samp>Title</h1><p>other</p>',
  ],
])('%s after a drag, and the caret no longer follows the mouse', async (_what, note, selector, result) => {
  editor.setContent(`${note}<p>other</p>`, { isNoteInit: true })
  const to = pointAt('other', 2)
  const from = pointAt(editor.getBody().querySelector(selector)!)
  const mouse = async (type: 'mousedown' | 'mousemove' | 'mouseup', at: Point, button = 'left') => {
    const seen = new Promise<void>((done) => editor.once(type, () => setTimeout(done)))
    const name = { mousedown: 'mousePressed', mousemove: 'mouseMoved', mouseup: 'mouseReleased' }[type]
    await session.send('Input.dispatchMouseEvent', { type: name, ...at, button, clickCount: 1 })
    await seen
  }
  await mouse('mousedown', from)
  await mouse('mousemove', { x: from.x + 12, y: from.y + 8 })
  await mouse('mousemove', to)
  await mouse('mouseup', to)
  await vi.waitFor(() => expect(shape(editor)).toBe(result))
  const caret = editor.selection.getBookmark(2, true)
  await mouse('mousemove', from, 'none')
  expect(editor.selection.getBookmark(2, true)).toEqual(caret)
})

/** A drop from outside: the event that the browser makes of it. */
function dropFrom(flavours: Record<string, string>, files: readonly File[], at: string) {
  const dataTransfer = new DataTransfer()
  for (const [type, value] of Object.entries(flavours)) dataTransfer.setData(type, value)
  for (const file of files) dataTransfer.items.add(file)
  selectText(editor, at)
  const { x: clientX, y: clientY } = editor.selection.getRng().getBoundingClientRect()
  const event = new DragEvent('drop', {
    dataTransfer,
    clientX: clientX + 1,
    clientY: clientY + 4,
    bubbles: true,
    cancelable: true,
    view: editor.getWin(),
  })
  editor.getBody().firstElementChild?.dispatchEvent(event)
  return event
}

test('a dropped file becomes a picture of the note, any other file nothing', async () => {
  editor.setContent('<p>text</p>', { isNoteInit: true })
  expect(dropFrom({}, [new File(['x'], 'a.pdf', { type: 'application/pdf' })], 'text').defaultPrevented).toBe(true)
  dropFrom({}, [new File(['x'], 'a.png', { type: 'image/png' }), new File(['y'], 'b.png')], 'text')
  await vi.waitFor(() => expect(saved(editor)).toContain('data-mce-jmq-id="dropped.png"'))
  expect(editor.getBody().querySelectorAll('img')).toHaveLength(1)
  expect(editor.getBody().textContent).toContain('text')
})

test('a picture dropped from a web page comes into the note itself', async () => {
  window.MCEAPI = { fetchPicture: async (address) => (address === 'https://x/y.png' ? PICTURE : '') }
  editor.setContent('<p>text</p>', { isNoteInit: true })
  dropFrom({ 'text/html': '<img src="https://x/y.png">' }, [], 'text')
  await vi.waitFor(() => expect(saved(editor)).toContain(`src="${PICTURE}"`))
  expect(saved(editor)).not.toContain('https:')
})

test('a drag whose source has gone before its end is over all the same', async () => {
  editor.setContent('<p>moved</p><p>text</p>', { isNoteInit: true })
  selectText(editor, 'moved')
  editor.getBody().dispatchEvent(new DragEvent('dragstart', { bubbles: true }))
  dropFrom({ 'text/plain': 'moved' }, [], 'text')
  await vi.waitFor(() => expect(editor.getBody().children).toHaveLength(1))
  dropFrom({}, [new File(['x'], 'a.png', { type: 'image/png' })], 'text')
  await vi.waitFor(() => expect(saved(editor)).toContain('data-mce-jmq-id="dropped.png"'))
})

test('what is dropped from outside is cleaned; a line with a to-do takes words only', async () => {
  editor.setContent('<ul data-mce-type="task"><li data-thing-id="t1">do</li></ul>', { isNoteInit: true })
  dropFrom({ 'text/html': '<img src="https://x/y.png">' }, [], 'do')
  dropFrom({ 'text/plain': 'to ' }, [], 'do')
  await vi.waitFor(() => expect(editor.getBody().textContent).toBe('to do'))
  expect(saved(editor)).not.toContain('<img')
  editor.setContent('<p>x</p>')
  dropFrom({ 'text/html': 'a<img src="file:///etc/secret.png">' }, [], 'x')
  await vi.waitFor(() => expect(editor.getBody().textContent).toBe('ax'))
  expect(saved(editor)).not.toContain('secret')
})

test('a note that is dragged over the text leaves the selection alone', () => {
  editor.setContent('<p>first</p><p>second</p>', { isNoteInit: true })
  // an earlier drag may have ended without a word
  editor.getBody().dispatchEvent(new DragEvent('dragend', { bubbles: true }))
  selectText(editor, 'second')
  const { x: clientX, y: clientY } = editor.selection.getRng().getBoundingClientRect()
  selectText(editor, 'first')
  const dataTransfer = new DataTransfer()
  dataTransfer.setData('data', '{}')
  const place = { clientX: clientX + 1, clientY: clientY + 4, view: editor.getWin() }
  const event = new DragEvent('dragover', { dataTransfer, ...place, bubbles: true, cancelable: true })
  editor.getBody().lastElementChild?.dispatchEvent(event)
  expect([event.defaultPrevented, editor.selection.getContent({ format: 'text' })]).toEqual([true, 'first'])
})

test.each(['dragover', 'mousedown'])('a first %s leaves a note where it was scrolled to', (kind) => {
  editor.setContent(Array.from({ length: 200 }, (_, line) => `<p>${line}</p>`).join(''), { isNoteInit: true })
  editor.getWin().getSelection()?.removeAllRanges()
  editor.getBody().blur()
  const last = editor.getBody().lastElementChild as HTMLElement
  last.scrollIntoView()
  const { scrollY } = editor.getWin()
  const { x: clientX, y: clientY } = last.getBoundingClientRect()
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File(['x'], 'x.png', { type: 'image/png' }))
  const place = { clientX: clientX + 1, clientY: clientY + 4, view: editor.getWin() }
  const target = kind === 'dragover' ? last : editor.getDoc().documentElement // beside the text
  target.dispatchEvent(new DragEvent(kind, { dataTransfer, ...place, bubbles: true, cancelable: true }))
  expect([scrollY > 0, editor.getWin().scrollY]).toEqual([true, scrollY])
})
