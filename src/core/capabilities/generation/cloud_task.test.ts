import { expect, test } from 'vitest'
import { pollCloudTask, TASK_RUNNING, type Wait } from './cloud_task.ts'

function play(...codes: number[]) {
  const waits: number[] = []
  const ending = new AbortController()
  const pause: Wait = async (ms) => void waits.push(ms / 1000)
  const ask = async () => ({ code: codes.shift() ?? TASK_RUNNING })
  return { waits, ending, answer: pollCloudTask('task', ask, ending.signal, pause) }
}

test('the waits double, and after the eighth question the task counts as lost', async () => {
  const { answer, waits } = play()
  expect(await answer).toBeUndefined()
  expect(waits).toEqual([5, 10, 20, 40, 80, 160, 320])
})

test('any other code ends the questions, and after a cancel no answer counts', async () => {
  const found = play(TASK_RUNNING, 601003)
  expect([await found.answer, found.waits]).toEqual([{ code: 601003 }, [5]])
  const cancelled = play(200)
  cancelled.ending.abort()
  await expect(cancelled.answer).rejects.toThrow(/abort/i)
})
