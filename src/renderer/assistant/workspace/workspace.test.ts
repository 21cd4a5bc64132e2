import { expect, test } from 'vitest'
import { effectScope, nextTick, ref, shallowRef } from 'vue'
import { createConversation } from '../conversation/conversation.ts'
import { collectChatSearchMatches } from '../input/search_hits.ts'
import { AnswerView } from '../messages/answer_view.ts'
import { liveNotesOf } from './live_notes.ts'
import { activeNoteEditTarget, useNoteWorkspace } from './note_workspace.ts'

test('a note that is being written only grows, and its closing line never shows', () => {
  const text = '好。\n@@@{"noteName":"廊桥","createTime":1,"type":"writer"}\n# 廊桥\n\n十五间\n@@@\n再见'
  let body = ''
  for (let end = 1; end <= text.length; end++) {
    const [note] = liveNotesOf(text.slice(0, end))
    expect(note?.body ?? '').toMatch(new RegExp(`^${body}`))
    body = note?.body ?? ''
  }
  expect(body).toBe('# 廊桥\n\n十五间\n')
})

test('a note that comes only with the end of its answer opens too, and stays closed once it was closed', async () => {
  const conversation = createConversation()
  const text = '@@@{"noteName":"廊桥","createTime":1,"type":"writer"}\n十五间\n@@@'
  const scope = effectScope()
  scope.run(() => useNoteWorkspace(shallowRef(conversation), ref(true)))
  const ids = { requestId: 'r', assistantId: 'a', uid: 'u' }
  conversation.reply = { ...ids, status: 'running', startedAt: 0, runtimeParts: [] }
  await nextTick()
  conversation.reply = undefined
  conversation.messages = [{ id: 'a', role: 'assistant', content: text, createTime: 1, isOwn: true }]
  await nextTick()
  expect(activeNoteEditTarget.value).toMatchObject({ messageId: 'a', index: 0 })
  activeNoteEditTarget.value = undefined
  conversation.messages = [...conversation.messages, { id: 'q', role: 'user', content: '好', createTime: 2 }]
  await nextTick()
  expect(activeNoteEditTarget.value).toBeUndefined()
  scope.stop()
})

test('the next note does not take the pane from somebody who is writing in it', async () => {
  const conversation = createConversation()
  const [scope, isWriting] = [effectScope(), ref(false)]
  scope.run(() => useNoteWorkspace(shallowRef(conversation), ref(true), () => isWriting.value))
  const answer = async (id: string) => {
    const content = `@@@{"noteName":"${id}","createTime":1,"type":"writer"}\n十五间\n@@@`
    conversation.messages = [...conversation.messages, { id, role: 'assistant', content, createTime: 1, isOwn: true }]
    await nextTick()
    return activeNoteEditTarget.value
  }
  expect(await answer('a')).toMatchObject({ messageId: 'a' })
  isWriting.value = true
  expect(await answer('b')).toMatchObject({ messageId: 'a' })
  isWriting.value = false
  expect(await answer('c')).toMatchObject({ messageId: 'c' })
  scope.stop()
})

test('a search finds the words of a written note once, on its card', () => {
  const conversation = createConversation()
  const content = '廊桥\n@@@{"noteName":"甲","createTime":1,"type":"writer"}\n桥屋、桥台\n@@@\n石桥'
  conversation.messages = [{ id: 'a', role: 'assistant', content, createTime: 1 }]
  const scope = effectScope()
  scope.run(() => useNoteWorkspace(shallowRef(conversation), ref(true)))
  const page = document.createElement('div')
  page.innerHTML = '<div class="message-row" data-mentra-chat-message-id="a"></div>'
  const answer = Object.assign(document.createElement('div'), { className: 'answer' })
  page.firstElementChild?.append(answer)
  new AnswerView(answer).draw(content)
  const found = (keyword: string) => collectChatSearchMatches(page, keyword).map(String)
  expect([found('桥'), found('桥台'), found('桥面')]).toEqual([['桥', '甲', '桥'], ['甲'], []])
  scope.stop()
})
