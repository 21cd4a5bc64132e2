import { isWrapperItem } from '../model/lists.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { selectedBlocks } from './selection.ts'

const COMMANDS = { JustifyLeft: 'left', JustifyCenter: 'center', JustifyRight: 'right', JustifyFull: 'justify' }
/** What keeps its alignment when the note is saved. Lists, rows and pictures do not. */
const ALIGNED = 'p,h1,h2,h3,li,td,th'

/** Aligns lines and cells; a picture stands where the words of its paragraph do. */
export function setupAlignment(editor: NoteEditor, profile: EditorProfile): void {
  editor.on('PreInit', () => {
    for (const [command, side] of Object.entries({ ...COMMANDS, JustifyNone: '' })) {
      const name = side && `align${side}`
      if (name) editor.formatter.register(name, { selector: ALIGNED, styles: { textAlign: side }, inherit: false })
      // the text of a page has no place for it
      editor.addCommand(command, () => {
        if (profile.kind === 'rich') align(editor, side)
      })
    }
  })
}

/** A second call with the same side takes it away. */
function align(editor: NoteEditor, side: string) {
  const elements = alignedElements(editor)
  const isOff = elements.every((element) => element.style.textAlign === side)
  for (const element of elements) {
    editor.dom.setStyle(element, 'text-align', isOff ? '' : side)
    // the way in which other versions align a picture would hold against it
    for (const image of element.querySelectorAll('img'))
      editor.dom.setStyles(image, { 'margin-left': '', 'margin-right': '' })
  }
  editor.nodeChanged()
}

function alignedElements(editor: NoteEditor): HTMLElement[] {
  const cells = editor.getBody().querySelectorAll<HTMLElement>(':is(td,th)[data-mce-selected]')
  if (cells.length) return [...cells]
  const blocks = selectedBlocks(editor)
  // words can stand in a cell without a paragraph
  const cell = editor.selection.getStart().closest<HTMLElement>('td,th')
  if (!blocks.length) return cell ? [cell] : []
  const range = editor.selection.getRng()
  return blocks.flatMap((block) => {
    if (block.matches('p,h1,h2,h3')) return [block as HTMLElement]
    const lines = [...block.querySelectorAll<HTMLElement>('li,td,th')]
    return lines.filter((line) => !isWrapperItem(line) && range.intersectsNode(line))
  })
}
