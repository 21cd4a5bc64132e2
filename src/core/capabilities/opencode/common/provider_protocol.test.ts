import { expect, test } from 'vitest'
import { buildProviderProtocolMismatchMessage, isLikelyProviderProtocolMismatchError } from './provider_protocol.ts'

test.each([
  [`Expected 'id' to be a string.`, true],
  ['the provider speaks another protocol', true],
  ['provider protocol', false],
  ['One of "input" or "previous_response_id" or "prompt" must be provided', true],
  ['Missing required parameter: input', false],
])('%j points to a wrong protocol: %s', (error, isMismatch) => {
  expect(isLikelyProviderProtocolMismatchError(error)).toBe(isMismatch)
})

test('the advice is not wrapped twice', () => {
  const advice = buildProviderProtocolMismatchMessage('')
  expect(advice).toMatch(/原始错误：未知协议错误$/)
  expect(buildProviderProtocolMismatchMessage(advice)).toBe(advice)
})
