/** Tells the account whether its user can reach this computer from WeChat. */
import config from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { cloudClient } from '../../platform/http/core_http_client.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { trimText } from '../opencode/common/text_utils.ts'

export const saveWechatRemoteControlEnabled = (): Promise<boolean> => saveWechatRemoteControlStatus('1')
export const saveWechatRemoteControlDisabled = (): Promise<boolean> => saveWechatRemoteControlStatus('0')

/** Never fails; true when the account knows. */
async function saveWechatRemoteControlStatus(isEnabled: '0' | '1'): Promise<boolean> {
  const { userId } = UserContext.getInstance()
  if (!userId) {
    assistantLogger.warn('[opencode-config] skip wechat remote control sync: missing user session')
    return false
  }
  try {
    const form = { userId, isEnabled, appType: '1' }
    const { data } = await cloudClient.post(config.URL_USER.saveOrUpdateRemoteControl, form)
    if (Number(data.code) !== 200) throw new Error(`code ${String(data.code)}`)
    return true
  } catch (error) {
    const reason = trimText(errorMessage(error), 800)
    assistantLogger.warn(`[opencode-config] failed to sync wechat remote control status ${reason}`)
    return false
  }
}
