import { pageStorage } from '../../base/page_storage.ts'
import { compareVersion } from '../../base/utils/compare_versions.ts'
import { readInstalledVersion } from '../../base/utils/installed_version.ts'
import { type PublishedVersion, setting } from './clients/settings_api.ts'

interface InstalledVersion {
  ver?: string
  pro?: string
  channel?: string
  tag?: string
  type?: string
}

const UNKNOWN_VERSION = '5.0.0.7'

/** Compares the installed version with the newest one. */
export const versionUtils = {
  getVersion: async () => readInstalledVersion(shell),

  compareVersion,

  /** The latest published version; the installed one when the cloud does not tell. */
  async getLastedVer(): Promise<Partial<PublishedVersion> | InstalledVersion | string> {
    const installed = pageStorage.getJson('version') as InstalledVersion | undefined
    const { pro, channel, tag, ver, type } = installed ?? {}
    const reply = await setting.getProductInfoOther(pro, channel, tag, ver, type).catch(() => undefined) // logged there
    const latest = reply?.data.code === 200 && reply.data.data ? reply.data.data : (installed ?? UNKNOWN_VERSION)
    pageStorage.setJson('onLineVer', latest)
    return latest
  },

  /**
   * 3: an update is ready to be installed; 1: it must be fetched first; 0: there is none. Undefined without a version.
   */
  async launchCheck(): Promise<0 | 1 | 3 | undefined> {
    const version = await versionUtils.getVersion()
    if (version.code !== 0) return undefined
    const { ver } = JSON.parse(version.data) as InstalledVersion
    const latest = (await versionUtils.getLastedVer()) as Partial<PublishedVersion>
    if (versionUtils.compareVersion(ver, latest.packageMinVersion) < 0) {
      console.log('[version] too old to update', ver)
      return 0
    }
    if (versionUtils.compareVersion(ver, latest.packageVersion) >= 0) return 0
    console.log('[version] update due', latest.packageVersion)
    return (await isDownloaded(latest.packageMd5 ?? '')) ? 3 : 1
  },
}

/** A package that is not the published one is deleted, so that it is fetched anew. */
async function isDownloaded(md5: string): Promise<boolean> {
  const path = shell.pkgPath
  if (!shell.existsSync(path)) return false
  const found = await shell.readFileMd5(path)
  if (found.toUpperCase() === md5.toUpperCase()) return true
  console.log('[version] the downloaded package is not the published one')
  shell.unlinkSync(path)
  return false
}
