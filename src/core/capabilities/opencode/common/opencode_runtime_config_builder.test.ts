import { expect, test } from 'vitest'
import { buildOpencodeProviderConfig } from './opencode_runtime_config_builder.ts'

const providers = {
  mine: { npm: '@ai-sdk/openai', baseUrl: 'https://a', apiKey: 'k', models: [{ id: 'gpt-4o', maxInputLength: 128 }] },
}
const build = (model: object, hasProviders = true) =>
  buildOpencodeProviderConfig(
    { models: hasProviders ? { providers } : {}, agents: { defaults: { model } } },
    {},
    { resolveBuiltinRuntimeBaseURL: () => 'http://proxy' },
  )

test.each([
  [{}, false, 'builtin_sse/deepseek-v4-flash', 'builtin_sse/deepseek-v4-flash', 'deepseek-v4-flash'],
  [{}, true, 'mine/gpt-4o', 'mine/gpt-4o', 'gpt-4o'],
  [
    { primary: 'glm', fallbacks: ['mine/gpt-4o'] },
    true,
    'builtin_sse/glm',
    'mine/gpt-4o',
    'gpt-4o,glm,deepseek-v4-flash',
  ],
  [{ primary: 'mine/org/new', fallbacks: ['glm'] }, true, 'mine/org/new', 'mine/org/new', 'gpt-4o,org/new'],
])('the choice %j (providers: %s) runs on %s', async (model, hasProviders, defaultModel, smallModel, models) => {
  const built = await build(model, hasProviders)
  expect(built).toMatchObject({ defaultModel, smallModel })
  expect(
    Object.values(built.providerConfig)
      .flatMap((one) => Object.keys(one.models))
      .join(),
  ).toBe(models)
})

test('a stored provider gets its API mode, limits and modalities', async () => {
  expect((await build({})).providerConfig.mine).toMatchObject({
    name: 'mine',
    api: 'openai-responses',
    options: { baseURL: 'https://a', apiKey: 'k' },
    models: { 'gpt-4o': { limit: { context: 128_000 }, modalities: { input: ['text', 'image'] } } },
  })
})
