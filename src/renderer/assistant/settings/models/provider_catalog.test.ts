import { expect, test } from 'vitest'
import { buildProviderKeys } from '../../models/provider_keys.ts'
import { buildProviderCards, deriveProviderNameFromUrl, describeModelProbeError } from './provider_catalog.ts'

test('the account completes what the core knows of a provider, and hidden ones stay hidden', () => {
  const stored = { name: '旧名', npm: '@ai-sdk/openai', options: { baseURL: 'http://old', apiKey: '' }, models: {} }
  const cards = buildProviderCards(
    { imodel: stored, openai: stored, press: stored, mine: stored },
    buildProviderKeys([
      { id: 3, supplierId: 'press', name: '社里的模型', baseUrl: 'http://new', protocol: 'claude' },
      { id: 4, supplierId: 'kimi', apiKey: 'sk' },
    ]),
  )
  expect(cards.map(({ id, configured }) => id + (configured ? '+' : ''))).toEqual([
    'glint',
    'deepseek',
    'kimi+',
    'minimax',
    'volcengine',
    'press+',
    'mine+',
  ])
  expect(cards.find(({ id }) => id === 'press')).toMatchObject({
    name: '社里的模型',
    npm: '@ai-sdk/anthropic',
    baseURL: 'http://new',
    recordId: '3',
  })
})

test.each([
  ['https://api.deepseek.com/v1', 'deepseek'],
  ['www.models.press.com.cn', 'press'],
  ['http://192.168.1.5:8000/v1', '192.168.1.5'],
  ['http://localhost:11434/v1', 'localhost'],
  ['http://', ''],
])('the address %s belongs to "%s"', (address, name) => {
  expect(deriveProviderNameFromUrl(address)).toBe(name)
})

test.each([
  ['Connection timeout. Please check Base URL accessibility.', '无法连接到该 Base URL'],
  ['Request failed (404)', '未找到模型拉取接口'],
  ['invalid api key', 'API Key 校验失败'],
  ['HTTP 401', 'HTTP 401'],
  ['Failed to parse URL from models/models', 'Base URL 格式不正确'],
  ['<html><h1>502 Bad Gateway</h1></html>', '拉取模型失败'],
  ['', '拉取模型失败'],
])('the refusal "%s" reads "%s…"', (message, start) => {
  expect(describeModelProbeError(message).startsWith(start)).toBe(true)
})
