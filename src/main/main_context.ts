/** What the parts of the main process share. The browser starts beside the core, so whoever opens a window waits. */
import type { AppFolders } from '../base/node/app_folders.ts'
import type { Shell } from './shell/shell.ts'

export interface MainContext {
  readonly shell: Shell
  readonly folders: AppFolders
  /** The command line after the program's own file. */
  readonly args: readonly string[]
  readonly isQuitting: boolean
  /** Ends the program in order, unless a service refuses. */
  quit(): void
  /** Ends it, then starts it again with this command line. */
  restart(args: readonly string[]): void
}

const ready = Promise.withResolvers<MainContext>()

/** Fulfilled when the shell stands and every channel has its handler. */
export const mainReady: Promise<MainContext> = ready.promise

/** Undefined until then. */
export let mainContext: MainContext | undefined

export function provideContext(context: MainContext): void {
  mainContext = context
  ready.resolve(context)
}

export type QuitAnswer = boolean | 'confirmed'

/** One subject of the main process, listed in services.ts. */
export interface MainService {
  /** Called once, when the shell stands and before the first window opens: registers channels and listeners. */
  register(context: MainContext): void | Promise<void>
  /**
   * Asked at each request to quit; false keeps the program running, and "confirmed" is what the user has answered.
   * After a signal nobody may be there to ask.
   */
  mayQuit?(request: { readonly isBySignal: boolean }): QuitAnswer | Promise<QuitAnswer>
  /** The program is about to end; windows and core are still there, and wait for it. */
  beforeEnd?(): Promise<void>
  /** Ends what it has started. The program waits for it. */
  stop?(): void | Promise<void>
}
