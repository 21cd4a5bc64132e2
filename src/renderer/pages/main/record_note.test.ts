import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick } from 'vue'
import { STALE_REVISION } from '../../../base/constants.ts'
import { RELAY_CHANNEL } from '../../../base/ipc/envelope.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { notePicturePath } from '../../notes/note_resources.ts'
import { flushDrafts } from '../../notes/open/drafts.ts'
import { closeNoteAndGoHome, listClick, noteListState } from '../../notes/state/note_list_state.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import type { TranscriptItem } from '../../transcript/transcript_item.ts'
import { closeMainWindow, core, finishPull, folder, openMainWindow, shownNotice } from './testing.ts'

afterEach(async () => {
  await closeNoteAndGoHome()
  await flushDrafts()
  closeMainWindow()
  appStore.updateRoleSettings({ showRole: true })
})

const word = (content: string, more: TranscriptItem = {}) => ({
  beginTimeMills: 1000,
  endTimeMills: 2000,
  type: 1,
  content,
  ...more,
})
const pageList = ['1.png', '2.png', '3.png'].map((pngPath) => ({ pngPath }))
const SPEAKER = word('说话人1', { type: 2 ** 30 + 2 ** 29 })

/** A core with one recording for each entry: its items, the text of its file, or null for a missing file. */
async function openWithRecordings(files: Record<string, TranscriptItem[] | string | null>) {
  const record = (noteId: string, type = '2'): StoredNote => {
    return { noteId, noteName: noteId, type, dir: '0', isDel: 0, appDel: 0, localActionV2: 0 }
  }
  await openMainWindow(
    [folder('0', '默认')],
    Object.keys(files).map((noteId) => record(noteId)),
  )
  // nobody can click a note before the list shows it
  await expect.poll(() => noteListState.noteList.length).toBeGreaterThan(0)
  const store = { refusal: 0, revision: 'r1', gate: Promise.resolve() }
  const write = (noteId: string, json: string) => fakeBridge.files.set(notePicturePath(noteId, 't.txt'), json)
  for (const [noteId, file] of Object.entries(files))
    if (file !== null) write(noteId, typeof file === 'string' ? file : JSON.stringify(file))
  fakeBridge.onCore('/sync/pushOneNote', () => ({ code: 200, msg: '成功' }))
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => ({
    prop: core.notes.find((note) => note.noteId === noteId),
    note: { type: '2', content: { text: { onlineTransferTextPath: 't.txt' }, record: { pageList } } },
    revision: store.revision,
    mindPos: [],
  }))
  fakeBridge.onCore('/note/saveRecordNote', async ({ noteId, content }) => {
    await store.gate
    if (store.refusal && noteId !== 'copy') return { code: store.refusal, msg: '不行' }
    write(noteId, content)
    return { updateTime: 9, name: 't.txt' }
  })
  fakeBridge.onCore('/note/copyForDraft', () => {
    core.notes = [...core.notes, record('copy')]
    return record('copy')
  })
  return store
}

const calls = (route: string) => fakeBridge.coreCalls.filter((call) => call.route === route).map((call) => call.params)
const saves = () => calls('/note/saveRecordNote').map((save) => `${String(save['noteId'])}: ${String(save['summary'])}`)
const container = () => document.querySelector<HTMLElement>('.record-editor-container')
const shownText = () => [...document.querySelectorAll('.para-text')].map((one) => one.textContent).join('|')
const pressSave = () => fakeBridge.raise('keydown', { key: 'S' })

async function open(noteId: string, text: string) {
  await listClick(
    core.notes.find((note) => note.noteId === noteId)!,
    true,
  )
  await expect.poll(shownText).toBe(text)
}

async function typeAtEnd(keys: string) {
  await userEvent.click(container()!)
  await userEvent.keyboard(`{Control>}{End}{/Control}${keys}`)
}

const fetched = () =>
  fakeBridge.sentOn(RELAY_CHANNEL.REQUEST).filter((sent) => (sent as { event: string }).event === 'download_note')

/** With the note, and once more for the missing sound. */
async function fetchSoundInVain() {
  for (const times of [1, 2]) {
    await expect.poll(fetched).toHaveLength(times)
    fakeBridge.raiseCore('note_downloaded', { noteId: 'a' })
  }
  await expect.poll(shownNotice).toBe('这段录音还没有下载下来，请检查网络和磁盘空间后再点播放')
}

test('reading, display modes and an undone edit save nothing; the settings are remembered', async () => {
  const translated = { type: 2 ** 28 + 8192 + 3 }
  await openWithRecordings({
    a: [SPEAKER, word('好。。', { ...translated, translate: 'Good' }), word('桥', { ...translated, translate: 'one' })],
    b: [word('B')],
  })
  await open('a', '好。桥|Good one')
  await page.getByTitle('全部').last().click()
  await page.getByRole('menuitem', { name: '原文' }).click()
  await expect.poll(shownText).toBe('好。桥')
  const before = container()
  await listClick(core.notes[0]!, true, true)
  await expect.poll(() => container() !== before && shownText()).toBe('好。桥')
  await typeAtEnd('x{Backspace}')
  await page.getByRole('button', { name: '更多' }).last().click()
  await page.getByRole('menuitem', { name: '说话人' }).click()
  await expect.element(page.getByText('说话人1')).not.toBeVisible()
  expect(JSON.parse(localStorage.getItem('roleSettings')!)).toMatchObject({ showRole: false, showTime: true })
  await open('b', 'B')
  expect(saves()).toEqual([])
})

test('words typed during a save are saved next, into their own note, and are there on return', async () => {
  const store = await openWithRecordings({ a: [SPEAKER, word('A')], b: [word('B')] })
  const gate = Promise.withResolvers<void>()
  store.gate = gate.promise
  await open('a', 'A')
  await typeAtEnd('1')
  container()!.blur()
  await typeAtEnd('2')
  pressSave()
  await expect.poll(shownNotice).toBe('正在保存中，请稍后再试')
  await open('b', 'B')
  await open('a', 'A12')
  gate.resolve()
  await expect.poll(saves).toEqual(['a: 「说话人1」A1', 'a: 「说话人1」A12'])
})

test('typed words are saved without leaving the text, and become a version when the note is left', async () => {
  await openWithRecordings({ a: [word('A')], b: [word('B')] })
  fakeBridge.onCore('/note-history/capture', () => ({ created: false as const, reusedVersionId: 'v' }))
  await open('b', 'B')
  await open('a', 'A')
  await typeAtEnd('1')
  await expect.poll(saves).toEqual(['a: A1'])
  expect(document.activeElement).toBe(container())
  await open('b', 'B')
  const versions = () => calls('/note-history/capture').map(({ payloadJson }) => JSON.parse(String(payloadJson)))
  await expect.poll(versions).toMatchObject([{ transcript: [{ content: 'A' }] }, { transcript: [{ content: 'A1' }] }])
})

test('Ctrl+S stores a new paragraph break and pushes, and claims no success after a refusal', async () => {
  const store = await openWithRecordings({ a: [word('A', { own: 1 }), word('B', { own: 2 })] })
  await open('a', 'AB')
  await typeAtEnd('{ArrowLeft}{Enter}')
  store.refusal = 500
  pressSave()
  await expect.poll(() => document.body.textContent).toContain('不行')
  expect(document.body.textContent).not.toContain('保存成功')
  store.refusal = 0
  pressSave()
  await expect.poll(() => document.body.textContent).toContain('保存成功')
  const stored: unknown = JSON.parse(String(fakeBridge.files.get(notePicturePath('a', 't.txt'))))
  expect(stored).toEqual([word('A', { own: 1, p: 1 }), word('B', { own: 2, p: 1 })])
  await expect.poll(() => calls('/sync/pushOneNote').length).toBeGreaterThan(0)
})

test.each([
  ['missing', null],
  ['damaged', '[{"content":"好'],
])('a transcript that is %s cannot be typed over, and can be tried again', async (_case, file) => {
  await openWithRecordings({ a: [word('A')], bad: file })
  await open('a', 'A')
  await open('bad', '')
  await expect.element(page.getByText('转写内容没有读出来')).toBeVisible()
  expect(container()).toBeNull()
  pressSave()
  fakeBridge.files.set(notePicturePath('bad', 't.txt'), JSON.stringify([word('here')]))
  await page.getByRole('button', { name: '重试' }).click()
  await expect.poll(shownText).toBe('here')
  expect(saves()).toEqual([])
})

test('a recording without words says so, and stores only what is typed', async () => {
  await openWithRecordings({ a: '[]' })
  await open('a', '')
  const hint = () => getComputedStyle(document.querySelector('.g-record-editor') ?? document.body, '::before').content
  await expect.poll(hint).toBe('"【暂无转写内容】"')
  await typeAtEnd('hi')
  expect(hint()).toBe('none')
  container()!.blur()
  await expect.poll(saves).toEqual(['a: hi'])
})

test('words for a recording that was replaced meanwhile go into a copy of the recording', async () => {
  const store = await openWithRecordings({ a: [SPEAKER, word('A')] })
  await open('a', 'A')
  store.refusal = STALE_REVISION
  await typeAtEnd('<b')
  container()!.blur()
  await expect.poll(saves).toEqual(['a: 「说话人1」A<b', 'copy: 「说话人1」A<b'])
  const [copy] = calls('/note/copyForDraft')
  expect(JSON.parse(String(copy?.['content']))).toMatchObject({ text: { onlineTransferTextPath: 't.txt' } })
  await page.getByRole('button', { name: '确认' }).click()
})

test('a recording that goes on leaves the cursor of who writes in its text', async () => {
  const store = await openWithRecordings({ a: [SPEAKER, word('A')] })
  await open('a', 'A')
  await typeAtEnd('12{ArrowLeft}')
  await expect.poll(saves).toHaveLength(1)
  const items = JSON.parse(String(fakeBridge.files.get(notePicturePath('a', 't.txt')))) as TranscriptItem[]
  const longer = [...items, SPEAKER, word('after')]
  fakeBridge.files.set(notePicturePath('a', 't.txt'), JSON.stringify(longer))
  store.revision = 'r2'
  finishPull('a', 'r2')
  await expect.poll(shownText).toBe('A12|after')
  await userEvent.keyboard('x')
  expect(shownText()).toBe('A1x2|after')
})

test('the bands of a translation follow a transcript that another device changes', async () => {
  const said = (content: string, seconds: number) =>
    word(content, {
      type: 2 ** 28 + 8192 + 3,
      translate: 'x',
      beginTimeMills: seconds * 1000,
      endTimeMills: (seconds + 1) * 1000,
    })
  const store = await openWithRecordings({ a: [said('A', 1)] })
  const content = { text: { onlineTransferTextPath: 't.txt' }, audio: { audioPath: 'a.opus' } }
  fakeBridge.onCore('/note/getDetail', () => {
    return { prop: core.notes[0], note: { type: '2', content }, revision: store.revision, mindPos: [] }
  })
  await open('a', 'A|x')
  await fetchSoundInVain()
  await page.getByTitle('全部').last().click()
  await page.getByRole('menuitem').last().click()
  const bands = async () => {
    // each change of the note has its sound fetched
    fakeBridge.raiseCore('note_downloaded', { noteId: 'a' })
    await nextTick()
    const audio = document.querySelector('audio')
    if (audio) Object.defineProperty(audio, 'duration', { value: 10 })
    audio?.dispatchEvent(new Event('durationchange'))
    await nextTick()
    return document
      .querySelector('.ai-audio__track')
      ?.getAttribute('style')
      ?.match(/\d+% \d+%/g)
  }
  await expect.poll(bands).toEqual(['10% 20%'])
  const changed = JSON.stringify([said('A', 1), word('B', { beginTimeMills: 4000 }), said('C', 5)])
  fakeBridge.files.set(notePicturePath('a', 't.txt'), changed)
  store.revision = 'r2'
  finishPull('a', 'r2')
  await expect.poll(bands).toEqual(['10% 20%', '50% 60%'])
})

test('the handwriting is found again where it was left', async () => {
  await openWithRecordings({ a: [word('A')] })
  await open('a', 'A')
  const tab = (name: string) => page.getByRole('tab', { name }).click()
  const list = () => document.querySelector('.ai-side-image-list')!
  await tab('手写')
  list().scrollTop = 300
  await expect.element(page.getByText('1/3')).toBeVisible()
  await tab('转写')
  await tab('手写')
  expect(list().scrollTop).toBe(300)
})

test('a recording without sound has none to export', async () => {
  await openWithRecordings({ a: [word('A')] })
  await open('a', 'A')
  await page.getByRole('button', { name: '分享' }).click()
  await page.getByRole('tab', { name: '导出为' }).click()
  await page.getByText('音频（MP3）').click()
  await expect.poll(shownNotice).toBe('笔记中无音频')
  expect(fakeBridge.sentOn('new_window')).toEqual([])
})

test('a page to export is no broken picture when it is neither here nor in the cloud', async () => {
  await openWithRecordings({ a: [word('A')] })
  await open('a', 'A')
  await page.getByRole('button', { name: '分享' }).click()
  await page.getByRole('tab', { name: '导出为' }).click()
  await page.getByText('Word').click()
  await page.getByRole('button', { name: /^页面范围/ }).click()
  await expect.element(page.getByRole('checkbox', { name: '第 3 页' })).toHaveTextContent('无预览3')
})

test('a recording whose sound cannot be fetched says so, and pressing play fetches it again', async () => {
  await openWithRecordings({ a: [word('A')] })
  const content = { text: { onlineTransferTextPath: 't.txt' }, audio: { audioPath: 'a.opus' } }
  fakeBridge.onCore('/note/getDetail', () => ({ prop: core.notes[0], note: { type: '2', content }, mindPos: [] }))
  await open('a', 'A')
  await fetchSoundInVain()
  expect(fetched()).toHaveLength(2)
  await page.getByRole('button', { name: '播放' }).click()
  await expect.poll(fetched).toHaveLength(3)
})
