import { shouldDisableOpenModelServiceFromArgs } from '../base/node/open_model_config.ts'
import { tryStep } from '../base/node/steps.ts'
import { LOG_INF } from './platform/logging/core_log.ts'

/** One thing to bring to an end. */
interface ShutdownStep {
  /** Gives what ends it. A module that cannot be loaded fails only its own step. */
  readonly load: () => Promise<() => unknown>
  /** Logged with the error. */
  readonly failure: string
}

/** In this order. A new subject adds its line here. */
const SHUTDOWN_STEPS: readonly ShutdownStep[] = [
  {
    load: async () => (await import('./capabilities/wechat/remote_control_service.ts')).shutdownWechatRuntimeDaemon,
    failure: 'shutdown wechat runtime daemon failed:',
  },
  {
    load: async () => {
      const { getAutomationTaskService } = await import('./capabilities/automation/automation_task_service.ts')
      return () => getAutomationTaskService().stop()
    },
    failure: '[core] the timetable of the assistant goes on',
  },
  {
    load: async () => (await import('./interfaces/ipc/export_events.ts')).endExports,
    failure: '[core] an export was broken off',
  },
  {
    load: async () => (await import('./domains/note/history/runtime.ts')).releaseNoteHistoryRuntime,
    failure: 'release note history runtime failed:',
  },
  {
    load: async () => (await import('./platform/dao/stored_state.ts')).flushStores,
    failure: '[core] the last changes could not be written',
  },
  {
    load: async () => (await import('./platform/dao/journaled_file.ts')).mergeJournals,
    failure: '[core] some files still need their journals',
  },
  {
    // Waited for, since a server that has to be forced needs longer than the core would stay.
    load: async () => (await import('./capabilities/opencode/assistant_stop.ts')).shutdownOpencodeRuntime,
    failure: 'shutdown opencode runtime failed:',
  },
  {
    load: async () => {
      if (shouldDisableOpenModelServiceFromArgs()) return () => undefined
      const { OpenModelNoteIndexRuntime } = await import('./open_model/note/search/runtime.ts')
      return () => OpenModelNoteIndexRuntime.getInstance().stop()
    },
    failure: '[core] the note index could not be closed',
  },
]

const CORE_PROCESS_SHUTDOWN_EXIT_DELAY_MS = 1700
/** For all steps together: with the delay, a core has gone before its successor, which waits for 10 s, gives up. */
const STEPS_LIMIT_MS = 8000

const PROGRAM_STEPS: readonly ShutdownStep[] = [
  ...SHUTDOWN_STEPS,
  {
    // Ending the program is leaving the open note. All is stored by now: what does not go up waits for the next start.
    load: async () => (await import('./domains/sync/send_waiting_notes.ts')).sendLastNotes,
    failure: '[core] the last changes did not reach the cloud',
  },
]

let coreProcessShuttingDown = false

/** Ends the core in order, at most once; answers a signal as well as the loss of the message pipe. */
export async function handleCoreProcessShutdown(signal: string, steps = PROGRAM_STEPS): Promise<void> {
  if (coreProcessShuttingDown) return
  coreProcessShuttingDown = true
  LOG_INF('[core] process shutdown signal received', { signal })
  await runShutdownSteps(steps)
  setTimeout(() => process.exit(0), CORE_PROCESS_SHUTDOWN_EXIT_DELAY_MS)
}

/**
 * Once the core runs: an update may replace the program's files meanwhile, and the end needs those that belong to this
 * core. Most are in use by then, so this costs next to nothing.
 */
export async function loadShutdownSteps(): Promise<void> {
  // what fails now is logged when its turn comes
  await Promise.allSettled(PROGRAM_STEPS.map(({ load }) => load()))
}

/** For a process that ends by itself, such as the command-line daemon. */
export const endCoreServices = (): Promise<void> => runShutdownSteps(SHUTDOWN_STEPS)

/** One that hangs keeps the next one waiting for half of the time that is left, and may end until that is over. */
export async function runShutdownSteps(steps: readonly ShutdownStep[], limitMs = STEPS_LIMIT_MS): Promise<void> {
  const end = performance.now() + limitMs
  const left = () => Math.max(0, end - performance.now())
  const begun: Promise<unknown>[] = []
  for (const { load, failure } of steps) {
    const step = load().then((finish) => finish())
    begun.push(step)
    await tryStep(failure, () => step, left() / 2)
  }
  await tryStep('[core] some steps are cut off:', () => Promise.allSettled(begun), left())
}
