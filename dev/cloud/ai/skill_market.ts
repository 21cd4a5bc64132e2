/** The market of skills: instructions for the assistant, each packed as a ZIP with its SKILL.md. */
import { createHash } from 'node:crypto'
import { buffer } from 'node:stream/consumers'
import { ZipFile } from 'yazl'
import { numberField, type Routes, textField } from '../server/call.ts'

export const SKILL_PACKAGES_PATH = '/skill-packages/'

/** Folder, name, description, what to do, and tags. */
const SKILLS = [
  [
    'proofread',
    '校对',
    '按社里的体例查错字、标点和数字用法',
    '逐段读，列出原文、改文和理由；拿不准的标“存疑”。',
    '编辑 校对',
  ],
  ['book-news', '书讯', '每周汇总同类新书的资讯', '按出版时间排列，写明书名、作者、出版社和一句话内容。', '资讯 出版'],
  [
    'interview-outline',
    '采访提纲',
    '按人物和主题列出采访问题',
    '先列背景，再列十个问题，由浅入深，最后留一个开放问题。',
    '采访 提纲',
  ],
  [
    'photo-caption',
    '图片说明',
    '给照片写说明：谁、何时、何地、在做什么',
    '每张一句，不超过四十字；看不出来的不写。',
    '图片 编辑',
  ],
  [
    'route-plan',
    '行程规划',
    '把几个地点排成一条顺路的行程',
    '写明每一段的距离、时间和交通，中午和晚上留出吃饭的时间。',
    '出行 日程',
  ],
  [
    'meeting-brief',
    '会前简报',
    '把相关笔记汇成一页会前材料',
    '分为背景、要定的事、分歧三段，各不超过五行。',
    '会议 笔记',
  ],
  [
    'contract-check',
    '合同要点',
    '摘出合同里的金额、期限和违约责任',
    '列成表格，注明条款号；只摘录，不下法律结论。',
    '合同 文件',
  ],
  ['classical-notes', '古文注释', '给文言文加注，难字注音', '先给原文，再逐句注释，最后译成白话。', '古籍 阅读'],
  ['recipe', '家常菜谱', '按现有的材料配一顿饭', '先问忌口，再给两荤一素一汤，写明步骤和时间。', '生活'],
  [
    'travel-log',
    '游记整理',
    '把路上零散的笔记整理成游记',
    '按时间排列，保留原来的口气，不添没有发生的事。',
    '写作 笔记',
  ],
  ['data-table', '数据成表', '把文字里的数字整理成表格', '一行一个对象，注明单位；缺的留空，不估算。', '表格 文件'],
  ['reading-plan', '读书计划', '按页数和时间排出每天读多少', '每周留一天补读，最后写明读完的日期。', '阅读 日程'],
  ['press-release', '新闻稿', '按倒金字塔写一篇新闻稿', '首段写清时间、地点、人物和事情，全文不超过六百字。', '写作'],
  ['polite-reply', '婉拒回信', '写一封得体的回绝信', '先道谢，再说明原因，最后给一个替代的办法。', '邮件 写作'],
  ['glossary', '术语表', '从长文里整理术语和解释', '按首次出现的顺序排列，每条一句话，注明出处。', '编辑 文件'],
  ['bridge-terms', '廊桥名词', '解释木拱廊桥各部分的名称', '先说位置，再说作用；方言叫法写在括号里。', '建筑 知识'],
  ['quote-compare', '报价对比', '把几家的报价放进一张表', '统一单位和税率，标出差别最大的三项。', '表格 采购'],
  [
    'daily-review',
    '每日回顾',
    '睡前用三个问题回顾一天',
    '问做成了什么、卡在哪里、明天先做什么，然后写成笔记。',
    '笔记 习惯',
  ],
  ['speech', '发言稿', '把提纲写成五分钟的发言', '口语，句子短，开头不用客套话。', '写作 会议'],
  ['family-tree', '家谱整理', '把亲戚关系的口述整理成谱系', '按辈分分层，记不清的标问号。', '生活 笔记'],
  ['poem-match', '诗句查找', '按意思找合适的诗句', '给三句，注明作者和篇名；不能确定出处的不给。', '写作 古籍'],
  ['weather-wear', '出门穿衣', '按日程和天气说明天穿什么', '分早中晚三段，说明要不要带伞。', '生活 日程'],
  ['file-names', '文件命名', '给一批文件起统一的名字', '按“日期-主题-版本”，先列出新旧对照，同意后再改。', '文件'],
  ['exam-cards', '记忆卡片', '把笔记做成一问一答的卡片', '每张只问一件事，答案不超过两行。', '学习 笔记'],
  ['budget', '活动预算', '按项目列出一次活动的预算', '分为必需和可省两类，最后给合计。', '表格 活动'],
  ['stamp-catalog', '邮票目录', '按志号查邮票的发行信息', '写明志号、年份、枚数和面值。', '收藏'],
] as const

/** Its publisher gives no package. */
const WITHOUT_PACKAGE = 'stamp-catalog'
const NEWEST = Date.UTC(2026, 3, 13)
const DAY_MS = 86_400_000

const packages = new Map<string, Promise<Buffer>>()

export const skillMarketRoutes: Routes = {
  '/tavik-api/cl/chat/getSkills': async (call) => {
    const [page, size] = [numberField(call, 'page', 1), numberField(call, 'pageSize', 12)]
    const keyword = textField(call, 'keyword').toLowerCase()
    const found = SKILLS.filter((skill) => skill.join(' ').toLowerCase().includes(keyword))
    const skills = found.slice((page - 1) * size, page * size).map(async ([slug, name, description, , tags]) => ({
      slug,
      name,
      description_zh: description,
      tags: tags.split(' '),
      version: '1.0.0',
      updated_at: NEWEST - SKILLS.findIndex(([one]) => one === slug) * DAY_MS,
      verified: true,
      ...(slug !== WITHOUT_PACKAGE && {
        downloadUrl: `${call.origin}${SKILL_PACKAGES_PATH}${slug}.zip`,
        sha256: createHash('sha256')
          .update((await packSkill(slug)) ?? '')
          .digest('hex'),
      }),
    }))
    call.beside.success = true
    return { code: 0, data: { skills: await Promise.all(skills), total: found.length } }
  },
}

/** Undefined for a skill that the market does not have. */
export function packSkill(slug: string): Promise<Buffer> | undefined {
  const skill = SKILLS.find(([one]) => one === slug)
  if (!skill) return undefined
  const packed = packages.get(slug) ?? pack(skill)
  packages.set(slug, packed)
  return packed
}

function pack([slug, name, description, work]: (typeof SKILLS)[number]): Promise<Buffer> {
  const zip = new ZipFile()
  const text = `---\nname: ${slug}\ndisplay_name: ${name}\ndescription: ${description}\n---\n\n# ${name}\n\n${work}\n`
  zip.addBuffer(Buffer.from(text), `${slug}/SKILL.md`, { mtime: new Date(NEWEST) })
  zip.end()
  return buffer(zip.outputStream as NodeJS.ReadableStream)
}
