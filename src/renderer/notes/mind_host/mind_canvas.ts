import { nextTick } from 'vue'
import { appEvent } from '../../../base/event/app_event.ts'
import { createEngine, type Engine } from '../../mind/create_engine.ts'
import type { MindMapNode } from '../../mind/data/mind_map_node.ts'
import { getTitle } from '../../mind/data/outlines.ts'
import { uidMap } from '../../mind/data/snapshots.ts'
import { MindMap } from '../../mind/engine/mind_map.ts'
import type { ViewData } from '../../mind/engine/view.ts'
import { fitWholeMap } from '../../mind/plugins/go_to_node.ts'
import { Outline } from '../../mind/plugins/outline.ts'
import { paste } from '../../shared/copy_clipboard.ts'
import { hostEngines, mindHost } from '../hosts.ts'
import { nodeMenu } from './node_menu.ts'

/**
 * The window's one mind map. It belongs to one owner at a time and is empty in between, so that no map, no undo step
 * and no late change of one note can reach another.
 */

interface MindOwner {
  /**
   * The map was changed, or a change was undone, or somebody types on in a node; also called at once when the host is
   * about to hide.
   */
  change(): void
}

/** What only the present owner can do; after it was released, or replaced, these give nothing. */
export interface ShownMind {
  /**
   * With what is being typed in a node, but for a word that is still being composed. `flushTextEdit` closes the node
   * first: that is for whoever leaves the map, since the next key would replace the text.
   */
  readMindData(flushTextEdit: boolean): MindMapNode | undefined
  /** What `readMindData` gives has a text that may be half a word, and that a picture would not show. */
  isTyping(): boolean
  /** Gives what shows a newer state of this map, in its present view or fitted, unless a chosen node is gone in it. */
  prepareUpdate(newer: MindMapNode, isFitted: boolean): (() => void) | undefined
  getMindTransform(): ViewData | undefined
  /** Of the map as it is at the call; nothing when it cannot be drawn. */
  getMindThumbnail(): Promise<string | undefined>
  /** Empties the canvas. */
  release(): void
}

const CONTAINER_ID = 'mind_container'
/** A burst of changes gives one notice. */
const NOTICE_MS = 100
/** Saving between two keys would be felt, in a node, in the outline and in a large map. */
const SLOW_NOTICE_MS = 1000
const LARGE_MAP_NODES = 200
/** What stands for these keys in words that were typed ahead. */
const TYPED_KEYS: Readonly<Record<string, string>> = { '\t': 'Tab', '\n': 'Enter' }

let engine: Engine | undefined
let owner: MindOwner | undefined
let notice: number | undefined

/** Builds the engine, unless there is one in this element. */
function initMindMap(containerId = CONTAINER_ID): Engine {
  const el = document.getElementById(containerId)
  if (!el) throw new Error(`no element ${containerId}`)
  if (engine?.mindMap.el === el) return engine
  engine?.mindMap.destroy()
  engine = createEngine({ el, data: [], theme: 'color', autoFocus: true, deviceType: 'electron' })
  const { mindMap, operations } = engine
  mindMap.view.coveredCorner = () => toolBarSize(el)
  // Emitted for every recorded change and for every undo and redo.
  mindMap.on('back_forward', () =>
    notifySoon(mindMap.isOutlineShown || mindMap.renderer.nodes.length > LARGE_MAP_NODES),
  )
  mindMap.on('node_text_edit_change', () => notifySoon(true))
  const whenLeft = ({ target }: FocusEvent) => target === outlineTitle() && notifySoon(false)
  el.parentElement?.addEventListener('focusout', whenLeft, { signal: mindMap.signal })
  const sizes = new ResizeObserver(() => mindMap.resize())
  sizes.observe(el)
  mindMap.on('beforeDestroy', () => sizes.disconnect())
  installMindHostApi(engine)
  operations.setTheme(mindHost.mindTheme)
  return engine
}

/** Of the tool bar that lies over the map's corner, with the air below and beside it. */
function toolBarSize(el: HTMLElement): { width: number; height: number } {
  const bar = el.parentElement?.querySelector('.mind-tools')?.getBoundingClientRect()
  const { right, bottom } = el.getBoundingClientRect()
  return bar ? { width: right - bar.left, height: bottom - bar.top } : { width: 0, height: 0 }
}

/** To be awaited before `showMindData`: texts are measured in their font. */
export function prepareMindCanvas(): Promise<void> {
  return initMindMap().mindMap.loadFonts()
}

/** Shows a map in its saved view, or fitted, with a history of its own. */
export function showMindData(newOwner: MindOwner, data: MindMapNode, transform?: ViewData): ShownMind {
  const { mindMap, operations } = initMindMap()
  emptyCanvas()
  mindMap.resize()
  mindMap.setData(data, 'first')
  // A stored selection would take the next key, which may be meant for the list.
  mindMap.execCommand('CLEAR_ACTIVE_NODE')
  mindMap.setTransformData(transform)
  owner = newOwner
  mindHost.hasMap = true
  void nextTick(() => isOwner() && mindMap.focusUnlessWriting())

  const isOwner = () => owner === newOwner
  return {
    readMindData(flushTextEdit) {
      if (!isOwner()) return undefined
      if (flushTextEdit) endTyping()
      const tree = mindMap.getData()
      if (tree) mindMap.renderer.textEdit.writeUncommittedText(tree)
      return tree
    },
    prepareUpdate(newer, isFitted) {
      const chosen = mindMap.renderer.activeNodeList.map((node) => (node.isGeneralization ? node.parent : node)?.uid)
      const outlined = MindMap.plugins.find(Outline)?.selectedUids() ?? []
      const uids = uidMap(newer)
      const isKept = isOwner() && [...chosen, ...outlined].every((uid) => uids.has(uid))
      if (!isKept) return undefined
      return () => {
        mindMap.update(newer)
        if (isFitted) fitWholeMap(mindMap)
      }
    },
    isTyping: () => isOwner() && (mindMap.renderer.textEdit.hasUncommittedText() || isTitleFocused()),
    getMindTransform: () => (isOwner() ? mindMap.getTransformData() : undefined),
    async getMindThumbnail() {
      try {
        return isOwner() ? await operations.getThumbSync() : undefined
      } catch (error) {
        shell.logger.error('get mind thumbnail error', error)
        return undefined
      }
    },
    release() {
      if (isOwner()) emptyCanvas()
    },
  }
}

/** For a map that was just made: its topic can be typed at once. */
export function startNewMap(): void {
  engine?.operations.setViewScale(100)
  const root = engine?.mindMap.renderer.root
  if (root) engine?.mindMap.execCommand('SET_NODE_ACTIVE', root, true)
}

/** Shows a topic that is being written while the map does not have the keyboard yet, and gives its box. */
export function drawTopic(words: string): HTMLElement | undefined {
  const title = outlineTitle()
  if (title) {
    const tree = engine?.mindMap.renderer.renderTree
    title.value = words || (tree ? getTitle(tree) : '')
    return title
  }
  const { root, textEdit } = engine?.mindMap.renderer ?? {}
  return root && textEdit?.showDraft(root, words)
}

/** Goes on with what was typed and pasted before the map had the keyboard; whoever has gone elsewhere stays there. */
export function beginTopic(words: string, isLeft: boolean, pasted?: DataTransfer | null): void {
  const { root, textEdit } = engine?.mindMap.renderer ?? {}
  if (!root || !textEdit || (!words && !pasted)) return engine?.mindMap.focusUnlessWriting()
  const title = outlineTitle()
  if (isLeft) {
    const topic = (words + (pasted?.getData('text/plain') ?? '')).trimEnd()
    if (!title) {
      textEdit.showDraft(root, topic)
      return textEdit.hideEditTextBox()
    }
    title.value = topic.replace(/\s+/g, ' ')
    title.dispatchEvent(new InputEvent('input'))
    return
  }
  if (title) title.focus()
  else textEdit.show(root)
  document.execCommand('selectAll')
  const send = (event: Event) => document.activeElement?.dispatchEvent(event)
  const options = { bubbles: true, cancelable: true }
  for (const part of words.split(/([\t\n])/)) {
    const key = TYPED_KEYS[part]
    if (key) send(new KeyboardEvent('keydown', { key, ...options }))
    // the outline writes by itself what is typed in it
    else if (part && send(new InputEvent('beforeinput', { inputType: 'insertText', data: part, ...options })))
      document.execCommand('insertText', false, part)
  }
  if (pasted && document.activeElement) paste(document.activeElement, pasted)
}

const outlineTitle = () => document.querySelector<HTMLInputElement>('.outline-view-title')
const isTitleFocused = () => !!document.activeElement?.matches('.outline-view-title')

function endTyping(): void {
  engine?.operations.saveTextEditStatus()
  if (isTitleFocused()) outlineTitle()?.blur()
}

/** The owner gets the chance to save first. */
function emptyCanvas(): void {
  flushMindChange()
  owner = undefined
  mindHost.hasMap = false
  engine?.mindMap.command.clearHistory()
  engine?.mindMap.setData(undefined)
}

function flushMindChange(): void {
  endTyping()
  engine?.mindMap.command.addHistory.flush()
  notifyOwner()
}

function notifySoon(isSlow: boolean): void {
  if (isSlow && notice) return
  window.clearTimeout(notice)
  notice = owner && window.setTimeout(notifyOwner, isSlow ? SLOW_NOTICE_MS : NOTICE_MS)
}

function notifyOwner(): void {
  window.clearTimeout(notice)
  notice = undefined
  owner?.change()
}

/** Replaces the no-ops that the engine has put there. */
function installMindHostApi({ operations }: Engine): void {
  window.EXT_API = {
    contextMenu: (request) => main.contextMenu(nodeMenu(request, operations), { x: request.x, y: request.y }),
    getHistoryData: (history) => appEvent.emit('set-history', history),
    getScaleValue: (percent) => appEvent.emit('set-scale', percent),
  }
}

const isOutline = () => mindHost.mindViewMode === '1'

/** A button of the tool bar has taken the keyboard; it belongs to the map. */
function useTool(act: (engine: Engine) => void): void {
  if (!engine) return
  act(engine)
  if (!isOutline()) engine.mindMap.focus()
}

hostEngines.mind = {
  flushMindChange,
  showMindOutline: () => engine?.operations.switchOutline(true),
  hideMindOutline: () => useTool(({ operations }) => operations.switchOutline(false)),
  undoMind: () => useTool(({ mindMap }) => mindMap.execCommand(isOutline() ? 'undo_outline' : 'BACK')),
  redoMind: () => useTool(({ mindMap }) => mindMap.execCommand(isOutline() ? 'redo_outline' : 'FORWARD')),
  fitMindView: () => useTool(({ mindMap }) => fitWholeMap(mindMap)),
  setMindViewScale: (percent) => useTool(({ operations }) => operations.setViewScale(percent)),
  setTheme: (theme) => engine?.operations.setTheme(theme),
}
