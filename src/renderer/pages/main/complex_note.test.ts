/*
 * Drives the main window in a browser against a fake bridge, to check how handwritten notes with
 * text blocks and mind maps are opened, edited, saved and merged with synced changes.
 * openWithPages seeds the files and answers the core's routes, so an accepted save lands in the
 * same file map that the assertions read. The small helpers then click, type and switch notes as a
 * user would. The store it returns is consulted at each call, which lets a test make the core
 * refuse, change its revision or hold back a reading midway.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import config from '../../../base/config.ts'
import { STALE_REVISION } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { branch } from '../../mind/testing.ts'
import { session } from '../../notes/complex/complex_note.ts'
import { notePicturePath } from '../../notes/note_resources.ts'
import { flushDrafts, restoreDrafts } from '../../notes/open/drafts.ts'
import { remoteChanges } from '../../notes/open/remote_changes.ts'
import { closeNoteAndGoHome, listClick, noteListState } from '../../notes/state/note_list_state.ts'
import { forgetSearchedWord, markSearchedWord } from '../../notes/state/searched_note.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'
import { closeMainWindow, core, finishPull, folder, openMainWindow, shownNotice } from './testing.ts'

afterEach(async () => {
  // Going home comes before the flush, because leaving a note can itself produce a save. The
  // window closes last, when nothing needs it any more.
  forgetSearchedWord()
  remoteChanges.showSyncClash = false
  await closeNoteAndGoHome()
  // a save that still waits would reach the next test's core
  await flushDrafts()
  closeMainWindow()
})

/** A text block with its file, one whose file is not here (null), or a block with a mind map. */
type Block = string | null | { mind: string }

/** A core with one handwritten note for each entry; a block's id is 100 times its page's place plus its own, plus 1. */
async function openWithPages(notes: Record<string, Block[][]>) {
  // Some note ids carry meaning here: locked becomes an encrypted note, and copy is the one whose
  // saves are never refused and whose reading can be held back.
  const record = (noteId: string): StoredNote => {
    const isEncrypt = noteId === 'locked' ? 1 : 0
    return { noteId, noteName: noteId, type: '1', dir: '0', isDel: 0, appDel: 0, localActionV2: 0, isEncrypt }
  }
  await openMainWindow([folder('0', '默认')], Object.keys(notes).map(record))
  // nobody can click a note before the list shows it
  await expect.poll(() => noteListState.noteList.length).toBeGreaterThan(0)
  // A refusal of 0 accepts saves; another number is returned as the code of the refused ones.
  const store = { refusal: 0, revision: '', isCopyRead: Promise.resolve() }
  const write = (noteId: string, id: number | string, text: string) =>
    fakeBridge.files.set(notePicturePath(noteId, `${id}.txt`), text)
  const contents = new Map<string, object>()
  for (const [noteId, pages] of Object.entries(notes)) {
    const stored = (block: Block, id: number) => {
      // A null block gets no file, yet the page below still names one, which is how a text that is
      // not here comes about.
      if (block) write(noteId, id, typeof block === 'string' ? block : JSON.stringify(branch(block.mind)))
      return block && typeof block === 'object'
        ? { id, type: 3, specialType: 2, src: { 'background_image.png': 'm.png', 'mind_map.json': `${id}.txt` } }
        : { id, type: 2, src: { 'transfer.txt': `${id}.txt` } }
    }
    // The first page has the ids 1, 2, 3 and so on, and the second starts at 101.
    const blocksOf = (blocks: Block[], at: number) => blocks.map((block, place) => stored(block, at * 100 + place + 1))
    contents.set(noteId, { version: 2, pages: pages.map((blocks, at) => ({ id: at, blocks: blocksOf(blocks, at) })) })
  }
  const detail = (noteId: string) => ({ type: '1', content: contents.get(noteId) })
  const save = (noteId: string, blockId: string, text: string) => {
    // Refused before the write, so the file keeps its old text. The copy is exempt because it has
    // to take in what the original turned away.
    if (store.refusal && noteId !== 'copy') return { code: store.refusal, msg: '不行' }
    write(noteId, blockId, text)
    return { detail: detail(noteId), updateTime: 9 }
  }
  fakeBridge.onCore('/sync/pushOneNote', () => ({ code: 200, msg: '成功' }))
  // Awaiting the promise for the copy alone lets a test do things between the switch to the copy
  // and the arrival of its content.
  fakeBridge.onCore('/note/getDetail', async ({ noteId }) => {
    if (noteId === 'copy') await store.isCopyRead
    return { prop: record(noteId), note: detail(noteId), mindPos: [], revision: store.revision }
  })
  fakeBridge.onCore('/note/saveComplexNoteText', ({ noteId, blockId, html }) => save(noteId, blockId, html))
  fakeBridge.onCore('/note/saveComplexNoteMind', ({ noteId, blockId, mindData }) => save(noteId, blockId, mindData))
  fakeBridge.onCore('/note/saveComplexNote', () => 9)
  fakeBridge.onCore('/note/saveMindNotePos', () => ({ updateTime: 0, mindThumbnail: '' }))
  fakeBridge.onCore('/note/copyForDraft', () => record('copy'))
  return store
}

const calls = (route: string) => fakeBridge.coreCalls.filter((call) => call.route === route).map((call) => call.params)
/**
 * Undefined when the block has no file.
 */
const stored = (noteId: string, id: number) => fakeBridge.files.get(notePicturePath(noteId, `${id}.txt`))
/**
 * The textContent leaves out line breaks, so lines appear joined in these strings.
 */
const shownTexts = () => [...document.querySelectorAll('.text-block')].map((area) => area.textContent)
const pageNumber = () => document.querySelector<HTMLInputElement>('.page-number')?.value
const pressSave = () => fakeBridge.raise('keydown', { key: 'S' })

/**
 * The text must equal that of a whole block, since it is looked up in a list of strings. Waiting
 * for it keeps a test from typing into the note shown before.
 */
async function open(noteId: string, text: string) {
  await listClick(
    core.notes.find((note) => note.noteId === noteId)!,
    true,
  )
  await expect.poll(shownTexts).toContain(text)
}

async function typeAfter(text: string, more: string) {
  await userEvent.click([...document.querySelectorAll('.text-block')].find((area) => area.textContent === text)!)
  // The click may put the caret anywhere in the block; Control+End takes it to the end first.
  await userEvent.keyboard(`{Control>}{End}{/Control}${more}`)
}

test('typed text is saved to its own block when the note is left, the first block also as the summary', async () => {
  await openWithPages({ a: [['<font>one</font>', 'two', 'three']], b: [['other']] })
  await open('a', 'three')
  // Focuses the third block without typing. The check further down that no save names block 3
  // depends on this step.
  await typeAfter('three', '')
  await typeAfter('one', '{Enter}1')
  await typeAfter('two', '2')
  await open('b', 'other')
  await expect.poll(() => stored('a', 2)).toBe('two2')
  // The line break is stored as a br tag. The undefined last entry shows that the edit of block 2
  // did not end up in note b, which was opened while it was still being saved.
  expect([stored('a', 1), stored('b', 1), stored('b', 2)]).toEqual(['<font>one<br/>1</font>', 'other', undefined])
  expect(calls('/note/saveComplexNoteText').map((call) => call['blockId'])).not.toContain('3')
  expect(calls('/note/saveComplexNote').at(-1)).toMatchObject({ noteId: 'a', summary: 'one\n1' })
})

test('what is typed without a pause is stored meanwhile', async () => {
  await openWithPages({ typed: [['one']], b: [['other']] })
  await open('typed', 'one')
  await typeAfter('one', '1')
  // An insertion every 200 ms leaves no long pause, so a save that waited for the typing to stop
  // would not come before the poll gives up.
  const typing = setInterval(() => document.execCommand('insertText', false, '1'), 200)
  await expect
    .poll(() => stored('typed', 1))
    .toContain('one1')
    .finally(() => clearInterval(typing))
  // Read after the typing has ended, because the text has usually grown past what the poll saw.
  // The final summary must match all of it.
  const [summary] = shownTexts()
  await open('b', 'other')
  await expect.poll(() => calls('/note/saveComplexNote').at(-1)?.['summary']).toBe(summary)
})

test('a refused save says so, is shown again after a switch, and is stored later', async () => {
  const store = await openWithPages({ a: [['one']], b: [['other']] })
  store.refusal = 500
  await open('a', 'one')
  await typeAfter('one', '1')
  pressSave()
  await expect.poll(shownNotice).toBe('不行')
  await open('b', 'other')
  // The file still holds one at this point, so showing one1 means that the refused text was kept
  // and put over the stored content.
  await open('a', 'one1')
  store.refusal = 0
  pressSave()
  await expect.poll(() => stored('a', 1)).toBe('one1')
})

test('an edit of content that a sync has replaced goes into a copy in the same folder, also when the note is left', async () => {
  const store = await openWithPages({ late: [['one']], b: [['other']] })
  // Only the note late is refused with this code; the copy accepts the same text.
  store.refusal = STALE_REVISION
  await open('late', 'one')
  await typeAfter('one', '1')
  await open('b', 'other')
  await expect.poll(() => stored('copy', 1)).toBe('one1')
  expect(stored('late', 1)).toBe('one')
  expect(calls('/note/copyForDraft')).toMatchObject([{ noteName: 'late', isEncrypt: '0', dir: '0' }])
})

test('whoever writes in a text goes on there when it changes elsewhere, and in a conflict copy with other blocks', async () => {
  const store = await openWithPages({ shared: [['one', 'two']], copy: [['mine', 'two', 'three']] })
  await open('shared', 'two')
  // Replaces the whole block with mine1 and then selects its last character, so that the test can
  // tell whether a selection survives the merge.
  await typeAfter('two', '{Control>}a{/Control}mine1{Shift>}{ArrowLeft}{/Shift}')
  await expect.poll(() => stored('shared', 2)).toBe('mine1')
  // The change from elsewhere puts lines around the typed text instead of replacing it.
  fakeBridge.files.set(notePicturePath('shared', '2.txt'), 'now<br/>mine1<br/>lines')
  store.revision = 'r1'
  finishPull('shared', 'r1')
  await expect.poll(shownTexts).toEqual(['one', 'nowmine1lines'])
  // The 2 takes the place of the selected 1, so the selection has moved along with its text, and
  // the undo has not brought back anything from before the merge.
  await userEvent.keyboard('{Control>}z{/Control}2')
  await expect.poll(() => stored('shared', 2)).toBe('now<br/>mine2<br/>lines')

  store.revision = 'r2'
  // Holds the reading of the copy open, so that the input method is in the middle of a word when
  // the switch happens.
  const reading = Promise.withResolvers<void>()
  store.isCopyRead = reading.promise
  // The notes follow the order of the keys given to openWithPages, so index 1 is the copy.
  fakeBridge.raiseCore('sync_clash', { ...core.notes[1]!, oldNoteId: 'shared' })
  await page.getByRole('button', { name: '确认' }).click()
  await composeWord('san')
  reading.resolve()
  await finishWord('三')
  // The copy shows its own three blocks once the word is finished. The word itself belongs to the
  // note it was begun in, as the stored text of shared confirms below, while the next key goes to
  // block 2 of the copy.
  await expect.poll(shownTexts).toEqual(['mine', 'two', 'three'])
  await userEvent.keyboard('4')
  await expect.poll(() => stored('copy', 2)).toContain('4')
  expect(stored('shared', 2)).toBe('now<br/>mine2三<br/>lines')
  // The sync supplied the copy, so the drafts must not ask for another.
  expect(calls('/note/copyForDraft')).toEqual([])
})

test('what an earlier run could not store goes into a copy in the folder of its note', async () => {
  const store = await openWithPages({ refused: [['one']] })
  store.refusal = 500
  await open('refused', 'one')
  await typeAfter('one', '1')
  pressSave()
  await expect.poll(shownNotice).toBe('不行')
  // Files the kept drafts under a different key, so that restoreDrafts meets them as the leavings
  // of another run.
  fakeBridge.keptDrafts.set('gone', [...fakeBridge.keptDrafts.values()].flat())
  await restoreDrafts(async () => {})
  expect(calls('/note/copyForDraft')).toMatchObject([{ noteId: 'refused', dir: '0' }])
  // The draft in the open note is still waiting; accepting saves again lets the cleanup store it.
  store.refusal = 0
})

test('a missing text cannot be edited, leaves its neighbours alone and comes from the cloud at a retry', async () => {
  await openWithPages({ a: [['one', null, 'three']] })
  await open('a', 'three')
  await expect.element(page.getByText(/这段文字没有读出来/)).toBeVisible()
  // Three blocks are on the page, but only the two with a text can be edited.
  expect(document.querySelectorAll('.text-block[contenteditable=plaintext-only]')).toHaveLength(2)
  fakeBridge.onCloud(config.URL_COMMON.get_download_url, () => ({
    code: 200,
    data: { code: true, url: ['https://x.example/2'] },
  }))
  // Writes to whatever path the app asks for, so the text appears only if that is the path of the
  // missing block.
  fakeBridge.answer('bridge:downloadFile', ({ filepath }) => void fakeBridge.files.set(filepath, 'two'))
  await page.getByRole('button', { name: '重试' }).click()
  await expect.poll(shownTexts).toEqual(['one', 'two', 'three'])
})

test('of 200 pages only the near ones are drawn; the page box and a search hit lead to any of them', async () => {
  // Up to 29 line breaks give the pages different heights, so a position cannot be worked out from
  // one fixed page height.
  await openWithPages({ a: Array.from({ length: 200 }, (_none, at) => [`page ${at + 1}.${'<br>'.repeat(at % 30)}`]) })
  await open('a', 'page 1.')
  // Numbers out of range go to the nearest end: 999 leads to page 200 and 0 to page 1.
  for (const [typed, number] of [
    ['150', 150],
    ['999', 200],
    ['0', 1],
  ] as const) {
    await page.getByLabelText('页码').click()
    await userEvent.keyboard(`${typed}{Enter}`)
    // Waits for a neighbour of the target, such as 149 for 150, because the pages around it have
    // to be drawn as well. Page 1 has none before it, so page 2 is taken.
    await expect.poll(shownTexts).toContain(`page ${number > 1 ? number - 1 : 2}.`)
    const [list, shown] = [
      document.querySelector('.complex-pages'),
      document.querySelectorAll('.ai-page__item')[number - 1],
    ]
    // The top of the page must meet the top of the list, with less than two pixels of difference
    // for rounding.
    await expect
      .poll(() => Math.abs(shown!.getBoundingClientRect().top - list!.getBoundingClientRect().top))
      .toBeLessThan(2)
    await expect.poll(pageNumber).toBe(String(number))
    await expect.poll(() => shownTexts().length).toBeLessThan(15)
  }
  // The word is in capitals while the page has small letters, so the hit also shows that case is
  // ignored.
  markSearchedWord(noteListState.noteId, 'PAGE 77')
  await expect.poll(pageNumber).toBe('77')
  await expect.poll(() => [...(CSS.highlights.get('global-search') ?? [])].map(String)).toEqual(['page 77'])
  // Jumping and drawing must not count as edits.
  expect(calls('/note/saveComplexNoteText')).toEqual([])
})

// The columns are the version, the background mode and the expected rulings. Mode 3 is ruled in
// version 2 but not in version 1, and mode 0 has no ruling in version 2.
test.each([
  [2, 3, ['bg-render bg-3']],
  [2, 0, []],
  [1, 3, []],
])('handwriting of version %d in mode %d lies on %j', async (version, bgMode, rulings) => {
  await openWithPages({ a: [['one']] })
  await open('a', 'one')
  const blocks = [
    { id: 1, type: 0, src: { 'image.png': 'a.png', 'bg_image.jpg': 'a.jpg' } },
    { id: 2, type: 3, src: { 'image.png': 'ink_without_picture.png' } },
  ]
  // Set directly in the session, because openWithPages builds only version 2 notes without
  // handwriting.
  session.value!.content.value = { version, bgMode, pages: [{ blocks }] }
  // Waiting for the second message makes sure that both blocks have been drawn before the rulings
  // are counted.
  await expect.element(page.getByText(/这段手写没有读出来/).nth(1)).toBeVisible()
  expect([...document.querySelectorAll('.bg-render')].map(({ className }) => className)).toEqual(rulings)
})

test('a locked note draws nothing behind its lock', async () => {
  await openWithPages({ a: [['one']], locked: [['secret']] })
  await open('a', 'one')
  // Clicks without the open helper, which would wait for a text that stays behind the lock.
  await listClick(core.notes[1]!, true)
  await expect.element(page.getByText('输入阅读密码解锁笔记')).toBeVisible()
  expect(document.querySelector('.left-detail')).toBeNull()
})

test('leaving the note saves the node that is being typed, with a picture of the map', async () => {
  await openWithPages({ a: [['one', { mind: 'root' }]], b: [['other']] })
  await open('a', 'one')
  await page.getByTitle('编辑思维导图').click()
  await expect.poll(() => document.querySelector('.qtx-text')?.textContent).toBe('root')
  await userEvent.click(document.querySelector('.qtx-text')!)
  // Tab adds a child node, and the note is left while its name is still being typed, without a key
  // that would finish it.
  await userEvent.keyboard('{Tab}leaf')
  await open('b', 'other')
  // At least 100 characters rule out an empty picture.
  await expect.poll(() => calls('/note/saveComplexNoteMind').at(-1)?.['pngData']).toMatch(/.{100}/)
  expect(stored('a', 2)).toContain('leaf')
  expect(document.querySelector('.mind-show')).toBeNull()
})
