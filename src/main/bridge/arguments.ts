/** What pages send is checked before it names a file or an address. */
import { isRecord } from '../../base/is_record.ts'

export function text(value: unknown): string {
  if (typeof value === 'string') return value
  throw new TypeError(`expected a text, not ${typeof value}`)
}

export function texts(value: unknown): string[] {
  if (Array.isArray(value)) return value.map(text)
  throw new TypeError('expected a list of texts')
}

export function textOrBytes(value: unknown): string | Uint8Array {
  return value instanceof Uint8Array ? value : text(value)
}

export function record(value: unknown): Record<string, unknown> {
  if (isRecord(value)) return value
  throw new TypeError('expected a record')
}
