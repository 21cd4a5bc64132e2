import { testMobileRules, testPasswordRules } from '../../../base/utils/validate.ts'

export type FieldName = 'account' | 'code' | 'password'
export type Fields = Readonly<Record<FieldName, string>>

const RULES: Readonly<Record<FieldName, readonly [isGood: (text: string) => boolean, failure: string]>> = {
  account: [testMobileRules, '请输入正确的手机号'],
  code: [(text) => text !== '', '请输入验证码'],
  password: [testPasswordRules, '请输入6-16位正确密码'],
}

/** What is wrong with the first bad one of these fields; "" when all are good. */
export function faultOf(fields: Fields, names: readonly FieldName[]): string {
  const bad = names.find((name) => !RULES[name][0](fields[name]))
  return bad ? RULES[bad][1] : ''
}
