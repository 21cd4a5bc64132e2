import type { HostApi } from '../editor/types.ts'

export interface LocalDataRequest {
  readonly type: 'image' | 'txt'
  readonly objectName: string
  readonly key?: string | undefined
  readonly relativeKey?: string | undefined
  readonly pageIdx?: number | undefined
}

/** The answer for a text file that exists and is empty, since "" means that it is not there: a byte order mark. */
export const EMPTY_TEXT_FILE = encodeURIComponent('\uFEFF')

export interface FusionHostMembers extends HostApi {
  /** URI-encoded: a picture's address or a file's text; "" for what is missing. */
  getLocalData(request: LocalDataRequest): string | Promise<string>
  generateThumbnailCallback(thumbnail: string, pageIdx: number): unknown
  buryingPoint(event: string): void
  pickImage(): void
  pickImageFromCloud(): void
}

export interface FusionHooks {
  setNoteName(text: string): void
  setCreateTime(text: string): void
}

declare global {
  interface Window {
    /** There only when a native program, such as a phone app, shows the page. */
    JSInterface?: { postMessage?: (text: string) => void }
    /** Through these the native host answers. */
    promiseCallbacks?: Record<string, { resolve(result: string): void; reject(error: unknown): void }>
  }
}

const MCEAPI: Partial<FusionHostMembers> = {
  getLocalData: (request) => postToNativeBridge('getLocalData', request),
  generateThumbnailCallback: (base64, pageIdx) => postToNativeBridge('generateThumbnailCallback', { base64, pageIdx }),
}

const JSHook: FusionHooks = {
  setNoteName: (text) => document.getElementById('note-name')?.replaceChildren(decodeURIComponent(text)),
  setCreateTime: (text) => document.getElementById('create-time')?.replaceChildren(decodeURIComponent(text)),
}

/** One for the page, whichever renderer asks. `window.MCEAPI` belongs to the rich-note editor in the same window. */
export const FusionHostApi = { MCEAPI, JSHook } as const

const EDITOR_MEMBERS = [
  'addImageFromFile',
  'addImageFromWeb',
  'addImageFromPaste',
  'getResPath',
  'addImgFile',
  'writeClipboardImage',
  'rorateImage',
  'previewImage',
  'isOwnPicture',
] as const

export const FusionEditorHostBridge = {
  /** Call it before the first editor starts; members that the host adds later are not passed on. */
  init(): void {
    window.MCEAPI_fusion ??= Object.fromEntries(
      EDITOR_MEMBERS.filter((name) => MCEAPI[name]).map((name) => [name, MCEAPI[name]]),
    )
  },
}

function postToNativeBridge(method: string, params: unknown): Promise<string> {
  const bridge = window.JSInterface
  if (typeof bridge?.postMessage !== 'function') return Promise.resolve('')
  return new Promise((resolve, reject) => {
    const callbackId = `${Date.now()}${Math.random()}`
    window.promiseCallbacks ??= {}
    window.promiseCallbacks[callbackId] = { resolve, reject }
    bridge.postMessage?.(JSON.stringify({ method, params, callbackId }))
  })
}
