import { EventEmitter } from './event_emitter.ts'
import type { BookEvents } from './tables/book_events.ts'
import type { EditorEvents } from './tables/editor_events.ts'
import type { MindEvents } from './tables/mind_events.ts'
import type { NoteEvents } from './tables/note_events.ts'
import type { PlannerEvents } from './tables/planner_events.ts'
import type { CloudEvents, MessageCentreEvents, ProgramEvents } from './tables/process_events.ts'
import type { WindowEvents } from './tables/window_events.ts'

/**
 * What the modules of one process tell each other, with the listeners' arguments. A new subject adds its table here.
 * An event that carries a type of one place, as of a domain of the core, is added there by declaration merging.
 */
export interface AppEvents
  extends
    MessageCentreEvents,
    ProgramEvents,
    CloudEvents,
    WindowEvents,
    NoteEvents,
    EditorEvents,
    MindEvents,
    PlannerEvents,
    BookEvents {}

export const appEvent = new EventEmitter<AppEvents>()
