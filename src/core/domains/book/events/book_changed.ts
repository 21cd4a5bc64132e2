import { appEvent } from '../../../../base/event/app_event.ts'

export const BOOK_CHANGED_EVENT = 'book-changed'

declare module '../../../../base/event/app_event.ts' {
  interface AppEvents {
    [BOOK_CHANGED_EVENT]: [change: BookChanged]
  }
}

export interface BookChanged {
  readonly localId: string | undefined
  readonly kind: 'deleted'
  /** Who has changed the book. */
  readonly source: 'open-model-office'
}

/** Says nothing for a book without an id. */
export function emitBookChanged({ localId, kind, source }: BookChanged): void {
  const id = (localId ?? '').trim()
  if (id) appEvent.emit(BOOK_CHANGED_EVENT, { localId: id, kind, source })
}

/** Returns the function that ends this subscription and no other. */
export function subscribeBookChanged(listener: (change: BookChanged) => void): () => void {
  if (!isListening) appEvent.on(BOOK_CHANGED_EVENT, (change) => distribute(change))
  isListening = true
  const own = { listener }
  subscriptions.add(own)
  return () => void subscriptions.delete(own)
}

/** The bus tells listeners apart by their source text, so two subscribers of one kind would end each other's. */
const subscriptions = new Set<{ readonly listener: (change: BookChanged) => void }>()
let isListening = false

function distribute(change: BookChanged): void {
  for (const { listener } of subscriptions) listener(change)
}
