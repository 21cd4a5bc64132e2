import { expect, test } from 'vitest'
import { buildCloudAutomationTask, normalizeAutomationTask } from './automation_tasks.ts'
import { mergeSkillMarketPage, normalizeSkillMarketItem, sanitizeSkillDownloadUrl } from './skill_market.ts'

const row = { id: 7, taskName: '周报', executionContent: '写周报', triggerType: '1' }

test.each([
  [
    { weekDays: '7,1,1,9', scheduleType: '2' },
    { enabled: true, weekdays: [1, 7], scheduleType: 'weekly' },
  ],
  [
    { isEnabled: '0', sendApp: 'wechat,qq' },
    { enabled: false, sendApps: ['1'], time: '09:00' },
  ],
])('a timed task of the cloud with %j is read, and written as it was', (more, task) => {
  const read = normalizeAutomationTask({ ...row, ...more, lastExecutionTime: '2026-04-14 08:30' })
  const lastExecutionTime = new Date(2026, 3, 14, 8, 30).getTime()
  expect(read).toMatchObject({ ...task, lastExecutionTime })
  const written = read && normalizeAutomationTask(buildCloudAutomationTask('u', read, read.id))
  expect({ ...written, lastExecutionTime }).toEqual(read)
})

test.each([{ triggerType: '2' }, { taskName: '' }])('a task with %j is none of ours', (more) => {
  expect(normalizeAutomationTask({ ...row, ...more })).toBeUndefined()
})

test.each([
  ['https://skills.example.com/a.zip', true],
  ['http://192.168.1.5/a.zip', false],
  ['https://172.31.0.1/a.zip', false],
  ['https://172.32.0.1/a.zip', true],
  ['https://[fd00::1]/a.zip', false],
  ['https://[2001:db8::1]/a.zip', true],
  ['http://2130706433/a.zip', false],
  ['https://x.localhost/a.zip', false],
  ['ftp://skills.example.com/a.zip', false],
])('a skill may come from %s: %s', (url, isAllowed) => {
  expect(sanitizeSkillDownloadUrl(url) !== '').toBe(isAllowed)
})

test('a market entry is read with what it has, and one on an open line needs a digest', () => {
  const entry = {
    slug: 'pdf',
    downloadUrl: 'http://skills.example.com/a.zip',
    updated_at: 1_700_000_000,
    tags: ['a', 'a'],
  }
  const item = normalizeSkillMarketItem(entry)
  const expected = { id: 'pdf', directoryName: 'pdf', name: 'pdf', tags: ['a'], updatedAt: 1_700_000_000_000 }
  expect(item).toMatchObject({ ...expected, installState: 'unavailable' })
  const signed = normalizeSkillMarketItem({ ...entry, sha256: 'A'.repeat(64) })
  expect(signed).toMatchObject({ installState: 'available', sha256: 'a'.repeat(64) })
  expect(normalizeSkillMarketItem({ description: 'x' })).toBeUndefined()
  const [before, after] = [item, signed].map((one) => (one ? [one] : []))
  expect(mergeSkillMarketPage(before ?? [], after ?? [], false)).toEqual(after)
})
