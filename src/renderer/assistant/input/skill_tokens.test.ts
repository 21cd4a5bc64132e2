import { expect, test } from 'vitest'
import {
  buildChatMessageText,
  collectRequestedSkillNames,
  createCommandChip,
  createSkillChip,
  type DraftSegment,
  parseMarkedDraftSegments,
  parseSlashDraftSegments,
  readableText,
} from './skill_tokens.ts'

const shape = (segments: readonly DraftSegment[]) =>
  segments.map((one) => (one.kind === 'text' ? one.text : [one.chip.kind, one.chip.name, one.chip.label]))

test('what chips write is read again, and their names are cut', () => {
  const chips = [
    createSkillChip('/pdf', 'PDF\n文档'),
    createCommandChip('plan', '计划'),
    createSkillChip('长'.repeat(200)),
  ]
  const text = buildChatMessageText(
    chips.flatMap((chip) => chip ?? []),
    '明天',
  )
  expect(text.startsWith('/plan \u2064/plan\u2062计划\u2064 \u2063/pdf\u2062PDF 文档\u2063 ')).toBe(true)
  expect(shape(parseMarkedDraftSegments(text))).toEqual([
    ['command', 'plan', '计划'],
    ' ',
    ['skill', 'pdf', 'PDF 文档'],
    ' ',
    ['skill', '长'.repeat(120), '长'.repeat(120)],
    ' 明天',
  ])
})

test.each([
  ['用【skill:周报助手】写', ['用', ['skill', '周报助手', '周报助手'], '写']],
  ['\u2063/\u2063 x', ['\u2063/\u2063 x']],
  ['/a \u2064/b\u2064 x', ['/a ', ['command', 'b', 'b'], ' x']],
])('%j is read as %j', (text, segments) => {
  expect(shape(parseMarkedDraftSegments(text))).toEqual(segments)
})

test('known names after a slash become tokens, the longest first', () => {
  const known = ['pdf', 'pdf-merge'].map((name) => ({ kind: 'skill', name, displayName: '' }) as const)
  expect(shape(parseSlashDraftSegments('a/pdf /PDF-mergeb /x', known))).toEqual([
    'a/pdf ',
    ['skill', 'pdf-merge', 'pdf-merge'],
    'b /x',
  ])
  const chip = createSkillChip('PDF')
  expect(collectRequestedSkillNames(chip ? [chip] : [], ['/pdf', 'docx'], ['pdf'])).toBe('pdf, docx')
})

test.each([
  ['/plan \u2064/plan\u2062计划\u2064 明天', '计划 明天'],
  ['看 \u2063/pdf\u2062PDF', '看'],
])('a title reads %j as %j', (text, title) => {
  expect(readableText(text)).toBe(title)
})
