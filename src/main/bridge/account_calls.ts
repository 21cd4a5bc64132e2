import { existsSync } from 'node:fs'
import { readdir, rm } from 'node:fs/promises'
import { networkInterfaces } from 'node:os'
import { join, parse } from 'node:path'
import { tryEach } from '../../base/async.ts'
import { getCachePath } from '../../base/node/cache_path.ts'
import { FileUtils } from '../../base/node/file_utils.ts'
import { logger } from '../../base/node/logger.ts'
import { encrypt } from '../../base/node/login_password.ts'
import { protectSecret, revealSecret } from '../../base/node/secrets.ts'
import { bareName } from '../../base/outside_names.ts'
import { loadInfo } from '../account/desktop_session.ts'
import { record, text, texts } from './arguments.ts'
import type { BridgeCalls } from './calls.ts'
import { bridgeConstants } from './constants.ts'
import { downloadFile } from './download.ts'
import type { BridgeServices } from './services.ts'

/** Secrets, the account's photo and received files. */
export function accountCalls(services: BridgeServices) {
  return {
    encrypt: (_page, password) => encrypt(text(password)),
    protect: (_page, secret) => protectSecret(getCachePath(), text(secret)),
    restore: (_page, stored) => texts(stored).map(restoreSecret),
    async sessionUser() {
      const session = await loadInfo()
      if (!session) return undefined
      const { userId, sn, secret, userToken, refreshToken } = session
      return { userId, sn, secret, userToken, refreshToken, unsavedTexts: await services.unsavedTexts(userId) }
    },
    networkInterfaces: () =>
      Object.fromEntries(Object.entries(networkInterfaces()).map(([name, addresses]) => [name, addresses ?? []])),

    async keepUserPhoto(_page, account) {
      const { loginMobile, userPhoto, isNew } = record(account)
      const mobile = bareName(loginMobile)
      FileUtils.saveUsersCacheFolder(mobile)
      const filepath = join(getCachePath(), 'users', mobile, 'header.png')
      if (!userPhoto || (isNew !== true && !FileUtils.emptySync(filepath))) return
      await downloadFile(services.fetch, { download_url: text(userPhoto), filepath })
    },
    async cleanCacheDocument(_page, userId, fileIds) {
      const folder = join(bridgeConstants(services).docuPath, bareName(userId))
      if (!existsSync(folder)) return
      const ids = texts(fileIds).filter(Boolean)
      const entries = await readdir(folder, { withFileTypes: true })
      const files = entries.filter((entry) => entry.isFile() && ids.some((id) => isFileOfItem(entry.name, id)))
      const kept = await tryEach(
        files,
        ({ name }) => rm(join(folder, name)),
        (_file, error) => logger.error('[page_bridge] a received file stays', error),
      )
      if (kept.length) throw new Error(`${kept.length} files could not be deleted`)
    },
  } satisfies BridgeCalls
}

/** A received file carries its item's id before its extension. */
const isFileOfItem = (name: string, fileId: string): boolean => parse(name).name.endsWith(`_${fileId}`)

/** What cannot be read any more is as good as never stored; the user signs in again. */
function restoreSecret(stored: string): string {
  try {
    return revealSecret(getCachePath(), stored)
  } catch (error) {
    logger.error('[page_bridge] a stored secret cannot be read', error)
    return ''
  }
}
