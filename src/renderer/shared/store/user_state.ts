import { reactive } from 'vue'
import type { UserRecord } from '../../../base/bridge_types.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { accountApi } from '../clients/account_api.ts'
import { type CloudReply, isCloudSuccess } from '../clients/cloud_http_client.ts'
import { setting } from '../clients/settings_api.ts'

export const userState = reactive({
  userInfo: (storag.getUserInfo() ?? {}) as Partial<UserRecord>,
  userId: storag.getUserId(),
  /** Answers to feedback that the user has not opened. */
  unReadCount: 0,
  /** The account's cloud space. */
  totalStorageInfo: {} as Record<string, unknown>,
  usedStorageInfo: {} as Record<string, unknown>,
})

export const userActions = {
  getUser(): void {
    userState.userInfo = storag.getUserInfo() ?? {}
    userState.userId = storag.getUserId()
  },
  updateUser(record: Partial<UserRecord>): void {
    userState.userInfo = record
  },
  removeUser(): void {
    userState.userInfo = {}
    userState.userId = ''
  },
  setUserId(userId: string): void {
    userState.userId = userId
  },
  setUnReadCount(count: number): void {
    userState.unReadCount = count
  },
  setTotalStorageInfo(info: Record<string, unknown>): void {
    userState.totalStorageInfo = info
  },
  setUsedStorageInfo(info: Record<string, unknown>): void {
    userState.usedStorageInfo = info
  },

  asyncGetUser(): void {
    userActions.getUser()
  },
  asyncUpdateUser(record: UserRecord): void {
    pageStorage.setJson('userInfo', record)
    userActions.updateUser(record)
    userActions.setUserId(record.detail.userId)
  },
  asyncRemoveUser(): void {
    pageStorage.remove('userInfo')
    userActions.removeUser()
  },

  /** Logs in to the reading service too. It fails quietly: books say so themselves when they are opened. */
  async saveReaderUserInfo(phone: string): Promise<void> {
    try {
      const found = await accountApi.getUserId(phone)
      if (!isReaderSuccess(found)) return
      const login = await accountApi.readerLogin(phone, String(found.data.data?.['userId']))
      if (isReaderSuccess(login)) pageStorage.setJson('reader_user_info', login.data.data)
    } catch (error) {
      console.error('[user_state] the reading service refuses the login', error)
    }
  },

  async getUnReadCount(): Promise<void> {
    await tryCall('未读反馈', accountApi.userFeedbackUnread(userState.userId), (count) =>
      userActions.setUnReadCount(count),
    )
  },
  async getStorage(): Promise<void> {
    await Promise.all([userActions.getUsedStorage(), userActions.getTotalStorage()])
  },
  async getUsedStorage(): Promise<void> {
    const call = setting.getUserStorageCapacityV2(userState.userId)
    await tryCall('获取存储容量失败', call, (info) => userActions.setUsedStorageInfo(info))
  },
  async getTotalStorage(): Promise<void> {
    const call = setting.getEffectiveByUserId(userState.userId)
    await tryCall('获取全部容量失败', call, (info) => userActions.setTotalStorageInfo(info))
  },
}

/** Keeps what a good answer carries; anything else is logged and leaves the state as it is. */
async function tryCall<T>(failure: string, call: Promise<CloudReply<T>>, keep: (data: T) => void): Promise<void> {
  try {
    const reply = await call
    if (isCloudSuccess(reply)) keep(reply.data.data)
    else console.error(`[user_state] ${failure}`, reply.data)
  } catch (error) {
    console.error(`[user_state] ${failure}`, error)
  }
}

const isReaderSuccess = (reply: { status: number; data: { returnCode: string } }): boolean =>
  reply.status === 200 && reply.data.returnCode === '0000'
