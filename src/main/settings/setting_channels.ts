/** The theme, whether a sync brings all attachments, and what outside tools may use. */
import { logger } from '../../base/node/logger.ts'
import { loadOpenModelConfig, saveOpenModelConfig } from '../../base/node/open_model_config.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest, onPageMessage } from '../messaging/page_messages.ts'
import { loadAutoloadInfo, loadThemeInfo, saveAutoloadInfo, saveThemeInfo } from './shell_settings.ts'

export const settingChannels: MainService = {
  async register({ shell: { channels, theme } }) {
    // before the first window, so that it opens in its colours
    await theme.setSource(await loadThemeInfo())
    handlePageRequest(channels, 'theme-get', loadThemeInfo)
    onPageMessage(channels, 'change-theme', (_event, choice) => {
      report('theme', Promise.all([theme.setSource(choice), saveThemeInfo(choice)]))
    })
    handlePageRequest(channels, 'autoload-get', loadAutoloadInfo)
    onPageMessage(channels, 'change-autoload', (_event, flag) => report('autoload', saveAutoloadInfo(flag)))
    handlePageRequest(channels, 'open-model-config-get', () => loadOpenModelConfig())
    handlePageRequest(channels, 'open-model-config-save', (_event, patch) => saveOpenModelConfig(patch))
  },
}

function report(what: string, work: Promise<unknown>): void {
  work.catch((error: unknown) => logger.error(`[settings] ${what} could not be saved`, error))
}
