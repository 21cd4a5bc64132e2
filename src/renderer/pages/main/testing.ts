import { page } from 'vitest/browser'
import { type App as VueApp, createApp } from 'vue'
import type { ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { noteKindOf } from '../../notes/open/note_kinds.ts'
import { updateOpenNote } from '../../notes/open/open_note_value.ts'
import { remoteChanges } from '../../notes/open/remote_changes.ts'
import { reloadAfterRestart } from '../../notes/state/list_loading.ts'
import { clearPageModel, noteListState } from '../../notes/state/note_list_state.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { noteFolders } from '../../shared/note_folders.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { endSync } from '../../shared/sync/sync_action.ts'
import App from './app.vue'
import { mainRoutes } from './routes.ts'

export const folder = (dirId: string, dirName: string, pid = '0'): ListedFolder => ({
  dirId,
  tempId: dirId.startsWith('local') ? dirId : '',
  dirName,
  pid,
  length: 1,
  createTime: 0,
  updateTime: 0,
  userId: 'u1',
  sort: 0,
  encrypt: 0,
  isDel: 0,
  localAction: 0,
})

/** What the core behind the window holds. */
export const core = { folders: [] as ListedFolder[], notes: [] as StoredNote[] }

let app: VueApp | undefined

/** Opens the main window for a signed-in user, on a core that holds these folders and notes. */
export async function openMainWindow(folders: ListedFolder[], notes: StoredNote[] = []): Promise<void> {
  closeMainWindow()
  endSync()
  await page.viewport(1180, 700)
  fakeBridge.reset()
  Object.assign(core, { folders, notes })
  fakeBridge.onCore('/dir/list', () => core.folders)
  fakeBridge.onCore('/dir/listAll', () => core.folders)
  fakeBridge.onCore('/list/list', () => core.notes)
  fakeBridge.onCore('/list/getById', ({ noteId }) => core.notes.find((note) => note.noteId === noteId))
  fakeBridge.onCore('/scheduleReport/getReportDetailByReportDate', () => null)
  fakeBridge.onCore('/schedule/dayAllSchedule', () => [])
  fakeBridge.onCore('/schedule/getScheduleAllByRange', () => [])
  fakeBridge.onCore('/things/getTheDayAll', () => [])
  fakeBridge.onCore('/things/getThingAllByRange', () => [])
  fakeBridge.onCore('/dir/create', ({ dirName, pid }) => {
    const made = folder(`local${core.folders.length}`, dirName, pid)
    core.folders = [...core.folders, made]
    return made
  })
  fakeBridge.answer('font-size-check-first-time', () => ({
    isFirstTime: false,
    config: { level: 'medium', isAutoSet: false, recommendedLevel: 'medium' },
  }))
  localStorage.setItem('strivoPrivacy', 'v1')
  localStorage.setItem('learningStudyV1', 'true')
  appStore.asyncUpdateUser({ detail: { userId: 'u1', sn: 'sn1', loginMobile: '13800138000', userName: '南枝' } })
  updateOpenNote({ id: '' })
  Object.assign(noteListState, { noteList: [], editTree: undefined })
  Object.assign(noteFolders, { folderList: [], newAddId: '' })
  Object.assign(remoteChanges, { currentNoteRefresh: false, currentNoteRemoteDeleted: false, showSyncClash: false })
  clearPageModel()
  // the page asks each core for the whole list only once, and this is a new one
  reloadAfterRestart()

  // unbuilt, a page can take long to load, which no wait for an opened note should include
  await Promise.all(notes.flatMap(({ type }) => noteKindOf(type)?.view() ?? []))
  if (!mainRouter.getRoutes().length) for (const route of mainRoutes()) mainRouter.addRoute(route)
  await mainRouter.push('/layout/list/home')
  app = createApp(App).use(svgIconPlugin).use(mainRouter)
  app.mount(document.body.appendChild(document.createElement('div')))
}

export function closeMainWindow(): void {
  window.mceditorJmq?.remove()
  app?.unmount()
  app = undefined
  document.body.replaceChildren()
}

/** A sync has brought a newer content of the note, which the core holds by now. */
export function finishPull(noteId: string, revision: string): void {
  const data = JSON.stringify({ code: 0, data: { revision } })
  fakeBridge.raiseCore('pull_note_result', { type: 'update', noteId, data })
  fakeBridge.raiseCore('sync_done', { msg: '', event: 'notes', source: 'silent' })
}

/** The names in the folder tree, from top to bottom. */
export const shownFolders = (): string[] =>
  [...document.querySelectorAll('.folder-tree .sidebar-row')].map((row) => row.querySelector('.cut')?.textContent ?? '')

export const shownNotice = (): string => document.querySelector('.el-message__content')?.textContent ?? ''
