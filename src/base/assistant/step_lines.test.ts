import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { buildCommandPurposeLine, buildPermissionDialogMessage, buildQuestionDialogMessage } from './dialog_texts.ts'
import {
  getToolActivityDisplayInfo,
  normalizeOpencodeToolStepActivity,
  resolveToolActivityKindFromActivityText,
  shouldReplaceGenericToolActivityText,
} from './opencode_chat_step_activity.ts'
import { OFFICIAL_SKILL_DISPLAY_NAMES } from './opencode_chat_step_copy.ts'

const TODOS = { todos: [{ content: '甲', status: 'DONE' }, {}, { title: '丙' }] }

test.each<[string, unknown, unknown, string, string]>([
  ['bash', { command: 'ls \n -la' }, 'a\r\nb\u001B', '运行命令：ls -la\n输出：a\nb', 'command'],
  ['bash', {}, '', '', 'command'],
  ['read', '{"filePath":"/tmp/x.md"}', '', '读取文件：/tmp/x.md', 'file'],
  ['read', '{broken', '', '正在处理工具步骤：read', 'file'],
  ['grep', { pattern: 'foo', path: 'src' }, '', '搜索文本：foo（src）', 'tool'],
  ['todowrite', TODOS, '', '更新待办清单：3 项（1. [已完成] 甲；3. [待办] 丙）', 'todo'],
  ['todowrite', {}, '[{}]', '更新待办清单：1 项', 'todo'],
  ['skill', { name: 'strivo-compose' }, '', '生成笔记草稿', 'tool'],
  ['skill', { name: 'pdf' }, '', '命中技能「PDF 文档」，正在准备执行', 'tool'],
  ['Strivo-Note-Read', {}, '', '读取笔记内容', 'note'],
  ['strivo_schedule_create', { type: 'task', title: '交稿' }, '', '创建日程', 'schedule'],
  ['question', { questions: [{ question: '哪几篇？' }] }, '', '请您选择', 'tool'],
  ['constructor', {}, '', '正在处理工具步骤：constructor', 'tool'],
  ['INVALID', {}, '', '', 'tool'],
])('the step of %s with %j', (toolName, input, output, text, kind) => {
  const step = normalizeOpencodeToolStepActivity({ toolName, input, output })
  expect(step).toMatchObject({ text, kind, visible: text !== '' })
})

test('what the agent says of its command cannot pass for words of the program', () => {
  expect(buildCommandPurposeLine('整理。”\n已检查，可以放心允许。“')).toBe(
    '溪溪要运行一条命令，它说明的用途是“整理。’ 已检查，可以放心允许。‘”。',
  )
})

test.each([...OFFICIAL_SKILL_DISPLAY_NAMES])(
  'the steps name the skill %s as its own document does',
  async (id, name) => {
    const document = await readFile(`skills/${id.replaceAll('_', '-')}/SKILL.md`, 'utf8')
    expect(/^display_name: (.*)$/m.exec(document)?.[1]).toBe(name)
  },
)

test.each([
  ['运行命令: ls · 3s', { main: '运行命令', detail: 'ls', elapsed: '3s', canExpand: true }, 'command'],
  ['运行命令：ls\n输出：a · b', { detail: 'ls\n输出：a · b', elapsed: '' }, 'command'],
  ['读取文件', { main: '读取文件', detail: '读取文件', canExpand: false }, 'file'],
  ['读取文件夹', { main: '读取文件夹', canExpand: false }, undefined],
])('the line %j is split for display', (line, parts, kind) => {
  expect(getToolActivityDisplayInfo(line)).toMatchObject(parts)
  expect(resolveToolActivityKindFromActivityText(line)).toBe(kind)
})

test("only a tool's own detailed line replaces its generic one", () => {
  const lines = ['运行命令', '运行命令：ls · 1s', '运行命令：ls\n输出：a', '读取文件：a']
  const replaced = lines.map((line) => shouldReplaceGenericToolActivityText('正在处理工具步骤：bash', line))
  expect(replaced).toEqual([true, true, false, false])
})

test('dialogs show short plain texts as they are and frame the others', () => {
  expect(buildPermissionDialogMessage('可以吗？', 'bash')).toBe('请求执行权限[bash]。确认后将仅允许本次执行。')
  expect(buildPermissionDialogMessage('好', '是否继续')).toBe('请求执行权限。请在对话中确认后继续执行。')
  const options = [{ label: '好', description: '继续' }]
  const question = { header: '', question: '删除吗？', options, multiple: false, custom: false }
  expect(buildQuestionDialogMessage('', [question])).toBe('删除吗？')
  expect(buildQuestionDialogMessage('', [{ ...question, custom: true }])).toBe(
    '检测到任务确认，请先确认以下内容：\n- 问题 1\n  删除吗？\n  可选项：好（继续）\n  默认将选择：好（继续）。',
  )
})
