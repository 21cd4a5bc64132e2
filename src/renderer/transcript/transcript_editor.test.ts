import { afterEach, describe, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { TranscriptEditor, type TranscriptEditorOptions } from './transcript_editor.ts'
import type { TranscriptItem } from './transcript_item.ts'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'

const SPEAKER = 2 ** 30 + 2 ** 29
const ZH_EN = 2 ** 28 + 8192 + 3
const JA_ZH = 2 ** 28 + 5

/** The word that is spoken in second `at`. */
const word = (at: number, content: string, more: TranscriptItem = {}): TranscriptItem => ({
  beginTimeMills: at * 1000,
  endTimeMills: at * 1000 + 900,
  type: 1,
  content,
  unknown: at,
  ...more,
})
const speaker = (at: number, name: string) => word(at, name, { type: SPEAKER })
const TALK = [
  speaker(0, '甲'),
  word(1, '木拱', { p: 1 }),
  word(2, '三节'),
  word(3, '庙𠮷'),
  word(4, '很稳', { p: 1 }),
  speaker(5, '乙'),
  word(6, '节庙', { p: 1 }),
]
const TRANSLATED = [
  speaker(1, '甲'),
  word(2, '你好', { type: ZH_EN, translate: 'Hello' }),
  word(3, '', { type: ZH_EN, translate: 'wide' }),
  word(4, '世界', { type: ZH_EN, translate: 'world' }),
  word(5, '嗯'),
  speaker(6, '乙'),
  word(7, 'はい', { type: JA_ZH, translate: '是' }),
]

let editor: TranscriptEditor
afterEach(() => {
  editor.destroy()
  document.body.replaceChildren()
})

function open(items: readonly TranscriptItem[], options?: Partial<TranscriptEditorOptions>) {
  const root = document.body.appendChild(document.createElement('div'))
  root.style.cssText = 'height: 300px; width: 380px; overflow: auto'
  editor = new TranscriptEditor(root, options)
  editor.setTransData(JSON.stringify(items))
  return root
}

const spanAt = (second: number) => editor.container.querySelector(`.span-text[b="${second * 1000}"]`)!
const part = (id: string) => document.getElementById(id)!
const marked = () => [...editor.container.querySelectorAll('.highlight')].map((span) => span.textContent)

type Place = readonly [second: number, offset: number]
function select(from: Place, to = from) {
  editor.container.focus()
  getSelection()!.setBaseAndExtent(spanAt(from[0]).firstChild!, from[1], spanAt(to[0]).firstChild!, to[1])
}

/** Each item as its second and text, "¶" before a paragraph. Fails if an item lost a field of its stored word. */
function stored(items = TALK) {
  const read = editor.getTransData()
  for (const { content: _content, translate: _translate, p: _p, ...kept } of read)
    expect(items).toContainEqual(expect.objectContaining({ unknown: 'lost', ...kept }))
  return read.map((item) => `${item.p ? '¶' : ''}${String(item.unknown)}${item.content}`).join(' ')
}

async function compose(text: string) {
  for (const step of ['m', 'miao']) await composeWord(step)
  await finishWord(text)
}

function paste(text: string) {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  editor.container.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
}

describe('editing', () => {
  const keys = (text: string) => () => userEvent.keyboard(text)
  test('Tab leads out of the text to what comes next', async () => {
    const next = document.createElement('button')
    open(TALK).after(next)
    select([2, 1])
    await userEvent.keyboard('{Tab}')
    expect(document.activeElement).toBe(next)
  })

  // prettier-ignore
  test.each<[string, Place, Place | undefined, () => unknown, string]>([
    ['typing', [2, 1], undefined, keys('ab'), '0甲 ¶1木拱 2三ab节 3庙𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['typing over a word', [1, 2], [2, 2], keys('x'), '0甲 ¶1木拱 2x 3庙𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['typing over paragraphs', [2, 1], [6, 1], keys('x'), '0甲 ¶1木拱 2三x 6庙'],
    ['Enter in a word', [2, 1], undefined, keys('{Enter}'), '0甲 ¶1木拱 2三 ¶2节 3庙𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['Enter between words', [1, 2], undefined, keys('{Enter}'), '0甲 ¶1木拱 ¶2三节 3庙𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['Enter at the end', [6, 2], undefined, keys('{Enter}x'), '0甲 ¶1木拱 2三节 3庙𠮷 ¶4很稳 5乙 ¶6节庙 ¶6x '],
    ['Enter, taken back', [2, 1], undefined, keys('{Enter}{Backspace}x'), '0甲 ¶1木拱 2三x节 3庙𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['Backspace over words', [3, 3], undefined, keys('{Backspace>3/}'), '0甲 ¶1木拱 2三 3 ¶4很稳 5乙 ¶6节庙'],
    ['Backspace over a joined emoji', [2, 1], undefined, async () => {
      paste('a b👨‍👩‍👧')
      await userEvent.keyboard('{Backspace>2/}')
    }, '0甲 ¶1木拱 2三a 节 3庙𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['Backspace into a speaker', [6, 0], undefined, keys('{Backspace}'), '0甲 ¶1木拱 2三节 3庙𠮷 ¶4很稳 ¶6节庙'],
    ['Delete into the next paragraph', [3, 1], undefined, keys('{Delete>3/}'), '0甲 ¶1木拱 2三节 3庙 4稳 5乙 ¶6节庙'],
    ['select all', [2, 1], undefined, keys('{Control>}a{/Control}x'), '¶1x'],
    ['cut', [1, 1], [3, 1], () => userEvent.cut(), '0甲 ¶1木 3𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['a paste of lines', [2, 1], undefined, () => paste('a\r\n\nb\nc'), '0甲 ¶1木拱 2三a ¶2b ¶2c节 3庙𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['Chinese input', [2, 1], undefined, () => compose('苗'), '0甲 ¶1木拱 2三苗节 3庙𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['Chinese input over a word', [2, 0], [2, 2], () => compose('苗'), '0甲 ¶1木拱 2苗 3庙𠮷 ¶4很稳 5乙 ¶6节庙'],
    ['Chinese input over a paragraph', [4, 0], [4, 2], () => compose('苗'), '0甲 ¶1木拱 2三节 3庙𠮷 ¶4苗 5乙 ¶6节庙'],
  ])('%s keeps the words timed, and can be undone and redone', async (_case, from, to, act, expected) => {
    open(TALK)
    const before = stored()
    select(from, to)
    await act()
    expect(stored()).toBe(expected)
    await userEvent.keyboard('{Control>}zzzz{/Control}')
    expect(stored()).toBe(before)
    await userEvent.keyboard('{Control>}yyyy{/Control}')
    expect(stored()).toBe(expected)
  })

  test('a selection that begins with a speaker is copied with its names', async () => {
    open(TALK)
    const field = document.body.appendChild(document.createElement('textarea'))
    select([1, 0])
    await userEvent.keyboard('{Control>}a{/Control}')
    await userEvent.copy()
    field.focus()
    await userEvent.paste()
    expect(field.value).toBe('甲\n木拱三节庙𠮷\n很稳\n乙 [00:05]\n节庙')
  })

  test('an edit after an undo leaves nothing to redo', async () => {
    open(TALK)
    select([1, 2])
    await userEvent.keyboard('a{Control>}z{/Control}b{Control>}y{/Control}')
    expect(spanAt(1).textContent).toBe('木拱b')
  })

  test('a mixture note keeps what is composed into an empty transcript', async () => {
    open([], { noteType: '20' })
    await userEvent.click(editor.container.parentElement!)
    editor.container.focus()
    await compose('桥')
    expect(editor.getTransData()).toEqual([{ bg: 0, ed: 0, type: 0, content: '桥', p: 1 }])
  })

  test('a read-only transcript does not change', async () => {
    open(TALK)
    editor.setEditable(false)
    select([1, 0], [2, 1])
    await userEvent.keyboard('x{Backspace}{Enter}')
    paste('y')
    expect(editor.revision).toBe(0)
  })
})

describe('layout', () => {
  test('paragraphs close after 100 characters until an item marks one; doubled punctuation goes', () => {
    const long = '字'.repeat(101)
    const items = ['短。', '。', long, '完。', '好……https://a **b** 3...', long, '不断。'].map((text, at) =>
      word(at, text),
    )
    open(items.with(5, word(5, long, { p: 1 })).concat(word(7, '尾')))
    expect(editor.getAllCopyTxt().split('\n')).toEqual([
      `短。${long}完。`,
      '好……https://a **b** 3...',
      `${long}不断。尾`,
    ])
  })

  test.each([
    ['all_original', '甲 [00:01]\n你好世界嗯\n乙 [00:06]\nはい'],
    ['all_translate', '甲 [00:01]\nHello wide world\n乙 [00:06]\n是'],
    ['all_content', '甲 [00:01]\n你好世界嗯\nHello wide world\n\n乙 [00:06]\nはい\n是'],
    ['Japanese_Chinese', '乙 [00:06]\nはい\n是'],
  ])('%s shows its part, is no edit and reads every item back', (mode, text) => {
    open(TRANSLATED)
    editor.setIndent(false)
    editor.setDisplayMode(mode)
    expect(editor.getAllCopyTxt()).toBe(text)
    expect(editor.revision).toBe(0)
    const trimmed = editor.getTransData().map((item) => ({ ...item, translate: item.translate?.trim() }))
    expect(trimmed).toMatchObject(TRANSLATED)
    expect(editor.getTranslationModes().map(({ label }) => label)).toEqual(['中文-英文', '日文-中文'])
  })

  test('a long transcript reads back whole while it is being drawn, and drawing is no edit', async () => {
    const items = Array.from({ length: 4000 }, (_, at) => word(at, '字', { p: at % 50 ? 0 : 1 }))
    open(items)
    expect(spanAt(3999)).toBeNull()
    expect(editor.getTransData()).toEqual(items)
    await expect.poll(() => spanAt(3999)).not.toBeNull()
    expect([editor.revision, editor.getTransData()]).toEqual([0, items])
  })

  test('editing the source loses no translation, and edits survive a change of mode', async () => {
    open(TRANSLATED, { displayMode: 'all_content' })
    select([4, 0])
    await userEvent.keyboard('{Backspace}')
    select([2, 1], [5, 1])
    await userEvent.keyboard('{Delete}')
    editor.setDisplayMode('all_translate')
    expect(editor.getAllCopyTxt()).toContain('Hello wide world')
    expect(stored(TRANSLATED)).toBe('1甲 ¶2你 3 4 5 6乙 ¶7はい')
  })
})

describe('find and replace', () => {
  test('matches cross word borders, and replacing all is one undo step', async () => {
    open(TALK)
    const before = stored()
    select([6, 0], [6, 2])
    await userEvent.keyboard('{Control>}f{/Control}')
    expect(part('matchCounter').textContent).toBe('2 / 2')
    await userEvent.click(part('dialog-title-replace'))
    await userEvent.fill(part('replaceInput'), '节苗')
    await userEvent.click(part('dialog-replace-all'))
    expect(stored()).toBe('0甲 ¶1木拱 2三节苗 3𠮷 ¶4很稳 5乙 ¶6节苗')
    editor.undoManager.undo()
    expect(stored()).toBe(before)
  })

  test('a word from an input method is searched when it is finished', async () => {
    open(TALK)
    editor.search.showSearchDialog('三')
    const counts: (string | null)[] = []
    const counter = part('matchCounter')
    new MutationObserver(() => counts.push(counter.textContent)).observe(counter, { childList: true })
    await userEvent.tripleClick(part('findInput'))
    await compose('节')
    await vi.waitFor(() => expect(counts).toEqual(['1 / 2']))
    await userEvent.keyboard('{Enter}')
    expect(counter.textContent).toBe('2 / 2')
    await userEvent.keyboard('{Escape}')
    expect([...CSS.highlights.values()].flatMap((marks) => [...marks])).toEqual([])
  })

  test.each([
    ['behind the match that was gone to', '节{Enter}{Escape}x', '¶6节x庙'],
    ['where it was when nothing was found', '无{Enter}{Escape}x', '2三x节'],
  ])('after a search, writing goes on %s', async (_case, keys, expected) => {
    open(TALK)
    select([2, 1])
    await userEvent.keyboard('{Control>}f{/Control}')
    await userEvent.keyboard(keys)
    expect(stored()).toContain(expected)
  })

  test('a replacement stays in its word, also after an edit has moved the match', async () => {
    open([word(1, 'a '), word(2, 'Cat'), word(3, ' category cat')])
    editor.search.showSearchDialog('cat')
    await userEvent.click(part('search-options-btn'))
    await userEvent.click(part('wholeWord'))
    select([1, 0])
    paste('see ')
    editor.search.replace('cat', 'big cat')
    editor.search.replace('cat', 'dog')
    expect(editor.getTransData().map((item) => item.content)).toEqual(['see a ', 'big cat', ' category dog'])
  })

  test('a double click on a speaker renames that row', async () => {
    open([...TALK, speaker(7, '甲'), word(8, '对')])
    await userEvent.dblClick(editor.container.querySelectorAll('.role-name')[2]!)
    await userEvent.keyboard('Li')
    await userEvent.click(part('dialog-replace'))
    expect([0, 7].map((at) => editor.getTransData()[at]?.content)).toEqual(['甲', 'Li'])
  })
})

describe('playback', () => {
  test('the spoken word is marked with its translation; clicks and steps seek', async () => {
    open(TRANSLATED, { displayMode: 'all_content' })
    const seeks: number[] = []
    editor.on('progress', ({ begin }) => seeks.push(begin))
    editor.setCurrentTime(2100)
    editor.setCurrentTime(2950)
    expect(marked()).toEqual(['你好', 'Hello'])
    await userEvent.click(spanAt(4))
    editor.highlights.next()
    editor.highlights.next()
    expect(marked()).toEqual(['はい', '是'])
    editor.highlights.prev()
    expect(seeks).toEqual([4000, 5000, 7000, 5000])
  })

  test('the view follows, except while the user is in the text', async () => {
    const root = open(Array.from({ length: 300 }, (_, at) => word(at, '字字字', { p: 1 })))
    const isInView = (at: number) => Math.abs(spanAt(at).getBoundingClientRect().top - root.offsetTop - 150) < 150
    editor.setCurrentTime(200_000)
    expect(isInView(200)).toBe(true)
    editor.container.focus({ preventScroll: true })
    editor.setCurrentTime(100_000)
    expect(isInView(100)).toBe(false)
    editor.container.blur()
    await vi.waitFor(() => expect(editor.autoscroll).toBe(true))
    editor.setCurrentTime(101_000)
    expect(isInView(101)).toBe(true)
  })
})
