import { expect, test } from 'vitest'
import { buildModelSwitchOptions, pickFallbackModel, resolveSelectedModelValue } from './model_options.ts'
import { buildProviderKeys } from './provider_keys.ts'

const keys = buildProviderKeys([
  { id: 7, supplierId: 'kimi', name: '月', baseUrl: 'https://k/v1', apiKey: 'sk', protocol: 'openai' },
  { id: 7, supplierId: 'kimi', name: '又一个' },
  { id: 8, supplierId: 'gone', isDel: '1' },
  { name: '没有编号' },
])

test('a provider of the account is listed once, and not when it is deleted', () => {
  expect(keys).toEqual([
    {
      id: '7',
      supplierId: 'kimi',
      name: '月',
      baseURL: 'https://k/v1',
      apiKey: 'sk',
      npm: '@ai-sdk/openai',
      configured: true,
    },
  ])
})

test.each([
  ['an official one', { code: 'glint-x2', isSystem: '1', supplierId: 'official' }, 'glint-x2', true],
  ['one of a provider', { code: 'm1', supplierId: 'deepseek' }, 'deepseek/m1', false],
  ["one named by the provider's record", { code: 'm1', supplierId: 7 }, 'kimi/m1', false],
  ['one whose code names the provider', { code: 'kimi/org/m1' }, 'kimi/org/m1', false],
  ['a flag before the source', { code: 'm1', isSystem: '0', source: '官方', supplierId: 'x' }, 'x/m1', false],
  ['a reserved name is no provider', { code: 'official/m1' }, 'official/m1', true],
  ['the source alone', { code: 'm1', supplierId: 'x', source: '自定义' }, 'x/m1', false],
])('a model of the cloud: %s', (_case, row, value, isOfficial) => {
  expect(buildModelSwitchOptions([row, row, { name: '没有代码' }], keys)).toMatchObject([{ value, isOfficial }])
})

test("a provider's model has its address and key, and text and pictures unless the cloud says more", () => {
  const row = { code: 'm1', supplierId: 'kimi', modalities: '{"input":["Text","smell","pdf"]}' }
  expect(buildModelSwitchOptions([row], keys)).toMatchObject([
    {
      providerName: '月',
      modelName: 'm1',
      baseURL: 'https://k/v1',
      apiKey: 'sk',
      npm: '@ai-sdk/openai',
      inputModalities: ['text', 'pdf'],
      outputModalities: ['text', 'image'],
    },
  ])
})

const options = buildModelSwitchOptions(
  [
    { code: 'm1', supplierId: 'deepseek' },
    { code: 'm1', supplierId: 'openai' },
    { code: 'glint-x2', isSystem: '1' },
    { code: 'v2_DeepSeek-V4-Flash', isSystem: '1' },
  ],
  [],
)

test.each([
  ['m1', 'deepseek/m1'],
  ['openai/m1', 'openai/m1'],
  ['kimi/m1', 'deepseek/m1'],
  ['m9', 'm9'],
])('the stored choice %s means %s', (code, value) => {
  expect(resolveSelectedModelValue(code, options)).toBe(value)
})

test.each([
  [options, 'v2_DeepSeek-V4-Flash'],
  [options.slice(0, 3), 'glint-x2'],
  [options.slice(0, 2), 'deepseek/m1'],
  [[], ''],
])('a lost choice falls back to an official model first (%#)', (offered, value) => {
  expect(pickFallbackModel(offered)).toBe(value)
})
