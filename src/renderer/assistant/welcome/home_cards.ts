import { fieldsOf } from '../../../base/is_record.ts'
import { listOf } from '../../../base/read_values.ts'
import { firstText } from '../history_store/loose_values.ts'
import { normalizeCommandName } from './home_commands.ts'
import { selectCardRecommendations } from './home_recommendations.ts'
import type { HomeRecommendationStatistics } from './home_statistics.ts'

export interface HomeWelcomeCard {
  readonly id: string
  readonly title: string
  readonly desc: string
  readonly icon: (typeof ICONS)[number][0]
  /** The cloud's picture, shown in place of the icon. */
  readonly iconUrl?: string
  /** Where the core serves its copy of that picture, without host and port. */
  readonly localIconPath?: string
  /** Runs with the question, which is then not needed. */
  readonly command?: string
  /** The best first; none for a card that only runs its command. */
  readonly questions: readonly string[]
}

/** Each icon with the cloud's other names for it, and the words by which it is guessed. */
const ICONS = [
  ['file-text', [], /周报|日报|月报|总结|report|复盘/],
  ['briefcase', ['project_follow', 'project', 'work'], /项目|跟进|排期|里程碑|project|work/],
  ['users', ['speech_summary', 'meeting', 'team'], /会议|发言|团队|沟通|meeting|team/],
  ['pencil', ['note_sort', 'edit', 'write'], /笔记|整理|写作|润色|note|write/],
  ['calendar-check', ['todo_extract', 'calendar', 'task', 'todo'], /待办|日程|任务|todo|calendar|schedule/],
  ['newspaper', ['today_hot', 'news'], /热点|新闻|快讯|资讯|news|hot/],
  ['image', [], /图片|海报|绘图|图像|image|poster/],
  ['cpu', [], /模型|代码|编程|开发|agent|model|code/],
  ['sparkles', [], /灵感|创意|生成|优化|idea|creative/],
] as const
const excludedHomeWelcomeCards =
  /^(?:project[ _-]+(?:status|follow(?:[ _-]+up)?)|todo[ _-]+extract|项目跟进|[待代]办提取)$/i

/** An entry that lacks something is left out; the others stay. Of the commands only those count that can be used. */
export function buildHomeWelcomeCards(
  entries: readonly unknown[],
  statistics: HomeRecommendationStatistics,
  { commands = new Set(), random = Math.random }: { commands?: ReadonlySet<string>; random?: () => number } = {},
): HomeWelcomeCard[] {
  const sortOf = ({ sort }: Readonly<Record<string, unknown>>) => Number(firstText(sort) || NaN)
  const [sorted, unsorted] = [true, false].map((has) =>
    entries.map(fieldsOf).filter((one) => Number.isFinite(sortOf(one)) === has),
  )
  return [...(sorted ?? []).toSorted((a, b) => sortOf(a) - sortOf(b)), ...(unsorted ?? [])].flatMap((entry, place) => {
    const [title, desc, prompt] = [firstText(entry.title), firstText(entry.configContent), firstText(entry.prompt)]
    const configId = firstText(entry.configId, entry.configid)
    const isExcluded = [firstText(entry.id), configId, title].some((name) => excludedHomeWelcomeCards.test(name))
    const command = [normalizeCommandName(entry.command)].find((name) => commands.has(name))
    if (isExcluded || !title || !desc || (!prompt && !command)) return []
    const chosen = selectCardRecommendations(listOf(entry.recommendList), statistics, random)
    const questions = chosen.map(({ questionText }) => questionText.trim()).filter(Boolean)
    const icon = firstText(entry.icon)
    return {
      id: firstText(entry.id, configId, `${title}-${place}`),
      title,
      desc: chosen[0]?.cardText ?? desc,
      icon: iconOf(firstText(icon, configId, title), [title, desc, prompt, configId].join(' ')),
      ...(/^https?:/i.test(icon) && { iconUrl: icon }),
      ...(command && { command }),
      questions: questions.length ? questions : [prompt].filter(Boolean),
    }
  })
}

function iconOf(given: string, texts: string): HomeWelcomeCard['icon'] {
  const name = given.toLowerCase()
  const named = ICONS.slice(1).find(([icon, aliases]) => [icon, ...aliases].some((one) => one === name))
  return (named ?? ICONS.find(([, , words]) => words.test(`${texts.toLowerCase()} ${name}`)) ?? ICONS[0])[0]
}
