import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { changeNewThing, storeNewThing } from './new_things.ts'

test.each([
  ['refused', '改期 2'],
  ['taken, but its answer is lost', '改期 2，周五'],
])('a new to-do that is %s is there once, as its line says by then', async (outcome, expected) => {
  fakeBridge.reset()
  const stored = new Map<string, { id: string; title: string; day?: string }>()
  let isFirst = true
  fakeBridge.onCore('/things/add', ({ id, title }) => {
    const isLost = isFirst && outcome !== 'refused'
    if (!isFirst || isLost) stored.set(id, { id, title, ...(isLost && { day: '周五' }) })
    const answer = isFirst ? new Response('', { status: 502 }) : id
    isFirst = false
    return answer
  })
  fakeBridge.onCore('/things/listAll', () => [...stored.values()] as never)
  fakeBridge.onCore('/things/batchUpdateThings', ({ json }) => {
    for (const change of JSON.parse(json) as { id: string; title: string }[])
      stored.set(change.id, { ...stored.get(change.id), ...change })
    return undefined
  })
  storeNewThing('t', '改期')
  expect(changeNewThing({ id: 't', title: '改期 2' })).toBe(true)
  const shown = () => [...stored.values()].map(({ title, day }) => [title, day].filter(Boolean).join('，'))
  await expect.poll(shown).toEqual([expected])
  await expect.poll(() => changeNewThing({ id: 't', title: '改期 2' })).toBe(false)
})
