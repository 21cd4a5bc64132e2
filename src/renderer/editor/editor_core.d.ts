declare module 'virtual:editor-core' {
  import type { HugeRTE } from 'hugerte'

  /** A fresh editor core with its theme, model, icons and stock plug-ins; leaves no global name behind. */
  export function createEditorManager(): HugeRTE
}
