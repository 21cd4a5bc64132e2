import { onScopeDispose } from 'vue'
import { ipcClient } from '../../../../base/ipc/ipc_client.ts'
import { pageStorage } from '../../../../base/page_storage.ts'
import storag from '../../../../base/utils/storage_utils.ts'
import { appStore } from '../../../shared/store/app_store.ts'

/** The core renews the cloud's tokens by itself; the page's own cloud calls take them from page storage. */
export function keepRefreshedTokens(): void {
  const subscriptions = [
    ipcClient.listen('accesstoken-update', (token) => pageStorage.setText('refresh_token', token)),
    ipcClient.listen('usertoken-update', (userToken) => {
      const user = storag.getUserInfo()
      if (!user) return
      pageStorage.setJson('userInfo', { ...user, detail: { ...user.detail, userToken } })
      appStore.getUser() // whoever changes the user's record later starts from this token
    }),
  ]
  onScopeDispose(() => {
    for (const end of subscriptions) end()
  })
}
