import { reactive } from 'vue'
import { isRecord } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { changeListFilter, listFilter, type NoteListFilter } from './list_filter.ts'
import {
  initialMenu,
  initialScheduleMenu,
  type MainMenu,
  rememberMenu,
  rememberScheduleMenu,
  type ScheduleMenu,
} from './route_memory.ts'

export interface RoleSettings {
  showRole: boolean
  showTime: boolean
  textIndent: boolean
}

/** What the main window shows. Members marked as stored lie in page storage and are the same at the next start. */
export const viewState = reactive({
  get filterData(): NoteListFilter {
    return listFilter.value
  },
  viewShow: 0,
  /** Stored. */
  isSingle: (pageStorage.getText('isSingle') ?? 0) as string | number,
  /** Stored, and read back by `getRoleSettings`. */
  roleSettings: { showRole: true, showTime: true, textIndent: true } as RoleSettings,
  routerLoading: false,
  globalSearchKey: '',
  sidebarShow: 1,
  sidebarNoteList: 1,
  hideSidebar: 0,
  /** This one and the next are stored by `route_memory.ts`. */
  activeMenu: initialMenu() as MainMenu,
  activeScheduleMenu: initialScheduleMenu() as ScheduleMenu,
  activeBookMenu: 'book_offcie',
  /** Stored. */
  toxWordCount: ['', '1'].includes(pageStorage.getText('toxWordCount') ?? ''),
  /** Stored. */
  mixRecordShow: pageStorage.getText('mixRecordShow') === '1',
  isFullScreen: false,
  /** Her question is not on screen. */
  isAssistantWaiting: false,
})

export const viewActions = {
  updateListType: (type: number): void => changeListFilter({ type }),
  updateListOrder: (order: number): void => changeListFilter({ order }),
  updateListShow: (show: number): void => changeListFilter({ show }),
  updateListNoteType: (noteType: number): void => changeListFilter({ noteType }),
  updateViewShow(value: number): void {
    viewState.viewShow = value
  },
  updateIsSingle(value: string | number): void {
    viewState.isSingle = value
    pageStorage.setText('isSingle', String(value))
  },
  setLoading(value: boolean): void {
    viewState.routerLoading = value
  },
  getRoleSettings(): void {
    viewState.roleSettings = { ...viewState.roleSettings, ...stored('roleSettings') }
    pageStorage.setJson('roleSettings', viewState.roleSettings)
  },
  updateRoleSettings(settings: Partial<RoleSettings>): void {
    viewState.roleSettings = { ...viewState.roleSettings, ...settings }
    pageStorage.setJson('roleSettings', viewState.roleSettings)
  },
  updateGlobalSearchKey(text: string): void {
    viewState.globalSearchKey = text
  },
  updateSidebarShow(value: number): void {
    viewState.sidebarShow = value
  },
  updateSidebarNoteList(value: number): void {
    viewState.sidebarNoteList = value
  },
  updateHideSidebar(value: number): void {
    viewState.hideSidebar = value
  },
  /** Also tells the main process, which syncs what is on screen. */
  updateActiveMenu(menu: MainMenu): void {
    if (menu !== 'mentra') shell.send('set_sync', { event: menu === 'schedule' ? viewState.activeScheduleMenu : menu })
    viewState.activeMenu = menu
    rememberMenu(menu)
  },
  updateActiveScheduleMenu(menu: ScheduleMenu): void {
    shell.send('set_sync', { event: menu })
    viewState.activeScheduleMenu = menu
    rememberScheduleMenu(menu)
  },
  updateActiveBookMenu(menu: string): void {
    viewState.activeBookMenu = menu
  },
  updateWordCount(value: boolean): void {
    viewState.toxWordCount = value
    pageStorage.setText('toxWordCount', value ? '1' : '0')
  },
  updateMixRecordShow(value: boolean): void {
    viewState.mixRecordShow = value
    pageStorage.setText('mixRecordShow', value ? '1' : '0')
  },
  updateAssistantWaiting(value: boolean): void {
    viewState.isAssistantWaiting = value
  },
  updateFullScreen(value: boolean): void {
    viewState.isFullScreen = value
  },
}

function stored(key: string): Record<string, unknown> {
  const value = pageStorage.getJson(key)
  return isRecord(value) ? { ...value } : {}
}
