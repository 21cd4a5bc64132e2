import type { CoreAnswer } from '../../../base/core_routes.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'

/** After a save that the user asked for; the class centres it over the note. */
export function showSaveResult({ code, msg }: CoreAnswer<unknown>): void {
  if (code !== 200) return DoneMessage.error(msg || '保存失败')
  const customClass = appStore.sidebarShow ? (appStore.hideSidebar ? '' : 'toast-default') : 'toast-secondscreen'
  DoneMessage.success({ message: '保存成功', customClass })
}
