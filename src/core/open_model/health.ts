import { getConfigPath, getDisabledMessage } from '../../base/node/open_model_config.ts'
import {
  OPEN_MODEL_SYNC_PATH,
  type OpenModelHealth,
  type OpenModelRoute,
  openModelLabel,
} from '../../base/open_model_routes.ts'
import type { OpenModelFeature } from '../../base/page_records.ts'
import { isOpenToCaller } from './caller.ts'

type CapabilityDetails = OpenModelHealth['capabilityDetails']

export const SYNC_CAPABILITY = { path: OPEN_MODEL_SYNC_PATH, description: '触发已启用模块的全量同步' }

export const capabilitiesOf = (routes: Readonly<Record<string, OpenModelRoute>>): CapabilityDetails =>
  Object.entries(routes).map(([path, { description }]) => ({ path, description }))

/** `whenDisabled` is what still answers while the feature is off. */
export function featureHealth(
  feature: OpenModelFeature,
  capabilityDetails: CapabilityDetails,
  whenDisabled: CapabilityDetails = [],
): OpenModelHealth {
  const service = openModelLabel(feature)
  if (isOpenToCaller(feature)) return { enabled: true, status: 'ok', service, capabilityDetails }
  const help = { message: getDisabledMessage(feature, service), configPath: getConfigPath() }
  return { enabled: false, status: 'disabled', service, capabilityDetails: whenDisabled, ...help }
}
