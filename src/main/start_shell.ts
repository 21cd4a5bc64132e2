import { join } from 'node:path'
import type { AppFolders } from '../base/node/app_folders.ts'
import { logger } from '../base/node/logger.ts'
import { getScaleFromArgs, scaleThatFits } from './display_scale.ts'
import { pagesFolder } from './program_files.ts'
import { Shell } from './shell/shell.ts'

/** Starts the browser, at a scale at which the main window fits on the screen. */
export async function startShell({ cacheRoot }: AppFolders, args: readonly string[]): Promise<Shell> {
  const start = (scale: number | undefined) =>
    Shell.start({
      profile: join(cacheRoot, 'browser'),
      pages: pagesFolder,
      headless: process.env.STRIVO_HEADLESS === '1',
      flags: scale ? [`--force-device-scale-factor=${scale}`] : [],
      onFault: (what, error) => logger.error(`[shell] ${what}`, error),
    })
  const forced = getScaleFromArgs(args)
  if (forced) logger.info(`[显示缩放] 应用缩放参数: ${forced}`)
  const shell = await start(forced)
  const scale = forced ? undefined : scaleThatFits(await shell.display())
  if (!scale) return shell
  // the browser takes a scale only when it starts
  await shell.quit()
  return start(scale)
}
