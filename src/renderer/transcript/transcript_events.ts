import { beginComposition } from './composition.ts'
import {
  findRoleNameText,
  findVisibleWordSpan,
  placeCaret,
  readSpanTimes,
  selectedRange,
  type Caret,
} from './span_helpers.ts'
import {
  caretAt,
  deleteSelectionRange,
  handleBackspace,
  handleDelete,
  insertText,
  pastePlainText,
  splitParagraphAtCaret,
} from './structural_edits.ts'
import type { TranscriptEditor } from './transcript_editor.ts'

const FOLLOW_AGAIN_MS = 2000
const TAP_DISTANCE_PX = 12
const TAP_MS = 450

type Listen = <Name extends keyof HTMLElementEventMap>(
  name: Name,
  listener: (event: HTMLElementEventMap[Name]) => void,
) => void

/** The handlers end with the signal. */
export function bindTranscriptEvents(editor: TranscriptEditor, signal: AbortSignal): void {
  const listen: Listen = (name, listener) => editor.container.addEventListener(name, listener, { signal })
  // Selections and edits must see the whole text.
  listen('focus', () => editor.view.drawRest())
  bindKeys(editor, listen)
  bindInput(editor, listen)
  bindPointer(editor, listen)
  bindFollowing(editor, listen, signal)
}

/** Deletes the selection, then makes the change at the caret. */
function edit(editor: TranscriptEditor, change: (caret: Caret, hadSelection: boolean) => Caret): void {
  const { container } = editor
  const range = editor.editable ? selectedRange(container) : null
  if (!range) return
  editor.undoManager.saveStateDelay()
  const hadSelection = !range.collapsed
  const caret = hadSelection
    ? deleteSelectionRange(container, range)
    : caretAt(container, range.startContainer, range.startOffset)
  placeCaret(change(caret, hadSelection))
  editor.revealCaret()
}

const erase = (editor: TranscriptEditor, atCaret: (caret: Caret) => Caret): void =>
  edit(editor, (caret, hadSelection) => (hadSelection ? caret : atCaret(caret)))

function bindKeys(editor: TranscriptEditor, listen: Listen): void {
  const { container, search, undoManager } = editor
  const find = () => {
    const range = selectedRange(container)
    search.showSearchDialog(range?.toString() || undefined)
    if (range && !range.collapsed) search.gotoNode(range.startContainer)
  }
  const plain: Record<string, () => void> = {
    Backspace: () => erase(editor, handleBackspace),
    Delete: () => erase(editor, handleDelete),
    Enter: () => edit(editor, splitParagraphAtCaret),
    Escape: () => search.close(),
  }
  const withCtrl: Record<string, (event: KeyboardEvent) => void> = {
    KeyZ: (event) => (event.shiftKey ? undoManager.redo() : undoManager.undo()),
    KeyY: () => undoManager.redo(),
    KeyF: find,
    KeyA: () => editor.selectAll(),
  }

  listen('keydown', (event) => {
    const isCtrl = (event.ctrlKey || event.metaKey) && !event.altKey
    if (event.isComposing || event.key === 'Process') {
      const shortcut = isCtrl ? withCtrl[event.code] : undefined
      if (!shortcut) return
      event.preventDefault()
      return container.addEventListener('compositionend', () => shortcut(event), { once: true })
    }
    if (!editor.editable && !(isCtrl && ['KeyC', 'KeyF'].includes(event.code))) return event.preventDefault()
    const action = plain[event.code] ?? (isCtrl ? withCtrl[event.code] : undefined)
    if (!action) return
    event.preventDefault()
    action(event)
  })
}

function bindInput(editor: TranscriptEditor, listen: Listen): void {
  const { container, undoManager, view } = editor
  let finishComposition: ((text: string) => Caret | null) | undefined
  const paste = (text: string) => edit(editor, (caret) => pastePlainText(caret, text))

  listen('compositionstart', () =>
    edit(editor, (caret) => {
      finishComposition = beginComposition(view, caret)
      return caret
    }),
  )
  listen('compositionend', (event) => {
    const caret = finishComposition?.(event.data)
    finishComposition = undefined
    if (caret && document.activeElement === container) placeCaret(caret)
  })
  // The composition belongs to the text that it began in.
  editor.on('load', () => (finishComposition = undefined))

  listen('beforeinput', (event) => {
    const { inputType, cancelable } = event
    if (!cancelable || (event.isComposing && editor.editable)) return
    event.preventDefault()
    const text = event.data ?? event.dataTransfer?.getData('text/plain') ?? ''
    if (inputType === 'historyUndo') undoManager.undo()
    else if (inputType === 'historyRedo') undoManager.redo()
    else if (inputType === 'insertParagraph' || inputType === 'insertLineBreak') edit(editor, splitParagraphAtCaret)
    else if (inputType === 'deleteByDrag') return
    else if (inputType.startsWith('delete'))
      erase(editor, inputType.endsWith('Forward') ? handleDelete : handleBackspace)
    else if (text.includes('\n')) paste(text)
    else if (text) edit(editor, (caret) => insertText(caret, text))
  })
  listen('paste', (event) => {
    event.preventDefault()
    paste(event.clipboardData?.getData('text/plain') ?? '')
  })
  // The browser copies nothing of a selection that begins with a speaker row.
  for (const name of ['copy', 'cut'] as const)
    listen(name, (event) => {
      event.preventDefault()
      const text = editor.getSelectedText()
      if (!text) return
      event.clipboardData?.setData('text/plain', text)
      if (name === 'cut') edit(editor, (caret) => caret)
    })
  listen('drop', (event) => event.preventDefault())
}

const isTouchPlatform = (): boolean =>
  /iPad|iPhone|iPod/.test(navigator.userAgent) || (navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 1)

function bindPointer(editor: TranscriptEditor, listen: Listen): void {
  const seek = (event: Event) => {
    const span = findVisibleWordSpan(event.target)
    if (!span) return
    const times = readSpanTimes(span)
    editor.emit('progress', times)
    editor.highlights.setHighlight(times.begin, span)
  }
  const seeksByTap = () => !editor.editable && isTouchPlatform()
  let touchStart: TouchEvent | undefined

  listen('click', (event) => seeksByTap() || seek(event))
  listen('touchstart', (event) => (touchStart = event))
  listen('touchend', (event) => {
    if (seeksByTap() && touchStart && isTap(touchStart, event)) seek(event)
    touchStart = undefined
  })

  const editSpeaker = (event: MouseEvent) => {
    const name = findRoleNameText(event.target)
    if (!name) return
    event.preventDefault()
    editor.search.showSearchDialog(name.data, false, true)
    editor.search.gotoNode(name)
  }
  listen('contextmenu', editSpeaker)
  listen('dblclick', editSpeaker)
}

function isTap(start: TouchEvent, end: TouchEvent): boolean {
  const [from, to] = [start, end].map((event) => event.changedTouches[0] ?? event.touches[0])
  if (!from || !to || end.timeStamp - start.timeStamp > TAP_MS) return false
  return Math.max(Math.abs(to.clientX - from.clientX), Math.abs(to.clientY - from.clientY)) <= TAP_DISTANCE_PX
}

/** Playback must not scroll the text away while the user works in it. */
function bindFollowing(editor: TranscriptEditor, listen: Listen, signal: AbortSignal): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = () => {
    clearTimeout(timer)
    editor.autoscroll = false
  }
  const pause = () => {
    stop()
    timer = setTimeout(() => (editor.autoscroll = true), FOLLOW_AGAIN_MS)
  }
  listen('focus', () => (editor.focused = true))
  listen('blur', () => (editor.focused = false))
  listen('focus', stop)
  editor.container.addEventListener('wheel', stop, { signal, passive: true })
  for (const name of ['blur', 'mouseleave', 'mouseout'] as const) listen(name, pause)
  signal.addEventListener('abort', () => clearTimeout(timer))
}
