import { isRecord } from '../../../src/base/is_record.ts'
import type { Login } from '../account/accounts.ts'

/** One request after its checks: what a handler may rely on. */
export interface Call {
  readonly method: string
  /** The decoded fields of the form, the query or the multipart body; a repeated field is joined by commas. */
  readonly fields: Readonly<Record<string, string>>
  /** The part named "file" of a multipart body. */
  readonly file: string | undefined
  /** Whose login it is. Only routes marked `beforeLogin` run without one. */
  readonly login: Login | undefined
  readonly userId: string
  /** The cloud's own address as the caller sees it, for addresses in answers. */
  readonly origin: string
  /** Members of the answer beside `code` and `data`, such as `sysTime`. */
  readonly beside: Record<string, unknown>
}

export interface Route {
  readonly handle: (call: Call) => unknown
  /** Works with an access token alone. */
  readonly beforeLogin?: boolean
  /** Works with nothing at all: no token, no signature. */
  readonly open?: boolean
  /** `userId` may name somebody else than the caller. */
  readonly anyUser?: boolean
  /** Belongs to another service: with a signature and an envelope of its own. */
  readonly bare?: boolean
}

/** Handlers by the path below the server's root. */
export type Routes = Record<string, Route | Route['handle']>

/** The answer to a request that the cloud turns down; anything else that is thrown is a bug of the cloud. */
export class Refusal extends Error {
  readonly code: number
  readonly data: unknown

  constructor(code: number, message: string, data?: unknown) {
    super(message)
    this.code = code
    this.data = data
  }
}

/** A field's whole number; `otherwise` when it is missing, empty or no number. */
export function numberField(call: Call, name: string, otherwise = 0): number {
  const text = call.fields[name]
  const value = text ? Number(text) : NaN
  return Number.isFinite(value) ? Math.trunc(value) : otherwise
}

export function textField(call: Call, name: string, otherwise = ''): string {
  return call.fields[name] ?? otherwise
}

export type Json = Record<string, unknown>

/** A field that holds a JSON list of records. */
export function listField(call: Call, name: string): Json[] {
  const value = parse(call.fields[name] || '[]', name)
  if (!Array.isArray(value)) throw new Refusal(400, `${name}应为列表`)
  return value.map((item: unknown) => record(item, name))
}

/** A field that holds one JSON record. */
export function recordField(call: Call, name: string): Json {
  return record(parse(call.fields[name] || '{}', name), name)
}

/** A record's member as text, number or flag, whatever type the client sent it in. */
export const text = (from: Json, name: string, otherwise = ''): string => {
  const value = from[name]
  return typeof value === 'string' || typeof value === 'number' ? String(value) : otherwise
}
export const number = (from: Json, name: string, otherwise = 0): number => {
  const value = from[name]
  const asNumber = value === '' || value === null || value === undefined ? NaN : Number(value)
  return Number.isFinite(asNumber) ? asNumber : otherwise
}

function parse(value: string, name: string): unknown {
  try {
    return JSON.parse(value)
  } catch {
    throw new Refusal(400, `${name}不是有效的JSON`)
  }
}

function record(value: unknown, name: string): Json {
  if (!isRecord(value)) throw new Refusal(400, `${name}应为对象`)
  return value
}

const SIGNING = new Set(['istv', 'timestamp', 'appKey', 'nonce', 'sign'])

/**
 * The record that a form carried, its members in their own types again: a form knows only text, and clients store
 * what comes back. An empty number or flag counts as absent.
 */
export function formRecord(call: Call, types: { numbers: readonly string[]; flags?: readonly string[] }): Json {
  const entries = Object.entries(call.fields).flatMap(([name, value]): [string, unknown][] => {
    if (SIGNING.has(name)) return []
    if (types.numbers.includes(name)) return value && Number.isFinite(Number(value)) ? [[name, Number(value)]] : []
    if (types.flags?.includes(name)) return value ? [[name, value === 'true' || value === '1']] : []
    return [[name, value]]
  })
  return Object.fromEntries(entries)
}

/** Only the named members. */
export function pick(from: Json, names: readonly string[]): Json {
  return Object.fromEntries(names.filter((name) => from[name] !== undefined).map((name) => [name, from[name]]))
}
