import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'

const BITS = Object.values(NOTE_ACTION_V2)

/**
 * When each pending bit of a note was last set, in the order of changes: a bit that was set again while its push was
 * under way has not been sent. Kept in memory only; after a restart such a push is simply repeated.
 */
export class PendingMarks {
  private readonly notes = new Map<string, Map<number, number>>()
  private changes = 0

  get now(): number {
    return this.changes
  }

  set(noteId: string, bits = 0): void {
    this.changes += 1
    if (!bits) return
    const marks = this.notes.get(noteId) ?? new Map<number, number>()
    this.notes.set(noteId, marks)
    for (const bit of BITS) if (bits & bit) marks.set(bit, this.changes)
  }

  /** The bits that were set after that moment. */
  setSince(noteId: string, moment: number): number {
    const marks = [...(this.notes.get(noteId) ?? [])]
    return marks.reduce((bits, [bit, at]) => (at > moment ? bits | bit : bits), 0)
  }

  rename(oldId: string, newId: string): void {
    const marks = this.notes.get(oldId)
    if (marks) this.notes.set(newId, marks)
    this.notes.delete(oldId)
  }

  forget(noteId: string): void {
    this.notes.delete(noteId)
  }
}
