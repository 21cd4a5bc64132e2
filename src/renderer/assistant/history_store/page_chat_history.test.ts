import { expect, test } from 'vitest'
import { flushDrafts } from '../../notes/open/drafts.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { chatStore } from './page_chat_history.ts'

test('a question that the core has not stored is backed up until it has', async () => {
  pageStorage.setJson('userInfo', { detail: { userId: 'u1' } })
  const answer = Promise.withResolvers<true>()
  fakeBridge.onCore('/mentra-chat-local/save-message', () => answer.promise)
  const message = { sid: 's', role: 'user' as const, content: '桥有多长', createTime: 1 }
  void chatStore.saveChatMessage({ chatId: 'c', message, onlyHere: true })
  const backups = () => JSON.stringify([...fakeBridge.keptDrafts.values()])
  await expect.poll(backups).toContain('桥有多长')
  answer.resolve(true)
  await flushDrafts()
  expect(backups()).toBe('[]')
})
