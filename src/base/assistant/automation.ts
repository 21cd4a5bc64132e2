/** The assistant's timed tasks as the core answers them, and the routes by which pages reach them. */

export type ScheduleType = 'daily' | 'weekly'
export type ConditionType = 'note-upsert' | 'document-import'
export type ExecutionStatus = 'idle' | 'running' | 'success' | 'error'

interface TimeView {
  readonly triggerType: 'time'
  readonly scheduleType: ScheduleType
  /** "HH:mm", in the computer's own time zone. */
  readonly time: string
  /** 1 (Monday) to 7, ascending; none for a daily task. */
  readonly weekdays: readonly number[]
}

interface ConditionView {
  readonly triggerType: 'condition'
  readonly conditionType: ConditionType
}

/** What a run has left behind. */
export interface AutomationRunState {
  readonly nextRunAt: number | null
  readonly executionStatus: ExecutionStatus
  readonly lastRunAt: number | null
  readonly lastFinishedAt: number | null
  readonly lastError: string
  readonly lastNotificationError: string
  readonly lastSessionId: string
  readonly lastChatId: string
  readonly runningSince: number | null
}

export type AutomationTaskView = AutomationRunState &
  (TimeView | ConditionView) & {
    readonly id: string
    readonly name: string
    readonly action: string
    /** "1" stands for WeChat. */
    readonly sendApps: readonly string[]
    readonly enabled: boolean
    readonly createdAt: number
    readonly updatedAt: number
    readonly triggerLabel: string
    readonly nextRunLabel: string
    readonly lastRunLabel: string
    readonly statusLabel: string
    readonly statusTone: ExecutionStatus
  }

/** Seconds by which a run may lie after its set time, or before it. */
export interface AutoCycleWindow {
  readonly min: number
  readonly max: number
}

/** Unchecked, as it reaches the core. */
export type AutomationTaskPayload = Readonly<Record<string, unknown>>

export interface AutomationRoutes {
  'GET /automation/tasks': { params: {}; data: readonly AutomationTaskView[] }
  /** The cloud's list takes the place of the core's. */
  'POST /automation/tasks/cache/sync': {
    params: { userId: string; tasks: readonly object[] }
    data: readonly AutomationTaskView[]
  }
  'POST /automation/tasks': { params: AutomationTaskPayload; data: AutomationTaskView }
  'POST /automation/tasks/:taskId': { params: AutomationTaskPayload; data: AutomationTaskView }
  'DELETE /automation/tasks/:taskId': { params: { taskId: string }; data: { success: true } }
  'POST /automation/tasks/:taskId/enabled': { params: { taskId: string; enabled: boolean }; data: AutomationTaskView }
  /** Null for a value that is no window; the stored one then stays. */
  'POST /automation/config/auto-cycle': { params: { value: unknown }; data: AutoCycleWindow | null }
}
