import { registerNoteEvents } from './note_events.ts'
import { registerProxyEvents } from './proxy_events.ts'

export { registerProxyEvents }

/** Each registers its handlers at its first call only. A new subject adds its function here. */
const REGISTRATIONS: readonly (() => void)[] = [registerProxyEvents, registerNoteEvents]

export function registerCoreIpcEvents(): void {
  for (const register of REGISTRATIONS) register()
}
