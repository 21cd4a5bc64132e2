import { isMobilePhone } from '../../account/phone.ts'

export type FieldName = 'account' | 'code' | 'password'
export type Fields = Readonly<Record<FieldName, string>>

export const isPassword = (text: string): boolean => text.length >= 6 && text.length <= 16

const RULES: Readonly<Record<FieldName, readonly [isGood: (text: string) => boolean, failure: string]>> = {
  account: [isMobilePhone, '请输入正确的手机号'],
  code: [(text) => text !== '', '请输入验证码'],
  password: [isPassword, '请输入6-16位正确密码'],
}

/** What is wrong with the first bad one of these fields; "" when all are good. */
export function faultOf(fields: Fields, names: readonly FieldName[]): string {
  const bad = names.find((name) => !RULES[name][0](fields[name]))
  return bad ? RULES[bad][1] : ''
}
