import type { CoreEvents } from '../../base/core_events.ts'
import { ipcServer } from '../../base/ipc/ipc_server.ts'

const REFRESH_DEBOUNCE_MS = 300

type NoticeName = Extract<keyof CoreEvents, `open-model-${string}`>

/** Tells the pages of an outside change. A burst gives one notice, its last: the pages read everything anew anyway. */
export function debouncedNotice<Name extends NoticeName>(name: Name) {
  let timer: NodeJS.Timeout | undefined
  return (notice: Omit<CoreEvents[Name], 'timestamp'>): void => {
    clearTimeout(timer)
    const send = () => ipcServer.send(name, { ...notice, timestamp: Date.now() } as CoreEvents[Name])
    timer = setTimeout(send, REFRESH_DEBOUNCE_MS).unref()
  }
}
