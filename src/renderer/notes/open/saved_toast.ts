import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'

/** After a save that the user asked for; the class centres it over the note. */
export function showSavedToast(): void {
  const customClass = appStore.sidebarShow ? (appStore.hideSidebar ? '' : 'toast-default') : 'toast-secondscreen'
  DoneMessage.success({ message: '保存成功', customClass })
}
