/** Where this copy looks for newer versions of itself. */
import config from '../../base/config.ts'
import * as env from '../../base/env.ts'
import { runsFromSources } from '../program_files.ts'

export function getRuntimeChannel({ isMac, isWin7 }: Pick<typeof env, 'isMac' | 'isWin7'> = env, arch = process.arch) {
  if (isMac) return 'mac/stable'
  if (isWin7) return 'win/win7'
  return arch === 'ia32' ? 'win/ia32' : 'win/stable'
}

/** Empty when the address is only known to the settings that are packaged with the program. */
export const getUpdaterBaseUrl = (): string => config.URL_UPDATE.updater_base_url.trim()

export function joinUrl(first: string, ...parts: readonly string[]): string {
  return [first.replace(/\/+$/, ''), ...parts.map(trimSlashes)].filter(Boolean).join('/')
}

export const trimSlashes = (text: string): string => text.replace(/^\/+|\/+$/g, '')

/** Only an installed program replaces itself, and only where an installer of its own can run. */
export function shouldEnableSilentUpdater(isPackaged = !runsFromSources, flags: typeof env = env): boolean {
  const { isMas, isHar, isUpdaterOff, isMac, isWin } = flags
  return !isMas && !isHar && !isUpdaterOff && (isMac || isWin) && isPackaged
}
