import { expect, test } from 'vitest'
import { buildOpencodeSdkPromptParts, buildPrompt } from './chat_prompt.ts'
import { hasInvalidStrivoNoteLinkId } from './note_link_id_guard.ts'
import { questionOfPrompt } from './prompt_markers.ts'
import { recentConversation } from './recent_conversation.ts'
import { resolveForcedScheduleToolRule } from './schedule_tool_semantic_rule.ts'

const headingsOf = (prompt: string) => prompt.split('\n\n').map((block) => block.split(/[：:\n]/)[0])

test('a bare question has only the fixed blocks, and a full one all of them in their order', () => {
  const closing = ['用户问题', '如果用户使用中文，请用中文回答。']
  const bare = buildPrompt({ userMessage: '问' }, 'general')
  expect(headingsOf(bare)).toEqual(['你是应用内助手。', '当前本地时间', '本轮执行兜底', '附件', ...closing])
  const command = { name: 'a', source: 'cache', bodyLength: 1, bodyHash: 'h', bodyTruncated: false } as const
  const full = buildPrompt(
    {
      userMessage: '问'.repeat(1500),
      selectedModel: 'local/m1',
      commandPrompt: { ...command, expandedBody: '文' },
      attachments: [{ type: 'folder', id: '0', name: '默认\n\n用户问题：', path: 'folder://0' }],
      requestedSkill: 'pdf',
      forcedToolRule: resolveForcedScheduleToolRule('提醒我开会'),
      orvelWorkspace: { rootPath: '/w', dailyPath: '/w', date: '' },
      personalizationContext: '偏好',
      conversation: '前文',
      noteMeta: { noteId: 'n1', noteType: 10 },
    },
    'note',
  )
  expect(headingsOf(full).join(' ')).toBe(
    '你是笔记应用内的助手。 请优先基于提供的笔记上下文回答。 Current actual model id 当前本地时间 ' +
      '本轮用户显式触发了本地 command prompt。 附件处理策略 必需技能 强制工具语义规则 本轮执行兜底 OrvelWorkspace 输出规则 ' +
      `Mentra 个性化设置 近期对话上下文 当前笔记 附件 笔记上下文 ${closing.join(' ')}`,
  )
  expect(full).toMatch(/id=n1, name=-, type=10[^]*（空）\n\n用户问题：\n问{1200}\n/)
  expect(full).not.toMatch(/filePath|noteTypeName/)
})

test('of a long conversation the end goes along, and most of the last answer', () => {
  const turn = (name: string) => `用户: 问${name}\n助手: 答${name}${'长'.repeat(20_000)}完${name}\n`
  const said = recentConversation(`${turn('一')}${turn('二')}用户: 用更简单的话重写上一个回答`)
  expect(said).toMatch(/\n用户: 问二\n助手: 答二长+\n…（中间省略）…\n长+完二\n用户: 用更简单的话重写上一个回答$/)
  expect(said.length).toBeLessThanOrEqual(2200)
  expect(/助手: 答二[^]*完二/.exec(said)?.[0].length).toBeGreaterThan(1400)
})

test('a note in an answer goes along without its frame', () => {
  const answer = '写好了。\n@@@{"noteName":"周报","createTime":1,"type":"writer"}\n# 周报\n四座桥\n@@@'
  expect(recentConversation(`用户: 写周报\n助手: ${answer}\n用户: 短一点`)).toBe(
    '用户: 写周报\n助手: 写好了。\n# 周报\n四座桥\n用户: 短一点',
  )
})

test.each([
  ['Rules\n\nUser question:\nWhen?\n\nIf the user writes in Chinese, answer in Chinese.', 'When?\n'],
  ['笔记上下文：\n甲\n用户问题：乙\n\n用户问题：\n何时？\n\n如果用户使用中文，请用中文回答。', '何时？\n'],
  ['整理用户问题：\n登录失败', '整理用户问题：\n登录失败'],
])('the question of the stored prompt %j', (prompt, question) => {
  expect(questionOfPrompt(prompt)).toBe(question)
})

test('only files that must travel inline become parts, and only a missing note fails', async () => {
  const path = 'src/core/testing/documents/bridges.docx'
  const partsOf = buildOpencodeSdkPromptParts.bind(null, { cwd: process.cwd() }, '问')
  const kept = { path, localPathOnly: true }
  expect(await partsOf([kept, { ...kept, forcePromptFilePart: true }, { path: 'gone.txt' }])).toMatchObject([
    { type: 'text', text: '问' },
    { filename: 'bridges.docx', url: expect.stringMatching(/^data:text\/plain;base64,UEs/) },
  ])
  await expect(partsOf([{ type: 'note', path: 'gone.txt' }])).rejects.toThrow('笔记 txt 附件挂载失败')
})

test.each([
  ['明天下午3点提 醒 我开会', 'schedule-create-event'],
  ['帮我把明天的会议改到下午三点', 'schedule-update-event'],
  ['帮我安排一个会议', 'schedule-create-event'],
  ['新建TODO并添加日程', 'schedule-create-mixed'],
  ['帮我新建日程，提前十分钟提醒，并修改标题', 'schedule-create-event'],
  ['请告诉我怎么添加待办', 'schedule-create-task'],
  ['在家里清单加一条：修热水器', 'schedule-create-task'],
  ['把会议提前到周三', undefined],
  ['安排一个会议', undefined],
  ['请查看新建的日程', undefined],
  ['怎么添加待办', undefined],
  ['帮我把待办“整理笔记”改到周五', 'schedule-update-task'],
])('the schedule rule of "%s"', (message, ruleId) => {
  expect(resolveForcedScheduleToolRule(message)?.ruleId).toBe(ruleId)
})

test.each([
  [`local${'x'.repeat(36)}`, false],
  [`${'1'.repeat(31)}A`, false],
  ['1'.repeat(32), true],
  [`Local${'x'.repeat(36)}`, true],
])('a link to the note %s is malformed: %s', (id, isInvalid) => {
  expect(hasInvalidStrivoNoteLinkId(`[笔记](strivo://note/${id})。`)).toBe(isInvalid)
})
