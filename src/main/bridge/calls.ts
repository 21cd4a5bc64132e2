import type { DeferredBridgeCalls, DirectBridgeCalls } from '../../base/bridge_calls.ts'
import type { ShellWindow } from '../shell/window.ts'

type Calls = DirectBridgeCalls & DeferredBridgeCalls
type Answer<T> = T | Promise<T>

/** The main process's side of the bridge members. Arguments come from a page, so they are unknown until checked. */
export type BridgeCalls = {
  [K in keyof Calls]?: (page: ShellWindow, ...args: unknown[]) => Answer<ReturnType<Calls[K]>>
}

/** Every member has its handler. */
export type AllBridgeCalls = Required<BridgeCalls>
