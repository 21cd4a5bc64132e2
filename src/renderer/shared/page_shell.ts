import type { BridgeName, BridgeObjects, DocuTransfer, LoginBridge, MainBridge } from '../../base/bridge_types.ts'
import type { ExportBridge, PersonalBridge, VexoCollector } from '../../base/bridge_types.ts'

/**
 * What the page bridges publish. `shell` is there in every window, the others in the windows whose bridge chooses
 * them; `BridgeObjects` says which.
 */
declare global {
  var shell: BridgeObjects['main_api']['shell']
  var main: MainBridge
  var docuTransfer: DocuTransfer
  var loginBridge: LoginBridge
  var personalBridge: PersonalBridge
  interface Window {
    export: ExportBridge
  }
  /** The page's usage collector, once `idataInit` has made it. */
  var VexoCollector: VexoCollector | undefined
}

/** `shell` with the members that a window's bridge really has; without a name, those of the main window. */
export function getShell<K extends BridgeName = 'main_api'>(): BridgeObjects[K]['shell'] {
  return globalThis.shell
}
