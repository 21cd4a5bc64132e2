/** A small Kindle book in the old MOBI form: one text and one picture, which is its cover. */
const NONE = 0xffffffff
const HEADER_LENGTH = 232

export function makeMobi(title: string, html: string, cover: Buffer): Buffer {
  const text = Buffer.from(html)
  const records = [firstRecord(title, text.length), text, cover]
  const head = Buffer.alloc(78 + 8 * records.length + 2)
  head.write('book')
  head.write('BOOKMOBI', 60)
  head.writeUInt16BE(records.length, 76)
  let offset = head.length
  for (const [place, record] of records.entries()) {
    head.writeUInt32BE(offset, 78 + 8 * place)
    head.writeUInt32BE(2 * place, 82 + 8 * place)
    offset += record.length
  }
  return Buffer.concat([head, ...records])
}

/** Numbers stand at fixed places, counted from the record's start; indexes that the book lacks are `NONE`. */
function firstRecord(title: string, textLength: number): Buffer {
  const head = Buffer.alloc(16 + HEADER_LENGTH)
  head.writeUInt16BE(1, 0) // no compression
  head.writeUInt32BE(textLength, 4)
  head.writeUInt16BE(1, 8)
  head.writeUInt16BE(4096, 10)
  head.write('MOBI', 16)
  const name = Buffer.from(title)
  const extra = Buffer.alloc(24)
  extra.write('EXTH')
  extra.writeUInt32BE(24, 4)
  extra.writeUInt32BE(1, 8)
  extra.writeUInt32BE(201, 12) // the cover: the first picture
  extra.writeUInt32BE(12, 16)
  const fields = { 20: HEADER_LENGTH, 24: 2, 28: 65_001, 32: 1, 36: 6, 84: head.length + extra.length, 88: name.length }
  for (const [place, value] of Object.entries({ ...fields, 80: 2, 104: 6, 108: 2, 128: 0x40, 196: 1 }))
    head.writeUInt32BE(value, Number(place))
  for (const place of [40, 44, 48, 52, 56, 60, 64, 68, 72, 76, 164, 168, 224, 232, 236, 244])
    head.writeUInt32BE(NONE, place)
  head.writeUInt16BE(1, 192)
  head.writeUInt16BE(2, 194)
  return Buffer.concat([head, extra, name, Buffer.alloc(4)])
}
