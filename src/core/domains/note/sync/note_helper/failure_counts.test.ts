import { expect, test } from 'vitest'
import { FailureCounts } from './failure_counts.ts'

test('a note that fails too often is tried once an hour, in a program that is never restarted', () => {
  let now = 0
  const failures = new FailureCounts(() => now)
  const fail = () => failures.setUpNote('a', failures.verifyUpNote('a').count + 1)
  const isSkipped = () => failures.verifyUpNote('a').isExceeded
  for (let attempt = 0; attempt < 5; attempt++) {
    expect(isSkipped()).toBe(false)
    fail()
  }
  for (let hour = 1; hour < 3; hour++) {
    expect(isSkipped()).toBe(true)
    now = hour * 3_600_000
    expect(isSkipped()).toBe(false)
    fail()
  }
  expect(isSkipped()).toBe(true)
})
