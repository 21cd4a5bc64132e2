import { beforeEach, expect, test, vi } from 'vitest'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { handleDelete, starFun } from '../actions/note_properties.ts'
import { updateOpenNote } from '../open/open_note_value.ts'
import { appendNote, getFolderList, getRecentList, submit } from './list_loading.ts'
import { noteListState, setLastNoteItem } from './list_values.ts'
import { flushNoteChanges } from './note_changes.ts'
import './note_list_state.ts'
import { resolveNoteIdAlias } from './note_ids.ts'
import { checkedNotes } from './selection.ts'

const note = (noteId: string, more: Partial<StoredNote> = {}): StoredNote => ({
  noteId,
  noteName: noteId,
  isDel: 0,
  appDel: 0,
  updateTime: 1,
  ...more,
})
const ids = () => noteListState.noteList.map(({ noteId }) => noteId).join('')
const asked = () => fakeBridge.coreCalls.filter(({ route }) => route === '/list/list').length

let stored: StoredNote[] = []
/** As when the core has started anew: the page asks for the whole list again. */
async function restartCore() {
  fakeBridge.raise('bridge:changed', { port: 46588 } as never)
  await vi.waitFor(() => expect(noteListState.noteListLoading).toBe(false))
}

beforeEach(async () => {
  fakeBridge.reset()
  stored = [note('a'), note('b'), note('c')]
  fakeBridge.onCore('/list/list', () => structuredClone(stored))
  fakeBridge.onCore('/dir/list', () => [])
  fakeBridge.onCore('/dir/listAll', () => [])
  fakeBridge.onCore('/recycle/recycleNote', () => ({ code: 200, msg: '删除成功' }))
  updateOpenNote({ id: '' })
  await restartCore()
  fakeBridge.coreCalls.length = 0
})

test('the list crosses once and then follows what the core reports', async () => {
  fakeBridge.raiseCore('note-changed', { noteId: 'b', kind: 'deleted', source: 'sync' })
  const record = note('a', { noteName: '廊桥' })
  fakeBridge.raiseCore('note-changed', { noteId: 'a', kind: 'content-saved', source: 'local-save', record })
  fakeBridge.raiseCore('note-changed', { noteId: 'd', kind: 'created', source: 'sync', record: note('d') })
  await submit()
  expect(ids()).toBe('acd')
  expect(noteListState.noteList[0]).toEqual(record)
  expect(asked()).toBe(0)
})

test('a list that comes back unchanged is the same list; changed notes alone get new records', async () => {
  const before = noteListState.noteList
  await restartCore()
  expect(noteListState.noteList).toBe(before)
  stored[1] = note('b', { thumbInfo: { thumbnail: 'new.png' } })
  await restartCore()
  expect(noteListState.noteList.map((one, place) => one === before[place])).toEqual([true, false, true])
})

test.each([
  ['n3', 60],
  ['n90', 0],
])('of a long list the first notes come first, unless %s was open and is not among them', async (open, first) => {
  const many = Array.from({ length: 100 }, (_none, at) => note(`n${at}`))
  const whole = Promise.withResolvers<StoredNote[]>()
  fakeBridge.onCore('/list/list', ({ count }) => (count ? many.slice(0, Number(count)) : whole.promise))
  setLastNoteItem(note(open))
  noteListState.noteList = []
  fakeBridge.raise('bridge:changed', { port: 46588 } as never)
  await vi.waitFor(() => expect(asked()).toBe(2))
  expect([noteListState.noteList.length, noteListState.isNoteListCut]).toEqual([first, first > 0])
  whole.resolve(many)
  await getRecentList()
  expect([noteListState.noteList.length, noteListState.isNoteListCut]).toEqual([100, false])
})

test('a refresh asks for the folders once, and unchanged ones are the same list', async () => {
  const folders = () => [{ dirId: 'd1', tempId: 'd1', pid: '0', dirName: '散文', length: 1 }]
  fakeBridge.onCore('/dir/list', () => folders() as never)
  const stop = main.onEvent('REFRESH_BAR', () => void getFolderList())
  await submit()
  const before = noteListState.folderList
  expect(before).toEqual(folders())
  fakeBridge.coreCalls.length = 0
  await submit()
  stop()
  expect(fakeBridge.coreCalls.filter(({ route }) => route === '/dir/list')).toHaveLength(1)
  expect(noteListState.folderList).toBe(before)
})

test('the folders of a first sync show with their first notes, not at its end', async () => {
  fakeBridge.onCore('/dir/list', () => [{ dirId: 'new', tempId: '', pid: '0', dirName: '诗', length: 0 }] as never)
  for (const noteId of ['x', 'y']) {
    appendNote({ noteId, data: JSON.stringify({ code: 0, data: note(noteId, { dir: 'new' }) }) })
  }
  await vi.waitFor(() => expect(noteListState.folderList).toMatchObject([{ dirId: 'new' }]))
  expect(fakeBridge.coreCalls.filter(({ route }) => route === '/dir/list')).toHaveLength(1)
})

test('a late answer brings no deleted note back', async () => {
  const late = Promise.withResolvers<StoredNote[]>()
  fakeBridge.onCore('/list/list', () => late.promise)
  fakeBridge.raise('bridge:changed', { port: 46588 } as never)
  await handleDelete(note('b'), false)
  late.resolve(stored)
  await getRecentList()
  expect(ids()).toBe('ac')
})

test('a core that has started meanwhile is asked anew, whatever the one before still answers', async () => {
  const late = Promise.withResolvers<StoredNote[]>()
  fakeBridge.onCore('/list/list', () => late.promise)
  fakeBridge.raise('bridge:changed', { port: 46588 } as never)
  await vi.waitUntil(() => asked())
  fakeBridge.raise('bridge:changed', { port: 46589 } as never)
  fakeBridge.onCore('/list/list', () => [note('new')])
  late.resolve(stored)
  await vi.waitFor(() => expect(ids()).toBe('new'))
})

test('until the first answer comes, a changed note does not stand there as the only one', async () => {
  const late = Promise.withResolvers<StoredNote[]>()
  fakeBridge.onCore('/list/list', () => late.promise)
  noteListState.noteList = []
  fakeBridge.raise('bridge:changed', { port: 46588 } as never)
  await vi.waitUntil(() => asked())
  const record = note('b', { noteName: '廊桥' })
  fakeBridge.raiseCore('note-changed', { noteId: 'b', kind: 'content-saved', source: 'sync', record })
  flushNoteChanges()
  expect(ids()).toBe('')
  late.resolve(stored)
  await getRecentList()
  expect(noteListState.noteList).toEqual([note('a'), record, note('c')])
})

test('a late answer brings no deleted folder back', async () => {
  const late = Promise.withResolvers<never>()
  fakeBridge.onCore('/dir/list', () => late.promise)
  const first = getFolderList()
  await vi.waitUntil(() => fakeBridge.coreCalls.some(({ route }) => route === '/dir/list'))
  fakeBridge.onCore('/dir/list', () => [])
  await getFolderList()
  late.resolve([{ dirId: 'd1', tempId: '', dirName: '旧' }] as never)
  await first
  expect(noteListState.folderList).toEqual([])
})

test.each([
  ['refused', { code: 500, msg: 'no' }],
  ['broken', new Response('', { status: 400 })],
])('a %s answer changes neither list nor flags', async (_case, answer) => {
  const before = noteListState.noteList
  fakeBridge.onCore('/list/list', () => answer)
  fakeBridge.onCore('/list/setTop', () => answer)
  await restartCore()
  expect(noteListState.noteListFailed).toBe(true)
  await starFun(note('a'))
  updateOpenNote({ id: 'gone' })
  await submit()
  expect(noteListState.noteList).toBe(before)
  expect(noteListState.noteId).toBe('gone') // nobody knows whether it is still there
  fakeBridge.onCore('/list/list', () => stored)
  await getRecentList()
  expect(noteListState.noteListFailed).toBe(false)
})

test('a note that gets its cloud id stays checked and open', async () => {
  updateOpenNote({ id: 'a' })
  noteListState.checkedNoteIds = ['a', 'c']
  const event = { noteId: 'cloud', previousNoteId: 'a', kind: 'id-changed', source: 'sync' } as const
  fakeBridge.raiseCore('note-changed', { ...event, record: note('cloud') })
  expect(checkedNotes().map(({ noteId }) => noteId)).toEqual(['cloud', 'c']) // before the list has its new id
  await submit()
  expect(noteListState.checkedNoteIds).toEqual(['cloud', 'c'])
  expect(ids()).toBe('bccloud')
  expect(resolveNoteIdAlias(noteListState.noteId)).toBe('cloud')
})

test('a pulled note is listed once', () => {
  const result = { noteId: 'd', data: JSON.stringify({ code: 0, data: note('d', { dir: 'd1' }) }) }
  appendNote(result)
  appendNote(result)
  appendNote({ noteId: 'e', data: JSON.stringify({ code: 0, data: note('e', { appDel: 1 }) }) })
  flushNoteChanges()
  expect(ids()).toBe('abcd')
})
