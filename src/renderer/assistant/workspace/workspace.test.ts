import { expect, test } from 'vitest'
import { effectScope, nextTick, ref, shallowRef } from 'vue'
import { createConversation } from '../conversation/conversation.ts'
import { liveNotesOf } from './live_notes.ts'
import { isKeptByEditor, saveEditedMarkdownFile, splitMarkdownFile } from './markdown_file.ts'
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

const SKILL = '---\nname: 周报\n---\n\n# 周报\n\n写三段。\n'

function saveOver(onDisk: string | undefined, markdown: string) {
  const written: string[] = []
  const files = {
    existsSync: () => onDisk !== undefined,
    readFileSync: () => onDisk,
    writeFileSync: (_path: string, text: string) => void written.push(text),
  }
  const { kind } = saveEditedMarkdownFile(splitMarkdownFile('/a.md', SKILL), markdown, files)
  return [kind, ...written]
}

test.each([
  ['keeps its front matter', SKILL, '# 周报\n\n写四段。', ['saved', '---\nname: 周报\n---\n# 周报\n\n写四段。\n']],
  ['unchanged, is not written', SKILL, '\n# 周报\n\n写三段。', ['unchanged']],
  ['changed meanwhile, stays as it is', '新的', '# 周报\n\n写四段。', ['refused']],
  ['gone, is not made again', undefined, '# 周报', ['refused']],
])('a Markdown file that is saved %s', (_case, onDisk, markdown, result) => {
  expect(saveOver(onDisk, markdown)).toEqual(result)
})

test.each([
  ['plain text', '# 一\n\n二', '# 一\n\n\n二', true],
  ['lost words', '一 二', '一', false],
  ['another encoding', '\uFFFD\uFFFD', '\uFFFD\uFFFD', false],
  ['indented code', '一\n\n    code', '一\n\n    code', false],
])('%s', (_case, body, written, isKept) => {
  expect(isKeptByEditor(splitMarkdownFile('/a.md', body), written)).toBe(isKept)
})
