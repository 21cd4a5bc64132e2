import { cleanPastedHtml } from '../model/pasted_html.ts'
import { markdownToNote } from '../model/markdown.ts'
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
  let text = ''
  let blocks: Element[] = []
  let frame = 0
  let isOpen = false

  const draw = () => {
    frame = 0
    if (editor.removed || !isOpen) return
    const content = cleanPastedHtml(markdownToNote(text), true)
    const made = [...content.children]
    for (const block of made) block.setAttribute('data-id', generateId())
    const [first] = blocks
    if (!first?.isConnected) return
    first.before(...made)
    for (const old of blocks) old.remove()
    const last = made.at(-1)
    if (last) blocks = made
    else {
      blocks = [editor.dom.create('p', {}, '<br>')]
      editor.getBody().append(...blocks)
    }
  }
  const start = (markdown: string) => {
    text = markdown
    isOpen = true
    let at: Node | null = editor.selection.getStart()
    while (at && at.parentNode !== editor.getBody()) at = at.parentNode
    const place = editor.dom.create('p', {}, '<br>')
    const current = at as Element | null
    if (!current) editor.getBody().append(place)
    else if (current.tagName === 'P' && !current.textContent?.trim() && !current.querySelector('img'))
      current.replaceWith(place)
    else current.after(place)
    blocks = [place]
    if (text) draw()
    editor.dispatch(EVENTS.start)
  }
  const add = (markdown: string) => {
    if (!isOpen) return
    text += markdown
    // Pieces arrive faster than anyone reads.
    frame ||= requestAnimationFrame(() => editor.undoManager.ignore(draw))
    editor.dispatch(EVENTS.middle)
  }
  const end = (markdown: string) => {
    if (!isOpen) return
    text += markdown
    cancelAnimationFrame(frame)
    editor.undoManager.transact(() => {
      draw()
      editor.execCommand('UpdateListStore', false, undefined, { skip_focus: true })
    })
    isOpen = false
    editor.dispatch(EVENTS.end)
    editor.dispatch('input', new InputEvent('input', { inputType: 'insertText' }))
    editor.dispatch(EVENTS.complete)
  }
  const markdownOf = (value: unknown) => (value as { md?: string } | undefined)?.md ?? ''
  editor.addCommand('JmqMdRenderStart', (_ui, value) => editor.undoManager.ignore(() => start(markdownOf(value))))
  editor.addCommand('JmqMdRenderMiddle', (_ui, value) => add(markdownOf(value)))
  editor.addCommand('JmqMdRenderEnd', (_ui, value) => end(markdownOf(value)))
  // A text that belongs to another note stops.
  editor.on('SetContent', (event) => {
    if ((event as { isNoteInit?: boolean }).isNoteInit) isOpen = false
  })
  return { getEventNames: () => EVENTS }
}
