/** Tells the pages what happens in WeChat. */
import type { WechatRemoteChatUpdated, WechatRemoteStream } from '../../../../base/assistant/remote_control.ts'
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
