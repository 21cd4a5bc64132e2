import { deepCopy, type MindMapNode } from '../data/mind_map_node.ts'
import { listChanges, takeSnapshot } from '../data/snapshots.ts'
import type { CommandHandler, CommandName, Commands } from './command_table.ts'
import type { MindMap } from './mind_map.ts'
import { MindMapErrorTypes, MindMapOptions } from './options.ts'
import { throttle } from './throttle.ts'

export interface HistoryEntry {
  readonly data: MindMapNode
  /** Where the outline's caret stood. */
  readonly range?: unknown
}

const UNRECORDED: ReadonlySet<CommandName> = new Set(['BACK', 'FORWARD', 'SET_NODE_ACTIVE', 'CLEAR_ACTIVE_NODE'])

/** Runs the commands of one map and keeps its undo history. */
export class CommandRegistry {
  /** Oldest first. Entries share whatever did not change between them. */
  history: readonly HistoryEntry[] = []
  activeHistoryIndex = 0
  isPause = false
  /** A burst of commands becomes one entry. The reason "first" marks a load, which is no change. */
  readonly addHistory = throttle(
    (reason?: string, range?: unknown) => this.originAddHistory(reason, range),
    MindMapOptions.addHistoryTime,
  )

  private readonly mindMap: MindMap
  private readonly commands: { [K in CommandName]?: CommandHandler<K>[] } = {}

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    mindMap.on('back_forward', (currentIndex, historyLength) =>
      window.EXT_API?.getHistoryData?.({ currentIndex, historyLength }),
    )
    mindMap.signal.addEventListener('abort', () => this.addHistory.cancel())
  }

  exec<K extends CommandName>(name: K, ...args: Commands[K]): void {
    const handlers = this.commands[name]
    if (!handlers) return console.error('cmd not found', name)
    for (const handler of handlers) handler(...args)
    if (!UNRECORDED.has(name)) this.addHistory()
  }

  add<K extends CommandName>(name: K, handler: CommandHandler<K>): void {
    Object.assign(this.commands, { [name]: [...(this.commands[name] ?? []), handler] })
  }

  replace<K extends CommandName>(name: K, handler: CommandHandler<K>): void {
    this.remove(name)
    this.add(name, handler)
  }

  remove<K extends CommandName>(name: K, handler?: CommandHandler<K>): void {
    Object.assign(this.commands, { [name]: handler && this.commands[name]?.filter((one) => one !== handler) })
  }

  originAddHistory(reason?: string, range?: unknown): void {
    const tree = this.mindMap.renderer.renderTree
    if (this.mindMap.opt.readonly || this.isPause || !tree) return
    const current = this.history[this.activeHistoryIndex]?.data
    const data = takeSnapshot(tree, current)
    if (data === current) return
    this.emitDataUpdatesEvent(current, data)
    const kept = this.history.slice(0, this.activeHistoryIndex + 1)
    this.history = [...kept, { data, range }].slice(-MindMapOptions.maxHistoryCount)
    this.activeHistoryIndex = this.history.length - 1
    if (reason !== 'first') this.mindMap.emit('data_change', data)
    this.mindMap.emit('back_forward', this.activeHistoryIndex, this.history.length)
  }

  back(step = 1, listsChanges = true): MindMapNode | undefined {
    return this.move(-step, listsChanges)?.data
  }

  forward(step = 1, listsChanges = true): MindMapNode | undefined {
    return this.move(step, listsChanges)?.data
  }

  backOutline(step = 1): HistoryEntry | undefined {
    return this.move(-step, false)
  }

  forwardOutline(step = 1): HistoryEntry | undefined {
    return this.move(step, false)
  }

  /** Also drops a recording that is still waiting. */
  clearHistory(): void {
    this.addHistory.cancel()
    this.history = []
    this.activeHistoryIndex = 0
    this.mindMap.emit('back_forward', 0, 0)
  }

  pause(): void {
    this.isPause = true
  }

  recovery(): void {
    this.isPause = false
  }

  private move(steps: number, listsChanges: boolean): HistoryEntry | undefined {
    // A change that is not recorded yet would be lost for good, and the one before it taken back as well.
    this.addHistory.flush()
    const [from, to] = [this.history[this.activeHistoryIndex], this.history[this.activeHistoryIndex + steps]]
    if (this.mindMap.opt.readonly || !to) return undefined
    this.activeHistoryIndex += steps
    this.mindMap.emit('back_forward', this.activeHistoryIndex, this.history.length)
    if (listsChanges) this.emitDataUpdatesEvent(from?.data, to.data)
    return deepCopy(to)
  }

  private emitDataUpdatesEvent(before: MindMapNode | undefined, after: MindMapNode): void {
    if (!before || !this.mindMap.event.listenerCount('data_change_detail')) return
    try {
      this.mindMap.emit('data_change_detail', listChanges(before, after))
    } catch (error) {
      MindMapOptions.errorHandler(MindMapErrorTypes.DATA_CHANGE_DETAIL_EVENT_ERROR, error)
    }
  }
}
