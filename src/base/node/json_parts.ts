import { textParts } from './whole_file.ts'

/** From here on a text is written in parts of its own. */
const LONG_CHARS = 1 << 20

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
  let json = '{'
  for (const [name, value] of Object.entries(record) as [string, unknown][]) {
    if (value === undefined) continue
    json += `${json === '{' ? '' : ','}${JSON.stringify(name)}:`
    if (typeof value === 'string' && value.length > LONG_CHARS) {
      longTexts.push({ before: json, text: value })
      json = ''
    } else json += JSON.stringify(value)
  }
  return written(longTexts, `${json}}`)
}

function* written(longTexts: readonly LongText[], end: string): Generator<string> {
  for (const { before, text } of longTexts) {
    yield `${before}"`
    for (const part of textParts(text)) yield JSON.stringify(part).slice(1, -1)
    yield '"'
  }
  yield end
}
