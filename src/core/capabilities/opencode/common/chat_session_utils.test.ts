import { expect, test } from 'vitest'
import { extractPossibleErrorMessages, normalizeProviderErrorMessage } from './chat_session_utils.ts'

const FULL = '当前任务执行过程中上下文已超过模型输入上限。建议拆分任务，并在新的会话中继续。\n原始错误：'
const WRONG_KEY = '模型鉴权失败：API Key 无效或已过期，请在「设置-模型」中更新令牌后重试。原始错误：'

test.each([
  ['', '溪溪没有完成这次回答，请重试'],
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
  ['Too Many Requests', expect.stringMatching(/^请求太频繁.*\n原始错误：Too Many Requests$/)],
  ['Connection reset by server', '模型服务中断了连接。请重试。\n原始错误：Connection reset by server'],
  ['Type validation failed: Value: {"choices":7}.', '模型服务传来的内容有一段无法读取，请重试。'],
  [
    "The response was blocked by the provider's content filter",
    "模型服务认为内容不合适，没有回答。请换一种说法，或换一个模型。\n原始错误：The response was blocked by the provider's content filter",
  ],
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
