import { expect, test } from 'vitest'
import { runWalks } from '../../../../dev/testing/run_walks.ts'
import { RANDOM_WALK } from '../../../../dev/time_limits.ts'

test('whoever changes an event, and wherever, moves no meeting that was not meant', RANDOM_WALK, async () => {
  expect(await runWalks('events', 30)).toContain('0 of 30 seeds failed')
})
