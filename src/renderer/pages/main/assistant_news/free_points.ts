/*
 * Asks the cloud at setup whether the user can still claim points, and exposes that offer with a
 * claim action. Failures of the check are only logged, while those of a claim show a notice.
 */
import { ref } from 'vue'
import { errorMessage } from '../../../../base/error_message.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { setting } from '../../../shared/clients/settings_api.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { appStore } from '../../../shared/store/app_store.ts'
import { mayOpenAssistant } from '../layout/assistant_entry.ts'

const CLAIM_FAILED = '领取失败，请稍后重试'

/** The points of a new user: offered once, and claimed when the user has read of them. */
export function useFreePoints() {
  /** Undefined until the cloud has said it. */
  const isOffered = ref<boolean>()
  const isClaiming = ref(false)
  const { userId } = appStore
  // Without a user or access to the assistant nothing is asked, and the offer is settled as false
  // at once instead of staying undefined.
  if (userId && mayOpenAssistant()) void check()
  else isOffered.value = false

  async function check(): Promise<void> {
    try {
      const { code, data } = fieldsOf((await setting.grantActivateStatus(userId)).data)
      // Number() also accepts a code sent as the string 200. The offer stands only if data is
      // exactly null; a missing field is undefined and gives false.
      isOffered.value = Number(code) === 200 && data === null
    } catch (error) {
      isOffered.value = false
      shell.logger.warn('[layout] the free points could not be checked', errorMessage(error))
    }
  }

  async function claim(): Promise<void> {
    // Withdrawn before the request, so the offer stays hidden even when the claim fails.
    isOffered.value = false
    if (isClaiming.value) return
    isClaiming.value = true
    try {
      const { code, message } = fieldsOf((await setting.chatTokenGrant(userId)).data)
      const reason = typeof message === 'string' ? message.trim() : ''
      if (Number(code) !== 200) DoneMessage.warning(reason || CLAIM_FAILED)
    } catch {
      DoneMessage.warning(CLAIM_FAILED)
    }
    isClaiming.value = false
  }

  return { isOffered, isClaiming, claim }
}
