import { delay } from '../../../../base/async.ts'
import { createMarkdownConverter } from '../../../../note_format/page_text/page_text_converter.ts'
import { HtmlCleaner, setHtml } from '../../../shared/html/clean_html.ts'
import { CUSTOM_TASK_TYPE, KeypointContainer, KeypointRenderType, RECOMMEND_TASK_TYPE } from './keypoint_container.ts'
import { itemsOf, type KeypointItem, type KeypointTask, withParts } from './keypoint_content.ts'
import { KeypointGlobals } from './keypoint_globals.ts'
import { type KeypointOrientation, setKeypointOrientation } from './keypoint_scale.ts'
import { KeypointTemplates, part, selectorOf } from './keypoint_templates.ts'

const storedBlocks = new HtmlCleaner()

/** Empty blocks stay as long, so that the user can read why. */
const EMPTY_MS = 3000

interface TaskOperation {
  readonly type: 'add' | 'update'
  readonly task: KeypointTask
}

interface StreamConfig {
  /** In characters. */
  readonly streamMinChunkSize: number
  readonly streamMaxChunkSize: number
  readonly streamIntervalMs: number
}

/** Shows the key points of a recording: stored ones at once, new ones as they come, the newest written out bit by bit. */
export class KeypointRenderer extends KeypointContainer {
  static readonly CUSTOM_TASK_TYPE = CUSTOM_TASK_TYPE
  static readonly RECOMMEND_TASK_TYPE = RECOMMEND_TASK_TYPE
  static readonly DEFAULT_STREAM_MIN_CHUNK_SIZE = 3
  static readonly DEFAULT_STREAM_MAX_CHUNK_SIZE = 3
  static readonly DEFAULT_STREAM_INTERVAL_MS = 60

  removeEmptyTaskTimer: number | undefined
  taskOperationQueue: TaskOperation[] = []
  isTaskOperationProcessing = false
  isDestroyed = false

  /** Shows what a note has stored. Throws if it is no JSON. */
  setContent(json: string): void {
    const next = withParts(JSON.parse(json || '{}'))
    this.content = { ...next, tasks: withRecommendations(next.tasks, this.lastTask()) }
    this.containerWrapper.replaceChildren(storedBlocks.fragment(next.content))
    this.cTask = this.containerWrapper.lastElementChild
    this.removeEmptyTasksSoon()
    this.updateBackToLatestBtnVisible()
  }

  /** As a note stores it: without what waits, is empty or could be asked next. `raw` leaves all that in. */
  getContent(raw = false): string {
    const { tasks = [], ...more } = this.content ?? {}
    if (raw) return JSON.stringify({ ...more, content: this.containerWrapper.innerHTML, tasks })
    const copy = this.containerWrapper.cloneNode(true) as Element
    const kept = removeBlocks(copy, tasks, isRemovable)
    const last = kept.at(-1)
    if (last && KeypointGlobals.isCountingDown() && last.status === 0 && itemsOf(last).length === 0) {
      kept.pop()
      copy.lastElementChild?.remove()
    }
    for (const list of copy.querySelectorAll(selectorOf('recommend-task'))) list.remove()
    return JSON.stringify({ content: copy.innerHTML, tasks: kept })
  }

  addTask(task: KeypointTask): void {
    this.enqueue({ type: 'add', task })
  }

  updateTask(task: KeypointTask): void {
    this.enqueue({ type: 'update', task })
  }

  clearEmptyChildrenTasks(): void {
    if (!this.content) return
    const tasks = removeBlocks(this.containerWrapper, this.content.tasks, (task) => itemsOf(task).length === 0)
    this.content = { ...this.content, content: this.containerWrapper.innerHTML, tasks }
    this.cTask = this.containerWrapper.lastElementChild
  }

  /** The renderer cannot be used any more. */
  destroy(): void {
    this.isDestroyed = true
    this.taskOperationQueue = []
    window.clearTimeout(this.removeEmptyTaskTimer)
    if (this.containerWrapper.querySelector(selectorOf('time'))) KeypointGlobals.clearIntervalUpdateTask()
    this.container.remove()
    this.content = null
  }

  getScrollToBottomFlag(): boolean {
    return this.needScrollToBottom()
  }

  disableChangeMode(): void {
    this.clearModeChangeClass()
  }

  disableGenerateRightNow(): void {
    this.clearGenerateRightNowClass()
  }

  switchOrientation(orientation: KeypointOrientation = 'auto'): void {
    if (this.extraConfig.renderType === KeypointRenderType.EinkRender) setKeypointOrientation(orientation)
  }

  setMarkdownStreamConfig(given: Partial<StreamConfig>): StreamConfig {
    const config = normalize({ ...this.extraConfig, ...given })
    this.extraConfig = { ...this.extraConfig, ...config }
    return config
  }

  getMarkdownStreamConfig(): StreamConfig {
    return normalize(this.extraConfig)
  }

  private enqueue(operation: TaskOperation): void {
    this.taskOperationQueue.push(operation)
    if (!this.isTaskOperationProcessing) void this.processTaskOperations()
  }

  /** One after the other: a text that is being written out is finished first. */
  private async processTaskOperations(): Promise<void> {
    this.isTaskOperationProcessing = true
    for (
      let next = this.taskOperationQueue.shift();
      next && !this.isDestroyed;
      next = this.taskOperationQueue.shift()
    ) {
      try {
        await (next.type === 'add' ? this.add(next.task) : this.update(next.task))
      } catch (error) {
        shell.logger.error('task operation failed', error)
      }
    }
    this.isTaskOperationProcessing = false
  }

  private add(task: KeypointTask): void {
    if (!this.content) return
    const isAtEnd = this.needScrollToBottom()
    KeypointGlobals.updateCreateTime()
    this.content = { ...this.content, tasks: [...this.content.tasks, task] }
    this.addItemChild(task)
    this.removeEmptyTasksSoon()
    if (isAtEnd) this.scrollToBottom()
    this.updateBackToLatestBtnVisible()
  }

  private async update(task: KeypointTask): Promise<void> {
    if (!this.content) return
    const info = { startDuration: task.startDuration, name: task.name }
    const isAtEnd = this.needScrollToBottom()
    if (task.status === 1) this.emit('markdown-stream-start', info)
    try {
      const { tasks } = this.content
      const place = tasks.findIndex(({ startDuration }) => startDuration === task.startDuration)
      // an unknown one takes the place of the last
      if (tasks.length > 0) this.content = { ...this.content, tasks: tasks.with(place, task) }
      const isLast = this.lastTask()?.startDuration === task.startDuration
      const hasText = itemsOf(task).some(({ type }) => type === CUSTOM_TASK_TYPE)
      if ((task.code ?? 0) === 0 && isLast && hasText && this.cTask) await this.stream(task, isAtEnd)
      else this.updateItemChild(task)
      this.removeEmptyTasksSoon()
      if (isAtEnd) this.scrollToBottom()
    } finally {
      if (task.status === 1) this.emit('markdown-stream-end', info)
      this.updateBackToLatestBtnVisible()
    }
  }

  private async stream(task: KeypointTask, isAtEnd: boolean): Promise<void> {
    this.clearModeChangeClass()
    this.cTask?.replaceChildren(KeypointTemplates.createTaskHeader(task))
    KeypointTemplates.removeEmptySence()
    this.removeRecommend()
    for (const item of itemsOf(task)) {
      if (this.isDestroyed || !this.cTask) return
      if (item.type === CUSTOM_TASK_TYPE) await this.streamItem(task, item, this.cTask)
      else if (item.type === RECOMMEND_TASK_TYPE)
        this.cTask.append(KeypointTemplates.createRecommendTask(item, task.startDuration))
      if (isAtEnd) this.scrollToBottom()
    }
    this.updateIntervalTask()
  }

  /** Finished blocks stay as they are; the open one is drawn anew with each piece. */
  private async streamItem({ startDuration, name }: KeypointTask, item: KeypointItem, block: Element): Promise<void> {
    const open = document.createElement('div')
    const body = document.createElement('div')
    body.append(open)
    block.append(part('div', 'item-content', KeypointTemplates.createTaskItemTitle(item), body))
    const converter = createMarkdownConverter()
    const draw = (nodes: readonly unknown[]) => {
      const html = nodes.map((node) => (node instanceof Element ? node.outerHTML : '')).join('')
      const holder = document.createElement('template')
      setHtml(holder, KeypointTemplates.formatCustomTaskMdHtml(item, html))
      return holder.content
    }
    const { streamIntervalMs } = this.getMarkdownStreamConfig()
    const chunks = this.cut(item.content)
    let renderedChars = 0
    for (const [index, chunk] of chunks.entries()) {
      if (this.isDestroyed || !this.cTask) return
      const finished = draw(converter.renderAppendByDom(chunk))
      for (const paragraph of finished.querySelectorAll('p'))
        if (paragraph.parentNode === finished && /^(?:<br>)?$/.test(paragraph.innerHTML.trim())) paragraph.remove()
      open.before(finished)
      open.replaceChildren(draw(converter.renderAppendByDomGetLast()))
      renderedChars += Array.from(chunk).length
      const progress = { itemName: item.name, chunk, chunkIndex: index + 1, totalChunks: chunks.length, renderedChars }
      this.emit('markdown-stream-progress', { startDuration, name, ...progress })
      if (index + 1 < chunks.length && streamIntervalMs) await delay(streamIntervalMs)
    }
  }

  /** In pieces of a random length, which never split a character. */
  private cut(text: string): string[] {
    const { streamMinChunkSize: min, streamMaxChunkSize: max } = this.getMarkdownStreamConfig()
    const characters = Array.from(text)
    const chunks: string[] = []
    for (let at = 0; at < characters.length;) {
      const size = min + Math.floor(Math.random() * (max - min + 1))
      chunks.push(characters.slice(at, at + size).join(''))
      at += size
    }
    return chunks
  }

  private removeEmptyTasksSoon(): void {
    window.clearTimeout(this.removeEmptyTaskTimer)
    if (!this.content?.tasks.some(isRemovable)) return
    this.removeEmptyTaskTimer = window.setTimeout(() => {
      if (!this.content) return
      this.content = { ...this.content, tasks: removeBlocks(this.containerWrapper, this.content.tasks, isRemovable) }
      this.cTask = this.containerWrapper.lastElementChild
      this.updateBackToLatestBtnVisible()
    }, EMPTY_MS)
  }
}

/** Without a key point: it has ended, or its scene was never recognised. */
function isRemovable(task: KeypointTask, place: number, tasks: readonly KeypointTask[]): boolean {
  const { name = '', status, code = 0 } = task
  if (itemsOf(task).length > 0) return false
  return (status === 1 && code === 0) || (place < tasks.length - 1 && !name.trim())
}

/** Blocks and tasks stand in the same order. Gives the tasks that stay. */
function removeBlocks(
  wrapper: Element,
  tasks: readonly KeypointTask[],
  isUnwanted: typeof isRemovable,
): KeypointTask[] {
  const blocks = [...wrapper.children]
  return tasks.filter((task, place) => {
    if (!isUnwanted(task, place, tasks) || blocks[place]?.querySelector(selectorOf('item-content'))) return true
    blocks[place]?.remove()
    return false
  })
}

/** The notes hold none; those of the last task can still be asked for. */
function withRecommendations(
  tasks: readonly KeypointTask[],
  former: KeypointTask | undefined,
): readonly KeypointTask[] {
  const lists = former ? itemsOf(former).filter(({ type }) => type === RECOMMEND_TASK_TYPE) : []
  const same = tasks.findIndex(({ startDuration }) => startDuration === former?.startDuration)
  const target = tasks.at(same)
  if (!target || lists.length === 0) return tasks
  const items = itemsOf(target)
  const isThere = (list: KeypointItem) =>
    items.some(({ type, name, content }) => type === list.type && name === list.name && content === list.content)
  return tasks.with(same, { ...target, children: [...items, ...lists.filter((list) => !isThere(list))] })
}

const normalize = (config: StreamConfig): StreamConfig => {
  const size = (value: number, usual: number) =>
    Number.isFinite(value) && Math.floor(value) > 0 ? Math.floor(value) : usual
  const sizes = [
    size(config.streamMinChunkSize, KeypointRenderer.DEFAULT_STREAM_MIN_CHUNK_SIZE),
    size(config.streamMaxChunkSize, KeypointRenderer.DEFAULT_STREAM_MAX_CHUNK_SIZE),
  ]
  const wait = Math.floor(config.streamIntervalMs)
  return {
    streamMinChunkSize: Math.min(...sizes),
    streamMaxChunkSize: Math.max(...sizes),
    streamIntervalMs: Number.isFinite(wait) && wait >= 0 ? wait : KeypointRenderer.DEFAULT_STREAM_INTERVAL_MS,
  }
}
