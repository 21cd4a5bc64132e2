/** What stored or sent data holds, read as the type that is needed. */
import { fieldsOf } from './is_record.ts'

/** A text as it is; empty for any other value. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

/** The same, but also for ids and codes that some senders write as numbers. */
export const textOrNumberOf = (value: unknown): string => (typeof value === 'number' ? String(value) : textOf(value))

export const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])

/** Undefined for a text that is no JSON, and for none. */
export function parseJson(text: string | undefined): unknown {
  try {
    return text ? JSON.parse(text) : undefined
  } catch {
    return undefined
  }
}

/** A text that is no JSON stays as it is. */
export function parseJsonOrText(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** What came as JSON text or as the object itself; undefined for anything else. */
export const parseJsonOrObject = (value: unknown): unknown =>
  typeof value === 'string' ? parseJson(value) : typeof value === 'object' ? value : undefined

/** The fields of an object that came as itself or as JSON text; none of anything else. */
export const fieldsOfJson = (value: unknown): Readonly<Record<string, unknown>> => fieldsOf(parseJsonOrObject(value))
