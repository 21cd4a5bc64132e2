import type { UserRecord } from '../../../base/bridge_types.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { testMobileRules } from '../../../base/utils/validate.ts'
import { keepLoginAccount, readLoginAccount } from '../../account/login_account.ts'
import { type CloudReply, isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { userActions } from '../../shared/store/user_state.ts'

let changeCount = 0

/**
 * Stores what the cloud has of the user by now, and tells the main window. The record is read anew: its tokens may
 * have been refreshed since this window was opened.
 */
export function changeProfile(change: { userName?: string; userPhoto?: string; loginMobile?: string }): void {
  const stored = storag.getUserInfo()
  if (!stored) return
  changeCount += 1
  const record: UserRecord = { ...stored, detail: { ...stored.detail, ...change } }
  userActions.asyncUpdateUser(record)
  shell.send('notify_main', { event: 'update-info', data: { userInfo: JSON.stringify(record) } })
}

/** The next login is offered the new number, too; its password stays the same. */
export function changeMobile(loginMobile: string): void {
  const before = storag.getUserInfo()?.detail.loginMobile
  const last = readLoginAccount()
  if (last && last.username === before) keepLoginAccount({ ...last, username: loginMobile })
  changeProfile({ loginMobile })
}

/** Name, picture and number may have changed on another device. */
export async function syncProfile(): Promise<void> {
  userActions.getUser()
  const detail = storag.getUserInfo()?.detail
  if (!detail?.userId) return
  const countBefore = changeCount
  try {
    const reply = await api.getUserDetail(detail.userId)
    // an answer that was under way during a change would undo it
    if (!isCloudSuccess(reply) || !reply.data.data?.detail || changeCount !== countBefore) return
    const { userName, userPhoto, loginMobile } = reply.data.data.detail
    if (userName !== detail['userName'] || userPhoto !== detail.userPhoto) changeProfile({ userName, userPhoto })
    if (testMobileRules(loginMobile) && loginMobile !== detail.loginMobile) changeMobile(loginMobile)
  } catch (error) {
    shell.logger.warn('打开设置窗口同步用户信息失败', error)
  }
}

/** The cloud's answer, or nothing when the call itself has failed. */
export async function answerOf<T>(call: Promise<CloudReply<T>>): Promise<CloudReply<T>['data'] | undefined> {
  try {
    return (await call).data
  } catch (error) {
    shell.logger.warn('[personal_center] a cloud call failed', error)
    return undefined
  }
}
