import { onScopeDispose } from 'vue'
import { appEvent, type AppEvents } from '../../base/event/app_event.ts'

let listeners = 0

/** Hears an event of the page's modules as long as the component lives; other listeners stay. */
export function listenToPage<K extends keyof AppEvents>(event: K, listener: (...args: AppEvents[K]) => unknown): void {
  // the bus tells listeners apart by name and text, not by identity
  const own = { [`${event}#${(listeners += 1)}`]: (...args: AppEvents[K]) => void listener(...args) }
  const [call] = Object.values(own)
  if (!call) return
  appEvent.on(event, call)
  onScopeDispose(() => appEvent.off(event, call))
}
