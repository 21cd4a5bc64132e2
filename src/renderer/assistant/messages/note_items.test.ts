import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import type { ChatViewMessage } from '../conversation/conversation.ts'
import { exportAssistantMessageAsNote } from './export_message.ts'
import { createNoteFromHtml } from './export_note.ts'
import { extractNoteItemBlocks, hashNoteItemId, noteItemBlocksToAttachments } from './note_items.ts'
import { renderReplyHtmlForExport } from './reply_html.ts'

const header = (noteName: string, createTime?: number) =>
  `@@@${JSON.stringify({ noteName, createTime, type: 'writer' })}`
const fields = "@@@\ntype: note-item\n  title: '周报'\ncontent: |\n  # 本周\n  - 完成\ntags: a\n@@@"

test.each([
  [
    'two blocks, and an empty one between them',
    `好的${header('甲', 17.5)}\n一\n@@@\n@@@\n\n@@@\n${header('乙', 18)}\n二\n@@@`,
    {},
    [
      { id: '17', name: '甲', body: '一', index: 0 },
      { id: '18', name: '乙', body: '二', index: 1 },
    ],
  ],
  ['no block that is still open', `${header('甲', 17)}\n一`, {}, []],
  ['an open block on request', `${header('甲', 17)}\n一`, { allowDangling: true }, [{ id: '17', body: '一' }]],
  ['a block of fields', fields, {}, [{ name: '周报', body: '# 本周\n- 完成' }]],
  ['a block without a header', '@@@\n# **题**\n文\n@@@', {}, [{ name: '题', body: '# **题**\n文' }]],
])('an answer gives %s', (_case, text, options, records) => {
  expect(extractNoteItemBlocks(text, options)).toMatchObject(records)
})

test('a block without a time has the same id each time', () => {
  expect(hashNoteItemId('abc')).toBe('mentra-note-item-b873285')
})

test('a note beside the chat has its formulas as words', async () => {
  const text = `${header('矢高', 17)}\n$$\nf = x_k^2\n$$\n@@@`
  expect(await noteItemBlocksToAttachments(text)).toMatchObject([{ id: '17', html: expect.stringContaining('f=x_k²') }])
})

test('code becomes plain paragraphs of the note', () => {
  const html = renderReplyHtmlForExport('**前**\n\n```js\nlet a = "<b>"\n  a  += 1\n```\n\n后 `a[0] * b * c`')
  const root = document.createElement('template')
  root.innerHTML = html
  const lines = [...root.content.querySelectorAll('p')].map((one) => one.textContent)
  expect(lines).toEqual(['前', '```js', 'let a = "<b>"', '\u00A0 a\u00A0 += 1', '```', '后 `a[0] * b * c`'])
  expect(root.content.querySelector('strong, b')?.textContent).toBe('前')
})

test('a list of an answer goes on behind its code and texts in the note', () => {
  const root = document.createElement('template')
  root.innerHTML = renderReplyHtmlForExport('- 一\n  - 二\n\n    甲\n    ```\n    a\n    ```\n  - 三')
  expect([...root.content.querySelectorAll('ul ul')].map((one) => one.textContent)).toEqual(['二', '三'])
  expect(root.content.querySelector('p')?.textContent).toBe('甲')
})

test('a note that is saved from an answer keeps digits, signs and lines in its stored text', async () => {
  fakeBridge.onCore('/note/createNote', () => ({ noteId: 'n' }) as never)
  await createNoteFromHtml(
    '安排',
    renderReplyHtmlForExport('---\n8 月 3 日至 5 日进山。\n\n| 天 | 里程 |\n| - | - |\n| 3 日 | 12.5 km |'),
  )
  expect(fakeBridge.coreCalls.at(-1)).toMatchObject({
    route: '/note/createNote',
    params: { contentText: '8 月 3 日至 5 日进山。\n天 里程\n3 日 12.5 km' },
  })
})

test('a note that is made of an answer has what the user has corrected, and no reason of a failure', async () => {
  fakeBridge.onCore('/note/createNote', () => ({ noteId: 'n' }) as never)
  const content = `写好了“老周：新年好”：\n${header('祝词', 7)}\n老周：新年好\n@@@\n\n> quota exceeded`
  const attachments = [{ id: '7', type: 'note-item', name: '祝词', html: '<p>老周：<b>春节</b>好</p>' }]
  await exportAssistantMessageAsNote({
    id: 'm',
    content,
    subText: '请求失败',
    attachments,
  } as unknown as ChatViewMessage)
  expect(fakeBridge.coreCalls.findLast(({ route }) => route === '/note/createNote')).toMatchObject({
    params: {
      html: expect.stringContaining('<b>春节</b>'),
      contentText: expect.stringMatching(/^写好了“老周：新年好”：[^]*老周：春节好$/),
    },
  })
})

test('a note that is made of an answer has its title once, formulas as words and the addresses of links', async () => {
  fakeBridge.onCore('/note/createNote', () => ({ noteId: 'n' }) as never)
  const content =
    '# **矢高**\n\n$$\nf = \\frac{L}{4}\n\\cdot x_k^2 + y_k\n$$\n\n和 $a^2+b^2=c^2$，$5 和 $6，`echo $A/$B$`\n\n```sh\n$A$B$\n```\n\n' +
    '[王老板](mailto:w@e.cn?subject=a) [0578-12](tel:057812) [图](https://e.cn/a.png) https://e.cn/b 📝[记](strivo://note/n)'
  await exportAssistantMessageAsNote({ id: 'm', content } as ChatViewMessage)
  expect(fakeBridge.coreCalls.findLast(({ route }) => route === '/note/createNote')).toMatchObject({
    params: {
      contentText:
        'f=L/4⋅x_k²+y_k\n和 a²+b²=c²，$5 和 $6，`echo $A/$B$`\n```sh\n$A$B$\n```\n' +
        '王老板（w@e.cn） 0578-12 图（https://e.cn/a.png） https://e.cn/b 📝记',
    },
  })
})

test('a note that is made of several chapters keeps the heading of the first one', async () => {
  fakeBridge.onCore('/note/createNote', () => ({ noteId: 'n' }) as never)
  await exportAssistantMessageAsNote({
    id: 'm',
    content: '## 第一章\n\n扫地。\n\n## 第二章\n\n点灯。',
  } as ChatViewMessage)
  expect(fakeBridge.coreCalls.findLast(({ route }) => route === '/note/createNote')).toMatchObject({
    params: { noteName: '第一章', contentText: '第一章\n扫地。\n第二章\n点灯。' },
  })
})
