import { expect, test } from 'vitest'
import { buildHomeWelcomeCards } from './home_cards.ts'
import { computeHomeRecommendationStatistics } from './home_statistics.ts'

const DAY = 86_400_000
const tuesday = new Date(2026, 3, 14, 12).getTime()
const note = (noteName: string, daysAgo: number, more = {}) => ({
  noteName,
  dir: '7',
  dirName: '廊桥&lt;一>',
  updateTime: tuesday - daysAgo * DAY,
  ...more,
})
const statistics = computeHomeRecommendationStatistics(
  [note('未命名笔记 12', 0), note('木匠&lt;二>', 1, { wavTime: 9 }), note('旧', 2), note('删了', 0, { isDel: 1 })],
  [
    { uuid: 'a', repeatDays: '1' },
    { uuid: 'a', repeatDays: '1' },
    { uuid: 'b', startTime: tuesday, delFlag: 1 },
  ],
  tuesday,
)
const rule = (identifier: string, text = identifier, more = {}) => ({
  identifier,
  cardText: text,
  questionText: text,
  ...more,
})
const card = (title: string, more = {}) => ({ title, configContent: '说明', prompt: '问', ...more })

test.each([
  [
    'by priority, three at most',
    ['WR_RECENT_REVIEW_01', 'NO_KEYPOINT_01', 'VS_TODO_01', 'NO_FOLDER_01'].map((id) => rule(id)),
    ['NO_FOLDER_01', 'NO_KEYPOINT_01', 'VS_TODO_01'],
  ],
  [
    'one of each scene',
    [rule('NO_FOLDER_01', 'a', { sceneTag: 's' }), rule('VS_SINGLE_01', 'b', { sceneTag: 's' })],
    ['a'],
  ],
  [
    'the first fallback when none fits',
    [rule('WR_NOTE_01'), rule('WR_FALLBACK_01', 'a', { sort: 5 }), rule('NO_FALLBACK_01', 'b', { sort: 2 })],
    ['b'],
  ],
  [
    'by a written condition',
    [rule('X', 'a', { triggerCondition: '本周笔记 ≥ 3' }), rule('Y', 'b', { triggerCondition: '本周日程 = 1' })],
    ['b'],
  ],
  [
    'with their values',
    [rule('X', '%folder_name% %folder_note_count% %untitled_note_count% %latest_recording_note_title% %x%')],
    ['廊桥<一> 3 1 木匠<二> %x%'],
  ],
])('recommendations %s', (_case, recommendList, questions) => {
  expect(buildHomeWelcomeCards([card('周报', { recommendList })], statistics, { random: () => 0 })).toMatchObject([
    { questions },
  ])
})

test('a card runs its command when that can be used', () => {
  const entries = [card('一', { command: '/Weekly Report.md' }), card('二', { command: 'x', prompt: '' })]
  const shown = (...commands: string[]) =>
    buildHomeWelcomeCards(entries, statistics, { commands: new Set(commands) }).map(({ command }) => command)
  expect(buildHomeWelcomeCards(entries, statistics, { commands: new Set(['x']) })[1]?.questions).toEqual([])
  expect(shown('weekly-report', 'x')).toEqual(['weekly-report', 'x'])
  expect(shown()).toEqual([undefined])
})

test('a bad or excluded entry hides only itself', () => {
  const entries = [
    null,
    card('无序'),
    card('二', { sort: 2, recommendList: [null, 3] }),
    card('Project-Follow_Up'),
    card('空', { prompt: '' }),
    card('一', { sort: '1' }),
  ]
  expect(buildHomeWelcomeCards(entries, statistics).map(({ title }) => title)).toEqual(['一', '二', '无序'])
})
