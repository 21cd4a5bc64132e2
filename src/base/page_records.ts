/** Records that pages and the main process exchange. */

export type ThemeChoice = 'light' | 'dark' | 'system'
export type FontSizeLevel = 'small' | 'medium' | 'large'

export interface FontSizeConfig {
  level: FontSizeLevel
  isAutoSet: boolean
  recommendedLevel: FontSizeLevel
}

/** Whether the assistant's agent is switched on. */
export interface MentraVidiFeatureConfig {
  enabled: boolean
}

export const OPEN_MODEL_FEATURES = ['note', 'schedule', 'book', 'office', 'common'] as const
export type OpenModelFeature = (typeof OPEN_MODEL_FEATURES)[number]
/** The switches of the local API for outside tools, and its port. */
export type OpenModelConfig = Record<OpenModelFeature, { enabled: boolean }> & { port: number }

export interface ProxyInfo {
  userId?: string
  /** "none", "http" or "socks", in any letter case. */
  type: string
  host: string
  port: string | number
  username: string
  password: string
}

/** What a login leaves behind: the record of `login_success`. */
export interface LoginSessionRecord {
  userId: string
  token: string
  secret: string
  userToken: string
  sn: string
  refreshToken: string
}

/** The headers that prove a request to the core comes from one of our pages. */
export interface CoreRequestSignature {
  Authorization: string
  'X-Core-Timestamp': string
  'X-Core-Nonce': string
  'X-Core-Body-Sha256': string
  'X-Core-Signature': string
}

export interface CoreRequestInput {
  method: string
  /** With the query. The signature covers every character. */
  path: string
  /** The text that is sent; empty for GET and HEAD. Of a long one its digest is enough. */
  body?: string
  bodySha256?: string
}

export interface CoreReply {
  status: number
  text: string
}

export interface DAdozStatusRecord {
  status: 'idle' | 'connecting' | 'open' | 'bound' | 'closed' | 'error' | 'kicked'
  userId: string
  deviceId: string
  bound: boolean
  lastError?: string
}

export interface SilentUpdaterState {
  enabled: boolean
  status:
    | 'disabled'
    | 'idle'
    | 'checking'
    | 'available'
    | 'downloading'
    | 'downloaded'
    | 'preparing'
    | 'cancelled'
    | 'error'
  currentVersion: string
  targetVersion?: string
  progress?: { percent: number; transferred: number; total: number; bytesPerSecond: number }
  error?: string
}

export interface SilentUpdaterMessage {
  event: string
  state: SilentUpdaterState
  data?: unknown
}

export interface SilentUpdaterAnswer {
  ok: boolean
  state: SilentUpdaterState
  error?: string
}

/** The names under which pages ask for windows. */
export type WindowName =
  | 'personalCenter'
  | 'feedback'
  | 'feedback-list'
  | 'transfer-list'
  | 'export'
  | 'customPrev'
  | 'addArticle'
  | 'article'
  | 'appUpdater'
  | 'cloudeImageEditorDialog'
  | 'cloud'
  | 'loginSet'
  | 'nimble-star'
  | 'reader'
  | 'mentraSettings'
  | 'thirdPartyVidiSettings'

/** Asks for another window: its name, and what its page gets as `get_data`. */
export interface NewWindowRequest {
  name: WindowName
  [field: string]: unknown
}

/** A picture of one page of a mixture note, written to `filepath`. */
export interface CapturePngRequest {
  noteType: '20'
  noteId: string
  filepath: string
  pageIndex: number
  /** Finds the page again when others were added or removed meanwhile. */
  pageId: number
}

export type CapturePngResult = Omit<CapturePngRequest, 'noteType'> & { event: 'success' | 'error' }
