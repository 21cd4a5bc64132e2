import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import config from '../../../../base/config.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { noteListState } from '../../../notes/state/note_list_state.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { closeMainWindow, core, folder, openMainWindow, shownNotice } from '../testing.ts'

const note = (noteId: string, more: Partial<StoredNote> = {}): StoredNote => ({
  noteId,
  noteName: noteId,
  type: '10',
  dir: '0',
  updateTime: 5,
  isDel: 0,
  appDel: 0,
  ...more,
})
const NOTES = [note('n1'), note('n2'), note('old', { appDel: 1 }), note('gone', { isDel: 1 }), note('cloud3')]

beforeEach(async () => {
  await openMainWindow([folder('0', '默认')], NOTES)
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => {
    const prop = core.notes.find((one) => one.noteId === noteId)
    return { ...(prop && { prop }), note: prop ? { type: '10', html: '' } : null, mindPos: [] }
  })
  fakeBridge.onCloud(config.URL_NOTE.getNoteIdByLocalId, ({ localId }) => ({
    code: 200,
    data: localId === 'local3' ? 'cloud3' : '',
  }))
})
afterEach(closeMainWindow)

const follow = (id: unknown) =>
  fakeBridge.raise('notify_main', { event: 'open-note__detail', data: { id: id as string, url: '' } })
const shownNote = () => mainRouter.currentRoute.value.params['id']

test('links open their notes in the order in which they came', async () => {
  const opened: unknown[] = []
  const stop = mainRouter.afterEach(({ params }) => {
    if (params['id']) opened.push(params['id'])
  })
  for (const id of [undefined, {}, '', 'n1', 'local3', 'n2']) follow(id)
  fakeBridge.raise('notify_main', { event: 'open-note__detail' })
  await vi.waitFor(() => expect(opened).toEqual(['n1', 'cloud3', 'n2']))
  stop()
})

test.each([
  ['old', '该笔记已在回收站，无法打开', false],
  ['gone', '该笔记已被删除，无法打开', false],
  ['unknown', '数据同步中，请稍后再试', true],
])('a link to the note %s says why it does not open', async (id, text, asksForSync) => {
  follow(id)
  await vi.waitFor(() => expect(shownNotice()).toBe(text))
  const syncs = fakeBridge
    .sentOn('CENTRE_MSG_REQUEST_CLIENT')
    .filter(({ data }) => (data as { source?: string } | undefined)?.source === 'manual')
  expect(syncs.map(({ data }) => data)).toEqual(asksForSync ? [{ event: 'notes', source: 'manual' }] : [])
  expect(shownNote()).toBeUndefined()
})

test('a change from elsewhere asks before it replaces the open note', async () => {
  follow('n1')
  await vi.waitFor(() => expect(shownNote()).toBe('n1'))
  const pull = (noteId: string) => {
    core.notes = core.notes.map((one) => (one.noteId === noteId ? { ...one, updateTime: 9, noteName: '新' } : one))
    const data = JSON.stringify({ code: 0, data: { updateTime: 9 } })
    fakeBridge.raiseCore('pull_note_result', { type: 'update', noteId, data })
    fakeBridge.raiseCore('sync_done', { msg: '', event: 'notes', source: 'silent' })
  }
  const reload = page.getByRole('button', { name: '重新加载' })
  pull('n2')
  await expect.element(reload).not.toBeInTheDocument()
  pull('n1')
  await expect.element(reload).toBeVisible()
  expect(noteListState.activeNoteItem?.noteName).toBe('n1')
  await userEvent.click(reload)
  await vi.waitFor(() => expect(noteListState.activeNoteItem?.noteName).toBe('新'))
})

test('two texts of the open note raise one question, which leads to what was written here', async () => {
  follow('n1')
  await vi.waitFor(() => expect(shownNote()).toBe('n1'))
  const data = JSON.stringify({ code: 0, data: { updateTime: Date.now() } })
  fakeBridge.raiseCore('pull_note_result', { type: 'update', noteId: 'n1', data })
  fakeBridge.raiseCore('sync_clash', { noteId: 'n2', oldNoteId: 'n1', type: '10' })
  fakeBridge.raiseCore('sync_done', { msg: '', event: 'notes', source: 'silent' })
  const confirm = page.getByRole('button', { name: '确认' })
  await expect.element(confirm).toBeVisible()
  await expect.element(page.getByRole('button', { name: '重新加载' })).not.toBeInTheDocument()
  await userEvent.click(confirm)
  await vi.waitFor(() => expect(shownNote()).toBe('n2'))
  await expect.element(confirm).not.toBeInTheDocument()
})
