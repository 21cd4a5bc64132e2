import { expect, test } from 'vitest'
import { flushDrafts } from '../../notes/open/drafts.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { beginReport, saveReport } from './report_drafts.ts'

test('what is written after a save that was stored without an answer is based on that save', async () => {
  const saves: [html: string, basedOn: string][] = []
  fakeBridge.onCore('/scheduleReport/getReportDetailByReportDate', () => ({ html: saves.at(-1)?.[0] }) as never)
  fakeBridge.onCore('/scheduleReport/createReportLocal', ({ html, basedOn }) => {
    saves.push([html, basedOn])
    if (saves.length === 1) throw new TypeError('Failed to fetch')
    return undefined
  })
  beginReport('2026-03-02', '一')
  await saveReport('2026-03-02', '一二', 0)
  await saveReport('2026-03-02', '一二三', 0)
  await flushDrafts()
  expect(saves).toEqual([
    ['一二', '一'],
    ['一二三', '一二'],
  ])
})
