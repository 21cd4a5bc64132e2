import { homedir } from 'node:os'
import { join } from 'node:path'

/** One folder for client and daemon. */
export const resolveCliLogDirectory = (env = process.env, home = homedir()): string =>
  join(env.APPDATA || env.HOME || home, 'strivo', 'cli', 'log')
