/** Chooses among the cloud's recommendations those that fit the user's own notes, schedules and recordings. */
import { fieldsOf } from '../../../base/is_record.ts'
import { firstText } from '../history_store/loose_values.ts'
import type { HomeRecommendationStatistics as Statistics } from './home_statistics.ts'

export interface HomeRecommendation {
  readonly cardText: string
  readonly questionText: string
}

type Test = (statistics: Statistics) => boolean

const MOST_RECOMMENDATIONS = 3
const FALLBACK = 3
const PLACEHOLDER = /%(\w+)%/g

const atLeast =
  (name: keyof Statistics, count: number): Test =>
  (statistics) =>
    Number(statistics[name]) >= count
const today = (count: number) => atLeast('today_note_count', count)
const recent = (count: number) => atLeast('recent_7d_note_count', count)
const inFolder = (count: number) => atLeast('folder_note_count', count)
const recordings = (count: number) => atLeast('recent_7d_recording_note_count', count)
const namedRecording: Test = (statistics) => recordings(1)(statistics) && !!statistics.latest_recording_note_title

/** Priority and test of the identifiers that are known here. */
const homeRecommendationRuleTable = new Map(
  Object.entries<readonly [number, Test]>({
    WR_COMPREHENSIVE_01: [0, (statistics) => statistics.week_note_count > 0 && statistics.week_schedule_count > 0],
    WR_FOLDER_PROGRESS_01: [1, inFolder(3)],
    WR_NOTE_01: [2, atLeast('week_note_count', 3)],
    WR_SCHEDULE_01: [2, atLeast('week_schedule_count', 3)],
    WR_RECORDING_01: [2, recordings(2)],
    WR_RECENT_REVIEW_01: [2, recent(3)],
    WR_TODAY_01: [2, today(3)],
    NO_TODAY_01: [0, today(2)],
    NO_UNTITLED_01: [0, atLeast('untitled_note_count', 2)],
    NO_FOLDER_01: [0, inFolder(3)],
    NO_TOPIC_01: [1, recent(5)],
    NO_KEYPOINT_01: [1, recent(3)],
    NO_REVIEW_01: [1, today(3)],
    NO_FOLDER_SUMMARY_01: [2, inFolder(5)],
    VS_SINGLE_01: [0, namedRecording],
    VS_MULTI_01: [0, recordings(2)],
    VS_KEY_SPEECH_01: [1, namedRecording],
    VS_CONCLUSION_01: [1, namedRecording],
    VS_TODO_01: [1, namedRecording],
    VS_MINUTES_01: [1, namedRecording],
    VS_CONSENSUS_01: [2, recordings(3)],
    MW_PROGRESS_01: [0, inFolder(3)],
    MW_STAGE_REPORT_01: [0, inFolder(5)],
    MW_WORK_REPORT_01: [1, atLeast('week_note_count', 3)],
    MW_OUTLINE_01: [1, recent(3)],
    MW_EXTERNAL_SYNC_01: [1, inFolder(3)],
    MW_RECORDING_01: [1, namedRecording],
    MW_TODAY_01: [2, today(3)],
  }),
)

const triggerConditionPhraseTable: readonly (readonly [keyof Statistics, string])[] = [
  ['today_note_count', '今日笔记|今天.*笔记'],
  ['week_note_count', '本周笔记|周内笔记'],
  ['recent_7d_note_count', '近7天笔记'],
  ['today_schedule_count', '今日日程|今天.*日程'],
  ['week_schedule_count', '本周日程'],
  ['week_recording_note_count', '本周.*录音'],
  ['recent_7d_recording_note_count', '近7天.*录音'],
  ['folder_note_count', '同一文件夹|文件夹.*笔记|folder_note_count'],
  ['untitled_note_count', '未命名笔记'],
]

/** At most three, each of another scene, by priority and within it by chance; a fallback only when none fits. */
export function selectCardRecommendations(
  list: readonly unknown[],
  statistics: Statistics,
  random: () => number,
): HomeRecommendation[] {
  const rules = list
    .map(fieldsOf)
    .filter(({ status, isDel }) => Number(status ?? 1) === 1 && Number(isDel) !== 1)
    .map((rule, place) => readRule(rule, place, statistics))
    .filter(({ identifier, cardText, questionText }) => identifier && cardText && questionText)
    .toSorted((a, b) => a.sort - b.sort)
  const fitting = rules
    .filter(({ priority, holds }) => priority < FALLBACK && holds)
    .map((rule) => ({ ...rule, lot: random() }))
    .toSorted((a, b) => a.priority - b.priority || a.lot - b.lot)
    .filter((rule, _place, all) => rule === all.find(({ sceneTag }) => sceneTag === rule.sceneTag))
  if (fitting.length) return fitting.slice(0, MOST_RECOMMENDATIONS)
  return rules.filter(({ priority }) => priority === FALLBACK).slice(0, 1)
}

function readRule(rule: Readonly<Record<string, unknown>>, place: number, statistics: Statistics) {
  const values = new Map(Object.entries(statistics))
  const fill = (text: string) =>
    text.replace(PLACEHOLDER, (written, name: string) => String(values.get(name) ?? written))
  const identifier = firstText(rule.identifier).toUpperCase()
  const condition = firstText(rule.triggerCondition)
  const [card, question] = [firstText(rule.cardText, rule.card_text), firstText(rule.questionText, rule.question_text)]
  const names = [...[card, question, condition].join(' ').matchAll(PLACEHOLDER)].map(([, name = '']) => name)
  const hasValues = names.every((name) => !values.has(name) || values.get(name))
  const isFallback = /fallback|兜底|通用/i.test([identifier, condition, firstText(rule.sceneLabel)].join(' '))
  const [priority, test] = homeRecommendationRuleTable.get(identifier) ?? [isFallback ? FALLBACK : 2]
  return {
    identifier,
    priority,
    holds: test ? test(statistics) : hasValues && meetsCondition(condition, statistics),
    sceneTag: firstText(rule.scene_tag, rule.sceneTag, rule.sceneLabel, identifier),
    sort: Number.isFinite(Number(rule.sort)) ? Number(rule.sort) : place,
    cardText: fill(card),
    questionText: fill(question),
  }
}

const meetsCondition = (condition: string, statistics: Statistics): boolean =>
  triggerConditionPhraseTable.every(([name, phrase]) => {
    const [, operator, limit] = new RegExp(`(?:${phrase})\\s*(≥|>=|>|==|=)\\s*(\\d+)`).exec(condition) ?? []
    const excess = Number(statistics[name]) - Number(limit)
    return !operator || (operator === '>' ? excess > 0 : operator.startsWith('=') ? excess === 0 : excess >= 0)
  })
