import { homedir } from 'node:os'
import { join } from 'node:path'

/** Client and daemon write the same files there. */
export const resolveCliLogDirectory = (env = process.env, home = homedir()): string =>
  join(env.APPDATA || env.HOME || home, 'strivo', 'cli', 'log')
