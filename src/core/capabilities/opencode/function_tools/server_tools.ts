/** What the agent server says of its own tools, put right where it does not hold in this program. */

interface ToolDefinition {
  description: string
  /** What the model is told of the arguments; without it, what the server checks them by. */
  jsonSchema?: unknown
}

const WEBFETCH =
  '打开一个网址并返回其内容。只能打开用户在本条消息中写出的网址，其他网址和搜索引擎一律会被拒绝，不要尝试；需要网上的信息时，请用户写出网址。'

const QUESTION = `向用户提问，用户会在对话框中回答。只在缺少信息就无法继续、而用户的回答会改变做法时使用。
- 用户只能从选项中选择，不能自己写答案，也不能关闭对话框，所以每个问题都必须有选项。
- 其中一个选项必须表示停止，label 里要有“停止”“取消”“拒绝”“不继续”“终止”或“放弃”；选了它就等于拒绝回答，所以其他选项的 label 里不要有这些词。
- 选项和问题用用户的语言写，推荐的选项放在第一个，并在末尾注明“（推荐）”。
- 允许选择多项时传 multiple: true。`

const WRITE =
  '把内容写入一个文件，已有的文件会被覆盖；覆盖之前须先用 read 读取它，否则会失败。只改一部分时用 edit。它不能写用户的笔记。'

const EDIT = `替换一个文件中的一段文字。须先用 read 读取这个文件，否则会失败。它不能修改用户的笔记。
- oldString 须与文件内容完全一致（包括缩进），不要带上 read 结果中行首的行号和冒号。
- oldString 出现多次时会失败：多带一些上下文，或者传 replaceAll: true 全部替换。`

const TODOWRITE = `为手头的工作列一份步骤清单，用户能看到进度。只在工作有三步以上时使用。它不是用户的待办：那些用 strivo_schedule_* 工具。
- 步骤用用户的语言写。每完成一步就更新，真正做完才标为 completed，同时只有一步是 in_progress。`

const DESCRIPTIONS: Readonly<Record<string, string>> = {
  webfetch: WEBFETCH,
  question: QUESTION,
  write: WRITE,
  edit: EDIT,
  todowrite: TODOWRITE,
}

const text = (description: string) => ({ type: 'string', description })
const BASH_ARGUMENTS = {
  type: 'object',
  properties: {
    command: text('要运行的命令'),
    description: text('用一句中文告诉用户这条命令是为了什么；他会先看到这句话，再决定是否同意'),
    workdir: text('在哪个目录运行，默认是当前工作目录。不要用 cd'),
    timeout: { type: 'integer', exclusiveMinimum: 0, description: '最多运行多少毫秒' },
  },
  required: ['command', 'description'],
}

export function adaptServerTool(tool: string, definition: ToolDefinition): void {
  if (Object.hasOwn(DESCRIPTIONS, tool)) definition.description = DESCRIPTIONS[tool] ?? ''
  if (tool === 'read')
    definition.description = definition.description.replace(
      /.*\bPDFs\b.*/,
      '- This tool can read image files. Read PDF and Office documents with their skills: pdf, docx, xlsx, pptx.',
    )
  if (tool !== 'bash') return
  // The rest is for programmers.
  definition.description = definition.description.split('\n# Git and GitHub')[0] ?? ''
  definition.jsonSchema = BASH_ARGUMENTS
}
