import { expect, test } from 'vitest'
import { roleSeparation } from './role_separation.ts'
import { summaryOf } from './transcript_summary.ts'

test('a speaker whom the user has named stands apart from the words that follow', () => {
  const speaker = roleSeparation.ROLE_TYPE | roleSeparation.ROLE_NAME_TYPE
  const items = [
    { type: speaker, content: ' 老周 ' },
    { type: 1, content: '预算' },
    { type: speaker, content: '说话人2' },
    { type: 1, content: '好。' },
  ]
  expect(summaryOf(items)).toBe('「老周」预算「说话人2」好。')
})
