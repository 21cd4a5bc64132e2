/*
 * Checks where the editor and the mind map are placed, first as plain arithmetic on widths, then
 * in an open main window with a mocked engine. The window cases drive the host through page events
 * and core notices, and read the result from the editor's container and from the mocks. The engine
 * is registered per test and removed afterwards, because the registry is shared.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEvent } from '../../../../base/event/app_event.ts'
import { hostEngines, type RichEditorEngine } from '../../../notes/hosts.ts'
import { updateOpenNote } from '../../../notes/open/open_note_value.ts'
import { rememberNoteId } from '../../../notes/state/note_ids.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { closeMainWindow, folder, openMainWindow } from '../testing.ts'
import { editorLeft, mindMapLeft } from './placement.ts'

const WIDTHS = {
  widthData: 220,
  noteListWidth: 280,
  isSidebarShown: true,
  isListLayout: true,
  isListColumnShown: true,
}

// With the widths above: 220 + 280 = 500 beside both, 0 + 280 + 1 for the separator = 281 without
// the sidebar, 220 + 0 for the cards. In the calendar its own fixed 280 is added to the sidebar,
// whatever the note list measures.
test.each([
  ['beside sidebar and list', {}, '/layout/list/rich/1', '500px'],
  ['beside the list alone', { isSidebarShown: false }, '/layout/list/rich/1', '281px'],
  ['beside the cards', { isListLayout: false }, '/layout/list/rich/1', '220px'],
  ['in the calendar', {}, '/layout/schedule/calendar', '500px'],
])('the editor stands %s', (_case, change, path, left) => {
  expect(editorLeft({ ...WIDTHS, ...change }, path, false)).toBe(left)
})

// The mind map adds no separator, so the list alone gives 280 here and not 281.
test('the mind map stands beside whatever is shown', () => {
  expect(mindMapLeft(WIDTHS)).toBe('500px')
  expect(mindMapLeft({ ...WIDTHS, isSidebarShown: false })).toBe('280px')
  expect(mindMapLeft({ ...WIDTHS, isSidebarShown: false, isListColumnShown: false })).toBe('0px')
})

const initRichEditor = vi.fn<RichEditorEngine['initRichEditor']>()
const blurEditor = vi.fn<RichEditorEngine['blurEditor']>()
/**
 * Only the methods that these tests reach are present, hence the cast.
 */
const engine = {
  initRichEditor,
  blurEditor,
  setEditorDesignMode() {},
  showEditorOutline() {},
  setEditorReadOnly() {},
  hideSearchReplace() {},
} as unknown as RichEditorEngine
const editor = () => document.getElementById('editor-container')
const isShown = () => editor()?.style.display !== 'none'

beforeEach(() => openMainWindow([folder('0', '默认')]))
afterEach(() => {
  closeMainWindow()
  delete hostEngines.rich
})

test('views borrow the one editor, and only where it belongs', async () => {
  expect(isShown()).toBe(false)
  // The window is already mounted here, so the host has to notice an engine that arrives later,
  // and to start it just once.
  hostEngines.rich = engine
  await vi.waitFor(() => expect(initRichEditor).toHaveBeenCalledExactlyOnceWith('#editor'))

  appEvent.emit('show-mce')
  await vi.waitFor(() => expect(isShown()).toBe(true))
  // the workspace has not placed it, so it cannot hide it
  appEvent.emit('hide-mce', { source: 'mentra-note-workspace' })
  expect(blurEditor).not.toHaveBeenCalled()
  // The negative top is raised to 0, while left and width are taken over as they are.
  appEvent.emit('show-mce', { source: 'mentra-note-workspace', rect: { left: 10, top: -5, width: 300, height: 200 } })
  await vi.waitFor(() => expect(editor()?.style).toMatchObject({ left: '10px', top: '0px', width: '300px' }))
  appEvent.emit('hide-mce', { source: 'mentra-note-workspace' })
  await vi.waitFor(() => expect(isShown()).toBe(false))
})

test('a picture from the cloud drive arrives in its note also when that gets its cloud id meanwhile', async () => {
  const insertEditorImage = vi.fn<RichEditorEngine['insertEditorImage']>()
  hostEngines.rich = { ...engine, insertEditorImage }
  updateOpenNote({ id: 'local7' })
  fakeBridge.onCore('/note/addCloudeFileToNote', () => {
    // The id changes while the request is under way: it was sent for local7, and the comparison
    // after the answer must still recognise the same note.
    rememberNoteId('local7', 'cloud7')
    return { objectName: 'a.png', imagePath: '/res/a.png', updateTime: 9 }
  })
  fakeBridge.raise('notify_main', { what: 'add_image2', list: '["a.png"]' })
  await vi.waitFor(() => expect(insertEditorImage).toHaveBeenCalledExactlyOnceWith('a.png', '/res/a.png'))
})
