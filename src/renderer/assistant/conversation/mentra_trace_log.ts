/** Trace lines of the way that questions, answers and stops take. Only what is listed here is written. */
const TRACED = {
  'thinking-flow': [
    'pc-run-reply-start',
    'pc-run-reply-result',
    'pc-run-reply-error',
    'pc-runtime-finished-current-view',
    'pc-runtime-finished-background',
    'wechat-finish-current-view-after',
  ],
  'wechat-remote-flow': [
    'stop-click-entry',
    'stop-click-skipped',
    'stop-core-request-before',
    'stop-core-request-after',
    'stop-core-request-missed-restore-running',
    'stop-core-request-error',
    'stop-click-finally',
    'pc-send-blocked-by-busy-state',
    'wechat-start-bound-current-view',
    'wechat-done-finish-background-runtime',
    'wechat-error-finish-background-runtime',
  ],
} as const
type Traced = typeof TRACED

export const shouldTraceMentraFlow = (flow: string, event: string): boolean =>
  Object.entries(TRACED).some(([name, events]) => name === flow && (events as readonly string[]).includes(event))

export const logMentraThinkingFlow = (event: Traced['thinking-flow'][number], data: object): void =>
  write('thinking-flow', event, data)

export const logMentraWechatRemoteFlow = (event: Traced['wechat-remote-flow'][number], data: object): void =>
  write('wechat-remote-flow', event, data)

function write(flow: string, event: string, data: object): void {
  if (shouldTraceMentraFlow(flow, event)) shell.logger.info(`[mentra][${flow}] ${event} ${JSON.stringify(data)}`)
}
