import { logger } from '../../base/node/logger.ts'
import { handlePageRequest, onPageMessage } from '../messaging/page_messages.ts'
import { proxySettings } from './proxy.ts'
import type { MainService } from '../main_context.ts'

/** The settings page's ways to the proxy. */
export const proxyChannels: MainService = {
  register({ shell: { channels } }) {
    handlePageRequest(channels, 'set_proxy', async (_event, info) => {
      await proxySettings.saveProxy(info)
      return true as const
    })
    handlePageRequest(channels, 'test_proxy', (_event, info) => proxySettings.testProxy(info))
    handlePageRequest(channels, 'restore_test_proxy', (_event, id) => proxySettings.restoreProxyAfterTest(id))
    onPageMessage(channels, 'remove_proxy', () => {
      logger.info('客户端代理清除')
      proxySettings.deleteProxy().catch((error: unknown) => logger.error('客户端代理清除失败', error))
    })
  },
}
