import { expect, test } from 'vitest'
import { intentOf } from './question.ts'

const WEDNESDAY = new Date(2026, 11, 30, 10)

test.each([
  ['明天有什么安排？', { kind: 'agenda', days: { first: '2026-12-31', last: '2026-12-31' } }],
  ["What's on tomorrow?", { kind: 'agenda', days: { first: '2026-12-31' } }],
  ['总结一下下周的日程', { kind: 'agenda', days: { first: '2027-01-04', last: '2027-01-10' } }],
  ['下周日程里有什么要准备的？', { kind: 'agenda', days: { first: '2027-01-04', last: '2027-01-10' } }],
  ['明天下午三点安排一个选题会', { kind: 'create', type: 'event', title: '选题会', time: '2026-12-31 15:00' }],
  ['帮我创建一个周一十点半的日程：看样书', { kind: 'create', title: '看样书', time: '2027-01-04 10:30' }],
  ['添加待办“交稿”，1月5日到期', { kind: 'create', type: 'task', title: '交稿', time: '2027-01-05' }],
  ['帮我安排明天下午3点开会', { kind: 'create', title: '开会', time: '2026-12-31 15:00' }],
  ['明天下午3点有什么安排', { kind: 'agenda' }],
  ['Create an event tomorrow at 3pm called review', { kind: 'create', title: 'review', time: '2026-12-31 15:00' }],
  ['帮我找一下关于木拱桥的笔记', { kind: 'search', topic: '木拱桥' }],
  ['总结最近的笔记', { kind: 'summarize', topic: '' }],
  ['总结最近的笔记，说说进展和没做完的事', { kind: 'summarize', topic: '' }],
  ['总结本周的 13 篇笔记，写一份周报', { kind: 'write', topic: '' }],
  ['写一篇关于木拱桥的短文', { kind: 'write', topic: '木拱桥' }],
  ['演示纠错：坏链接', { kind: 'mistake', mistake: 'link' }],
  ['运行命令：ls -la ~/文档', { kind: 'run', command: 'ls -la ~/文档' }],
  ['把这句话存到 /tmp/桥.txt。', { kind: 'save', path: '/tmp/桥.txt' }],
  ['看看 https://example.com/a 里写了什么', { kind: 'fetch', address: 'https://example.com/a' }],
  ['先问我几个问题', { kind: 'ask' }],
  ['执行计划写得怎么样', { kind: 'other' }],
  ['你好', { kind: 'other' }],
])('%s', (question, intent) => {
  expect(intentOf(question, WEDNESDAY)).toMatchObject(intent)
})
