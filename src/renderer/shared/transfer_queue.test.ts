import { beforeEach, expect, test } from 'vitest'
import type { TransferReply } from '../../base/transfer.ts'
import { fakeBridge } from './testing/fake_bridge.ts'
import { TransferQueue, type TransferStep } from './transfer_queue.ts'

type Sent = { id: string; name?: string; removeTask?: 1 }
const sent = () => fakeBridge.sentOn('bridge:transfer' as never) as Sent[]
const running = () => sent().findLast(({ removeTask }) => !removeTask)
const reply = (what: TransferReply['what'], task: Partial<Sent> | undefined = running()) =>
  fakeBridge.raise('bridge:transfer-message' as never, JSON.stringify({ what, task }) as never)

let queue: TransferQueue
let heard: string[]
const add = (id: string, more = {}) =>
  queue.add({ id, name: id, type: 1, url: 'u', filepath: id, ...more }, ({ what }: TransferStep) =>
    heard.push(`${id} ${what}`),
  )

beforeEach(() => {
  fakeBridge.reset()
  queue = new TransferQueue()
  heard = []
})

test('one file at a time, in their order, and none twice', () => {
  for (const id of ['a', 'b', 'c', 'b', 'a']) add(id)
  add('d', { isTop: true })
  for (let i = 0; i < 6; i++) reply('success')
  expect(sent().map(({ name }) => name)).toEqual(['a', 'd', 'b', 'c'])
  expect(heard).toEqual(['a success', 'd success', 'b success', 'c success'])
})

test('a file that was cancelled and added again hears only of its new run', () => {
  add('a')
  const first = running()
  queue.cancel('a')
  add('a')
  reply('cancel', first)
  expect(heard).toEqual([])
  reply('success')
  expect(heard).toEqual(['a success'])
})

test('the end of the connection fails what runs and frees its place', () => {
  add('a')
  add('b')
  fakeBridge.raise('bridge:transfer-end' as never, {} as never)
  expect(heard).toEqual(['a error'])
  expect(running()?.name).toBe('b')
})
