import { nextTick, ref, watch } from 'vue'
import { LIST_TYPE, type ListType } from '../../../../base/constants.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import { folderId, type ListedFolder } from '../../../../base/model/folder_model.ts'
import { leaveFirstWords } from '../../../notes/open/first_words.ts'
import { noteKindOf } from '../../../notes/open/note_kinds.ts'
import {
  changePageModel,
  clearNoteId,
  clearPageModel,
  lastFolderId,
  leaveRecord,
  noteListState,
  setLastNoteItem,
  updateListNoteType,
} from '../../../notes/state/note_list_state.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { noteFolders } from '../../../shared/note_folders.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { appStore } from '../../../shared/store/app_store.ts'
import { watchNavSwitch } from '../global_nav.ts'
import { findFolder } from './folder_rows.ts'

type ListSection = Parameters<typeof changePageModel>[0]

const ROOTS = { schedule: '/layout/schedule', book: '/layout/book' } as const

/** Moves the window between the sections of the note list, its folders, the schedule and the document space. */
export function useNavigation() {
  /** The title of the note section was chosen, not one of its entries. */
  const noteTitleActive = ref(false)
  watch(
    () => appStore.activeMenu,
    (menu) => {
      if (menu === 'notes') restoreSection()
      else noteTitleActive.value = false
    },
  )

  const path = () => mainRouter.currentRoute.value.path

  function check(name?: string): void {
    for (const entry of noteListState.sidebar) entry.checked = entry.name === name
  }

  async function go(target: string | { name: string }): Promise<boolean> {
    return !(await mainRouter.push(target))
  }

  async function showList(model: ListSection, folder?: ListedFolder): Promise<void> {
    const report = watchNavSwitch()
    hideHosts()
    leaveFirstWords()
    setLastNoteItem({})
    await nextTick()
    changePageModel(model, folder)
    if ((await go('/layout/list/home')) && model === LIST_TYPE.NOTES) report('note')
  }

  async function showRecycleBin(): Promise<void> {
    hideHosts()
    clearPageModel(LIST_TYPE.RECYCLE)
    if (!path().includes('layout/recycle')) await go({ name: 'recycle' })
    else if (path().includes('/rich')) appEvent.emit('show-mce')
  }

  /** "全部" or the recycle bin. */
  async function chooseEntry({ name }: { readonly name: ListType }): Promise<void> {
    noteTitleActive.value = false
    if (!(await leaveRecord())) return
    const arrival = name === LIST_TYPE.RECYCLE ? showRecycleBin() : showList(name)
    await clearNoteId()
    check(name)
    await arrival
  }

  async function chooseFolder(folder: ListedFolder): Promise<void> {
    noteTitleActive.value = false
    const closing = clearNoteId()
    check()
    await showList(LIST_TYPE.FOLDER, folder)
    await closing
  }

  /** A list that nobody has given a section goes on in the last folder, or with all notes when that one is gone. */
  function restoreSection(): void {
    const { model } = noteListState.pageModel
    const hasSection = model && model !== LIST_TYPE.RECYCLE
    if (hasSection || appStore.activeMenu !== 'notes' || !noteFolders.folderList.length) return
    const lastId = lastFolderId()
    const folder = lastId ? findFolder(noteFolders.folderList, lastId) : undefined
    if (folder) return changePageModel(LIST_TYPE.FOLDER, folder)
    changePageModel(LIST_TYPE.NOTES)
    if (!lastId) check(LIST_TYPE.NOTES)
  }

  async function chooseNoteTitle(): Promise<void> {
    if (/^\/layout\/list(\/|$)/.test(path())) {
      await chooseEntry({ name: LIST_TYPE.NOTES })
      noteTitleActive.value = true
      return
    }
    noteTitleActive.value = true
    if (!(await leaveRecord())) return
    const report = watchNavSwitch()
    hideHosts()
    appStore.updateActiveMenu('notes')
    if (await go(noteListState.lastNoteItem.noteId ? '/layout/list' : '/layout/list/home')) report('note')
  }

  async function chooseFooterEntry(menu: keyof typeof ROOTS): Promise<void> {
    noteTitleActive.value = false
    if (!(await leaveRecord()) || path().startsWith(ROOTS[menu])) return
    if (noteKindOf(noteListState.noteType)?.isClosedOnLeave) await clearNoteId()
    const report = watchNavSwitch()
    hideHosts()
    appStore.updateActiveMenu(menu)
    const target = menu === 'schedule' ? `${ROOTS.schedule}/${appStore.activeScheduleMenu}` : ROOTS.book
    if (await go(target)) report(menu === 'book' ? 'reading' : 'schedule')
  }

  /** Another view asks for a folder by its id. */
  async function switchFolder(wanted: string): Promise<void> {
    const id = wanted.trim()
    if (!id) return DoneMessage.warning('该文件夹无法打开')
    const folder = noteFolders.folderList.find(({ dirId, tempId }) => dirId.trim() === id || tempId.trim() === id)
    if (!folder) {
      shell.logger.warn('通过 switch-folder 打开文件夹失败，未找到目标文件夹', id)
      return DoneMessage.warning('该文件夹已被删除，无法打开')
    }
    if (!(await leaveRecord())) return
    await chooseFolder(folder)
    await nextTick()
    appEvent.emit('note-navigation-scroll-to-note', undefined, '', folderId(folder) || id)
  }

  function switchTabs(): void {
    appStore.updateActiveMenu('notes')
    check(LIST_TYPE.NOTES)
    updateListNoteType(0)
  }

  function clearSelection(): void {
    clearPageModel()
    check()
    restoreSection()
  }

  return {
    noteTitleActive,
    chooseEntry,
    chooseFolder,
    restoreSection,
    chooseNoteTitle,
    chooseFooterEntry,
    switchFolder,
    switchTabs,
    clearSelection,
  }
}

function hideHosts(): void {
  appEvent.emit('hide-mce')
  appEvent.emit('hide-mind')
}
