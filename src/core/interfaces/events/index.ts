import { errorMessage } from '../../../base/error_message.ts'
import { shouldDisableOpenModelServiceFromArgs } from '../../../base/node/open_model_config.ts'
import { isMentraVidiFeatureEnabled } from '../../capabilities/opencode/common/assistant_switch.ts'
import { registerNoteExceptionEvents } from '../../domains/note/events/note_exception_events.ts'
import { pushChangedEvents } from '../../domains/sync/push_changed_events.ts'
import { LOG_WRN } from '../../platform/logging/core_log.ts'

/** Something that runs from the core's start on: subscriptions to the event bus, timers, preloading. */
interface CoreStartUp {
  readonly start: () => void | Promise<unknown>
  /** Logged when work that nobody waits for fails; the start goes on. */
  readonly failure: string
}

/** In this order, before the core announces itself. A new subject adds its line here. */
const START_UP: readonly CoreStartUp[] = [
  { start: registerNoteExceptionEvents, failure: '[core-events] notes without content are not watched' },
  { start: pushChangedEvents, failure: '[core-events] changed events wait for the next sync' },
  { start: startAutomationTaskService, failure: '[automation-task] start failed' },
  { start: startNoteIndex, failure: '[core-events] the note index is not started' },
  { start: ensureWechatRuntime, failure: '[core-events] ensure wechat runtime failed' },
  { start: preloadModelLimits, failure: '[core-events] preload model context budget failed' },
]

export function registerCoreEvents(): void {
  for (const { start, failure } of START_UP) {
    Promise.resolve(start()).catch((error: unknown) => {
      LOG_WRN(failure, { error: errorMessage(error) })
    })
  }
}

/** Also with the assistant switched off: its tasks then say why they fail. */
async function startAutomationTaskService(): Promise<void> {
  const { getAutomationTaskService } = await import('../../capabilities/automation/automation_task_service.ts')
  await getAutomationTaskService().start()
}

/** The index follows the notes from the start, long before an outside tool asks for the first time. */
async function startNoteIndex(): Promise<void> {
  if (shouldDisableOpenModelServiceFromArgs()) return
  const { OpenModelNoteIndexRuntime } = await import('../../open_model/note/search/runtime.ts')
  await OpenModelNoteIndexRuntime.getInstance().syncFeatureState()
}

async function ensureWechatRuntime(): Promise<void> {
  const { ensureWechatRuntimeForCurrentClient } = await import('../../capabilities/wechat/remote_control_service.ts')
  await ensureWechatRuntimeForCurrentClient()
}

/** So that the assistant's first turn need not wait for the cloud. */
async function preloadModelLimits(): Promise<void> {
  if (!isMentraVidiFeatureEnabled()) return
  const { preloadModelContextBudgetMap } = await import('../../capabilities/opencode/common/model_budget_map.ts')
  await preloadModelContextBudgetMap()
}
