import { setTimeout as delay } from 'node:timers/promises'
import { shouldDisableOpenModelServiceFromArgs } from '../base/node/open_model_config.ts'
import { LOG_ERR, LOG_INF } from './platform/logging/core_log.ts'

/** One thing to bring to an end. Its module loads when its turn comes, so that a broken one fails only its own step. */
interface ShutdownStep {
  readonly run: () => Promise<unknown>
  /** Logged with the error. */
  readonly failure: string
  /** The next step does not wait for this one. */
  readonly isDetached?: boolean
}

/** In this order. A new subject adds its line here. */
const SHUTDOWN_STEPS: readonly ShutdownStep[] = [
  {
    run: async () => (await import('./capabilities/wechat/remote_control_service.ts')).shutdownWechatRuntimeDaemon(),
    failure: 'shutdown wechat runtime daemon failed:',
  },
  {
    run: async () =>
      (await import('./capabilities/automation/automation_task_service.ts')).getAutomationTaskService().stop(),
    failure: '[core] the timetable of the assistant goes on',
  },
  {
    run: async () => (await import('./interfaces/ipc/export_events.ts')).endExports(),
    failure: '[core] an export was broken off',
  },
  {
    run: async () => (await import('./domains/note/history/runtime.ts')).releaseNoteHistoryRuntime(),
    failure: 'release note history runtime failed:',
  },
  {
    run: async () => (await import('./platform/dao/stored_state.ts')).flushStores(),
    failure: '[core] the last changes could not be written',
  },
  {
    // Waited for, since a server that has to be forced needs longer than the core would stay.
    run: async () => (await import('./capabilities/opencode/assistant_stop.ts')).shutdownOpencodeRuntime(),
    failure: 'shutdown opencode runtime failed:',
  },
  {
    run: async () =>
      shouldDisableOpenModelServiceFromArgs() ||
      (await import('./open_model/note/search/runtime.ts')).OpenModelNoteIndexRuntime.getInstance().stop(),
    failure: '[core] the note index could not be closed',
  },
]

const CORE_PROCESS_SHUTDOWN_EXIT_DELAY_MS = 1700
/** A step that hangs must not keep the core, and with it the user's data, from its successor. */
const STEP_LIMIT_MS = 5000

let coreProcessShuttingDown = false

/** Ends the core in order, at most once; answers a signal as well as the loss of the message pipe. */
export async function handleCoreProcessShutdown(signal: string, steps = SHUTDOWN_STEPS): Promise<void> {
  if (coreProcessShuttingDown) return
  coreProcessShuttingDown = true
  LOG_INF('[core] process shutdown signal received', { signal })
  await runShutdownSteps(steps)
  setTimeout(() => process.exit(0), CORE_PROCESS_SHUTDOWN_EXIT_DELAY_MS)
}

/** For a process that ends by itself, such as the command-line daemon. */
export const endCoreServices = (): Promise<void> => runShutdownSteps(SHUTDOWN_STEPS)

export async function runShutdownSteps(steps: readonly ShutdownStep[], limitMs = STEP_LIMIT_MS): Promise<void> {
  for (const { run, failure, isDetached } of steps) {
    const isOver = new AbortController()
    const done = runStep(run)
      .catch((error: unknown) => LOG_ERR(failure, error))
      .finally(() => isOver.abort())
    const limit = delay(limitMs, undefined, { signal: isOver.signal }).then(
      () => LOG_ERR(failure, `no end after ${limitMs} ms`),
      () => undefined, // the step ended in time
    )
    if (!isDetached) await Promise.race([done, limit])
  }
}

/** A step that throws at once fails like one that fails later. */
const runStep = async (run: ShutdownStep['run']): Promise<unknown> => run()
