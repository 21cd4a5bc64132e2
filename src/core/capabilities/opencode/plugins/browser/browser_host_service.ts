/** Answers the browser tools. It has no connection to the Chrome extension, and says so. */
import { randomBytes } from 'node:crypto'
import { trimText } from '../../common/text_utils.ts'
import { STRIVO_BROWSER_STATUS_TOOL, sanitizeBrowserSnapshot } from './browser_tool_protocol.ts'
import { getDefaultStrivoChromeExtensionStatus } from './chrome_extension_status.ts'

interface BrowserToolCall {
  readonly toolName?: string
  readonly requestId?: string
  readonly sessionId?: string
  readonly sessionToken?: string
}

interface BrowserRefusal {
  readonly ok: false
  readonly error: { readonly code: string; readonly message: string }
  readonly data?: unknown
}

type BrowserHostAnswer = { readonly ok: true; readonly data: unknown } | BrowserRefusal

let instance: StrivoBrowserHostService | undefined

export const getStrivoBrowserHostService = (): StrivoBrowserHostService => (instance ??= new StrivoBrowserHostService())

export class StrivoBrowserHostService {
  private readonly sessionTokens = new Map<string, string>()
  private readonly snapshotRefs = new Map<string, { snapshotVersion: string; refs: Set<string> }>()

  createSessionToken(requestId: string, sessionId: string): string {
    const key = resolveSessionKey({ requestId, sessionId })
    if (!key) throw new Error('创建浏览器会话 token 需要 requestId 和 sessionId')
    const token = randomBytes(18).toString('base64url')
    this.sessionTokens.set(key, token)
    return token
  }

  /** The references of the session's earlier snapshot are stale from now on. */
  storeSnapshot(call: BrowserToolCall, received: unknown) {
    const invalid = this.validateSessionToken(call)
    if (invalid) return invalid
    const snapshot = sanitizeBrowserSnapshot(received)
    const snapshotVersion = snapshot.snapshotVersion || String(Date.now())
    const elements = snapshot.elements.map((one) => ({ ...one, ref: JSON.stringify([snapshotVersion, one.ref]) }))
    this.snapshotRefs.set(resolveSessionKey(call), { snapshotVersion, refs: new Set(elements.map(({ ref }) => ref)) })
    return { ...snapshot, snapshotVersion, elements }
  }

  validateSnapshotRef(call: BrowserToolCall, ref: unknown): BrowserRefusal | undefined {
    const invalid = this.validateSessionToken(call)
    if (invalid || this.snapshotRefs.get(resolveSessionKey(call))?.refs.has(trimText(ref))) return invalid
    return refusal('BROWSER_REF_STALE', '页面元素 ref 已过期或不存在，请重新调用 strivo_browser_snapshot 后再操作。')
  }

  checkStatus(): BrowserHostAnswer {
    const data = getDefaultStrivoChromeExtensionStatus()
    if (data.chromeRunning && data.extensionInstalled && data.nativeHostInstalled) return { ok: true, data }
    const message = 'Tessary Chrome 扩展尚未安装或未运行，请先完成安装和注册后再使用浏览器工具。'
    return { ...refusal('BROWSER_EXTENSION_UNAVAILABLE', message), data }
  }

  async dispatch(call: BrowserToolCall): Promise<BrowserHostAnswer> {
    if (call.toolName === STRIVO_BROWSER_STATUS_TOOL) return this.checkStatus()
    return refusal('BROWSER_HOST_UNAVAILABLE', '浏览器控制服务尚不可用，请先完成 Tessary 与 Chrome 扩展连接。')
  }

  private validateSessionToken(call: BrowserToolCall): BrowserRefusal | undefined {
    const key = resolveSessionKey(call)
    if (!key) return sessionInvalid('浏览器快照操作缺少 requestId 或 sessionId，请重新建立会话后再操作。')
    if (trimText(call.sessionToken) === this.sessionTokens.get(key)) return undefined
    return sessionInvalid('浏览器会话 token 缺失或不匹配，请重新建立浏览器会话后再操作。')
  }
}

/** The empty text when an id is missing. */
function resolveSessionKey({ requestId, sessionId }: BrowserToolCall): string {
  const ids = [trimText(requestId), trimText(sessionId)]
  return ids.includes('') ? '' : JSON.stringify(ids)
}

const refusal = (code: string, message: string): BrowserRefusal => ({ ok: false, error: { code, message } })
const sessionInvalid = (message: string): BrowserRefusal => refusal('BROWSER_SESSION_INVALID', message)
