/** The headers that say how long the next picture is. */
import { fieldsOf } from '../base/is_record.ts'
import { fieldsOfJson } from '../base/read_values.ts'

/** What a search for a header has come to. */
export type HeaderSearch =
  | { readonly kind: 'found'; readonly end: number; readonly length: number }
  /** The bytes before `keep` are of no use; more are needed. */
  | { readonly kind: 'more'; readonly keep: number; readonly isLost?: true }

/** `isLost`: the header need not stand at the beginning, since what came before it was no picture. */
export type HeaderFinder = (bytes: Buffer, isLost: boolean) => HeaderSearch

const MARK = '==='
const MAX_HEADER_BYTES = 1000

/** Headers of JSON between two marks. Those that only ask for a sign of life are answered on the way. */
export const textHeaderFinder =
  (answer: (text: string) => void): HeaderFinder =>
  (bytes) => {
    for (let from = 0; ;) {
      const begin = bytes.indexOf(MARK, from)
      if (begin < 0) return { kind: 'more', keep: Math.max(from, bytes.length - MARK.length + 1) }
      const limit = begin + MAX_HEADER_BYTES + MARK.length - 1
      const end = bytes.subarray(0, limit).indexOf(MARK, begin + MARK.length)
      if (end < 0 && bytes.length < limit) return { kind: 'more', keep: begin }
      // the marks may stand there by chance
      const header = end < 0 ? {} : fieldsOfJson(bytes.toString('utf8', begin + MARK.length, end))
      const length = Number(fieldsOf(header['data'])['dataLength'])
      if (header['req'] === 'datalength' && Number.isInteger(length) && length > 0)
        return { kind: 'found', end: end + MARK.length, length }
      const isAlive = header['req'] === 'keepalive'
      if (isAlive) answer(JSON.stringify({ id: header['id'], rsp: 'keepalive' }))
      // what only looked like a header may hide the beginning of a real one
      from = isAlive || header['req'] === 'datalength' ? end + MARK.length : begin + 1
    }
  }

const HEADER_BYTES = 4
const END_OF_HEADER = 0xaa
const HEADER_AND_JPEG = Buffer.from([END_OF_HEADER, 0xff, 0xd8])

/** Three bytes of length, the lowest first, and 0xAA. */
export const findBinaryHeader: HeaderFinder = (bytes, isLost) => {
  let begin = 0
  if (!isLost) {
    // an empty picture shows nothing
    while (bytes.length >= begin + HEADER_BYTES && lengthAt(bytes, begin) === 0) begin += HEADER_BYTES
    if (bytes.length < begin + HEADER_BYTES) return { kind: 'more', keep: begin }
    const length = lengthAt(bytes, begin)
    if (length) return { kind: 'found', end: begin + HEADER_BYTES, length }
  }
  const mark = bytes.indexOf(HEADER_AND_JPEG, begin + 3)
  if (mark < 0) return { kind: 'more', keep: Math.max(begin, bytes.length - HEADER_BYTES - 1), isLost: true }
  return { kind: 'found', end: mark + 1, length: bytes.readUIntLE(mark - 3, 3) }
}

const lengthAt = (bytes: Buffer, begin: number): number | undefined =>
  bytes[begin + 3] === END_OF_HEADER ? bytes.readUIntLE(begin, 3) : undefined
