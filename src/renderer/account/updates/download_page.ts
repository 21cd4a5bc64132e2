import config from '../../../base/config.ts'
import { isHar, isUpdaterOff } from '../../../base/env.ts'

/** The maker's page with every installer. */
export const DOWNLOAD_PAGE = config.AI_CONFIG.DOWNLOAD_URL

/** Where the program does not update itself it only leads to that page. */
export const updatesByWebsite = isHar || isUpdaterOff

export function openDownloadPage(): void {
  shell.openExternal(DOWNLOAD_PAGE)
}
