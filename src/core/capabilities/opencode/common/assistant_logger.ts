import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../platform/logging/core_log.ts'

export type AssistantLogger = Readonly<Record<'info' | 'warn' | 'error', (message: string, details?: unknown) => void>>

export const assistantLogger: AssistantLogger = { info: LOG_INF, warn: LOG_WRN, error: LOG_ERR }
