import type { TodoLine } from '../../schedule/things/todo_lines.ts'

export interface TodoState {
  readonly lines: readonly TodoLine[]
  /** The line and the place in it at which the caret stood. */
  readonly caret: { readonly id: string; readonly offset: number } | undefined
}

const MOST_STEPS = 500

/** What undo and redo go back to. */
export class TodoUndoManager {
  private history: TodoState[] = []
  private undone: TodoState[] = []

  /** Forgets all steps: another list is shown. */
  reset(): void {
    this.history = []
    this.undone = []
  }

  save(state: TodoState): void {
    this.history = [...this.history.slice(1 - MOST_STEPS), state]
    this.undone = []
  }

  /** Answers what to show; nothing without a step. */
  undo(current: TodoState): TodoState | undefined {
    const state = this.history.pop()
    if (state) this.undone.push(current)
    return state
  }

  redo(current: TodoState): TodoState | undefined {
    const state = this.undone.pop()
    if (state) this.history.push(current)
    return state
  }
}
