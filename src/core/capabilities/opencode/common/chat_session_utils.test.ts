import { expect, test } from 'vitest'
import { extractPossibleErrorMessages, normalizeProviderErrorMessage } from './chat_session_utils.ts'

const FULL = '当前任务执行过程中上下文已超过模型输入上限。建议拆分任务，并在新的会话中继续。\n原始错误：'
const WRONG_KEY = '模型鉴权失败：API Key 无效或已过期，请在「设置-模型」中更新令牌后重试。原始错误：'

test.each([
  ['', 'OpenCode 会话执行失败'],
  ['Expected "id" to be a string', expect.stringMatching(/^模型协议配置可能与当前服务不匹配/)],
  ['<html><title>502 Bad Gateway</title>', '模型服务网关异常，请稍后重试。'],
  ['504 Gateway Time-out', '模型服务响应超时，请稍后重试。'],
  ['503 Service Unavailable', '模型服务暂时不可用，请稍后重试。'],
  ['<body class="login">401', '模型服务暂时异常，请稍后重试。'],
  ['{"code":1001,"msg":"额度已用完"}', '额度已用完'],
  ['Bad. Value: {"status":"2","data":{"message":"\\"} 输入过长"}}. Error: {}', `${FULL}"} 输入过长`],
  ['401 context_length_exceeded', `${FULL}401 context_length_exceeded`],
  ['Incorrect API key provided', `${WRONG_KEY}Incorrect API key provided`],
  ['order 14012 failed', 'order 14012 failed'],
  ['max_tokens must be less than or equal to 512', 'max_tokens must be less than or equal to 512'],
  ['Type validation failed: Value: {"choices":7}.', 'Type validation failed: Value: {"choices":7}.'],
])('%j reads well, also after a second pass', (raw, message) => {
  const once = normalizeProviderErrorMessage(raw)
  expect(once).toEqual(message)
  expect(normalizeProviderErrorMessage(once)).toBe(once)
})

test.each([
  [undefined, []],
  [{ data: { responseBody: '乙', error: { message: '甲' } }, cause: new Error('丙') }, ['甲', '乙', '丙']],
  [{ name: 'Unknown' }, ['{"name":"Unknown"}']],
])('the texts in %j', (failure, texts) => {
  expect(extractPossibleErrorMessages(failure)).toEqual(texts)
})
