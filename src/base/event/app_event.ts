import type { CentreSubscription, IpcEnvelope } from '../ipc/envelope.ts'
import { EventEmitter } from './event_emitter.ts'

/** What the modules of one process tell each other. Events made for one request only have names of their own. */
export interface AppEvents {
  CENTRE_MSG_SUBSCRIBE: [subscription: CentreSubscription]
  CENTRE_MSG_REQUEST_CLIENT: [envelope: IpcEnvelope]
  /** an envelope's JSON text on its way to the core */
  CENTRE_MSG_REQUEST: [text: string]
  /** an envelope, mostly as JSON text, that came from the core */
  CENTRE_MSG_DISTRIBUTE: [message: unknown]
  CENTRE_MSG_DISTRIBUTE_M: [envelope: IpcEnvelope]
  [event: string]: unknown[]
}

export const appEvent = new EventEmitter<AppEvents>()
