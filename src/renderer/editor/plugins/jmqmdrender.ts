import { cleanPastedHtml } from '../model/pasted_html.ts'
import { streamToNote } from '../model/markdown.ts'
import { generateId } from '../model/ids.ts'
import type { NoteEditor } from '../types.ts'

const EVENTS = {
  start: 'JmqMdRenderStartEvent',
  middle: 'JmqMdRenderMiddleEvent',
  end: 'JmqMdRenderEndEvent',
  complete: 'JmqMdRenderCompleteEvent',
} as const

/** Writes a text into the note while it is still being received; the whole text is one undo step. */
export function markdownRenderPlugin(editor: NoteEditor) {
  let converter = streamToNote()
  /** What has come since the last drawing. */
  let piece = ''
  let hasText = false
  /** What further pieces may still change. Everything before it stays as it is drawn. */
  let open: Element[] = []
  /** The empty line whose place the text takes. */
  let replaced: Element | undefined
  let frame = 0
  let isOpen = false

  const emptyLine = () => editor.dom.create('p', {}, '<br>')
  const draw = () => {
    frame = 0
    const [first] = open
    if (editor.removed || !isOpen || !first?.isConnected) return
    const html = converter.renderPiece(piece)
    piece = ''
    const made = blocksOf(html.open)
    if (!made.length) made.push(emptyLine())
    first.before(...blocksOf(html.finished), ...made)
    for (const old of open) old.remove()
    open = made
  }
  const take = (markdown: string) => {
    piece += markdown
    hasText ||= markdown.trim() !== ''
  }
  const start = (markdown: string) => {
    converter = streamToNote()
    piece = ''
    hasText = false
    isOpen = true
    let at: Node | null = editor.selection.getStart()
    while (at && at.parentNode !== editor.getBody()) at = at.parentNode
    const place = emptyLine()
    // the title may have the caret
    const current = (at ?? editor.getBody().lastElementChild) as Element | null
    const isEmpty = current?.tagName === 'P' && !current.textContent?.trim() && !current.querySelector('img')
    replaced = isEmpty ? current : undefined
    if (isEmpty) current.replaceWith(place)
    else if (current) current.after(place)
    else editor.getBody().append(place)
    open = [place]
    take(markdown)
    if (hasText) draw()
    editor.dispatch(EVENTS.start)
  }
  const add = (markdown: string) => {
    if (!isOpen) return
    take(markdown)
    // Pieces arrive faster than anyone reads.
    frame ||= requestAnimationFrame(() => editor.undoManager.ignore(draw))
    editor.dispatch(EVENTS.middle)
  }
  const end = (markdown: string) => {
    if (!isOpen) return
    take(markdown)
    cancelAnimationFrame(frame)
    frame = 0
    if (hasText)
      editor.undoManager.transact(() => {
        draw()
        editor.execCommand('UpdateListStore', false, undefined, { skip_focus: true })
      })
    else editor.undoManager.ignore(() => open[0]?.replaceWith(...(replaced ? [replaced] : [])))
    isOpen = false
    editor.dispatch(EVENTS.end)
    if (hasText) editor.dispatch('input', new InputEvent('input', { inputType: 'insertText' }))
    editor.dispatch(EVENTS.complete)
  }
  const markdownOf = (value: unknown) => (value as { md?: string } | undefined)?.md ?? ''
  editor.addCommand('JmqMdRenderStart', (_ui, value) => editor.undoManager.ignore(() => start(markdownOf(value))))
  editor.addCommand('JmqMdRenderMiddle', (_ui, value) => add(markdownOf(value)))
  editor.addCommand('JmqMdRenderEnd', (_ui, value) => end(markdownOf(value)))
  // The commands that bring the text come many times a second; its end makes the one step.
  editor.on('BeforeAddUndo', (event) => {
    const { command = '' } = (event.originalEvent ?? {}) as { command?: string }
    if (isOpen && /^jmq/i.test(command)) event.preventDefault()
  })
  // A text that belongs to another note stops.
  editor.on('SetContent', (event) => {
    if ((event as { isNoteInit?: boolean }).isNoteInit) isOpen = false
  })
  return { getEventNames: () => EVENTS }
}

function blocksOf(html: string): Element[] {
  const blocks = [...cleanPastedHtml(html, true).children]
  for (const block of blocks) {
    block.setAttribute('data-id', generateId())
    // a report's line names the notes that it leads to
    for (const link of block.querySelectorAll('a[href^="#"]'))
      link.setAttribute('data-rep-id', link.getAttribute('href')?.slice(1) ?? '')
  }
  return blocks
}
