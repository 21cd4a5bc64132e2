import rendererConfig from '../../../base/config.ts'
import { cloudStamp, signCloudFields } from '../../../base/utils/cloud_signature.ts'
import { stringifyQuery } from '../../../base/utils/query_text.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { firstText } from '../history_store/loose_values.ts'

/** Who connects: the signed-in user, and the serial number of this computer's login. */
export interface MentraWsIdentity {
  readonly userId: string
  readonly sn: string
}

export const getMentraWsIdentity = (): MentraWsIdentity => ({
  userId: firstText(storag.getUserId()),
  sn: firstText(storag.getUserInfo()?.detail?.sn),
})

/** The gateway's address, signed like a call of the cloud. */
export function buildMentraWsUrl({ userId, sn }: MentraWsIdentity): string {
  const { APP_KEY, APP_SECRET } = rendererConfig.APP
  const fields = signCloudFields('post', { ...cloudStamp(), appKey: APP_KEY, userId, sn }, APP_SECRET)
  return `${rendererConfig.URL_MENTRA_CHAT.wsMessages}?${stringifyQuery(fields)}`
}
