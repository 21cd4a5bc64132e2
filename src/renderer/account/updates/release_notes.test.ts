import { expect, test } from 'vitest'
import { cleanReleaseNotes, readReleaseNotes } from './release_notes.ts'

test('nothing of the notes runs or brings a look of its own', () => {
  const harmful = `
    <p onclick="a()" style="color:red" class="x">一</p><script>a()</script><style>p{}</style>
    <a href=" JavaScript:a()">二</a><a href="https://strivo.example">三</a>
    <button formaction="javascript:a()">四</button><svg><a href="javascript:a()">五</a></svg>
    <iframe src="https://x.example"></iframe><meta http-equiv="refresh" content="0"><img src="x" onerror="a()">`
  const cleaned = cleanReleaseNotes(harmful)
  expect(cleaned).not.toMatch(/script|onclick|onerror|style|class|formaction|iframe|meta|svg/i)
  expect(cleaned).toContain('<p>一</p>')
  expect(cleaned).toContain('<a href="https://strivo.example">三</a>')
})

test.each([
  [
    'numbered headings become sections',
    '<p>引言</p><p>1、日历</p><p>- 重复日程</p><strong>书架</strong>目录<p>2. 其他</p>',
    {
      sections: [
        { title: '1、日历', lines: ['重复日程'] },
        { title: '书架', lines: ['目录'] },
        { title: '2. 其他', lines: [] },
      ],
    },
  ],
  ['a single one stays as it was', '<p>1、日历</p><p>- 重复日程</p>', { html: '<p>1、日历</p><p>- 重复日程</p>' }],
])('%s', (_case, des, notes) => {
  expect(readReleaseNotes(des)).toEqual(notes)
})
