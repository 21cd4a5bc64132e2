import { onActivated, onDeactivated, onMounted, onUnmounted } from 'vue'
import { isDialogOpen } from './open_dialog.ts'

const TEXT = 'input:not([type=checkbox]), textarea, [contenteditable]'

/** As long as the caller shows, this letter with Ctrl or Command acts on all of it, and not in the browser's own way. */
export function usePageKey(letter: string, act: () => void): void {
  function onKey(event: KeyboardEvent) {
    if (!isWithCtrl(event, letter) || isDialogOpen()) return
    if (event.target instanceof Element && event.target.closest(TEXT)) return
    event.preventDefault()
    act()
  }
  const listen = () => addEventListener('keydown', onKey)
  const stop = () => removeEventListener('keydown', onKey)
  onMounted(listen)
  onActivated(listen)
  onDeactivated(stop)
  onUnmounted(stop)
}

export const isWithCtrl = ({ key, ctrlKey, metaKey, shiftKey, altKey }: KeyboardEvent, letter: string): boolean =>
  key.toLowerCase() === letter && (ctrlKey || metaKey) && !shiftKey && !altKey
