import { createHash } from 'node:crypto'
import { APP_SECRET, CLI_APP_SECRET, WS_API_KEY, WS_API_SECRET } from '../../../src/base/settings.ts'

export type SignedForm = 'post' | 'get' | 'multipart'

/**
 * Whether `sign` fits the fields. The secret belongs to the login's scope: the command-line tool signs with its own
 * secret also where a call names the desktop's `appKey`. Neither the age of `timestamp` nor a repeated `nonce`
 * counts: clients shift the one by their time zone and keep the other when they send a call again.
 */
export function isSignedWell(fields: URLSearchParams, form: SignedForm): boolean {
  const sign = fields.get('sign')
  const secrets = {
    'gad-tn': [APP_SECRET, CLI_APP_SECRET],
    'jmq-cli': [CLI_APP_SECRET],
    [WS_API_KEY]: [WS_API_SECRET],
  }[fields.get('appKey') ?? '']
  return !!sign && !!secrets?.some((secret) => signatureOf(fields, form, secret) === sign)
}

function signatureOf(fields: URLSearchParams, form: SignedForm, secret: string): string {
  const names =
    form === 'multipart' ? ['appKey', 'nonce', 'timestamp'] : [...new Set(fields.keys())].toSorted(byCodeUnit)
  const pairs = names.flatMap((name) => {
    const values = fields.getAll(name)
    if (name === 'sign' || name === 'secret' || values.join('') === '') return []
    if (form !== 'get') return [`${name}=${values.join(',')}`]
    return values.map((value) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`)
  })
  const signed = [...pairs, `secret=${secret}`].join('&')
  return createHash('sha256').update(signed).digest('hex').toUpperCase()
}

const byCodeUnit = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)
