import type { Listener } from '../../../base/event/event_emitter.ts'
import { deepCopy, ensureUniqueUids, isMindMapNode, type MindMapNode } from '../data/mind_map_node.ts'
import { CommandRegistry } from './command_registry.ts'
import type { CommandName, Commands } from './command_table.ts'
import { registerCoreCommands } from './core_commands.ts'
import { registerDefaultShortcuts } from './default_shortcuts.ts'
import { caretOffset } from './edit_box.ts'
import type { EngineEvents } from './engine_events.ts'
import type { Point } from './geometry.ts'
import { KeyCommand } from './key_command.ts'
import './mind_map.css'
import { MindMapEvent } from './mind_map_event.ts'
import { registerNodeFieldCommands } from './node_field_commands.ts'
import { bindNodePointer } from './node_pointer.ts'
import { type ConstructionOptions, MindMapOptions } from './options.ts'
import { MindMapPluginManager, type PluginClass } from './plugin_manager.ts'
import { Renderer } from './renderer.ts'
import { createSvg } from './svg.ts'
import { loadFont } from './text_measure.ts'
import { type Theme, themeCss, themeNamed } from './theme.ts'
import { MindMapView, type ViewData } from './view.ts'
import { bindViewInput } from './view_input.ts'

/** One mind map in an element of the page. It knows neither windows nor notes. */
export class MindMap {
  static readonly plugins = new MindMapPluginManager()

  /** Only engines built afterwards get the plug-in. */
  static usePlugin(plugin: PluginClass, pluginOpt?: unknown): typeof MindMap {
    MindMap.plugins.usePlugin(plugin, pluginOpt)
    return MindMap
  }

  readonly opt: ConstructionOptions
  readonly el: HTMLElement
  readonly themeConfig: Theme
  readonly nodeDraw = createSvg('g')
  /** Above the nodes: for what a plug-in shows in the drawing's units. */
  readonly otherDraw = createSvg('g')
  readonly draw = createSvg('g', {}, this.nodeDraw, this.otherDraw)
  readonly svg = createSvg('svg', {}, this.draw)
  readonly event: MindMapEvent
  readonly keyCommand: KeyCommand
  readonly command: CommandRegistry
  readonly renderer: Renderer
  readonly view: MindMapView
  width = 0
  height = 0
  /** A selection rectangle is being drawn. */
  isSelecting = false
  /** The outline edits the tree without drawing it: the node objects are behind until the next `render`. */
  isOutlineShown = false
  private readonly life = new AbortController()
  /** Aborted by `destroy`; every listener on the page is bound with it. */
  readonly signal = this.life.signal
  private readonly styles = new Map<string, HTMLStyleElement>()

  constructor(options: ConstructionOptions) {
    this.opt = { ...options }
    this.el = options.el
    this.themeConfig = themeNamed(options.theme)
    this.el.classList.add('qtx-container')
    this.el.tabIndex = -1
    this.svg.classList.add(`qtx-${options.deviceType ?? 'web'}`)
    this.el.prepend(this.svg)
    this.measureContainer()
    this.appendCss('theme', themeCss(this.themeConfig))

    this.event = new MindMapEvent(this)
    this.keyCommand = new KeyCommand(this)
    this.command = new CommandRegistry(this)
    this.renderer = new Renderer(this)
    this.view = new MindMapView(this)
    registerCoreCommands(this)
    registerNodeFieldCommands(this)
    registerDefaultShortcuts(this)
    bindNodePointer(this)
    bindViewInput(this)
    MindMap.plugins.init(this)
    if (isMindMapNode(options.data)) this.setData(options.data, 'first')
    this.view.setTransformData(options.viewData)
  }

  /** Resolves when the fonts are there in which Latin letters are measured; a map drawn before moves a little. */
  async loadFonts(): Promise<void> {
    const { root, node } = this.themeConfig
    await Promise.all([root, node].map((style) => loadFont(style, MindMapOptions.emptyTextMeasureHeightText)))
  }

  /**
   * Shows a copy of the tree, or nothing. The mode "first" marks a load, which is no change. A text being typed is
   * dropped with the tree that it belonged to.
   */
  setData(tree: MindMapNode | undefined, mode?: string, done?: () => void): void {
    this.command.addHistory.flush()
    this.renderer.load(deepCopy(tree))
    this.command.originAddHistory(mode)
    this.emit('set_data')
    this.render(done)
    if (tree && this.opt.autoFocus) this.focusUnlessWriting()
  }

  /** Shows a newer state of the same map, and begins its history anew. View, selection and caret stay. */
  update(tree: MindMapNode): void {
    const { command, renderer } = this
    const { textEdit } = renderer
    const caret = textEdit.isEditing() ? caretOffset(textEdit.textEditNode) : undefined
    const newer = deepCopy(tree)
    ensureUniqueUids(newer)
    command.clearHistory()
    renderer.restore(newer)
    command.originAddHistory('first')
    if (caret !== undefined && renderer.onlyActiveNode) textEdit.show(renderer.onlyActiveNode, caret)
    this.emit('update_data')
  }

  /** A copy of the tree; none while the canvas is empty. */
  getData(): MindMapNode | undefined {
    return deepCopy(this.renderer.renderTree)
  }

  execCommand<K extends CommandName>(name: K, ...args: Commands[K]): void {
    this.command.exec(name, ...args)
  }

  render(done?: () => void): void {
    this.renderer.render()
    done?.()
  }

  /** Measures and builds every node anew. */
  reRender(): void {
    for (const node of this.renderer.nodes) node.content = undefined
    this.render()
  }

  /** What was in the middle of the container stays there. */
  resize(): void {
    const { width, height, view } = this
    this.measureContainer()
    if (this.width === width && this.height === height) return
    view.x += ((this.width - width) / 2) * (1 - view.scale)
    view.y += ((this.height - height) / 2) * (1 - view.scale)
    this.render()
    view.transform()
    this.emit('resize')
  }

  focus(): void {
    if (!this.el.contains(document.activeElement)) this.el.focus({ preventScroll: true })
  }

  focusUnlessWriting(): void {
    if (!document.activeElement?.matches('input, textarea, [contenteditable], [role=dialog], [role=dialog] *'))
      this.focus()
  }

  /** From client coordinates to the container's. */
  toPos(clientX: number, clientY: number): Point {
    const { left, top } = this.el.getBoundingClientRect()
    return { x: clientX - left, y: clientY - top }
  }

  getTransformData(): ViewData {
    return this.view.getTransformData()
  }

  setTransformData(viewData: ViewData | undefined): void {
    this.view.setTransformData(viewData)
  }

  appendCss(key: string, css: string): void {
    this.removeAppendCss(key)
    this.styles.set(
      key,
      document.head.appendChild(Object.assign(document.createElement('style'), { textContent: css })),
    )
  }

  removeAppendCss(key: string): void {
    this.styles.get(key)?.remove()
    this.styles.delete(key)
  }

  on<K extends keyof EngineEvents>(name: K, listener: Listener<EngineEvents[K]>): void {
    this.event.on(name, listener)
  }

  off<K extends keyof EngineEvents>(name: K, listener: Listener<EngineEvents[K]>): void {
    this.event.off(name, listener)
  }

  emit<K extends keyof EngineEvents>(name: K, ...args: EngineEvents[K]): void {
    this.event.emit(name, ...args)
  }

  destroy(): void {
    this.emit('beforeDestroy')
    MindMap.plugins.destroy(this)
    this.life.abort()
    for (const key of this.styles.keys()) this.removeAppendCss(key)
    this.renderer.textEdit.textEditNode.remove()
    this.svg.remove()
  }

  /** A hidden container has no size; the map keeps the one it had. */
  private measureContainer(): void {
    this.width = this.el.clientWidth || this.width
    this.height = this.el.clientHeight || this.height
  }
}
