/*
 * Works as a switch with one piece of state: `look` is undefined while the painter is off. The
 * command stores the look at the start of the selection, or drops the stored one if there is any.
 * The next mouseup that leaves words selected applies it and switches off, as Escape does.
 */
import type { NoteEditor } from '../types.ts'

const FORMATS = ['bold', 'italic', 'underline', 'strikethrough', 'subscript', 'superscript']
const STYLES = { forecolor: 'color', hilitecolor: 'background-color' } as const

/** Takes the look of the selected words and gives it to the next ones that are selected. */
export function formatPainterPlugin(editor: NoteEditor): void {
  let look: { names: string[]; values: [string, string][] } | undefined
  const set = (next: typeof look) => {
    look = next
    editor.getBody().style.cursor = next ? 'copy' : ''
    editor.nodeChanged()
  }
  const take = () => {
    const node = editor.selection.getStart()
    // Takes each style from the nearest element upwards that has it; a style found nowhere is left
    // out.
    const values = Object.entries(STYLES).flatMap(([format, style]): [string, string][] => {
      const holder = editor.dom.getParent(node, (one) => !!editor.dom.getStyle(one as HTMLElement, style))
      const value = holder ? editor.dom.getStyle(holder as HTMLElement, style) : ''
      return value ? [[format, value]] : []
    })
    set({ names: FORMATS.filter((name) => editor.queryCommandState(name)), values })
  }
  editor.addCommand('mceToggleFormatPainter', () => (look ? set(undefined) : take()))
  editor.addQueryStateHandler('mceToggleFormatPainter', () => look !== undefined)
  editor.on('mouseup', () => {
    if (!look) return
    const { names, values } = look
    // The browser may settle the selection only after mouseup, so it is read a moment later. A
    // mere click leaves it collapsed, and the painter stays on.
    setTimeout(() => {
      if (editor.removed || editor.selection.isCollapsed()) return
      editor.undoManager.transact(() => {
        // Everything is removed first, so that a plain look also makes bold words plain.
        for (const name of [...FORMATS, ...Object.keys(STYLES)]) editor.formatter.remove(name, { value: null })
        for (const name of names) editor.formatter.apply(name)
        for (const [name, value] of values) editor.formatter.apply(name, { value })
      })
      set(undefined)
    })
  })
  editor.on('keydown', ({ key }) => {
    if (look && key === 'Escape') set(undefined)
  })
}
