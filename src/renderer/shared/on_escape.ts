import { onScopeDispose } from 'vue'

/** For a window that stands over another one like a dialog. Whoever needs the key for himself keeps it from the window. */
export function onEscape(act: () => void): void {
  const onKey = ({ key }: KeyboardEvent) => {
    if (key === 'Escape') act()
  }
  window.addEventListener('keydown', onKey)
  onScopeDispose(() => window.removeEventListener('keydown', onKey))
}
