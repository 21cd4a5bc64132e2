import type { NoteEditor } from '../types.ts'

/**
 * With `autoresize_editor_height` on, the editor is as high as its text and the page around it scrolls; otherwise it
 * fills its place and scrolls itself. Hosts switch the option while the editor runs and ask for `mceAutoResize`.
 */
export function setupAutoresize(editor: NoteEditor): void {
  editor.options.register('autoresize_editor_height', { processor: 'boolean', default: false })
  editor.options.register('autoresize_bottom_margin', { processor: 'number', default: 50 })
  let height = ''
  const resize = () => {
    const container = editor.getContainer()
    const root = editor.getDoc()?.documentElement
    if (!container || !root) return
    const isGrowing: boolean = editor.options.get('autoresize_editor_height')
    root.classList.toggle('grows', isGrowing)
    const chrome = container.offsetHeight - editor.getContentAreaContainer().offsetHeight
    const wanted = isGrowing
      ? `${Math.ceil(root.getBoundingClientRect().height + chrome + editor.options.get('autoresize_bottom_margin'))}px`
      : fullHeight(editor, container)
    if (wanted === height && container.style.height === height) return
    height = wanted
    container.style.height = height
    editor.dispatch('ResizeEditor')
  }
  editor.on('PreInit', () => editor.addCommand('mceAutoResize', resize))
  editor.on('init', () => {
    resize()
    const observer = new ResizeObserver(() => {
      if (editor.options.get('autoresize_editor_height')) requestAnimationFrame(resize)
    })
    observer.observe(editor.getBody())
    editor.on('remove', () => observer.disconnect())
  })
}

/** In a place without a height of its own the editor keeps the one that the host configured. */
function fullHeight(editor: NoteEditor, container: HTMLElement): string {
  const before = container.style.height
  container.style.height = '100%'
  const hasRoom = editor.getContentAreaContainer().offsetHeight > 0
  container.style.height = before
  return hasRoom ? '100%' : `${Number.parseInt(String(editor.options.get('height')), 10) || 400}px`
}
