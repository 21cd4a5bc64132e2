import { appEvent } from '../../../base/event/app_event.ts'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick } from 'vue'
import { WAIT_MS } from '../../../../dev/time_limits.ts'
import { delay } from '../../../base/async.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { LAST_SAVE_EVENT } from '../../../base/last_save.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { awaitPicture } from '../../editor/behaviour/pending_pictures.ts'
import { copyNote } from '../../notes/actions/new_notes.ts'
import { flushDrafts, restoreDrafts, savesSettled } from '../../notes/open/drafts.ts'
import { saveLeftWords } from '../../notes/open/left_words.ts'
import { saveCurrentNote } from '../../notes/open/open_note.ts'
import { doRefreshCurrentInfo } from '../../notes/open/remote_changes.ts'
import { updateOpenNote } from '../../notes/open/open_note_value.ts'
import { richDrafts } from '../../notes/editor_host/rich_drafts.ts'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { editorHost, hostEngines } from '../../notes/hosts.ts'
import { markSearchedWord } from '../../notes/state/searched_note.ts'
import { listClick, noteListState, saveCurrentNotePlain } from '../../notes/state/note_list_state.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'
import { closeMainWindow, core, finishPull, shownNotice } from './testing.ts'
import { openText, openWithNotes, shownSign, textNote, textOf, typeText, typeTitle } from './testing_editor.ts'
import { UnreliableCore } from './unreliable_core.ts'

beforeEach(() => page.viewport(1200, 800))
afterEach(async () => {
  closeMainWindow()
  // the last words would become a note of the next test's core
  await flushDrafts()
})

const saves = () => fakeBridge.coreCalls.filter(({ route }) => route === '/note/saveRichNote').length
const pressSave = () => fakeBridge.raise('keydown', { key: 'S' })

test('what is written during a save is saved by the next one, and success is said only after a save', async () => {
  const store = await openWithNotes([textNote('n1a')])
  await openText('n1a')
  const stored = () => textOf(store.texts.get('n1a')?.html)
  store.delayMs = () => 300
  typeText('一')
  pressSave()
  await expect.poll(saves).toBeGreaterThan(0)
  typeText('二')
  await expect.poll(() => shownNotice()).toBe('保存成功')
  await expect.poll(() => stored()).toBe('〔n1a〕一二')

  store.refuses = () => true
  typeText('三')
  pressSave()
  await expect.poll(() => shownNotice()).toBe('保存失败')
  await expect.element(page.getByText('还没有保存，正在重试')).toBeVisible()
  store.refuses = () => false
  await expect.poll(() => stored()).toBe('〔n1a〕一二三')
  await expect.element(page.getByText('已保存于', { exact: false })).toBeVisible()
})

const backups = () => [...fakeBridge.keptDrafts.values()].flat().map((draft) => JSON.stringify(draft))

test('words whose save gets no answer are backed up, and not called stored', async () => {
  await openWithNotes([textNote('n1e')])
  await openText('n1e')
  const answer = Promise.withResolvers<CoreAnswer>()
  onTestFinished(() => answer.resolve({ code: 200, msg: '' }))
  fakeBridge.onCore('/note/saveRichNote', () => answer.promise)
  typeText('一')
  await expect.element(page.getByText('还没有保存，正在重试')).toBeVisible()
  expect(backups()).toEqual([expect.stringContaining('〔n1e〕一')])
  answer.resolve({ code: 200, msg: '' })
  await expect.element(page.getByText('已保存于', { exact: false })).toBeVisible()
  expect(backups()).toEqual([])
})

test('words are stored while a picture is on its way into the text', async () => {
  const store = await openWithNotes([textNote('n1h')])
  await openText('n1h')
  const picture = Promise.withResolvers<void>()
  onTestFinished(() => picture.resolve())
  awaitPicture(picture.promise)
  typeText('一')
  await expect.poll(() => textOf(store.texts.get('n1h')?.html)).toBe('〔n1h〕一')
})

test('what an earlier run has backed up goes into its note, or into a copy when that was stored later', async () => {
  const store = await openWithNotes(['n1f', 'n1g', 'n1i'].map((noteId) => textNote(noteId)))
  const content = { html: '<p>〔n1f〕</p>', text: '', noteName: '名', isEncrypt: false, revision: '' }
  const { updateTime = 0 } = textNote('n1f')
  const left = { n1f: updateTime - 1, n1g: updateTime - 1, n1i: updateTime + 1 }
  const backedUp = Object.entries(left).map(([noteId, time]) => ({ noteId, type: '10', content, time }))
  fakeBridge.keptDrafts.set('gone', backedUp)
  fakeBridge.isCoreDown = true
  const asked = vi.spyOn(fakeBridge, 'fetch')
  const restored = restoreDrafts(async () => undefined)
  await expect.poll(() => asked.mock.calls.some(([{ url }]) => url.includes('/note/getDetail'))).toBe(true)
  fakeBridge.isCoreDown = false
  expect(await restored).toBe(1)
  const copies = fakeBridge.coreCalls.filter(({ route }) => route === '/note/copyForDraft')
  expect(copies).toMatchObject([{ params: { noteId: 'n1g' } }])
  expect([...store.texts.values()].map(({ html }) => textOf(html))).toEqual([
    '〔n1f〕',
    '〔n1g〕',
    '〔n1f〕',
    '〔n1f〕',
  ])
  expect(backups()).toEqual([])
})

test('who clicks and types before the editor has started finds the words at the place of the click', async () => {
  const { rich } = hostEngines
  delete hostEngines.rich
  editorHost.hasStarted = false
  onTestFinished(() => void (hostEngines.rich = rich!))
  const store = await openWithNotes([textNote('n1b')], () => '<p>一二三四</p><p>五</p>')
  void listClick(core.notes[0]!, true)
  const place = page.elementLocator(document.getElementById('editor-container')!)
  await expect.element(place).toBeVisible()
  await userEvent.click(place, { position: { x: 300, y: 400 } })
  await userEvent.keyboard('六{Enter}七')
  hostEngines.rich = rich!
  await expect.poll(() => store.texts.get('n1b')?.html?.match(/[一-龥]+/g)).toEqual(['一二三四', '五六', '七'])
  await userEvent.keyboard('八')
  await expect.poll(() => textOf(store.texts.get('n1b')?.html)).toBe('一二三四五六七八')
})

test('who clicks and types before the text of the chosen note has come writes there, and the words are never without backup', async () => {
  const store = await openWithNotes([textNote('n1c'), textNote('n1d')], ({ noteId }) => `<p>〔${noteId}〕</p><p>五</p>`)
  await openText('n1c')
  const isTyped = Promise.withResolvers<void>()
  const [, prop] = core.notes
  fakeBridge.onCore('/note/getDetail', async () => {
    await isTyped.promise
    return { prop, note: { type: '10', noteVersion: '2', ...store.texts.get('n1d') }, mindPos: [] }
  })
  await page.getByText('名n1d').click()
  const { left, top } = document.getElementById('editor-container')!.getBoundingClientRect()
  await userEvent.click(document.body, { position: { x: left + 300, y: top + 400 } })
  await userEvent.keyboard('六')
  const backupsAtEnd: string[] = []
  fakeBridge.answer('unsaved-text-keep', async ({ key, text }) => {
    await Promise.resolve() // what comes with it
    if (key.includes('early_words') && !text) backupsAtEnd.push(...backups())
  })
  isTyped.resolve()
  await expect.poll(() => textOf(store.texts.get('n1d')?.html)).toBe('〔n1d〕五六')
  expect(backupsAtEnd).toEqual([expect.stringContaining('五六')])
  await userEvent.keyboard('七')
  await expect.poll(() => textOf(store.texts.get('n1d')?.html)).toBe('〔n1d〕五六七')
  expect(textOf(store.texts.get('n1c')?.html)).toBe('〔n1c〕五')
})

test('words that were left behind are in their note when somebody writes on there', async () => {
  await openWithNotes([textNote('n1j')])
  let html: string | undefined = '<p>〔n1j〕</p>'
  const note = () => ({ type: '10', noteVersion: '2', html })
  fakeBridge.onCore('/note/getDetail', () => ({ prop: core.notes[0]!, note: note() as never, mindPos: [] }))
  fakeBridge.onCore('/note/saveRichNote', async (saved) => {
    await delay(500) // the note could be opened meanwhile
    html = saved.html
    return 5 as never
  })
  saveLeftWords('n1j', ['五'])
  await openText('n1j')
  typeText('六')
  await expect.poll(() => textOf(html)).toBe('〔n1j〕五六')
})

test('the font is put in place before a long note is drawn to its end, so that no key waits for that', async () => {
  await openWithNotes([textNote('n1b')], () => `<p>〔n1b〕</p>${`<p>${'长'.repeat(500)}</p>`.repeat(320)}`)
  await openText('n1b')
  const blocks = [...theEditor()!.getBody().children]
  const drawn = () => blocks.filter((block) => block.checkVisibility()).length
  const { fonts } = theEditor()!.getDoc()
  await expect.poll(drawn).toBe(blocks.length)
  expect(fonts.check('18px "LXGW WenKai"', '饕餮')).toBe(true)
})

test('opening, searching, saving, leaving and coming back changes no note, whichever device has written it', async () => {
  // the editor parts blocks by lines, and shows a picture from its file
  const picture = '<img src="p.png" data-mce-jmq-id="p.png">'
  await openWithNotes([textNote('n2a'), textNote('n2b')], ({ noteId }) => `<p>〔${noteId}〕</p><p>${picture}</p>`)
  for (const noteId of ['n2a', 'n2b', 'n2a']) {
    markSearchedWord(noteId, '2')
    await openText(noteId)
    theEditor()?.focus()
    await saveCurrentNotePlain()
    pressSave()
    await expect.poll(() => shownNotice()).toBe('保存成功')
  }
  expect(saves()).toBe(0)
})

test.each<[string, string, () => unknown]>([
  ['the editor is left', 'n3a', () => theEditor()?.dispatch('blur', { focusedEditor: null })],
  ['the computer sleeps or is locked', 'n3b', () => fakeBridge.raise('save-note-from-power', '')],
])('when %s, the words are stored without the pause', async (_case, noteId, act) => {
  await openWithNotes([textNote(noteId)])
  await openText(noteId)
  // the pause never ends; letters typed with this clock start no real one
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  try {
    typeText('一')
  } finally {
    vi.useRealTimers()
  }
  act()
  await expect.poll(saves).toBe(1)
})

const sent = () => fakeBridge.coreCalls.filter(({ route }) => route === '/sync/pushOneNote')

test('a changed note goes to the cloud when its user turns to another view', async () => {
  await openWithNotes([textNote('n4a')])
  await openText('n4a')
  typeText('一')
  await expect.poll(saves).toBe(1)
  fakeBridge.onCore('/recycle/listInRecycle', () => [])
  await mainRouter.push('/layout/recycle')
  await expect.poll(sent).toMatchObject([{ params: { noteId: 'n4a' } }])
})

test('a note that is still being stored when it is left goes to the cloud, although the list shows the change later', async () => {
  await openWithNotes([textNote('n4k')])
  await openText('n4k')
  typeText('一')
  await saveCurrentNote()
  await expect.poll(sent).toMatchObject([{ params: { noteId: 'n4k' } }])
})

test('a text that is being stored when its note is left is stored once', async () => {
  const store = await openWithNotes([textNote('n4m'), textNote('n4n')])
  await openText('n4m')
  store.delayMs = () => 300
  typeText('一')
  theEditor()?.dispatch('blur', { focusedEditor: null })
  await expect.poll(saves).toBe(1)
  await openText('n4n')
  await savesSettled('n4m')
  expect(saves()).toBe(1)
})

test('a title typed again over one from elsewhere is stored, also while the text is on its way', async () => {
  const store = await openWithNotes([textNote('n4o'), textNote('n4p')])
  await openText('n4o')
  store.delayMs = () => 1000
  typeText('一')
  theEditor()?.dispatch('blur', { focusedEditor: null })
  await expect.poll(saves).toBe(1)
  const record = textNote('n4o', { noteName: '别处的名字' })
  core.notes = core.notes.map((note) => (note.noteId === 'n4o' ? record : note))
  fakeBridge.raiseCore('note-changed', { kind: 'metadata-updated', source: 'sync', noteId: 'n4o', record })
  await expect.poll(() => theEditor()?.getDoc().querySelector('textarea')?.value).toBe('别处的名字')
  typeTitle('名n4o')
  await openText('n4p')
  await expect.poll(() => core.notes[0]?.noteName).toBe('名n4o')
})

test('a note gets its cloud id while somebody writes in it, and nothing is to be seen of that', async () => {
  const store = await openWithNotes([textNote('local7', { localActionV2: 2 })])
  await openText('local7')
  const first = theEditor()?.getBody().firstElementChild
  typeText('一')
  pressSave()
  await expect.poll(() => noteListState.noteId).toMatch(/^cloud/)
  typeText('二')
  await expect.poll(() => [...store.texts.values()].map(({ html }) => textOf(html))).toEqual(['〔local7〕一二'])
  expect(theEditor()?.getBody().firstElementChild).toBe(first)
  expect(core.notes).toHaveLength(1)
  await expect.element(page.getByText('重新加载')).not.toBeInTheDocument()

  // a click on its row leads to its new address, and loses nothing that comes from another device meanwhile
  const { noteId } = core.notes[0]!
  replaceText(store, noteId)
  await listClick(core.notes[0]!, true)
  fakeBridge.raiseCore('sync_done', { msg: '', event: 'notes', source: 'silent' })
  await expect.poll(() => textOf(theEditor()?.getContent())).toBe('别处写的')
})

test('a note opens although it has got its cloud id and the window has not heard of that yet', async () => {
  const store = await openWithNotes([textNote('n7b'), textNote('local7b')])
  await openText('n7b')
  const clicked = core.notes[1]!
  core.notes = core.notes.with(1, { ...clicked, noteId: 'cloud7b' })
  store.realIds.set('local7b', 'cloud7b')
  store.texts.set('cloud7b', store.texts.get('local7b')!)
  await listClick(clicked, true)
  await expect.poll(() => theEditor()?.getBody().textContent).toBe('〔local7b〕')
  typeText('一')
  await expect.poll(() => textOf(store.texts.get('cloud7b')?.html)).toBe('〔local7b〕一')
})

const pulled = (type: 'update', noteId: string, revision?: string) =>
  fakeBridge.raiseCore('pull_note_result', { type, noteId, data: JSON.stringify({ code: 0, data: { revision } }) })

function replaceText(store: UnreliableCore, noteId: string, isTold = true): void {
  store.texts.set(noteId, { html: '<p>别处写的</p>', revision: 'm1' })
  if (isTold) pulled('update', noteId, 'm1')
}

function deleteForGood(store: UnreliableCore, noteId: string): void {
  core.notes = []
  store.texts.delete(noteId)
}

test.each<[string, string, (store: UnreliableCore, noteId: string) => void, string[]]>([
  ['writes in it too', 'n4a', replaceText, ['别处写的']],
  ['writes in it, and a save comes before the news', 'n4b', (store, id) => replaceText(store, id, false), ['别处写的']],
  [
    'flags it and then writes in it',
    'n4c',
    (store, id) => {
      pulled('update', id)
      replaceText(store, id)
    },
    ['别处写的'],
  ],
  ['deletes it', 'n4d', deleteForGood, []],
])('another device %s: the words from here become a note, and the user is led to it', async (_case, id, act, kept) => {
  const store = await openWithNotes([textNote(id)])
  await openText(id)
  typeText('这里写的')
  act(store, id)
  typeText('，还没完')
  const own = `〔${id}〕这里写的，还没完`
  await expect.poll(() => [...store.texts.values()].map(({ html }) => textOf(html))).toEqual([...kept, own])
  await expect.element(page.getByText('已保存到冲突副本', { exact: false })).toBeVisible()
  // the last words are still on their way when the copy is opened
  store.delayMs = () => 1000
  typeText('。')
  await page.getByRole('button', { name: '确认' }).click()
  await expect
    .poll(() => noteListState.activeNoteItem)
    .toMatchObject({
      noteId: expect.stringMatching(/^local/),
      noteName: `名${id}`,
    })
  await expect.poll(() => textOf(theEditor()?.getContent())).toBe(`${own}。`)
})

test('another device writes in the conflict copy too: the words from here go on in one of their own', async () => {
  const store = await openWithNotes([textNote('n4j')])
  const stored = () => [...store.texts.values()].map(({ html }) => textOf(html))
  await openText('n4j')
  typeText('一')
  replaceText(store, 'n4j')
  await expect.poll(stored).toEqual(['别处写的', '〔n4j〕一'])
  replaceText(store, [...store.texts.keys()].at(-1)!)
  typeText('二')
  await expect.poll(stored).toEqual(['别处写的', '别处写的', '〔n4j〕一二'])
})

test('what is taken back after another device has written in the note is taken back in the copy, too', async () => {
  const store = await openWithNotes([textNote('n4n')])
  store.texts.set('n4n', { html: '<p>〔n4n〕</p>', extContent: '{"mceStyle":"2"}' })
  await openText('n4n')
  const copy = () => textOf([...store.texts.values()][1]?.html)
  typeText('一')
  replaceText(store, 'n4n', false)
  await expect.poll(copy).toBe('〔n4n〕一')
  theEditor()?.getDoc().execCommand('delete')
  await expect.poll(copy).toBe('〔n4n〕')
})

test('in a conflict a name alone goes to the note, and one that is typed with words to the copy', async () => {
  const store = await openWithNotes([textNote('n4p')])
  await openText('n4p')
  const names = () =>
    fakeBridge.coreCalls.flatMap(({ route, params: { noteId, noteName, isConflictCopy, html } }) =>
      route.startsWith('/note/saveRichNote') && noteName
        ? [[noteId, noteName, isConflictCopy, textOf(html as string)]]
        : [],
    )
  typeText('一')
  replaceText(store, 'n4p')
  await expect.element(page.getByText('已保存到冲突副本', { exact: false })).toBeVisible()
  const copyId = [...store.texts.keys()].at(-1)
  typeTitle('新名')
  await expect.poll(names).toEqual([['n4p', '新名', undefined, '']])
  typeText('二')
  typeTitle('又名')
  await expect.poll(names).toEqual([
    ['n4p', '新名', undefined, ''],
    [copyId, '又名', 'true', '〔n4p〕一二'],
  ])
})

test('a text from another device comes in around the caret, unless somebody writes on while it is read', async () => {
  const store = await openWithNotes([textNote('n4h')], () => '<p>〔n4h〕</p><p>二</p>')
  await openText('n4h')
  const shown = () => textOf(theEditor()?.getContent())
  const bring = (html: string, revision: string) => {
    store.texts.set('n4h', { html, revision })
    finishPull('n4h', revision)
  }
  await userEvent.click(theEditor()?.iframeElement ?? document.body, { position: { x: 300, y: 8 } })
  theEditor()!.selection.setCursorLocation(theEditor()!.getBody().lastElementChild!, 1)
  bring('<p>〔n4h〕</p><p>一</p><p>二</p><p>五</p>', 'm1')
  await expect.poll(shown).toBe('〔n4h〕一二五')
  await userEvent.keyboard('3')
  await expect.poll(() => textOf(store.texts.get('n4h')?.html)).toBe('〔n4h〕一二3五')

  fakeBridge.onCore('/list/getById', async () => {
    await userEvent.keyboard('4')
    return core.notes[0]
  })
  bring('<p>别处写的</p>', 'm2')
  await expect.element(page.getByRole('button', { name: '确认' })).toBeVisible()
  await expect.poll(() => [...store.texts.values()].map(({ html }) => textOf(html))).toEqual(['别处写的', shown()])
  expect(shown()).toMatch(/^〔n4h〕一二34+五$/)
  fakeBridge.onCore('/list/getById', () => core.notes[0])
  await page.getByRole('button', { name: '确认' }).click()
  await expect.element(page.getByText('已保存到冲突副本', { exact: false })).not.toBeInTheDocument()
  await expect.poll(() => userEvent.keyboard('6').then(shown)).toMatch(/^〔n4h〕一二34+6+五$/)
})

test('what is typed while 重新加载 reads the newer text goes into a copy', async () => {
  const store = await openWithNotes([textNote('n4o')])
  await openText('n4o')
  const note = { html: '<p>别处写的</p>', revision: 'm1' }
  store.texts.set('n4o', note)
  fakeBridge.onCore('/note/getDetail', () => {
    typeText('一')
    return { prop: core.notes[0]!, note: { type: '10', noteVersion: '2', ...note }, mindPos: [], revision: 'm1' }
  })
  await doRefreshCurrentInfo()
  expect(textOf(theEditor()?.getContent())).toBe('别处写的')
  await expect.poll(() => [...store.texts.values()].map(({ html }) => textOf(html))).toEqual(['别处写的', '〔n4o〕一'])
})

test('whoever writes the title goes on there when the text changes elsewhere', async () => {
  const store = await openWithNotes([textNote('n4i')])
  await openText('n4i')
  const title = theEditor()!.getDoc().querySelector('textarea')!
  await userEvent.click(theEditor()?.iframeElement ?? document.body, { position: { x: 300, y: 8 } })
  title.focus()
  store.texts.set('n4i', { html: '<p>别处写的</p>', revision: 'm1' })
  finishPull('n4i', 'm1')
  await expect.poll(() => theEditor()!.getBody().textContent).toBe('别处写的')
  await userEvent.keyboard('x')
  expect([title.value, theEditor()!.getBody().textContent]).toEqual([expect.stringContaining('x'), '别处写的'])
})

test('the conflict copy of a note that was deleted for good gets its pictures from the cloud', async () => {
  const picture = '<img src="p.png" data-mce-jmq-id="p.png">'
  const store = await openWithNotes([textNote('n4f')])
  const added: string[][] = []
  fakeBridge.onCore('/note/addCloudeFileToNote', ({ noteId, objectName }) => {
    added.push([noteId, objectName])
    return { objectName, imagePath: '', updateTime: 1 }
  })
  await openText('n4f')
  deleteForGood(store, 'n4f')
  const html = `<p>${picture}${picture}</p>`
  await richDrafts.save('n4f', { html, text: '', noteName: '图', isEncrypt: false, revision: '' })
  await expect.element(page.getByRole('button', { name: '确认' })).toBeVisible()
  await expect.poll(() => added).toEqual([[core.notes[0]?.noteId, 'p.png']])
  await page.getByRole('button', { name: '确认' }).click()
})

test('a picture whose data stands in the text becomes a file of the copy into which the text goes', async () => {
  const store = await openWithNotes([textNote('n4p')])
  const files: string[] = []
  fakeBridge.answer('bridge:readFileMd5', () => 'a')
  fakeBridge.onCore('/note/addImgFile', ({ noteId }) => {
    files.push(noteId)
    return { objectName: 'a.gif', imagePath: '/a.gif', updateTime: 1 } as never
  })
  await openText('n4p')
  typeText('一')
  replaceText(store, 'n4p')
  await expect.element(page.getByText('已保存到冲突副本', { exact: false })).toBeVisible()
  const data = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'
  theEditor()!.execCommand('mceInsertContent', false, `<img src="${data}">`)
  typeText('二')
  await expect.poll(() => files).toEqual([core.notes[1]?.noteId])
})

test('what is saved once more after its note was left, and deleted elsewhere, goes into the folder of the note', async () => {
  await openWithNotes([textNote('n4l', { dir: 'd1' }), textNote('n4m')])
  await openText('n4l')
  fakeBridge.onCore('/note/saveRichNote', () => ({ code: 500, msg: '磁盘已满' }))
  typeText('一')
  await openText('n4m')
  const draft = richDrafts.unsaved('n4l')!
  const store = new UnreliableCore(core.notes.slice(1), () => '')
  core.notes = core.notes.slice(1)
  await richDrafts.save('n4l', { ...draft, html: '<p>一二</p>' })
  await expect.poll(() => [...store.texts.values()].map(({ html }) => textOf(html))).toEqual(['', '一二'])
  const copies = fakeBridge.coreCalls.filter(({ route }) => route === '/note/copyForDraft')
  expect(copies).toMatchObject([{ params: { noteId: 'n4l', dir: 'd1' } }])
})

test('keys reach nothing behind the lock', async () => {
  await openWithNotes([textNote('n4g', { isEncrypt: 1 })])
  await openText('n4g')
  const reachable = () => {
    const buttons = [...document.querySelectorAll<HTMLElement>('.note-header button')]
    return buttons.filter((button) => (button.focus(), document.activeElement === button)).length
  }
  expect([document.querySelectorAll('.note-lock').length, reachable()]).toEqual([1, 0])
  updateOpenNote({ isLocked: false })
  await expect.poll(reachable).toBeGreaterThan(0)
})

test('words from a locked note are locked in their new note too', async () => {
  const store = await openWithNotes([textNote('n4e', { isEncrypt: 1 })])
  await openText('n4e')
  updateOpenNote({ isLocked: false })
  await expect.poll(() => typeText('秘密')).toBe('n4e')
  replaceText(store, 'n4e')
  await page.getByRole('button', { name: '确认' }).click()
  const copies = fakeBridge.coreCalls.filter(({ route }) => route === '/note/copyForDraft')
  expect(copies.at(-1)?.params).toMatchObject({ noteId: 'n4e', isEncrypt: '1' })
})

test('typing without a pause is stored before twenty letters, at ten a second, are written', async () => {
  const store = await openWithNotes([textNote('n12z')])
  await openText('n12z')
  const stored = () => textOf(store.texts.get('n12z')?.html).replace('〔n12z〕', '')
  await vi.waitUntil(() => typeText('字') && stored(), { interval: 100, timeout: 2 * WAIT_MS })
  expect(stored().length).toBeLessThan(20)
})

test('the first letters of a word are not saved while it is being composed', async () => {
  const store = await openWithNotes([textNote('n12y')])
  await openText('n12y')
  await userEvent.click(theEditor()?.iframeElement ?? document.body, { position: { x: 300, y: 8 } })
  theEditor()!.selection.setCursorLocation(theEditor()!.getBody().firstElementChild!, 1)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  try {
    await userEvent.keyboard('a')
    await composeWord('bao')
    await vi.advanceTimersByTimeAsync(1100) // the save of "a" is due
    await composeWord('bao cun')
    await finishWord('保存')
    await vi.advanceTimersByTimeAsync(5000)
  } finally {
    vi.useRealTimers()
  }
  await expect.poll(() => textOf(store.texts.get('n12y')?.html)).toBe('〔n12y〕a保存')
  const saved = fakeBridge.coreCalls.filter(({ route }) => route === '/note/saveRichNote')
  expect(saved.map(({ params }) => textOf(params['html'] as string)).filter((text) => text.includes('b'))).toEqual([])
})

test('a title is saved without the word that is being composed in it, and changes no text', async () => {
  const store = await openWithNotes([textNote('n12x')])
  await openText('n12x')
  const saves = (route: string) =>
    fakeBridge.coreCalls.filter((call) => call.route.startsWith(route) && call.params['noteId'] === 'n12x')
  const names = () => saves('/note/saveRichNote').flatMap(({ params }) => params['noteName'] ?? [])
  await userEvent.click(theEditor()?.iframeElement ?? document.body, { position: { x: 300, y: 8 } })
  theEditor()!.getDoc().querySelector('textarea')!.focus()
  await userEvent.keyboard('{End}')
  await composeWord('ri ji')
  pressSave()
  await expect.poll(() => shownNotice()).toBe('保存成功')
  await finishWord('日记')
  await expect.poll(names).toEqual(['名n12x日记'])
  store.delayMs = () => 300
  for (const letter of '一二') {
    await userEvent.keyboard(letter)
    pressSave()
  }
  await expect.poll(() => names().at(-1)).toBe('名n12x日记一二')
  expect(
    saves('/note/saveRichNote').filter(
      ({ params }) => params['html'] && textOf(params['html'] as string) !== '〔n12x〕',
    ),
  ).toEqual([])
})

test('words that the core still refuses are not called saved when their note is opened again', async () => {
  const store = await openWithNotes([textNote('n13a'), textNote('n13b')])
  await openText('n13a')
  fakeBridge.onCore('/note/saveRichNote', () => ({ code: 500, msg: '磁盘已满' }))
  typeText('一')
  await openText('n13b')
  await openText('n13a')
  expect(textOf(theEditor()?.getContent())).toBe('〔n13a〕一')
  pressSave()
  await expect.poll(() => shownNotice()).toBe('磁盘已满')
  const other = new UnreliableCore(core.notes, ({ noteId }) => store.texts.get(noteId)?.html ?? '')
  pressSave()
  await expect.poll(() => textOf(other.texts.get('n13a')?.html)).toBe('〔n13a〕一')
})

test('a save that somebody asked for is reported as an edit, one by the timer is not', async () => {
  const onEvent = vi.fn<(name: string) => void>()
  globalThis.VexoCollector = { onEvent }
  onTestFinished(() => void (globalThis.VexoCollector = undefined))
  const edits = () => onEvent.mock.calls.filter(([name]) => name === 'note_edit').length
  const store = await openWithNotes([textNote('n15a'), textNote('n15b')])
  await openText('n15a')
  typeText('一')
  await expect.poll(() => textOf(store.texts.get('n15a')?.html)).toBe('〔n15a〕一')
  typeText('二')
  pressSave()
  await expect.poll(shownNotice).toBe('保存成功')
  expect([saves(), edits()]).toEqual([2, 1])
  // what is still unsaved when the note goes has its event from the editor's blur
  typeText('三')
  await openText('n15b')
  await savesSettled('n15a')
  expect([saves(), edits()]).toEqual([3, 1])
})

test('a title that is taken back while it is being stored ends as it was', async () => {
  const store = await openWithNotes([textNote('n14a'), textNote('n14b')])
  await openText('n14a')
  store.delayMs = () => 200
  typeTitle('错字')
  pressSave()
  // with the text, or alone once the editor's spelling of that is known
  const isBeingStored = () => fakeBridge.coreCalls.some(({ route }) => route.startsWith('/note/saveRichNote'))
  await expect.poll(isBeingStored).toBe(true)
  typeTitle('名n14a')
  await openText('n14b')
  await savesSettled('n14a')
  expect(core.notes[0]?.noteName).toBe('名n14a')
})

test.each([
  ['is closed', () => theEditor()!.getDoc().dispatchEvent(new Event('visibilitychange'))],
  ['ends', () => window.dispatchEvent(new CustomEvent(LAST_SAVE_EVENT, { detail: [] }))],
  ['shows another note', () => void openText('n14c')],
])('a task becomes a to-do though the window %s while it is being written', async (sign, end) => {
  const store = await openWithNotes([textNote(sign), textNote('n14c')])
  store.texts.set(sign, { html: `<p>〔${sign}〕</p>` })
  const added: unknown[] = []
  fakeBridge.onCore('/things/add', ({ title }) => added.push(title) as never)
  await openText(sign)
  await userEvent.click(theEditor()?.iframeElement ?? document.body, { position: { x: 300, y: 200 } })
  await userEvent.keyboard('{End}{Enter}[[] 锁门')
  end()
  await expect.poll(() => added).toEqual(['锁门'])
  await expect.poll(() => store.texts.get(sign)?.html).toContain('data-thing-id')
})

test('a look that is chosen on another computer shows in the open note, and is kept by what is written there', async () => {
  const store = await openWithNotes([textNote('n9d')])
  store.texts.set('n9d', { html: '<p>〔n9d〕</p>', extContent: '{"mceStyle":"2"}' })
  await openText('n9d')
  const size = () => theEditor()?.getBody().style.getPropertyValue('--custom-font-size')
  await expect.poll(size).toBe('18px')
  store.texts.set('n9d', { html: '<p>〔n9d〕</p>', extContent: '{"mceStyle":"1"}' })
  core.notes = [textNote('n9d', { updateTime: Date.now() + 1000 })]
  fakeBridge.raiseCore('note-changed', {
    kind: 'metadata-updated',
    source: 'sync',
    noteId: 'n9d',
    record: core.notes[0]!,
  })
  finishPull('n9d', undefined as never)
  await expect.poll(size).toBe('16px')
  typeText('一')
  await expect.poll(() => textOf(store.texts.get('n9d')?.html)).toBe('〔n9d〕一')
  expect(store.texts.get('n9d')?.extContent).toContain('"mceStyle":"1"')
})

test('a copy keeps the look of its source but not its to-dos, and needs no second password', async () => {
  const store = await openWithNotes([textNote('n15a')])
  const html = '<p data-id="p1">〔n15a〕</p>'
  const extContent = '{"mceStyle":"1"}'
  store.texts.set('n15a', { html, extContent: '{"mceStyle":"1","things":{"t1":{"id":"t1","title":"还书"}}}' })
  fakeBridge.onCore('/note/copyRichNote', () => {
    core.notes = [...core.notes, { ...textNote('n15b'), isEncrypt: 1 }]
    store.texts.set('n15b', { html })
    return core.notes[1] as never
  })
  await openText('n15a')
  await copyNote(core.notes[0]!)
  await expect.poll(() => store.texts.get('n15b')?.extContent).toBe(extContent)
  expect(noteListState.showLock).toBe(false)
})

test('a to-do that was ticked and renamed in its list shows its tick, and writing in the note undoes neither', async () => {
  const store = await openWithNotes([textNote('n16a')])
  const task =
    '<ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item" data-thing-id="t1">还书</li></ul>'
  const extContent = JSON.stringify({ things: { t1: { id: 't1', title: '还书', doneFlag: 0 } } })
  store.texts.set('n16a', { html: `${task}<p>〔n16a〕</p>`, extContent })
  const changes: unknown[] = []
  fakeBridge.onCore('/things/listAll', () => [{ id: 't1', title: '还两本书', doneFlag: 1 }] as never)
  fakeBridge.onCore('/things/getDirListV2', () => [] as never)
  fakeBridge.onCore(
    '/things/batchUpdateThings',
    ({ json }) => changes.push(...(JSON.parse(json) as unknown[])) as never,
  )
  await openText('n16a')
  const line = theEditor()!.getBody().querySelector('li')!
  await expect.poll(() => line.className).toContain('active')
  typeText('又')
  await expect.poll(() => store.texts.get('n16a')?.html).toContain('又')
  expect(changes).toEqual([])

  // reopened in its list: the note shows it, and has nothing to save
  const saves = () => fakeBridge.coreCalls.filter(({ route }) => route === '/note/saveRichNote').length
  const [before, listed] = [saves(), { id: 't1', title: '还两本书', dirName: '家里' }]
  fakeBridge.onCore('/things/listAll', () => [{ ...listed, doneFlag: 0 }] as never)
  appEvent.emit('sync_one_things', { localId: '0' })
  await expect.poll(() => line.className).not.toContain('active')
  window.JSHook?.setIsChanged?.(true) // as the marks of a search do
  pressSave()
  await expect.poll(() => shownNotice()).toBe('保存成功')
  expect([saves(), changes]).toEqual([before, []])

  // this to-do has not come yet: the cloud is asked for it once
  fakeBridge.onCore('/things/batchUpdateThings', ({ json }) => {
    changes.push(...(JSON.parse(json) as unknown[]))
    return { code: 404, msg: '', data: ['t1'] } as never
  })
  fakeBridge.onCore('/sync/pushOneThings', ({ id }) => changes.push(`sync ${id}`) as never)
  line.classList.add('active')
  window.JSHook?.setIsChanged?.(true)
  pressSave()
  const change = { id: 't1', doneFlag: 1 }
  await expect.poll(() => changes).toEqual([change, 'sync t1', change])
  typeText('一')
  await expect.poll(() => store.texts.get('n16a')?.html).toContain('一')
  expect(changes).toHaveLength(3)

  // now it is here: its tick goes up without waiting for the note
  fakeBridge.onCore('/things/batchUpdateThings', () => undefined)
  line.classList.toggle('active')
  window.JSHook?.setIsChanged?.(true)
  pressSave()
  await expect.poll(() => changes.slice(3)).toEqual(['sync t1'])
})

test('a to-do whose line was deleted is offered for removal once, when the note is left', async () => {
  const store = await openWithNotes([textNote('n16b'), textNote('n16c')])
  const task = (id: string) =>
    `<ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item" data-thing-id="${id}">还书</li></ul>`
  const things = Object.fromEntries(['t1', 't2'].map((id) => [id, { id, title: '还书', doneFlag: 0 }]))
  store.texts.set('n16b', {
    html: `${task('t1')}${task('t2')}<p>〔n16b〕</p>`,
    extContent: JSON.stringify({ things }),
  })
  const deleted = () =>
    fakeBridge.coreCalls.flatMap(({ route, params }) => (route === '/things/setIsDel' ? [params['id']] : []))
  fakeBridge.onCore('/things/listAll', () => Object.values(things) as never)
  fakeBridge.onCore('/things/list', () => Object.values(things).filter(({ id }) => !deleted().includes(id)) as never)
  fakeBridge.onCore('/things/getDirListV2', () => [] as never)
  fakeBridge.onCore('/things/setIsDel', () => undefined as never)
  fakeBridge.onCore('/note/getThingsElsewhere', () => [])
  await openText('n16b')
  theEditor()!.getBody().querySelector('ul')!.remove()
  typeText('一')
  pressSave()
  await expect.poll(() => store.texts.get('n16b')?.html).toContain('一')
  const remove = page.getByRole('button', { name: '一起删掉' })
  await expect.element(remove).not.toBeInTheDocument()

  await openText('n16c')
  await remove.click()
  await expect.poll(deleted).toEqual(['t1'])
  await expect.poll(() => store.texts.get('n16b')?.extContent).not.toContain('t1')
  expect(store.texts.get('n16b')?.extContent).toContain('t2')
  await openText('n16b')
  await openText('n16c')
  await expect.element(remove).not.toBeInTheDocument()

  // whose line was gone before the note was opened is not asked about
  const extContent = JSON.stringify({ things })
  store.texts.set('n16b', { html: '<p>〔n16b〕</p>', extContent })
  await openText('n16b')
  await openText('n16c')
  expect(store.texts.get('n16b')?.extContent).toBe(extContent)
  await openText('n16b')
  typeText('二')
  await openText('n16c')
  await expect.poll(() => store.texts.get('n16b')?.html).toContain('二')
  expect(store.texts.get('n16b')?.extContent).toContain('t2')

  // another computer takes the line out
  things['t3'] = { id: 't3', title: '还书', doneFlag: 0 }
  const its = { extContent: JSON.stringify({ things }) }
  store.texts.set('n16b', { html: `${task('t3')}<p>〔n16b〕</p>`, ...its })
  await openText('n16b')
  typeText('三')
  await expect.poll(() => store.texts.get('n16b')?.html).toContain('三')
  store.texts.set('n16b', { html: '<p>〔n16b〕三</p>', revision: 'r3', ...its })
  finishPull('n16b', 'r3')
  await expect.poll(() => theEditor()?.getBody().querySelector('li')).toBeNull()
  typeText('四')
  await openText('n16c')
  await expect.poll(() => store.texts.get('n16b')?.html).toContain('四')
  expect(store.texts.get('n16b')?.extContent).toContain('t3')

  // it gives the line back, which is then deleted here
  await openText('n16b')
  store.texts.set('n16b', { html: `${task('t3')}<p>〔n16b〕三四</p>`, revision: 'r4', ...its })
  finishPull('n16b', 'r4')
  await expect.poll(() => theEditor()?.getBody().querySelector('li')).not.toBeNull()
  theEditor()!.getBody().querySelector('ul')!.remove()
  typeText('五')
  await openText('n16c')
  await remove.click()
  await expect.poll(deleted).toEqual(['t1', 't3'])
})

test.each<[string, { extContent?: string; picture?: string }]>([
  ['a to-do field that cannot be read', { extContent: '{"things":' }],
  ['to-dos that nobody knows', { extContent: '{"things":{"t1":{"id":"t1","title":"旧"}}}' }],
  ['a picture that is nowhere', {}],
  ['a picture without data', { picture: 'data:image/png;base64,' }],
  ['a drawing with a bare "%"', { picture: "data:image/svg+xml,<svg width='100%'/>" }],
])('a note opens in spite of %s', async (_case, { picture = 'y.png', ...more }) => {
  const store = await openWithNotes([textNote('n5a')])
  store.texts.set('n5a', {
    html: `<p>〔n5a〕<img src="x.png" data-mce-jmq-id="x.png"><img src="${picture}"></p>`,
    ...more,
  })
  await openText('n5a')
  typeText('能写')
  await expect.poll(() => textOf(store.texts.get('n5a')?.html)).toBe('〔n5a〕能写')
  expect(store.texts.get('n5a')?.html).toContain('data-mce-jmq-id="x.png"')
})

test('a locked note is covered until the password fits, and again after the window was minimised', async () => {
  await openWithNotes([textNote('n7a', { isEncrypt: 1 })])
  storag.setStorageNotePwd(shell.md5Encrypt('1234'))
  await openText('n7a')
  expect(typeText('不行')).toBeUndefined()
  const field = page.getByLabelText('阅读密码')
  await field.fill('4321')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('密码错误')).toBeVisible()
  await field.fill('1234')
  await page.getByRole('button', { name: '解锁' }).click()
  await expect.element(field).not.toBeInTheDocument()
  expect(typeText('行')).toBe('n7a')
  fakeBridge.raise('minimize', undefined)
  await expect.element(field).toBeVisible()
  expect(typeText('不行')).toBeUndefined()
})

test('a note that is locked on another computer is covered once its words are saved, but not again', async () => {
  const store = await openWithNotes([textNote('n7b')])
  storag.setStorageNotePwd(shell.md5Encrypt('1234'))
  const change = (more: object) => {
    const record = textNote('n7b', { isEncrypt: 1, ...more })
    core.notes = [record]
    fakeBridge.raiseCore('note-changed', { kind: 'metadata-updated', source: 'sync', noteId: 'n7b', record })
  }
  await openText('n7b')
  theEditor()?.focus()
  expect(typeText('字')).toBe('n7b')
  change({})
  const field = page.getByLabelText('阅读密码')
  await expect.element(field).toBeVisible()
  expect(textOf(store.texts.get('n7b')?.html)).toContain('字')
  // what is typed on belongs neither into the covered text nor to the password
  expect(document.activeElement).toBe(document.body)
  await field.fill('1234')
  await userEvent.keyboard('{Enter}')
  await expect.element(field).not.toBeInTheDocument()
  change({ isTop: 1 })
  await expect.poll(() => noteListState.activeNoteItem?.isTop).toBe(1)
  expect(noteListState.showLock).toBe(false)
})

test('a new title and a new name are one', async () => {
  await openWithNotes([textNote('n8a', { noteName: '无标题' }), textNote('n8b')])
  fakeBridge.onCore('/note/saveComplexNoteName', ({ noteId, noteName }) => {
    core.notes = core.notes.map((note) => (note.noteId === noteId ? { ...note, noteName } : note))
    return 9
  })
  const names = () => core.notes.map(({ noteName }) => noteName)
  const title = () => theEditor()?.getDoc().querySelector<HTMLTextAreaElement>('#vizevid-title')?.value
  await openText('n8a')
  expect(title()).toBe('')
  typeTitle('买纸')
  await expect.element(page.getByRole('button', { name: '买纸' })).toBeVisible()
  expect(names()).toEqual(['买纸', '名n8b'])

  await page.getByRole('button', { name: '买纸' }).click()
  const field = page.getByRole('textbox', { name: '笔记名称' })
  await field.fill('买墨')
  const ofInputMethod = new KeyboardEvent('keydown', { key: 'Enter', isComposing: true, bubbles: true })
  field.element().dispatchEvent(ofInputMethod)
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => [names(), title()]).toEqual([['买墨', '名n8b'], '买墨'])
  expect(shownSign()).toBe('n8a')
})

test('a style slider lets go when the button is released over the text', async () => {
  await openWithNotes([textNote('n9c')])
  await openText('n9c')
  await page.getByTitle('样式风格及大纲').click()
  await page.getByText('风格', { exact: true }).click()
  const handle = page.getByRole('slider', { name: '正文' })
  await userEvent.dragAndDrop(handle, document.querySelector('#editor-container')!, {
    targetPosition: { x: 100, y: 200 },
    steps: 5,
  })
  await userEvent.hover(page.getByText('恢复默认'))
  await expect.element(handle).not.toHaveClass('dragging')
  expect(theEditor()?.getBody().style.getPropertyValue('--custom-font-size')).toBe('12px')
  expect(getComputedStyle(theEditor()!.iframeElement!).pointerEvents).toBe('auto')
  await page.getByText('恢复默认').click()
})

test('a style acts while its slider is dragged, and the note keeps the preset that was picked', async () => {
  const store = await openWithNotes([textNote('n9a'), textNote('n9b')])
  await openText('n9a')
  const shown = (name: string) => theEditor()?.getBody().style.getPropertyValue(name)
  await page.getByTitle('样式风格及大纲').click()
  theEditor()?.focus()
  await page.getByText('风格', { exact: true }).click()
  await page.getByRole('button', { name: '正式风格' }).click()
  expect(shown('--custom-font-size')).toBe('16px')
  expect(theEditor()?.hasFocus()).toBe(true) // the next letters go on in the text
  const handle = document.querySelector('.ai-slider .el-slider__button-wrapper')!
  const track = document.querySelector('.ai-slider .el-slider__runway')!.getBoundingClientRect()
  const move = (type: string, share: number) =>
    (type === 'mousedown' ? handle : window).dispatchEvent(
      new MouseEvent(type, { bubbles: true, clientX: track.x + track.width * share, clientY: track.y }),
    )
  move('mousedown', 2 / 9)
  // the slider notes where the drag began once it is drawn
  await new Promise(requestAnimationFrame)
  move('mousemove', 6 / 9)
  await expect.poll(() => shown('--custom-font-size')).toBe('24px')
  move('mousemove', 8 / 9)
  await expect.poll(() => shown('--custom-font-size')).toBe('28px')
  move('mouseup', 8 / 9)
  await expect.poll(() => store.texts.get('n9a')?.extContent).toContain('"mceStyle":"1"')

  store.texts.set('n9b', { html: '<p>〔n9b〕</p>', extContent: '{"mceStyle":"2"}' })
  await openText('n9b')
  // the panel closes with the note before
  await page.getByTitle('样式风格及大纲').click()
  await expect.element(page.getByRole('button', { name: '雅致风格' })).toHaveAttribute('aria-pressed', 'true')
})

test('links to notes open inside, others outside', async () => {
  const store = await openWithNotes([textNote('n10a')])
  store.texts.set('n10a', {
    html: '<p>〔n10a〕<a href="STRIVO://Note/n%2F2?from=x">里</a><a href="example.com">外</a></p>',
  })
  await openText('n10a')
  for (const link of theEditor()!.getBody().querySelectorAll('a')) link.click()
  const data = { id: 'n/2', source_page: 'note_detail' }
  await expect.poll(() => fakeBridge.sentOn('notify_main')).toEqual([{ event: 'open-note__detail', data }])
  // as written: from here it would be a file beside the program's pages
  expect(fakeBridge.sentOn('bridge:open-external')).toEqual(['example.com'])
})

test('what was searched for is marked in the note that it was found in, also behind a lock, and in no other', async () => {
  await openWithNotes([textNote('a'), textNote('b'), textNote('c', { isEncrypt: 1 })])
  storag.setStorageNotePwd(shell.md5Encrypt('1234'))
  const marked = () => {
    const view = theEditor()!.getWin() as Window & typeof globalThis
    return [...(view.CSS.highlights.get('found-words') ?? [])].map(String).join(' ').trim()
  }
  await openText('a')
  markSearchedWord('a', 'a')
  await expect.poll(marked).toBe('a')
  await openText('b')
  expect(marked()).toBe('')
  markSearchedWord('b', '〕 b')
  await expect.poll(marked).toBe('〕 b')
  markSearchedWord('c', 'c')
  await listClick(core.notes[2]!, true)
  const field = page.getByLabelText('阅读密码')
  await field.fill('1234')
  const isSearchShown = async () => {
    const { activeElement } = document
    if (activeElement instanceof HTMLElement) activeElement.blur()
    await userEvent.keyboard('{Control>}f{/Control}')
    return document.querySelector('.note-search')?.checkVisibility() ?? false
  }
  expect([marked(), await isSearchShown()]).toEqual(['', false])
  field.element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(marked).toBe('c')
  expect(await isSearchShown()).toBe(true)
  appStore.updateGlobalSearchKey('c')
  await userEvent.click(theEditor()!.iframeElement!, { position: { x: 300, y: 300 } })
  await expect.poll(() => appStore.globalSearchKey).toBe('')
})

test('the title follows a rename on another device, but not while another one is written here', async () => {
  await openWithNotes([textNote('a')])
  await openText('a')
  const rename = (noteName: string) => {
    fakeBridge.raiseCore('note-changed', {
      kind: 'metadata-updated',
      source: 'sync',
      noteId: 'a',
      record: textNote('a', { noteName }),
    })
    return expect.poll(() => noteListState.activeNoteItem?.noteName).toBe(noteName)
  }
  await rename('x&lt;y')
  const title = theEditor()!.getDoc().querySelector('textarea')!
  await expect.poll(() => title.value).toBe('x<y')
  title.value = '这里的名字'
  await rename('别处的名字')
  await nextTick()
  expect(title.value).toBe('这里的名字')
})
