import { expect, test } from 'vitest'
import { enterAssistantHome } from '../../../testing/enter_assistant_home.ts'
import { loadBudgetMap } from './model_budget_map.ts'
import { resolveModelLimitForRuntime } from './model_context_budget.ts'

const PUBLISHED = new Map([
  ['gpt-5.4', { input: 100, output: 10 }],
  ['mine/gpt-5.4', { input: 200, output: 20 }],
  ['kimi-k2.6', { input: 0, output: 1 }],
])
const OWN = { limit: { context: 777 } }

test.each([
  ['Mine/GPT-5.4', OWN, { context: 220, input: 200, output: 20, source: 'dictionary-cache' }],
  ['302ai/gpt-5.4', OWN, { context: 110, input: 100, output: 10, source: 'dictionary-cache' }],
  ['Azure/kimi-k2.6', OWN, { context: 262_144, output: 262_144, source: 'builtin-snapshot' }],
  ['abacus/claude-opus-4-6', {}, { context: 200_000, output: 128_000, source: 'builtin-snapshot' }],
  ['abacus/zai-org/glm-5', {}, { context: 204_800, output: 131_072, source: 'builtin-snapshot' }],
  ['alibaba-token-plan/qwen-image-2.0', {}, { context: 8192, output: 4096, source: 'builtin-snapshot' }],
  [
    'mine/x',
    { id: 'Abliterated-Model' },
    { context: 150_000, input: 150_000, output: 8192, source: 'builtin-snapshot' },
  ],
  ['mine/claude-opus-4-6', OWN, { context: 777, input: 777, output: 4096, source: 'configured' }],
  ['builtin_sse/deepseek-v4-flash', {}, { context: 60_000, input: 60_000, output: 4096, source: 'default' }],
])('the limit of %s with the entry %j', async (modelRef, entry, limit) => {
  expect(await resolveModelLimitForRuntime(entry, { modelRef }, Promise.resolve(PUBLISHED))).toEqual(limit)
})

test("the cloud's last usable list serves while the cloud cannot be reached", async () => {
  await enterAssistantHome()
  const offline = () => loadBudgetMap(() => Promise.reject(new Error('offline')))
  expect((await offline()).size).toBe(0)
  const list = [
    { code: 'a', maxInput: 1, maxOutput: 1 },
    { code: ' A ', maxInput: '1000', maxOutput: 8.9 },
    { code: 7, maxInput: 1, maxOutput: 1 },
    { code: 'b', maxInput: 'many', maxOutput: 1 },
  ]
  const expected = new Map([['a', { input: 1000, output: 8 }]])
  expect(await loadBudgetMap(async () => ({ code: 200, data: [{ value: JSON.stringify(list) }] }))).toEqual(expected)
  expect((await loadBudgetMap(async () => ({ code: 502 }))).size).toBe(0)
  expect(await offline()).toEqual(expected)
})
