import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { branch, ctrl, holdMouse, shift, showMap } from './testing.ts'

const TREE = () => branch('R', branch('A', 'A1', 'A2'), branch('B', 'B1'), 'C')
const UNCHANGED = 'R(A(A1 A2) B(B1) C)'
const [CONTROL, SHIFT] = [2, 8]

test.each([
  ['into a node', ['C'], 'A', 0, 'R(A(A1 A2 C) B(B1))'],
  ['before one', ['C'], 'A', -45, 'R(C A(A1 A2) B(B1))'],
  ['after one', ['B'], 'A1', 36, 'R(A(A1 B(B1) A2) C)'],
  ['into the root', ['A1'], 'R', 0, 'R(A(A2) B(B1) C A1)'],
  ['the selection, in the order of the tree', ['C', 'A2'], 'B1', 0, 'R(A(A1) B(B1(A2 C)))'],
  ['not below itself', ['A'], 'A1', 0, UNCHANGED],
  ['not into nothing', ['A'], 'R', 200, UNCHANGED],
  ['never the root', ['R'], 'C', 0, UNCHANGED],
])('dragging %s', async (_case, uids, near, dy, expected) => {
  const map = await showMap(TREE())
  if (uids.length > 1) map.mindMap.renderer.select(uids.map(map.node))
  const { x, y } = map.middleOf(near)
  const release = await holdMouse([map.middleOf(uids[0]!), { x, y: y + dy }])
  expect(!!map.el.querySelector('.qtx-drag-line')).toBe(expected !== UNCHANGED)
  await release()
  expect([map.shown(), map.mindMap.otherDraw.childElementCount]).toEqual([expected, 0])
  await userEvent.keyboard(ctrl('z'))
  expect(map.shown()).toBe(UNCHANGED)
})

test('Space that is let go in another field ends the grab', async () => {
  const map = await showMap(TREE())
  await map.click('B')
  await userEvent.keyboard('{Space>}')
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  await userEvent.keyboard('{/Space}')
  field.remove()
  await map.click('A')
  expect(map.selected()).toBe('A')
})

test('near an edge the view moves along; a lost focus ends drag and grab, and changes nothing', async () => {
  const map = await showMap(TREE())
  const { x } = map.mindMap.view
  const atEdge = await holdMouse([map.middleOf('A'), { x: 885, y: 300 }])
  await expect.poll(() => map.mindMap.view.x).toBeLessThan(x - 20)
  await atEdge()

  const release = await holdMouse([map.middleOf('A'), map.middleOf('C')])
  await userEvent.keyboard('{Space>}')
  expect([map.el.querySelector('[data-uid=A1]'), map.el.style.cursor]).toEqual([null, 'grab'])
  window.dispatchEvent(new Event('blur'))
  expect([map.el.querySelectorAll('.qtx-node:not(.qtx-dragged)').length, map.el.style.cursor]).toEqual([7, 'inherit'])
  await release()
  await userEvent.keyboard('{/Space}')
  expect(map.shown()).toBe(UNCHANGED)
})

test('Escape ends a drag without a change', async () => {
  const map = await showMap(TREE())
  const release = await holdMouse([map.middleOf('C'), map.middleOf('A')])
  await userEvent.keyboard('{Escape}')
  await release()
  expect([map.shown(), map.mindMap.otherDraw.childElementCount]).toEqual([UNCHANGED, 0])
})

test.each([
  ['A', '{ArrowDown}{ArrowRight}{ArrowUp}', 'A2'],
  ['A', '{ArrowUp}{ArrowUp}', 'R'],
  ['R', '{ArrowDown}', 'A'],
  ['C', '{ArrowRight}', 'C'],
  ['A', shift('{ArrowDown}{ArrowDown}'), 'A B C'],
  ['A', shift('{ArrowDown}{ArrowDown}{ArrowUp}'), 'A B'],
  ['A', `${shift('{ArrowDown}')}{ArrowRight}`, 'B1'],
])('from %s, %s selects %s', async (uid, keys, expected) => {
  const map = await showMap(TREE())
  await map.click(uid)
  await userEvent.keyboard(keys)
  expect([map.selected(), map.recorded()]).toEqual([expected, []])
})

test('Shift and a click select the siblings from the first one clicked', async () => {
  const map = await showMap(TREE())
  await map.click('B')
  for (const [uid, expected] of Object.entries({ C: 'B C', A: 'A B', B1: '' })) {
    await (
      await holdMouse([map.middleOf(uid)], 'left', SHIFT)
    )()
    expect(map.selected()).toBe(expected)
  }
})

test.each([
  ['right', 0, 'A1 A2'],
  ['left', CONTROL, 'A1 A2'],
  ['left', 0, ''],
] as const)('a rectangle with the %s button and modifiers %i', async (button, modifiers, expected) => {
  const map = await showMap(TREE())
  await map.click('C')
  const [from, to] = [map.middleOf('A1'), map.middleOf('A2')]
  const path = [
    { x: from.x + 100, y: from.y - 60 },
    { x: to.x - 60, y: to.y },
  ]
  await (
    await holdMouse(path, button, modifiers)
  )()
  expect([map.selected(), map.el.querySelector('.qtx-select-rect')]).toEqual([expected, null])
})

test('a scroll thumb moves the view as far as the edge of the map; a click on it moves nothing', async () => {
  const map = await showMap(TREE())
  const { view, renderer } = map.mindMap
  const thumb = () => map.el.querySelector('#verticalThumb')!.getBoundingClientRect()
  const [grip, { x, y }] = [{ x: 894, y: thumb().top + 30 }, view]
  await (
    await holdMouse([grip])
  )()
  expect(view.y).toBe(y)
  await (
    await holdMouse([grip, { x: 800, y: 590 }])
  )()
  const { top, height } = view.toScreen(renderer.bounds!)
  expect([top + height, thumb().bottom, view.x].map(Math.round)).toEqual([300, 600, Math.round(x)])
})
