import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { AutoCycleWindow } from '../../../base/assistant/automation.ts'
import type { TaskStanding } from './automation_cloud_report.ts'
import type { runAutomationTask } from './automation_run.ts'
import { AutomationTaskService } from './automation_task_service.ts'
import { AutomationTaskStore } from './automation_task_store.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

const MINUTE = 60_000
const at = (time: string, day = 15) => new Date(`2026-04-${day}T${time}`).getTime()
const daily = { id: 't1', name: '提要', action: '总结笔记', triggerType: 'time', scheduleType: 'daily', time: '09:00' }

let folder: string
let now: number
let window: AutoCycleWindow | null
let standing: TaskStanding
/** The runs under way, by the time at which they began. */
let runs: { startedAt: number; end: () => void }[]
let announced: number[]
let reported: string[]
let isCloudAway: boolean
let cloudAnswer: Promise<void> | undefined

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'automation-'))
  now = at('08:59:00')
  window = null
  standing = 'due'
  runs = []
  announced = []
  reported = []
  isCloudAway = false
  cloudAnswer = undefined
})
afterEach(() => removeFolder(folder))

const run: typeof runAutomationTask = async ({ startedAt }, onOutcome) => {
  const work = Promise.withResolvers<void>()
  runs.push({ startedAt, end: work.resolve })
  await work.promise
  onOutcome({ executionStatus: 'success', lastError: '' })
}

function startCore(): AutomationTaskService {
  const store = new AutomationTaskStore(
    () => join(folder, 'tasks.json'),
    () => 'u1',
  )
  return new AutomationTaskService(store, {
    now: () => now,
    readWindow: async () => window,
    drawDelay: ({ max }) => max,
    readStanding: async () => standing,
    run,
    announce: async ({ lastRunAt }) => !!announced.push(lastRunAt ?? 0),
    report: async ({ id }) => {
      reported.push(id)
      await cloudAnswer
      return !isCloudAway
    },
  })
}

/** Ticks every half minute up to this time. */
async function runUntil(core: AutomationTaskService, time: number): Promise<void> {
  for (; now < time; now = Math.min(now + MINUTE / 2, time)) await core.tick()
  await core.tick()
}

/** Runs begin when the task's file is written. */
const hasStarted = (count: number) => expect.poll(() => runs.length).toBe(count)

async function endRuns(core: AutomationTaskService): Promise<void> {
  for (const { end } of runs) end()
  await expect.poll(async () => (await core.listTasks()).some(({ runningSince }) => runningSince)).toBe(false)
}
const areReported = (count: number) => expect.poll(() => reported).toEqual(Array(count).fill('t1'))
const startTimes = () => runs.map(({ startedAt }) => new Date(startedAt).toTimeString().slice(0, 8))
const nextRuns = async (core: AutomationTaskService) => (await core.listTasks()).map(({ nextRunLabel }) => nextRunLabel)

test.each([
  ['at its time', null, '09:00:00'],
  ['after its drawn delay', { min: 0, max: 120 }, '09:02:00'],
  ['before its time, and not again at it', { min: -60, max: -60 }, '08:59:00'],
])('a task runs once a day, %s, though the cloud list arrives all the while', async (_case, given, expected) => {
  window = given
  const core = startCore()
  for (; now < at('09:10:00'); now += 10_000) {
    await core.syncTasksFromRemote('u1', [daily])
    await core.tick()
    if ((await core.listTasks())[0]?.runningSince) await hasStarted(1)
    if (runs.some(({ startedAt }) => startedAt < now)) await endRuns(core)
  }
  expect(startTimes()).toEqual([expected])
  expect(announced).toEqual(runs.map(({ startedAt }) => startedAt))
  expect(await nextRuns(core)).toEqual(['2026-04-16 09:00'])
  await areReported(1)

  const restarted = startCore()
  now = at('08:59:30')
  await restarted.start()
  restarted.stop()
  expect(await nextRuns(restarted)).toEqual(['2026-04-16 09:00'])
})

test('runs missed while the computer slept or the core was off stay missed', async () => {
  const core = startCore()
  await core.syncTasksFromRemote('u1', [daily])
  now = at('09:01:30')
  await core.tick()
  expect([startTimes(), await nextRuns(core)]).toEqual([[], ['2026-04-16 09:00']])

  now = at('10:00:00', 16)
  const restarted = startCore()
  await restarted.start()
  restarted.stop()
  expect([startTimes(), await nextRuns(restarted)]).toEqual([[], ['2026-04-17 09:00']])
})

test.each([
  ['deleted', [{ enabled: true, nextRunLabel: '2026-04-16 09:00' }]],
  ['disabled', [{ enabled: false, nextRunAt: null }]],
  ['served', [{ enabled: true, nextRunLabel: '2026-04-16 09:00' }]],
] as const)('a task that another computer has %s is not run here', async (given, left) => {
  const core = startCore()
  await core.syncTasksFromRemote('u1', [daily])
  standing = given
  await runUntil(core, at('09:00:00'))
  await expect.poll(() => core.listTasks()).toMatchObject(left)
  await runUntil(core, at('09:03:00'))
  expect([runs, reported]).toEqual([[], []])
})

test('a schedule that is changed during a run keeps its own next time', async () => {
  const core = startCore()
  await core.syncTasksFromRemote('u1', [daily])
  await runUntil(core, at('09:00:00'))
  await hasStarted(1)
  await core.syncTasksFromRemote('u1', [{ ...daily, time: '09:05' }])
  await endRuns(core)
  await runUntil(core, at('09:06:00'))
  await hasStarted(2)
  await endRuns(core)
  expect(startTimes()).toEqual(['09:00:00', '09:05:00'])
  await areReported(2)
})

test('a run over its time is ended, and what is left of it does not touch the next one', async () => {
  const core = startCore()
  await core.syncTasksFromRemote('u1', [daily])
  await runUntil(core, at('09:00:00'))
  await hasStarted(1)
  await runUntil(core, at('09:02:00'))
  const [ended] = await core.listTasks()
  expect(ended).toMatchObject({ executionStatus: 'error', lastError: '自动任务执行超时，已自动结束本次任务' })
  now = at('08:59:00', 16)
  await runUntil(core, at('09:00:30', 16))
  await hasStarted(2)
  runs[0]?.end()
  await core.tick()
  expect(await core.listTasks()).toMatchObject([{ executionStatus: 'running' }])
  await endRuns(core)
  await areReported(1)
})

test('a task that is deleted while it runs is not reported; made anew, it runs again', async () => {
  const core = startCore()
  await core.syncTasksFromRemote('u1', [daily])
  await runUntil(core, at('09:00:00'))
  await hasStarted(1)
  await core.syncTasksFromRemote('u1', [])
  await endRuns(core)
  await core.syncTasksFromRemote('u1', [{ ...daily, time: '09:05' }])
  await runUntil(core, at('09:05:00'))
  await hasStarted(2)
  await endRuns(core)
  await expect.poll(() => reported).toEqual(['t1'])
})

test('what the account could not be told of a run is told once it can be, also after a restart', async () => {
  const core = startCore()
  await core.syncTasksFromRemote('u1', [daily])
  await runUntil(core, at('09:00:00'))
  await hasStarted(1)
  isCloudAway = true
  await endRuns(core)
  await expect.poll(() => readFileSync(join(folder, 'tasks.json'), 'utf8')).toContain('reportAt')
  isCloudAway = false
  const restarted = startCore()
  await runUntil(restarted, at('09:01:00'))
  await areReported(2)
  await runUntil(restarted, at('09:30:00'))
  expect(reported).toHaveLength(2)
})

test('a cloud that hangs is told ever less often', async () => {
  const core = startCore()
  await core.syncTasksFromRemote('u1', [daily])
  await runUntil(core, at('09:00:00'))
  await hasStarted(1)
  isCloudAway = true
  now += MINUTE
  await endRuns(core)
  await expect.poll(() => readFileSync(join(folder, 'tasks.json'), 'utf8')).toContain('reportAt')
  const hanging = Promise.withResolvers<void>()
  cloudAnswer = hanging.promise
  await runUntil(core, at('10:00:00'))
  expect(reported.length).toBeLessThan(10)
  hanging.resolve()
})

test('a changed note starts the tasks that wait for one, at most once a minute', async () => {
  const core = startCore()
  await core.syncTasksFromRemote('u1', [{ ...daily, triggerType: 'condition', conditionType: 'note-upsert' }])
  const report = async (kind: string) => (await core.notifyConditionTriggered(kind, { noteId: 'n1' })).triggeredCount
  expect([await report('document-import'), await report('note-upsert')]).toEqual([0, 1])
  await hasStarted(1)
  await endRuns(core)
  now += MINUTE - 1
  expect(await report('note-upsert')).toBe(0)
  await areReported(1)
})

test('only the signed-in user has tasks here; one that cannot be read sinks no other', async () => {
  const core = startCore()
  await expect(core.syncTasksFromRemote('', [])).rejects.toThrow('缺少用户ID')
  await expect(core.syncTasksFromRemote('u2', [])).rejects.toThrow('自动任务账号与当前登录账号不一致')
  const weekly = { ...daily, id: 't2', scheduleType: 'weekly', weekdays: [5, 1, 5], sendApps: ['wechat', '2'] }
  const tasks = await core.syncTasksFromRemote('u1', [{ ...daily, time: '9:00' }, { ...weekly, weekdays: [] }, weekly])
  expect(tasks).toMatchObject([
    { id: 't2', weekdays: [1, 5], sendApps: ['1'], triggerLabel: '每周 周一、周五 09:00', statusLabel: '等待首次执行' },
  ])
})

test('a damaged file is set aside, and the first layout belongs to nobody', async () => {
  const file = join(folder, 'tasks.json')
  writeFileSync(file, '{"tasksByUser": {"u1": [')
  expect(await startCore().listTasks()).toEqual([])
  writeFileSync(file, JSON.stringify([{ ...daily, trigger: { type: 'time', scheduleType: 'daily', time: '09:00' } }]))
  expect(await startCore().listTasks()).toEqual([])
  expect(await startCore().syncTasksFromRemote('u1', [daily])).toHaveLength(1)
})
