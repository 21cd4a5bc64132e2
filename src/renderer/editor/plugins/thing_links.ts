import { STORED_CLASS } from '../../../base/stored_html.ts'
import type { NoteEditor } from '../types.ts'

export const THING_LINK = 'data-thing-id'

const LINKED = `li[${THING_LINK}]`
const UNLINKED = `li.${STORED_CLASS.TASK_ITEM}:not([${THING_LINK}])`

export const titleOf = (line: Element): string => line.textContent.replace(/[\u200B\uFEFF]/g, '').trim()

/** The lines that belong to to-dos, each with the id of its own. */
export const linkedLines = (editor: NoteEditor): [Element, string][] =>
  [...editor.getBody().querySelectorAll(LINKED)].map((line) => [line, line.getAttribute(THING_LINK) ?? ''])

/**
 * A line keeps its to-do when an undo brings it back as it was before it had one, and when it is cut and pasted within
 * the note. The clipboard tells of no to-dos, and a copied line never gets that of another one. The answer links a line.
 * `follow` answers how to show in a line what happens to its to-do from now on.
 */
export function keepLinks(
  editor: NoteEditor,
  exists: (id: string) => boolean,
  follow: () => (line: Element) => void,
): (line: Element, id: string) => void {
  /** The to-dos that were made for lines of this note, by the lines' ids. */
  const made = new Map<string, string>()
  /** The lines that were cut last. */
  let cut: readonly { readonly id: string; readonly title: string; readonly className: string }[] = []
  let catchUp = follow()
  /** While something is being pasted: the tasks without a to-do that were there before. */
  let present: ReadonlySet<Element> | undefined
  const unlinked = () => [...editor.getBody().querySelectorAll(UNLINKED)]
  const link = (line: Element, id: string) => {
    // the emptied line from which the words were cut
    for (const [other, own] of linkedLines(editor)) if (own === id) other.removeAttribute(THING_LINK)
    line.setAttribute(THING_LINK, id)
    made.set(line.getAttribute('data-id') ?? id, id)
  }
  const isFree = (id: string) => exists(id) && !linkedLines(editor).some(([line, own]) => own === id && titleOf(line))

  editor.on('SetContent', (event) => {
    if (!(event as { isNoteInit?: boolean }).isNoteInit) return
    made.clear()
    cut = []
  })
  editor.on('Undo Redo', () =>
    editor.undoManager.amend(() => {
      for (const line of unlinked()) {
        const id = made.get(line.getAttribute('data-id') ?? '')
        if (id && isFree(id)) link(line, id)
      }
    }),
  )
  // before the clipboard is written and the lines go
  editor.on(
    'copy cut',
    ({ type }) => {
      const range = editor.selection.getRng()
      const lines = type === 'cut' ? linkedLines(editor).filter(([line]) => range.intersectsNode(line)) : []
      cut = lines.map(([line, id]) => ({ id, title: titleOf(line), className: line.className }))
      catchUp = follow()
    },
    true,
  )
  editor.on('paste', () => void (present = new Set(unlinked().filter(titleOf))), true)
  editor.on('input', (event) => {
    if ((event as unknown as InputEvent).inputType !== 'insertFromPaste' || !present) return
    const pasted = unlinked().filter((line) => !present?.has(line))
    present = undefined
    editor.undoManager.amend(() => {
      for (const line of pasted) {
        const source = cut.find(({ id, title }) => title === titleOf(line) && isFree(id))
        if (!source) continue
        link(line, source.id)
        line.className = source.className
        catchUp(line)
      }
    })
  })
  return link
}
