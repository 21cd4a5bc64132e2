import { spawn } from 'node:child_process'
import { isHar, isMas } from '../base/env.ts'
import { appEvent } from '../base/event/app_event.ts'
import { getLanguage } from '../base/locales/lang.ts'
import { appFolders } from '../base/node/app_folders.ts'
import { compileHttpClientOnce } from '../base/node/core_node_options.ts'
import { logger } from '../base/node/logger.ts'
import { tryStep } from '../base/node/steps.ts'
import { findStrivoLinkInArgs } from '../base/strivo_links.ts'
import { type MainContext, type MainService, type QuitAnswer, mainReady, provideContext } from './main_context.ts'
import { installFolder } from './program_files.ts'
import { isFirstInstance } from './shell/instance.ts'
import { UNSEEN_CONSOLE } from './shell/programs.ts'
import { setDevToolsEnable } from './windows/shortcuts.ts'
import { startShell } from './lifecycle/start_shell.ts'

/** Longer than the last save and the end of a core take, which have limits of their own. */
const STEP_MS = 30_000

/** Whatever the browser does not need to start, which takes longest of all: it loads meanwhile. */
const loadSubjects = () => import('./subjects.ts')

const args = process.argv.slice(2)
let context: MainContext | undefined
let isQuitting = false
let isAsking = false
let stopAsking = (): void => undefined
let isBySignal = false
let nextArgs: readonly string[] | undefined
/** Of a start that came while the program was about to end. */
let argsMeanwhile: readonly string[] | undefined
/** A notice of why it ends, on its way to the desktop. */
let told: Promise<void> | undefined
/** Those that have begun, or are about to. */
let services: readonly MainService[] = []

/** Starts the desktop program, or hands this command line to the one that runs already and ends. */
export async function startProgram(): Promise<void> {
  try {
    await startInOrder()
  } catch (error) {
    // an end that was asked for meanwhile has taken the browser away; it finishes by itself
    if (!isQuitting) throw error
    logger.info('[program] the start was cut short by the end', error)
  }
}

async function startInOrder(): Promise<void> {
  const folders = appFolders()
  const isFirst = isMas || (await isFirstInstance(folders.cacheRoot, onSecondStart))
  if (!isFirst || args.includes('--quit')) process.exit(0)
  // a start at login or by a link begins anywhere, and on Windows the pages look here for the version
  process.chdir(installFolder())
  // a closed terminal hangs up
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.once(signal, quitUnasked)
  setDevToolsEnable(args.includes('--debug_zevavuz') || isHar)
  getLanguage({ getLocale: () => navigator.language })

  const launched = Promise.withResolvers<void>()
  const starting = startShell(folders, args, launched.resolve)
  await Promise.race([launched.promise, starting])
  const { MAIN_SERVICES, initWindows, registerStrivoProtocolClient, showMain, ...subjects } = await loadSubjects()
  services = MAIN_SERVICES
  subjects.prepareRelay()
  // the core starts while the browser does, and may well be the first to answer
  subjects.followCore()
  const windows = initWindows()
  subjects.keepComputerAwake()
  const shell = await starting
  compileHttpClientOnce()
  context = {
    shell,
    folders,
    args,
    get isQuitting() {
      return isQuitting
    },
    quit,
    restart(next) {
      nextArgs = next
      quit()
    },
  }
  shell.on('window-all-closed', quit)
  shell.on('activate', () => void showMain())
  shell.on('browser-gone', () => {
    // a signal to the whole program reaches the browser as well
    if (isQuitting) return
    logger.error('[program] the browser has ended')
    process.exitCode = 1
    told = subjects.reportExit('显示窗口的浏览器意外结束，墨笺笔记已退出，请重新启动。')
    // a question that was open has gone with it
    quitUnasked()
  })
  for (const service of services) await service.register(context)
  provideContext(context)
  await windows

  void registerStrivoProtocolClient()
  const link = findStrivoLinkInArgs(args)
  if (link) subjects.handleExternalStrivoLink(link)
  logger.system()
}

function onSecondStart(argv: readonly string[]): void {
  if (argv.slice(1).includes('--quit')) {
    nextArgs = undefined
    argsMeanwhile = undefined
    return quit()
  }
  // whoever starts it while it ends wants it back
  if (isQuitting || isAsking) argsMeanwhile = argv.slice(2)
  if (isQuitting) return
  setDevToolsEnable(argv.includes('--debug_zevavuz'))
  const link = findStrivoLinkInArgs(argv)
  // an impatient double click comes while the first windows are still being made
  void Promise.all([loadSubjects(), mainReady]).then(([{ handleExternalStrivoLink, showMain }]) => {
    if (!isQuitting && (!link || !handleExternalStrivoLink(link))) showMain()
  })
}

function quit(): void {
  if (isQuitting || isAsking) return
  endInOrder().catch((error: unknown) => {
    logger.error('[program] the end was not in order', error)
    process.exit(1)
  })
}

function quitUnasked(): void {
  isBySignal = true
  if (isAsking) stopAsking()
  else quit()
}

async function endInOrder(): Promise<void> {
  isAsking = true
  // when the system ends the session, nobody answers a question any more
  const signal = new Promise<true>((resolve) => (stopAsking = () => resolve(true)))
  const mayQuit = await Promise.race([everyServiceAgrees(), signal])
  isAsking = false
  if (!mayQuit) {
    nextArgs = undefined
    argsMeanwhile = undefined
    appEvent.emit('quit-refused')
    return
  }
  isQuitting = true
  for (const service of services) await inOrder(() => service.beforeEnd?.())
  // the windows vanish at once, while the core still writes its last changes
  await Promise.all([inOrder(() => context?.shell.quit()), stopServices(), inOrder(() => told)])
  const next = argsMeanwhile ?? nextArgs
  if (next) {
    const [, script = ''] = process.argv
    const command = [process.execPath, script, ...next]
    // on Windows it would be without a console, so that each of its own processes opened one
    const [program = '', ...rest] = process.platform === 'win32' ? [...UNSEEN_CONSOLE, ...command] : command
    spawn(program, rest, { detached: true, stdio: 'inherit' }).unref()
  }
  process.exit()
}

async function everyServiceAgrees(): Promise<boolean> {
  for (const service of services) {
    const answer = await answerOf(service)
    if (answer === false) return false
    // a start meanwhile has only brought the question to the front
    if (answer === 'confirmed') argsMeanwhile = undefined
  }
  return true
}

/** One that cannot ask does not keep the program from ending. */
async function answerOf(service: MainService): Promise<QuitAnswer | undefined> {
  try {
    return await service.mayQuit?.({ isBySignal })
  } catch (error) {
    logger.error('[program] a service could not be asked', error)
    return undefined
  }
}

async function stopServices(): Promise<void> {
  for (const service of services) await inOrder(() => service.stop?.())
}

const inOrder = (work: () => unknown) => tryStep('[program] a part did not end in order:', work, STEP_MS)
