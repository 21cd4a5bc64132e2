import { join } from 'node:path'
import { isHar, isLinux, isWin } from '../../base/env.ts'
import type { AppFolders } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import { getScaleFromArgs, scaleThatFits } from '../settings/display_scale.ts'
import { iconFile, pagesFolder } from '../program_files.ts'
import { launchBrowser } from '../shell/launch.ts'
import type { Shell } from '../shell/shell.ts'

/** Graphics drivers of these systems cannot be relied on, so everything is drawn by the processor. */
const WITHOUT_GPU = [
  '--disable-gpu',
  '--disable-software-rasterizer',
  '--disable-gpu-compositing',
  '--disable-gpu-rasterization',
  '--disable-gpu-sandbox',
]
const ON_LINUX = [
  '--disable-dev-shm-usage',
  // one process less to wait for; here it would have no sandbox of its own either
  '--enable-features=NetworkServiceInProcess2',
]
const ENGINE_SWITCHES = [...(isWin || isHar ? WITHOUT_GPU : []), ...(isLinux ? ON_LINUX : [])]

/** Starts the browser, at a scale at which the main window fits on the screen; `onLaunch` hears when its process runs. */
export async function startShell(
  { cacheRoot }: AppFolders,
  args: readonly string[],
  onLaunch: () => void,
): Promise<Shell> {
  const start = async (scale: number | undefined) => {
    const options = {
      profile: join(cacheRoot, 'browser'),
      headless: process.env.STRIVO_HEADLESS === '1',
      flags: [...ENGINE_SWITCHES, ...(scale ? [`--force-device-scale-factor=${scale}`] : [])],
      crashDumps: join(cacheRoot, 'log', 'crash'),
    }
    const launched = await launchBrowser(options)
    onLaunch()
    const [shell, { PAGE_POLICIES }] = await Promise.all([
      import('../shell/shell.ts'),
      import('../windows/page_policies.ts'),
    ])
    return shell.Shell.start({
      ...options,
      launched,
      pages: pagesFolder,
      policies: PAGE_POLICIES,
      icon: iconFile(),
      onFault: (what, error) => logger.error(`[shell] ${what}`, error),
    })
  }
  const forced = getScaleFromArgs(args)
  if (forced) logger.info(`[显示缩放] 应用缩放参数: ${forced}`)
  const shell = await start(forced)
  const scale = forced ? undefined : scaleThatFits(await shell.display())
  if (!scale) return shell
  // the browser takes a scale only when it starts
  logger.info(`[显示缩放] 自动重启应用以应用缩放 ${scale.toFixed(3)}`)
  await shell.quit()
  return start(scale)
}
