import { pathToFileURL } from 'node:url'
import { expect, test } from 'vitest'
import { findExactDuplicateAssistantReply } from './duplicate_reply.ts'
import { isSkillProgressOnlyText } from './progress_only.ts'
import { mergeUserFacingToolResultIntoReply, sanitizeSkillFacingReply } from './reply_cleaning.ts'
import { extractUserFacingResultFromToolOutputs } from './tool_results.ts'

const answer = (data: unknown, code = 200, msg = '成功') => JSON.stringify({ code, msg, data })
const LIST = Array.from({ length: 12 }, (_none, place) => ({ name: `桥${place + 1}` }))
const EVENT = { displayTitle: '📅[例会](strivo://schedule/7)', startTime: new Date(2027, 0, 5, 15).getTime() }
const NOTE = { id: 'n1', name: '廊桥', displayTitle: '📝[廊桥](strivo://note/n1)', content: '桥屋有十五间' }

test.each([
  ['the last that says something', [answer({ replyText: '甲' }), answer({ replyText: '乙' }), 'plain'], '乙'],
  ['a failure', [answer(null, 500, '笔记不存在')], '笔记不存在。'],
  ['an empty list', [answer([])], '未查询到相关内容。'],
  [
    'a long list',
    [answer({ items: LIST })],
    `已获取 12 条结果：${LIST.slice(0, 8)
      .map(({ name }) => `「${name}」`)
      .join('、')} 等。`,
  ],
  [
    'the calendar',
    [answer({ events: [EVENT], tasks: [] })],
    '已获取当前日程内容，共 1 条：\n1. 📅[例会](strivo://schedule/7)（15:00）',
  ],
  ['a note', [answer(NOTE)], '已获取📝[廊桥](strivo://note/n1)的内容：\n桥屋有十五间'],
  [
    'a file',
    ['Traceback? no. Successfully saved to /w/a.log -> /w/报告.docx,'],
    `已生成文档：\n${pathToFileURL('/w/报告.docx').href}`,
  ],
  ['a file that failed', ['导出失败 error: /w/a.docx'], ''],
  ['a skill that was read', [`<skill_content name="pdf">${answer({ replyText: 'x' })}`], ''],
  ['a record without words', [answer({ total: 3, width: 4 }), '[{"content":"步骤"}]'], ''],
])('a tool answers %s as a sentence', (_case, outputs, text) => {
  expect(extractUserFacingResultFromToolOutputs(outputs)).toBe(text)
})

const CODE = '```py\nopen(path)\n  if x:\n    router()\n```'

test.each([
  [
    'leaves code, lists and links',
    `${CODE}\n\n    path: ./x\n\n- 一\n  - 二\n用 open(path) 和 \`f(path)\`，见 [图](/src/a.png)（接口人：张三）。`,
  ],
  ['takes routing lines', '好了。\n接口：/open-model/x\n- `/src/a/b.ts`\n完', '好了。\n完'],
  ['takes asides', '已整理（脚本 export.ts）完毕 (endpoint /x)。', '已整理完毕。'],
  ['keeps what is nothing else', '路径：/src/a.ts'],
])('cleaning a reply after a skill %s', (_case, reply, cleaned = reply) => {
  expect(sanitizeSkillFacingReply(reply, true)).toBe(cleaned)
})

const image = '已生成图片：\nfile:///w/a.png'

test.each([
  [
    'a list that it only mentions',
    '以上就是全部日程。',
    [answer({ events: [EVENT, EVENT] })],
    /^已获取当前日程内容[^]*\n\n以上就是全部日程。$/,
  ],
  [
    'no note that it was made of',
    '已为你总结：十五间桥屋。',
    [answer({ ...NOTE, content: '长'.repeat(900) })],
    /^已为你总结：十五间桥屋。$/,
  ],
  [
    'no error of a tool',
    '已为你安排好，随时告诉我要改什么。',
    [answer(null, 400, `参数有误：${'日程需要 startTime。'.repeat(9)}`)],
    /^已为你安排好，随时告诉我要改什么。$/,
  ],
  [
    'no list that was looked up before a failure',
    '没有建成：还缺少开始时间。',
    [answer({ events: [EVENT, EVENT] }), answer(null, 400, '日程需要 startTime')],
    /^没有建成：还缺少开始时间。$/,
  ],
  ['a picture', '画好了。', [image], /^画好了。\n\n已生成图片：\nfile:\/\/\/w\/a\.png$/],
  [
    'only links that open',
    '📁[夹](folder://1)、[书](strivo://book/2)，strivo://x/1 和 [会](strivo://schedule/3)',
    [],
    /^📁夹、书， 和 \[会\]\(strivo:\/\/schedule\/3\)$/u,
  ],
  [
    'whole links to files',
    '[甲](/w/a b(1).md) [乙](<C:\\w x\\50%.md>) [丙](file:///w/c%20d e.md) `[丁](/w/d e.md)`',
    [],
    '[甲](/w/a%20b(1).md) [乙](C:\\w%20x\\50%25.md) [丙](file:///w/c%20d%20e.md) `[丁](/w/d e.md)`',
  ],
])('a reply gets %s', (_case, reply, toolOutputs, merged) => {
  const input = { reply, toolOutputs, hasSkillRequirement: false, preserveStructuredReply: false }
  expect(mergeUserFacingToolResultIntoReply(input)).toMatch(merged)
})

test.each([
  ['我先读取附件内容，请稍等。', true],
  ['附件内容已读完：共三点。', false],
  ['正在处理的文件是合同，共三页。', false],
  ['正在处理工具步骤：bash', true],
  ['The tool is running.', false],
])('%s only reports progress: %s', (reply, isProgress) => {
  expect(isSkillProgressOnlyText(reply, { hasAttachments: true, hasUsedSkill: true, toolActivities: [] })).toBe(
    isProgress,
  )
})

test.each([
  ['有四座。\r\n都在修。 ', '桥在哪？', '有四座。\n都在修。'],
  ['有四座。\n都在修。', '桥有几座？', ''],
  ['都在修。', '桥在哪？', ''],
  ['旧话', '桥在哪？', ''],
])('%j to %s repeats %j', (reply, question, repeated) => {
  const context = '旧话\n用户: 桥有几座？\n助手：有四座。\n都在修。\n用户: 桥在哪？'
  expect(findExactDuplicateAssistantReply(context, reply, question)).toBe(repeated)
})
