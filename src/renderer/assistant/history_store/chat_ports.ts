import type { ChatStoreRoutes } from '../../../base/assistant/chat_store.ts'

type Prefix = '/mentra-chat-local'
type Below<Route> = Route extends `${Prefix}${infer Rest}` ? Rest : never
export type LocalRoute = Below<keyof ChatStoreRoutes>
export type LocalCall<R extends LocalRoute> = ChatStoreRoutes[`${Prefix}${R}`]
export type CloudChatCall = 'getEffectiveList' | 'getChatDetail' | 'saveChat' | 'updateReadFlag' | 'delChat'

export interface CloudChatAnswer {
  readonly code: number
  readonly message: string
  readonly data: unknown
}

/** What the chat history needs of the page. No call fails. */
export interface ChatHistoryPorts {
  userId(): string
  isOnline(): boolean
  /** Undefined when the store could not do it, which is not the same as an empty answer. */
  local<R extends LocalRoute>(route: R, fields: LocalCall<R>['params']): Promise<LocalCall<R>['data'] | undefined>
  readonly cloud: (call: CloudChatCall, fields: object) => Promise<CloudChatAnswer>
  readonly storage: { getJson(key: string): unknown; setJson(key: string, value: unknown): void }
  warn(event: string, data: object): void
}

export interface ChatStorePorts extends ChatHistoryPorts {
  /** What the store could not take at once is kept, and tried again. */
  saveMessage(fields: LocalCall<'/save-message'>['params']): Promise<true | undefined>
}
