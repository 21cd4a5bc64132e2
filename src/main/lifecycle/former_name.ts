import { RenameUtils } from '../../base/node/rename_utils.ts'
import { logger } from '../../base/node/logger.ts'
import { type MainService, mainReady } from '../main_context.ts'

/** After an old macOS bundle was renamed, the program ends, since its files have moved. */
export const formerName: MainService = {
  register() {
    mainReady
      .then((context) => RenameUtils.rename(() => context.quit()))
      .catch((error: unknown) => logger.error('[rename] the former name stays', error))
  },
}
