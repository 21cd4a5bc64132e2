import { readFileSync } from 'node:fs'
import type { BridgeName } from '../../base/bridge_types.ts'

let bundle: { readonly path: string; readonly text: string } | undefined

/** The text of a window's bridge for `WindowOptions.bridge`; `path` is the built bundle, `dist/page_bridge/index.js`. */
export function bridgeScript(path: string, name: BridgeName): string {
  if (bundle?.path !== path) bundle = { path, text: readFileSync(path, 'utf8') }
  return `${bundle.text}\n;pageBridge.startBridge(host, ${JSON.stringify(name)});`
}
