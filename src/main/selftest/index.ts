/** The automation bridge: lets a driver on this computer see and use the program's windows. Off unless asked for. */
import { isDev } from '../../base/env.ts'
import { logger } from '../../base/node/logger.ts'
import { mainContext, type MainService } from '../main_context.ts'
import { runsFromSources } from '../program_files.ts'
import type { Shell } from '../shell/shell.ts'
import type { ShellWindow } from '../shell/window.ts'
import { SelftestBridgeServer } from './bridge_server.ts'
import { installSelftestContextMenuHooks } from './context_menus.ts'
import { getSelftestPathInfo } from './paths.ts'
import { MainSelftestService } from './selftest_service.ts'
import { SelftestWindowRegistry } from './window_registry.ts'

const SELFTEST_ENABLE_ARG = '--enable-selftest-bridge'
const SELFTEST_ENABLE_ENV = 'STRIVO_SELFTEST'

const selftestWindowRegistry = new SelftestWindowRegistry()
let service: MainSelftestService | undefined
let server: SelftestBridgeServer | undefined
let hasToldDisabled = false

/** Many a terminal has NODE_ENV=development for other work; a built program that inherits it must not open up. */
const isDevelopmentRun = isDev && (runsFromSources || process.env.MODE === 'development')

export const isMainSelftestEnabled = (): boolean => isDevelopmentRun || isExplicitSelftestEnabled()

export function isExplicitSelftestEnabled(
  args: readonly string[] = process.argv,
  value = process.env[SELFTEST_ENABLE_ENV] ?? '',
): boolean {
  return args.includes(SELFTEST_ENABLE_ARG) || ['1', 'true'].includes(value) || /^(yes|on)$/i.test(value)
}

/** Starts the bridge with the first call. */
export function initMainSelftest(shell: Shell | undefined = mainContext?.shell): MainSelftestService {
  if (!isMainSelftestEnabled()) {
    logSelftestDisabled()
    throw new Error(
      'main selftest is only available in development mode or with --enable-selftest-bridge / STRIVO_SELFTEST=1',
    )
  }
  if (service) return service
  if (!shell) throw new Error('The shell has not started')
  installSelftestContextMenuHooks(shell)
  const paths = getSelftestPathInfo()
  service = new MainSelftestService(shell, selftestWindowRegistry, paths)
  server = new SelftestBridgeServer(service, paths)
  server.start()
  logger.info('[selftest] main selftest initialized')
  return service
}

export function registerSelftestWindow(name: string, window: ShellWindow): void {
  if (!isMainSelftestEnabled()) return
  initMainSelftest()
  selftestWindowRegistry.register(name, window)
}

export const unregisterSelftestWindow = (windowId: number): void => selftestWindowRegistry.unregister(windowId)

export function stopMainSelftest(): void {
  server?.stop()
  server = undefined
}

export function logSelftestDisabled(): void {
  if (hasToldDisabled) return
  hasToldDisabled = true
  logger.info('[selftest] skipped because runtime is not development and no explicit selftest flag was provided')
}

export const selftestBridge: MainService = {
  register({ shell }) {
    if (isMainSelftestEnabled()) initMainSelftest(shell)
  },
  stop: stopMainSelftest,
}
