import { expect, test } from 'vitest'
import {
  formatHistoryReferenceText,
  normalizeMessageAttachments,
  normalizeOutgoingMessageAttachments,
} from './message_references.ts'

test('attachments without ids and names get them', () => {
  const bare = [{ type: 'file' }, { type: 'note', noteId: 42 }, { path: 'folder://7' }]
  expect(normalizeMessageAttachments(bare)).toMatchObject([
    { id: expect.stringMatching(/^mentra-attachment-/), name: '附件-1' },
    { id: '42', noteId: '42', name: '附件-2' },
    { id: '7', type: 'folder', name: '附件-3' },
  ])
  expect(normalizeOutgoingMessageAttachments([{ type: 'note', id: '5', name: '标题：周会纪要' }, {}])).toMatchObject([
    { name: '周会纪要', noteTitle: '周会纪要', noteName: '周会纪要', noteId: '5' },
    { name: '文件-2' },
  ])
})

test('the model reads of an earlier turn its first five references', () => {
  const note = { type: 'note', id: '42', noteType: '10', name: '标题：周报' }
  const file = { type: 'file', name: 'a', path: `/${'长'.repeat(1500)}`, size: 3 }
  const lines = formatHistoryReferenceText([note, file, note, note, note, note]).split('\n')
  expect(lines).toHaveLength(6)
  expect(lines.slice(0, 2)).toEqual(['该轮引用：', '- noteName=周报, noteId=42, noteType=10, sourceTurn=历史用户消息'])
  expect(lines[2]).toBe(`- fileName=a, filePath=/${'长'.repeat(1199)}..., size=3, sourceTurn=历史用户消息`)
  expect(formatHistoryReferenceText([{ type: 'note-item', id: '1' }])).toBe('')
})
