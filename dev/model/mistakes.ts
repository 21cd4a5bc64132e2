/** Answers as a real model gets them wrong, and what it says once the program has asked for a better one. */
import type { Mistake } from './question.ts'
import type { Plan } from './rule_model.ts'

interface Conversation {
  /** How the program has objected so far. */
  readonly corrections: readonly string[]
  /** The assistant's last answer to an earlier question. */
  readonly earlier: string
  /** Where the program wants files to be written. */
  readonly folder: string
}

const NO_NOTE = 'a'.repeat(32)

export const MISTAKE_PLANS: Readonly<Record<Mistake, (conversation: Conversation) => Plan>> = {
  *link({ corrections }): Plan {
    if (!corrections.length) return `你最近写的是 📝[一篇不存在的笔记](strivo://note/${NO_NOTE})。`
    const { items = [] } = yield { think: '那篇笔记不存在，重新查一遍。', tool: 'strivo_note_file_list' }
    return `你最近写的是 ${items.find(({ type }) => type !== 'folder')?.displayTitle ?? '……还没有笔记'}。`
  },

  *change({ corrections }) {
    if (!corrections.length) return '已为您创建日程「选题会」，明天 15:00 开始。'
    if (corrections.length === 1) return 'NEED_FORCED_TOOL'
    const tomorrow = new Date(Date.now() + 86_400_000).toLocaleDateString('sv')
    const args = { type: 'event', title: '选题会', startTime: `${tomorrow} 15:00` }
    return (yield { tool: 'strivo_schedule_create', args }).replyText ?? ''
  },

  // oxlint-disable-next-line require-yield -- it needs no tool
  *repetition({ corrections, earlier }) {
    return corrections.length
      ? '这次换个说法：上一条已经回答过了，还想知道哪一点？'
      : earlier || '先随便问我一句，再让我重复。'
  },

  *silence({ corrections }) {
    yield { tool: 'todowrite', args: { todos: [{ content: '整理资料', status: 'completed', priority: 'high' }] } }
    return corrections.length ? '资料已经整理好，清单里的一项做完了。' : ''
  },

  // oxlint-disable-next-line require-yield -- it needs no tool
  *file({ corrections, folder }) {
    return corrections.length
      ? '本地未找到该文件，报告还没有写出来。'
      : `报告文件已生成：\nfile://${folder}/report.docx`
  },
}
