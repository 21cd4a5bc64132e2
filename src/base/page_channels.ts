/**
 * Every channel between pages and the main process, with what it carries. The page bridges, the pages and the main
 * process read the same four tables; whoever receives still checks what arrives.
 */
import type { BridgeConstants, DeferredBridgeCalls, DirectBridgeCalls } from './bridge_calls.ts'
import type { MenuItem, TransferCommand } from './bridge_types.ts'
import type { MirrorPen, MirrorState, MirrorTouch } from './mirror.ts'
import type {
  NotifyArticleMessage,
  NotifyCloudMessage,
  NotifyDocuMessage,
  NotifyMainMessage,
  NotifyMsgMessage,
  NotifyPersonMessage,
  NotifyReaderMessage,
} from './page_notices.ts'
import type {
  CapturePngRequest,
  CapturePngResult,
  CoreReply,
  CoreRequestInput,
  CoreRequestSignature,
  DAdozStatusRecord,
  FontSizeConfig,
  FontSizeLevel,
  LoginSessionRecord,
  MentraVidiFeatureConfig,
  NewWindowRequest,
  OpenModelConfig,
  ProxyInfo,
  SilentUpdaterAnswer,
  SilentUpdaterMessage,
  SilentUpdaterState,
  ThemeChoice,
} from './page_records.ts'
import type { ReminderNotice } from './schedule/reminder_notice.ts'

/** One-way, page to main process: the arguments. */
export interface PageMessages {
  'win-op-close': []
  'win-op-hide': []
  'win-op-show': []
  'win-op-top': []
  'win-op-untop': []
  'win-op-toggle-max': []
  'win-op-max': []
  'win-op-unmax': []
  'win-op-mini': []
  'win-op-title': [title: string]
  'win-op-size': [width: number, height: number]
  'win-op-set-position': [{ x: number; y: number }]
  write_clipboard: [paths: string[]]
  write_clipboard_image: [path: string]
  'change-theme': [ThemeChoice]
  logout: []
  login_success: [LoginSessionRecord]
  'token-outdate': []
  'change-autoload': ['0' | '1']
  'broadcast-font-size': [{ level: FontSizeLevel }]
  'show-tray': []
  'show-msg': [{ type: string; needNoticeItem: string; notice: ReminderNotice }]
  set_sync: [{ event: string; [field: string]: unknown }]
  remove_proxy: []
  notify_docu: [NotifyDocuMessage]
  new_window: [NewWindowRequest]
  notify_main: [NotifyMainMessage]
  notify_reader: [NotifyReaderMessage]
  notify_article: [NotifyArticleMessage]
  notify_cloud: [NotifyCloudMessage]
  notify_person: [NotifyPersonMessage]
  notify_trans_list: [[channel: string, payload: unknown]]
  /** The transfer list's page listens; what was relayed to it before has waited for this. */
  'transfer-list-ready': []
  notify_desktop_note: [{ event: 'add' | 'remove'; localId: string }]
  notify_msg: [NotifyMsgMessage]
  'quit-app': []
  mirror: []
  'mirror-touch': [MirrorTouch]
  'mirror-close': []
  'mirror-minimize': []
  get_data: [unknown]
  mixture_capturePNG: [CapturePngRequest]
  'set-article-badge': [{ type: number; url: string }]
  'hide-article-browserview': []
  'show-article-browserview': []
  /** The web page that fills the element of this selector; without an address it goes away. */
  'show-web-page': [{ url?: string; element: string }]
  /** The message centre: to the core, and which of its events this page follows. */
  CENTRE_MSG_REQUEST_CLIENT: [{ event: string; data: unknown }]
  CENTRE_MSG_SUBSCRIBE_R: [{ event: string; on: boolean; only?: boolean; offAll?: boolean }]
  CENTRE_MSG_SUBSCRIBE_P: [{ event: string; on: boolean; offAll?: boolean }]
  'bridge:log': [level: 'info' | 'warn' | 'error' | 'system', values: unknown[]]
  'bridge:open-external': [url: string]
  'bridge:show-item-in-folder': [path: string]
  'bridge:write-clipboard-text': [text: string]
  'bridge:transfer': [command: TransferCommand]
  /** Without their actions, which stay in the page; at the pointer when there is no `place`. */
  'bridge:context-menu': [menu: { id: number; items: MenuItem[]; place?: { x: number; y: number } | undefined }]
}

/** Request, page to main process. */
export interface PageRequests extends Prefixed<DeferredBridgeCalls> {
  'win-op-show-item-in-folder': (path: string) => void
  'win-op-position': () => [x: number, y: number]
  'power-sleep-prevention-get': () => { enabled: boolean }
  'power-sleep-prevention-save': (setting: { enabled: boolean }) => { enabled: boolean }
  read_clipboard_files: () => string[]
  /** A picture on the web as a data address; empty when it cannot be had. */
  fetch_picture: (address: string) => string
  /** False when something cannot be stored and the user would rather stay. */
  'may-log-out': () => boolean
  'theme-get': () => ThemeChoice
  'get-zip-file': (path: string) => string | undefined
  'autoload-get': () => '0' | '1'
  'font-size-get': () => FontSizeLevel
  'font-size-save': (level: FontSizeLevel) => boolean
  'font-size-config': () => FontSizeConfig
  'font-size-check-first-time': () => { isFirstTime: boolean; config: FontSizeConfig }
  'font-size-reset-first-time': () => void
  'open-model-config-get': () => OpenModelConfig
  'open-model-config-save': (patch: Partial<OpenModelConfig>) => OpenModelConfig
  'core-auth-sign-request': (input: CoreRequestInput) => CoreRequestSignature
  /** Signed and sent by the main process. */
  'core-call': (input: CoreRequestInput) => CoreReply
  'mentra-vidi-feature-config-get': () => MentraVidiFeatureConfig
  'mentra-vidi-feature-config-save': (patch: Partial<MentraVidiFeatureConfig>) => MentraVidiFeatureConfig
  'dadoz:get-status': () => DAdozStatusRecord
  'dadoz:reconnect': () => DAdozStatusRecord
  set_proxy: (info: ProxyInfo) => true
  test_proxy: (info: ProxyInfo) => string
  restore_test_proxy: (testId: string) => boolean
  /** Launch at login: "a" on, "d" off, "q" asks. */
  autorun: (action: 'a' | 'd' | 'q') => boolean
  'capture-article-browserview': () => string
  /** Writes a part of the page that asks, also beyond its window, into a PNG file. */
  'capture-page': (part: { x: number; y: number; width: number; height: number }, scale: number, path: string) => true
  /** A JPEG file, as the notebook has sent it; gives its new path. */
  'mirror-save-picture': (picture: Uint8Array) => string
  /** Keeps these on disk until the page sends others; each is a `DraftBackup`. */
  'unsaved-drafts-keep': (own: { userId: string; page: string; drafts: readonly object[] }) => void
  /** What pages that are gone have left; this one keeps it from now on. */
  'unsaved-drafts-claim': (own: { userId: string; page: string; type?: string }) => readonly unknown[]
  /** The same for an entry of page storage. The browser writes those up to a minute late. */
  'unsaved-text-keep': (own: { userId: string; key: string; text: string }) => void
  'silent-updater-get-state': () => SilentUpdaterState & {
    installedVersion?: { from_version: string; target_version: string }
  }
  'silent-updater-download': () => SilentUpdaterAnswer
  'silent-updater-cancel-pending-install': () => SilentUpdaterAnswer
  'silent-updater-install-now': () => SilentUpdaterAnswer
}

/** Answered while the page stands still: short handlers that never wait for a page. */
export interface PageSyncRequests extends Prefixed<DirectBridgeCalls> {
  'font-size-get-sync': () => FontSizeLevel
  'mentra-vidi-feature-config-get-sync': () => MentraVidiFeatureConfig
  /** Everything fixed that a bridge publishes, asked once when it starts. */
  'bridge:start': () => BridgeConstants
}

/** Main process to pages: the payload. */
export interface MainMessages {
  /** To a window that has changed: its size, its focus, its state. */
  resize: undefined
  focus: undefined
  blur: undefined
  minimize: undefined
  'full-screen-change': boolean
  /** The login window opens because the last login has run out. */
  'token-outdate': undefined
  /** The notes could not be opened for the user who has just signed in; the login window stays. */
  'login-failed': undefined
  /** The add-article dialog covers the page that opened it. */
  'show-add-article-mask': undefined
  'hide-add-article-mask': undefined
  get_data: unknown
  notify_main: NotifyMainMessage
  notify_docu: NotifyDocuMessage
  notify_reader: NotifyReaderMessage
  notify_article: NotifyArticleMessage
  /** How far the page of `show-web-page` is. */
  'web-page-state': 'loading' | 'shown' | 'failed'
  notify_cloud: NotifyCloudMessage
  notify_person: NotifyPersonMessage
  notify_msg: NotifyMsgMessage
  /** The transfer list's own channel, reached through `notify_trans_list`. */
  msg: unknown
  capturePNG_result: CapturePngResult
  'mentra-vidi-feature-config-changed': MentraVidiFeatureConfig
  silent_updater: SilentUpdaterMessage
  'save-note-from-power': ''
  /** Another window has ended, perhaps with drafts. */
  'unsaved-drafts-left': undefined
  'close-person-window': undefined
  keydown: unknown
  'mirror-state': MirrorState
  'mirror-pen': MirrorPen
  CENTRE_MSG_DISTRIBUTE_R: { event: string; data: unknown }
  CENTRE_MSG_DISTRIBUTE_P: { event: string; data: unknown }
  /** A constant of the bridge has changed, such as the core's port after a restart. */
  'bridge:changed': Partial<BridgeConstants>
  /** One reply of the transfer server, as JSON text. */
  'bridge:transfer-message': string
  'bridge:transfer-end': { error?: string }
  /** The item that was chosen in the page's menu, by its place in each list on the way. */
  'bridge:context-menu-choose': { id: number; path: number[] }
}

/** The bridge's own calls travel under their members' names. */
type Prefixed<Calls> = { [K in keyof Calls & string as `bridge:${K}`]: Calls[K] }
