import { onActivated, onDeactivated, onUnmounted } from 'vue'
import { isDialogOpen } from '../../shared/open_dialog.ts'

const TAKES_KEYS =
  'input, textarea, select, button, a[href], [contenteditable], [role=button], [role=link], [role=dialog]'

/** Whatever is typed where nothing takes it belongs to the question. */
export function useTypingAnywhere(focusComposer: () => void): void {
  /** Where the last click was, from which the next one with Shift marks the text. */
  let start: readonly [Node, number] | undefined

  /**
   * An input method takes part only where a field has the focus: it would miss the first letter of a word that is typed
   * on the bare page. So a click that leaves the focus nowhere already leads to the composer.
   */
  function takeFocus() {
    const selection = getSelection()
    start = undefined
    // the sidebar's entry of the page that is shown already leads nowhere else
    const isNowhere = document.activeElement?.matches('body, .sidebar-row.is-current')
    if (!isNowhere || !selection?.isCollapsed || isDialogOpen()) return
    if (selection.anchorNode) start = [selection.anchorNode, selection.anchorOffset]
    focusComposer()
  }

  function onKey({ key, ctrlKey, metaKey, altKey, isComposing, target }: KeyboardEvent) {
    const isTaken = target instanceof Element && target.closest(TAKES_KEYS)
    if (isTaken || key.length !== 1 || ctrlKey || metaKey || altKey || isComposing || isDialogOpen()) return
    focusComposer() // the key itself then arrives there
  }

  /** A click on marked text unmarks it only after the event. */
  const onClick = () => void setTimeout(takeFocus)

  function onPress({ shiftKey }: MouseEvent) {
    if (shiftKey && start) getSelection()?.collapse(...start)
  }

  let listening: AbortController | undefined
  const release = () => listening?.abort()
  onActivated(() => {
    listening = new AbortController()
    const { signal } = listening
    addEventListener('keydown', onKey, { capture: true, signal })
    addEventListener('click', onClick, { signal })
    addEventListener('mousedown', onPress, { signal })
  })
  onDeactivated(release)
  onUnmounted(release)
}
