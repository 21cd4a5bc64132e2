/** One named message between the core, the main process and the pages. */
export interface IpcEnvelope {
  readonly event: string
  readonly data?: unknown
}

/** A client subscribes to, or unsubscribes from, one of the core's events. */
export interface CentreSubscription {
  readonly event: string
  readonly on: boolean
  /** takes the event away from all other pages */
  readonly only?: boolean
  /** the event loses all subscribers of this kind */
  readonly offAll?: boolean
  readonly id?: number
}

/** The window channels of the relay. */
export const RELAY_CHANNEL = {
  SUBSCRIBE_PAGE: 'CENTRE_MSG_SUBSCRIBE_R',
  SUBSCRIBE_BRIDGE: 'CENTRE_MSG_SUBSCRIBE_P',
  REQUEST: 'CENTRE_MSG_REQUEST_CLIENT',
  DISTRIBUTE_PAGE: 'CENTRE_MSG_DISTRIBUTE_R',
  DISTRIBUTE_BRIDGE: 'CENTRE_MSG_DISTRIBUTE_P',
} as const

/** The arguments after the event's name: none, where the table names no payload. */
export type Payload<T> = undefined extends T ? [data?: T] : [data: T]

/** Reads a message from a pipe or window; throws when it is no envelope. */
export function readEnvelope(message: unknown): IpcEnvelope {
  const value: unknown = typeof message === 'string' ? JSON.parse(message) : message
  if (typeof value === 'object' && value !== null && 'event' in value && typeof value.event === 'string')
    return { event: value.event, data: 'data' in value ? value.data : undefined }
  throw new TypeError('a message without an event name')
}

export function readSubscription(message: unknown): CentreSubscription {
  const { event } = readEnvelope(message)
  const flag = (name: string) => (message as Record<string, unknown>)[name] === true
  return { event, on: flag('on'), only: flag('only'), offAll: flag('offAll') }
}
