import { IdEventEmitter } from '../../../base/event/id_event_emitter.ts'
import { removeHtml } from '../../../note_format/text/html_text.ts'
import { loadPageTextEditor } from '../../editor/manager.ts'
import type { DisableModule, NoteEditor } from '../../editor/types.ts'
import { type CssVariables, setVariables } from '../devices/text_measures.ts'
import { FusionEditorHostBridge, FusionHostApi } from '../host_api.ts'
import { fontFaces } from '../styles/page_font.ts'
import textStyle from '../styles/page_text.css?inline'
import frameStyle from '../styles/editor_frame.css?inline'
import type { RelayedEditorEvents } from '../types.ts'
import { deviceTypeOf, editorSettings, type FusionEditorOptions } from './editor_settings.ts'
import { EditorStart, type Launch } from './editor_start.ts'

const START_LINE = /(<[^<>]*?) data-start-line="\d+"/g

interface WrapperEvents extends RelayedEditorEvents {
  ed_wheel: [WheelEvent]
  ed_resize: []
}

interface Content {
  readonly html: string
  /** Runs whenever the editor has put this content, or an undo step of it, in place. */
  readonly onShown?: ((editor: NoteEditor) => void) | undefined
}

/** The one editor of page text. Whatever is asked of it before it has started holds from then on; the last call wins. */
export class FusionEditorWrapper extends IdEventEmitter<WrapperEvents> {
  private static instance: FusionEditorWrapper | undefined

  /** The wrapper that exists, unless its editor gave up or has left the page. */
  static getInstance(options: FusionEditorOptions, setup: (wrapper: FusionEditorWrapper) => void): FusionEditorWrapper {
    if (this.instance?.isEditorDomMissing()) {
      this.instance.log('editor_dom_missing_reinit')
      this.instance.destroy()
    }
    if (!this.instance) {
      this.instance = new FusionEditorWrapper(options)
      setup(this.instance)
      void this.instance.start.initEditor()
    }
    return this.instance
  }

  private readonly options: FusionEditorOptions
  private readonly start: EditorStart
  private readonly listening = new AbortController()
  private editor: NoteEditor | undefined
  private frameWindow: Window | null | undefined
  private content: Content | undefined
  /** False while the editor does not hold the text of the page that is shown. It is locked then. */
  private hasSetContent = false
  private isEditable = true
  private onWritable: (() => void) | undefined
  private zoomScale = 1
  private properties: CssVariables

  private constructor(options: FusionEditorOptions) {
    super()
    this.options = options
    this.properties = options.properties
    this.start = new EditorStart({
      selector: options.selector,
      load: () => this.load(),
      prepare: (editor) => this.prepare(editor),
      log: (action, data) => this.log(action, data),
    })
  }

  getEditor(): NoteEditor | undefined {
    return this.editor
  }

  /** Loading is no edit: there is nothing to save or to undo. */
  setContent(html: string, onShown?: Content['onShown']): void {
    // the schema drops line numbers anyway, and only blocks without them open fast
    this.content = { html: html.replace(START_LINE, '$1'), onShown }
    this.hasSetContent = true
    this.showContent()
  }

  /** Empties and locks the editor until the next content is set. */
  clearContent(): void {
    this.content = undefined
    this.hasSetContent = false
    this.onWritable = undefined
    this.showContent()
  }

  updateHasSetContent(value: boolean): void {
    this.hasSetContent = value
    this.applyLock()
  }

  /** The editor has started and holds its page's text. */
  get isReady(): boolean {
    return this.hasSetContent && this.editor !== undefined
  }

  getContent(): string {
    return this.editor?.getContent() ?? ''
  }

  getContentText(): string {
    return removeHtml(this.getContent())
  }

  /** In pixels of the page. */
  getEditorHeight(): number | undefined {
    const body = this.editor?.getBody()
    return body && body.offsetHeight - Number.parseFloat(getComputedStyle(body).paddingBottom)
  }

  getChangeState(): boolean {
    return this.hasSetContent && this.editor?.isChanged === true
  }

  setChangeState(isChanged: boolean): void {
    if (this.editor) this.editor.isChanged = isChanged
  }

  execCommand(command: string, ui?: boolean, value?: unknown): void {
    this.editor?.execCommand(command, ui, value)
  }

  setContenteditable(isEditable: boolean): void {
    this.isEditable = isEditable
    this.applyLock()
  }

  focus(isAtEnd = false): void {
    const { editor } = this
    if (!editor?.getBody().isContentEditable) return
    editor.focus()
    if (!isAtEnd) return
    editor.selection.select(editor.getBody(), true)
    editor.selection.collapse(false)
  }

  /** Runs the action once the page's text can be written in, unless another page is shown by then. */
  whenWritable(action: () => void): void {
    this.onWritable = action
    this.tellWritable()
  }

  private tellWritable(): void {
    const { onWritable } = this
    if (!onWritable || !this.isReady || !this.isEditable) return
    this.onWritable = undefined
    onWritable()
  }

  setEditorProperties(properties: CssVariables): void {
    this.properties = properties
    if (!this.editor) return
    const root = this.editor.getDoc().documentElement
    for (const element of [root, this.editor.getBody()]) setVariables(element, properties)
  }

  /**
   * Menus and bars are placed by what the frame reports, and would shrink with the page. So the editor's box is scaled
   * back to the screen's size, and its document is scaled in its place.
   */
  updateZoomVal(scale: number): void {
    if (scale === this.zoomScale) return
    this.zoomScale = scale
    this.applyZoom()
  }

  private applyZoom(): void {
    const { editor, zoomScale: scale } = this
    if (!editor) return
    for (const element of [editor.getContainer(), editor.getDoc().documentElement, editor.getBody()])
      element.style.setProperty('--zoom-scale', String(scale))
    editor.getContainer().classList.toggle('is-zoomed', this.options.useZoom)
    editor.execCommand('mceAutoResize')
  }

  setDarkMode(isDark: boolean): void {
    // a frame whose scheme differs from that of its element is painted opaque
    for (const element of [this.editor?.iframeElement, this.editor?.getDoc().documentElement])
      element?.style.setProperty('color-scheme', isDark ? 'dark' : 'light', 'important')
  }

  /** A frame that was taken out of the page and put back has lost its document. */
  isEditorDomMissing(): boolean {
    if (!this.editor) return this.start.initFailed
    const frame = this.editor.iframeElement
    return this.editor.removed || !frame?.isConnected || frame.contentWindow !== this.frameWindow
  }

  destroy(): void {
    this.listening.abort()
    this.removeAllListeners()
    this.editor = undefined
    this.start.stop()
    if (FusionEditorWrapper.instance === this) FusionEditorWrapper.instance = undefined
  }

  private log(action: string, data?: string): void {
    this.emit('ed_log', { action, ...(data !== undefined && { data }), timestamp: Date.now() })
  }

  private async load(): Promise<Launch> {
    const [manager, { styleWithoutFonts }] = await Promise.all([
      loadPageTextEditor(),
      import('../../editor/frame/content_style.ts'),
    ])
    return (onSetup, onStart) => {
      this.editor = undefined
      window.deviceType = deviceTypeOf(this.options.renderType)
      FusionEditorHostBridge.init()
      return manager.init({
        ...editorSettings(this.options),
        content_style: [fontFaces, styleWithoutFonts, textStyle, frameStyle].join('\n'),
        setup: (editor) => onSetup(editor as NoteEditor),
        init_instance_callback: (editor) => onStart(editor as NoteEditor),
      })
    }
  }

  private prepare(editor: NoteEditor): void {
    this.editor = editor
    this.frameWindow = editor.iframeElement?.contentWindow
    editor.getDoc().documentElement.dir = this.options.config.directionality
    this.initDarkMode()
    this.setEditorProperties(this.properties)
    this.applyZoom()
    this.relayEvents(editor)
    this.showContent()
  }

  private initDarkMode(): void {
    if (this.options.config.disableDarkMode) return this.setDarkMode(false)
    const night = matchMedia('(prefers-color-scheme: dark)')
    night.addEventListener('change', () => this.setDarkMode(night.matches), { signal: this.listening.signal })
    this.setDarkMode(night.matches)
  }

  private relayEvents(editor: NoteEditor): void {
    // a listener that answered false would end the event for the editor's own listeners
    const relay = (events: string, name: 'ed_nodeChange' | 'ed_blur' | 'ed_tap' | 'ed_mouseleave') =>
      editor.on(events, (event) => void this.emit(name, event))
    editor.on('input change Undo Redo', (event) => {
      editor.isChanged = true
      this.emit(event.type === 'input' ? 'ed_input' : 'ed_change', event)
    })
    relay('NodeChange', 'ed_nodeChange')
    relay('blur', 'ed_blur')
    relay('tap', 'ed_tap')
    relay('mouseleave', 'ed_mouseleave')
    editor.on('contextmenu', (event) => void this.emit('ed_contextmenu', event))
    editor.on('click', () => void this.emit('ed_click'))
    editor.on('ResizeWindow ResizeEditor', () => void this.emit('ed_resize'))
    editor.on('hideHelpSidebar', () => void this.emit('ed_hideHelpSidebar'))
    editor.on('pickImage', () => FusionHostApi.MCEAPI.pickImage?.())
    editor.on('pickImageFromCloud', () => FusionHostApi.MCEAPI.pickImageFromCloud?.())
    editor.on('dblclick', ({ target }) => {
      const name = (target as Element).getAttribute?.('data-mce-jmq-id')
      if (name) FusionHostApi.MCEAPI.previewImage?.(name)
    })
    editor.on('SetContent Undo Redo', () => this.content?.onShown?.(editor))

    const frame = editor.getDoc()
    const active = { passive: false, signal: this.listening.signal }
    frame.addEventListener('keydown', (event) => this.emit('ed_keydown', event), active)
    // The browser scrolls the frame to a caret that has left it before it could grow. Text must stay under its ink.
    frame.addEventListener('scroll', () => followCaret(editor), active)
    frame.addEventListener('wheel', (event) => event.ctrlKey && this.emit('ed_wheel', event), active)
    if (!this.options.config.defaultZoomScalePercent) return
    for (const type of ['touchstart', 'touchmove', 'touchend'] as const)
      frame.addEventListener(type, (event) => this.emit(`ed_${type}`, event), active)
  }

  private showContent(): void {
    const { editor } = this
    if (!editor) return
    // a word that an input method is still composing ends here, before the next page's text comes
    editor.getBody().blur()
    editor.setContent(this.content?.html ?? '', { isNoteInit: true })
    editor.execCommand('mceAutoResize')
    editor.dispatch('contexttoolbar-hide')
    editor.undoManager.reset()
    editor.isChanged = false
    this.applyLock()
  }

  private applyLock(): void {
    const { editor } = this
    if (!editor) return
    const isLocked = !this.isEditable || !this.hasSetContent
    editor.getBody().contentEditable = String(!isLocked)
    editor.getContainer().classList.toggle('has-text', this.hasSetContent)
    for (const name of Object.keys(editor.disableModule)) editor.disableModule[name as keyof DisableModule] = isLocked
    this.tellWritable()
  }
}

function followCaret(editor: NoteEditor): void {
  const frame = editor.getWin()
  if (!frame.scrollX && !frame.scrollY) return
  editor.execCommand('mceAutoResize')
  frame.scrollTo(0, 0)
  if (!editor.hasFocus()) return
  editor.selection.getEnd().scrollIntoView({ block: 'nearest', inline: 'nearest' })
  // that moves the frame too, by the width that its text has before it is scaled
  frame.scrollTo(0, 0)
}
