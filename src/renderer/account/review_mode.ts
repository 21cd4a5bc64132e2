import { isMas } from '../../base/env.ts'
import { pageStorage } from '../../base/page_storage.ts'
import { accountApi } from '../shared/clients/account_api.ts'
import { isCloudSuccess } from '../shared/clients/cloud_http_client.ts'

/** While the App Store reviews this version; the next form follows the answer. */
const REVIEWED_VERSION = '5.0.0.7'

/** Without a clear answer the program counts as being reviewed. */
export async function checkReview(): Promise<void> {
  let version: string | undefined
  try {
    const reply = await accountApi.getAuditConfig()
    version = isCloudSuccess(reply) ? reply.data.data[0]?.value : undefined
  } catch (error) {
    console.error('[review_mode] nobody knows whether this version is under review', error)
  }
  pageStorage.setText('audit_version', version === undefined || version === REVIEWED_VERSION ? '1' : '0')
}

/** As the last check has left it. */
export const isReviewMode = (): boolean => isMas && pageStorage.getText('audit_version') !== '0'
