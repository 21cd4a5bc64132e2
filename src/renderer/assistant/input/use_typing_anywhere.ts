import { onActivated, onDeactivated, onUnmounted } from 'vue'
import { isDialogOpen } from '../../shared/open_dialog.ts'
import { copyAgainByDay } from '../messages/copy_by_day.ts'
import { createKeptMarks } from './kept_marks.ts'

const TAKES_KEYS =
  'input, textarea, select, button, a[href], [contenteditable], [role=button], [role=link], [role=dialog]'

/** Whatever is typed where nothing takes it belongs to the question. */
export function useTypingAnywhere(focusComposer: () => void): void {
  /** Where the last click was, from which the next one with Shift marks the text. */
  let start: readonly [Node, number] | undefined
  const marks = createKeptMarks()
  let timer: ReturnType<typeof setTimeout> | undefined

  /**
   * An input method takes part only where a field has the focus: it would miss the first letter of a word that is typed
   * on the bare page. So a click that leaves the focus nowhere already leads to the composer.
   */
  function takeFocus() {
    const selection = getSelection()
    start = undefined
    // the sidebar's entry of the page that is shown already leads nowhere else
    const isNowhere = document.activeElement?.matches('body, .sidebar-row.is-current')
    if (!isNowhere || !selection || isDialogOpen()) return
    if (!selection.isCollapsed) return marks.keepWhileIn(focusComposer, selection)
    if (selection.anchorNode) start = [selection.anchorNode, selection.anchorOffset]
    focusComposer()
  }

  /** A click on marked text unmarks it only after the event, and copying reads the marks after its own. */
  function takeFocusAfterEvent() {
    clearTimeout(timer)
    timer = setTimeout(takeFocus)
  }

  function onKey({ key, shiftKey, ctrlKey, metaKey, altKey, isComposing, target }: KeyboardEvent) {
    if (shiftKey && key.startsWith('Arrow') && marks.areMeant()) {
      marks.giveBack() // the key itself then changes them
      takeFocusAfterEvent()
    }
    const isTaken = target instanceof Element && target.closest(TAKES_KEYS)
    if (isTaken || key.length !== 1 || ctrlKey || metaKey || altKey || isComposing || isDialogOpen()) return
    focusComposer() // the key itself then arrives there
  }

  function onPress({ shiftKey }: MouseEvent) {
    marks.giveBack()
    if (shiftKey && start) getSelection()?.collapse(...start)
  }

  function onCopy(event: ClipboardEvent) {
    if (marks.areMeant()) {
      event.stopPropagation() // the composer has nothing to add
      marks.giveBack()
    }
    copyAgainByDay()
    takeFocusAfterEvent()
  }

  let listening: AbortController | undefined

  function release() {
    listening?.abort()
    clearTimeout(timer)
    marks.drop()
  }
  onActivated(() => {
    listening = new AbortController()
    const { signal } = listening
    addEventListener('keydown', onKey, { capture: true, signal })
    addEventListener('click', takeFocusAfterEvent, { signal })
    addEventListener('dragend', takeFocusAfterEvent, { signal }) // marked text that is dragged makes no click
    addEventListener('mousedown', onPress, { signal })
    addEventListener('copy', onCopy, { capture: true, signal })
    addEventListener('input', marks.drop, { signal })
  })
  onDeactivated(release)
  onUnmounted(release)
}
