/** What the development model does with the agent's own tools, most of which the user has to allow first. */
import type { Intent } from './question.ts'
import type { Plan } from './rule_model.ts'
import type { ScriptStep } from './scripted_model.ts'

const SHOWN_OUTPUT_CHARS = 600
const ATTACHED_DOCUMENT = /^\d+\. filePath: (.+\.(docx|xlsx|pptx|pdf))$/gim
const ATTACHED_NOTE = /^\d+\. .*\[noteName=.*?, noteId=([^,\]]+)/gm
const ATTACHED_FOLDER = /^\d+\. .*\[folderName=(.*?), folderId=([^,\]]+)/gm
const ATTACHED_PICTURE = /^\d+\. filePath: (.+\.(?:png|jpe?g|gif|webp|bmp))$/gim
const NAMED_DOCUMENT = /(\/[^\s，。]+\.(docx|xlsx|pptx|pdf))/gi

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
  const { output = '' } = yield step
  const chosen = [...output.matchAll(/"([^"]+)"="([^"]+)"/g)].map(([, question, answer]) => `- ${question} ${answer}`)
  return chosen.length ? `好，就这样定：\n\n${chosen.join('\n')}` : output
}

/** What is attached, or a document that the question names with its whole path; undefined when there is neither. */
export function readMaterial(prompt: string, question: string, pictures: readonly string[]): Plan | undefined {
  const attached = [...prompt.matchAll(ATTACHED_DOCUMENT)]
  const documents = attached.length ? attached : [...question.matchAll(NAMED_DOCUMENT)]
  const plans = [
    ...[...prompt.matchAll(ATTACHED_PICTURE)].map(([, path = ''], place) => readPicture(path, () => pictures[place])),
    ...documents.map(([, path = '', format = '']) => readDocument(path, format)),
    ...[...prompt.matchAll(ATTACHED_NOTE)].map(([, id = '']) => readNote(id)),
    ...[...prompt.matchAll(ATTACHED_FOLDER)].map(([, name = '', id = '']) => listFolder(name, id)),
  ]
  return plans.length ? readAll(plans) : undefined
}

function* readAll(plans: readonly Plan[]): Plan {
  const parts: string[] = []
  for (const plan of plans) parts.push(yield* plan)
  return parts.join('\n\n')
}

function* readNote(id: string): Plan {
  const { displayTitle = '', content = '' } = yield { tool: 'strivo_note_read', args: { id } }
  return `${displayTitle}里写着：\n\n${content.slice(0, SHOWN_OUTPUT_CHARS)}`
}

/** The rules cannot see, but they can tell that the picture itself has come. */
function* readPicture(filePath: string, received: () => string | undefined): Plan {
  yield { tool: 'read', args: { filePath } }
  const [, type = '', bytes = ''] = /^data:image\/([^;]+);base64,(.*)$/s.exec(received() ?? '') ?? []
  return bytes ? `收到一张 ${type.toUpperCase()} 图片，${Buffer.from(bytes, 'base64').length} 字节。` : '图片没有传来。'
}

function* listFolder(folder: string, parentId: string): Plan {
  const { items = [] } = yield { tool: 'strivo_note_list', args: { parentId } }
  return `「${folder}」里有：\n\n${items.map(({ displayTitle, name }) => `- ${displayTitle ?? name}`).join('\n')}`
}

/** As the skill for such documents says. */
function* readDocument(path: string, format: string): Plan {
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
