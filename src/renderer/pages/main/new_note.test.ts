import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { LAST_SAVE_EVENT } from '../../../base/last_save.ts'
import { flushDrafts } from '../../notes/open/drafts.ts'
import { restoreLeftNotes } from '../../notes/open/left_notes.ts'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { listClick, noteListState } from '../../notes/state/note_list_state.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { composeWord, finishWord, pressKey } from '../../shared/testing/input_method.ts'
import { unsentText } from '../../shared/unsent_text.ts'
import { closeMainWindow, core, folder, shownNotice } from './testing.ts'
import { openText, openWithNotes, textNote, textOf } from './testing_editor.ts'

beforeEach(() => page.viewport(1200, 800))
afterEach(async () => {
  closeMainWindow()
  // the last words would become a note of the next test's core
  await flushDrafts()
})

test('a new note begins at its title, and Enter leads into the text', async () => {
  const store = await openWithNotes([textNote('n12a', { noteName: '无标题', summary: '' })], () => '')
  void listClick(core.notes[0]!, true)
  const title = () => theEditor()?.getDoc()?.activeElement?.tagName
  await expect.poll(() => title()).toBe('TEXTAREA')
  await userEvent.keyboard('买纸{Enter}三刀')
  const stored = () => [core.notes[0]?.noteName, textOf(store.texts.get('n12a')?.html)]
  await expect.poll(() => stored()).toEqual(['买纸', '三刀'])
})

test('however late the Enter behind a title is handled, a list sign begins a list, and each sign stays as written', async () => {
  await openWithNotes([textNote('n12c', { noteName: '无标题', summary: '' })], () => '')
  void listClick(core.notes[0]!, true)
  await expect.poll(() => theEditor()?.getDoc()?.activeElement?.tagName).toBe('TEXTAREA')
  handleLate('Enter')
  await userEvent.keyboard('买纸{Enter}* 三刀')
  await pressKey('\\', '、')
  await userEvent.keyboard('墨')
  await expect.poll(() => theEditor()?.getBody().querySelector('li')?.textContent).toBe('三刀、墨')
})

test('a list sign begins a list also when the page is busy between the key of its blank and the blank itself', async () => {
  await openWithNotes([textNote('n12e', { noteName: '无标题', summary: '' })], () => '')
  void listClick(core.notes[0]!, true)
  await expect.poll(() => theEditor()?.getDoc()?.activeElement?.tagName).toBe('TEXTAREA')
  const view = theEditor()!.getWin() as Window & typeof globalThis
  handleLate('Enter', '*')
  await userEvent.keyboard('买纸{Enter}*')
  const place = view.document.activeElement!
  place.dispatchEvent(new view.InputEvent('input', { bubbles: true }))
  const isWritten = place.dispatchEvent(
    new view.KeyboardEvent('keydown', { key: ' ', bubbles: true, cancelable: true, view }),
  )
  await new Promise((resolve) => setTimeout(resolve))
  if (isWritten) view.document.execCommand('insertText', false, ' ')
  await userEvent.keyboard('三刀')
  await expect.poll(() => theEditor()?.getBody().querySelector('li')?.textContent).toBe('三刀')
})

test('however late the Down behind a title is handled, the text stays in its place, where the next key acts', async () => {
  const store = await openWithNotes([textNote('n12d')])
  await openText('n12d')
  const text = theEditor()!.getBody()
  const { top } = text.getBoundingClientRect()
  await clickTitle()
  handleLate('ArrowDown')
  await userEvent.keyboard('{End}{ArrowDown}')
  expect(text.getBoundingClientRect().top).toBe(top)
  await userEvent.keyboard('{Shift>}{End}{/Shift}纸')
  await expect.poll(() => textOf(store.texts.get('n12d')?.html)).toBe('纸')
})

function handleLate(...late: string[]) {
  const page = theEditor()!.getWin()
  const wait = ({ key, timeStamp }: KeyboardEvent) => {
    while (late.includes(key) && page.performance.now() < timeStamp + 60);
  }
  page.addEventListener('keydown', wait, { capture: true })
  onTestFinished(() => page.removeEventListener('keydown', wait, { capture: true }))
}

test('whoever clicks just above the title writes in it', async () => {
  await openWithNotes([textNote('n12b', { noteName: '买' })])
  await openText('n12b')
  await clickTitle()
  await userEvent.keyboard('{End}纸')
  await expect.poll(() => core.notes[0]?.noteName).toBe('买纸')
})

async function clickTitle() {
  const frame = theEditor()?.iframeElement
  if (!frame) throw new Error('the editor has no frame')
  await userEvent.click(frame, { position: { x: frame.clientWidth / 2, y: 8 } })
}

const openTitle = () => theEditor()?.getDoc()?.querySelector('textarea')?.value

/** Takes the first words of a new note. */
const standIn = () => document.querySelector<HTMLTextAreaElement>('.type-ahead')

test('what is typed right after Ctrl+N begins the new note and stands in no other', async () => {
  const store = await openWithNotes([textNote('n13a')])
  await openText('n13a')
  theEditor()?.focus()
  store.delayMs = () => 500
  await userEvent.keyboard('{Control>}n{/Control}买纸{Tab}三刀')
  const stored = () => core.notes.map(({ noteId, noteName }) => [noteName, textOf(store.texts.get(noteId)?.html)])
  const wanted = [
    ['名n13a', '〔n13a〕'],
    ['买纸', '三刀'],
  ]
  await expect.poll(stored).toEqual(wanted)
})

test('Ctrl+N inside a word ends it where it stands, and what follows begins the new note', async () => {
  const store = await openWithNotes([textNote('n13j')])
  await openText('n13j')
  await clickText()
  await composeWord('lang qiao')
  await userEvent.keyboard('{Control>}n{/Control}买纸')
  const stored = () => core.notes.map(({ noteId, noteName }) => [noteName, textOf(store.texts.get(noteId)?.html)])
  const wanted = [
    ['名n13j', '〔n13j〕lang qiao'],
    ['买纸', ''],
  ]
  await expect.poll(stored).toEqual(wanted)
})

test('whoever goes from the words of a new note to the search writes there', async () => {
  const store = await openWithNotes([textNote('n13g')])
  await openText('n13g')
  theEditor()?.focus()
  store.delayMs = () => 500
  await userEvent.keyboard('{Control>}n{/Control}买纸{Enter}* 三刀{Enter}墨')
  await userEvent.click(page.getByText('搜索', { exact: true }).first())
  await expect.poll(() => document.activeElement?.ariaLabel).toBe('搜索')
  await userEvent.keyboard('廊')
  const stored = () => core.notes.map(({ noteId, noteName }) => [noteName, textOf(store.texts.get(noteId)?.html)])
  await expect.poll(stored).toContainEqual(['买纸', '三刀墨'])
  await userEvent.keyboard('桥')
  expect(page.getByRole('textbox', { name: '搜索' }).element()).toHaveValue('廊桥')
  expect(theEditor()?.getBody().querySelectorAll('li').length).toBe(2)
})

test('a list and a task typed before the new note is there are a list and a task in it', async () => {
  const store = await openWithNotes([textNote('n13f')])
  await openText('n13f')
  store.delayMs = () => 500
  const added: unknown[] = []
  fakeBridge.onCore('/things/add', ({ title }) => added.push(title) as never)
  await userEvent.keyboard('{Control>}n{/Control}买纸{Enter}一早{Enter}* 三刀{Enter}墨{Enter}{Enter}[[] 还书')
  const lines = () =>
    [...(theEditor()?.getBody()?.querySelectorAll('p, li') ?? [])].map((line) => [
      line.parentElement?.dataset['mceType'],
      line.textContent,
    ])
  await expect.poll(() => openTitle()).toBe('买纸')
  await expect.poll(lines).toEqual([
    [undefined, '一早'],
    ['unorderList', '三刀'],
    ['unorderList', '墨'],
    ['task', '还书'],
  ])
  await userEvent.click(page.getByText('搜索', { exact: true }).first())
  await expect.poll(() => added).toEqual(['还书'])
})

const leaveBy = (key: string) => async () => {
  await userEvent.keyboard(key)
  expect(standIn()).toBeNull()
}

test.each([
  ['a click', () => userEvent.click(page.getByText('搜索', { exact: true }).first())],
  ['Escape', leaveBy('{Escape}')],
  ['Tab', leaveBy('{Tab}')],
  ['a pause', async () => {}],
  ['a pause after an error', async () => {}, 'error' as const],
])('what is typed until %s for a note that the core refuses to make begins the next one', async (...given) => {
  const [, leave, refusal = true] = given
  const store = await openWithNotes([textNote('n13i')])
  await openText('n13i')
  theEditor()?.focus()
  store.refuses = () => refusal
  await userEvent.keyboard('{Control>}n{/Control}')
  await expect.poll(() => shownNotice()).toBe('新建失败')
  await userEvent.keyboard('信纸')
  await leave()
  await expect.poll(standIn).toBeFalsy()
  store.refuses = () => false
  await userEvent.keyboard('{Control>}n{/Control}两刀')
  await expect.poll(() => core.notes.map(({ noteName }) => noteName)).toContain('信纸')
  const made = core.notes.find(({ noteName }) => noteName === '信纸')
  await expect.poll(() => textOf(store.texts.get(made?.noteId ?? '')?.html)).toBe('两刀')
})

test('what was typed for notes that were not made before a kill becomes one for each, though the next start is cut off', async () => {
  const first = await openWithNotes([textNote('n13m')])
  first.delayMs = () => 1000
  const onDisk: string[] = []
  fakeBridge.answer('unsaved-text-keep', ({ text }) => void onDisk.push(text))
  await userEvent.keyboard('{Control>}n{/Control}信纸{Enter}两刀{Enter}墨')
  main.emitEvent('CREATE_NOTE', JSON.stringify(folder('d1', '会议')))
  await userEvent.keyboard('笔')
  const typed = unsentText('new_note', 'typed')
  await expect.poll(() => core.notes.map(({ noteName }) => noteName)).toEqual(expect.arrayContaining(['信纸', '笔']))
  await flushDrafts()
  const left = onDisk.findLast((text) => text.includes('信纸') && text.includes('笔')) ?? ''
  const store = await openWithNotes([textNote('n13m')])
  for (let start = 1; start <= 2; start++) {
    typed.keep(left)
    restoreLeftNotes()
    await flushDrafts()
  }
  expect(core.notes.map(({ noteId, noteName }) => [noteName, store.texts.get(noteId)?.html])).toEqual([
    ['名n13m', '<p>〔n13m〕</p>'],
    ['信纸', '<p>两刀</p><p>墨</p>'],
    ['笔', ''],
  ])
  const made = fakeBridge.coreCalls.findLast(({ route }) => route === '/note/createNote')
  expect(made?.params).toMatchObject({ noteName: '笔', dirId: 'd1', dirName: '会议' })
  expect(typed.read()).toBe('')
})

test('who makes two notes before the first one exists finds the words of each in it', async () => {
  const store = await openWithNotes([textNote('n13e')])
  await openText('n13e')
  store.delayMs = () => 500
  await userEvent.keyboard('{Control>}n{/Control}买纸{Enter}一早{Control>}n{/Control}三刀')
  // the core may make either of them first
  await expect
    .poll(() => new Set(core.notes.map(({ noteName }) => noteName)))
    .toEqual(new Set(['名n13e', '买纸', '三刀']))
  await expect.poll(() => openTitle()).toBe('三刀')
  const made = core.notes.find(({ noteName }) => noteName === '买纸')
  await expect.poll(() => textOf(store.texts.get(made?.noteId ?? '')?.html)).toBe('一早')
})

test.each([
  ['another note', () => userEvent.click(page.getByText('名n13o').first()), 'n13o'],
  ['the open note', () => userEvent.click(page.getByText('名n13n').first()), 'n13n'],
  ['the text of the open note', () => clickText(), 'n13n'],
  ['a folder', () => userEvent.click(page.getByText('默认').first()), ''],
  ['the recycle bin', () => userEvent.click(page.getByLabelText('回收站')), ''],
])(
  'a note that is still being made when its writer goes to %s has his words and stays closed',
  async (_case, go, openId) => {
    const store = await openWithNotes([textNote('n13n'), textNote('n13o')])
    await openText('n13n')
    fakeBridge.onCore('/recycle/listInRecycle', () => [])
    const made = textNote('n13p', { noteName: '无标题' })
    const { promise, resolve } = Promise.withResolvers<void>()
    fakeBridge.onCore('/note/createNote', async () => {
      await promise
      core.notes = [...core.notes, made]
      store.texts.set(made.noteId, { html: '' })
      return made as never
    })
    await userEvent.keyboard('{Control>}n{/Control}买纸')
    await go()
    await expect.poll(() => noteListState.noteId).toBe(openId)
    resolve()
    await expect.poll(() => noteListState.noteList.map(({ noteName }) => noteName)).toContain('买纸')
    expect(noteListState.noteId).toBe(openId)
  },
)

test('what an earlier version has left of a note that was not made becomes one', async () => {
  const store = await openWithNotes([])
  unsentText('new_note', 'typed').keep('信纸\n两刀\n墨')
  restoreLeftNotes()
  await flushDrafts()
  expect(core.notes.map(({ noteId, noteName }) => [noteName, store.texts.get(noteId)?.html])).toEqual([
    ['信纸', '<p>两刀</p><p>墨</p>'],
  ])
})

async function pasteIntoNewNote(noteId: string, copied = '一\n二\n三\n四') {
  const store = await openWithNotes([textNote(noteId)])
  await openText(noteId)
  store.delayMs = () => 500
  await userEvent.keyboard('{Control>}n{/Control}')
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', copied)
  standIn()?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
  return () => core.notes.map((note) => [note.noteName, textOf(store.texts.get(note.noteId)?.html)])
}

test('an article pasted right after Ctrl+N is the text of the new note, also for who searches by then', async () => {
  const stored = await pasteIntoNewNote('n13d')
  await userEvent.click(page.getByText('搜索', { exact: true }).first())
  await expect.poll(stored).toContainEqual(['无标题', '一二三四'])
  expect(document.activeElement?.ariaLabel).toBe('搜索')
})

test('two lines pasted right after Ctrl+N are the title, as in the title itself', async () => {
  const stored = await pasteIntoNewNote('n13l', '一\n二\n')
  await userEvent.keyboard('三')
  await expect.poll(stored).toContainEqual(['一 二三', ''])
})

test('an article pasted right after Ctrl+N is kept when another note is opened before the new one shows', async () => {
  const stored = await pasteIntoNewNote('n13h')
  await expect.poll(() => noteListState.noteId).not.toBe('n13h')
  await userEvent.click(page.getByText('名n13h').first())
  // a slow machine may show the new note first, and then all of it is text
  await expect.poll(() => stored().map((note) => note.join('').replace('无标题', ''))).toContain('一二三四')
})

async function makeNote() {
  const store = await openWithNotes([textNote('n13b')])
  await openText('n13b')
  theEditor()?.focus()
  await userEvent.keyboard('{Control>}n{/Control}')
  const title = () => theEditor()?.getDoc()?.activeElement?.tagName
  await expect.poll(() => standIn()?.placeholder === '无标题' || title() === 'TEXTAREA').toBe(true)
  return () => core.notes.map(({ noteId, noteName }) => [noteName, textOf(store.texts.get(noteId)?.html)])
}

const makeAnother = async () => {
  const { length } = core.notes
  await userEvent.keyboard('{Control>}n{/Control}')
  await expect.poll(() => core.notes.length).toBe(length + 1)
}

const clickText = async () => {
  const frame = theEditor()?.iframeElement
  if (frame) await userEvent.click(frame, { position: { x: 300, y: 200 } })
}

async function endWindow() {
  const detail: Promise<unknown>[] = []
  window.dispatchEvent(new CustomEvent(LAST_SAVE_EVENT, { detail }))
  expect(await Promise.all(detail)).not.toContain(false)
}

test.each([
  [
    'a word begun once the new note is open is its title, and shows whole while it is long',
    async () => {
      await composeWord('今天下午在二楼小会议室讨论廊桥'.repeat(5))
      expect(standIn()?.scrollHeight).toBe(standIn()?.clientHeight)
    },
    ['廊桥', ''],
  ],
  ['whoever clicks into the text of a new note writes there', clickText, ['无标题', '廊桥']],
  [
    'whoever goes to a button of the page beside a new note stays there',
    async () => {
      const button = document.body.appendChild(document.createElement('button'))
      button.textContent = '按钮'
      onTestFinished(() => button.remove())
      await userEvent.click(button)
      await expect.poll(standIn).toBeNull()
      expect(document.activeElement).toBe(button)
    },
    ['无标题', ''],
  ],
])('%s', async (_case, go, expected) => {
  const stored = await makeNote()
  await go()
  await composeWord('lang qiao')
  await finishWord('廊桥')
  await expect.poll(stored).toContainEqual(expected)
})

test.each([
  ['a click into its text', clickText, ['lang qiao', '很长']],
  ['a click on another note', () => userEvent.click(page.getByText('名n13b').first()), ['lang qiao', '']],
  ['the next new note', makeAnother, ['lang qiao', '']],
  ['the end of the program', endWindow, ['lang qiao', '']],
])('the first word of a new note stays its title when %s ends it', async (_place, go, expected) => {
  const stored = await makeNote()
  await composeWord('lang qiao')
  await go()
  if (expected[1]) await userEvent.keyboard(expected[1])
  await expect.poll(stored).toContainEqual(expected)
})

test.each([
  ['', 0],
  [' by a busy page', 60],
])('the end of the program waits until a note that is still being made%s has its words', async (_case, lateMs) => {
  const store = await openWithNotes([textNote('n13k')])
  await openText('n13k')
  await clickText()
  store.delayMs = () => 500
  const page = theEditor()!.getWin()
  const handleLate = ({ timeStamp }: KeyboardEvent) => {
    while (page.performance.now() < timeStamp + lateMs);
  }
  page.addEventListener('keydown', handleLate, { capture: true })
  onTestFinished(() => page.removeEventListener('keydown', handleLate, { capture: true }))
  await userEvent.keyboard('{Control>}n{/Control}买纸')
  await endWindow()
  expect(core.notes.map(({ noteName }) => noteName)).toEqual(['名n13k', '买纸'])
})

test('whoever leaves the search writes on; a note made in it takes its place and the keyboard', async () => {
  const store = await openWithNotes([textNote('n13c')])
  await openText('n13c')
  await clickText()
  const search = page.getByRole('dialog', { name: '搜索' })
  const openSearch = async () => {
    await userEvent.click(page.getByText('搜索', { exact: true }).first())
    await expect.poll(() => search.element().contains(document.activeElement)).toBe(true)
  }
  await openSearch()
  await userEvent.click(document.querySelector('.search-veil') ?? document.body, { position: { x: 5, y: 600 } })
  await userEvent.keyboard('{End}纸')
  await expect.poll(() => textOf(store.texts.get('n13c')?.html)).toBe('〔n13c〕纸')
  await openSearch()
  await userEvent.keyboard('{Control>}n{/Control}买纸')
  await expect.poll(() => core.notes.map(({ noteName }) => noteName)).toEqual(['名n13c', '买纸'])
  expect(textOf(store.texts.get('n13c')?.html)).toBe('〔n13c〕纸')
  expect(search.query()).toBeNull()
  await flushDrafts()
})
