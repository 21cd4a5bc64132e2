import type { NoteEditor } from '../types.ts'

/** What no note stores of a table: chosen in the core's dialog, it would be gone at the next opening. */
const NOT_STORED = new Set(['cellspacing', 'cellpadding', 'align', 'borderstyle'])

type Dialog = Parameters<NoteEditor['windowManager']['open']>[0]

export function setupTableProperties(editor: NoteEditor): void {
  editor.on('init', () => {
    const { windowManager } = editor
    const open = windowManager.open.bind(windowManager)
    const openStored = (dialog: Dialog, ...args: unknown[]) => {
      const isOfTable = dialog.title === 'Table Properties'
      return (open as (...all: unknown[]) => unknown)(isOfTable ? withStoredFields(dialog) : dialog, ...args)
    }
    windowManager.open = openStored as typeof open
  })
}

function withStoredFields({ body, initialData, onSubmit, ...dialog }: Dialog): Dialog {
  const shown = Object.entries(initialData ?? {}).filter(([name]) => !NOT_STORED.has(name))
  return {
    ...dialog,
    body: withoutFields(body) as Dialog['body'],
    initialData: Object.fromEntries(shown),
    // the core asks for all of its fields
    onSubmit: (api) => onSubmit?.({ ...api, getData: () => ({ ...initialData, ...api.getData() }) }),
  }
}

/** Dialogs are made of nested lists of parts. */
function withoutFields(part: unknown): unknown {
  if (Array.isArray(part)) return part.filter(({ name }) => !NOT_STORED.has(name)).map(withoutFields)
  if (typeof part !== 'object' || part === null) return part
  return Object.fromEntries(Object.entries(part).map(([key, value]) => [key, withoutFields(value)]))
}
