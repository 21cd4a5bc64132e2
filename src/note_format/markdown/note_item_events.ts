import { nconsole } from '../../base/nconsole.ts'
import { withoutHalfMarker } from './rules/note_item_rule.ts'
import type { MarkdownToken, NoteItemMetadata, NoteItemToken } from './tokens.ts'
import { MarkdownBlockType } from './tokens.ts'

export interface NoteItemEventMap {
  'note-item-start': { metadata: NoteItemMetadata; startLine: number }
  /** `delta` is what came since the last event, `content` the body so far. */
  'note-item-delta': { metadata: NoteItemMetadata; delta: string; content: string }
  /** `closedByMarker` is false when the text ended within the note. */
  'note-item-end': { metadata: NoteItemMetadata; content: string; closedByMarker: boolean }
}

export type NoteItemListener<K extends keyof NoteItemEventMap> = (payload: NoteItemEventMap[K]) => void

interface NoteItemState {
  readonly key: string
  readonly signature: string
  readonly startLine: number
  metadata: NoteItemMetadata
  rawContent: string
  /** The body as far as listeners have it. */
  content: string
}

/** Tells listeners of the notes within a text while the text is read or received. */
export class NoteItemEvents {
  private readonly eventListeners: { [K in keyof NoteItemEventMap]: Set<NoteItemListener<K>> } = {
    'note-item-start': new Set(),
    'note-item-delta': new Set(),
    'note-item-end': new Set(),
  }
  private readonly noteItemCompletedKeys = new Set<string>()
  private noteItemActiveState: NoteItemState | null = null

  on<K extends keyof NoteItemEventMap>(eventName: K, listener: NoteItemListener<K>): void {
    this.eventListeners[eventName].add(listener)
  }

  off<K extends keyof NoteItemEventMap>(eventName: K, listener: NoteItemListener<K>): void {
    this.eventListeners[eventName].delete(listener)
  }

  dispatchNoteItemEvents(tokens: readonly MarkdownToken[]): void {
    for (const token of tokens) if (token.type === MarkdownBlockType.NoteItem) this.dispatchNoteItemToken(token)
  }

  /** The note that is followed ends here, at its marker or without one. */
  finalizeNoteItemEvents(closedByMarker: boolean): void {
    const state = this.noteItemActiveState
    if (!state) return
    const { metadata, rawContent, signature } = state
    // a text that breaks off within its closing marker has no "@" in its note
    const content = closedByMarker ? rawContent : withoutHalfMarker(rawContent)
    this.handOut(state, content)
    this.noteItemActiveState = null
    this.noteItemCompletedKeys.add(completedKey(signature, rawContent))
    this.emit('note-item-end', { metadata, content, closedByMarker })
  }

  /** At a moment's end of the text: ends the note unless it is still open there. */
  finalizeUnlessOpen(last: MarkdownToken | undefined): void {
    if (last?.type !== MarkdownBlockType.NoteItem || last.content.isClosed) this.finalizeNoteItemEvents(false)
  }

  resetNoteItemEventState(): void {
    this.noteItemCompletedKeys.clear()
    this.noteItemActiveState = null
  }

  private dispatchNoteItemToken({ content, startLine = 0 }: NoteItemToken): void {
    const { metadata, rawContent, isClosed } = content
    const signature = getNoteItemSignature(content.sourceMetadata)
    if (isClosed && this.noteItemCompletedKeys.has(completedKey(signature, rawContent))) return
    const key = `note-item-${signature}`
    let state = this.noteItemActiveState
    if (state?.key === key) {
      state.metadata = metadata
      state.rawContent = rawContent
    } else {
      state = this.noteItemActiveState = { key, signature, startLine, metadata, rawContent, content: '' }
      this.emit('note-item-start', { metadata, startLine })
    }
    if (isClosed) this.finalizeNoteItemEvents(true)
    else this.handOut(state, withoutHalfMarker(rawContent))
  }

  private handOut(state: NoteItemState, content: string): void {
    const delta = content.slice(state.content.length)
    state.content = content
    if (delta) this.emit('note-item-delta', { metadata: state.metadata, delta, content })
  }

  /** A listener that fails stops neither the others nor the text. */
  private emit<K extends keyof NoteItemEventMap>(eventName: K, payload: NoteItemEventMap[K]): void {
    for (const listener of this.eventListeners[eventName]) {
      try {
        listener({ ...payload, metadata: { ...payload.metadata } })
      } catch (error) {
        nconsole.error(`[note_format] a listener of ${eventName} failed`, error)
      }
    }
  }
}

function completedKey(signature: string, rawContent: string): string {
  return `note-item-${signature}-${rawContent}`
}

/** The start line's object, whatever the order of its keys: it stays the same while the body, and so the title, grows. */
function getNoteItemSignature(source: NoteItemMetadata): string {
  return JSON.stringify(Object.fromEntries(Object.entries(source).toSorted(([a], [b]) => (a < b ? -1 : 1))))
}
