import { expect, test } from 'vitest'
import { decodeJsonBuffer, normalizeJsonText } from './json_file.ts'

const TEXT = '{\n\t"name": "溪溪"\n}'

test.each([
  ['UTF-16', Buffer.from(`\uFEFF${TEXT}`, 'utf16le')],
  ['big-endian UTF-16', Buffer.from(`\uFEFF${TEXT}`, 'utf16le').swap16()],
  ['UTF-16 without a mark', Buffer.from(TEXT, 'utf16le')],
  ['UTF-8 with a mark and a control character', Buffer.from(`\uFEFF\u0001${TEXT}`)],
])('a file that an editor saved as %s is read', (_case, bytes) => {
  expect(normalizeJsonText(decodeJsonBuffer(bytes))).toBe(TEXT)
})
