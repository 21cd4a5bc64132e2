import 'element-plus/dist/index.css'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { noteFolders } from '../../../shared/note_folders.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { closeMainWindow, folder, openMainWindow } from '../testing.ts'
import { openNoteLink } from './note_links.ts'

afterEach(closeMainWindow)

test('a link that arrives before the folders are known shows the one of its note', async () => {
  const note = { noteId: 'n1', noteName: '桥', type: '10', dir: 'd1', createTime: 1 }
  await openMainWindow([folder('d1', '廊桥')], [note])
  fakeBridge.onCore('/note/getDetail', () => ({ prop: note, note: { type: '10' }, mindPos: [] }))
  await expect.element(page.getByText('桥', { exact: true })).toBeVisible()
  noteFolders.folderList = []
  await openNoteLink('n1')
  await expect.element(page.getByRole('heading', { name: '廊桥' })).toBeVisible()
})
