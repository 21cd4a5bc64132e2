import { expect, test } from 'vitest'
import { md5Encrypt, sha256Encrypt } from './digest.ts'

test('digests cover the UTF-8 bytes and are lower-case hexadecimal', () => {
  expect(md5Encrypt('中文')).toBe('a7bac2239fcdcb3a067903d8077c4a07')
  expect(sha256Encrypt('abc')).toBe('ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad')
})
