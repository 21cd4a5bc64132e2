/** Small settings of the program on this machine, each a word in a file of its own. */
import { mkdir, readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { appFolders } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import { writeWholeFile } from '../../base/node/whole_file.ts'
import type { ThemeChoice } from '../../base/page_records.ts'

const file = (name: string) => join(appFolders().cacheRoot, name)

export const loadThemeInfo = (): Promise<ThemeChoice> => load('theme_info', ['light', 'dark', 'system'])

export function saveThemeInfo(theme: ThemeChoice): Promise<void> {
  logger.info('theme_info path', file('theme_info'))
  return save('theme_info', theme)
}

/** "1": a full sync also fetches attachments. The core reads this file too. */
export const loadAutoloadInfo = (): Promise<'0' | '1'> => load('autoload_info', ['0', '1'])

export function saveAutoloadInfo(flag: '0' | '1'): Promise<void> {
  logger.info('autoload_info path', file('autoload_info'))
  return save('autoload_info', flag)
}

/** The first choice holds when there is no file, or one with anything else in it. */
async function load<T extends string>(name: string, choices: readonly [T, ...T[]]): Promise<T> {
  const text = await readFile(file(name), 'utf8').catch(() => '')
  return choices.find((choice) => choice === text) ?? choices[0]
}

async function save(name: string, text: string): Promise<void> {
  await mkdir(dirname(file(name)), { recursive: true })
  await writeWholeFile(file(name), text)
}
