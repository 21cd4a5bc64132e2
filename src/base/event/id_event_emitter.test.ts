import { expect, test } from 'vitest'
import { IdEventEmitter } from './id_event_emitter.ts'

test('listeners go by their id or after one event, and one that throws stops no other', () => {
  const emitter = new IdEventEmitter()
  const heard: string[] = []
  const failing = emitter.on('a', () => JSON.parse('{'))
  emitter.once('a', () => heard.push('once'))
  const lasting = emitter.on('a', () => heard.push('always'))
  expect([emitter.emit('a'), emitter.emit('a'), heard]).toEqual([true, true, ['once', 'always', 'always']])
  expect([emitter.removeListener('a', lasting), emitter.emit('a')]).toEqual([true, false])
  emitter.removeListener('a', failing)
  expect([failing, emitter.eventNames()]).toEqual(['event_1', []])
})
