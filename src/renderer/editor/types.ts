import type { Editor, HugeRTE, UndoManager } from 'hugerte'
import type { AiModule, AiResult } from '../../base/event/tables/editor_events.ts'

/** Where the editor runs. It must stand in `window.deviceType` before the first editor is made. */
export type DeviceType = 'eink' | 'mobile' | 'web' | 'electron'

/** True switches a behaviour off. Hosts set all of them at once. */
export interface DisableModule {
  jmqLeftQuickMenu: boolean
  numberListNumnerEvent: boolean
  quickSelectionMenu: boolean
  tableSelection: boolean
  taskEvent: boolean
  imageDrag: boolean
  enterNextLineEvent: boolean
  searchReplace: boolean
  deleteBackspaceEvent: boolean
}

interface UndoStatus {
  readonly hasUndo: boolean
  readonly hasRedo: boolean
}

export interface NoteUndoManager extends UndoManager {
  /** An input method has taken a key. */
  chinese: boolean
  /** For what follows from the text, such as numbers: the change becomes part of the present step, not one of its own. */
  amend(callback: () => void): void
  getIndex(): number
  undoAndRedoStatus(): UndoStatus
}

/** An editor of either build: the core's editor and what this system adds to it. */
export interface NoteEditor extends Editor {
  disableModule: DisableModule
  /** Page-text build: the content changed. The rich-note build answers through `JSHook.getIsChanged`. */
  isChanged: boolean
  inDrag: boolean
  /** From the first long note on; settles when the whole font is in place. */
  fontLoading?: Promise<void>
  /** Does most of the next saving's work in pieces too short to be felt by who writes. */
  prepareSaving?: () => Promise<void>
  /** What these blocks of the note are saved as; most of it is known from the last saving. */
  savedBlocks?: (blocks: readonly Node[]) => string[]
  caretRestriction?: CaretRestriction
  undoManager: NoteUndoManager
  editorManager: NoteEditorManager
}

export type NoteEditorManager = HugeRTE

export type CaretSide = 'before' | 'after' | 'both'
type FallbackWord = 'none' | 'opposite' | 'before' | 'after' | 'nextSibling' | 'prevSibling' | 'parent'
export interface FallbackResult {
  target: Element
  before: boolean
}
export type CaretFallback =
  | FallbackWord
  | { position: FallbackWord; before?: boolean }
  | ((element: Element, side: CaretSide) => FallbackResult | undefined)

/** A place beside blocks where the caret must not stand, and where it goes instead. */
export interface CaretRestrictionRule {
  id: string
  selector?: string
  attribute?: string
  attributeValue?: string
  predicate?: (element: Element, side: CaretSide) => boolean
  position?: CaretSide
  allowObjectSelection?: boolean
  fallback?: CaretFallback
}

export interface CaretRestriction {
  register(rule: CaretRestrictionRule, priority?: number): void
  unregister(id: string): void
  isRestricted(element: unknown, side: 'before' | 'after'): boolean
  getRules(): CaretRestrictionRule[]
  clear(): void
  destroy(): void
}

// --- Commands: editor.execCommand(name, false, value); names in any letter case -------------------

/** A to-do that a task item shows. */
export interface ThingRecord {
  id: string
  dirId?: string
  dirName?: string
  expireTime?: number
  doneFlag?: number
  delFlag?: number
  title?: string
  /** The line that has shown it, while that is no task. */
  lineId?: string
}

export interface UpdateImageValue {
  objectName: string
  src: string
  /** Pixels, page-text build only; 0 when unknown. */
  width?: number
  height?: number
}
export interface RefreshImageValue extends UpdateImageValue {
  oldObjectName: string
}

// --- Host bridge ----------------------------------------------------------------------------------

export interface StoredImage {
  /** Empty when nothing was stored; then nothing is inserted. */
  imagePath: string
  objectName: string
  width?: number
  height?: number
}

/** What both builds call on their host. */
export interface HostApi {
  addImageFromPaste(dataUrl: string): Promise<StoredImage>
  addImageFromFile(file: File): Promise<StoredImage>
  /** Of page text: stores a picture of the web; when it cannot be had, the user is told. */
  addImageFromWeb?(address: string): Promise<StoredImage>
  addImgFile(src: string, objectName: string): Promise<{ code: number; data?: StoredImage; msg?: string }>
  getResPath(): string
  /** Whether this local file is a picture of the user's notes; no other is shown. */
  isOwnPicture(address: string): boolean
  writeClipboardImage(src: string): void
  rorateImage(
    objectName: string,
    element: HTMLImageElement,
  ): Promise<{ elm: HTMLImageElement; newPath: string; newObjectName: string; width?: number; height?: number }>
  previewImage(src: string): void
  /** Hosts on "eink" only. */
  showDeleteToast?(): void
}

/** `window.MCEAPI`: what the rich-note build calls on its host. */
export interface RichHostApi extends HostApi {
  cropImage(
    objectName: string,
    element: HTMLImageElement,
    area: unknown,
  ): Promise<{ ele: HTMLImageElement; newPath: string; newObjectName: string; originObjectName: string }>
  /** A picture on the web as a data address; empty when it cannot be had, and the user is told. */
  fetchPicture(address: string): Promise<string>
  getImagePath(objectName: string): Promise<{ path: string; isNeedChange: boolean; objectName: string }>
  pickImage(): void
  pickImageFromCloud(): void
  writeImgSync(objectName: string, bytes: Uint8Array): void
  getNoteName(): string
  showEditThingExpireTime(json: string): void
  showEditThingDir(json: string): void
  showDelThing(json: string): void
  batchUpdateThing(json: string): void
  aiModuleGenerateCallback(result: AiResult & { type: AiModule | 'meetingsummary' }): void
  weeklyreportGenerateCallback(result: AiResult): void
  weeklyReportNotifyIds(ids: string): void
  toggleMceStyle(style: '1' | '2'): void
  changeMceStyleTab(tab: number): void
  errorMsg(text: string): void
  showToast(text: string): void
  buryingPoint(event: string, properties?: unknown, module?: string, extra?: unknown): void
  loggerInfo(value: unknown): void
  loggerError(value: unknown): void
}

/** `window.JSHook`: what the rich-note build offers its host once it has started. */
export interface EditorHook {
  getNoteId(): string
  getMceTitle(): string
  /** The title to store: without the word that is being composed. */
  getFinishedTitle(): string
  setMceTitle(title: string): void
  getIsChanged(): boolean
  setIsChanged(changed: boolean): void
  /** URI-encoded JSON text: a map from key to to-do; "{}" when there are none. */
  getAllThing(): string
  getContentMd(): string
  /** URI-encoded markdown in, editor HTML out. */
  md2Html(markdown: string): string
  scrollTo(y: number): void
  searchReplace(request: { type: 'clear' } | { type: 'search'; keyword: string }): void
  isSearchDialogExist(): boolean
  isHeadingSelected?(): boolean
  setSelectImageDom(image?: Element | null): void
  /** On "eink": the pressed picture, which the host offers to delete. */
  selectedImage?: Element
}

declare global {
  interface Window {
    deviceType?: DeviceType
    MCEAPI?: Partial<RichHostApi>
    MCEAPI_fusion?: Partial<HostApi>
    JSHook?: Partial<EditorHook>
    JSHook_fusion?: Partial<EditorHook>
    /** The editor managers of the two builds. */
    mceditorJmq?: NoteEditorManager
    mceditorFusionJmq?: NoteEditorManager
  }
}
