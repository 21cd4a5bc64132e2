import { expect, test } from 'vitest'
import { normalizeChatMessages } from '../history_store/chat_messages.ts'
import {
  buildConversationContextFromUi,
  type ChatViewMessage,
  normalizeHistoryMessagesToUi,
  toStoredMessage,
} from './conversation.ts'
import { failedAnswer } from './failed_answers.ts'
import {
  buildUserAttachmentLabel,
  normalizeNoteReferencesForSend,
  normalizeSendPayload,
  toSentAttachment,
} from './send_payload.ts'

const note = { type: 'note', id: '42', name: '标题：周报', noteType: '10', sourceType: 'note' }
const folder = { path: 'folder://7', name: '廊桥' }

test('attached notes count as references, each once and with a name', () => {
  const { noteReferences } = normalizeSendPayload({
    text: '看',
    attachments: [note, folder, note, { path: 'note://' }],
  })
  expect(normalizeNoteReferencesForSend(noteReferences)).toEqual([{ noteId: '42', noteName: '周报', noteType: 10 }])
  const named = normalizeSendPayload({ noteReferences: [{ noteId: ' 9 ' }, { noteName: '无' }], attachments: [note] })
  expect(normalizeNoteReferencesForSend(named.noteReferences)).toEqual([{ noteId: '9', noteName: '笔记-9' }])
})

test.each([
  [[{ name: 'a' }, { name: 'b' }, { type: 'note', name: 'c' }], '已发送：a、b 等 3 项（文件 2，笔记 1，文件夹 0）'],
  [[{ name: 'a' }], '已发送：a'],
  [[{}, {}], '已发送 2 个引用'],
])('%j stand for the words as %s', (attachments, label) => {
  expect(buildUserAttachmentLabel(attachments)).toBe(label)
})

test('the core gets what it can open, and the model what was referred to before', () => {
  expect([note, folder].map(toSentAttachment)).toEqual([
    { type: 'note', id: '42', name: '标题：周报', sourceType: '10' },
    { type: 'folder', id: '7', name: '廊桥', path: 'folder://7' },
  ])
  const message = { createTime: 1, content: '看', attachments: [{ id: '42', type: 'note', name: '周报' }] } as const
  const messages: ChatViewMessage[] = [
    { ...message, id: 'a', uid: '1', role: 'user' },
    { ...message, id: 'b', uid: '1', role: 'assistant' },
    { ...message, id: 'c', uid: '2', role: 'user' },
  ]
  expect(buildConversationContextFromUi(messages, '2').split('\n')).toEqual([
    '用户: 看',
    '该轮引用：',
    '- noteName=周报, noteId=42, sourceTurn=历史用户消息',
    '助手: 看',
  ])
})

test('the model reads a note of an answer as the user has changed it', () => {
  const content = '写好了\n@@@{"noteName":"祝词","createTime":7,"type":"writer"}\n老周：新年好\n@@@'
  const attachments = [
    { id: '7', type: 'note-item', name: '祝词', html: '<p>老周：新年好</p><p>带上$&样</p>' },
  ] as const
  const answer: ChatViewMessage = { id: 'a', uid: '1', role: 'assistant', createTime: 1, content, attachments }
  expect(buildConversationContextFromUi([answer])).toMatch(/写好了\n@@@.+\n老周：新年好\n+带上\$&样\n+@@@$/)
})

test('the words of an error are not told to the model as its answer, nor after another computer has loaded them', () => {
  const said = (id: string, content: string, subText = ''): ChatViewMessage[] => [
    { id, uid: id, role: 'user', content: `问${id}`, createTime: 1 },
    { id: `${id}a`, uid: id, role: 'assistant', content, subText, createTime: 2 },
  ]
  const broken = failedAnswer('四座桥\n\n> 引文', '今天的额度用完了')
  const lines = [
    '请求失败',
    '请求异常\n没有完成：移动笔记',
    '改动：已创建 例会\n没有完成：删除笔记\n无法确认：移动笔记',
  ]
  const messages = [
    ...said('1', '有答', '已检查执行结果'),
    ...said('2', broken, lines[0]),
    ...said('3', '连接中断', lines[1]),
    ...said('4', '已删除', lines[2]),
  ]
  const context = buildConversationContextFromUi(messages)
  const stored = normalizeChatMessages(messages.map(toStoredMessage), 'c')
  expect(stored.flatMap(({ subText }) => subText ?? [])).toEqual(lines)
  expect(buildConversationContextFromUi(normalizeHistoryMessagesToUi(stored, [], []))).toBe(context)
  expect(context.split('\n')).toEqual([
    '用户: 问1',
    '助手: 有答',
    '用户: 问2',
    '助手: 四座桥',
    '',
    '> 引文',
    '（出了错，没有写完）',
    '用户: 问3',
    '（出了错，没有得到回答）',
    '用户: 问4',
    '助手: 已删除',
    '（没有完成：删除笔记；无法确认：移动笔记）',
  ])
})

test('an answer without its end tells the model which steps it had begun', () => {
  const steps = [
    { key: '1', type: 'tool', text: '创建日程' },
    { key: '2', type: 'tool', text: '删除日程', failure: '未成功' },
  ] as const
  const answer = { id: 'a', role: 'assistant', createTime: 1, runtimeParts: steps } as const
  const ended = (content: string, subText: string, more: Partial<ChatViewMessage> = {}) =>
    buildConversationContextFromUi([{ ...answer, content, subText, ...more }])
  const begun = '此前已开始：创建日程，重做之前先查询结果'
  expect(ended('', '已停止')).toBe(`（已停止；${begun}）`)
  expect(ended('连接中断', '请求失败')).toBe(`（出了错，没有得到回答；${begun}）`)
  expect(ended('请重试！', '请求异常', { transientSendState: 'cut-off' })).toBe(ended('连接中断', '请求失败'))
  expect(ended('约好了', '')).toBe('助手: 约好了')
  const elsewhere = { runtimeParts: [] }
  const made = '改动：已创建日程 例会'
  const told = '已停止；此前已完成：已创建日程 例会，不要重做，查不到也一样'
  expect(ended('正在', `已停止\n${made}`, elsewhere)).toBe(`助手: 正在\n（${told}）`)
  expect(ended('已停止', made, elsewhere)).toBe(`（${told}）`)
  const unsure = '无法确认：移动笔记'
  expect(ended('', `已停止\n${made}\n${unsure}`)).toBe(`（${told}；此前已开始：${unsure}，重做之前先查询结果）`)
  expect(ended('正在', '已停止\n改动：无', elsewhere)).toBe('助手: 正在')
  expect(ended('约好了', `${made}\n没有完成：更新日程`, elsewhere)).toBe('助手: 约好了\n（没有完成：更新日程）')
})
