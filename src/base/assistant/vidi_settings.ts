import { fieldsOfJson } from '../read_values.ts'

/** The user's profile for the assistant, kept in the account. */
export interface VidiSettings {
  readonly name: string
  readonly userInfo: string
  readonly howToAnswer: string
}

/** From the `data` of `getVidiSettings`: the profile, wrapped or bare, as a record or as JSON text. */
export function readVidiSettings(data: unknown): VidiSettings {
  const outer = fieldsOfJson(data)
  const { name, userInfo, howToAnswer } = fieldsOfJson(outer.vidiSettings ?? outer.vidi_settings ?? outer)
  return { name: cut(name, 120), userInfo: cut(userInfo, 1200), howToAnswer: cut(howToAnswer, 1200) }
}

const cut = (value: unknown, limit: number): string => (typeof value === 'string' ? value.trim().slice(0, limit) : '')
