import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { onPage } from './menus/places.ts'
import { thingsOf } from './plugins/things.ts'
import { openEditor, putCaret, saved, selectText, shape } from './testing.ts'
import type { NoteEditor, RichHostApi, ThingRecord } from './types.ts'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'

const session = cdp() as unknown as { send(method: string, params?: unknown): Promise<unknown> }
const PLUGINS =
  'autoresize jmqsidebar jmqapi jmqquickmenu image lists wordcount jmqtask jmqcrossline jmqhelp formatpainter jmqarrow ' +
  'quickbars insertdatetime searchreplace jmqpaste link jmqheading jmqmarkdown table jmqmdrender'

let editor: NoteEditor
beforeAll(async () => {
  await page.viewport(1100, 700)
  editor = await openEditor('rich', {
    plugins: PLUGINS,
    quickmenu: 'quickH1 quickH2 quickP | quickBulletlist quickTask | quickColor quickHorizontal | quickDelete',
    leftquickmenu: 'jmqheading',
    enable_drag_leftquickmenu: true,
    todo_add_server: true,
    quickbars_insert_toolbar: true,
    quickbars_selection_toolbar: 'blocks | align | bold allColor',
    quickbars_image_toolbar: 'jmqimagerotate jmqimagecrop jmqimagereset jmqimageresizeauto',
  })
  Object.assign(editor.getContainer().style, { width: '1000px', height: '500px' })
})
beforeEach(() => {
  editor.setContent('<p><br></p>', { isNoteInit: true })
  editor.focus()
  editor.selection.setCursorLocation(editor.getBody().firstElementChild!, 0)
})
afterAll(() => editor.remove())

const menuTexts = () => [...document.querySelectorAll('.note-menu__item')].map((one) => one.textContent?.trim())
const handle = () => document.querySelector<HTMLElement>('.note-handle')!

async function mouse(type: string, { x, y }: { x: number; y: number }, buttons = 1) {
  let left = x
  let top = y
  for (let frame = window.frameElement; frame; frame = frame.ownerDocument.defaultView!.frameElement) {
    const outer = frame.getBoundingClientRect()
    left += outer.x
    top += outer.y
  }
  await session.send('Input.dispatchMouseEvent', {
    type,
    x: left,
    y: top,
    button: buttons ? 'left' : 'none',
    buttons,
    clickCount: 1,
  })
}

function middleOf(element: Element) {
  const inFrame = element.ownerDocument === editor.getDoc()
  const box = inFrame ? onPage(editor, element.getBoundingClientRect()) : element.getBoundingClientRect()
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
}

test.each([
  ['the first entry', '/{Enter}x', '<h1>x</h1>'],
  ['the arrow keys', 'a{Enter}/{ArrowDown}{Enter}x', '<p>a</p><h2>x</h2>'],
  ['words that narrow it', '/task{Enter}x', '<ul class="task-container"><li class="task-item">x</li></ul>'],
  ['a word that no entry has', '/zz{Enter}x', '<p>/zz</p><p>x</p>'],
  ['Escape', '/{Escape}{Enter}x', '<p>/</p><p>x</p>'],
  ['not within a word', 'a/{Enter}x', '<p>a/</p><p>x</p>'],
  ['a line across the note', 'a{Enter}/hor{Enter}x', '<p>a</p><hr><p>x</p>'],
  ['the sign that Chinese punctuation has on its key', '、标题{Enter}x', '<h1>x</h1>'],
])('"/" opens a menu: %s', async (_case, keys, expected) => {
  await userEvent.keyboard(keys)
  expect(shape(editor)).toBe(expected)
  expect(menuTexts()).toEqual([])
})

test.each([
  ['with words', ' /delete{Enter}'],
  ['without words', '{Backspace}/delete{Enter}'],
])('"/" deletes a line %s out of a list that came as one, and nothing else', async (_case, keys) => {
  editor.setContent('<ul><li>a</li><li>b<ul><li>c</li></ul></li><li>d</li></ul>', { isNoteInit: true })
  putCaret(editor, 'b')
  await userEvent.keyboard(keys)
  expect(shape(editor)).toBe('<ul><li>a</li></ul><ul><li><ul><li>c</li></ul></li></ul><ul><li>d</li></ul>')
})

test.each([
  ['an empty line', '<p><br></p>', () => editor.focus()],
  ['a selection', '<p>一座桥</p>', () => selectText(editor, '桥')],
])('the bar over %s gives way to a word that is being composed', async (_case, html, show) => {
  editor.setContent(html, { isNoteInit: true })
  show()
  editor.nodeChanged()
  const bar = () => document.querySelector('.tox-pop')
  await vi.waitFor(() => expect(bar()).not.toBeNull())
  await composeWord('lang')
  await vi.waitFor(() => expect(bar()).toBeNull())
  await finishWord('廊')
  expect(editor.getBody().textContent).toContain('廊')
  expect(bar()).toBeNull()
})

test('the bar of an empty line goes with it when the editor gets narrower', async () => {
  Object.assign(editor.getBody().style, { width: '600px', margin: '0 auto' })
  editor.nodeChanged()
  const bar = await vi.waitUntil(() => document.querySelector('.tox-pop'))
  const lineX = () => onPage(editor, editor.getBody().firstElementChild!.getBoundingClientRect()).x
  const distance = () => bar.getBoundingClientRect().x - lineX()
  const before = [lineX(), distance()] as const
  editor.getContainer().style.width = '800px'
  await vi.waitFor(() => expect([lineX(), distance()]).toEqual([before[0] - 100, before[1]]))
  editor.getContainer().style.width = '1000px'
  editor.getBody().removeAttribute('style')
})

test('the bar of a table does not lie over the text that takes its place', async () => {
  editor.setContent('<p>甲</p><table><tbody><tr><td>乙</td></tr></tbody></table><p>丙</p>')
  putCaret(editor, '乙')
  await vi.waitUntil(() => document.querySelector('.tox-pop'))
  editor.setContent('<p>丁</p>')
  expect(document.querySelector('.tox-pop')).toBeNull()
})

test('the bar over a selection that ends out of sight stays in the window', async () => {
  editor.setContent(`<p>头</p>${'<p>桥</p>'.repeat(99)}<p>尾</p>`, { isNoteInit: true })
  editor.focus()
  editor.getWin().scrollTo(0, 800)
  selectText(editor, '头', '尾')
  const view = editor.iframeElement!.getBoundingClientRect()
  await vi.waitFor(() => {
    const bar = document.querySelector('.tox-pop__dialog')!.getBoundingClientRect()
    expect([bar.height > 0, bar.top > view.top, bar.bottom < view.bottom]).toEqual([true, true, true])
  })
})

test.each([
  ['a-->', 'a→'],
  ['a--》', 'a→'],
  ['《--', '←'],
])('%s and a blank make an arrow', async (typed, expected) => {
  await userEvent.keyboard(`${typed} b`)
  expect(shape(editor)).toBe(`<p>${expected} b</p>`)
})

test('the handle beside a block opens its menu; pulled, it moves the block in one undo step', async () => {
  editor.setContent('<p>one</p><p>two</p><ol start="1"><li>three</li></ol>', { isNoteInit: true })
  // The bar of the empty line that stood here a moment ago.
  await vi.waitFor(() => expect(document.querySelector('.tox-pop')).toBeNull())
  const [one, , three] = [...editor.getBody().children] as HTMLElement[]
  await mouse('mouseMoved', middleOf(one!), 0)
  await vi.waitFor(() => expect(handle().hidden).toBe(false))
  const from = middleOf(handle())
  await mouse('mousePressed', from)
  await mouse('mouseReleased', from)
  await vi.waitFor(() => expect(menuTexts()).toContain('H1一级标题'))
  await userEvent.keyboard('{Enter}')
  expect(shape(editor)).toBe('<h1>one</h1><p>two</p><ol><li>three</li></ol>')

  await mouse('mouseMoved', middleOf(editor.getBody().firstElementChild!), 0)
  await vi.waitFor(() => expect(handle().hidden).toBe(false))
  const to = middleOf(three!)
  await mouse('mousePressed', middleOf(handle()))
  await mouse('mouseMoved', { x: to.x, y: to.y - 20 })
  await mouse('mouseMoved', { x: to.x, y: to.y + 4 })
  await mouse('mouseReleased', { x: to.x, y: to.y + 4 })
  expect(shape(editor)).toBe('<p>two</p><ol><li>three</li></ol><h1>one</h1>')
  editor.undoManager.undo()
  expect(shape(editor)).toBe('<h1>one</h1><p>two</p><ol><li>three</li></ol>')

  editor.disableModule = { ...editor.disableModule, jmqLeftQuickMenu: true }
  await mouse('mouseMoved', middleOf(three!), 0)
  expect(handle().hidden).toBe(true)
  editor.disableModule = { ...editor.disableModule, jmqLeftQuickMenu: false }
})

test('the menu beside one of several marked lines is for all of them, and sets what not all have', async () => {
  editor.setContent('<h1>one</h1><p>two</p><p>three</p>', { isNoteInit: true })
  await vi.waitFor(() => expect(document.querySelector('.tox-pop')).toBeNull())
  selectText(editor, 'one', 'two')
  for (const [name, expected] of [
    ['一级标题', '<h1>one</h1><h1>two</h1><p>three</p>'],
    ['无序列表', '<ul><li>one</li></ul><ul><li>two</li></ul><p>three</p>'],
  ] as const) {
    await mouse('mouseMoved', middleOf(editor.getBody().children[1]!), 0)
    await vi.waitFor(() => expect(handle().hidden).toBe(false))
    await userEvent.click(handle())
    await userEvent.click(page.getByRole('menuitem', { name }))
    expect(shape(editor)).toBe(expected)
  }
})

test('the bar over several lines sets the format that not all of them have', async () => {
  editor.setContent('<h1>one</h1><p>two</p>', { isNoteInit: true })
  selectText(editor, 'one', 'two')
  editor.nodeChanged()
  // the second time nothing changes, and the keyboard is back in the text, too
  for (const _time of [1, 2]) {
    await userEvent.click(page.getByRole('button', { name: '一级标题' }))
    await userEvent.click(page.getByRole('menuitemcheckbox', { name: '一级标题' }))
    expect(shape(editor)).toBe('<h1>one</h1><h1>two</h1>')
    expect(editor.hasFocus()).toBe(true)
    await expect.element(page.getByRole('button', { name: '一级标题' })).toBeVisible()
  }
})

test('the menu of a block sets its number, and cuts it', async () => {
  editor.setContent('<ol start="1"><li>a</li></ol><ol start="2"><li>b</li></ol>', { isNoteInit: true })
  await vi.waitFor(() => expect(document.querySelector('.tox-pop')).toBeNull())
  const choose = async (text: string) => {
    await mouse('mouseMoved', middleOf(editor.getBody().firstElementChild!), 0)
    await vi.waitFor(() => expect(handle().hidden).toBe(false))
    await userEvent.click(handle())
    await userEvent.click(page.getByRole('menuitem', { name: text }))
  }
  await choose('设置编号')
  await userEvent.keyboard('7{Enter}')
  expect(saved(editor).match(/ start="\d+"/g)).toEqual([' start="7"', ' start="8"'])
  await choose('剪切')
  expect(shape(editor)).toBe('<ol><li>b</li></ol>')
})

test('the dialog of a table has only what a note stores', async () => {
  editor.setContent('<table border="1"><tbody><tr><td>a</td></tr></tbody></table>', { isNoteInit: true })
  putCaret(editor, 'a')
  editor.execCommand('mceTableProps')
  const dialog = page.getByRole('dialog')
  const fields = () => [...dialog.element().querySelectorAll('label')].map(({ textContent }) => textContent)
  expect(fields()).toEqual(['宽度', '高度', '边框宽度', '标题', '显示标题'])
  await userEvent.fill(dialog.getByLabelText('宽度'), '50%')
  await userEvent.keyboard('{Enter}')
  expect(saved(editor)).toContain(' width: 50%;')
})

test('numbered headings count on when one comes or goes', async () => {
  const mark = '<samp contenteditable="false">1.</samp>'
  editor.setContent(`<h1>${mark}a</h1><h2>${mark}b</h2><h2>${mark}c</h2><h1>x</h1><h1>${mark}d</h1>`, {
    isNoteInit: true,
  })
  const numbers = () => [...editor.getBody().querySelectorAll('samp')].map((one) => one.textContent)
  ;(editor.plugins['jmqheading'] as { updateAllHeadTag(): void }).updateAllHeadTag()
  expect(numbers()).toEqual(['1.', '1.1', '1.2', '1.'])
  selectText(editor, 'b')
  editor.execCommand('FormatBlockH', false, 'p')
  expect(numbers()).toEqual(['1.', '1.1', '1.'])
})

test('a new numbered heading is one undo step with its number', async () => {
  editor.setContent('<h1><samp>1.</samp>a</h1><ol><li>b</li></ol>', { isNoteInit: true })
  putCaret(editor, 'b')
  await userEvent.keyboard('{Control>}1{/Control}')
  expect(shape(editor)).toBe('<h1><samp>1.</samp>a</h1><h1><samp>2.</samp>b</h1>')
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(shape(editor)).toBe('<h1><samp>1.</samp>a</h1><ol><li>b</li></ol>')
})

const found = () =>
  [...((editor.getWin() as Window & typeof globalThis).CSS.highlights.get('found-words') ?? [])]
    .map(String)
    .map((hit) => hit.replace('\uFEFF', ''))

test('a search is no change of the note, and Escape leads back into the text', async () => {
  editor.setContent('<p>a bridge</p>', { isNoteInit: true })
  await userEvent.keyboard('{Control>}f{/Control}')
  await userEvent.fill(document.querySelector('.note-search input')!, 'bridge')
  await vi.waitFor(() => expect(found()).toEqual(['bridge']))
  editor.dispatch('blur')
  await userEvent.keyboard('{Escape}')
  expect([window.JSHook?.getIsChanged?.(), editor.undoManager.hasUndo()]).toEqual([false, false])
  await userEvent.keyboard('s')
  expect(shape(editor)).toBe('<p>a bridges</p>')

  await userEvent.keyboard('{Control>}f{/Control}')
  putCaret(editor, 'a')
  await userEvent.keyboard('n old')
  await userEvent.click(document.querySelector('.note-search .note-tool:last-child')!)
  await userEvent.keyboard('er')
  expect(shape(editor)).toBe('<p>an older bridges</p>')
})

test('a press beside the buttons of the bar over a selection, and Escape in its menu, leave the keys to the text', async () => {
  editor.setContent('<p>a bridge</p>', { isNoteInit: true })
  selectText(editor, 'bridge')
  const bar = await vi.waitUntil(() => document.querySelector('.tox-pop__dialog'))
  // between the buttons and on the word count, where the browser would take the focus away
  for (const place of [bar, document.querySelector('.tox-statusbar__wordcount')!])
    expect(place.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))).toBe(false)
  await userEvent.click(await vi.waitUntil(() => document.querySelector('.tox-pop [data-mce-name="blocks"]')))
  await vi.waitFor(() => expect(document.activeElement?.closest('.tox-menu')).toBeTruthy())
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(editor.hasFocus()).toBe(true))
  await userEvent.keyboard('{End} is here')
  expect(shape(editor)).toBe('<p>a bridge is here</p>')
})

test('the outline follows the note and leads to its headings', async () => {
  editor.setContent(`<h1>A</h1>${'<p>x</p>'.repeat(20)}${'<h2>b</h2>'.repeat(40)}<h2>C</h2>${'<p>y</p>'.repeat(60)}`, {
    isNoteInit: true,
  })
  editor.execCommand('JmqShowOutline')
  const outline = document.querySelector<HTMLElement>('.note-outline.is-beside')!
  await vi.waitFor(() => expect(outline.textContent).toBe(`A${'b'.repeat(40)}C`))
  expect(outline.hidden).toBe(false)
  const current = () => outline.querySelector('[aria-current]')
  editor.getWin().scrollTo(0, 1e6)
  await vi.waitFor(() => expect(current()?.textContent).toBe('C'))
  expect(current()!.getBoundingClientRect().bottom).toBeLessThanOrEqual(outline.getBoundingClientRect().bottom)
  await userEvent.click(outline.firstElementChild!)
  expect(editor.getWin().scrollY).toBeLessThan(100)
  expect(current()?.textContent).toBe('A')

  editor.setContent(`<h2>1</h2><p>x</p><h2>2</h2><p>x</p><h2>3</h2>${'<p>x</p>'.repeat(100)}`)
  const height = editor.getWin().innerHeight
  while (editor.getDoc().documentElement.scrollHeight > height + 200) editor.getBody().lastElementChild?.remove()
  editor.getWin().scrollTo(0, 0)
  await vi.waitFor(() => expect([outline.textContent, current()?.textContent]).toEqual(['123', '1']))
  const scrolled = new Promise((done) => editor.getDoc().addEventListener('scroll', done, { once: true }))
  await userEvent.click(outline.children[1]!)
  await scrolled
  expect(current()?.textContent).toBe('2')
  editor.getWin().scrollTo(0, 1e6)
  await vi.waitFor(() => expect(current()?.textContent).toBe('3'))

  const style = editor.getDoc().head.appendChild(editor.getDoc().createElement('style'))
  style.textContent = 'body > :nth-child(n + 3) { display: none }' // the rest of a long text is drawn later
  editor.setContent(`<h2>one</h2><p>x</p>${'<h2>more</h2>'.repeat(90)}`)
  await vi.waitFor(() => expect(current()?.textContent).toBe('one'))
  expect(outline.scrollTop).toBe(0)
  style.remove()
  editor.execCommand('jmqhideoutline', false, true)
  expect(outline.hidden).toBe(true)
})

test('side columns open and close by command, one at a time', async () => {
  const shown = () => [...document.querySelectorAll('.note-tools')].filter((one) => one.checkVisibility()).length
  editor.execCommand('JmqShowTools')
  await vi.waitFor(() => expect(shown()).toBe(1))
  editor.execCommand('JmqToggleHelp')
  await vi.waitFor(() => expect(document.querySelector('.note-help')?.checkVisibility()).toBe(true))
  await vi.waitFor(() => expect(shown()).toBe(1))
  editor.execCommand('JmqHideHelp')
  await vi.waitFor(() => expect(shown()).toBe(0))
})

test('searching marks, counts and replaces, and leaves nothing in the note', async () => {
  editor.setContent('<p>bridge and Bridge</p><p>a bridge</p>', { isNoteInit: true })
  await userEvent.keyboard('{Control>}f{/Control}')
  const bar = document.querySelector<HTMLElement>('.note-search')!
  const [words] = bar.querySelectorAll('input')
  await userEvent.fill(words!, 'bridge')
  await vi.waitFor(() => expect(bar.querySelector('output')?.textContent).toBe('1/3'))
  expect(window.JSHook?.isSearchDialogExist?.()).toBe(true)
  expect(saved(editor)).not.toContain('<span')
  await userEvent.keyboard('{Tab}road{Enter}')
  expect(editor.getBody().textContent).toBe('road and Bridgea bridge')
  putCaret(editor, 'a ')
  await userEvent.keyboard('bridge-')
  await userEvent.click(bar.querySelector('button:last-child:not(.note-tool)')!)
  expect([bar.querySelector('output')?.textContent, bar.classList.contains('is-empty')]).toEqual(['✓ 3', false])
  await userEvent.keyboard('{Escape}')
  expect(bar.hidden).toBe(true)
  expect(shape(editor)).toBe('<p>road and road</p><p>a road-road</p>')
})

test('words are found in links and over their edges, and replaced everywhere else', async () => {
  const link = '<a href="https://a.b">the bridge</a>'
  editor.setContent(`<p>see ${link} here</p><p>a <strong>bri</strong>dge</p><p>bri</p><p>dge</p><p>bridge</p>`, {
    isNoteInit: true,
  })
  putCaret(editor, 'see ')
  await userEvent.keyboard('{Control>}f{/Control}')
  const bar = document.querySelector<HTMLElement>('.note-search')!
  const [words, other] = bar.querySelectorAll('input')
  await userEvent.fill(words!, 'see the')
  await vi.waitFor(() => expect(found()).toEqual(['see the']))
  await userEvent.fill(words!, 'bridge')
  await vi.waitFor(() => expect(found()).toEqual(['bridge', 'bridge', 'bridge']))
  await userEvent.clear(other!)
  await userEvent.click(bar.querySelector('button:last-child:not(.note-tool)')!)
  expect([bar.querySelector('output')?.textContent, found()]).toEqual(['✓ 2 · 1/1', ['bridge']])
  expect(shape(editor)).toBe(`<p>see ${link} here</p><p>a</p><p>bri</p><p>dge</p><p><br></p>`)
  await userEvent.keyboard('{Escape}s')
  expect(shape(editor)).toContain(`${link}s here`)
})

test('hits without anything between are replaced one by one', async () => {
  editor.setContent('<p>哈哈哈哈</p>', { isNoteInit: true })
  await userEvent.keyboard('{Control>}f{/Control}')
  const bar = document.querySelector<HTMLElement>('.note-search')!
  await userEvent.fill(bar.querySelector('input')!, '哈')
  await vi.waitFor(() => expect(found()).toHaveLength(4))
  await userEvent.keyboard('{Tab}嘿嘿{Enter}')
  expect([shape(editor), found()]).toEqual(['<p>嘿嘿哈哈哈</p>', ['哈', '哈', '哈']])
  await userEvent.click(bar.querySelector('button:last-child:not(.note-tool)')!)
  expect(shape(editor)).toBe('<p>嘿嘿嘿嘿嘿嘿嘿嘿</p>')
})

test('a new task becomes a to-do when its line is left, if the host allows it', async () => {
  const batchUpdateThing = vi.fn<RichHostApi['batchUpdateThing']>()
  window.MCEAPI = { batchUpdateThing }
  await userEvent.keyboard('[[] call{Enter}')
  expect(batchUpdateThing).not.toHaveBeenCalled()
  editor.getBody().classList.add('todo-add-server')
  await userEvent.keyboard('write{Enter}')
  expect(batchUpdateThing).toHaveBeenCalledTimes(1)
  const { id, ...thing } = JSON.parse(batchUpdateThing.mock.calls[0]![0])
  expect(thing).toMatchObject({ type: 'add', title: 'write' })
  expect(saved(editor).match(/data-thing-id="([^"]*)"/g)).toEqual([`data-thing-id="${id}"`])
  expect(JSON.parse(decodeURIComponent(window.JSHook?.getAllThing?.() ?? ''))[id]).toMatchObject({ title: 'write' })
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(saved(editor)).toContain(`data-thing-id="${id}"`)

  editor.setContent('<p>a line</p><p>next</p>', { isNoteInit: true })
  putCaret(editor, 'a line')
  editor.execCommand('inserttask')
  putCaret(editor, 'next')
  expect(JSON.parse(batchUpdateThing.mock.calls[1]![0])).toMatchObject({ type: 'add', title: 'a line' })

  // what was written elsewhere meanwhile brings the whole text anew
  putCaret(editor, 'a line')
  await userEvent.keyboard('{End}{Enter}mail')
  editor.setContent(saved(editor) + '<p>from elsewhere</p>', { isNoteInit: true })
  putCaret(editor, 'mail')
  putCaret(editor, 'from elsewhere')
  expect(JSON.parse(batchUpdateThing.mock.lastCall![0])).toMatchObject({ type: 'add', title: 'mail' })
  editor.getBody().classList.remove('todo-add-server')
})

const UP_INTO_EMPTIED = '{ArrowUp}{Home}{Shift>}{End}{/Shift}{Delete}{ArrowDown}{Home}{Backspace}{Backspace}'
test.each<[what: string, keys: string, lines: string[], added: string[]]>([
  [
    'is a bullet meanwhile and gets another word',
    '{Home}{Backspace}- {End} Ann{Home}{Backspace}[[] ',
    ['go 1', 'call Ann 2'],
    [],
  ],
  ['is cut in two', '{ArrowLeft}{ArrowLeft}{Enter}', ['go 1', 'ca 2', 'll new'], ['ll']],
  ['is joined with the one before and parted again', '{Home}{Backspace}{Backspace}{Enter}', ['go 1', 'call 2'], []],
  ['comes up into an emptied one', UP_INTO_EMPTIED, ['call 2'], []],
  [
    'is followed by a new one, of which an undo brings back a word',
    '{Enter}mail{Backspace}{Backspace}{Control>}z{/Control}',
    ['go 1', 'call 2', 'mail new'],
    ['mail'],
  ],
])('a to-do stays with its line when that %s', async (_what, keys, lines, added) => {
  const batchUpdateThing = vi.fn<RichHostApi['batchUpdateThing']>()
  window.MCEAPI = { batchUpdateThing }
  editor.getBody().classList.add('todo-add-server')
  const things = { 1: { id: '1', title: 'go' }, 2: { id: '2', title: 'call' } }
  const tasks = Object.values(things).map(
    ({ id, title }) =>
      `<ul class="vizevid-task-container"><li class="vizevid-task-item" data-thing-id="${id}">${title}</li></ul>`,
  )
  editor.setContent(`${tasks.join('')}<p>end</p>`, { isNoteInit: true })
  editor.execCommand('SetThingCacheData', false, things)
  putCaret(editor, 'call')
  await userEvent.keyboard(keys)
  putCaret(editor, 'end')
  const made = batchUpdateThing.mock.calls.map(([json]) => (JSON.parse(json) as ThingRecord).title)
  const ofLine = (line: Element) => line.getAttribute('data-thing-id')?.replace(/..+/, 'new')
  expect(editor.dom.select('li').map((line) => `${line.textContent} ${ofLine(line)}`)).toEqual(lines)
  expect(made).toEqual(added)
  editor.getBody().classList.remove('todo-add-server')
})

test('the buttons of a to-do stay behind its words while somebody writes', async () => {
  editor.setContent(
    '<ul class="vizevid-task-container"><li class="vizevid-task-item" data-thing-id="t">call</li></ul>',
    { isNoteInit: true },
  )
  editor.execCommand('SetThingCacheData', false, { t: { id: 't', title: 'call' } })
  putCaret(editor, 'call')
  await userEvent.keyboard('{End}')
  const button = page.getByRole('button', { name: '截止时间' })
  await expect.element(button).toBeVisible()
  await composeWord('zhong yao de shi')
  const words = editor.dom.createRng()
  words.selectNodeContents(editor.dom.select('li')[0]!)
  const { right } = onPage(editor, words.getBoundingClientRect())
  expect(button.element().getBoundingClientRect().left).toBeGreaterThan(right)
  await finishWord('重要的是')
})

test('a tick can be undone at once, also when nobody has written in the note yet', async () => {
  const line = (text: string) => `<ul class="vizevid-task-container"><li class="vizevid-task-item">${text}</li></ul>`
  editor.setContent(`${'<p>text</p>'.repeat(40)}${line('a')}${line('b')}`, { isNoteInit: true })
  const outside = document.body.appendChild(document.createElement('button'))
  outside.focus()
  outside.remove()
  expect(editor.hasFocus()).toBe(false)
  const item = editor.dom.select('li')[1]!
  item.scrollIntoView()
  const { scrollY } = editor.getWin()
  const { x, y, height } = item.getBoundingClientRect()
  const box = onPage(editor, new DOMRect(x - 20, y + height / 2))
  for (const type of ['mousePressed', 'mouseReleased']) await mouse(type, box)
  await expect.poll(() => item.classList.contains('active')).toBe(true)
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([editor.dom.select('li.active').length, editor.getWin().scrollY]).toEqual([0, scrollY])
})

test('a to-do that was ticked and renamed elsewhere is not put back by its line', async () => {
  editor.setContent(
    '<ul class="vizevid-task-container"><li class="vizevid-task-item" data-thing-id="t">call</li></ul>',
    { isNoteInit: true },
  )
  const reported = () => JSON.parse(decodeURIComponent(window.JSHook?.getAllThing?.() ?? '')).t
  editor.execCommand('SetThingCacheData', false, { t: { id: 't', title: 'call Ann', doneFlag: 1 } })
  editor.dispatch('blur')
  expect([shape(editor).includes('task-item active'), window.JSHook?.getIsChanged?.()]).toEqual([true, false])
  expect(reported()).toMatchObject({ type: '', title: 'call Ann', doneFlag: 1 })
  putCaret(editor, 'call')
  await userEvent.keyboard('s')
  expect(reported()).toMatchObject({ type: 'update', title: 'calls', doneFlag: 1 })
})

test('the words of neighbouring cells, of nested lines and around a picture are counted one by one', () => {
  const row = '<tr><td>red</td><td><strong>bl</strong>ue</td></tr>'
  const list = '<ul><li>one<ul><li>two</li><li>three</li></ul></li></ul>'
  editor.setContent(`<table><tbody>${row}${row}</tbody></table>${list}<p>a<br>b<img src="a.png">c</p>`, {
    isNoteInit: true,
  })
  const { body } = editor.plugins['wordcount'] as { body: { getWordCount(): number } }
  expect(body.getWordCount()).toBe(10)
})

test('a line speaks for its to-do only in what was changed in it, and so does an undo', async () => {
  const task = (id: string) => `<li class="vizevid-task-item" data-thing-id="${id}">${id}</li>`
  editor.setContent(`<ul class="vizevid-task-container">${task('own')}${task('other')}</ul><p>text</p>`, {
    isNoteInit: true,
  })
  const things = thingsOf(editor)!
  const tell = (...records: ThingRecord[]) =>
    editor.execCommand('SetThingCacheData', false, Object.fromEntries(records.map((one) => [one.id, one])))
  const tick = (id: string) => {
    const line = editor.dom.select(`[data-thing-id=${id}]`)[0]!
    editor.undoManager.transact(() => line.classList.toggle('active'))
  }
  const ticked = () => editor.dom.select('li.active').map((line) => line.textContent)
  const [own, other] = ['own', 'other'].map((id) => ({ id, title: id, doneFlag: 0 })) as [ThingRecord, ThingRecord]
  tell(own, other)
  tick('own')
  expect(things.changes()).toEqual([{ id: 'own', doneFlag: 1 }])
  things.settle(things.changes())
  putCaret(editor, 'own')
  await userEvent.keyboard(' here')
  things.settle(things.changes())

  // ticked and renamed in their list
  tell({ ...own, title: 'there', doneFlag: 1 }, { ...other, title: 'there', doneFlag: 1 })
  expect([ticked(), things.changes()]).toEqual([['own here', 'other'], []])
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([ticked(), things.changes()]).toEqual([['own', 'other'], []])
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([ticked(), things.changes()]).toEqual([['other'], [{ id: 'own', doneFlag: 0 }]])
  await userEvent.keyboard('{Control>}y{/Control}')
  expect([ticked(), things.changes()]).toEqual([['own', 'other'], []])

  // reopened there
  tell({ ...own, title: 'there', doneFlag: 0 })
  await userEvent.keyboard('{Control>}z{/Control}{Control>}y{/Control}')
  expect([ticked(), things.changes()]).toEqual([['other'], []])

  // reopened there while its line was deleted here
  editor.undoManager.transact(() => editor.dom.select('[data-thing-id=other]')[0]?.remove())
  tell({ ...other, title: 'there', doneFlag: 0 })
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([editor.dom.select('li').length, ticked(), things.changes()]).toEqual([2, [], []])
})

test('a line leaves its to-do the name that it has got elsewhere, until both say the same', async () => {
  const things = thingsOf(editor)!
  const tell = (title: string) => editor.execCommand('SetThingCacheData', false, { t: { id: 't', title } })
  const open = (text: string, storedTitle: string) => {
    const line = `<li class="vizevid-task-item" data-thing-id="t">${text}</li>`
    editor.setContent(`<ul class="vizevid-task-container">${line}</ul>`, { isNoteInit: true })
    tell(storedTitle)
    putCaret(editor, text)
  }
  const stored = () => JSON.parse(decodeURIComponent(things.all())).t.title
  open('buy milk', 'buy milk')
  tell('buy much milk')
  await userEvent.keyboard('{End} today')
  expect([stored(), things.changes()]).toEqual(['buy milk today', []])
  open('buy milk today', stored())
  tell('buy much milk')
  await userEvent.keyboard('{End}!')
  expect([stored(), things.changes()]).toEqual(['buy milk today!', []])

  tell('buy milk today!')
  await composeWord('wan shang')
  expect(things.changes()).toEqual([])
  await finishWord('晚上')
  expect(things.changes()).toEqual([{ id: 't', title: 'buy milk today!晚上' }])

  open('buy milk', 'buy milk')
  await composeWord('wan shang')
  tell('buy milk')
  tell('buy much milk')
  await finishWord('晚上')
  expect(things.changes()).toEqual([])
})

test('the format painter gives the look of some words to others', async () => {
  editor.setContent('<p><strong>bold</strong> plain</p>', { isNoteInit: true })
  putCaret(editor, 'bold', 2)
  editor.execCommand('mceToggleFormatPainter')
  selectText(editor, 'plain')
  editor.dispatch('mouseup')
  await vi.waitFor(() => expect(shape(editor)).toBe('<p><strong>bold</strong> <strong>plain</strong></p>'))
  expect(editor.queryCommandState('mceToggleFormatPainter')).toBe(false)
})

test('a text that is still arriving is drawn as it comes, and is one undo step', async () => {
  editor.setContent('<p>before</p><p><br></p>', { isNoteInit: true })
  editor.selection.setCursorLocation(editor.getBody().lastElementChild!, 0)
  const done = vi.fn<() => void>()
  const { complete } = (editor.plugins['jmqmdrender'] as { getEventNames(): { complete: string } }).getEventNames()
  editor.on(complete, done)
  editor.execCommand('JmqMdRenderStart')
  editor.execCommand('JmqMdRenderMiddle', false, { md: '# 一\n- ' })
  editor.execCommand('JmqMdRenderMiddle', false, { md: 'a\n- b' })
  await vi.waitFor(() => expect(editor.getBody().textContent).toContain('a'))
  editor.execCommand('JmqMdRenderEnd')
  expect(done).toHaveBeenCalledTimes(1)
  expect(shape(editor)).toBe('<p>before</p><h1>一</h1><ul><li>a</li></ul><ul><li>b</li></ul>')
  editor.undoManager.undo()
  expect(shape(editor)).toBe('<p>before</p><p><br></p>')
})

test('a click on a picture shows its handles', async () => {
  const svg = encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="200" height="100"/>')
  editor.setContent(`<p>a</p><p><img src="data:image/svg+xml,${svg}"></p>`, { isNoteInit: true })
  const image = editor.getBody().querySelector('img')!
  await image.decode()
  const at = middleOf(image)
  // Each part of the editor hears where the selection is, also those that were added last.
  const heard = vi.fn<() => void>()
  editor.on('NodeChange', heard)
  await mouse('mousePressed', at)
  await mouse('mouseReleased', at)
  expect(heard).toHaveBeenCalled()
  await vi.waitFor(() => expect(editor.getDoc().querySelectorAll('.mce-resizehandle')).toHaveLength(8))
})

test('Enter with a picture picked writes behind it; with the crop frame open it only closes the frame', async () => {
  const svg = encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="200" height="1500"/>')
  editor.setContent(`<p><img src="data:image/svg+xml,${svg}" data-mce-jmq-id="a.png"></p>`, { isNoteInit: true })
  const image = editor.getBody().querySelector('img')!
  await image.decode()
  editor.selection.select(image)
  editor.nodeChanged()
  await vi.waitFor(() => document.querySelector<HTMLElement>('.tox-pop [data-mce-name="jmqimagecrop"]')!.click())
  const frame = () => document.querySelector('.note-crop')
  await vi.waitFor(() => expect(frame()).not.toBeNull())
  const before = saved(editor)
  await userEvent.keyboard('x{Enter}')
  expect(frame()).toBeNull()
  expect(saved(editor)).toBe(before)
  await userEvent.keyboard('{Enter}x')
  expect(shape(editor)).toMatch(/^<p><img [^>]*><\/p><p>x<\/p>$/)
})

test('the side column closes though the editor is hidden in the same moment', async () => {
  const frame = editor.getContainer()
  const isOpen = () => frame.querySelector('.note-tools')?.checkVisibility() ?? false
  editor.execCommand('JmqShowTools')
  await vi.waitUntil(isOpen)
  editor.execCommand('JmqHideTools')
  frame.style.display = 'none'
  await new Promise(requestAnimationFrame)
  frame.style.display = ''
  expect(isOpen()).toBe(false)
})
