/** What a page bridge asks of the main process for its members. The channel of a call is "bridge:" and its name. */
import type { HostPlatform } from './env.ts'
import type { LanguageTable, LocaleCode } from './locales/lang.ts'
import type { FontSizeLevel, LoginSessionRecord } from './page_records.ts'

export interface BridgeFlags {
  isMac: boolean
  /** Set on Linux as well. */
  isWin: boolean
  isWin7: boolean
  isDev: boolean
  isMas: boolean
  isLinux: boolean
  isHar: boolean
}

export interface BridgePaths {
  /** The system's application-data folder. */
  appData: string
  /** `<appData>/strivo`, the data root. */
  cachePath: string
  opencodeDataPath: string
  logMkdirPath: string
  tempPath: string
  updaterInstallLogPath: string
  pkgPath: string
  allLogPath: string[]
  zipLogPath: string
  imagePath: string
}

/** Fetched in one call when a bridge starts: each call stops the page for 2 to 4 ms. */
export interface BridgeConstants {
  /** From it pages work out the same platform flags as every other process. */
  platform: HostPlatform
  flags: BridgeFlags & { isMentraDistributionBlocked: boolean }
  paths: BridgePaths
  versions: Record<string, string>
  updatePKGName: string
  /** The core's port, once the core has one; pushed to the page when it changes. */
  port: number | undefined
  /** The first port that the core of this copy may take. */
  firstCorePort: number
  cacheDir: string
  bookPath: string
  docuPath: string
  /** The folder from which pages look for the version records. */
  dirname: string
  deviceName: string
  language: LanguageTable
  locale: LocaleCode
  fontSize: FontSizeLevel | undefined
  /** What the marker of a development run holds; undefined without one. */
  devConfig?: string
  analytics: AnalyticsSettings | undefined
}

/** Without these the usage collector is not loaded and its calls are dropped. */
export interface AnalyticsSettings {
  host: string
  integrity: string
  appId: string
}

export interface FileStatus {
  size: number
  mtimeMs: number
  kind: 'file' | 'folder' | 'other' | 'missing'
  /** Never on Windows. */
  isExecutable: boolean
}

export interface NetworkAddress {
  address: string
  netmask: string
  family: string
  mac: string
  internal: boolean
  cidr: string | null
}

export interface DownloadTask {
  download_url: string
  filepath: string
}

interface FileFilter {
  name: string
  extensions: string[]
}

export interface SaveDialogOptions {
  title?: string
  defaultPath?: string
  buttonLabel?: string
  filters?: FileFilter[]
}

export interface OpenDialogOptions extends SaveDialogOptions {
  properties?: ('openFile' | 'openDirectory' | 'multiSelections' | 'createDirectory')[]
}

export interface MessageBoxOptions {
  type?: 'none' | 'info' | 'error' | 'question' | 'warning'
  title?: string
  message: string
  detail?: string
  buttons?: string[]
  defaultId?: number
  cancelId?: number
  checkboxLabel?: string
  checkboxChecked?: boolean
}

export interface OpenDialogResult {
  canceled: boolean
  filePaths: string[]
}

export interface SaveDialogResult {
  canceled: boolean
  filePath: string
}

export interface MessageBoxResult {
  response: number
  checkboxChecked: boolean
}

/** A text file of the user's, as a page edits it. */
export interface EditedFile {
  readonly text: string
  readonly isWritable: boolean
}

/** Where the text is now: in a copy when the file had changed. */
export interface SavedText {
  readonly path: string
}

interface SessionUser extends Omit<LoginSessionRecord, 'token'> {
  /** What he has not sent, by its keys in page storage; an empty one was removed there. */
  readonly unsavedTexts: Readonly<Record<string, string>>
}

/** The page stands still until the answer is there: small reads and writes only. */
export interface DirectBridgeCalls {
  /** The form in which the account service takes passwords. */
  encrypt: (text: string) => string
  protect: (text: string) => string
  /** The clear text of each, in their order; "" for one that cannot be read. */
  restore: (stored: readonly string[]) => string[]
  /** Undefined while nobody is signed in. */
  sessionUser: () => SessionUser | undefined
  networkInterfaces: () => Record<string, NetworkAddress[]>
  isMaximized: () => boolean
  getSize: () => [width: number, height: number]
  existsSync: (path: string) => boolean
  existsFolderSync: (path: string) => boolean
  statSync: (path: string) => FileStatus
  readFileSync: (path: string) => string | undefined
  writeFileSync: (path: string, data: string | Uint8Array) => void
  mkdirs: (path: string) => void
  renameSync: (from: string, to: string) => void
  copyFileSync: (from: string, to: string) => void
  unlinkSync: (path: string) => void
  readonlySync: (path: string) => void
  getImageSize: (path: string) => { width: number; height: number }
  createBufferFromPath: (path: string) => Uint8Array
  readImageToPNG: () => Uint8Array
  readImageToPNGPath: (folder: string) => string
  getClipboardFile: () => string
  chooseSaveFolder: () => string
}

export interface DeferredBridgeCalls {
  readFile: (path: string) => string
  /** Nothing when there is no such file. */
  readTextFile: (path: string) => EditedFile | undefined
  /** Stores an edit of `before`, in a copy beside the file when that holds something else by now. */
  saveTextFile: (path: string, before: string, text: string) => SavedText
  readFileMd5: (path: string) => string
  /** As `copyFileSync`, for files that may be large. */
  copyFile: (from: string, to: string) => void
  /** One question for all: each holds a page for milliseconds when it is asked directly, and for longer on a slow disk. */
  fileStatuses: (paths: string[]) => FileStatus[]
  /** Writes a small picture of the picture; gives its size, 0 when there is none. */
  writeThumbnail: (picture: string, path: string) => number
  readChunk: (path: string, offset: number, length: number) => Uint8Array
  fileToBase64: (path: string) => string
  writeImgSync: (path: string, image: string) => { code: 0 | 1; msg: string }
  writeImgBufferSync: (path: string, bytes: Uint8Array) => void
  deleteFile: (path: string) => void
  getMatchingFiles: (folder: string, pattern: { source: string; flags: string }) => string[]
  downloadFile: (task: DownloadTask) => void
  yazlzip: (paths: string[], target: string) => string
  openPath: (path: string) => string
  decryption: (source: string, temporary: string, key: string, iv: string) => void
  showOpenDialog: (options: OpenDialogOptions) => OpenDialogResult
  showSaveDialog: (options: SaveDialogOptions) => SaveDialogResult
  showMessageBox: (options: MessageBoxOptions) => MessageBoxResult
  /** Deletes the files of the file station that this computer keeps for the user. */
  cleanCacheDocument: (userId: string, fileIds: string[]) => void
  /** Makes the account's folder and keeps its photo there, fetched anew when it is missing or `isNew`. */
  keepUserPhoto: (account: { loginMobile: string; userPhoto?: string; isNew: boolean }) => void
}

/** Members that only pass their arguments on and answer with a promise. */
export type DeferredMembers<K extends keyof DeferredBridgeCalls> = {
  [Name in K]: (...args: Parameters<DeferredBridgeCalls[Name]>) => Promise<ReturnType<DeferredBridgeCalls[Name]>>
}
