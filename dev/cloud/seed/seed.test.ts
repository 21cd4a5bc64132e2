/*
 * Runs a development cloud inside the test process and checks what its seeding leaves behind:
 * notes with their stored files, a recording that grows, large accounts that follow from a seed,
 * and the helpers for Ogg audio and daytime stamps. The account tests share one cloud, seed it
 * through `cloud.control` and then read notes and objects straight from its parts. Each takes
 * mobile numbers of its own, so one test's notes do not count in another.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { formatComplexNote } from '../../../src/base/format-complex-note.ts'
import { startCloud, type RunningCloud } from '../cloud.ts'
import { inDaytime } from './daytime.ts'
import { oggContinuation, oggPieces, quietRecording } from './ogg.ts'

let cloud: RunningCloud
beforeAll(async () => {
  cloud = await startCloud()
})
afterAll(() => cloud.close())

const newAccount = (mobile: string) => cloud.control.createAccount({ mobile, password: 'secret1' }).userId
/**
 * Empty for a note without content: the search for file names then finds nothing, while JSON.parse
 * throws on it and fails the test.
 */
const contentOf = (userId: string, noteId: string) => cloud.notes.contents.get(userId, noteId)?.content ?? ''

test('every file that a sample note names is in the object store', async () => {
  const userId = newAccount('13800000001')
  await cloud.control.seedSample({ userId })
  const notes = cloud.notes.list.all(userId)
  expect(new Set(notes.map(({ type }) => type))).toEqual(new Set(['1', '2', '10', '20', '21']))

  const named = notes.flatMap(({ noteId }) => {
    const names = contentOf(userId, noteId).match(new RegExp(`${noteId.slice(0, 10)}\\w+\\.\\w+`, 'g'))
    return names ?? []
  })
  // Without this floor the next check would also pass when the pattern matched nothing, since an
  // empty list has no missing files.
  expect(named.length).toBeGreaterThan(50)
  const isStored = (name: string) =>
    ['image', 'attachment', 'audio', 'shorthand'].some((dir) => cloud.objects.has(userId, dir, name))
  expect(named.filter((name) => !isStored(name))).toEqual([])

  const handwritten = notes
    .filter(({ type }) => type === '1')
    .map(({ noteId }) => JSON.parse(contentOf(userId, noteId)))
  const blockTypes = (pages: { blocks: { type?: unknown }[] }[]) =>
    pages.map(({ blocks }) => blocks.map(({ type }) => type))
  expect(handwritten.map((content) => blockTypes(formatComplexNote(content).pages))).toEqual(
    handwritten.map(({ pages }) => blockTypes(pages)),
  )
})

test('a growing recording keeps its parts and gets one more, with the words said in it', async () => {
  const userId = newAccount('13800000002')
  await cloud.control.seedSample({ userId })
  const [note] = cloud.notes.list.all(userId).filter(({ type }) => type === '2')
  if (!note) throw new Error('no recording')
  const { audio } = JSON.parse(contentOf(userId, note.noteId))
  const before = await cloud.objects.read(userId, 'shorthand', audio.audioPath)

  const grown = await cloud.control.appendRecording({ userId, noteId: note.noteId })
  const after = await cloud.objects.read(userId, 'shorthand', audio.audioPath)
  expect(after.subarray(0, before.length).equals(before)).toBe(true)
  expect(after.length).toBeGreaterThan(before.length)
  // `note` was listed before the append, so its `syntime` and `wavTime` are the old values to
  // outgrow.
  expect(grown.syntime).toBeGreaterThan(note.syntime)
  const { text } = JSON.parse(contentOf(userId, note.noteId))
  const words = JSON.parse(String(await cloud.objects.read(userId, 'attachment', text.onlineTransferTextPath)))
  expect(words.at(-1).beginTimeMills).toBeGreaterThan(note.wavTime)
})

test('a large account follows from its seed, and no stamp lies ahead of the clock', async () => {
  const size = { notes: 300, folders: 20, schedules: 40, things: 30, books: 10 }
  const [one, two] = [newAccount('13800000003'), newAccount('13800000004')]
  await cloud.control.seedLarge({ userId: one, seed: 7, ...size })
  await cloud.control.seedLarge({ userId: two, seed: 7, ...size })
  const names = (userId: string) => cloud.notes.list.all(userId).map(({ noteName, type }) => noteName + type)
  expect(names(one)).toHaveLength(300)
  expect(names(two)).toEqual(names(one))
  // `Store.stamp` rises by at least one per call, so a bulk of writes within one millisecond can
  // push stamps past the clock.
  expect(Math.max(...cloud.notes.list.all(two).map(({ protime }) => protime))).toBeLessThan(Date.now())

  await cloud.control.seedSample({ userId: two })
  const ids = JSON.stringify(cloud.control.state({ userId: two })).match(/(?<="uuid":")\d+/g)
  // When no uuid is found, size 0 is compared with undefined, so that fails as well.
  expect(new Set(ids).size).toBe(ids?.length)
})

test('a recording made without voices has its full length, also after it was cut into pieces', () => {
  const pieces = oggPieces(quietRecording(2500), 3)
  const next = oggContinuation(Buffer.concat(pieces), quietRecording(1000))
  // Bytes 6 to 13 of an Ogg page hold its granule position, here 48 per millisecond: 2500 + 1000
  // ms give 168000.
  expect(next.readBigUInt64LE(6)).toBe(BigInt(3500 * 48))
})

test.each([
  ['2026-04-15T15:30:00', '2026-04-15T15:30:00'],
  ['2026-04-15T20:15:00', '2026-04-15T16:45:00'],
  ['2026-04-15T00:30:00', '2026-04-14T17:30:00'],
  ['2026-04-15T09:00:00', '2026-04-15T09:00:00'],
])('a sample of %s was written at %s', (time, shown) => {
  // Without an offset, Date.parse reads both as local time. 00:30 goes back across midnight to
  // 17:30 of the day before.
  expect(inDaytime(Date.parse(time))).toBe(Date.parse(shown))
})
