import { expect, onTestFinished, test } from 'vitest'
import { createApp } from 'vue'
import { cleanHtml, HtmlCleaner } from './clean_html.ts'
import SandboxedFrame from './sandboxed_frame.vue'

const allowsFile = (address: string) => address.startsWith('file:///notes/')

test.each([
  ['a handler', '<img src="https://a.cn/p.png" onerror="x()">', '<img src="https://a.cn/p.png">'],
  ['scripts, frames and objects', 'a<script>x()</script><iframe src="b"></iframe><object data="c"></object>', 'a'],
  ['a script address', '<a href=" java\tscript:x()">a</a>', '<a>a</a>'],
  ['a scheme that starts a program', '<a href="ms-msdt:x">a</a>', '<a>a</a>'],
  ['a form and an id', '<form action="https://a.cn"><input><p id="app">a</p></form>', '<p>a</p>'],
  ['local files', '<img src="file:///etc/a.png"><img src="/a.png"><img src="../a.png">', '<img><img><img>'],
  ['a drive and a share', '<img src="C:\\a.png"><img src="//host/a.png"><img srcset="/a.png 1x">', '<img><img><img>'],
  [
    'a file in a style',
    '<p style="color:red;background:URL(/a.png);mask:u\\72l(/a.png)">a</p>',
    '<p style="color:red">a</p>',
  ],
])('%s goes', (_case, html, cleaned) => {
  expect(cleanHtml(html, { allowsFile })).toBe(cleaned)
})

test('formats, links, pictures and allowed files stay', () => {
  const html =
    '<h1 class="a" data-n="1" style="font-family:\\5B8B">甲</h1><a href="strivo://note/1">a</a><a href="#end">b</a>' +
    '<img src="data:image/png;base64,AA=="><img src="file:///notes/a.png">'
  expect(cleanHtml(html, { allowsFile })).toBe(html)
  expect(cleanHtml('<img src="file:///notes/a.png">')).toBe('<img>')
})

test('wider rules keep style sheets, ids and drawings, and still nothing runs', () => {
  const cleaner = new HtmlCleaner({ moreTags: ['style'], moreAttributes: ['id'], keepsDrawings: true })
  const kept = '<style>p{color:red}</style><svg id="a"><path d="M0 0" style="fill:url(#b)"></path></svg>'
  expect(cleaner.html(kept.replace('<svg', '<svg onload="x()"'))).toBe(kept)
})

test('a document in the sandboxed frame runs nothing and has an origin of its own', async () => {
  const holder = document.body.appendChild(document.createElement('div'))
  const app = createApp(SandboxedFrame, { title: '预览', html: '<script>parent.postMessage("ran", "*")</script>' })
  onTestFinished(() => app.unmount())
  const heard: unknown[] = []
  addEventListener('message', ({ data }) => heard.push(data))
  const loaded = new Promise((resolve) => holder.addEventListener('load', resolve, true))
  app.mount(holder)
  await loaded
  postMessage('last', '*')
  await expect.poll(() => heard).toContain('last')
  expect(heard).not.toContain('ran')
  expect(holder.querySelector('iframe')?.contentDocument).toBeNull()
})
