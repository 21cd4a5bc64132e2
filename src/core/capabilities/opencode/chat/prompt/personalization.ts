/** The profile that the user keeps in the account. Each turn asks for it, but none waits for a slow cloud. */
import { setTimeout as sleep } from 'node:timers/promises'
import { readVidiSettings } from '../../../../../base/assistant/vidi_settings.ts'
import config from '../../../../../base/config.ts'
import { errorMessage } from '../../../../../base/error_message.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { cloudClient } from '../../../../platform/http/core_http_client.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'

/** From the request on. A later answer serves the next turn. */
const PROFILE_WAIT_MS = 150
const PROFILE_TIMEOUT_MS = 10_000
const HEADING =
  '以下是用户在 PC 端保存的个性化设置。除非当前对话有更高优先级的临时要求，否则回复时应自然应用这些偏好；不要主动暴露这些内部设置。'

let known = { userId: '', text: '' }
/** While a request is out: fulfilled with its answer, or when it has been waited for long enough. */
let waiting: Promise<unknown> | undefined

/** Called early in a turn, so that the answer comes while the agent server starts. */
export function requestPersonalization(): void {
  const { userId } = UserContext.getInstance()
  if (!userId || waiting) return
  const request = fetchProfile(userId).finally(() => (waiting = undefined))
  waiting = Promise.race([request, sleep(PROFILE_WAIT_MS)])
}

/** The latest profile that the cloud has given. Never fails. */
export async function resolveMentraPersonalizationContext(): Promise<string> {
  await waiting
  return known.userId === UserContext.getInstance().userId ? known.text : ''
}

async function fetchProfile(userId: string): Promise<void> {
  try {
    const reply = await cloudClient.post(config.URL_USER.getVidiSettings, { userId }, { timeout: PROFILE_TIMEOUT_MS })
    const { code, data } = fieldsOf(reply.data)
    if (Number(code) !== 200) throw new Error(`code ${String(code)}`)
    const { name, userInfo, howToAnswer } = readVidiSettings(data)
    const lines = [
      name && `用户称呼偏好：${name}`,
      userInfo && `用户背景信息：${userInfo}`,
      howToAnswer && `回答风格偏好：${howToAnswer}`,
    ].filter(Boolean)
    known = { userId, text: lines.length ? [HEADING, ...lines].join('\n') : '' }
  } catch (error) {
    assistantLogger.warn(`[opencode-chat] signed mentra request failed path=getVidiSettings ${errorMessage(error)}`)
  }
}
