import type { EditorEvent } from 'hugerte'
import type { NoteEditor, NoteUndoManager } from '../types.ts'
import { bookmarkInLevel } from './level_bookmark.ts'
import { showCaret } from './selection.ts'
import type { NoteSnapshots, UndoLevel } from './undo_levels.ts'
import { isSameNote } from './undo_levels.ts'

const MOST_LEVELS = 1000

/**
 * Gives the editor's undo manager levels that share their unchanged blocks. The core's own write out and compare the
 * whole note several times for each Enter, which in a long note is felt.
 */
export function installUndoManager(editor: NoteEditor, snapshots: NoteSnapshots, manager = editor.undoManager): void {
  let index = 0
  let locks = 0
  let before: UndoLevel['bookmark'] | undefined
  const bookmark = () => bookmarkInLevel(editor)

  const read = (): UndoLevel => ({
    type: 'fragmented',
    fragments: snapshots.read() as string[],
    content: '',
    bookmark: bookmark(),
    beforeBookmark: null,
  })
  const show = (level: UndoLevel, place: UndoLevel['beforeBookmark']) => {
    snapshots.write(level.fragments ?? [level.content])
    if (!place) return
    // a block that stayed may have its text in pieces, which the path does not count
    if ('start' in place && Array.isArray(place.start))
      editor.getBody().childNodes[place.start.at(-1) ?? 0]?.normalize()
    editor.selection.moveToBookmark(place)
    showCaret(editor)
  }
  const settle = (name: 'Undo' | 'Redo', level: UndoLevel) => {
    editor.setDirty(true)
    editor.dispatch(name, { level })
    editor.dispatch('input', new InputEvent('input', { inputType: `history${name}` }))
    return level
  }
  const differs = () => {
    const current = manager.data[index]
    return !current || !isSameNote(current.fragments ?? [current.content], snapshots.read())
  }
  const endTyping = () => {
    if (!manager.typing) return
    manager.typing = false
    manager.add()
  }

  const operations: Omit<NoteUndoManager, 'data' | 'typing' | 'chinese'> = {
    beforeChange() {
      // undo leads back to where a typing run began
      if (!locks && !manager.typing) before = bookmark()
    },
    add(partial, event?: EditorEvent<unknown>) {
      if (locks || editor.removed || !differs()) return null
      // nobody wants to come back to half a word, which a command of the page may have met: the typing run goes on
      if (editor.composing) {
        manager.typing = true
        return null
      }
      const lastLevel = manager.data[index]
      const originalEvent = event as unknown as Event | undefined
      const level: UndoLevel = { ...partial, ...read() }
      if (editor.dispatch('BeforeAddUndo', { level, lastLevel, originalEvent }).isDefaultPrevented()) return null
      if (lastLevel && before) lastLevel.beforeBookmark = before
      manager.data.length = Math.min(manager.data.length, index + 1)
      manager.data.push(level)
      before = level.bookmark
      if (manager.data.length > MOST_LEVELS) manager.data.shift()
      index = manager.data.length - 1
      const details = { level, lastLevel, originalEvent }
      if (index > 0) editor.setDirty(true)
      editor.dispatch('AddUndo', details)
      if (index > 0) editor.dispatch('change', details)
      return level
    },
    dispatchChange() {
      editor.setDirty(true)
      editor.dispatch('change', { level: read(), lastLevel: manager.data[index] })
    },
    undo() {
      endTyping()
      const level = manager.data[index - 1]
      if (!level) return undefined
      index--
      show(level, level.beforeBookmark)
      return settle('Undo', level)
    },
    redo() {
      endTyping() // what was typed since the last undo is not to be overwritten
      const level = manager.data[index + 1]
      if (!level) return undefined
      index++
      show(level, level.bookmark)
      return settle('Redo', level)
    },
    clear() {
      manager.data = []
      index = 0
      manager.typing = false
      editor.dispatch('ClearUndos')
    },
    reset() {
      // nothing but the present text: as good as new
      if (manager.data.length === 1 && !manager.typing && !differs()) return
      manager.clear()
      manager.add()
    },
    hasUndo: () => index > 0 || (manager.typing && differs()),
    hasRedo: () => index < manager.data.length - 1 && !manager.typing,
    getIndex: () => index,
    undoAndRedoStatus: () => ({ hasUndo: manager.hasUndo(), hasRedo: manager.hasRedo() }),
    transact(callback) {
      if (!locks) endTyping()
      manager.beforeChange()
      manager.ignore(callback)
      return manager.add()
    },
    ignore(callback) {
      locks++
      try {
        callback()
      } finally {
        locks--
      }
    },
    amend(callback) {
      const current = differs() ? undefined : manager.data[index]
      manager.ignore(callback)
      if (current) current.fragments = snapshots.read() as string[]
    },
    extra(first, second) {
      if (!manager.transact(first)) return
      const after = manager.data[index]
      const level = manager.data[index - 1]
      if (!level) return
      show(level, level.beforeBookmark)
      if (manager.transact(second) && after) {
        const previous = manager.data[index - 1]
        if (previous) previous.beforeBookmark = after.bookmark
      }
    },
  }
  Object.assign(manager, operations, { chinese: false })
  announceTyping(editor, manager, differs)
}

/**
 * The first letter of a typing run raises "TypingUndo". The core would write out and compare the whole note for that
 * at its key release, so for that moment it sees no run.
 */
function announceTyping(editor: NoteEditor, manager: NoteUndoManager, differs: () => boolean) {
  let typing = manager.typing
  let isHidden = false
  let isAnnounced = false
  Object.defineProperty(manager, 'typing', {
    get: () => typing && !isHidden,
    set: (value: boolean) => {
      if (value && !typing) isAnnounced = false
      typing = value
    },
  })
  editor.on('keyup', () => void (isHidden = true), true)
  editor.on('keydown', () => void (isHidden = false), true)
  editor.on('init', () => {
    editor.on('keyup', (event) => {
      isHidden = false
      if (event.isDefaultPrevented() || isAnnounced || !typing || !differs()) return
      isAnnounced = true
      if (!editor.isDirty()) editor.setDirty(true)
      editor.dispatch('TypingUndo')
      editor.nodeChanged()
    })
  })
}
