import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { branch, ctrl, devTools, handwriting, shift, showMap } from './testing.ts'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'

test.each([
  ['typing replaces the text', 'A', 'xy{Enter}', 'R(xy(A1) B)'],
  ['Escape keeps it', 'A', 'x y{Escape}', 'R(x y(A1) B)'],
  ['F2 goes on behind it', 'A', '{F2}x/y{Backspace}{Enter}', 'R(Ax/(A1) B)'],
  ['a line break', 'B', `x${shift('{Enter}')}y{Enter}`, 'R(A(A1) x\ny)'],
  ['a sibling after', 'A', '{Enter}n{Enter}', 'R(A(A1) n B)'],
  ['a sibling before', 'A', `${shift('{Enter}')}n{Enter}`, 'R(n A(A1) B)'],
  ['a child, right after typing', 'B', 'x{Tab}y{Tab}z{Enter}{Enter}w{Enter}', 'R(A(A1) x(y(z w)))'],
  ['a line break behind the text', 'A', `${ctrl('{Enter}')}p{Enter}`, 'R(A\np(A1) B)'],
  ['Enter on the root', 'R', '{Enter}n{Enter}', 'R(A(A1) B n)'],
  ['Del, and on with the neighbour', 'A', '{Delete}x{Enter}', 'R(x)'],
  ['only the node itself', 'A', shift('{Backspace}'), 'R(A1 B)'],
  ['the root stays', 'R', '{Delete}', 'R'],
  ['moving', 'A', ctrl('{ArrowDown}'), 'R(B A(A1))'],
  ['Space types nothing', 'A', ' {Escape}', 'R(A(A1) B)'],
  ['zooming commits', 'A', `x${ctrl('-')}`, 'R(x(A1) B)'],
  ['a quick undo can be redone', 'B', `x${ctrl('z')}${ctrl('y')}`, 'R(A(A1) x)'],
  ['a quick undo takes back one change', 'B', `x{Enter}${ctrl('z')}${ctrl('y')}y${ctrl('z')}`, 'R(A(A1) x)'],
])('%s', async (_case, uid, keys, expected) => {
  const map = await showMap()
  await map.click(uid)
  await userEvent.keyboard(keys)
  expect(map.shown()).toBe(expected)
})

test('clicking, and opening a text without changing it, record nothing', async () => {
  const map = await showMap(branch('R', branch(handwriting('H', '桥')), branch({ uid: 'L', text: 'a\n\n' })))
  for (const uid of ['H', 'L', 'R']) await map.doubleClick(uid)
  await userEvent.click(map.el, { position: { x: 5, y: 5 } })
  map.mindMap.execCommand('SELECT_ALL')
  expect([map.recorded(), map.mindMap.command.history.length]).toEqual([[], 1])
})

test('a word of an input method is not cut by its keys, and is limited when it is complete', async () => {
  const start = 'x'.repeat(197)
  const map = await showMap(branch('R', branch({ uid: 'A', text: start })))
  await map.doubleClick('A')
  const box = map.mindMap.renderer.textEdit
  await composeWord('lang qiao')
  await devTools('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Enter', windowsVirtualKeyCode: 229 })
  expect([box.isEditing(), box.getEditText()]).toEqual([true, `${start}lang qiao`])
  await finishWord('廊桥𠀀')
  await userEvent.keyboard('yz{Enter}')
  expect(map.shown()).toBe(`R(${start}廊桥y)`)
})

test('a composition begins on a node that is only selected, and survives a click elsewhere', async () => {
  const map = await showMap()
  await map.click('B')
  await composeWord('桥')
  await map.click('A')
  expect(map.shown()).toBe('R(A(A1) 桥)')
})

test.each([
  ['cut to the room left', 'x'.repeat(195), '0123456789', `${'x'.repeat(195)}01234`],
  ['lines', 'a', 'b\nc', 'ab\nc'],
  [
    'markup',
    '',
    'git checkout <branch> &amp; <img src=x onerror=alert(1)>',
    'git checkout <branch> &amp; <img src=x onerror=alert(1)>',
  ],
  ['copied nodes', '', JSON.stringify({ fernwoodChart: true, data: [branch('first')] }), 'first'],
])('paste: %s', async (_case, text, pasted, expected) => {
  const map = await showMap(branch({ uid: 'R', text }))
  await map.doubleClick('R')
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', pasted)
  document.activeElement?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
  await userEvent.keyboard('{Enter}')
  expect(map.shown()).toBe(expected)
})

test('handwriting gives way to a new text, and comes back when that is taken out', async () => {
  const data = handwriting('H', '桥')
  const map = await showMap(branch('R', branch(data)))
  await map.doubleClick('H')
  await userEvent.keyboard('x{Enter}')
  expect([map.node('H').data, map.el.querySelector('image')]).toMatchObject([
    { text: '桥x', _showType: 1, image: '' },
    null,
  ])
  await userEvent.keyboard('{F2}{Backspace}{Enter}')
  expect(map.node('H').data).toMatchObject(data)
  expect(map.el.querySelector('image')?.getAttribute('href')).toBe(data.image)
})

test('a node grows while it is typed in, and the other nodes keep their elements', async () => {
  const map = await showMap()
  await map.click('A')
  const textOfB = () => map.el.querySelector('[data-uid=B] text')
  const [before, left] = [textOfB(), map.node('A1').left]
  await userEvent.keyboard('a longer text')
  expect(map.node('A1').left).toBeGreaterThan(left + 100)
  expect([!!before, textOfB() === before, map.recorded()]).toEqual([true, true, []])
})

test('the buttons of a node fold it and add a child', async () => {
  const map = await showMap()
  const press = (name: string) =>
    userEvent.click(map.el.querySelector(`[data-uid=A] .qtx-${name}-btn circle:last-of-type`)!, { force: true })
  await map.click('A')
  await press('expand')
  expect([map.el.querySelector('[data-uid=A1]'), map.el.querySelector('.qtx-expand-btn')?.textContent]).toEqual([
    null,
    '1',
  ])
  await press('add')
  await userEvent.keyboard('n{Enter}')
  expect([map.shown(), map.node('A').isExpanded]).toEqual(['R(A(A1 n) B)', true])
})

test('the right button selects a node and asks the host for its menu', async () => {
  const map = await showMap()
  const contextMenu = vi.fn<(...values: unknown[]) => void>()
  window.EXT_API = { contextMenu }
  await map.click('R', 'right')
  await userEvent.keyboard(ctrl('a'))
  await map.click('B', 'right')
  await userEvent.click(map.el, { position: { x: 5, y: 5 }, button: 'right' })
  expect(contextMenu.mock.calls).toMatchObject([[{ type: 0, isRoot: true }], [{ type: 1, isRoot: false }]])
})

test('Ctrl+G puts a summary beside a branch; it is typed in, removed and undone like a node', async () => {
  const map = await showMap()
  const summary = () => [map.node('A').data.generalization, map.el.querySelector('[data-uid^="A/"]')?.textContent]
  await map.click('A')
  await userEvent.keyboard(`${ctrl('g')}sum{Enter}{Tab}{Enter}`)
  expect([...summary(), map.shown()]).toEqual([[{ text: 'sum' }], 'sum', 'R(A(A1) B)'])
  expect(map.node('A').generalizationNode?.left).toBeGreaterThan(map.node('A1').left + map.node('A1').width)
  map.recorded()
  await userEvent.keyboard('{Delete}')
  expect([...summary(), map.shown()]).toEqual([undefined, undefined, 'R(A(A1) B)'])
  await userEvent.keyboard(ctrl('z'))
  expect(summary()).toEqual([[{ text: 'sum' }], 'sum'])
})

test('fields that a host sets are recorded, and removing the styles leaves the others', async () => {
  const { mindMap, node, recorded } = await showMap()
  mindMap.execCommand('SET_NODE_STYLES', node('A1'), { color: 'red', shape: 'ellipse' })
  mindMap.execCommand('SET_NODE_TAG', node('A1'), ['t'])
  expect([recorded().length, node('A1').data.color]).toEqual([1, 'red'])
  mindMap.execCommand('REMOVE_ALL_NODE_CUSTOM_STYLES')
  expect(node('A1').data).toEqual({ uid: 'A1', text: 'A1', tag: ['t'] })
})

test('a read-only map takes no keys', async () => {
  const map = await showMap()
  map.operations.setReadonly(true)
  await map.doubleClick('A')
  await userEvent.keyboard('x{Enter}{Tab}{Delete}')
  expect(map.shown()).toBe('R(A(A1) B)')
})
