/** Keeps the memory of earlier documents away from the request for a new one on another topic. */

const CONTINUATION =
  /继续|接着|沿用|延续|还是|上次|之前|刚才|前面|上一版|那个|同一个|同主题|同样|照着|基于|修改|优化|完善|再来|再做|continue|previous|last|same|again|revise|update|modify/i
const GENERATION =
  /生成|制作|创建|新建|写一份|写一个|写篇|起草|设计|输出|整理|做一份|帮我做|帮我写|generate|create|write|draft|make|build/i
const ARTIFACT =
  /ppt|幻灯片|演示文稿|演示稿|presentation|文档|报告|方案|文章|周报|日报|月报|总结|脚本|海报|大纲|提纲|docx|excel|表格|简历|邮件|合同|标书|计划书/i
const TASK_HISTORY = /之前|上次|曾经|历史|已生成|生成过|制作过|创建过|写过|previous|last|generated|created/i
const TASK_SUBJECT =
  /主题|项目|ppt|幻灯片|演示文稿|文档|报告|方案|文章|周报|日报|月报|总结|脚本|海报|大纲|提纲|topic|presentation|document|report/i
const PREFERENCE =
  /偏好|喜欢|习惯|常用|倾向|风格|语气|口吻|格式|语言|称呼|姓名|身份|职业|公司|岗位|默认|要求|preferred|preference|likes|style|tone|format|language|name|role|job|company|always|usually/i
const FILLER_CHARACTERS = /[用户当前对话问题提记忆相关内容信息需要请你帮我一个份这那新的另外于根据进行]/g
/** Stop words with a filler character need no entry: they never become tokens. */
const STOP_TOKENS = new Set(
  `生成 制作 创建 设计 输出 整理 上次 曾经 历史 文档 报告 方案 文章 总结 大纲 幻灯 演示 表格
  the and for with this that user memory context topic generate create write make build new previous last
  ppt pptx doc docx report document presentation`.split(/\s+/),
)

/** The whole memory, or only its lines on the user's standing preferences. */
export function filterMentraMemoryPromptForMessage(userMessage: string, memoryText: string): string {
  const message = userMessage.trim().slice(0, 4000)
  const memory = memoryText.trim().slice(0, 12_000)
  const lines = splitMemoryLines(memory)
  const opening = message.slice(0, 1000)
  const isNewTask = GENERATION.test(opening) && ARTIFACT.test(opening) && !CONTINUATION.test(opening)
  const tasks = lines.filter((line) => TASK_HISTORY.test(line) || TASK_SUBJECT.test(line)).join('\n')
  if (message && (!isNewTask || !tasks || hasEnoughTopicOverlap(message, tasks))) return memory
  return lines.filter((line) => PREFERENCE.test(line) && !TASK_HISTORY.test(line)).join('\n')
}

const splitMemoryLines = (memory: string): string[] =>
  memory
    .split(/[。！？；;!?\r\n]/)
    .map((piece) => piece.replace(/^[\s\-*•\d.、）)]+/, '').trim())
    .filter(Boolean)

function hasEnoughTopicOverlap(message: string, memory: string): boolean {
  const [asked, known] = [collectTopicTokens(message), collectTopicTokens(memory)]
  const shared = [...asked].filter((token) => known.has(token)).length
  return shared >= 2 || (shared === 1 && Math.min(asked.size, known.size) <= 4)
}

function collectTopicTokens(whole: string): Set<string> {
  const text = whole.slice(0, 4000).toLowerCase()
  const tokens = (text.match(/[a-z\d][\w-]+/g) ?? []).map((word) => word.replace(/[-_]+$/, ''))
  for (const run of text.match(/[\u4E00-\u9FFF]{2,}/g) ?? []) {
    const rest = run.replace(FILLER_CHARACTERS, '')
    for (let place = 0; place < rest.length; place++)
      tokens.push(rest.slice(place, place + 2), rest.slice(place, place + 3))
  }
  return new Set(tokens.filter((token) => token.length >= 2 && !STOP_TOKENS.has(token)))
}
