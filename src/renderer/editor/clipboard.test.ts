import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { picturesArrived, earlyPictures } from './behaviour/pending_pictures.ts'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'
import { textsIn } from '../shared/text_ranges.ts'
import { thingsOf } from './plugins/things.ts'
import { openEditor, putCaret, saved, selectText, shape } from './testing.ts'
import type { HostApi, NoteEditor, StoredImage } from './types.ts'

const session = cdp() as unknown as { send(method: string, params?: unknown): Promise<unknown> }
const INTERNAL = 'x-hugerte/html'
const FOLDER = '/data/u/n2/res'
const DOT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg=='

let editor: NoteEditor
let host: ReturnType<typeof fakeHost>
beforeAll(async () => {
  editor = await openEditor('rich', { post_paste_markdown: true })
})
beforeEach(() => {
  host = fakeHost()
  window.MCEAPI = { ...host, isOwnPicture: (address) => address.includes('/data/u/') }
  editor.execCommand('SetNoteId', false, 'n2')
  editor.setContent('<p><br></p>', { isNoteInit: true })
  editor.focus()
})
afterAll(() => editor.remove())

function fakeHost() {
  const copied = { objectName: 'n2_new.png', imagePath: 'file:///new.png' }
  const shot = { imagePath: 'file:///shot.png', objectName: 'shot.png' }
  return {
    getResPath: vi.fn<HostApi['getResPath']>(() => FOLDER),
    addImgFile: vi.fn<HostApi['addImgFile']>(async () => ({ code: 200, data: copied })),
    addImageFromPaste: vi.fn<HostApi['addImageFromPaste']>(async () => shot),
  }
}

/** What another program, or a page that means harm, has put on the clipboard. */
function paste(flavours: Record<string, string>, files: readonly File[] = [], into: Element = editor.getBody()) {
  const clipboardData = new DataTransfer()
  for (const [type, value] of Object.entries(flavours)) clipboardData.setData(type, value)
  for (const file of files) clipboardData.items.add(file)
  into.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
}

const LISTS =
  '<ol data-mce-type="orderList" start="1"><li>一</li></ol><ol data-mce-type="orderList" start="2"><li>二</li></ol>' +
  '<ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item active" data-thing-id="t1">做</li></ul>' +
  '<ul data-mce-type="unorderList"><li style="list-style-type: none;" data-lw="1">' +
  '<ul data-mce-type="unorderList"><li>深</li></ul></li></ul><p>尾</p>'

test('a copy pastes back as the exact lists, with tasks that belong to no to-do', async () => {
  editor.setContent(`<p>前</p>${LISTS}<p><br></p>`, { isNoteInit: true })
  const before = shape(editor)
  selectText(editor, '一', '尾')
  await userEvent.keyboard('{Control>}c{/Control}')
  editor.selection.setCursorLocation(editor.getBody().lastElementChild!, 0)
  await userEvent.keyboard('{Control>}v{/Control}')
  const [, first = '', second = ''] = /^<p>前<\/p>(.*<p>尾<\/p>)(.*)$/.exec(shape(editor)) ?? []
  expect(before).toContain('data-thing-id')
  expect(second || first).not.toBe('')
  expect(shape(editor)).toBe(
    before.replace('<p><br></p>', '') + before.slice(8).replace('<p><br></p>', '').replace(' data-thing-id="t1"', ''),
  )
})

test('a task that is cut and pasted keeps its to-do, a copied one never gets it', async () => {
  const [task] = /<ul class="vizevid-task.*?<\/ul>/.exec(LISTS) ?? []
  const press = (key: string) => userEvent.keyboard(`{Control>}${key}{/Control}`)
  const pasteAtEnd = async () => {
    editor.selection.setCursorLocation(editor.getBody().appendChild(editor.dom.create('p', {}, '<br>')), 0)
    await press('v')
    return saved(editor)
      .match(/<li[^>]*>做<\/li>/g)
      ?.map((line) => [/active/.test(line), /"t1"/.test(line)])
  }
  const tell = (doneFlag: number) =>
    editor.execCommand('SetThingCacheData', false, { t1: { id: 't1', title: '做', doneFlag } })
  for (const [key, doneFlag, expected] of [
    ['x', 1, [true, true]],
    ['x', 0, [false, true]],
    ['c', 1, [false, false]],
  ] as const) {
    editor.setContent(`<p>前</p>${task}<p>尾</p>`, { isNoteInit: true })
    tell(1)
    selectText(editor, '做')
    await press(key)
    tell(doneFlag)
    editor.execCommand('Delete')
    expect(await pasteAtEnd()).toEqual([expected])
    expect(await pasteAtEnd()).toEqual([expected, [false, false]])
  }
})

test.each(['words', 'line'])('the %s of a task cut into another note and back keep its to-do', async (taken) => {
  const press = (key: string) => userEvent.keyboard(`{Control>}${key}{/Control}`)
  const open = (html: string, things = {}) => {
    editor.setContent(html, { isNoteInit: true })
    editor.execCommand('SetThingCacheData', false, things)
    editor.focus()
  }
  const things = { t1: { id: 't1', title: '做', doneFlag: 1 } }
  open(`<p>前</p>${/<ul class="vizevid-task.*?<\/ul>/.exec(LISTS)?.[0]}<p>尾</p>`, things)
  selectText(editor, '做')
  await press('x')
  const rest = taken === 'words' ? saved(editor) : '<p>前</p><p>尾</p>'
  open('<p><br></p>')
  await press('v')
  expect(saved(editor)).toMatch(/^(?!.*data-thing-id).*做/)
  selectText(editor, '做')
  await press('x')
  open(rest, { t1: { ...things.t1, title: '改' } })
  expect(thingsOf(editor)?.withoutLine()).toEqual([])
  putCaret(editor, '尾', 0)
  await press('v')
  expect(saved(editor)).toMatch(/class="vizevid-task-item active"[^>]* data-thing-id="t1"[^>]*>做</)
  expect(thingsOf(editor)?.withoutLine()).toEqual([])
})

test('a screenshot becomes a file of the note, never a data address', async () => {
  await session.send('Browser.grantPermissions', { permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'] })
  const bytes = Uint8Array.from(atob(DOT), (char) => char.codePointAt(0) ?? 0)
  editor.getWin().focus()
  await userEvent.keyboard('x{Backspace}') // only a page that the user has just used may write to the clipboard
  await editor
    .getWin()
    .navigator.clipboard.write([new ClipboardItem({ 'image/png': new Blob([bytes], { type: 'image/png' }) })])
  await userEvent.keyboard('{Control>}v{/Control}')
  await vi.waitFor(() => expect(saved(editor)).toContain('data-mce-jmq-id="shot.png"'))
  expect(saved(editor)).not.toContain('data:')
  expect(host.addImageFromPaste).toHaveBeenCalledWith(expect.stringMatching(/^data:image\/png;base64,/))
})

test('a picture never lands in the note that was opened meanwhile', async () => {
  const stored = Promise.withResolvers<StoredImage>()
  host.addImageFromPaste.mockReturnValue(stored.promise)
  const empty = new File([], 'a.png', { type: 'image/png' })
  paste({}, [empty])
  await vi.waitFor(() => expect(host.addImageFromPaste).toHaveBeenCalledWith(''))
  paste({}, [empty])
  editor.execCommand('SetNoteId', false, 'n3')
  editor.setContent('<p>other</p>', { isNoteInit: true })
  stored.resolve({ imagePath: 'file:///shot.png', objectName: 'shot.png' })
  await picturesArrived()
  expect(saved(editor)).toBe('<p>other</p>')
})

/** Pastes a picture; the host has stored it when the answer was called. */
async function pasteLargePicture(name: string): Promise<() => Promise<unknown>> {
  const stored = Promise.withResolvers<StoredImage>()
  host.addImageFromPaste.mockReturnValueOnce(stored.promise)
  const calls = host.addImageFromPaste.mock.calls.length
  paste({}, [new File([Uint8Array.from(atob(DOT), (char) => char.charCodeAt(0))], 'a.png', { type: 'image/png' })])
  await vi.waitFor(() => expect(host.addImageFromPaste.mock.calls).toHaveLength(calls + 1))
  return () => {
    stored.resolve({ imagePath: `file://${FOLDER}/${name}`, objectName: name })
    return vi.waitFor(() =>
      expect(earlyPictures.values()).toContainEqual(expect.objectContaining({ objectName: name })),
    )
  }
}

/** The words, how many pictures show, and the names of those that are saved. */
function wordsAndPictures() {
  const names = [...saved(editor).matchAll(/data-mce-jmq-id="([^"]*)"/g)].map(([, name]) => name)
  return [editor.getBody().textContent.replaceAll('\uFEFF', ''), editor.dom.select('img').length, ...names]
}

test('undo takes away a picture alone, also while it is being stored, and redo brings it back', async () => {
  const after = async (keys: string) => {
    await userEvent.keyboard(keys)
    return wordsAndPictures()
  }
  await userEvent.keyboard('ab')
  const [first, second] = [await pasteLargePicture('1.png'), await pasteLargePicture('2.png')]
  expect(await after('cd')).toEqual(['abcd', 2])
  expect(await after('{Control>}z{/Control}')).toEqual(['ab', 2])
  expect(await after('{Control>}z{/Control}')).toEqual(['ab', 1])
  await second()
  expect(wordsAndPictures()).toEqual(['ab', 1])
  expect(await after('{Control>}z{/Control}')).toEqual(['ab', 0])
  expect(await after('{Control>}yyy{/Control}')).toEqual(['abcd', 2, '2.png'])
  await first()
  expect(wordsAndPictures()).toEqual(['abcd', 2, '1.png', '2.png'])
  expect(await after('{Control>}zzz{/Control}')).toEqual(['ab', 0])
  expect(await after('{Control>}yyy{/Control}')).toEqual(['abcd', 2, '1.png', '2.png'])
})

test('a picture that is stored late leaves the keys where somebody types by now', async () => {
  const store = await pasteLargePicture('4.png')
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  await store()
  expect(document.activeElement).toBe(field)
  field.remove()
})

test.each(['a field of the page', 'the title'])('so does one that was dropped or chosen, also in %s', async (place) => {
  const stored = Promise.withResolvers<StoredImage>()
  window.MCEAPI = { addImageFromFile: () => stored.promise }
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File(['x'], 'a.png', { type: 'image/png' }))
  editor.getBody().dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
  const title = editor.getDoc().querySelector('textarea')!
  title.focus()
  const other = document.body.appendChild(document.createElement('input'))
  if (place !== 'the title') other.focus()
  await composeWord('ni')
  stored.resolve({ imagePath: 'file:///1.png', objectName: '1.png' })
  editor.execCommand('jmqUpdateImage', false, { src: 'file:///2.png', objectName: '2.png' })
  await Promise.resolve()
  await composeWord('ni hao')
  await finishWord('你好')
  await picturesArrived()
  await userEvent.keyboard('ab')
  expect([title.value + other.value, saved(editor).match(/<img /g)?.length]).toEqual(['你好ab', 2])
  other.remove()
  window.JSHook?.setMceTitle?.('')
})

test('a chosen picture that waits for a word in another field is a change of the note', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  await composeWord('ni')
  editor.execCommand('jmqUpdateImage', false, { src: 'file:///1.png', objectName: '1.png' })
  window.JSHook?.setIsChanged?.(false)
  await finishWord('你')
  await expect.poll(() => saved(editor)).toContain('<img ')
  expect(window.JSHook?.getIsChanged?.()).toBe(true)
  editor.undoManager.undo()
  expect(saved(editor)).not.toContain('<img ')
  field.remove()
})

test.each([
  ['a picture', '<p>ab</p>'],
  ['lines with a picture', '<p>x</p><p>ab</p><p>y</p>'],
])('%s can be cut and pasted before and after it is stored', async (_case, html) => {
  editor.setContent(html, { isNoteInit: true })
  putCaret(editor, 'ab', 1)
  const store = await pasteLargePicture('3.png')
  const before = editor.getBody().textContent
  const withAll = async (keys: string) => {
    editor.selection.select(editor.getBody(), true)
    await userEvent.keyboard(keys)
    return wordsAndPictures()
  }
  expect(await withAll('{Control>}x{/Control}')).toEqual(['', 0])
  expect(await withAll('{Control>}v{/Control}')).toEqual([before, 1])
  await withAll('{Control>}c{/Control}')
  await store()
  expect(wordsAndPictures()).toEqual([before, 1, '3.png'])
  expect(await withAll('{Control>}v{/Control}')).toEqual([before, 1, '3.png'])
  await vi.waitFor(() => expect(host.addImgFile).toHaveBeenCalledWith(`file://${FOLDER}/3.png`, '3.png'))
})

test('a picture that the host refuses goes, and does not come back out of a copy', async () => {
  const refusal = Promise.withResolvers<StoredImage>()
  host.addImageFromPaste.mockReturnValueOnce(refusal.promise)
  await userEvent.keyboard('ab')
  paste({}, [new File(['x'], 'a.png', { type: 'image/png' })])
  expect(wordsAndPictures()).toEqual(['ab', 1])
  await userEvent.keyboard('{Control>}ac{/Control}')
  refusal.resolve({ imagePath: '', objectName: '' })
  await picturesArrived()
  expect(wordsAndPictures()).toEqual(['ab', 0])
  await userEvent.keyboard('{ArrowRight}{Control>}v{/Control}')
  expect(wordsAndPictures()).toEqual(['abab', 0])
})

test('what is no title goes to the text when it is pasted into the title', async () => {
  const title = editor.getDoc().querySelector('textarea')!
  paste({ 'text/plain': 'Bridges\nof the North' }, [], title)
  expect(saved(editor)).toBe('')
  paste({ 'text/plain': '一\n二\n三\n四' }, [], title)
  paste({ 'text/plain': '一\n二\n三\n五' }, [], title)
  expect(shape(editor)).toBe('<p>一</p><p>二</p><p>三</p><p>五</p><p>一</p><p>二</p><p>三</p><p>四</p>')
  paste({}, [new File([], 'a.png', { type: 'image/png' })], title)
  await vi.waitFor(() => expect(saved(editor)).toContain('data-mce-jmq-id="shot.png"'))
  expect(title.value).toBe('')
})

test('other programs get a large picture as large as it is shown', async () => {
  const source = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="4000" height="2000"/>')}`
  editor.setContent(`<p>a</p><p><img src="${source}" data-mce-jmq-id="a.png"></p><p>b</p>`, { isNoteInit: true })
  const image = editor.getBody().querySelector('img')!
  await image.decode()
  selectText(editor, 'a', 'b')
  const clipboardData = new DataTransfer()
  editor.getBody().dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
  expect(image.offsetWidth).toBeLessThan(4000)
  expect(clipboardData.getData('text/html')).toContain(`data-mce-jmq-id="a.png" width="${image.offsetWidth}" height="`)
})

test('a picture copied from another note brings its file', async () => {
  const source = 'file:///data/u/n1/res/a.png'
  editor.setContent(`<p><img src="${source}" width="64" height="40" data-mce-jmq-id="a.png"></p><p>x</p>`, {
    isNoteInit: true,
  })
  editor.selection.select(editor.getBody().querySelector('img')!)
  await userEvent.keyboard('{Control>}c{/Control}')
  editor.setContent('<p>y</p>', { isNoteInit: true })
  putCaret(editor, 'y')
  const stored = Promise.withResolvers<Awaited<ReturnType<HostApi['addImgFile']>>>()
  host.addImgFile.mockReturnValue(stored.promise)
  await userEvent.keyboard('{Control>}v{/Control}')
  expect(saved(editor)).toContain(`src="file://${FOLDER}/a.png"`)
  expect(editor.getBody().querySelector('img')?.getAttribute('src')).toBe(source)
  stored.resolve({ code: 200, data: { objectName: 'n2_new.png', imagePath: 'file:///new.png' } })
  await vi.waitFor(() =>
    expect(saved(editor)).toContain('src="file:///new.png" width="64" height="40" data-mce-jmq-id="n2_new.png"'),
  )
  expect(host.addImgFile).toHaveBeenCalledWith(source, 'a.png')
  editor.undoManager.undo()
  expect(saved(editor)).toBe('<p>y</p>')
})

test('a picture from a page keeps its proportions in a text note', async () => {
  const picture =
    '<img src="file:///data/u/n1/res/a.png" data-mce-jmq-id="a.png" width="1600" height="500" data-data="x">'
  paste({ [INTERNAL]: `<p>a</p><p>${picture}</p>`, 'text/html': picture, 'text/plain': 'a' })
  const image = editor.getBody().querySelector('img')!
  image.src = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="1600" height="500"/>')}`
  await image.decode()
  expect(image.offsetWidth / image.offsetHeight).toBeCloseTo(1600 / 500, 1)
})

test.each([
  ['a secret of this computer', '<img src="file:///etc/secret.png" data-mce-jmq-id="a.png">'],
  ['a way out of the folder', '<img src="file:///data/u/n1/res/a.png" data-mce-jmq-id="../../a.png">'],
  ['a path from the page', '<img src="../../secret.png">'],
  ['a path without a name', '<img src="/etc/secret.png">'],
  [
    'a script',
    '<img src="x" onerror="parent.hit = 1"><a href="javascript:parent.hit = 1">x</a><svg onload="parent.hit = 1">',
  ],
  ['a broken encoding', '<!-- x-hugerte/encode-html --><!-- %E0%A4%A -->'],
])('the clipboard cannot bring in %s', async (_case, html) => {
  paste({ [INTERNAL]: `<p>a</p>${html}<p>b</p>`, 'text/html': html, 'text/plain': 'ab' })
  expect(saved(editor)).toMatch(/a.*b/)
  expect(saved(editor)).not.toMatch(/secret|\.\.|script|onerror|file:/)
  expect((window as { hit?: number }).hit).toBeUndefined()
})

const quoted = (text: string, level: number) => `<p style="--quote-level: ${level};" data-level="${level}">${text}</p>`

/** Each row is its cells, with blanks between them. */
const table = (...rows: string[]) =>
  `<table><tbody>${rows.map((row) => `<tr><td>${row.replaceAll(' ', '</td><td>')}</td></tr>`).join('')}</tbody></table>`

test.each([
  [
    'a page gives its text',
    '<h1>T</h1><p>a<img src="https://x/y.png"> <b>b</b></p>',
    '<h1>T</h1><p>a <strong>b</strong></p>',
  ],
  ['code keeps its lines', '<pre>if a:\n  b\n c</pre>', '<p>if a:</p><p>\u00A0\u00A0b</p><p>\u00A0c</p>'],
  [
    'sections stay apart',
    '<section>a</section><blockquote>b<p>c</p><blockquote>d</blockquote></blockquote>',
    `<p>a</p>${quoted('b', 0)}${quoted('c', 0)}${quoted('d', 1)}`,
  ],
  [
    'sections and breaks of a quotation are its lines',
    '<blockquote><section><section>a</section><section>b<br>c</section></section></blockquote><blockquote>d<br>e<br><br>f</blockquote>',
    ['a', 'b', 'c', 'd', 'e', '<br>', 'f'].map((text) => quoted(text, 0)).join(''),
  ],
  [
    'bold and italics set by style',
    '<p><span style="font-weight:700">a</span><span style="font-style: italic">b</span></p>' +
      '<p style="font: bold 12px serif">c<span style="font-weight: 400">d</span></p><h1 style="font-weight: bold">e</h1>',
    '<p><strong>a</strong><em>b</em></p><p><strong>c</strong>d</p><h1>e</h1>',
  ],
  ['a heading stays whole', '<h2><a href="https://x/">a</a> b</h2>', '<h2>a b</h2>'],
  ['what is said not to be bold', '<b style="font-weight:normal"><p>a</p></b>', '<p>a</p>'],
  [
    'quoted mail stays quoted',
    '<div>&gt; a</div><div>b</div><div><br></div><div>c</div>',
    '<p>&gt; a</p><p>&gt; b</p><p><br></p><p>&gt; c</p>',
  ],
  [
    'a line that begins with ">" flattens nothing',
    '<h1>T</h1><p>&gt; ls</p><table><tr><td>&gt;100</td><td>b</td></tr></table>',
    `<h1>T</h1><p>&gt; ls</p>${table('&gt;100 b')}<p><br></p>`,
  ],
  [
    'merged cells leave the others under their heads',
    '<table><tr><td rowspan=2>a</td><td colspan=2>b</td><td>c</td></tr><tr><td>d</td><td>e</td><td>f</td></tr>' +
      '<tr><td colspan=100>g</td></tr></table>',
    `${table('a b <br> c', '<br> d e f', 'g <br> <br> <br>')}<p><br></p>`,
  ],
  [
    'columns fit the words of the note, not those of a spreadsheet',
    '<table width="36"><col width="36"><tr><td width="36" style="width:27pt">周三</td></tr></table>',
    `${table('周三')}<p><br></p>`,
  ],
  [
    'raised and lowered text keeps a sign of it',
    '<p>10<sup>6</sup> H<sub>2</sub>O e<sup>x+1</sup> 2<span style="vertical-align:super">-3</span> a<sup>[1]</sup></p>',
    '<p>10⁶ H₂O e^(x+1) 2⁻³ a[1]</p>',
  ],
  [
    'items that hold paragraphs leave none empty between them',
    '<ul>\n<li>\n<p>a</p>\n</li>\n<li>\n<p>b</p>\n<p>c</p>\n</li>\n</ul>',
    '<ul><li>a</li></ul><ul><li>b</li></ul><ul><li>c</li></ul>',
  ],
  [
    'words bring their colours, but not the ink and paper of the page',
    '<span style="color: #202122; background-color: #fff">a</span><span style="color: #333; background: #ff0">b</span>' +
      '<span style="color: red; background-color: white">c</span>' +
      '<span style="color: rgba(0,0,0,.9); background-color: rgba(0,0,0,0)">d</span>' +
      '<span style="color: #e7ecf5; background-color: #111418">e</span>' +
      '<span style="background-color: #002060"><span style="color: white">f</span>g</span>' +
      '<span style="color: #002060">h</span>' +
      '<span style="color: oklch(0.985 0 0); background-color: lab(2.75 0 0)">i</span>',
    '<p>a<span style="color: rgb(51, 51, 51); background-color: rgb(255, 255, 0);">b</span><span style="color: red;">c</span>de' +
      '<span style="background-color: rgb(0, 32, 96);"><span style="color: white;">f</span>g</span>' +
      '<span style="color: #002060;">h</span>i</p>',
  ],
  [
    'light words of a coloured cell stay readable without its colour',
    '<table><tr><td style="background: #4472C4"><span style="color: white">a</span></td>' +
      '<td bgcolor="#4472C4"><font color="#FFFFFF">b</font></td><td><font color="#c00000">c</font></td></tr></table>',
    `${table('a b @').replace('@', '<span style="color: rgb(192, 0, 0);">c</span>')}<p><br></p>`,
  ],
  [
    'bullets of Word are no letters',
    `<p><span style='font-family:Wingdings'><span style='mso-list:Ignore'>l<span> </span></span></span>甲</p>` +
      `<p><span style='font-family:Calibri'><span style='mso-list:Ignore'>1.<span> </span></span></span>乙</p>`,
    '<p>• 甲</p><p>1. 乙</p>',
  ],
  [
    'formulas are words, each once',
    '<p>a <span class="katex"><span class="katex-mathml"><math><semantics><mrow><mi>E</mi><mo>=</mo><mi>m</mi><msup><mi>c</mi><mn>2</mn></msup></mrow>' +
      '<annotation>E=mc^2</annotation></semantics></math></span><span class="katex-html" aria-hidden="true">E=mc2</span></span></p>' +
      '<p><math><mfrac><mn>1</mn><mrow><mi>x</mi><mo>+</mo><msqrt><mi>y</mi></msqrt></mrow></mfrac></math></p>' +
      String.raw`<p><img class="ee_img tr_noresize" src="https://a.cn/equation?tex=x" alt="\frac{a}{b}"></p>`,
    String.raw`<p>a E=mc²</p><p>1/(x+√y)</p><p>\frac{a}{b}</p>`,
  ],
  [
    'paragraphs keep their alignment',
    '<p align="center" style="margin: 0cm">a</p><p align="left">b</p>',
    '<p style="text-align: center;">a</p><p style="text-align: left;">b</p>',
  ],
  ['an anchor without an address is text', '<p><a name="top">a</a> <a href="#b">b</a></p>', '<p>a b</p>'],
])('HTML of other programs: %s', (_case, html, expected) => {
  paste({ 'text/html': html, 'text/plain': 'x' })
  expect(shape(editor)).toBe(expected)
})

test('Hebrew runs from the right, the line around it from the left', () => {
  paste({ 'text/html': '<p dir="rtl">שלום.</p><p>a</p>', 'text/plain': 'x' })
  const [hebrew, latin] = [...editor.getBody().querySelectorAll('p')].map((line) => {
    const range = editor.dom.createRng()
    range.setStart(line.firstChild ?? line, 0)
    range.setEnd(line.firstChild ?? line, 1)
    return range.getBoundingClientRect().left - line.getBoundingClientRect().left
  })
  expect(latin).toBe(0)
  expect(hebrew).toBeGreaterThan(200)
})

test.each([
  ['text/html', '<ol start="5"><li>a</li><li>b</li></ol><p>c</p><ol><li>d</li></ol>', ['5', '6', '1']],
  ['text/plain', '5. a\n6. b\n\nc\n1. d', ['5', '6', '1']],
])('a list in %s that starts at 5 does so', (type, content, numbers) => {
  paste({ [type]: content })
  const lists = [...editor.getBody().querySelectorAll('ol')]
  expect(lists.map((list) => list.getAttribute('start'))).toEqual(numbers)
})

test.each([
  ['# 体积\n3*4*5', '3*4*5'],
  ['# 清理\n```\nrm *.o *.a\n```', 'rm *.o *.a'],
  [
    '# 题\n**3** 个 `a*b*`，[`c`](https://d.cn/)',
    '<h1>题</h1><p><strong>3</strong> 个 <span>a*b*</span>\u200B，<a href="https://d.cn/"',
  ],
  ['先看**四座桥**。\n\n再看人。', '<p>先看<strong>四座桥</strong>。</p><p>再看人。</p>'],
  ['| 日子 | 桥 |\n| --- | --- |\n| 一 | 济川桥 |\n\n\n完', '</table><p>完</p>'],
  ['f(**a, **b)\n2**a + b**2', '<p>f(**a, **b)</p><p>2**a + b**2</p>'],
  [
    '# 段\n```\nif a:\n  b = 1\n\n- c\n```',
    '<h1>段</h1><p>```</p><p>if a:</p><p>\u00A0 b = 1</p><p><br></p><p>- c</p>',
  ],
  [
    '## 题\n\n2*3*4 与 **粗**\n\n  看 <b>\n- 甲',
    '<h2>题</h2><p>2*3*4 与 <strong>粗</strong></p><p>\u00A0 看 &lt;b&gt;</p><ul><li>甲</li></ul>',
  ],
  ['# 装\n- run: |\n    make\n  name: a', '<p># 装</p><p>- run: |</p>'],
  ['| a | b |\n| --- | --- |\n| c | d |\n\nx:\n\n    y {\n        z', '</table><p>x:</p>'],
  ['# 头\n\nclass A:\n\n    def f():\n        g()', '<p># 头</p>'],
  ['# 题\n![雨中](桥 a.png) **粗**', '<h1>题</h1><p>![雨中](桥 a.png) <strong>粗</strong></p>'],
  ['# 题\n> 引\n\n>> 文', '--quote-level: 0;" data-level="0">引</p><p style="--quote-level: 1;"'],
  ['# 题\n学而不思[^1]\n\n[^1]: 《论语》', '<h1>题</h1><p>学而不思[^1]</p><p>[^1]: 《论语》</p>'],
])('marked-up text loses no sign: %j', (text, kept) => {
  paste({ 'text/plain': text })
  expect(shape(editor)).toContain(kept)
})

test('what was pasted last is in sight', () => {
  paste({ 'text/plain': `${'a\n'.repeat(40)}${'长'.repeat(400)}` })
  const caret = editor.selection.getRng().cloneRange()
  caret.setStart(caret.startContainer, 0)
  expect([...caret.getClientRects()].at(-1)!.bottom).toBeLessThanOrEqual(editor.getWin().innerHeight)
})

test('so is a large picture, once it is loaded', async () => {
  const src = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="200" height="300"/>')}`
  paste({ 'text/plain': 'a\n'.repeat(40) })
  editor.execCommand('jmqUpdateImage', false, { src, objectName: 'tall.png' })
  const image = editor.getBody().querySelector('img')!
  await vi.waitFor(() => expect(image.getBoundingClientRect().width).toBe(200))
  expect(Math.floor(image.getBoundingClientRect().bottom)).toBeLessThanOrEqual(editor.getWin().innerHeight)
})

test('Ctrl+Shift+V pastes words alone; marked-up text becomes what it says', async () => {
  editor.setContent('<p>a</p><p><strong>b</strong></p><p>c</p>')
  selectText(editor, 'a', 'b')
  await userEvent.keyboard('{Control>}c{/Control}')
  putCaret(editor, 'c')
  await userEvent.keyboard('{Control>}{Shift>}v{/Shift}{/Control}')
  expect(shape(editor)).toBe('<p>a</p><p><strong>b</strong></p><p>ca</p><p>b</p>')
  editor.setContent('<p><br></p>')
  editor.selection.setCursorLocation(editor.getBody().firstElementChild!, 0)
  paste({ 'text/plain': '# 一\n- <b>a</b>\n- b' })
  expect(shape(editor)).toBe('<h1>一</h1><ul><li>&lt;b&gt;a&lt;/b&gt;</li></ul><ul><li>b</li></ul>')
})

test.each([
  ['behind an item', 2, '<ol><li>cd</li></ol>|<ol><li>e</li></ol>'],
  ['within an item', 1, '<ol><li>c</li></ol>|<ol><li>d</li></ol><ol><li>e</li></ol>'],
])('copied list items stay on their level: %s', (_case, offset, around) => {
  editor.setContent('<ol><li>cd</li></ol><ol><li>e</li></ol>')
  putCaret(editor, 'cd', offset)
  const items = '<ol><li>a</li></ol><ol><li>b</li></ol>'
  paste({ [INTERNAL]: items, 'text/html': items, 'text/plain': 'a b' })
  expect(shape(editor)).toBe(around.replace('|', items))
})

const QUOTE = quoted('ab', 0).replace('<p', '<p data-mce-type="quoteList"')
const TASK = (text: string) => `<ul class="task-container"><li class="task-item">${text}</li></ul>`
test.each([
  [
    'coloured words',
    '<p>ab</p>',
    'text/html',
    '<span style="color: red;">x</span> ',
    '<p>a<span style="color: red;">x</span> b</p>',
  ],
  ['lines', '<p>ab</p>', 'text/plain', 'x\ny', '<p>ax</p><p>yb</p>'],
  ['lines of other programs', '<p>ab</p>', 'text/plain', 'x\ry\u2028z', '<p>ax</p><p>y</p><p>zb</p>'],
  ['lines in a task', TASK('ab').replaceAll('task-', 'vizevid-task-'), 'text/plain', 'x\ny', TASK('ax') + TASK('yb')],
  [
    'blocks in an item',
    '<ul><li>ab</li></ul>',
    'text/html',
    '<h1>x</h1><p>y</p><hr><p>z</p>',
    '<ul><li>a</li></ul><h1>x</h1><p>y</p><hr><p>z</p><ul><li>b</li></ul>',
  ],
  ['lines in a heading', '<h2>ab</h2>', 'text/plain', 'x\ny', '<h2>ax</h2><h2>yb</h2>'],
  ['blocks in a quotation', QUOTE, 'text/html', '<h1>x</h1><p>y</p>', `${quoted('a', 0)}<h1>x</h1>${quoted('yb', 0)}`],
  ['what only begins like a list', '<p>ab</p>', 'text/plain', '1. x', '<p>a1. xb</p>'],
  [
    'marked-up text',
    '<p>ab</p>',
    'text/plain',
    '- x  y\n![y](z) w',
    '<p>a</p><ul><li>x\u00A0 y</li></ul><p>![y](z) wb</p>',
  ],
])('pasted into the middle of a line, all keeps its order: %s', (_case, html, type, content, expected) => {
  editor.setContent(html)
  putCaret(editor, 'ab', 1)
  paste({ [type]: content })
  expect(shape(editor)).toBe(expected)
})

test('lines of plain text become items of the list that they are pasted into', () => {
  editor.setContent('<ul><li>a</li></ul><ul><li>c</li></ul>')
  putCaret(editor, 'a')
  paste({ 'text/plain': 'x' })
  paste({ 'text/plain': 'b\nd' })
  expect(shape(editor)).toBe('<ul><li>axb</li></ul><ul><li>d</li></ul><ul><li>c</li></ul>')
})

test('half a letter on the clipboard is no fault', async () => {
  editor.setContent('<p>a\uD83D b</p>')
  selectText(editor, 'a', 'b')
  await userEvent.keyboard('{Control>}c{/Control}{ArrowRight}{Control>}v{/Control}')
  expect(editor.getBody().textContent).toMatch(/^a.+ ba.+ b$/s)
})

test('page text takes marks as they are written, and of other programs only what it can store', async () => {
  const rich = editor
  editor = await openEditor('pageText')
  try {
    paste({ 'text/plain': '## 桥\n' })
    paste({
      'text/html':
        '<p><b>见</b> <a href="https://x/">木匠</a></p><table><tr><td>一<br>二</td><td><p>阿公</p><p>说</p></td></tr></table>',
    })
    expect(shape(editor)).toBe('<p>## 桥<strong>见</strong> 木匠</p><p>|一 二|阿公 说|</p>')
  } finally {
    editor.remove()
    editor = rich
  }
})

test('a part of a line is copied as that, and pasted back into it', async () => {
  const line = '<p>一二<span data-mce-type="code">三四</span>\u200B五<span style="color: red;">六</span>七</p>'
  for (const [from, to, html] of [
    ['二', '三', '二<span data-mce-type="code">三</span>'],
    ['四', '五', '<span data-mce-type="code">四</span>五'],
    ['五', '七', '五<span style="color: red;">六</span>七'],
  ] as const) {
    editor.setContent(line, { isNoteInit: true })
    const before = saved(editor)
    selectText(editor, from, to)
    const clipboardData = new DataTransfer()
    editor.getBody().dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
    expect(clipboardData.getData('text/html').replace(/<!--.*?-->/g, '')).toBe(html)
    await userEvent.keyboard('{Control>}xv{/Control}')
    expect(saved(editor)).toBe(before)
  }
})

const BULLET = (text: string) => `<ul data-mce-type="unorderList"><li>${text}</li></ul>`
const DEEPER = `<ul data-mce-type="unorderList"><li style="list-style-type: none;">${BULLET('乙乙')}</li></ul>`
test.each([
  ['bold words', '<p>甲<strong>乙</strong>丙</p>', [0, 1], [2, 1]],
  ['the words of a deeper item', BULLET('甲甲') + DEEPER, [1, 0], [1, 2]],
  ['the end of a deeper item', DEEPER + BULLET('丙丙'), [0, 1], [1, 1]],
  ['the end of a quotation', `${QUOTE}<p>乙乙</p>`, [0, 2], [1, 1]],
  ['a part of a heading', '<h2>甲甲</h2><p>乙乙</p>', [0, 1], [1, 1]],
  ['the end of an item', `${BULLET('甲甲')}<p>乙乙</p>`, [0, 2], [1, 1]],
  ['a heading up to an item', `<h3>甲甲</h3><p>乙</p>${DEEPER.replace('乙乙', '丙丙')}`, [0, 1], [2, 0]],
  ['a line up to a quotation', `<p>甲甲</p>${QUOTE}`, [0, 1], [1, 0]],
] as const)('%s, cut and pasted back, are as they were', async (_what, html, from, to) => {
  editor.setContent(html, { isNoteInit: true })
  const stored = () => saved(editor).replace(/ (?:data-id|data-lw)="[^"]*"/g, '')
  const before = stored()
  const texts = textsIn(editor.getBody()).filter(({ data }) => data.trim())
  const range = editor.dom.createRng()
  range.setStart(texts[from[0]]!, from[1])
  range.setEnd(texts[to[0]]!, to[1])
  editor.selection.setRng(range)
  await userEvent.keyboard('{Control>}xv{/Control}')
  expect(stored()).toBe(before)
})

test('empty lines reach other programs', async () => {
  const line = (id: string, text: string) => `<p data-id="strivo-${id.repeat(16)}">${text}</p>`
  const centred = '<p style="text-align: center;"><br></p>'
  editor.setContent(line('a', '甲') + line('b', '<br>') + centred + line('c', '乙'), { isNoteInit: true })
  selectText(editor, '甲', '乙')
  const clipboardData = new DataTransfer()
  editor.getBody().dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
  expect(clipboardData.getData('text/plain')).toBe('甲\n\n\n乙')
  // a paragraph without content has no height there
  const other = document.createElement('div')
  other.innerHTML = clipboardData.getData('text/html')
  document.body.append(other)
  expect(other.innerText.split('\n').filter((text) => text.trim())).toHaveLength(4)
  other.remove()
})
