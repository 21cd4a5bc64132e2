/**
 * In `settings.json`, `accounts` holds what belongs to one user, by user id: the providers with their keys (`models`),
 * the chosen model (`agents`) and the memory switch (`memory`). The other sections hold for everybody on this computer.
 */
import { fieldsOf } from '../../../../base/is_record.ts'

/** People edit the file, so every section is `unknown` until it is read. */
export type OpenVidiConfig = Readonly<Record<string, unknown>>

/** The settings as they are for this user. */
export function settingsOfAccount(stored: OpenVidiConfig, userId: string): OpenVidiConfig {
  const { accounts, ...shared } = stored
  return { ...shared, ...fieldsOf(fieldsOf(accounts)[userId]) }
}

/** What to store when this user's settings have become `config`. */
export function withSettingsOfAccount(stored: OpenVidiConfig, userId: string, config: OpenVidiConfig): OpenVidiConfig {
  const { models, agents, memory, ...shared } = config
  return { ...shared, accounts: { ...fieldsOf(stored.accounts), [userId]: { models, agents, memory } } }
}
