import { expect, test } from 'vitest'
import { markdownOfHtml } from './html_markdown.ts'
import { removeHtml } from './html_text.ts'

const TASK = 'class="vizevid-task-item'

test.each<[what: string, html: string, markdown: string, plain: string]>([
  [
    'headings, paragraphs and breaks',
    '<h2>周报 <strong>3</strong></h2>\n<p>8 月 3 日，<b>重点 </b>是 5*3*2。<br>AT&amp;T &lt;b&gt;&nbsp;&#128075;&hellip;</p><p><br></p>\n<p>末</p>',
    '## 周报 3\n\n8 月 3 日，**重点** 是 5*3*2。\nAT&T <b> 👋…\n\n末',
    '周报 3\n8 月 3 日，重点 是 5*3*2。\nAT&T <b> 👋…\n末',
  ],
  [
    'ticks, numbers and levels',
    `<ul class="vizevid-task-container"><li ${TASK} active">做完</li><li ${TASK}">未做</li></ul>` +
      '<ol start="3"><li>三<ul><li>点</li></ul></li><li style="list-style-type: none"><ol><li>内</li></ol></li><li>四</li></ol>',
    '- [x] 做完\n- [ ] 未做\n3. 三\n  - 点\n  1. 内\n4. 四',
    '做完\n未做\n三\n点\n内\n四',
  ],
  [
    'columns, side by side tables too',
    '<table><thead><tr><th>纸</th><th>价</th></tr></thead><tbody><tr><td><p>道林</p></td><td>3|4<br>元</td></tr></tbody></table>' +
      '<table><tr><td>甲</td></tr></table>',
    '| 纸 | 价 |\n| --- | --- |\n| 道林 | 3\\|4 元 |\n\n| 甲 |\n| --- |',
    '纸 价\n道林\n3|4\n元\n甲',
  ],
  [
    'quotes, code, links and pictures',
    '<p data-mce-type="quoteList" data-level="1">引</p><p data-mce-type="codeList">a  b</p><p data-mce-type="codeList">c</p>' +
      '<p><span data-mce-type="code">wc</span> <a href="https://a.b/?x=1&amp;y">站</a> <span title="a>b" style="text-decoration: line-through">删</span><img src="x.png">除</p>',
    '> > 引\n\n```\na  b\nc\n```\n\n`wc` [站](https://a.b/?x=1&y) ~~删~~[图片]除',
    '引\na b\nc\nwc 站 删 除',
  ],
  [
    'what only the editor or a browser reads',
    '<style>p{}</style><p>a\u200B<!-- x > y --> < b</p>\\n<p>C:\\new</p>',
    'a < b\n\nC:\\new',
    'a < b\nC:\\new',
  ],
])('%s', (_case, html, markdown, plain) => {
  expect(markdownOfHtml(html)).toBe(markdown)
  expect(removeHtml(html)).toBe(plain)
})
