import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { indentedTextToTrees, parseNodeData, writeNodeData } from './data/clipboard_text.ts'
import { mindTreeToMarkdown } from './data/markdown.ts'
import { branch, ctrl, handwriting, holdMouse, inkPicture, shape, shift, showMap as show } from './testing.ts'

/** The browser's own is shared with every test file that runs at the same time. */
class MemoryClipboard {
  isLocked = false
  private items: ClipboardItem[] = []

  read = async () => this.items
  readText = async () => (await this.items[0]!.getType('text/plain')).text()
  writeText = (text: string) => this.write([new ClipboardItem({ 'text/plain': text })])
  write = async (items: ClipboardItem[]) => {
    await new Promise(requestAnimationFrame)
    if (this.isLocked) throw new Error('refused')
    this.items = items
  }
}

let system: MemoryClipboard
beforeEach(() => void (system = new MemoryClipboard()))
const showMap: typeof show = (tree, options) => show(tree, { ...options, clipboard: system })

test('cut and paste bring a branch back whole, and other programs get indented text', async () => {
  const markup = ' <img src=x onerror=alert(1)> &amp; -->\nnext'
  const ink = { ...handwriting('H', '桥'), _bmpBase64: 'abc', foreign: [1] }
  const map = await showMap(branch('R', branch('A', branch(markup, ''), branch(ink)), 'B'))
  await map.click('A')
  await userEvent.keyboard(ctrl('x'))
  expect(map.shown()).toBe('R(B)')
  await map.click('B')
  await userEvent.keyboard(ctrl('v'))
  await expect.poll(map.shown).toBe(`R(B(A(${markup}(_) _)))`)
  expect(map.node('H').data).toMatchObject(ink)
  const [item] = await system.read()
  const html = new DOMParser().parseFromString(await (await item!.getType('text/html')).text(), 'text/html')
  const text = `A\n\t${markup.replace('\n', '\n\t')}\n\t\t\n\t桥\n`
  expect([await system.readText(), html.querySelector('pre')?.textContent]).toEqual([text, text])
  expect([...html.images].map(({ src }) => src)).toEqual([ink.image])
})

test('a parent that is selected with one child is copied with that child, under new uids', async () => {
  const map = await showMap(branch('R', branch('A', 'A1', 'A2'), 'B'))
  await map.click('A')
  await userEvent.keyboard(shift('{ArrowRight}') + ctrl('c'))
  await map.click('B')
  await map.operations.pasteNode()
  expect([map.shown(), map.mindMap.renderer.nodes.length]).toEqual(['R(A(A1 A2) B(A(A1)))', 7])
})

test('duplicating never pastes what was on the clipboard before', async () => {
  const map = await showMap()
  await map.click('A')
  await system.writeText('foreign')
  await userEvent.keyboard(ctrl('d'))
  await expect.poll(map.shown).toBe('R(A(A1) A(A1) B)')
  await expect.poll(() => system.readText()).toBe('')

  await system.writeText('foreign')
  system.isLocked = true
  await map.operations.createSameNode()
  expect(map.shown()).toBe('R(A(A1) A(A1) B)')
})

test('a paste does not reach the map that is shown next', async () => {
  const map = await showMap()
  await map.click('B')
  await system.writeText('late')
  const pasted = map.operations.pasteNode()
  map.operations.setData(branch('S', branch({ uid: 'B', text: 'B', isActive: true })))
  await pasted
  expect(map.shown()).toBe('S(B)')
})

test.each([
  ['a\r\n\tb\r\n\t\tc\r\n\r\n\td\r\ne\r\n', 'a(b(c) d) e'],
  ['a\n    b\n            c\n        d', 'a(b(c d))'],
  ['\ta\n\tb', 'a b'],
  ['- a\n  - b\n    - c\n- d\n    - e', 'a(b(c)) d(e)'],
  ['a\n\tb\n\t- c', 'a(b c)'],
  ['a\n&nbsp;b&nbsp;c\n<b>d</b>', 'a(bc) <b>d</b>'],
])('the text %j makes %s', (text, expected) => {
  expect(indentedTextToTrees(text).map(shape).join(' ')).toBe(expected)
})

test('the Markdown of a map is that map again, other text stays as it is written', async () => {
  const map = await showMap()
  const tree = branch('桥', branch('a*b', branch('木', branch('拱', '三节苗')), '石'))
  await system.writeText(mindTreeToMarkdown(tree))
  await map.click('B')
  await userEvent.keyboard(ctrl('v'))
  await expect.poll(map.shown).toBe('R(A(A1) B(桥(a*b(木(拱(三节苗)) 石))))')
  await system.writeText('# 不是标题\n话')
  await map.click('A')
  await userEvent.keyboard(ctrl('v'))
  await expect.poll(map.shown).toContain('# 不是标题')
})

test('nodes from the clipboard cannot name a file as their picture', () => {
  expect(parseNodeData(writeNodeData([branch({ image: 'file:///secret.png' })]))?.[0]?.data.image).toBe('')
})

test.each([
  ['复制', '', 'R(A(A1) A(A1) B)', true],
  ['删除', '', 'R(B)', undefined],
  ['编辑', 'x{Enter}', 'R(Ax(A1) B)', true],
  ['折叠', '', 'R(A(A1) B)', false],
])('on the notebook a tap shows the float buttons: %s', async (label, keys, expected, isExpanded) => {
  const map = await showMap(undefined, { deviceType: 'eink' })
  const labels = () => map.el.querySelector('.qtx-float-btn')?.textContent
  await map.click('R')
  expect(labels()).toBe('编辑折叠删除')
  await map.click('A')
  const { x, y, width, height } = map.el.querySelector(`[data-name=${label}]`)!.getBoundingClientRect()
  await (
    await holdMouse([{ x: x + width / 2, y: y + height / 2 }])
  )()
  if (keys) await userEvent.keyboard(keys)
  await expect.poll(map.shown).toBe(expected)
  expect([labels(), map.mindMap.renderer.findNodeByUid('A')?.isExpanded]).toEqual([undefined, isExpanded])
})

test('on the notebook a paste takes the source that changed last: nodes, lines or a picture', async () => {
  const map = await showMap(branch('R', 'A'), { deviceType: 'eink' })
  const { clipboard } = map.mindMap.renderer
  const pasteIntoRoot = () => {
    map.mindMap.execCommand('GO_TARGET_NODE', 'R')
    return clipboard.paste()
  }
  await map.click('A')
  await userEvent.keyboard(ctrl('c'))
  await pasteIntoRoot()
  await pasteIntoRoot()
  await system.writeText('x\r\n\r\ny')
  await pasteIntoRoot()
  expect(map.shown()).toBe('R(A A A x y)')
  const png = await (await fetch(inkPicture(10, 10))).blob()
  await system.write([new ClipboardItem({ 'image/png': png })])
  await pasteIntoRoot()
  expect(map.node('R').data.imageSize).toMatchObject({ width: 40, height: 50 })
})
