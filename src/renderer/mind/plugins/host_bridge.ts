import { isRecord } from '../../../base/is_record.ts'
import { mindTreeToMarkdown } from '../data/markdown.ts'
import { isMindMapNode, type MindMapNode } from '../data/mind_map_node.ts'
import { buildWordOutlineHtml, getAbstract, getTitle } from '../data/outlines.ts'
import { toggleActiveExpand } from '../engine/default_shortcuts.ts'
import { PERCENT_PER_SCALE } from '../engine/host_globals.ts'
import type { MindMap } from '../engine/mind_map.ts'
import { nodeTexts } from '../engine/node_texts.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'
import { LARGE_PICTURE_SIZE } from './export_helpers.ts'
import { applyHandwritingResult } from './handwriting_result.ts'
import { renderCappedPng, renderPng } from './map_picture.ts'

const THUMBNAIL_SIZE = 500
const NIGHT_CSS = '.qtx-node image { filter: invert(100%); mix-blend-mode: lighten }'
const HOOK_NAMES = [
  'setPwBmp',
  'scaleAndOffset',
  'changeFloatPwShow',
  'loadData',
  'getPwFloatSize',
  'requestFocus',
  'scaleOrMove',
  'getHistoryData',
  'getScaleValue',
  'contextMenu',
]

/** What the engine adds to `JSHook`. */
export type MindOperations = ReturnType<typeof createOperations>

/** Links engine and host through two globals: the host calls `JSHook`, the engine `EXT_API`. */
export class HostBridge extends MindMapPlugin {
  readonly operations: MindOperations

  constructor(args: PluginArguments) {
    super(args)
    this.operations = installMindMapHostBridge(this.mindMap)
    if (this.mindMap.opt.deviceType !== 'eink') return
    window.EXT_API = new Proxy(
      { ...window.EXT_API },
      {
        get(hooks, name) {
          const device = window.Quillet_MindMap
          if (!device || !(name in device)) return Reflect.get(hooks, name)
          return (...values: unknown[]): unknown => Reflect.apply(Reflect.get(device, name), device, values)
        },
      },
    )
  }
}

/** The hooks begin as no-ops, so a host installs its own after it has built the engine. */
function installMindMapHostBridge(mindMap: MindMap): MindOperations {
  window.EXT_API = { ...window.EXT_API, ...Object.fromEntries(HOOK_NAMES.map((name) => [name, () => {}])) }
  const operations = createOperations(mindMap)
  // The rich-text editor keeps its own operations in the same object.
  Object.assign(window, { JSHook: { ...Reflect.get(window, 'JSHook'), ...operations } })
  return operations
}

function createOperations(mindMap: MindMap) {
  return {
    ...editOperations(mindMap),
    ...viewOperations(mindMap),
    ...loadOperations(mindMap),
    ...readOperations(mindMap),
  }
}

function editOperations(mindMap: MindMap) {
  const { renderer } = mindMap
  const insert = (command: 'INSERT_NODE' | 'INSERT_CHILD_NODE' | 'INSERT_PARENT_NODE') => () => {
    mindMap.execCommand(command)
    window.EXT_API?.setPwBmp?.('')
  }
  const submitDashedJson = (json: string) => {
    const stroke: unknown = JSON.parse(json)
    if (!isRecord(stroke)) throw new Error('a gesture is no object')
    const [downX, downY, upX, upY] = [
      Number(stroke.downX),
      Number(stroke.downY),
      Number(stroke.upX),
      Number(stroke.upY),
    ]
    mindMap.execCommand('GESTURE', { downX, downY, upX, upY })
  }
  return {
    insertNode: insert('INSERT_NODE'),
    insertChildNode: insert('INSERT_CHILD_NODE'),
    insertParentNode: insert('INSERT_PARENT_NODE'),
    deleteNode: () => mindMap.execCommand('REMOVE_NODE'),
    copyNode: () => renderer.clipboard.elcCopy(),
    cutNode: () => renderer.clipboard.cut(),
    pasteNode: () => renderer.clipboard.elcPaste(),
    createSameNode: () => renderer.clipboard.duplicate(),
    editNode: () => renderer.activeNodeList[0] && mindMap.emit('node_dblclick', renderer.activeNodeList[0]),
    nodeExtendState: () => toggleActiveExpand(mindMap),
    getTextStatus: () => renderer.textEdit.isShowTextEdit(),
    saveTextEditStatus: () => mindMap.emit('save_edit_status'),
    submitDashedJson,
    submitDashedJsonEink: (encoded: string) => submitDashedJson(decodeURIComponent(encoded)),
    submitJson: (json: string) => applyHandwritingResult(json, mindMap),
    submitJsonEink: (encoded: string) => applyHandwritingResult(decodeURIComponent(encoded), mindMap),
    onGetPwBmp: () => Promise.resolve(),
    deliverEvent(type: string, event: KeyboardEvent) {
      if (type === 'keydown') mindMap.keyCommand.onKeydown(event)
    },
    setReadonly(isReadonly: boolean) {
      renderer.textEdit.hideEditTextBox()
      mindMap.command.addHistory.flush()
      mindMap.opt.readonly = isReadonly
      renderer.select(renderer.activeNodeList)
    },
    destroy: () => mindMap.destroy(),
  }
}

function viewOperations(mindMap: MindMap) {
  const { renderer, view } = mindMap
  return {
    setViewScale: (percent: number) => view.zoomTo(percent / PERCENT_PER_SCALE),
    getViewScale: () => view.scale * PERCENT_PER_SCALE,
    setTheme: (name: string) =>
      name === 'dark' ? mindMap.appendCss('dark', NIGHT_CSS) : mindMap.removeAppendCss('dark'),
    switchOutline: (isShown: boolean) => mindMap.execCommand(isShown ? 'show_outline' : 'hide_outline'),
    /** `size` reads "W,H". */
    onGetPwFloatSize(size: string) {
      const [width = 0, height = 0] = size.split(',').map((side) => Number(side) || 0)
      if (renderer.activeNodeList[0]) view.reveal(renderer.activeNodeList[0], { width, height })
    },
  }
}

function loadOperations(mindMap: MindMap) {
  let isForwarding = false
  mindMap.on('data_change', () => isForwarding && window.Quillet_MindMap?.updateData?.())
  const setData = (data?: MindMapNode | string, done?: () => void) => {
    const tree: unknown = (typeof data === 'string' && data ? JSON.parse(data) : data) || nodeTexts.testData
    if (!isMindMapNode(tree)) throw new Error('the data are no mind map')
    mindMap.command.clearHistory()
    mindMap.setData(tree, 'first', done)
    isForwarding = true
  }
  return { setData, setDataEink: (encoded = '', done?: () => void) => setData(decodeURIComponent(encoded), done) }
}

function readOperations(mindMap: MindMap) {
  const tree = () => mindMap.renderer.renderTree ?? { data: {} }
  const device = () => window.Quillet_MindMap
  return {
    getHistoryData: () => ({
      currentIndex: mindMap.command.activeHistoryIndex,
      historyList: mindMap.command.history.length,
    }),
    getAbstractAndTitle: () => ({ abstract: getAbstract(tree()), title: getTitle(tree()) }),
    getMarkDownSync: () => mindTreeToMarkdown(tree()),
    getImgSync: () => renderPng(mindMap),
    getThumbSync: () => renderCappedPng(mindMap, THUMBNAIL_SIZE),
    getMarkDown: () => device()?.onGetMarkDown?.(mindTreeToMarkdown(tree())),
    getData: (isFinish?: unknown) =>
      device()?.onGetData?.(Number(isFinish), JSON.stringify(tree()), getTitle(tree()), getAbstract(tree())),
    exportWordNote() {
      const title = getTitle(tree())
      const hasContent = !!(title || tree().children?.length)
      device()?.onExportWordNote?.(JSON.stringify({ title, value: buildWordOutlineHtml(tree()), hasContent }))
    },
    async getImg() {
      mindMap.execCommand('CLEAR_ACTIVE_NODE')
      const picture = await renderCappedPng(mindMap, LARGE_PICTURE_SIZE)
      device()?.onGetImg?.(picture)
    },
    async getJsonAndImg(tag: unknown) {
      mindMap.execCommand('CLEAR_ACTIVE_NODE')
      const json = JSON.stringify(tree())
      const picture = await renderCappedPng(mindMap)
      device()?.onGetJsonAndImg?.(Number(tag), json, picture)
    },
  }
}
