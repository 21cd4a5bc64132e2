import { expect, test } from 'vitest'
import { Random } from '../../../../../dev/bench/random.ts'
import { RichNoteHistoryCodec, applyTextDelta, buildTextDelta, hashText } from './codec.ts'

const codec = new RichNoteHistoryCodec()

test.each([
  ['an insertion', 'abc', 'abXc', { prefixLength: 2, deleteLength: 0, insertText: 'X' }],
  ['a repetition that got shorter', 'aaaa', 'aa', { prefixLength: 2, deleteLength: 2, insertText: '' }],
  ['half an emoji', 'a😀b', 'a😁b', { prefixLength: 2, deleteLength: 1, insertText: '\ude01' }],
  ['nothing', '一二', '一二', { prefixLength: 2, deleteLength: 0, insertText: '' }],
])('the difference of two texts: %s', (_case, base, next, delta) => {
  const built = buildTextDelta(base, next)
  expect(built).toMatchObject(delta)
  expect(applyTextDelta(base, JSON.parse(JSON.stringify(built)))).toBe(next)
})

const longText = (random: Random): string =>
  Array.from({ length: 3000 }, () => random.pick(['天', '地', 'a', '😀', '\n'])).join('')

test('a chain of random edits is restored to the letter; every tenth version stands alone', async () => {
  const random = new Random(7)
  let baseText = longText(random)
  let previousChainDepth = 0
  for (let versionNumber = 1; versionNumber <= 21; versionNumber++) {
    const at = random.below(baseText.length)
    const edited = baseText.slice(0, at) + random.pick(['改', '', '😁']) + baseText.slice(at + random.below(9))
    const text = edited.toWellFormed()
    const encoded = await codec.encode(text, { versionNumber, previousChainDepth, baseText })
    const isAlone = versionNumber === 1 || versionNumber % 10 === 0
    expect([encoded.storageType, encoded.chainDepth]).toEqual(isAlone ? ['full', 0] : ['delta', previousChainDepth + 1])
    expect(await codec.materialize(encoded, isAlone ? undefined : baseText)).toBe(text)
    baseText = text
    previousChainDepth = encoded.chainDepth
  }
})

test('no text comes out that is not the one that went in', async () => {
  const base = longText(new Random(8))
  const options = { versionNumber: 2, previousChainDepth: 0, baseText: base }
  const delta = await codec.encode(`${base}新`, options)
  const whole = await codec.encode('别的', { versionNumber: 1, previousChainDepth: 0 })
  const damaged = { code: 'HISTORY_CORRUPTED' }
  await expect(codec.materialize(delta, `${base}旧`)).rejects.toMatchObject({
    ...damaged,
    message: '差分基线哈希不匹配',
  })
  await expect(codec.materialize(delta)).rejects.toMatchObject({ ...damaged, message: '差分版本缺少基线' })
  await expect(codec.materialize({ ...whole, contentHash: hashText('') })).rejects.toMatchObject(damaged)
  await expect(codec.materialize({ ...whole, bytes: delta.bytes.subarray(4) })).rejects.toMatchObject(damaged)
  await expect(codec.materialize({ ...whole, codecVersion: 2 })).rejects.toMatchObject({
    code: 'UNSUPPORTED_HISTORY_FORMAT',
  })
})
