import { expect, test } from 'vitest'
import { type ComposeNoteInput, canonicalizeComposeNoteItemFinal } from './compose_note_canonicalizer.ts'
import { extractComposeNoteItem, isValidComposeNoteItem } from './compose_note_item.ts'
import {
  type ComposeNoteStreamOptions,
  createComposeNoteStreamState,
  transformComposeNoteStreamDelta,
} from './compose_note_stream.ts'
import { resolveComposeNoteTitle, resolveComposeNoteType } from './compose_note_title.ts'

const header = (noteName: string, type = 'writer', createTime: number | string = 7) =>
  `@@@{"noteName":"${noteName}","createTime":${createTime},"type":"${type}"}`
const OPTIONS: ComposeNoteStreamOptions = {
  composeUsed: true,
  fallbackTitle: '写一篇关于桥的文章',
  fallbackType: 'writer',
}

/** What the page has after pieces of this length, with the time of the note made 7. */
function stream(text: string, pieceLength: number, options = {}): string {
  const state = { ...createComposeNoteStreamState(), createTime: 7 }
  let shown = ''
  for (let at = 0; at < text.length; at += pieceLength) {
    const delta = transformComposeNoteStreamDelta(state, text.slice(at, at + pieceLength), { ...OPTIONS, ...options })
    shown = delta.isNewBlock ? delta.content : shown + delta.content
  }
  return shown
}

test.each([
  [
    'plain Markdown',
    '好的，下面是正文\n\n# 周报\n做了三件事',
    `好的，下面是正文\n\n${header('周报')}\n# 周报\n做了三件事`,
  ],
  [
    'code before the heading',
    '```sh\n# 安装\n```\n## 桥\n  缩进',
    `\`\`\`sh\n# 安装\n\`\`\`\n${header('桥')}\n## 桥\n  缩进`,
  ],
  [
    'delimiters in the body',
    `# 桥\n@@@\n  @@@ {\n@@@note-item\n@桥\n@@@`,
    `${header('桥')}\n# 桥\n\\@@@\n  \\@@@ {\n\\@@@note-item\n@桥`,
  ],
  [
    'a block of its own',
    `好的。\n@@@\n{"noteName":"草稿","createTime":1,"type":"x"}\n正文\n@@@\n`,
    `${header('草稿')}\n正文\n@@@\n`,
  ],
  ['a second start', `# 桥\n说明\n${header('草稿')}\n正文\n@@@`, `${header('草稿')}\n正文\n@@@`],
  ['a broken start line', `${header('草稿')} 还有\n正文`, ''],
  [
    'an object',
    `@@@\n{"title":"桥","markdown":"他说"走"。\\n  - 一\\\\","type":"writer"}多余`,
    `${header('桥')}\n他说"走"。\n  - 一\\\n@@@`,
  ],
  [
    'the first name and text by rank, wherever they stand,',
    `@@@{"title":"草稿","noteName":"桥","text":"短文","content":"长文","md":"附注"}`,
    `${header('桥')}\n长文\n@@@`,
  ],
  ['an object without a name', `@@@ {'content':'it's\n桥'}`, `${header('桥')}\nit's\n桥\n@@@`],
])('streams %s as a block that only grows, however it is cut', (_case, text, shown) => {
  for (const length of [1, 2, 5, text.length])
    expect(stream(text, length).replace(/^好的。\n/, ''), `pieces of ${length}`).toBe(shown)
})

test('holds an answer back until the skill is used, except a block', () => {
  expect(stream('# 桥\n正文', 3, { composeUsed: false })).toBe('')
  expect(stream(`${header('桥')}\n正文`, 3, { composeUsed: false })).toBe(`${header('桥')}\n正文`)
})

const FINAL = { composeExpected: true, composeUsed: true, fallbackTitle: '写周报', fallbackCreateTime: 7 }
const block = (title: string, body: string, type = 'daily-report') => `${header(title, type)}\n${body}\n@@@`

test.each<[string, string, Partial<ComposeNoteInput>, string]>([
  ['takes its title from the heading', `前\n${header('草稿')}\n# 复盘 ##\n正文`, {}, block('复盘', '# 复盘 ##\n正文')],
  [
    'stays as it is when nobody expected one',
    `前\n${header('草稿')}\n# 复盘\n@@@\n后`,
    { composeExpected: false },
    block('草稿', '# 复盘', 'writer'),
  ],
  [
    'comes from plain Markdown',
    '说明\n# `桥` **长**\n```\n  a\n```',
    {},
    `说明\n\n${block('桥 长', '# `桥` **长**\n```\n  a\n```')}`,
  ],
  ['comes from fenced Markdown', '```markdown\n# 桥\n  - 一\n```', {}, block('桥', '# 桥\n  - 一')],
  [
    'comes from the first text of an object by rank',
    '@@@{"text":"短文","content":"# 桥\\n文"}',
    {},
    block('桥', '# 桥\n文'),
  ],
  ['comes from an object', '```json\n@@@{"title":"x","content":"# 桥\\n文"}\n```', {}, block('桥', '# 桥\n文')],
  ['is untitled without a heading', `${header('草稿')}\n正文`, {}, block('无标题', '正文')],
  ['is not made of a question', '# 需要信息\n请提供日期？', {}, '# 需要信息\n请提供日期？'],
  ['is not made of another answer', '# 标题\n文', { composeUsed: false }, '# 标题\n文'],
])('the final block %s', (_case, text, input, content) => {
  expect(canonicalizeComposeNoteItemFinal({ ...FINAL, text, ...input }).content).toBe(content)
})

test('a note that quotes the format keeps its text when it is read again', () => {
  const once = canonicalizeComposeNoteItemFinal({ ...FINAL, text: `# 格式\n  ${header('例')}\n尾` }).content
  expect(extractComposeNoteItem(once)?.body).toContain('尾')
  expect(canonicalizeComposeNoteItemFinal({ ...FINAL, text: once }).content).toBe(once)
})

test.each([
  [header('桥'), true],
  [header(''), false],
  [header('桥', 'poem'), false],
  [header('桥', 'writer', 0), false],
])('%s opens a valid block: %s', (start, isValid) => {
  expect(isValidComposeNoteItem(`${start}\n正文`)).toBe(isValid)
  expect(isValidComposeNoteItem(`${start}\n  \n@@@`)).toBe(false)
})

test.each([
  ['以春天为主题写一首诗', '春天', 'writer'],
  ['帮我写一篇关于团队建设的文章', '团队建设', 'writer'],
  ['整理一份会议纪要', '会议纪要', 'meeting-minutes'],
  ['写一篇 strivo-compose skill', 'Mentra 笔记', 'writer'],
  ['写 Weekly Report', 'Weekly Report', 'daily-report'],
])('the request %s gives the title %s', (request, title, type) => {
  expect(resolveComposeNoteType(request)).toBe(type)
  expect(resolveComposeNoteTitle(request, resolveComposeNoteType(request))).toBe(title)
})
