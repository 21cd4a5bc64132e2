/** How the assistant is reached from messaging platforms: the stored channels, and the service behind WeChat. */
import type { Refusal } from './assistant_routes.ts'
import type { ChatFrames } from './chat_stream.ts'

export type RemoteProvider = keyof RemoteControlConfig

export interface RemoteControlConfig {
  readonly feishu: AppChannel
  readonly qq: AppChannel
  readonly dingtalk: { readonly enabled: boolean; readonly clientId: string; readonly clientSecret: string }
  readonly wechat: WechatChannel
}

interface AppChannel {
  readonly enabled: boolean
  readonly appId: string
  readonly appSecret: string
}

export interface WechatChannel {
  readonly enabled: boolean
  /** Not empty while an account is bound. */
  readonly pairToken: string
  readonly pairUri: string
  readonly linkedAt: number
  readonly model: string
  readonly smallModel: string
}

export interface WechatRuntimeStatus {
  readonly available: boolean
  readonly running: boolean
  readonly pid: number
  readonly output: string
  readonly error: string
}

export interface RemoteProviderStatus {
  readonly configured: boolean
  readonly connected: boolean
  readonly enabled: boolean
  /** Of WeChat only. */
  readonly runtime?: WechatRuntimeStatus
}

export interface WechatBindingCheck {
  readonly success: boolean
  readonly configured: boolean
  readonly valid: boolean
  readonly skipped?: boolean
  /** A dead binding was removed. */
  readonly cleared?: boolean
  readonly uncertain?: boolean
  readonly reason?: string
  readonly error?: string
  readonly runtime?: WechatRuntimeStatus
}

export interface WechatLoginQrcode {
  readonly qrcode: string
  /** What the picture says. */
  readonly imageUrl: string
  readonly expiresAt: number
}

/** A question from WeChat stands in its chat. */
export interface WechatRemoteChatUpdated {
  readonly chatId: string
  readonly role: 'user'
  readonly syncTime: string
  readonly uid: string
}

/** How far the answer to a question from WeChat is. */
export type WechatRemoteStage =
  | { readonly stage: 'start'; readonly promptText: string }
  | ({ readonly stage: 'activity' } & ChatFrames['toolActivity'])
  | { readonly stage: 'progress'; readonly progress: ChatFrames['progress'] }
  | ({ readonly stage: 'delta' } & ChatFrames['delta'])
  /** With an empty text after a stop. The chat has the answer. */
  | { readonly stage: 'done'; readonly replyText: string; readonly subText?: string }
  | { readonly stage: 'error'; readonly error: string; readonly subText?: string }

export type WechatRemoteStream = WechatRemoteStage & {
  readonly chatId: string
  readonly requestId: string
  /** Of the question and of its answer. */
  readonly uid: string
}

interface FromWechat {
  readonly source: 'wechat-remote'
  readonly timestamp: number
}

export interface WechatRemoteEvents {
  'mentra-wechat-remote-chat-updated': WechatRemoteChatUpdated & FromWechat
  'mentra-wechat-remote-chat-stream': WechatRemoteStream & FromWechat
}

export interface WechatQrcodeCheck {
  readonly success: boolean
  /** The code's state, as the bot service names it. */
  readonly status?: string
  /** The account is bound, also when its service could not be started. */
  readonly linked?: boolean
  readonly error?: string
  readonly runtime?: WechatRuntimeStatus
}

type AnyChannel = RemoteControlConfig[RemoteProvider]
type ServiceAnswer = { readonly success: boolean; readonly error?: string; readonly status?: WechatRuntimeStatus }

export interface RemoteControlRoutes {
  'GET /remote/:provider/config': { params: { provider: RemoteProvider }; data: AnyChannel }
  'POST /remote/:provider/config': {
    params: { provider: RemoteProvider } & Partial<AppChannel & RemoteControlConfig['dingtalk'] & WechatChannel>
    data: { success: true; data: AnyChannel } | Refusal
  }
  'DELETE /remote/:provider/config': { params: { provider: RemoteProvider }; data: { success: true } }
  'POST /remote/:provider/test': {
    params: { provider: RemoteProvider } & Partial<AppChannel & RemoteControlConfig['dingtalk'] & WechatChannel>
    data: { success: true } | Refusal
  }
  'GET /remote/:provider/status': { params: { provider: RemoteProvider }; data: RemoteProviderStatus }
  'GET /wechat/runtime/status': {
    params: {}
    data: { success: boolean; runtime: WechatRuntimeStatus; configured: boolean; enabled: boolean; diagnostics: object }
  }
  'POST /wechat/runtime/validate-binding': { params: {}; data: WechatBindingCheck }
  'POST /wechat/runtime/start': { params: {}; data: ServiceAnswer }
  'POST /wechat/runtime/stop': { params: {}; data: ServiceAnswer }
  'POST /wechat/runtime/create-qrcode': { params: {}; data: { success: true; data: WechatLoginQrcode } | Refusal }
  'POST /wechat/runtime/check-qrcode': {
    params: { qrcode: string }
    data: WechatQrcodeCheck
  }
}
