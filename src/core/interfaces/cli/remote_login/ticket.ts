/** Checks of what the user service says during a remote login. The texts go to the log. */
import { isRecord } from '../../../../base/is_record.ts'

/** The service's answer to a request for a link. */
export interface CliLoginTicket {
  /** For asking how the login went. */
  readonly pollKey: string
  readonly sn: string
  /** In ms since 1970. */
  readonly expireAt: number
  readonly url: string
}

const TICKET_FIELDS = ['pollKey', 'sn', 'expireAt', 'url'] as const
const SESSION_FIELDS = ['sn', 'userToken', 'refreshToken', 'token'] as const

export function readTicket(answer: object, now: number): CliLoginTicket | { readonly failure: string } {
  const { pollKey, sn, url, expireAt } = answer as Record<string, unknown>
  if (!isFilled(pollKey)) return { failure: 'pollKey 为空或类型错误' }
  if (!isFilled(sn)) return { failure: 'sn 为空或类型错误' }
  if (!isFilled(url)) return { failure: 'url 为空或类型错误' }
  if (typeof expireAt !== 'number' || !Number.isFinite(expireAt)) return { failure: 'expireAt 类型错误或不是有限数值' }
  return expireAt > now ? { pollKey, sn, url, expireAt } : { failure: 'expireAt 已过期' }
}

/** The types of a ticket's fields, which may be logged where their values may not. */
export const ticketFieldTypes = (answer: object): string =>
  TICKET_FIELDS.map((name) => `${name}=${typeName((answer as Record<string, unknown>)[name])}`).join('，')

export function getLoginResultValidationFailure(answer: unknown): string | undefined {
  if (!isRecord(answer)) return '响应不是对象'
  if (!Number.isInteger(answer['status'])) return 'status 类型错误'
  return notAText(answer, 'userId')
}

export function getStatusValidationFailure(answer: unknown): string | undefined {
  if (!isRecord(answer)) return '响应不是对象'
  if (typeof answer['userChange'] !== 'boolean') return 'userChange 类型错误'
  return notAText(answer, 'loginUserId')
}

export const isFilled = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

function notAText(answer: Readonly<Record<string, unknown>>, user: string): string | undefined {
  const wrong = [user, ...SESSION_FIELDS].find(
    (name) => answer[name] !== undefined && answer[name] !== null && typeof answer[name] !== 'string',
  )
  return wrong && `${wrong} 类型错误`
}

const typeName = (value: unknown): string => (value === null ? 'null' : Array.isArray(value) ? 'array' : typeof value)
