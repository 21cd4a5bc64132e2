/** The assistant's switch as the core sees it: the file lies in the cache root that this core was told. */
import {
  isMentraDistributionBlocked,
  loadMentraVidiFeatureConfig,
} from '../../../../base/node/mentra_vidi_feature_config.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'

export const isMentraVidiDistributionBlockedRuntime = isMentraDistributionBlocked

export const isMentraVidiFeatureEnabled = (user = UserContext.getInstance()): boolean =>
  loadMentraVidiFeatureConfig(user.cachePath).enabled && !user.isSignedOut()
