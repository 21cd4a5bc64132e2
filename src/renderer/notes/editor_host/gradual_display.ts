import { theEditor } from './editor_instance.ts'

/** A note with fewer characters and fewer paragraphs than these is rendered in one go. */
const LONG = 150_000
const MANY_PARAGRAPHS = 2000
const FIRST_BLOCKS = 100
const MORE_BLOCKS = 300

let finish: (() => void) | undefined

/**
 * Drawing a book's worth of text takes most of a second. So its beginning is drawn with the content, where it can be
 * written in at once, and the rest in the pauses that follow. Called before the content is set.
 */
export function drawGradually(html: string): void {
  drawAll()
  const editor = theEditor()
  const isLong = html.length >= LONG || html.split('</p>').length > MANY_PARAGRAPHS
  if (!editor || !isLong) return
  const style = editor.getDoc().head.appendChild(editor.getDoc().createElement('style'))
  let shown = 0
  let idle = 0
  const more = () => {
    shown += shown ? MORE_BLOCKS : FIRST_BLOCKS
    if (shown > FIRST_BLOCKS && shown >= editor.getBody().childElementCount) return drawAll()
    style.textContent = `.mce-content-body > :nth-child(n + ${shown + 1}) { display: none !important; }`
    idle = requestIdleCallback(() => void moreAfterFont(), { timeout: 200 })
  }
  // When the whole font is put in place, everything that is drawn by then is laid out again.
  const moreAfterFont = async () => {
    await editor.fontLoading
    if (style.isConnected) more()
  }
  // Select all, the note's end, the outline and the search lead to places that are not drawn yet.
  const panels = editor.getContainer()
  const drawForShortcut = ({ ctrlKey, metaKey }: KeyboardEvent) => {
    if (ctrlKey || metaKey) drawAll()
  }
  editor.on('keydown', drawForShortcut, true)
  panels.addEventListener('pointerdown', drawAll, true)
  finish = () => {
    editor.off('keydown', drawForShortcut)
    panels.removeEventListener('pointerdown', drawAll, true)
    cancelIdleCallback(idle)
    style.remove()
  }
  more()
}

/** Whatever needs the whole text on screen asks for it first: reading it, or going to a place further down. */
export function drawAll(): void {
  const end = finish
  finish = undefined
  end?.()
}
