import { expect, test } from 'vitest'
import { EventEmitter } from './event_emitter.ts'

const listener = (calls: string[], name: string) => () => void calls.push(name)

test('off compares listeners by name and source, and removes one', () => {
  const calls: string[] = []
  const bus = new EventEmitter().on('x', listener(calls, 'first')).on('x', listener(calls, 'second'))
  bus.off('x', listener([], 'made anew')).emit('x')
  expect(calls).toEqual(['second'])

  const other = () => void calls.push('other')
  bus.off('x', other).off('never heard of', other).emit('x')
  expect(calls).toEqual(['second', 'second'])
  bus.offAll('x').emit('x')
  expect(calls).toHaveLength(2)
})

test('a listener that throws ends its emit and nothing else', () => {
  const calls: unknown[] = []
  const bus = new EventEmitter()
    .on('x', (value) => {
      calls.push(value)
      if (value === 1) throw new Error('made by the test')
    })
    .on('x', () => void calls.push('after'))
  bus.emit('x', 1).emit('x', 2)
  expect(calls).toEqual([1, 2, 'after'])
  bus.only('x', () => void calls.push('only')).emit('x')
  expect(calls).toEqual([1, 2, 'after', 'only'])
})
