import { errorMessage } from '../../../base/error_message.ts'
import { registerNoteExceptionEvents } from '../../domains/note/events/note_exception_events.ts'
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
]

export function registerCoreEvents(): void {
  for (const { start, failure } of START_UP) {
    Promise.resolve(start()).catch((error: unknown) => {
      LOG_WRN(failure, { error: errorMessage(error) })
    })
  }
}
