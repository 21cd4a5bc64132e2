import { onScopeDispose } from 'vue'

/** For what was measured in pixels: the user has chosen another text size while it stands there. */
export function onTextSizeChange(listener: () => void): void {
  const root = new MutationObserver(listener)
  root.observe(document.documentElement, { attributeFilter: ['data-font-size'] })
  onScopeDispose(() => root.disconnect())
}
