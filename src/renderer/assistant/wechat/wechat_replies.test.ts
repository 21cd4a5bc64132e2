import { afterEach, expect, onTestFinished, test } from 'vitest'
import type { WechatRemoteStream } from '../../../base/assistant/remote_control.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { replyRuntimeRegistry } from '../conversation/reply_runtime_registry.ts'
import { startWechatReplies } from './wechat_replies.ts'

afterEach(() => fakeBridge.reset())

const idsOf = (chatId: string, requestId: string) => ({ chatId, requestId, uid: requestId }) as const
const raise = (update: WechatRemoteStream) =>
  fakeBridge.raiseCore('mentra-wechat-remote-chat-stream', { ...update, source: 'wechat-remote', timestamp: 1 })

test('the second of two messages in a row is seen at work', async () => {
  pageStorage.setJson('userInfo', { detail: { userId: 'u1' } })
  onTestFinished(startWechatReplies())
  const [first, second] = [idsOf('c2', 'first'), idsOf('c2', 'second')]
  raise({ ...first, stage: 'start', promptText: '廊桥？' })
  await expect.poll(() => replyRuntimeRegistry.get('c2')?.reply?.requestId).toBe('first')
  const conversation = replyRuntimeRegistry.get('c2')
  raise({ ...first, stage: 'done', replyText: '在浙南' })
  raise({ ...second, stage: 'start', promptText: '删掉它' })
  raise({ ...second, stage: 'activity', toolActivity: '删除笔记' })
  await expect.poll(() => conversation?.messages).toMatchObject([{ content: '在浙南' }])
  await expect.poll(() => conversation?.reply?.runtimeParts).toMatchObject([{ text: '删除笔记' }])
  const answer = { sid: 'a', uid: 'second', role: 'assistant', content: '已删除', createTime: 2 } as const
  const chat = { chatId: 'c2', userId: 'u1', name: '', createTime: 1, updateTime: 2, messages: [answer] }
  fakeBridge.onCore('/mentra-chat-local/get-detail', () => chat as never)
  raise({ ...second, stage: 'done', replyText: '已删除' })
  await expect.poll(() => conversation?.reply).toBeUndefined()
  expect(conversation?.messages.at(-1)).toMatchObject({ content: '已删除', runtimeParts: [{ text: '删除笔记' }] })
})

test('a turn ends with the core that ran it', async () => {
  pageStorage.setJson('userInfo', { detail: { userId: 'u1' } })
  onTestFinished(startWechatReplies())
  raise({ ...idsOf('c1', 'r1'), stage: 'start', promptText: '廊桥？' })
  await expect.poll(() => replyRuntimeRegistry.get('c1')?.reply?.requestId).toBe('r1')
  const conversation = replyRuntimeRegistry.get('c1')
  fakeBridge.raise('bridge:changed', { port: 46589 })
  await expect.poll(() => conversation?.reply).toBeUndefined()
  expect(conversation?.messages).toMatchObject([{ content: '本地服务已重新启动，请重试', subText: '请求失败' }])
})
