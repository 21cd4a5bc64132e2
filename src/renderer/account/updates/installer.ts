/** What both views of the update ask of the core, and what they make of its answers. */
import { onScopeDispose } from 'vue'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import type { DownloadedBytes, InstallerNotice, PublishedPackage } from '../../../base/installer_download.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { versionUtils } from '../../shared/version_utils.ts'

/**
 * Hears of the package as long as the component lives. A core that starts anew has forgotten its download, which
 * counts as a failure while `isDownloading`.
 */
export function followInstaller(listener: (notice: InstallerNotice) => void, isDownloading: () => boolean): void {
  onScopeDispose(ipcClient.listen('app_updater', listener))
  onScopeDispose(
    shell.on('bridge:changed', (_record, { port }) => {
      if (port !== undefined && isDownloading()) listener({ what: 'error', data: -1 })
    }),
  )
}

const publishedPackage = (): PublishedPackage => ({ ...fieldsOf(pageStorage.getJson('onLineVer')) })

/** After a failure the package's data are asked for anew: its address may have run out, or a newer one be there. */
export async function downloadInstallerAgain(): Promise<void> {
  await versionUtils.getLastedVer()
  downloadInstaller()
}

export function downloadInstaller(): void {
  ipcClient.send('app_updater', { onLine: publishedPackage(), filePath: shell.pkgPath })
}

export function cancelInstaller(): void {
  ipcClient.send('app_cancel', { pkgPath: shell.pkgPath })
}

/** Starts the downloaded package, which ends the program. False when there is none. */
export function startInstaller(): boolean {
  const { pkgPath, isWin } = shell
  if (shell.existsSync(pkgPath)) {
    ipcClient.send('app_install', { pkgPath, isWin, onLine: publishedPackage() })
    return true
  }
  DoneMessage.error('未检测到更新包，请先下载更新包再安装')
  return false
}

/** 0 as long as the size of the package is unknown. */
export const percentOf = ({ file_size, file_downloaded }: DownloadedBytes): number =>
  file_size ? Math.round((file_downloaded / file_size) * 100) : 0
