import { onScopeDispose } from 'vue'
import { appEvent } from '../../../../base/event/app_event.ts'
import { resetRelationInfo } from '../../../notes/editor_host/double_view.ts'
import { isSameNoteIdentity, resetCheckedArr } from '../../../notes/state/note_list_state.ts'
import { SIDEBAR_MENUS_NEW } from '../../../shared/main_config/main.config.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { appStore } from '../../../shared/store/app_store.ts'
import { MAIN_MENUS, type MainMenu, type ScheduleMenu } from '../../../shared/store/route_memory.ts'

/** A view that is there sooner gets no veil: making one costs more time than opening a note may take. */
const VEIL_MS = 200

const SCHEDULE_VIEWS = SIDEBAR_MENUS_NEW.find(({ event }) => event === 'schedule')?.children ?? []

/** Keeps the sidebar's chosen entry in step with the view that is shown, however it was reached. */
export function useRouteGuard(onLeave: () => void): void {
  // The assistant is the first view where it is switched on; the start may have been redirected from there.
  const { name } = mainRouter.currentRoute.value
  if (appStore.activeMenu === 'mentra' && name !== 'mentra') followMenu(name)

  let veil: number | undefined
  const stopBefore = mainRouter.beforeEach((to, from) => {
    // the address of a new note changes once it has its cloud id
    if (to.fullPath !== from.fullPath && !isSameNoteIdentity(to.params['id'], from.params['id'])) onLeave()
    appEvent.emit('route-change')
    resetCheckedArr()
    resetRelationInfo()
    try {
      followMenu(to.name)
    } catch (error) {
      shell.logger.error('beforeEach error', error)
    }
    window.clearTimeout(veil)
    if (to.path !== from.path) veil = window.setTimeout(() => appStore.setLoading(true), VEIL_MS)
  })
  const endLoading = () => {
    window.clearTimeout(veil)
    appStore.setLoading(false)
  }
  const stopAfter = mainRouter.afterEach(endLoading)
  const stopErrors = mainRouter.onError(endLoading) // a view whose code could not be loaded
  onScopeDispose(() => {
    stopBefore()
    stopAfter()
    stopErrors()
    window.clearTimeout(veil)
  })
}

function followMenu(name: unknown): void {
  if (SCHEDULE_VIEWS.some(({ event }) => event === name)) {
    // The first of both starts a sync, and the core drops the other's.
    appStore.updateActiveScheduleMenu(name as ScheduleMenu)
    appStore.updateActiveMenu('schedule')
    appEvent.emit('clear-current-folder')
    return
  }
  const menu = MAIN_MENUS.find((one) => one === name && one !== 'notes') as MainMenu | undefined
  // Also when it stays the same: this starts the silent sync that sends flags, moves and deletions.
  appStore.updateActiveMenu(menu ?? 'notes')
  if (menu) appEvent.emit('clear-current-folder')
  // the note list that is being left may choose its folder once more
  if (menu === 'mentra') setTimeout(() => appEvent.emit('clear-current-folder'))
}
