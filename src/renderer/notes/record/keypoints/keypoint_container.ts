import { IdEventEmitter } from '../../../../base/event/id_event_emitter.ts'
import { itemsOf, type KeypointContent, type KeypointItem, type KeypointTask } from './keypoint_content.ts'
import { KeypointGlobals } from './keypoint_globals.ts'
import { getKeypointScale, installKeypointScale } from './keypoint_scale.ts'
import { KeypointTemplates, part, selectorOf, signed } from './keypoint_templates.ts'
import { keypointText, setKeypointLanguage } from './keypoint_texts.ts'

export const KeypointRenderType = {
  WebShare: 'webShare',
  MobileRender: 'mobileRender',
  PCRender: 'PCRender',
  EinkRender: 'EinkRender',
} as const

interface KeypointConfig {
  readonly language: string
  readonly renderType: string
  readonly direction: 'ltr' | 'rtl'
  /** Seconds between two tasks. */
  readonly createInterval: number
  readonly enableRecommand: boolean
  readonly enableTask: boolean
  readonly enableAiWarn: boolean
  readonly enableFooter: boolean
  readonly streamMinChunkSize: number
  readonly streamMaxChunkSize: number
  readonly streamIntervalMs: number
}

interface KeypointSetup {
  /** Selector of the element that is drawn into. */
  readonly id: string
  readonly config?: Partial<KeypointConfig>
  readonly hooks?: object
  readonly api?: object
}

interface StreamInfo {
  readonly startDuration: number
  readonly name: string | undefined
}

interface KeypointEvents {
  /** The text of a to-do. */
  'add-task': [string]
  'change-mode': []
  'generate-right-now': []
  /** JSON text of the request and of the items that it refers to. */
  'recommend-command': [string]
  'markdown-stream-start': [StreamInfo]
  'markdown-stream-progress': [
    StreamInfo & { itemName: string; chunk: string; chunkIndex: number; totalChunks: number; renderedChars: number },
  ]
  'markdown-stream-end': [StreamInfo]
}

export const CUSTOM_TASK_TYPE = 0
export const RECOMMEND_TASK_TYPE = 1

/** What pages hand in for plug-ins of the key points. */
const keypointHost = { JSHook: {}, MCEAPI: {} }

const DEFAULTS: KeypointConfig = {
  language: 'zh_CN',
  renderType: KeypointRenderType.EinkRender,
  direction: 'ltr',
  createInterval: 360,
  enableRecommand: true,
  enableTask: true,
  enableAiWarn: true,
  enableFooter: true,
  streamMinChunkSize: 3,
  streamMaxChunkSize: 3,
  streamIntervalMs: 60,
}
/** The view counts as being at its end when no more than this is below it. */
const END_PX = 30
/** The end of a to-do takes the click, as wide as the notebook's button there. */
const TODO_BUTTON_PX = 40
const TODO_EDGE_PX = 20

/** The elements of the key points: one block for each task, in which the user scrolls and clicks. */
export class KeypointContainer extends IdEventEmitter<KeypointEvents> {
  extraConfig: KeypointConfig
  /** Null until there is something to show. */
  content: KeypointContent | null = null
  readonly container: HTMLElement
  readonly containerHeader = part('div', 'container-header')
  readonly containerWrapper = part('div', 'container-wrapper')
  readonly containerFooter = part('div', 'container-footer')
  /** The block that is drawn anew when its task changes: the last one. */
  cTask: Element | null = null

  constructor({ id, config = {}, hooks = {}, api = {} }: KeypointSetup) {
    super()
    const container = document.querySelector<HTMLElement>(id)
    if (!container) throw new Error('container not found')
    this.container = container
    this.extraConfig = { ...DEFAULTS, ...config }
    if (!this.extraConfig.renderType)
      this.extraConfig = { ...this.extraConfig, renderType: KeypointRenderType.WebShare }
    const { language, renderType, direction, enableFooter } = this.extraConfig
    setKeypointLanguage(language)
    Object.assign(keypointHost.JSHook, hooks)
    Object.assign(keypointHost.MCEAPI, api)
    container.classList.add(signed('container'), signed(renderType))
    container.classList.toggle('rtl', direction === 'rtl')
    container.append(this.containerHeader, this.containerWrapper)
    if (enableFooter) {
      container.append(this.containerFooter)
      this.initFooter()
    }
    if (config.renderType === KeypointRenderType.EinkRender) installKeypointScale()
    this.getScrollElement().addEventListener('scroll', () => this.updateBackToLatestBtnVisible(), { passive: true })
    this.containerFooter.addEventListener('click', (event) => {
      if (find(event, 'back-latest-btn')) this.scrollToBottom()
    })
    this.containerWrapper.addEventListener('click', (event) => this.onClick(event))
  }

  initFooter(): void {
    if (!this.extraConfig.enableAiWarn) return
    if (!this.scrollsAsWhole()) this.containerFooter.append(KeypointTemplates.createBackToLatestBtn())
    this.containerFooter.append(KeypointTemplates.createAiWarn())
    this.updateBackToLatestBtnVisible()
  }

  getScrollElement(): HTMLElement {
    return this.scrollsAsWhole() ? this.container : this.containerWrapper
  }

  /** Whether the user reads the end, and wants to go on doing so. */
  needScrollToBottom(): boolean {
    const view = this.getScrollElement()
    const padding = Number.parseFloat(getComputedStyle(view).paddingBottom) || 0
    return view.scrollTop + view.clientHeight >= view.scrollHeight - padding - END_PX
  }

  scrollToBottom(): void {
    const view = this.getScrollElement()
    view.scrollTop = view.scrollHeight
    this.updateBackToLatestBtnVisible()
  }

  updateBackToLatestBtnVisible(): void {
    const button = this.containerFooter.querySelector<HTMLElement>(selectorOf('back-latest-btn'))
    if (button) button.style.display = this.needScrollToBottom() ? 'none' : ''
  }

  addItemChild(task: KeypointTask): void {
    this.clearModeChangeClass()
    const body = this.createItemChildHtml(task)
    this.cTask = part('div', 'item-container', KeypointTemplates.createTaskHeader(task), ...body)
    this.containerWrapper.append(this.cTask)
    this.updateIntervalTask()
  }

  updateItemChild(task: KeypointTask): void {
    if (!this.cTask || this.lastTask()?.startDuration !== task.startDuration) {
      shell.logger.info('未找到对应数据', task.startDuration)
      return
    }
    this.clearModeChangeClass()
    this.cTask.replaceChildren(KeypointTemplates.createTaskHeader(task), ...this.createItemChildHtml(task))
    this.updateIntervalTask()
  }

  /** What stands below the title. */
  createItemChildHtml(task: KeypointTask): Element[] {
    const { startDuration, name, status, code = 0, msg } = task
    const items = itemsOf(task)
    const isWaiting = code === 0 && items.length === 0 && status !== 1
    if (!isWaiting) KeypointTemplates.removeEmptySence()
    if (code !== 0) return [KeypointTemplates.createEmptyAiTxt(msg)]
    if (items.length > 0) {
      this.removeRecommend()
      return items.flatMap((item) => this.createItem(item, startDuration) ?? [])
    }
    if (!isWaiting) return [KeypointTemplates.createEmptyAiTxt(msg)]
    const left = this.extraConfig.createInterval - (Date.now() / 1000 - KeypointGlobals.createTime)
    return [KeypointTemplates.createEmptySence(left < 0 ? 1 : Math.ceil(left / 60), name)]
  }

  /** Only the newest task shows what could be asked next. */
  removeRecommend(): void {
    for (const list of this.containerWrapper.querySelectorAll(selectorOf('recommend-task'))) list.remove()
  }

  clearModeChangeClass(): void {
    for (const title of this.containerWrapper.querySelectorAll(selectorOf('item-title')))
      title.classList.remove('active')
  }

  clearGenerateRightNowClass(): void {
    for (const button of this.containerWrapper.querySelectorAll(selectorOf('btn-rightnow'))) button.remove()
  }

  /** Counts down while a block waits for its key points. */
  updateIntervalTask(): void {
    const minutesShown = () => this.containerWrapper.querySelector(selectorOf('time'))
    if (!minutesShown()) return KeypointGlobals.clearIntervalUpdateTask()
    KeypointGlobals.intervalUpdateTask(this.extraConfig.createInterval, KeypointGlobals.createTime, (minutes) =>
      minutesShown()?.replaceChildren(String(minutes)),
    )
  }

  protected lastTask(): KeypointTask | undefined {
    return this.content?.tasks.at(-1)
  }

  private createItem(item: KeypointItem, startDuration: number): Element | undefined {
    if (item.type === CUSTOM_TASK_TYPE) return KeypointTemplates.createCustomTask(item)
    if (item.type === RECOMMEND_TASK_TYPE) return KeypointTemplates.createRecommendTask(item, startDuration)
    return undefined
  }

  private scrollsAsWhole(): boolean {
    const { renderType } = this.extraConfig
    return renderType === KeypointRenderType.PCRender || renderType === KeypointRenderType.MobileRender
  }

  private onClick(event: MouseEvent): void {
    const scene = find(event, 'btn-rightnow')?.closest(selectorOf('empty-sence'))
    if (scene) {
      scene.querySelector(selectorOf('minutes-to-generate'))?.replaceChildren(keypointText('generatingKeyPoints'))
      KeypointGlobals.clearIntervalUpdateTask()
      this.emit('generate-right-now')
    }
    if (find(event, 'item-title-text')) this.emit('change-mode')
    const todo = event.target instanceof Element ? event.target.closest('.vizevid-task-item') : null
    if (todo && !todo.classList.contains('linked') && this.isAtItsEnd(todo, event.clientX)) {
      todo.classList.add('linked')
      this.emit('add-task', todo.textContent)
    }
    const wish = find(event, 'recommend-task-item')
    if (wish) this.emit('recommend-command', this.commandOf(wish))
  }

  private isAtItsEnd(todo: Element, x: number): boolean {
    const { left, width } = todo.getBoundingClientRect()
    const zone = TODO_BUTTON_PX * getKeypointScale() + TODO_EDGE_PX
    return this.extraConfig.direction === 'rtl' ? x - left < zone : x - left + zone > width
  }

  private commandOf(wish: Element): string {
    const start = Number(wish.getAttribute('name'))
    const task = this.content?.tasks.findLast(({ startDuration }) => startDuration === start)
    return JSON.stringify({
      request: wish.textContent.replace('→', ''),
      content: task ? itemsOf(task).slice(0, -1) : [],
    })
  }
}

const find = ({ target }: Event, suffix: string): Element | null =>
  target instanceof Element ? target.closest(selectorOf(suffix)) : null
