import { expect, test } from 'vitest'
import { splitWechatText } from './wechat_result_push.ts'

const of = (length: number) => '字'.repeat(length)

test.each([
  ['just fits', of(4000), [4000]],
  ['one too long', of(4001), [4000, 1]],
  ['at the end of a line', `${of(3000)}\n${of(2000)}`, [3000, 2000]],
  ['at a line that just fits', `${of(4000)}\n${of(10)}`, [4000, 10]],
  ['never within a character', `${of(3999)}😀${of(5)}`, [3999, 7]],
  ['nothing', ' \n', []],
])('%s', (_case, text, lengths) => expect(splitWechatText(text).map(({ length }) => length)).toEqual(lengths))
