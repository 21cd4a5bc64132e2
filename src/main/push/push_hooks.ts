/** The one push client of the program: what it hears goes to the main window's page. */
import type { DAdozStatusRecord } from '../../base/page_records.ts'
import { handlePageRequest, sendToPage } from '../messaging/page_messages.ts'
import { DAdozClientManager, type PushMessage } from './push_client.ts'
import type { MainService } from '../main_context.ts'
import { getMainBrowserWindow } from '../windows/window.ts'

export const dadozClientManager = new DAdozClientManager({ dispatchMessage: dispatchDAdozMessageToMainWindow })

export const startDAdozClientForLogin = (userId: string): DAdozStatusRecord => dadozClientManager.start(userId)

export const stopDAdozClientForLogout = (reason = 'logout'): void => dadozClientManager.stop(reason)

function dispatchDAdozMessageToMainWindow(message: PushMessage): void {
  sendToPage(getMainBrowserWindow(), 'notify_main', { event: 'dadoz-message', data: message })
}

export const pushService: MainService = {
  register({ shell: { channels } }) {
    handlePageRequest(channels, 'dadoz:get-status', () => dadozClientManager.getStatus())
    handlePageRequest(channels, 'dadoz:reconnect', () => dadozClientManager.reconnect())
  },
  stop: () => stopDAdozClientForLogout('app before quit'),
}
