/** What the agent server says of its own tools, put right where it does not hold in this program. */

const WEBFETCH =
  '打开一个网址并返回其内容。只能打开用户在本条消息中写出的网址，其他网址和搜索引擎一律会被拒绝，不要尝试。'

const QUESTION = `向用户提问，用户会在对话框中回答。只在缺少信息就无法继续、而用户的回答会改变做法时使用。
- 用户可以从选项中选择，也可以自己写答案，所以不要加“其他”这样的选项；他也可以取消。
- 选项和问题用用户的语言写，推荐的选项放在第一个，并在末尾注明“（推荐）”。
- 允许选择多项时传 multiple: true。`

const DESCRIPTIONS: Readonly<Record<string, string>> = { webfetch: WEBFETCH, question: QUESTION }

export const describeServerTool = (tool: string): string | undefined =>
  Object.hasOwn(DESCRIPTIONS, tool) ? DESCRIPTIONS[tool] : undefined
