/** What both views of the update ask of the core, and what they make of its answers. */
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import type { DownloadedBytes, PublishedPackage } from '../../../base/installer_download.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { DoneMessage } from '../../shared/reset_message.ts'

const publishedPackage = (): PublishedPackage => ({ ...fieldsOf(pageStorage.getJson('onLineVer')) })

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
