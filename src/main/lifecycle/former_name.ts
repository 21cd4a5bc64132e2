import { RenameUtils } from '../../base/node/rename_utils.ts'
import { logger } from '../../base/node/logger.ts'
import { type MainService, mainReady } from '../main_context.ts'

/** On macOS a bundle may still carry the program's former name; after its renaming the next start runs from the new one. */
export const formerName: MainService = {
  register() {
    mainReady
      .then((context) => RenameUtils.rename(() => context.quit()))
      .catch((error: unknown) => logger.error('[rename] the former name stays', error))
  },
}
