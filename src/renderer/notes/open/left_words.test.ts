import { expect, test } from 'vitest'
import { notePicturePath } from '../note_resources.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { flushDrafts } from './drafts.ts'
import { saveLeftWords } from './left_words.ts'

test('what is typed while the core is storing earlier words follows them once, though the text ends like them', async () => {
  let html = '<p>一</p>'
  let updateTime = 1
  const { promise, resolve } = Promise.withResolvers<void>()
  fakeBridge.onCore('/note/getDetail', async () => {
    await promise
    return { prop: { noteId: 'slow', updateTime } as never, note: { type: '10', html } as never, mindPos: [] }
  })
  fakeBridge.onCore('/note/saveRichNote', (saved) => {
    html = saved.html
    return (updateTime = Date.now())
  })
  saveLeftWords('slow', ['一'])
  await expect.poll(() => fakeBridge.coreCalls.length).toBe(1)
  saveLeftWords('slow', ['二'])
  resolve()
  await flushDrafts()
  expect(html).toBe('<p>一</p><p>一</p><p>二</p>')
})

test('words whose note was left before its text had come follow that text, each sign as typed', async () => {
  fakeBridge.files.set(notePicturePath('page', '1.bin'), '---\nversion:0\n---\n早先的字\n')
  const content = { pages: [{ id: 3, hwCount: 2, src: { 'page.bin': '1.bin' } }] }
  const notes = { text: { type: '10', html: '<p>早先的字</p>' }, page: { type: '20', content } }
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => ({
    prop: { noteId } as never,
    note: notes[noteId as keyof typeof notes] as never,
    mindPos: [],
    revision: 'r1',
  }))
  fakeBridge.onCore('/note/saveRichNote', () => 5 as never)
  fakeBridge.onCore('/note/saveRichMixtureNote', () => undefined as never)
  fakeBridge.coreCalls.length = 0
  for (const noteId of Object.keys(notes)) saveLeftWords(noteId, ['* 牛奶', '2 < 3'])
  await flushDrafts()
  const saved = fakeBridge.coreCalls.filter(({ route }) => route.startsWith('/note/save')).map(({ params }) => params)
  expect(saved).toMatchObject([
    { noteId: 'text', html: '<p>早先的字</p><p>* 牛奶</p><p>2 &lt; 3</p>', revision: 'r1' },
    {
      noteId: 'page',
      pageId: '3',
      content: expect.stringMatching(/---\n早先的字\n\S*\* 牛奶\n2 \S+ 3$/),
      revision: 'r1',
    },
  ])
})

test('words whose note was deleted for good get one of their own, though its first answer is lost', async () => {
  const made = new Map<string, string>()
  let name: string | undefined
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => {
    const html = made.get(noteId)
    return html === undefined
      ? { note: null, mindPos: [] }
      : { prop: { noteId, updateTime: Date.now() } as never, note: { type: '10', html } as never, mindPos: [] }
  })
  fakeBridge.onCore('/note/createNote', ({ noteId, noteName, html }) => {
    name = noteName
    made.set(noteId, html)
    return { code: 500, msg: '' }
  })
  fakeBridge.onCore('/note/saveRichNote', ({ noteId, html }) => {
    made.set(noteId, html)
    return 5
  })
  saveLeftWords('gone', ['1 < 2'])
  await expect.poll(() => made.size).toBe(1)
  saveLeftWords('gone', ['二'])
  await flushDrafts()
  expect([name, ...made.values()]).toEqual(['1 &lt; 2', '<p>1 &lt; 2</p><p>二</p>'])
})
