import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { MixturePage } from '../../base/model/mixture_note_model.ts'
import type { NoteEditor } from '../editor/types.ts'
import { EditorStart } from './editor/editor_start.ts'
import { FusionNoteRenderer } from './fusion_note_renderer.ts'
import { FusionNoteUtils } from './fusion_note_utils.ts'
import { EMPTY_TEXT_FILE, FusionHostApi, type LocalDataRequest } from './host_api.ts'
import { pageTextToHtml } from './page_text.ts'
import type { RendererExtraConfig } from './types.ts'

const PICTURE = FusionNoteUtils.getDefaultTransparentImage()
const WRITER = { updateSN: 'jmq-pc', updateTime: 7 }
const HEADER = '---\nversion:0\nupdateSN:jmq-pc\nbg_layer:初版使用\nupdateTime:7\n---\n'
const EDITING = { readonly: false, pageMode: 'single', renderLimit: false, renderType: 'PCRender' } as const
const nativeBridge = FusionHostApi.MCEAPI.getLocalData

type Answer = (request: LocalDataRequest) => string | Promise<string>

/** Page n names the text "n.bin". */
function open(pages: object[], getLocalData: Answer, config: Partial<RendererExtraConfig> = {}) {
  const host = document.body.appendChild(document.createElement('div'))
  host.id = 'note'
  host.style.height = '600px'
  const whole = pages.map((page, index) => {
    const usual = { index, id: index, hwCount: 2, bgMode: 0, src: { 'page.bin': `${index}.bin` }, attachmentSrc: {} }
    return { ...usual, ...page } as unknown as MixturePage
  })
  const noteInfo = { source: 'K9', editWidth: 1920, sourceWidth: 2560, pages: whole }
  const renderer = new FusionNoteRenderer({ noteInfo, id: '#note', config, api: { getLocalData } })
  onTestFinished(() => {
    renderer.destroy()
    host.remove()
  })
  return renderer
}

const texts =
  (...files: string[]): Answer =>
  ({ type, objectName }) =>
    encodeURIComponent(type === 'image' ? PICTURE : HEADER + files[Number.parseInt(objectName, 10)])
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
const saved = (renderer: FusionNoteRenderer) => renderer.getEditorContent(WRITER)?.content.replace(HEADER, '')
const event = (renderer: FusionNoteRenderer, name: 'pageRendered' | 'pageTextMissing') =>
  new Promise((resolve) => void renderer.once(name, resolve))

async function editorOf(renderer: FusionNoteRenderer): Promise<NoteEditor> {
  await expect.poll(() => saved(renderer)).toBeDefined()
  return renderer.getEditor() as NoteEditor
}

function focusEnd(editor: NoteEditor) {
  editor.focus()
  editor.selection.select(editor.getBody().lastElementChild as Element, true)
  editor.selection.collapse(false)
}

afterEach(() => {
  delete window.JSInterface
})

test('all pages are drawn in layers; what is damaged or missing hides nothing else', async () => {
  const nimbleInfoList = [
    { temporaryId: 'bad', index: 0, influence: '{' },
    null,
    { temporaryId: 'good', index: 1, influence: '{"top":0.25,"bottom":0.5}' },
  ]
  const hwSrc = { '0_hw.png': 'refused', '2_hw.png': 'c', '99999999999_hw.png': 'x' }
  const answer = texts('一\n![image]({)\n![image]({"name":"p.png","width":30,"height":20})', '隐', 'مرحبا')
  const renderer = open(
    [{ hwCount: 0, bgMode: 4, hwSrc, nimbleInfoList }, { pageState: 1 }, { hwCount: 1e12, hwSrc: null }],
    (request) => (request.objectName === 'refused' ? Promise.reject(new Error('no')) : answer(request)),
  )
  const finished: number[] = []
  renderer.on('pageRendered', ({ pageIdx }) => finished.push(pageIdx))
  renderer.render()
  await expect.poll(() => finished.toSorted((a, b) => a - b)).toEqual([0, 1, 2])

  expect(all('.page').map(({ offsetHeight }) => offsetHeight)).toEqual([5220, 0, 500 * 2560 + 100])
  expect(all('.text-layer').map(({ textContent }) => textContent)).toEqual(['一', 'مرحبا'])
  expect(all('.rgt')).toHaveLength(1)
  expect(all('.text-layer img[src]').map(({ offsetWidth }) => offsetWidth)).toEqual([30])
  const tiles = all('#page-0 .hw-layer-wrapper > *')
  expect(tiles.map((tile) => `${tile.tagName} ${tile.hasAttribute('src')}`)).toEqual([
    'IMG false',
    'DIV false',
    'IMG true',
  ])
  expect(all('.nimble').map(({ id, offsetTop, offsetHeight }) => [id, offsetTop, offsetHeight])).toEqual([
    ['numble-good', 3200, 640],
  ])
  expect(all('.background-layer')[0]?.style.paddingTop).toBe('247px')
  expect(all('.page-num').map(({ textContent }) => textContent)).toEqual(['1/3', '3/3'])
})

const RICH_TEXT = `---
# 题
**粗** <u>线</u> ~~删~~ C:\\notes {{12}}
1. 甲
  1. 乙
  2. 丙
2. 丁
-[ ] 买
  -[x] 纸
- 点
-${' '}
两  个   空格
![image]({"name":"p.png","width":300,"height":200})
价 5<{\u2028}*>3<{\u2028}*>2
un**believ**able
#### 四
末`

test.each([
  ['short', RICH_TEXT],
  ['long', '一 **二** 三\n- 点\n## 题\n'.repeat(300) + RICH_TEXT],
])('a %s page that is only looked at is unchanged; one that is typed into keeps all else', async (_length, text) => {
  const renderer = open([{}], texts(text), EDITING)
  renderer.render(0)
  const editor = await editorOf(renderer)
  await expect.poll(() => editor.getBody().querySelector('img')?.src).toBe(PICTURE)
  focusEnd(editor)
  await userEvent.keyboard('{ArrowLeft}{ArrowRight}')
  editor.undoManager.add()
  expect(renderer.getEditorChangeState()).toBe(false)
  await userEvent.keyboard('x')
  expect(renderer.getEditorChangeState()).toBe(true)
  expect(renderer.getEditorContent(WRITER)).toEqual({
    pageIdx: 0,
    relativeKey: '0.bin',
    content: `${HEADER}${text}x\n`,
  })
})

test('what is typed shows as typed when the page is opened again', async () => {
  const lines = [
    '价 5*3*2 /* x */ **重点** ~~删~~ ~~',
    '  <{color:red}a> <u>b</u> [[c]] `d` C:\\new\\n |e|  f',
    '---',
    '1.5*2 &lt; مرحبا',
  ]
  let stored = ''
  const renderer = open([{}], (request) => texts(stored)(request), EDITING)
  renderer.render(0)
  const editor = await editorOf(renderer)
  focusEnd(editor)
  await userEvent.keyboard(lines.join('{Enter}').replace(/[{[](?!Enter)/g, '$&$&'))
  const shown = () =>
    [...editor.getBody().children].map((line) => (line as HTMLElement).innerText.replace(/\u00A0/g, ' '))
  expect(shown()).toEqual(lines)
  stored = saved(renderer) ?? ''
  renderer.forgetResources()
  const rendered = event(renderer, 'pageRendered')
  renderer.render(0)
  await rendered
  expect(shown()).toEqual(lines)
})

test('every line stands at the same place whether the page is read or edited', async () => {
  const text = `${RICH_TEXT}\n${'很长的一行 long line，'.repeat(20)}\n\n---\n## 二\n尾`
  const places = (root: Element, top: number, scale: number) =>
    [...root.querySelectorAll('h1, h2, p, hr')].map((line) =>
      Math.round((line.getBoundingClientRect().top - top) / scale),
    )
  const reader = open([{}], texts(text), { defaultScaleVal: 0.5 })
  reader.render()
  await event(reader, 'pageRendered')
  const layer = all('.text-layer')[0] as HTMLElement
  const read = places(layer, layer.getBoundingClientRect().top, 0.5)
  const onPage = (element: Element | null, inset = 0) => {
    const [own, whole] = [element, all('.page')[0]].map((one) => one?.getBoundingClientRect() as DOMRect) as [
      DOMRect,
      DOMRect,
    ]
    return [own.x + inset - whole.x, own.y - whole.y].map(Math.round)
  }
  const corner = onPage(layer)
  reader.destroy()
  const writer = open([{}], texts(text), { ...EDITING, defaultScaleVal: 0.5 })
  writer.render(0)
  const editor = await editorOf(writer)
  await expect.poll(() => places(editor.getBody(), 0, 0.5)).toEqual(read)
  expect(onPage(editor.iframeElement, 10)).toEqual(corner)
})

test.each([
  ['v1', [1920, 2440]],
  ['v2', [1920, 1920]],
] as const)('a template of version %s takes the place of the ruling', async (version, size) => {
  const renderer = open([{ bgMode: 1, src: { 'template.jpg': 't.jpg' } }], texts(), { version })
  renderer.render()
  await expect
    .poll(() => all('.template-box img[src]').flatMap((one) => [one.offsetWidth, one.offsetHeight]))
    .toEqual(size)
  expect(all('.bg-render')).toEqual([])
})

test.each([
  ['ltr', false, true],
  ['rtl', false, true],
  ['rtl', true, true],
  ['ltr', true, false],
  ['rtl', false, false],
  ['rtl', true, false],
] as const)(
  '%s, useZoom %s, readonly %s: text begins at its margin of the scaled page',
  async (directionality, useZoom, readonly) => {
    const renderer = open([{}], texts('字'), { ...EDITING, directionality, useZoom, readonly, defaultScaleVal: 0.125 })
    renderer.render(0)
    await event(renderer, 'pageRendered')
    const editor = readonly ? undefined : await editorOf(renderer)
    const word = new Range()
    word.selectNodeContents((editor?.getBody() ?? document).querySelector('p') as Element)
    const [host, sheet] = ['#note', '.page'].map((one) => all(one)[0]?.getBoundingClientRect()) as [DOMRect, DOMRect]
    const { x = 0, y = 0 } = editor?.iframeElement?.getBoundingClientRect() ?? {}
    const { left, right, top, width } = word.getBoundingClientRect()
    const margin = directionality === 'rtl' ? sheet.right - x - right : x + left - sheet.left
    expect([sheet.width, sheet.left >= host.left, sheet.right <= host.right]).toEqual([320, true, true])
    expect([margin, y + top - sheet.top, width]).toEqual([58, 20, 6].map((px) => expect.closeTo(px, -0.6)))
  },
)

test('text-only mode shows the texts without pages, once, and takes them away at the end', async () => {
  const renderer = open([{ hwSrc: { '0_hw.png': 'a' } }, {}], texts('一', '二'), { disableHandleWrite: true })
  const shown = () => all('.text-layer, .hw-layer-wrapper').filter((one) => one.offsetHeight)
  renderer.render()
  renderer.render()
  await expect.poll(() => shown().map(({ textContent }) => textContent)).toEqual(['一', '二'])
  renderer.destroy()
  expect([shown(), document.body.classList.contains('pdf')]).toEqual([[], false])
})

test('words beside a picture, placeholders and the rows of a table are saved', () => {
  const html =
    '<p>前<img data-mce-jmq-id="a.png" width="4" height="3">后</p><p><span data-rep-id="12">ab</span></p>' +
    '<table>\n<tbody>\n<tr>\n<td>c</td>\n<td>d</td>\n</tr>\n</tbody>\n</table>'
  expect(open([], texts()).html2markdown(html)).toBe(
    '前\n![image]({"width":4,"height":3,"name":"a.png"})\n后\nab{{12}}\n|c|d|\n',
  )
})

test.each([
  ['1. a\n2. b\n2. c', 'ab|c'],
  ['1. a\n  1. b\n  2. c\n2. d', 'abcd'],
  ['1. a\n  3. b', 'a|b'],
  ['-[ ] a\n  -[x] b\n-[x] c', 'abc'],
])('lines are joined into lists: %j', (text, lists) => {
  const { body } = new DOMParser().parseFromString(FusionNoteUtils.mergeLi(pageTextToHtml(text)), 'text/html')
  expect([...body.children].map(({ textContent }) => textContent).join('|')).toBe(lists)
})

test('a late answer for a page that was turned reaches no other, and the editor is locked meanwhile', async () => {
  const late = Promise.withResolvers<string>()
  const answer = texts('零')
  const renderer = open(
    [{}, {}, { src: {} }],
    (one) => (one.objectName === '1.bin' ? late.promise : answer(one)),
    EDITING,
  )
  renderer.render(0)
  const editor = await editorOf(renderer)
  renderer.render(1)
  expect([editor.getBody().textContent, editor.getBody().isContentEditable, saved(renderer)]).toEqual([
    '',
    false,
    undefined,
  ])
  renderer.render(2)
  late.resolve(encodeURIComponent('一'))
  await event(renderer, 'pageRendered')
  expect([editor.getBody().textContent, editor.getBody().isContentEditable]).toEqual(['', true])
})

test.each([
  ['is missing', '', false],
  ['cannot be decoded', '%', false],
  ['is empty', EMPTY_TEXT_FILE, true],
])('a page whose text %s', async (_case, answer, isEditable) => {
  const renderer = open([{}], () => answer, EDITING)
  const told = event(renderer, isEditable ? 'pageRendered' : 'pageTextMissing')
  renderer.render(0)
  await told
  await expect.poll(() => renderer.getEditor()).toBeDefined()
  renderer.setEditorEditable(true)
  renderer.refreshHwCount()
  const state = [
    renderer.getEditor()?.getBody().isContentEditable,
    renderer.getEditorChangeState(),
    saved(renderer) !== undefined,
  ]
  expect(state).toEqual([isEditable, isEditable, isEditable])
})

test.each([
  [2, 50, 3],
  [2, 2, 2],
  [60, 50, 60],
])('typing past the end of %d tiles, with at most %d, gives %d', async (hwCount, maxHwCount, grown) => {
  const renderer = open([{ hwCount, bgMode: 1 }], texts(`${'行\n'.repeat(85)}末`), { ...EDITING, maxHwCount })
  renderer.render(0)
  focusEnd(await editorOf(renderer))
  expect(renderer.getCurrentPageHwCount().hwCount).toBe(hwCount)
  await userEvent.keyboard('{Enter}a{Enter}b{Enter}c{Enter}d')
  await expect.poll(() => renderer.getCurrentPageHwCount().hwCount).toBe(grown)
  await expect.poll(() => renderer.getEditor()?.getWin().scrollY).toBe(0)
  expect(all('.background-layer').map(({ offsetHeight }) => offsetHeight)).toEqual([grown * 2560 + 100])
})

test('a page grows with the longest text', async () => {
  const renderer = open([{ hwCount: 50, bgMode: 1 }], texts('行\n'.repeat(2400)), EDITING)
  renderer.render(0)
  focusEnd(await editorOf(renderer))
  await userEvent.keyboard('{Enter}a')
  await expect.poll(() => renderer.getCurrentPageHwCount().hwCount).toBeGreaterThan(50)
})

test('long text pasted into an empty page leaves the page where it is', async () => {
  const renderer = open([{}], texts(''), { ...EDITING, defaultScaleVal: 0.5 })
  renderer.render(0)
  const editor = await editorOf(renderer)
  focusEnd(editor)
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/html', '<h1>桥</h1><ul><li>行</li></ul>'.repeat(15))
  editor.getBody().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  // the frame has to grow first
  expect(editor.getWin().scrollY).toBeGreaterThan(0)
  await expect.poll(() => [editor.getWin().scrollX, editor.getWin().scrollY]).toEqual([0, 0])
})

test('a region is found on its page, centred and marked', async () => {
  const nimbleInfoList = [{ temporaryId: 5, index: 1, influence: '{"top":0.1,"bottom":0.2}' }]
  const renderer = open([{}, { nimbleInfoList }], texts('a', 'b'), { pageMode: 'single', defaultScaleVal: 0.5 })
  renderer.render(0)
  expect([renderer.nimbleScrollIntoView('other'), renderer.nimbleScrollIntoView(5)]).toEqual([-1, 1])
  await expect.poll(() => all('.nimble.active')).toHaveLength(1)
  expect(all('#fusion-scroll-container-wrapper')[0]?.scrollTop).toBeCloseTo(2560 * 1.15 * 0.5 - 300, -1.5)
})

test('a page that made room for something else comes back to where it stood', () => {
  const renderer = open([{}], texts('字'), EDITING)
  const room = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => room.remove())
  room.append(...all('#note'))
  renderer.render(0)
  const frame = all('#fusion-scroll-container-wrapper')[0] as HTMLElement
  const { style } = room
  style.width = '300px'
  renderer.fitSize()
  frame.scrollTop = 100
  const place = frame.scrollTop
  style.width = '1000px'
  renderer.fitSize()
  style.width = '300px'
  renderer.fitSize()
  expect([place, frame.scrollTop]).toEqual([100, expect.closeTo(100, 0)])
})

test.each([true, false])('the whole width of a page fits into its room, readonly %s', (readonly) => {
  const renderer = open([{}], texts('字'), { ...EDITING, readonly })
  expect(renderer.scale).toBe(Math.min(window.innerWidth, 1200) / 2560)
})

test('the wheel and two fingers change the scale, but not a fixed one', () => {
  const turn = () => all('#note')[0]?.dispatchEvent(new WheelEvent('wheel', { ctrlKey: true, deltaY: -1 }))
  const touch = (type: string, apart: number) => {
    const target = all('#note')[0] as HTMLElement
    const touches = [0, apart].map((clientX) => new Touch({ identifier: clientX, target, clientX, screenX: clientX }))
    target.dispatchEvent(new TouchEvent(type, { touches }))
  }
  const free = open([{}], texts(), { useCtrlWheelScale: true, defaultZoomScalePercent: 1.5 })
  const start = (Math.min(window.innerWidth, 1200) / 2560) * 1.5
  turn()
  expect(free.scale).toBeCloseTo(start + 0.02)
  touch('touchstart', 100)
  touch('touchmove', 150)
  expect(free.scale).toBeCloseTo((start + 0.02) * 1.5)
  free.destroy()
  const fixed = open([{}], texts(), { useCtrlWheelScale: true, defaultScaleVal: 7 })
  turn()
  expect(fixed.scale).toBe(4)
})

test('a step of the wheel leaves an enlarged page where somebody has scrolled it', () => {
  const renderer = open([{}], texts('字'), { useCtrlWheelScale: true, fullscreen: false })
  renderer.render(0)
  renderer.updateScale(2)
  const [frame] = all('#fusion-scroll-container-wrapper')
  frame?.scrollTo(50, 0)
  frame?.dispatchEvent(new WheelEvent('wheel', { ctrlKey: true, deltaY: -1, bubbles: true }))
  expect([renderer.scale, frame?.scrollLeft]).toEqual([2.02, 50])
})

test('right at the edge of its text the page has the pointer, not the frame', async () => {
  const renderer = open([{}], texts('字'), EDITING)
  renderer.render(0)
  const frame = (await editorOf(renderer)).iframeElement
  const { left = 0, top = 0 } = frame?.getBoundingClientRect() ?? {}
  const isInFrame = (x: number) => document.elementFromPoint(left + x, top + 10) === frame
  expect([isInFrame(0.4), isInFrame(10)]).toEqual([false, true])
})

test('an editor whose frame has left the page is built again', async () => {
  const renderer = open([{}], texts('字'), EDITING)
  renderer.render(0)
  const first = await editorOf(renderer)
  first.iframeElement?.remove()
  renderer.render(0)
  expect(await editorOf(renderer)).not.toBe(first)
  expect([saved(renderer), all('#note iframe').length]).toEqual(['字\n', 1])
})

test('an editor that never starts is tried three times, and a late start is ignored', async () => {
  const starts: ((editor: NoteEditor) => void)[] = []
  const log: string[] = []
  const prepare = vi.fn<() => void>()
  const load = () =>
    Promise.resolve((_setup: unknown, onStart: (typeof starts)[0]) => new Promise(() => starts.push(onStart)))
  const times = { maxInitRetryCount: 2, initRetryDelayMs: 1, initCallbackTimeoutMs: 1 }
  const start = new EditorStart(
    { selector: 'body', load, prepare, log: (...entry) => log.push(entry.join(' ')) },
    times,
  )
  void start.initEditor()
  await expect.poll(() => start.initFailed).toBe(true)
  starts[0]?.({} as NoteEditor)
  expect([starts.length, prepare.mock.calls.length]).toEqual([3, 0])
  expect(log.at(-1)).toBe('editor_init_failed init_instance_callback_timeout')
})

test('without functions of its own the host is asked through the native bridge, which gets the thumbnail too', async () => {
  let thumbnail = ''
  window.JSInterface = {
    postMessage(text) {
      const { method, params, callbackId } = JSON.parse(text) as {
        method: string
        params: Record<string, string>
        callbackId: string
      }
      thumbnail = params['base64'] ?? ''
      window.promiseCallbacks?.[callbackId]?.resolve(`${method} ${params['objectName']}`)
    },
  }
  const renderer = open([{ hwCount: 1 }], nativeBridge as Answer, { defaultScaleVal: 0.1 })
  renderer.render()
  await event(renderer, 'pageRendered')
  expect(all('.text-layer')[0]?.textContent).toBe('getLocalData 0.bin')
  await renderer.generateThumbnail(0)
  expect(thumbnail).toMatch(/^data:image\/jpeg;base64,.{500}/)
})
