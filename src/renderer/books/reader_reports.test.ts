import { afterEach, expect, test } from 'vitest'
import type { BookRecord } from '../../base/model/book_model.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import { hearReaders } from './reader_reports.ts'
import { placeOf, readingPlace } from './reading_place.ts'

afterEach(() => fakeBridge.reset())

const at = (index: number, readProgress: number) => ({ index, readProgress })

test.each([
  ['another device has read on', at(7, 10), at(3, 20), at(3, 40), true],
  ['another device has read on in the same chapter', at(3, 60), at(3, 20), at(3, 40), true],
  ['another device has gone back', at(1, 80), at(3, 20), at(3, 40), false],
  ['the user turns back', at(7, 10), at(7, 10), at(3, 40), false],
])('the window goes where the book was read on: %s', async (_case, stored, known, reported, isAhead) => {
  const book = { localId: 'b', extension: 'epub', bookReadInfo: '{"bookSource":0}' } as BookRecord
  fakeBridge.onCore('/book/getBook', () => ({ ...book, ...placeOf(book, stored, 1) }))
  fakeBridge.onCore('/book/update', () => null as never)
  await hearReaders({ event: 'update_reader_info', data: { localId: 'b', ...reported, moved: true, known } })
  const updates = fakeBridge.coreCalls.filter(({ route }) => route === '/book/update')
  expect(fakeBridge.sentOn('notify_reader')).toEqual(isAhead ? [{ event: 'read_on', localId: 'b', data: stored }] : [])
  expect(updates.map(({ params }) => readingPlace({ ...book, ...params }))).toEqual(isAhead ? [] : [reported])
})
