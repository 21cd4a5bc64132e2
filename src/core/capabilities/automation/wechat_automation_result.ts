/** Where the results of tasks leave for the user's WeChat. */

export interface WechatPushRequest {
  readonly taskName: string
  readonly sessionId: string
  readonly reply: string
}

export type WechatPushResult =
  | { readonly success: true; readonly skipped?: true }
  | { readonly success: false; readonly error: string }

/** Never fails. No WeChat account can be bound yet, so there is nobody to send to. */
export const sendWechatAutomationResult = async (_request: WechatPushRequest): Promise<WechatPushResult> => ({
  success: false,
  error: '微信未连接，请先重新连接微信后再试',
})
