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

/** Returns the function that ends this subscription; the bus itself could end another one of the same code. */
export function subscribeBookChanged(listener: (change: BookChanged) => void): () => void {
  let isOver = false
  appEvent.on(BOOK_CHANGED_EVENT, (change) => {
    if (!isOver) listener(change)
  })
  return () => void (isOver = true)
}
