import { onActivated, onDeactivated, onMounted, onUnmounted } from 'vue'
import { isDialogOpen } from './open_dialog.ts'

const TEXT = 'input:not([type=checkbox]), textarea, [contenteditable]'

/** As long as the caller shows, Ctrl+A chooses all of its items. The browser would mark the words of a passing notice. */
export function useSelectAll(selectAll: () => void): void {
  function onKey(event: KeyboardEvent) {
    const { key, ctrlKey, metaKey, shiftKey, altKey, target } = event
    if (key.toLowerCase() !== 'a' || !(ctrlKey || metaKey) || shiftKey || altKey || isDialogOpen()) return
    if (target instanceof Element && target.closest(TEXT)) return
    event.preventDefault()
    selectAll()
  }
  const listen = () => addEventListener('keydown', onKey)
  const stop = () => removeEventListener('keydown', onKey)
  onMounted(listen)
  onActivated(listen)
  onDeactivated(stop)
  onUnmounted(stop)
}
