/** Tells the pages what happens in WeChat. */
import { createHash } from 'node:crypto'
import type {
  WechatRemoteChatUpdated,
  WechatRemoteStage,
  WechatRemoteStream,
} from '../../../../base/assistant/remote_control.ts'
import { ipcServer } from '../../../../base/ipc/ipc_server.ts'

const fromWechat = () => ({ source: 'wechat-remote', timestamp: Date.now() }) as const

export const notifyWechatRemoteChatUpdated = (message: WechatRemoteChatUpdated): void =>
  ipcServer.send('mentra-wechat-remote-chat-updated', {
    chatId: message.chatId,
    role: message.role,
    syncTime: message.syncTime,
    uid: message.uid,
    ...fromWechat(),
  })

export const notifyWechatRemoteChatStream = (update: WechatRemoteStream): void =>
  ipcServer.send('mentra-wechat-remote-chat-stream', { ...update, ...fromWechat() })

/** Tells how the answer to this question comes on. */
export const followerOf =
  ({ chatId, uid }: { readonly chatId: string; readonly uid: string }) =>
  (stage: WechatRemoteStage): void =>
    notifyWechatRemoteChatStream({ ...stage, chatId, uid, requestId: buildRemoteConversationRequestId(chatId, uid) })

/** The same for everybody who knows the question's place in its chat. */
export const buildRemoteConversationRequestId = (chatId: string, uid: string): string =>
  `wechat-remote-${createHash('sha1').update(`${chatId}:${uid}`).digest('hex')}`
