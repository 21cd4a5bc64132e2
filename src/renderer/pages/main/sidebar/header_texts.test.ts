import { expect, test } from 'vitest'
import { cloudSpace } from '../../../account/cloud_space.ts'
import { syncStatusText } from './sync_status_text.ts'

const NOW = new Date(2026, 11, 20, 12).getTime()
const MINUTE = 60_000
const results = (states: string) =>
  Object.fromEntries(
    ['notes', 'calendar', 'things', 'book'].flatMap((event, place) => {
      const type = { s: 'success', e: 'error' }[states[place] ?? '']
      return type ? [[event, { type, time: 0 }]] : []
    }),
  )

test.each([
  ['ssss', 75 * MINUTE, ['1小时15分钟前 所有数据已同步']],
  ['eeee', 30_000, ['同步失败，请稍后重试', '最后同步时间：刚刚']],
  ['ssee', 3 * 1440 * MINUTE, ['所有笔记/日历已同步 任务/文档空间未同步，请稍后重试 ', '最后同步时间：3天前']],
  // broken off after the notes
  ['s!', 30_000, ['同步失败，请稍后重试', '最后同步时间：刚刚']],
  ['s', 30 * 1440 * MINUTE, ['所有数据已同步！', '最后同步时间：2026-11-20']],
])('the sync button tells of %s after %d ms', (states, ago, text) => {
  const status = { inSync: false, isSyncError: /[e!]/.test(states), syncInfo: results(states), syncTime: NOW - ago }
  expect(syncStatusText(status, false, NOW)).toEqual(text)
})

test.each([
  ['a change waits', true, NOW, ['有修改尚未同步，点击立即同步', '最后同步时间：刚刚']],
  ['the core has not answered', undefined, NOW, ['最后同步时间：刚刚']],
  ['no sync has succeeded', false, 0, ['尚未同步成功']],
])('the sync button does not say that all is synced while %s', (_case, hasUnsent, syncTime, text) => {
  const status = { inSync: false, isSyncError: false, syncInfo: results('ssss'), syncTime }
  expect(syncStatusText(status, hasUnsent, NOW)).toEqual(text)
})

test.each([
  [{}, {}, '/', ''],
  [{ total: '800MB' }, {}, '800MB/GB', ''],
  [{ totalVal: 0.8 * 1024 ** 3, total: '819MB' }, { storageVolume: 1 }, '819MB/1GB', ''],
  [{ totalVal: 900 * 1024 ** 2, total: '900MB' }, { storageVolume: 1 }, '900MB/1GB', '空间将满'],
  [{ totalVal: 1024 ** 3, total: '1GB' }, { storageVolume: '1' }, '1GB/1GB', '空间已满'],
])('the cloud space of %j in %j reads %s', (used, whole, text, notice) => {
  expect(cloudSpace(used, whole)).toMatchObject({ text, notice })
})
