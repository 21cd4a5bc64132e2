/** What the development model does with the agent's own tools, most of which the user has to allow first. */
import type { Intent } from './question.ts'
import type { Plan } from './rule_model.ts'
import type { ScriptStep } from './scripted_model.ts'

const SHOWN_OUTPUT_CHARS = 600
const ATTACHED_DOCUMENT = /^\d+\. filePath: (.+\.(docx|xlsx|pptx|pdf))$/im
const NAMED_DOCUMENT = /(\/[^\s，。]+\.(docx|xlsx|pptx|pdf))/i

type Action = Extract<Intent, { kind: 'run' | 'save' | 'fetch' | 'ask' }>

export const isAction = (intent: Intent): intent is Action => ['run', 'save', 'fetch', 'ask'].includes(intent.kind)

export function* act(action: Action): Plan {
  if (action.kind === 'run') return quote((yield bash(action.command)).output)
  if (action.kind === 'fetch')
    return quote((yield { tool: 'webfetch', args: { url: action.address, format: 'markdown' } }).output)
  const step =
    action.kind === 'ask'
      ? QUESTIONS
      : { tool: 'write', args: { filePath: action.path, content: '桥是路的一部分。\n' } }
  return (yield step).output ?? ''
}

/** An attached document, or one that the question names with its whole path. */
export function findDocument(prompt: string, question: string): { path: string; format: string } | undefined {
  const [, path, format] = ATTACHED_DOCUMENT.exec(prompt) ?? NAMED_DOCUMENT.exec(question) ?? []
  return path && format ? { path, format } : undefined
}

/** As the skill for such documents says. */
export function* readDocument({ path, format }: { path: string; format: string }): Plan {
  const { output: skill = '' } = yield { think: '先看看这种文件怎么读。', tool: 'skill', args: { name: format } }
  const [, folder] = /^Base directory for this skill: (.+)$/m.exec(skill) ?? []
  const { output = '' } = yield bash(`python3 "${folder}/../document_scripts/extract_text.py" ${format} "${path}"`)
  const [, text = ''] = /"text": ("(?:[^"\\]|\\.)*")/.exec(output) ?? []
  return text ? `文件开头写着：\n\n${JSON.parse(text).slice(0, SHOWN_OUTPUT_CHARS)}` : quote(output)
}

const bash = (command: string): ScriptStep => ({ tool: 'bash', args: { command, description: '按要求运行' } })

const quote = (output = ''): string => `\`\`\`\n${output.slice(0, SHOWN_OUTPUT_CHARS)}\n\`\`\``

const QUESTIONS: ScriptStep = {
  tool: 'question',
  args: {
    questions: [
      {
        header: '路线',
        question: '先走哪一条溪？',
        options: [
          { label: '东溪，四座桥', description: '路近，能见到阿公和老木匠' },
          { label: '西溪，两座桥', description: '桥更老，单程要走四个小时' },
          { label: '取消行程', description: '这次不去了' },
        ],
      },
      {
        header: '附带的材料',
        question: '除了行程，还要准备什么？',
        multiple: true,
        options: [
          { label: '采访提纲', description: '每个人五到八个问题' },
          { label: '拍摄清单', description: '给摄影师，按桥分开' },
          { label: '费用预算', description: '车费、住宿和向导' },
        ],
      },
    ],
  },
}
