/** The personal centre switches the assistant; every window hears of it, and the core ends what runs. */
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { loadMentraVidiFeatureConfig, saveMentraVidiFeatureConfig } from '../../base/node/mentra_vidi_feature_config.ts'
import type { MentraVidiFeatureConfig } from '../../base/page_records.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest, sendToPage } from '../messaging/page_messages.ts'
import type { Shell } from '../shell/shell.ts'

export const featureSwitch: MainService = {
  register({ shell }) {
    const { channels } = shell
    handlePageRequest(channels, 'mentra-vidi-feature-config-get-sync', () => loadMentraVidiFeatureConfig())
    handlePageRequest(channels, 'mentra-vidi-feature-config-get', () => loadMentraVidiFeatureConfig())
    handlePageRequest(channels, 'mentra-vidi-feature-config-save', async (_event, patch) => {
      const config = await saveMentraVidiFeatureConfig(patch)
      broadcastMentraVidiFeatureConfig(shell, config)
      if (!config.enabled) ipcClient.send('mentra_vidi_stop_runtime', { reason: 'feature-disabled' })
      return config
    })
  },
}

function broadcastMentraVidiFeatureConfig({ windows }: Shell, config: MentraVidiFeatureConfig): void {
  for (const window of windows) sendToPage(window, 'mentra-vidi-feature-config-changed', config)
}
