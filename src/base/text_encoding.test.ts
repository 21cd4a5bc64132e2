import { expect, test } from 'vitest'
import { decodeText } from './text_encoding.ts'

const utf8 = (text: string) => [...new TextEncoder().encode(text)]

test.each([
  ['UTF-8 with a damaged byte', [...utf8('桥上有屋，'), 0xe6, ...utf8('屋下有水')], '桥上有屋，\uFFFD屋下有水'],
  ['English with a word in GBK', [...utf8('It says '), 0xc4, 0xe3, 0xba, 0xc3, ...utf8(' here')], 'It says 你好 here'],
])('%s', (_case, bytes, text) => expect(decodeText(new Uint8Array(bytes))).toBe(text))
