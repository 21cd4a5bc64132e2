import { logger } from '../../base/node/logger.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest } from '../messaging/page_messages.ts'
import { loginItem } from '../shell/login_item.ts'

/** Whether the program starts with the desktop. */
export const autorun: MainService = {
  register({ shell: { channels }, folders }) {
    const item = loginItem(folders.appData, 'Quillet-desktop')
    handlePageRequest(channels, 'autorun', async (_event, action) => {
      try {
        if (action === 'q') return await item.isSet()
        if (action === 'a') await item.set('墨笺笔记', [process.execPath, ...process.argv.slice(1, 2)])
        else if (action === 'd') await item.remove()
        else return false
        return true
      } catch (error) {
        logger.error('[autorun] the entry could not be changed', error)
        return false
      }
    })
  },
}
