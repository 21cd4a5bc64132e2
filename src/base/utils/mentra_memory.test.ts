import { expect, test } from 'vitest'
import { filterMentraMemoryPromptForMessage } from './mentra_memory_relevance.ts'
import {
  buildMentraReferenceMemoryLinkBlock,
  buildMentraReferenceMemoryPrompt,
  filterMentraReferenceMemoryLinkBlock,
} from './mentra_reference_memory_context.ts'

const MEMORY = '之前生成过关于产品发布的PPT。用户偏好简洁的语气。'

test.each([
  ['帮我生成一份周报', '用户偏好简洁的语气'],
  ['', '用户偏好简洁的语气'],
  ['继续完善之前的周报', MEMORY],
  ['明天会下雨吗', MEMORY],
  ['帮我写一份产品发布的PPT大纲', MEMORY],
])('the memory for "%s"', (message, memory) => {
  expect(filterMentraMemoryPromptForMessage(message, MEMORY)).toBe(memory)
})

test('hit notes become a prompt section, and links unless the reply has them', () => {
  const result = { items: [{ sourceId: 'a/1', sourceName: 'a[b]' }, {}, { summary: '摘要' }, { sourceId: 7 }] }
  expect(buildMentraReferenceMemoryPrompt('查一下。', '', result)).toMatch(
    /“查一下。”只是触发[^]*命中的笔记条目:\n1\. 笔记id: a\/1；笔记名称: a\[b\]\n2\. 笔记信息未返回\n内容: 摘要\n3\. 笔记id: 7$/,
  )
  expect(buildMentraReferenceMemoryPrompt('查一下', '', {})).toBe('')
  const block = buildMentraReferenceMemoryLinkBlock(result)
  const first = '引用笔记：\n- 📝[a\\[b\\]](strivo://note/a%2F1)'
  expect(filterMentraReferenceMemoryLinkBlock('见 strivo://note/7', block)).toBe(first)
  expect(filterMentraReferenceMemoryLinkBlock('strivo://note/7 strivo://note/a/1', block)).toBe('')
})
