import { expect, test } from 'vitest'
import { FrameSplitter, msgAddHeader, msgSplit } from './message_frame.ts'

const split = (...parts: Uint8Array[]) => {
  const texts: string[] = []
  msgSplit(Buffer.concat(parts), (text) => texts.push(text))
  return texts
}

test('a frame is two magic bytes, the length in bytes and the text', () => {
  expect(msgAddHeader('hello').toString('hex')).toBe('aaaa0500000068656c6c6f')
  expect(msgAddHeader('中文').readUInt32LE(2)).toBe(6)
})

test.each([
  ['two frames', [msgAddHeader('a'), msgAddHeader('中')], ['a', '中']],
  ['an empty frame', [msgAddHeader(''), msgAddHeader('b')], ['b']],
  ['noise behind a frame', [msgAddHeader('a'), Buffer.from([0xaa, 0, 1]), msgAddHeader('b')], ['a']],
  ['an impossible length', [Buffer.from('aaaaffffffff', 'hex'), msgAddHeader('b')], []],
])('one read with %s', (_case, parts, texts) => {
  expect(split(...parts)).toEqual(texts)
})

test('frames arrive whole wherever they are cut, and noise spoils only its own read', () => {
  const texts: string[] = []
  const splitter = new FrameSplitter((text) => texts.push(text))
  const sent = ['中文', 'b', 'x'.repeat(40)]
  const stream = Buffer.concat(sent.map(msgAddHeader))
  for (const step of [1, 2, 3, 7, 50]) {
    for (let start = 0; start < stream.length; start += step) splitter.push(stream.subarray(start, start + step))
    splitter.push(Buffer.from('noise'))
    expect(texts.splice(0)).toEqual(sent)
  }
})

test('no memory is reserved for a length that has not arrived', () => {
  const before = process.memoryUsage()
  const splitters = Array.from({ length: 20 }, () => new FrameSplitter(() => undefined))
  for (const splitter of splitters) splitter.push(Buffer.from('aaaaffffff7f00', 'hex'))
  const after = process.memoryUsage()
  expect(after.arrayBuffers + after.heapUsed - before.arrayBuffers - before.heapUsed).toBeLessThan(50_000_000)
})
