/** The first of the values that is a text with content or a number, as trimmed text. */
export function firstText(...values: unknown[]): string {
  for (const value of values) {
    const text = typeof value === 'string' ? value.trim() : typeof value === 'number' ? String(value) : ''
    if (text) return text
  }
  return ''
}

export const cutFirstText = (limit: number, ...values: unknown[]): string => firstText(...values).slice(0, limit)

const randomHex = (): string => crypto.randomUUID().slice(-12)

/** For messages, requests, and chats that the cloud does not have yet. */
export const createId = (): string => `mentra-${Date.now()}-${randomHex()}`

export const createMessageAttachmentId = (): string => `mentra-attachment-${Date.now()}-${randomHex()}`

/** When `createId` made this id; 0 for an id from elsewhere. */
export const timeOfPageId = (id: string): number => Number(/^mentra-(\d+)-/.exec(id)?.[1] ?? 0)

/** No chat call to the cloud may carry such an id. */
export const isLocalChatId = (chatId: string): boolean => timeOfPageId(chatId) > 0
