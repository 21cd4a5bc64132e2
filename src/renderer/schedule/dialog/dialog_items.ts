import { shallowRef } from 'vue'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import type { EventEdit, EventFields } from '../../../base/schedule/event_changes.ts'

export type EditMode = 'schedule_edit' | 'thing_edit'
export type EditDialogMode = EditMode | 'schedule_info' | 'thing_info'

/** What was saved last: a double click in the calendar makes one more of that kind. */
export const lastEditDialogMode = shallowRef<EditMode>('schedule_edit')

/** The times that a new item starts from. */
export interface Slot {
  readonly start: number
  readonly end: number
  readonly configTime: boolean
}

/** What the dialog opens with; without an event or a to-do it makes a new one. */
export interface DialogItem {
  readonly mode: EditDialogMode
  /** The first day of the opened occurrence, or the day proposed for a new item. */
  readonly day: string
  readonly event?: ScheduleRecord
  /** That of the occurrence, by the clock of a series that was made elsewhere. */
  readonly ruleDay?: string | undefined
  readonly todo?: ThingsRecord
  /** As others have changed it since; nothing when it is gone. */
  readonly newestTodo?: () => ThingsRecord | undefined
  readonly slot?: Slot | undefined
}

export type DialogResult =
  | { readonly kind: 'schedule'; readonly record: EventFields; readonly edit: EventEdit | undefined }
  | { readonly kind: 'thing'; readonly record: Partial<ThingsRecord> }
