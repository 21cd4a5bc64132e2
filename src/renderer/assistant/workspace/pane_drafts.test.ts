import { expect, test } from 'vitest'
import { flushDrafts, isAllStored, restoreDrafts } from '../../notes/open/drafts.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { beginFile, placeOfFile, readOpenedFile, saveEditedMarkdownFile } from './pane_drafts.ts'

const backups = () => [...fakeBridge.keptDrafts.values()].flat()

test('an edit that cannot be written is shown again, has a backup, and gets into its file in the end', async () => {
  const disk = { isFull: true, text: 'a' }
  fakeBridge.answer('bridge:readTextFile', () => ({ text: disk.text, isWritable: true }))
  fakeBridge.answer('bridge:saveTextFile', (path, before, text) => {
    if (disk.isFull) throw new Error('ENOSPC')
    if (before !== disk.text) return { path: `${path}.copy` }
    disk.text = text
    return { path }
  })
  const open = async () => {
    const file = await readOpenedFile('/a.md')
    if (file) beginFile('/a.md', file)
    return file?.text
  }
  await open()
  saveEditedMarkdownFile('/a.md', 'ab')
  await flushDrafts()
  expect(document.body.textContent).toContain('保存 Markdown 文件失败')
  expect(await open()).toBe('ab')
  expect(backups()).toHaveLength(1)

  disk.isFull = false
  saveEditedMarkdownFile('/a.md', 'abc')
  await flushDrafts()
  expect([disk.text, backups(), placeOfFile('/a.md')]).toEqual(['abc', [], '/a.md'])

  disk.text = 'x'
  saveEditedMarkdownFile('/a.md', 'abcd')
  await flushDrafts()
  expect([disk.text, placeOfFile('/a.md')]).toEqual(['x', '/a.md.copy'])
})

test('what was written after a save that an earlier run did not see end gets into the same file', async () => {
  let stored = 'ab'
  const draft = (text: string) => ({ base: { path: '/b.md', text: 'a' }, text })
  fakeBridge.keptDrafts.set('gone', [
    { noteId: '/b.md', type: 'markdown-file', content: draft('abc'), former: draft('ab') },
  ])
  fakeBridge.answer('bridge:existsFolderSync', () => true)
  fakeBridge.answer('bridge:readTextFile', () => ({ text: stored, isWritable: true }))
  fakeBridge.answer('bridge:saveTextFile', (path, before, text) => {
    if (before !== stored) return { path: `${path}.copy` }
    stored = text
    return { path }
  })
  await restoreDrafts(async () => {})
  expect([stored, placeOfFile('/b.md')]).toEqual(['abc', '/b.md'])
})

test('what an earlier run could not store finds a place, also without its folder or its chat', async () => {
  const file = { base: { path: '/gone/a.md', text: 'a' }, text: 'a\n\n  b' }
  const answer = {
    chatId: 'c',
    sid: 's',
    role: 'assistant',
    content: '答',
    attachments: [{ id: '1', html: '<p>改</p>' }],
  }
  const left = [
    { noteId: '/gone/a.md', type: 'markdown-file', content: file },
    { noteId: 'answer:s', type: 'note-item', content: answer },
  ]
  fakeBridge.keptDrafts.set('gone', left)
  fakeBridge.answer('bridge:existsFolderSync', () => false)
  fakeBridge.onCore('/note/createNote', () => ({ noteId: 'n' }) as never)
  fakeBridge.onCore('/mentra-chat-local/update-message-attachments', () => false as never)
  fakeBridge.onCore('/mentra-chat-local/save-message', () => true as const)
  await restoreDrafts(async () => {})
  await flushDrafts()
  expect(fakeBridge.coreCalls).toMatchObject([
    { route: '/note/createNote', params: { noteName: 'a.md', contentText: file.text } },
    { route: '/mentra-chat-local/update-message-attachments' },
    { route: '/mentra-chat-local/save-message', params: { message: expect.stringContaining('<p>改</p>') } },
  ])
  expect(isAllStored()).toBe(true)
})
