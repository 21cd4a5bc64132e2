/**
 * The objects that page bridges publish to pages. A bridge is a choice of member groups; `BridgeObjects` says which
 * groups each one has. Direct members answer at once, deferred ones with a promise.
 */
import type {
  BridgeFlags,
  BridgePaths,
  DeferredMembers,
  DirectBridgeCalls,
  DownloadTask,
  FileStatus,
  MessageBoxOptions,
  MessageBoxResult,
  OpenDialogOptions,
  OpenDialogResult,
  SaveDialogOptions,
  SaveDialogResult,
} from './bridge_calls.ts'
import type { MainWindowEvent, MainWindowEvents, PayloadOf } from './event/tables/main_window_events.ts'
import type { LanguageTable, LocaleCode } from './locales/lang.ts'
import type { MainMessages, PageMessages, PageRequests } from './page_channels.ts'
import type { CoreRequestInput, CoreRequestSignature, MentraVidiFeatureConfig } from './page_records.ts'

export interface TextMembers extends Pick<DirectBridgeCalls, 'encrypt' | 'networkInterfaces'> {
  logger: Record<'log' | 'info' | 'warn' | 'error', (...values: unknown[]) => void> & { system: () => void }
  qs: { stringify: (fields: object) => string; parse: (text: string) => Record<string, string | string[]> }
  getDeviceName: () => string
  /** Protects a secret for page storage; `restore` also reads one that was stored in clear. */
  protect: (text: string) => string
  restore: (text: string) => string
}

export interface WindowMembers extends Pick<DirectBridgeCalls, 'isMaximized' | 'getSize'> {
  close: () => void
  hide: () => void
  show: () => void
  toggleMax: () => void
  maximize: () => void
  unmaximize: () => void
  minimize: () => void
  top: () => void
  untop: () => void
  setTitle: (title: string) => void
  /** Fixes the window at this size. */
  setSize: (width: number, height: number) => void
  showItemInFolderKeepOpen: (path: string) => Promise<void>
}

export type MessageListener<Payload> = (record: object, payload: Payload) => void

export interface MessageMembers {
  exitApp: () => void
  signCoreRequest: (input: CoreRequestInput) => Promise<CoreRequestSignature>
  invoke: <K extends keyof PageRequests>(
    channel: K,
    ...args: Parameters<PageRequests[K]>
  ) => Promise<Awaited<ReturnType<PageRequests[K]>>>
  /** Sends one payload; anything after it is dropped. */
  send: <K extends keyof PageMessages>(channel: K, ...payload: PageMessages[K]) => void
  /** Returns what removes this registration and no other. */
  on: <K extends keyof MainMessages>(channel: K, listener: MessageListener<MainMessages[K]>) => () => void
  removeIPCListener: <K extends keyof MainMessages>(channel: K, listener: MessageListener<MainMessages[K]>) => void
  /** Also removes what other components have added; what `on` returned removes a single one. */
  removeAllIPCListeners: (channel: keyof MainMessages) => void
}

export interface EnvironmentMembers extends BridgeFlags, BridgePaths {
  versions: Record<string, string>
  isMentraDistributionBlocked: boolean
  port: () => number | undefined
  /** Where to look for the core while `port` has no answer. */
  firstCorePort: number
  updatePKGName: string
  devConfig?: string
}

type PassedOnFileMembers = Pick<
  DirectBridgeCalls,
  | 'existsSync'
  | 'existsFolderSync'
  | 'readFileSync'
  | 'writeFileSync'
  | 'mkdirs'
  | 'renameSync'
  | 'copyFileSync'
  | 'unlinkSync'
  | 'readonlySync'
  | 'getImageSize'
  | 'createBufferFromPath'
> &
  DeferredMembers<
    | 'readFile'
    | 'readTextFile'
    | 'saveTextFile'
    | 'readFileMd5'
    | 'copyFile'
    | 'fileStatuses'
    | 'writeThumbnail'
    | 'fileToBase64'
    | 'writeImgSync'
    | 'writeImgBufferSync'
    | 'yazlzip'
  >

export interface FileMembers extends PassedOnFileMembers {
  getPathForFile: (file: File) => string
  cacheJoin: (parts: string[]) => string
  basename: (path: string, suffix?: string) => string
  dirname: (path: string) => string
  extname: (path: string) => string
  parse: (path: string) => { root: string; dir: string; base: string; ext: string; name: string }
  getCachePath: () => string
  getDirname: () => string
  bookPath: () => string
  statSync: (path: string) => FileStatus & { isFile: () => boolean; isDirectory: () => boolean }
  /** When each file was last changed, in whole ms; 0 for one that is not there. */
  fileTimes: (paths: string[]) => Promise<number[]>
  md5Encrypt: (text: string) => string
  createReadStream: (path: string) => ReadableStream<Uint8Array>
  deleteFile: (path: string, onDeleted: () => void, onFailed: (error: Error) => void) => void
  getMatchingFiles: (folder: string, pattern: RegExp) => Promise<string[]>
  replaceImg: (html: string, folder: string, stamp: string | number) => string
  downloadFile: <T extends DownloadTask>(task: T) => Promise<T>
  getZipCache: (path: string) => Promise<string | undefined>
}

export interface OpeningMembers extends DeferredMembers<'openPath'> {
  openExternal: (url: string) => void
  showItemInFolder: (path: string) => void
}

/** What `shell` has in every window. */
export interface Shell
  extends TextMembers, WindowMembers, MessageMembers, EnvironmentMembers, FileMembers, OpeningMembers {}

export interface MenuItem {
  label?: string
  click?: () => void
  role?: string
  /** Keys that do the same, as in "CommandOrControl+C"; only shown. */
  accelerator?: string
  type?: 'normal' | 'separator' | 'submenu' | 'checkbox' | 'radio'
  submenu?: MenuItem[]
  enabled?: boolean
  visible?: boolean
  checked?: boolean
}

export interface ContextMenuMember {
  contextMenu: (template: MenuItem[], options?: { x?: number; y?: number }) => void
}

export interface DialogMembers {
  commonUploadFun: (extensions: string[], single?: boolean) => Promise<OpenDialogResult>
  commonDownLoadFun: (title?: string) => Promise<OpenDialogResult>
  saveDialogSync: (options?: SaveDialogOptions) => Promise<SaveDialogResult>
  showOpenDialog: (options?: OpenDialogOptions) => Promise<OpenDialogResult>
  showMessageBox: (options: MessageBoxOptions) => Promise<MessageBoxResult>
}

/** The page's usage collector, as `idataInit` creates it. */
export interface VexoCollector {
  onEvent: (event: string, fields?: unknown, module?: string) => void
  [method: string]: unknown
}

export interface AnalyticsMembers {
  idataInit: () => void
  setVexoCollector: (collector: VexoCollector | undefined) => void
}

export interface ClipboardMembers extends Pick<
  DirectBridgeCalls,
  'readImageToPNG' | 'readImageToPNGPath' | 'getClipboardFile'
> {
  clipboard: { writeText: (text: string) => void }
  readImageFromBase64: (text: string) => Uint8Array
}

export interface LanguageMembers {
  getLanguage: () => LanguageTable
  getLocale: () => LocaleCode
}

/** A task of the transfer server, or {id, removeTask: 1}, which drops the task with that id. */
export interface TransferCommand {
  id: string | number
  removeTask?: 1
  [field: string]: unknown
}

type TransferCall = (
  command: TransferCommand,
  onMessage: (text: string) => void,
  onEnd: (error?: Error) => void,
) => void

export interface TransferMembers {
  transfer: TransferCall
  cancel: TransferCall
}

export interface FeatureSwitchMembers {
  getMentraVidiFeatureConfigSync: () => MentraVidiFeatureConfig
  getMentraVidiFeatureConfig: () => Promise<MentraVidiFeatureConfig>
  saveMentraVidiFeatureConfig: (patch: Partial<MentraVidiFeatureConfig>) => Promise<MentraVidiFeatureConfig>
}

export interface MainBridge extends FeatureSwitchMembers, ContextMenuMember {
  emitEvent: <K extends MainWindowEvent>(name: K, ...payload: PayloadOf<K>) => void
  /** Returns what removes this listener alone. */
  onEvent: <K extends MainWindowEvent>(name: K, listener: (payload: MainWindowEvents[K]) => void) => () => void
  /** Also removes what other components of the page have added. */
  offAllEvent: (name: MainWindowEvent) => void
  getVersion: () => Promise<{ code: 0; data: string } | { code: -1; data: unknown }>
  chooseSaveFolder: (ignored?: unknown) => string
  previewImageRich: (noteId: string, id: string) => void
  previewImageMixture: (noteId: string, id: string, pageIndex: number) => void
  previewImageComplex: (noteId: string, id: string) => void
}

export interface DocuTransfer extends ContextMenuMember, DeferredMembers<'decryption'> {
  docuPath: () => string
}

/** The record of the signed-in user, as the login answers it. */
export interface UserRecord {
  detail: {
    userId: string
    loginMobile?: string
    userPhoto?: string
    sn?: string
    secret?: string
    userToken?: string
    refreshToken?: string
    [field: string]: unknown
  }
  [field: string]: unknown
}

export interface LoginBridge {
  saveUserInfo: (record: UserRecord) => void
}

export interface PersonalBridge extends FeatureSwitchMembers, DeferredMembers<'cleanCacheDocument'> {
  autorun: (action: 'a' | 'd' | 'q') => Promise<boolean>
  getFonts: () => Promise<string[]>
}

export interface ExportBridge {
  /** Into a file, or a folder in which it gets a name of its own. Answers -1 when nothing was started. */
  export: (
    format: string,
    noteId: string,
    noteName: string,
    isAigc?: boolean,
    modules?: string,
    flag?: boolean,
    filepath?: string,
    reportDate?: string,
    params?: Readonly<Record<string, unknown>>,
  ) => -1 | undefined
  /** Lets the user choose the target and answers it; -1 when none was chosen. */
  exportCopy: (type: string, noteName: string, source: string) => Promise<string | -1>
  cancel: () => void
}

type MainShell = Shell & ClipboardMembers & DialogMembers & LanguageMembers & AnalyticsMembers & TransferMembers

/** Which objects each bridge publishes under which global names. */
export interface BridgeObjects {
  common_api: { shell: Shell & ContextMenuMember }
  main_api: { shell: MainShell; main: MainBridge; docuTransfer: DocuTransfer }
  login_api: { shell: Shell & DialogMembers & AnalyticsMembers; loginBridge: LoginBridge }
  personal_api: { shell: Shell & DialogMembers & AnalyticsMembers; personalBridge: PersonalBridge }
  export_api: { shell: Shell & DialogMembers & AnalyticsMembers; export: ExportBridge }
  preview_api: { shell: Shell & DialogMembers & ContextMenuMember & Pick<DocuTransfer, 'docuPath'> }
  reader_api: { shell: Shell & ContextMenuMember & Pick<PersonalBridge, 'getFonts'> }
  desktop_note_api: { shell: Shell }
  canvas_api: { shell: Shell }
}

export type BridgeName = keyof BridgeObjects
