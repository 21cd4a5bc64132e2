import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { boxesMeet } from './engine/geometry.ts'
import { branch, handwriting, showMap } from './testing.ts'

const many = (count: number) => Array.from({ length: count }, (_, index) => `n${index}`)

test('nodes take the size of their content and never overlap', async () => {
  const long = branch({ uid: 'L', text: '桥'.repeat(40) }, 'L1')
  const map = await showMap(branch('R', long, branch(handwriting('H', ''), ...many(4)), branch({ uid: 'E', text: '' })))
  const { nodes } = map.mindMap.renderer
  expect(map.node('L').content?.text?.lines.map((line) => line.length)).toEqual([13, 13, 13, 1])
  expect(nodes.filter((a) => nodes.some((b) => a !== b && boxesMeet(a, b)))).toEqual([])
})

test('a small map is centred at its size, a large one fitted; only what is in view is drawn', async () => {
  const { mindMap, operations, el, middleOf } = await showMap(branch('R'))
  expect([mindMap.view.scale, middleOf('R')]).toEqual([1, { x: 450, y: 300 }])
  operations.setData(branch('R', ...many(400)))
  const { top, height } = mindMap.view.toScreen(mindMap.renderer.bounds!)
  expect([Math.round(top), Math.round(height)]).toEqual([60, 480])
  operations.setViewScale(100)
  mindMap.execCommand('GO_TARGET_NODE', 'n399')
  expect([!!el.querySelector('[data-uid=n399]'), el.querySelectorAll('.qtx-node').length < 20]).toEqual([true, true])
})

test('keys zoom in steps between the limits, and the host hears percents', async () => {
  const { operations, click } = await showMap()
  const getScaleValue = vi.fn<(...values: unknown[]) => void>()
  window.EXT_API = { getScaleValue }
  operations.setViewScale(100)
  await click('R')
  await userEvent.keyboard('{Control>}===-{/Control}')
  expect(getScaleValue.mock.calls.map(([percent]) => Math.round(Number(percent)))).toEqual([100, 140, 180, 200, 160])
})

test('wheel and drag pan until the map would leave the middle; a saved view comes back', async () => {
  const { mindMap, operations, el, middleOf } = await showMap(branch('R', ...many(20)))
  operations.setViewScale(100)
  const saved = mindMap.getTransformData()
  const start = middleOf('R')
  await userEvent.wheel(el, { delta: { y: 120 } })
  await expect.poll(() => middleOf('R').y).toBeCloseTo(start.y - 100)
  await userEvent.dragAndDrop(el, el, { sourcePosition: { x: 10, y: 10 }, targetPosition: { x: 800, y: 60 } })
  expect(middleOf('R').y).toBeCloseTo(start.y - 50)
  expect(mindMap.view.toScreen(mindMap.renderer.bounds!).left).toBeCloseTo(450)
  mindMap.setTransformData(saved)
  expect([middleOf('R'), mindMap.getTransformData()]).toEqual([start, saved])
})

test('going to a node unfolds what hides it', async () => {
  const { mindMap } = await showMap(branch('R', branch({ uid: 'A', text: 'A', expand: false }, 'A1')))
  mindMap.execCommand('GO_TARGET_NODE', 'A1')
  expect(mindMap.renderer.onlyActiveNode?.uid).toBe('A1')
})

test('a node added at the lower edge appears above the tool bar that lies there', async () => {
  const { mindMap, operations, click } = await showMap(branch('R', ...many(12)))
  mindMap.view.coveredCorner = () => ({ width: mindMap.width, height: 60 })
  operations.setViewScale(100)
  await click('n8')
  for (let added = 0; added < 8; added += 1) {
    await userEvent.keyboard('{Enter}')
    const { top, height } = mindMap.view.toScreen(mindMap.renderer.onlyActiveNode!)
    expect(top + height).toBeLessThanOrEqual(mindMap.height - 60)
  }
})
