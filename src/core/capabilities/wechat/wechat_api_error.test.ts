import { expect, test } from 'vitest'
import { extractWechatApiError, isWechatBindingInvalidError } from './wechat_api_error.ts'

const EXPIRED = '微信通知发送上下文已过期，请先在微信给助手发送一条消息，刷新连接后再试'

test.each([
  ['an empty answer', {}, ''],
  ['a good code', { ret: 0, code: 200 }, ''],
  ['words without a code', { errmsg: 'too many messages' }, 'too many messages'],
  ['a login that has ended', { errcode: -14, errmsg: 'x' }, '微信连接已失效，请重新连接微信后再试'],
  ['an old context', { ret: -2 }, EXPIRED],
  ['an old context by its other name', { retcode: '-2' }, 'retcode=-2'],
  ['several signs', { success: false, ret: 7, code: 500, msg: 'busy' }, 'success=false | ret=7 | code=500 | busy'],
])('%s', (_case, body, error) => expect(extractWechatApiError(body)).toBe(error))

test.each([
  ['HTTP 401: no', true],
  ['errcode = -14', true],
  ['ret=-140', false],
  ['HTTP 500: busy', false],
])('%s tells of a dead binding: %s', (text, isDead) => expect(isWechatBindingInvalidError(text)).toBe(isDead))
