import { isRecord } from '../is_record.ts'
import { textParts } from './whole_file.ts'

/** From here on a text is written in parts of its own. */
const LONG_CHARS = 1 << 20
const isLong = (value: unknown): value is string => typeof value === 'string' && value.length > LONG_CHARS

/** Whether one of the record's own texts is written in parts. */
export const holdsLongText = (record: unknown): record is object =>
  isRecord(record) && Object.values(record).some(isLong)

interface LongText {
  readonly before: string
  readonly text: string
}

/**
 * What `JSON.stringify` makes of a record, in parts, since a text of megabytes would hold the process up. All but its
 * long texts is read at once: what changes in the record while it is being written is not in it.
 */
export function jsonParts(record: object): Iterable<string> {
  const longTexts: LongText[] = []
  return written(longTexts, readRecord(record, '', longTexts))
}

/** Takes the long texts out; gives what stands behind the last of them, or behind `before` when there is none. */
function readRecord(record: object, before: string, longTexts: LongText[]): string {
  let json = `${before}{`
  let comma = ''
  for (const [name, value] of Object.entries(record) as [string, unknown][]) {
    if (value === undefined) continue
    json += `${comma}${JSON.stringify(name)}:`
    comma = ','
    if (isLong(value)) {
      longTexts.push({ before: json, text: value })
      json = ''
    } else json = holdsLongText(value) ? readRecord(value, json, longTexts) : json + JSON.stringify(value)
  }
  return `${json}}`
}

function* written(longTexts: readonly LongText[], end: string): Generator<string> {
  for (const { before, text } of longTexts) {
    yield `${before}"`
    for (const part of textParts(text)) yield JSON.stringify(part).slice(1, -1)
    yield '"'
  }
  yield end
}
