import { afterEach, expect, onTestFinished, test } from 'vitest'
import { pageStorage } from '../../../base/page_storage.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { replyRuntimeRegistry } from '../conversation/reply_runtime_registry.ts'
import { startWechatReplies } from './wechat_replies.ts'

afterEach(() => fakeBridge.reset())

test('a turn ends with the core that ran it', async () => {
  pageStorage.setJson('userInfo', { detail: { userId: 'u1' } })
  onTestFinished(startWechatReplies())
  const ids = { chatId: 'c1', requestId: 'r1', uid: 'q1', source: 'wechat-remote', timestamp: 1 } as const
  fakeBridge.raiseCore('mentra-wechat-remote-chat-stream', { ...ids, stage: 'start', promptText: '廊桥？' })
  await expect.poll(() => replyRuntimeRegistry.get('c1')?.reply?.requestId).toBe('r1')
  const conversation = replyRuntimeRegistry.get('c1')
  fakeBridge.raise('bridge:changed', { port: 46589 })
  await expect.poll(() => conversation?.reply).toBeUndefined()
  expect(conversation?.messages).toMatchObject([{ content: '本地服务已重新启动，请重试', subText: '请求失败' }])
})
