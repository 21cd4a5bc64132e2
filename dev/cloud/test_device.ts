import { createHash } from 'node:crypto'
import { APP_SECRET } from '../../src/base/settings.ts'
import type { RunningCloud } from './cloud.ts'
import type { Session } from './control.ts'

export interface Answer {
  code: number
  message: string
  data: any
  sysTime?: number
}

/** A logged-in device that speaks to the cloud as the real clients do; tests use it as the other side. */
export class TestDevice {
  readonly session: Session
  private readonly url: string

  constructor(cloud: RunningCloud, userId: string) {
    this.session = cloud.control.logIn({ userId })
    this.url = cloud.url
  }

  /** A form call below the main base, as in "note/jmq/getNoteDetail". */
  async call(path: string, fields: Record<string, unknown> = {}): Promise<Answer> {
    const signed = signedFields({ userId: this.session.userId, ...fields })
    return this.send(`/tavik-api/${path}`, new URLSearchParams(signed))
  }

  /** A multipart call below the web server's base. */
  async upload(path: string, file: string, fields: Record<string, unknown> = {}): Promise<Answer> {
    const form = new FormData()
    const stamp = { timestamp: Date.now(), appKey: 'gad-tn', nonce: 'n1' }
    const all = { ...stamp, userId: this.session.userId, ...fields, istv: 's', sign: signatureOf(stamp) }
    for (const [name, value] of Object.entries(all)) form.set(name, String(value))
    form.set('file', new Blob([file]), 'content.json')
    return this.send(`/tavik-webserver/${path}?appKey=gad-tn`, form)
  }

  async send(path: string, body: URLSearchParams | FormData): Promise<Answer> {
    const headers = { Authorization: this.session.token, userToken: this.session.userToken }
    const response = await fetch(this.url + path, { method: 'POST', headers, body })
    return (await response.json()) as Answer
  }
}

/** The fields of a form call with everything that signs them. */
export function signedFields(fields: Record<string, unknown>): Record<string, string> {
  const all = { istv: 's', timestamp: Date.now(), appKey: 'gad-tn', nonce: 'n1', ...fields }
  const sent = Object.fromEntries(Object.entries(all).map(([name, value]) => [name, String(value)]))
  return { ...sent, sign: signatureOf(sent) }
}

function signatureOf(fields: Record<string, unknown>): string {
  const names = Object.keys(fields).filter((name) => fields[name] !== '')
  const pairs = names.toSorted((a, b) => (a < b ? -1 : 1)).map((name) => `${name}=${String(fields[name])}`)
  const signed = [...pairs, `secret=${APP_SECRET}`].join('&')
  return createHash('sha256').update(signed).digest('hex').toUpperCase()
}
