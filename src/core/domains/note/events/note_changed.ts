import { appEvent } from '../../../../base/event/app_event.ts'
import type { NoteChangedEvent } from '../../../../base/model/note_model.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'
import { outsideNoteQueue } from '../shared/note_queue.ts'

export const NOTE_CHANGED_EVENT = 'note-changed'

declare module '../../../../base/event/app_event.ts' {
  interface AppEvents {
    [NOTE_CHANGED_EVENT]: [change: NoteChangedEvent]
  }
}

/** Tells the core's other parts what has happened to a note. Never fails. */
export function emitNoteChanged(change: NoteChangedEvent): void {
  const { noteId, kind, source, previousNoteId, updateTime, isTextUnchanged } = change
  try {
    const id = noteId.trim()
    if (!id) return
    const previous = previousNoteId?.trim()
    const event: NoteChangedEvent = {
      noteId: id,
      kind,
      source,
      ...(previous ? { previousNoteId: previous } : {}),
      ...(typeof updateTime === 'number' ? { updateTime } : {}),
      ...(isTextUnchanged ? { isTextUnchanged } : {}),
    }
    outsideNoteQueue(() => appEvent.emit(NOTE_CHANGED_EVENT, event))
  } catch (error) {
    LOG_WRN('发送笔记变更事件失败', { noteId, kind, error })
  }
}

/** Returns the function that ends this subscription; the bus itself could end another one of the same code. */
export function subscribeNoteChanged(listener: (change: NoteChangedEvent) => void): () => void {
  let isOver = false
  appEvent.on(NOTE_CHANGED_EVENT, (change) => {
    if (!isOver) listener(change)
  })
  return () => void (isOver = true)
}
