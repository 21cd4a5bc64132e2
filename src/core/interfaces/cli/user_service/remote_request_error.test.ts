import { expect, test } from 'vitest'
import {
  createCliRemoteNetworkError,
  createCliRemoteResponseError,
  formatCliRemoteRequestError,
  isCliRemoteServiceCode,
  sanitizeDiagnosticMessage,
} from './remote_request_error.ts'

test.each<[string, string | undefined]>([
  [
    'token: abc，sn=SN-1, 13800001234 见 https://x.example/a?b=c 完',
    'token=[已脱敏]，sn=[已脱敏], [手机号已脱敏] 见 [地址已脱敏] 完',
  ],
  ['{"refreshToken" : "a b","x":1}', '{"refreshToken"=[已脱敏],"x":1}'],
  ['Authorization: Bearer abc; next', 'Authorization=[已脱敏]; next'],
  ["got 'pollKey'='k' and Access_Token=1}", "got 'pollKey'=[已脱敏] and Access_Token=[已脱敏]}"],
  ['138000012345 a13800001234 tokens=3', '138000012345 a13800001234 tokens=3'],
  ['an.na+x@mail.example.org\n\n wrote', '[邮箱已脱敏] wrote'],
  [' \n\u0000 ', undefined],
])('a service message is logged without secrets: %j', (message, logged) => {
  expect(sanitizeDiagnosticMessage(message)).toBe(logged)
})

test('a failed call names what may be known of it', () => {
  const refused = (data: unknown) =>
    createCliRemoteResponseError('/user/x', { response: { status: 200 }, data }, '失败')
  const error = refused({ code: ' 406 ', message: `${'长'.repeat(300)}`, traceId: 'a b' })
  expect(isCliRemoteServiceCode(error, 406)).toBe(true)
  expect(formatCliRemoteRequestError(error)).toBe(
    `endpoint=/user/x，httpStatus=200，serviceCode=406，message=${'长'.repeat(240)}`,
  )
  expect(formatCliRemoteRequestError(refused('<html>'))).toBe('endpoint=/user/x，httpStatus=200，message=失败')
  const broken = new TypeError('fetch failed', { cause: { code: 'ECONNREFUSED' } })
  expect(formatCliRemoteRequestError(createCliRemoteNetworkError('/user/x', broken))).toBe(
    'endpoint=/user/x，networkCode=ECONNREFUSED，message=fetch failed',
  )
})
