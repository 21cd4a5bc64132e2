/*
 * Runs commands on a real map and checks what the undo history holds and what listeners are told.
 * Changes are recorded with a delay, so the tests either call recorded(), which settles what is
 * waiting and gives the recorded shapes, or leave a change waiting on purpose to see how the next
 * command treats it.
 */
import { expect, test } from 'vitest'
import type { NodeChange } from './data/snapshots.ts'
import { branch, handwriting, showMap } from './testing.ts'

test('500 states are kept, and they share what did not change', async () => {
  const { mindMap, node, shown, recorded } = await showMap(branch('R', 'A', branch(handwriting('H', ''))))
  const { command } = mindMap
  for (let step = 1; step <= 510; step++) {
    // The node is still found after its text has changed, because its uid stays A.
    mindMap.execCommand('SET_NODE_TEXT', node('A'), String(step))
    recorded()
  }
  // With the first state there are 511, numbered 0 to 510; the oldest 11 are dropped, so the
  // history begins at the text 11.
  expect([command.history.length, command.activeHistoryIndex]).toEqual([500, 499])
  // The handwriting beside A never changes, so all 500 states must hold the very same object for
  // it, not equal copies.
  expect(new Set(command.history.map(({ data }) => data.children?.[1])).size).toBe(1)
  // More steps back than the 499 there are; the surplus ones must stop at the oldest state.
  for (let step = 0; step < 505; step++) mindMap.execCommand('BACK')
  expect(shown()).toBe('R(11 _)')
})

test('a burst is one step; a change after an undo ends the redo, a command that changes nothing does not', async () => {
  const { mindMap, node, shown, recorded, operations } = await showMap()
  mindMap.execCommand('SET_NODE_TEXT', node('A'), 'x')
  mindMap.execCommand('SET_NODE_TEXT', node('B'), 'y')
  await expect.poll(() => mindMap.command.history.length).toBe(2)
  mindMap.execCommand('BACK')
  // B already has this text after the undo, so nothing is recorded and the redo survives.
  mindMap.execCommand('SET_NODE_TEXT', node('B'), 'B')
  expect([recorded(), operations.getHistoryData()]).toEqual([['R(x(A1) y)'], { currentIndex: 0, historyList: 2 }])
  mindMap.execCommand('REMOVE_NODE', [node('A')])
  // The removal is still waiting here. It has to be recorded first, which drops the redo, so going
  // forward finds nothing.
  mindMap.execCommand('FORWARD')
  expect([shown(), operations.getHistoryData()]).toEqual(['R(B)', { currentIndex: 1, historyList: 2 }])
})

test('another map begins another history, without what was still waiting', async () => {
  const { mindMap, node, shown, recorded, operations } = await showMap()
  mindMap.execCommand('SET_NODE_TEXT', node('A'), 'x')
  operations.setData(branch('other'))
  mindMap.execCommand('BACK')
  expect([shown(), recorded()]).toEqual(['other', []])
})

test('unknown fields come back through edits and undo', async () => {
  const foreign = { tag: ['a'], style: { deep: { er: 1 } }, nothing: null }
  const tree = { ...branch('R', branch({ uid: 'A', text: 'A', ...foreign })), layout: 'theirs' }
  const { mindMap, node, recorded } = await showMap(tree)
  mindMap.execCommand('SET_NODE_TEXT', node('A'), 'x')
  recorded()
  expect(mindMap.getData()).toMatchObject({ layout: 'theirs', children: [{ data: { text: 'x', ...foreign } }] })
  mindMap.execCommand('BACK')
  expect(mindMap.getData()).toEqual(tree)
})

test('no node is moved below itself, and inserted copies get uids of their own', async () => {
  const { mindMap, node, shown } = await showMap()
  mindMap.execCommand('MOVE_NODE_TO', [node('A')], node('A1'))
  // The root has no siblings, so nothing can be put after it.
  mindMap.execCommand('INSERT_AFTER', [node('A')], node('R'))
  mindMap.execCommand('INSERT_MULTI_CHILD_NODE', [node('B')], [branch('A', 'A1')])
  // R, A, A1 and B, and the copies of A and A1, make six.
  expect([shown(), mindMap.renderer.nodes.length]).toEqual(['R(A(A1) B(A(A1)))', 6])
})

test('who listens is told which nodes changed', async () => {
  const { mindMap, node, recorded } = await showMap()
  const changes: NodeChange[] = []
  mindMap.on('data_change_detail', (list) => changes.push(...list))
  mindMap.execCommand('REMOVE_NODE', [node('A1')])
  recorded()
  // The parent counts as updated because its list of children is shorter.
  expect(changes.map(({ action, data }) => `${action} ${data.data.uid}`)).toEqual(['update A', 'delete A1'])
})
