import { onActivated, onDeactivated, onUnmounted } from 'vue'

const TAKES_KEYS =
  'input, textarea, select, button, a[href], [contenteditable], [role=button], [role=link], [role=dialog]'

/** Whatever is typed where nothing takes it belongs to the question. */
export function useTypingAnywhere(focusComposer: () => void): void {
  const isBehindDialog = () =>
    [...document.querySelectorAll('[aria-modal="true"]')].some((one) => one.checkVisibility())

  function onKey({ key, ctrlKey, metaKey, altKey, isComposing, target }: KeyboardEvent) {
    const isTaken = target instanceof Element && target.closest(TAKES_KEYS)
    if (isTaken || key.length !== 1 || ctrlKey || metaKey || altKey || isComposing || isBehindDialog()) return
    focusComposer() // the key itself then arrives there
  }

  /** Where the last click was, from which the next one with Shift marks the text. */
  let start: readonly [Node, number] | undefined

  /**
   * An input method takes part only where a field has the focus: it would miss the first letter of a word that is typed
   * on the bare page. So a click that marks nothing and leaves the focus nowhere already leads to the composer.
   */
  function onClick() {
    const selection = getSelection()
    start = undefined
    if (document.activeElement !== document.body || !selection?.isCollapsed || isBehindDialog()) return
    if (selection.anchorNode) start = [selection.anchorNode, selection.anchorOffset]
    focusComposer()
  }

  function onPress({ shiftKey }: MouseEvent) {
    if (shiftKey && start) getSelection()?.collapse(...start)
  }

  function release() {
    removeEventListener('keydown', onKey, true)
    removeEventListener('click', onClick)
    removeEventListener('mousedown', onPress)
  }
  onActivated(() => {
    addEventListener('keydown', onKey, true)
    addEventListener('click', onClick)
    addEventListener('mousedown', onPress)
  })
  onDeactivated(release)
  onUnmounted(release)
}
