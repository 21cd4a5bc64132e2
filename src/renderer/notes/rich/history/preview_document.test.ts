import { expect, test } from 'vitest'
import { buildHistoryPreviewDocument } from './preview_document.ts'

const payload = (html: string) => ({ title: '桥', html, extContent: '' })

async function bodyOf(html: string, baseline?: string, currentNoteId?: string): Promise<string> {
  const before = baseline === undefined ? undefined : payload(baseline)
  const document = await buildHistoryPreviewDocument(payload(html), before, { currentNoteId })
  return document.slice(document.indexOf('</h1>') + 5, -'</body></html>'.length)
}

const added = (html: string) => `<ins class="history-block history-block--added">${html}</ins>`
const removed = (html: string) => `<del class="history-block history-block--deleted">${html}</del>`
const picture = (name: string) => `<img data-mce-jmq-id="${name}" src="strivo-history-resource://blob/${name}">`
const LABEL = 'aria-label="与上一版样式更新"'

test.each([
  ['new element ids', '<p data-id="1">桥</p>', '<p data-id="2">桥</p>', '<p>桥</p>'],
  [
    'words and characters',
    '<h2>八章 abc</h2>',
    '<h2>六章 abd</h2>',
    '<h2 class="history-inline-diff"><ins>六</ins><del>八</del>章 <ins>abd</ins><del>abc</del></h2>',
  ],
  ['a format', '<p>桥</p>', '<p><b>桥</b></p>', `<div class="history-style" ${LABEL}><p><b>桥</b></p></div>`],
  [
    'whole blocks',
    '<p>甲</p><p>乙</p><p>丙</p>',
    '<p>乙</p><p>丙</p><p>丁</p>',
    `${removed('<p>甲</p>')}<p>乙</p><p>丙</p>${added('<p>丁</p>')}`,
  ],
  ['a picture', picture('a'), picture('b'), removed(picture('a')) + added(picture('b'))],
  [
    'a horizontal line',
    '<hr><p>甲</p>',
    '<hr contenteditable="false"><hr>',
    `<hr>${removed('<p>甲</p>')}${added('<hr>')}`,
  ],
  [
    'list items',
    '<ol><li>甲</li><li>乙</li></ol>',
    '<ol><li>甲子</li></ol>',
    '<ol><li class="history-inline-diff">甲<ins>子</ins></li><li class="history-list-item--deleted">乙</li></ol>',
  ],
  [
    'an indented item',
    '<ul><li>甲</li><li>乙</li></ul>',
    '<ul><li>甲<ul><li>乙</li></ul></li></ul>',
    `<ul ${LABEL} class="history-style history-list--style-changed"><li>甲<ul><li>乙</li></ul></li></ul>`,
  ],
])('compares %s', async (_case, before, after, shown) => {
  expect(await bodyOf(after, before)).toBe(shown)
})

test.each([
  ['<script>a()</script><iframe src="x">b</iframe><svg><style>c</style>桥</svg>', '桥'],
  [
    '<a href="javascript:a()" onclick="a()" title=\'"><b\'>桥</a>',
    '<a title="&quot;&gt;&lt;b" aria-disabled="true">桥</a>',
  ],
  ['<p style="background:url(x);COLOR: red">&lt;b></p>', '<p style="color:red">&lt;b&gt;</p>'],
  [
    '<img src="file:///etc/x.png" data-mce-jmq-id="../x">',
    '<span data-history-image-missing="true">[本地图片暂不可预览]</span>',
  ],
  [
    '<ul><li style="list-style-type: none">\n<ul><li>桥</li></ul>\n</li></ul>',
    '<ul><li class="history-list-holder">\n<ul><li>桥</li></ul>\n</li></ul>',
  ],
  ['<img src="HTTP://a/b">', '<img src="strivo-history-remote://image?url=HTTP%3A%2F%2Fa%2Fb">'],
  [
    '<img data-mce-jmq-id="a.png" src="file:///a.png">',
    '<img data-mce-jmq-id="a.png" src="strivo-current-note-resource://image?noteId=n&amp;objectName=a.png">',
  ],
])('makes harmless %s', async (html, shown) => {
  expect(await bodyOf(html, undefined, 'n')).toBe(shown)
})

test('one change in a long note is the only mark; what is too deep or too long is cut, and says so', async () => {
  const long = Array.from({ length: 2000 }, (_none, at) => `<p>第${at}段</p>`).join('')
  expect((await bodyOf(long.replace('第900段', '第900段落'), long)).match(/<(ins|del).*?<\//g)).toEqual(['<ins>落</'])
  for (const html of ['<ul><li>桥'.repeat(100_000), `<ul>${'<li>桥</li>'.repeat(30_000)}</ul>`]) {
    const shown = await bodyOf(html, '<ul><li>河</li></ul>')
    expect([shown.includes('只显示前面的部分'), shown.length < html.length * 2]).toEqual([true, true])
  }
})
