/** A handwritten note with its text beside its pages. */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { IpcEnvelope } from '../../../base/ipc/envelope.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import type { GenRichRequest } from '../../../base/note_generation.ts'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { closeNoteAndGoHome, listClick, noteListState } from '../../notes/state/note_list_state.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { closeMainWindow, core, finishPull } from './testing.ts'
import { openWithNotes, shownSign, textNote, typeText } from './testing_editor.ts'
import type { UnreliableCore } from './unreliable_core.ts'

const written: StoredNote = textNote('w1', { type: '1', noteName: '手稿' })
const content = {
  version: 2,
  pages: [{ id: 1, name: 'p1', blocks: [{ id: 1, type: 2, src: { 'transfer.txt': 'a' } }] }],
}
const ocrInfo = { s1: [{ pageName: 'p1', blockName: 'b1', rectF: {} }] }
let store: UnreliableCore
let hasText: boolean

beforeEach(async () => {
  hasText = true
  store = await openWithNotes([written, textNote('t1'), textNote('other')])
  const texts = store.texts
  texts.set('t1', {
    html: '<p>〔t1〕</p><p><span data-ocr-id="s1">句</span></p>',
    extContent: JSON.stringify({ ocrInfo }),
  })
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => {
    const prop = core.notes.find((note) => note.noteId === noteId)!
    const note = prop.type === '1' ? { type: '1', content } : { type: '10', noteVersion: '2', ...texts.get(noteId) }
    return { prop, note, mindPos: [] }
  })
  fakeBridge.onCore('/note/getNoteRelationDetail', ({ noteId }) =>
    hasText
      ? {
          richId: 't1',
          richItem: textNote('t1'),
          richDetail: { type: '10', ...texts.get('t1') },
          revision: texts.get('t1')?.revision ?? '',
        }
      : { code: 500, msg: `${noteId} getNoteRelationDetail 没有找到关联笔记` },
  )
  fakeBridge.onCore('/list/updateNoteViewMode', () => true as const)
  // the sidebar counts anew when a text was made
  fakeBridge.onCore('/things/getDirListV2', () => [])
  fakeBridge.onCore('/things/todayList', () => [])
  await listClick(written, true)
})
afterEach(async () => {
  noteListState.aiGeneratingNoteId = ''
  await closeNoteAndGoHome()
  closeMainWindow()
})

const button = (name: string) => page.getByRole('button', { name, exact: true })
const asked = (event: string) =>
  fakeBridge
    .sentOn('CENTRE_MSG_REQUEST_CLIENT')
    .map((message) => message as IpcEnvelope)
    .filter((message) => message.event === event)
    .map(({ data }) => data as GenRichRequest)

test('an existing text is shown at once, its words lead to the page, and what is written in it is stored', async () => {
  const marked = vi.fn<(hit: unknown) => void>()
  appEvent.on('complex-high-light', marked)
  await button('转文字').click()
  await expect.poll(shownSign).toBe('t1')
  expect(asked('gen_rich')).toEqual([])
  const editor = theEditor()!
  editor.selection.setCursorLocation(editor.getBody().querySelector('span')!.firstChild!, 1)
  await expect.poll(() => marked.mock.lastCall?.[0]).toMatchObject({ dataRectF: ocrInfo.s1 })
  appEvent.off('complex-high-light', marked)
  await expect.poll(() => typeText('新')).toBe('t1')
  // also while somebody types on
  const typing = setInterval(() => typeText('新'), 200)
  await expect
    .poll(() => store.texts.get('t1')?.html)
    .toContain('新')
    .finally(() => clearInterval(typing))
  // the next note's text does not land in this one
  typeText('尾')
  await listClick(
    core.notes.find(({ noteId }) => noteId === 'other')!,
    true,
  )
  await expect.poll(shownSign).toBe('other')
  await expect.poll(() => store.texts.get('t1')?.html).toContain('尾')
  expect(store.texts.get('other')?.html).toBe('<p>〔other〕</p>')
})

test('without a text one is made; answers for other notes change nothing, and a failure can be tried again', async () => {
  hasText = false
  // the look of the text that is open before is none of its business
  store.texts.set('other', { html: '<p>〔other〕</p>', extContent: '{"mceStyle":"1"}' })
  await listClick(
    core.notes.find(({ noteId }) => noteId === 'other')!,
    true,
  )
  await expect.poll(shownSign).toBe('other')
  await listClick(written, true)
  await button('转文字').click()
  await expect.poll(() => asked('gen_rich')).toHaveLength(1)
  const params = { textNoteSource: 1, text: true }
  expect(asked('gen_rich')[0]).toMatchObject({ noteId: 'w1', type: '1', params, mceStyle: '2' })
  fakeBridge.raiseCore('gen_failure', { originalNoteId: 'other', msg: '' })
  expect(noteListState.aiGeneratingNoteId).toBe('w1')
  fakeBridge.raiseCore('gen_failure', { originalNoteId: 'w1', msg: '' })
  await expect.element(page.getByText('手写没有转成文字')).toBeVisible()
  await page.elementLocator(document.querySelector('.list-condition')!).getByText('重试').click()
  await expect.poll(() => asked('gen_rich')).toHaveLength(2)
  hasText = true
  fakeBridge.raiseCore('gen_rich_success', { noteId: 't1', originalNoteId: 'w1', msg: '' })
  await expect.poll(shownSign).toBe('t1')
})

test('leaving a running transcription asks, and stops it', async () => {
  hasText = false
  await button('转文字').click()
  await expect.poll(() => asked('gen_rich')).toHaveLength(1)
  const leaving = listClick(
    core.notes.find(({ noteId }) => noteId === 'other')!,
    true,
  )
  await button('继续生成').click()
  await leaving
  expect(noteListState.noteId).toBe('w1')
  // for a moment the next question would stand beside the one that has been answered
  await expect.element(button('继续生成')).not.toBeInTheDocument()
  void listClick(
    core.notes.find(({ noteId }) => noteId === 'other')!,
    true,
  )
  await button('立即退出').click()
  await expect.poll(shownSign).toBe('other')
  expect(asked('cancel_aigc_module')).toEqual([{ noteId: 'w1' }])
  fakeBridge.raiseCore('gen_rich_success', { noteId: 't1', originalNoteId: 'w1', msg: '' })
  expect(shownSign()).toBe('other')
})

test('a text that another device has written too is shown anew; only what was not stored yet joins the one copy', async () => {
  const html = (noteId: string) => store.texts.get(noteId)?.html
  const pull = (revision: string) => {
    store.texts.set('t1', { html: `<p>〔t1〕${revision}</p>`, revision })
    fakeBridge.raiseCore('pull_note_result', {
      type: 'update',
      noteId: 't1',
      data: JSON.stringify({ code: 0, data: { revision } }),
    })
  }
  const shown = () => theEditor()?.getBody().textContent
  await button('转文字').click()
  await expect.poll(() => typeText('甲')).toBe('t1')
  await expect.poll(() => html('t1')).toContain('甲')

  const copy = textNote('copy', { oldNoteId: 't1' })
  core.notes = [...core.notes, copy]
  fakeBridge.onCore('/note/copyForDraft', () => copy)
  store.texts.set('copy', { html: html('t1') ?? '' })
  typeText('乙')
  pull('m1')
  fakeBridge.raiseCore('sync_clash', { ...copy, oldNoteId: 't1' })
  await expect.poll(() => html('copy')).toContain('甲乙')

  await listClick(
    core.notes.find(({ noteId }) => noteId === 'other')!,
    true,
  )
  await listClick(written, true)
  await button('转文字').click()
  await expect.poll(shown).toContain('m1')
  pull('m2')
  await expect.poll(shown).toContain('m2')
  typeText('丙')
  await expect.poll(() => html('t1')).toContain('m2丙')
  expect(html('copy')).toContain('甲乙')
  const asked = fakeBridge.coreCalls.filter(({ route }) => route === '/note/copyForDraft')
  expect(asked).toMatchObject([{ params: { noteId: 't1' } }])
})

test('whoever writes in the text goes on there when it changes elsewhere, and after the pages are reloaded', async () => {
  const shown = () => theEditor()?.getBody().textContent
  await button('转文字').click()
  await expect.poll(() => typeText('一二')).toBe('t1')
  const { x, y } = theEditor()!.getBody().lastElementChild!.getBoundingClientRect()
  await userEvent.click(theEditor()!.iframeElement!, { position: { x: x + 9, y: y + 9 } })
  await userEvent.keyboard('{End}{ArrowLeft}')
  await expect.poll(() => window.JSHook?.getIsChanged?.()).toBe(false)
  store.texts.set('t1', { html: `<p>新</p>${store.texts.get('t1')?.html}`, revision: 'm1' })
  finishPull('t1', 'm1')
  await expect.poll(shown).toContain('新')
  await userEvent.keyboard('3')
  await expect.poll(shown).toMatch(/句一3二$/)
  await expect.poll(() => window.JSHook?.getIsChanged?.()).toBe(false)

  fakeBridge.onCore('/note/getDetail', () => ({
    prop: written,
    note: { type: '1', content },
    mindPos: [],
    revision: 'r1',
  }))
  finishPull('w1', 'r1')
  await button('重新加载').click()
  await expect.poll(() => userEvent.keyboard('4').then(shown)).toMatch(/句一34+二/)
})

test('the text goes when it is closed, and with a note that was deleted elsewhere; its last words are stored', async () => {
  const isShown = () => document.querySelector('#editor-container')?.checkVisibility()
  await button('转文字').click()
  await expect.poll(() => typeText('甲')).toBe('t1')
  await page.elementLocator(document.querySelector('.transfer-header__back')!).click()
  await expect.poll(isShown).toBe(false)
  await button('转文字').click()
  await expect.poll(isShown).toBe(true)
  await expect.poll(() => typeText('乙')).toBe('t1')
  core.notes = core.notes.map((note) => (note.noteId === 'w1' ? { ...note, isDel: 1 } : note))
  fakeBridge.raiseCore('pull_note_result', { type: 'delete', noteId: 'w1', data: '{"code":0}' })
  fakeBridge.raiseCore('sync_done', { msg: '', event: 'notes', source: 'silent' })
  await button('重新加载').click()
  await expect.poll(isShown).toBe(false)
  expect(store.texts.get('t1')?.html).toContain('甲乙')
})
