import { expect, test } from 'vitest'
import { summarizeRawSessionContextUsage } from '../context/session_preflight_compaction.ts'
import {
  parseFinalReplyFileTargets,
  resolveFinalReplyRequiredFileExtensions,
  verifyFinalReplyFileTargets,
} from './final_file_link_verification.ts'
import { parseStrivoFinalLinkTargets, verifyStrivoFinalReplyLinks } from './strivo_final_link_verification.ts'
import { hasFinalReplyFileSuccessClaim, hasScheduleSuccessClaim } from './success_claims.ts'

test.each([
  ['见 file:///C:/Users/a/My%20Report.docx。', ['C:/Users/a/My Report.docx']],
  ['[周报](file:///w/%E5%91%A8%E6%8A%A5(1).docx)', ['/w/周报(1).docx']],
  ['C:\\Users\\a\\x.pdf 和 /home/a/b.md.', ['C:\\Users\\a\\x.pdf', '/home/a/b.md']],
  ['保存在 /media/a/硬盘/Documents/b.pdf', ['/media/a/硬盘/Documents/b.pdf']],
  ['`/home/a/b.md`（草稿）、**/home/a/诗（一）.md**', ['/home/a/b.md', '/home/a/诗（一）.md']],
  ['[周报](/home/a/%E5%91%A8%20%E6%8A%A5.docx)', ['/home/a/周 报.docx']],
  ['https://shop.cn/Documents/datasheet.pdf、/home/a/b.log', []],
  ['/a'.repeat(200_000), []],
])('%s names the files %j', (reply, paths) => {
  expect(parseFinalReplyFileTargets(reply).map(({ path }) => path)).toEqual(paths)
})

test.each([
  ['已为您生成文档', false, true],
  ['PDF 导出完成。', false, true],
  ['点击导出后，PDF 会保存到下载目录。', false, false],
  ['已为您安排会议。', true, false],
  ['您的待办更新好了', true, false],
  ['见 📅[例会](strivo://schedule/9)', true, false],
  ['周二有什么会议？', false, false],
])('%s claims a change of the calendar: %s, a file: %s', (reply, ...claims) => {
  expect([hasScheduleSuccessClaim(reply), hasFinalReplyFileSuccessClaim(reply)]).toEqual(claims)
})

const disk: Readonly<Record<string, { isFile: () => boolean; size: number }>> = {
  '/w/a.pdf': { isFile: () => true, size: 9 },
  '/w/empty.pdf': { isFile: () => true, size: 0 },
  '/w/folder.md': { isFile: () => false, size: 9 },
}
const readStatus = (path: string) => {
  const status = disk[path]
  if (!status) throw Object.assign(new Error('gone'), { code: path.includes('broken') ? 'EIO' : 'ENOENT' })
  return status
}

test.each([
  ['file:///w/a.pdf', '导出成 PDF', undefined],
  ['file:///w/a.pdf', '把文档导出成 PDF', undefined],
  ['file:///w/a.pdf', '生成 Word', '最终回复声称生成指定类型文件，但没有通过校验的 .doc/.docx 文件'],
  ['file:///w/b.pdf', '', '文件不存在'],
  ['file:///w/empty.pdf', '', '文件为空'],
  ['file:///w/folder.md', '', '目标不是普通文件'],
  ['file:///w/broken.pdf', '', '文件状态读取失败：gone'],
  ['file:///w/../etc/a.pdf', '', '文件路径不在允许写入目录内'],
  ['已生成文档', '', undefined],
  ['好的', '生成 Word', undefined],
  ['For instance, save it as `/home/you/notes.txt`.', '', undefined],
  ['您提到的 /home/a/合同.docx 共有三页', '把文档导出成 PDF', undefined],
  ['已保存到 /home/a/b.pdf', '', undefined],
  ['文件在这里：\n- `file:///w/b.pdf`', '', '文件不存在'],
])('%s for "%s" fails with %s', (reply, request, reason) => {
  const requiredExtensions = resolveFinalReplyRequiredFileExtensions(request)
  const { ok, failures } = verifyFinalReplyFileTargets(reply, { requiredExtensions, allowedRoots: ['/w/'], readStatus })
  expect([ok, failures[0]?.reason]).toEqual([!reason, reason])
})

test('of several links of one kind the first is checked, and a check that breaks is a failure', async () => {
  const reply =
    '`strivo://note/ID` [a](strivo://note/%E6%A1%A5.) strivo://note/2 STRIVO://Thing/3。strivo://schedule/... strivo://schedule/4：'
  const targets = parseStrivoFinalLinkTargets(reply).map(({ type, id }) => `${type} ${id}`)
  expect(targets).toEqual(['note 桥', 'thing 3', 'schedule 4'])
  const { checked, failures } = await verifyStrivoFinalReplyLinks(reply, ({ type }) => {
    if (type === 'thing') throw new Error('坏了')
    return { ok: true }
  })
  expect([checked, failures.map(({ reason }) => reason)]).toEqual([true, ['校验异常：坏了']])
  expect((await verifyStrivoFinalReplyLinks('没有链接')).checked).toBe(false)
})

test('the size of a session is its highest count of tokens, or is estimated from its text', () => {
  const message = (input: number, ...parts: object[]) => ({ info: { tokens: { input, total: input + 1 } }, parts })
  const done = { type: 'tool', state: { status: 'completed', output: 'abcd' } }
  const running = { type: 'tool', state: { status: 'running', output: 'abcd' } }
  const file = { type: 'file', filename: 'ab' }
  const messages = [
    message(50, { type: 'text', text: 'abc' }, done, running),
    message(20, file, { type: 'compaction' }),
    7,
  ]
  expect(summarizeRawSessionContextUsage(messages)).toEqual({
    messageCount: 3,
    textChars: 9,
    estimatedTokens: 3,
    lastActualInputTokens: 20,
    maxActualInputTokens: 50,
    maxActualTotalTokens: 51,
    compacted: true,
  })
})
