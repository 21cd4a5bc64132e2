import type { UserRecord } from '../../base/bridge_types.ts'

export function displayName({ detail }: Partial<UserRecord>): string {
  const userName = detail?.['userName']
  return (typeof userName === 'string' && userName) || detail?.loginMobile || ''
}

/** A phone number without its middle. */
export function maskedAccount({ detail }: Partial<UserRecord>): string {
  const { loginMobile = '' } = detail ?? {}
  return `${loginMobile.slice(0, 3)}****${loginMobile.slice(7)}`
}
