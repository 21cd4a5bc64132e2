/*
 * Drives the outline with real keys, clicks and clipboard events in a browser. Most tests open it
 * with the caret at a given item, act, and then compare the map's tree and the outline's elements
 * with one expected string, so that neither can run ahead of the other. A letter typed last often
 * serves to show where the caret ended up.
 */
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { MindMapNode } from '../data/mind_map_node.ts'
import { branch, ctrl, devTools, handwriting, shift, showMap } from '../testing.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'

/**
 * Built anew on each call. The texts serve as uids too, which is why tests can name an item by its
 * text.
 */
const TREE = () => branch('R', branch('A', 'a1', 'a2', 'a3'), 'BBCC', 'D')
const UNCHANGED = 'R(A(a1 a2 a3) BBCC D)'
const quick = (keys: string) => ctrl(shift(keys))

/** The outline as the page shows it, written like `shape`. */
function shownOutline(): string {
  // An item gives its text, and a block gives its contents in brackets. A block follows the item
  // it belongs to, so A and then a block of a1 and a2 read A(a1 a2).
  const write = (block?: Element): string =>
    [...(block?.children ?? [])]
      .map((one) => (one.matches('.outline-node') ? ` ${one.textContent || '_'}` : `(${write(one).trim()})`))
      .join('')
  return document.querySelector('input')!.value + write(document.querySelector('.outline-view-content')!)
}

/** With the caret at the end of this item. */
async function showOutline(uid: string, tree: MindMapNode = TREE()) {
  const map = await showMap(tree)
  // Selected in the map first, because the outline opens with the caret at the selected node.
  map.mindMap.execCommand('GO_TARGET_NODE', uid)
  map.operations.switchOutline(true)
  return { ...map, both: () => [map.shown(), shownOutline()] }
}

function useClipboard(type: string, text = ''): string {
  // A made-up event with its own data leaves the system clipboard alone. It has no default action,
  // so any effect comes from the outline's handler; for a cut, the returned text is what that
  // handler wrote.
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  document.activeElement?.dispatchEvent(new ClipboardEvent(type, { clipboardData, cancelable: true }))
  return clipboardData.getData('text/plain')
}

// Surplus key presses check that an edit stops where it no longer applies. BBCC goes below A with
// the first Tab and below a3 with the second; the third finds no sibling above. Backspace cannot
// join BBCC to A, which has children, nor a1 to anything, as it is the first. The third Backspace
// in a1 removes the emptied item and leaves the caret at the end of A. With a3 and BBCC selected,
// x and Enter do nothing, Delete removes both, and y lands in a2.
test.each([
  ['typing, markup included', 'D', '{Home}<b> x', 'R(A(a1 a2 a3) BBCC <b> xD)'],
  ['Enter splits', 'BBCC', '{ArrowLeft}{ArrowLeft}{Enter}x', 'R(A(a1 a2 a3) BB xCC D)'],
  ['Enter hands the children on', 'A', '{Enter}x', 'R(A x(a1 a2 a3) BBCC D)'],
  ['Backspace joins', 'D', '{Home}{Backspace}x', 'R(A(a1 a2 a3) BBCCxD)'],
  ['but not across levels', 'BBCC', '{Home}{Backspace}{ArrowUp}{ArrowUp}{ArrowUp}{Home}{Backspace}', UNCHANGED],
  ['an emptied item goes', 'a1', '{Backspace>3/}x', 'R(Ax(a2 a3) BBCC D)'],
  ['unless it has children', 'A', '{Backspace>2/}', 'R(_(a1 a2 a3) BBCC D)'],
  ['Delete never joins', 'BBCC', '{ArrowLeft}{Delete}{Delete}', 'R(A(a1 a2 a3) BBC D)'],
  ['Tab indents', 'BBCC', '{Tab}{Tab}{Tab}x', 'R(A(a1 a2 a3(BBCCx)) D)'],
  ['Shift+Tab adopts the items below', 'a2', shift('{Tab}{Tab}'), 'R(A(a1) a2(a3) BBCC D)'],
  ['moving down, with the children', 'A', `${quick('{ArrowDown>3/}')}x`, 'R(BBCC D Ax(a1 a2 a3))'],
  ['moving up', 'a3', quick('{ArrowUp}'), 'R(A(a1 a3 a2) BBCC D)'],
  ['the quick delete keeps the children', 'A', quick('{Backspace}'), 'R(a1 a2 a3 BBCC D)'],
  ['selected items are deleted, not typed over', 'a3', `${shift('{ArrowDown}')}x{Enter}{Delete}y`, 'R(A(a1 a2y) D)'],
  ['deleting all leads to the title', 'D', `${ctrl('a')}{Backspace}x`, 'Rx'],
  ['Enter in the title', 'R', 'x{Enter}y', 'Rx(y A(a1 a2 a3) BBCC D)'],
])('%s', async (_case, uid, keys, expected) => {
  const map = await showOutline(uid)
  await userEvent.keyboard(keys)
  expect(map.both()).toEqual([expected, expected])
})

test('outline and map share one history, and undo brings the caret back', async () => {
  const map = await showOutline('D')
  await userEvent.keyboard('{Home}x')
  map.recorded()
  // The undo takes back the Tab on BBCC and returns the caret to D, behind the x, so y makes xyD.
  await userEvent.keyboard(`{ArrowUp}{Tab}${ctrl('z')}y`)
  expect(map.recorded().at(-1)).toBe('R(A(a1 a2 a3) BBCC xyD)')
  map.operations.switchOutline(false)
  expect(map.el.querySelector('[data-uid=D]')?.textContent).toBe('xyD')
  // Two steps back remove the y and then the x; the one redo in the outline restores only the x.
  map.mindMap.execCommand('BACK')
  map.mindMap.execCommand('BACK')
  map.operations.switchOutline(true)
  map.mindMap.execCommand('redo_outline')
  expect(shownOutline()).toBe('R(A(a1 a2 a3) BBCC xD)')
})

// The exclamation mark shows the caret at the end of the last pasted item. A final line break adds
// no item. Bullets indented by six and then two spaces both become children of a, since each is
// deeper than a and the second is not deeper than the first.
test.each([
  ['a line', 'D', '', 'x <i>\r\n', 'R(A(a1 a2 a3) BBCC Dx <i>!)'],
  ['bullets', 'BBCC', '', '- a\r\n      - b\r\n  - c\r\n', 'R(A(a1 a2 a3) BBCC a(b c!) D)'],
  ['nodes of the map, above children', 'A', '', 'x\n\ty\n', 'R(A(x(y!) a1 a2 a3) BBCC D)'],
  ['into an empty item', 'D', '{Backspace}', 'x\ny', 'R(A(a1 a2 a3) BBCC x y!)'],
  ['into selected items', 'BBCC', shift('{ArrowDown}'), '- x', 'R(A(a1 a2 a3) BBCC(x!) D)'],
])('pasting %s', async (_case, uid, keys, text, expected) => {
  const map = await showOutline(uid)
  if (keys) await userEvent.keyboard(keys)
  useClipboard('paste', text)
  await userEvent.keyboard('!')
  expect(map.both()).toEqual([expected, expected])
})

test('selected items are marked, and cut as bullet lines with their children', async () => {
  const map = await showOutline('A')
  await userEvent.keyboard(shift('{ArrowDown}'))
  // Polled, as the marking may follow the key press a little later. The selection reaches a1, but
  // A stands for its whole branch, so its block is marked as one.
  await expect
    .poll(() => [...document.querySelectorAll('.select')].map((one) => one.textContent))
    .toEqual(['A', 'a1a2a3'])
  // The cut has to come first in the array, since the shape beside it is read after it.
  expect([useClipboard('cut'), map.shown()]).toEqual(['- A\n  - a1\n  - a2\n  - a3\n', 'R(BBCC D)'])
})

test('an input method keeps its keys, the limit halves no character, and a word under way is saved', async () => {
  // Leaves little room: two characters make 199 units, and the last one, a surrogate pair, would
  // make 201. It is dropped whole.
  const start = 'x'.repeat(197)
  const map = await showOutline('A', branch('R', branch({ uid: 'A', text: start })))
  await composeWord('lang qiao')
  // Browsers report key code 229 for a key the input method is handling, so this Enter must not
  // split the item.
  await devTools('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Enter', windowsVirtualKeyCode: 229 })
  await finishWord('廊桥𠀀')
  await userEvent.keyboard('{Enter}')
  await finishWord('水𠀀')
  // One press removes both halves of the surrogate pair.
  await userEvent.keyboard('{Backspace}')
  await composeWord('屋')
  map.operations.saveTextEditStatus()
  expect(map.both()).toEqual([`R(${start}廊桥 水屋)`, `R(${start}廊桥 水屋)`])
})

test('handwriting stays through Enter at either end, and gives way to a changed text', async () => {
  const ink = handwriting('H', '桥')
  const map = await showOutline('H', branch('R', branch(ink)))
  await userEvent.keyboard('{Home}{Enter}{End}{Enter}')
  // Enter at the start puts an empty item above and Enter at the end one below, so the inked node
  // itself is untouched.
  expect([shownOutline(), map.node('H').data]).toMatchObject(['R(_ 桥 _)', ink])
  // Backspace removes the empty item below and returns to the inked one, where the x changes its
  // text.
  await userEvent.keyboard('{Backspace}x')
  map.operations.switchOutline(false)
  expect(map.el.querySelector('[data-uid=H] .qtx-text')?.textContent).toBe('桥x')
})

test('an empty outline gets its first item by a click; pictures and a new map are followed', async () => {
  const map = await showOutline('R', branch('R'))
  const before = await map.operations.getThumbSync()
  await userEvent.click(document.querySelector('.outline-view-content')!)
  await userEvent.keyboard('x')
  // The thumbnail has to follow an edit while the outline is still open.
  expect([map.shown(), (await map.operations.getThumbSync()) === before]).toEqual(['R(x)', false])
  map.operations.setData(TREE())
  expect(shownOutline()).toBe(UNCHANGED)
})

// A triple click may stretch the browser's selection to the start of the next block. Backspace
// must still empty only BBCC, keeping the item, and not join or remove D.
test.each([
  ['a double click behind the text', 'dblClick', 400, 'R(A(a1 a2 a3) BBC D)'],
  ['a triple click on the text', 'tripleClick', 30, 'R(A(a1 a2 a3) _ D)'],
  ['a triple click on the bullet', 'tripleClick', 5, 'R(A(a1 a2 a3) _ D)'],
] as const)('Backspace after %s spares the next item', async (_case, click, x, expected) => {
  const map = await showOutline('D')
  await userEvent[click](document.querySelector('.outline-node[data-uid=BBCC]')!, { position: { x, y: 15 } })
  await userEvent.keyboard('{Backspace}')
  expect(map.shown()).toBe(expected)
})

test('a read-only outline takes no keys', async () => {
  const map = await showMap(TREE(), { readonly: true })
  // A read-only map can still be shown as an outline; only editing is refused.
  map.operations.switchOutline(true)
  await userEvent.click(document.querySelector('.outline-node')!)
  await userEvent.keyboard('x{Enter}{Backspace}')
  expect([map.shown(), shownOutline()]).toEqual([UNCHANGED, UNCHANGED])
})
