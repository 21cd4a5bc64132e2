import { registerGenerationEvents } from '../../capabilities/generation/generation_events.ts'
import { registerTransferEvents } from '../../capabilities/transfer/ipc_adapter/transfer_events.ts'
import { registerUpdaterEvents } from '../../capabilities/updater/updater_events.ts'
import { registerExportEvents } from './export_events.ts'
import { registerMediaConvertEvents } from './media_convert_events.ts'
import { registerMediaExportEvents } from './media_export_events.ts'
import { registerMentraVidiEvents } from './mentra_vidi_events.ts'
import { registerNoteEvents } from './note_events.ts'
import { registerNoteSyncEvents } from './note_sync_events.ts'
import { registerPrintEvents } from './print_events.ts'
import { registerProxyEvents } from './proxy_events.ts'
import { registerSearchEvents } from './search_events.ts'

export { registerNoteSyncEvents, registerProxyEvents, registerSearchEvents }

/** A new subject adds its function here. */
const REGISTRATIONS: readonly (() => void)[] = [
  registerNoteSyncEvents,
  registerProxyEvents,
  registerSearchEvents,
  registerNoteEvents,
  registerMediaConvertEvents,
  registerMediaExportEvents,
  registerExportEvents,
  registerPrintEvents,
  registerTransferEvents,
  registerUpdaterEvents,
  registerGenerationEvents,
  registerMentraVidiEvents,
]

export function registerCoreIpcEvents(): void {
  for (const register of REGISTRATIONS) register()
}
