import { expect, test } from 'vitest'
import { replaceImg } from './img_uitls.ts'
import { pathRules } from './path_text.ts'

const show = (html: string) => replaceImg(html, '/u/res a', 7, pathRules(false))

test.each([
  [
    'a picture of the note',
    '<img alt="x" src="old" data-mce-jmq-id="p.png">',
    '<img alt="x" src="file:///u/res%20a/p.png?t=7" data-mce-jmq-id="p.png">',
  ],
  [
    'an unquoted source',
    "<IMG src=old data-mce-jmq-id='p.png'/>",
    `<IMG src="file:///u/res%20a/p.png?t=7" data-mce-jmq-id='p.png'/>`,
  ],
  ['a picture from elsewhere', '<img src="http://a/b.png">', '<img src="http://a/b.png">'],
  [
    'a name that leaves the folder',
    '<img src="x" data-mce-jmq-id="../../secret">',
    '<img src="" data-mce-jmq-id="../../secret">',
  ],
  ['escaped quotes', '<p class=\\"a\\">b</p>', '<p class="a">b</p>'],
  ['escaped line breaks between blocks', '<p>a</p>\\n\\n<p>b</p>\\n', '<p>a</p><p>b</p>'],
  ['a path in the text', '<p>C:\\notes&nbsp;&ldquo;x&rdquo;</p>\n<p>', '<p>C:\\notes “x”</p>\n<p>'],
])('shows %s', (_case, html, shown) => {
  expect(show(html)).toBe(shown)
})
