import { spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { join, resolve } from 'node:path'
import { KeyedQueue } from '../../../base/async.ts'
import type { CoreEvents } from '../../../base/core_events.ts'
import { updatePKGName } from '../../../base/env.ts'
import { errorMessage } from '../../../base/error_message.ts'
import type { InstallerNotice, PublishedPackage } from '../../../base/installer_download.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { appFolders } from '../../../base/node/app_folders.ts'
import { FileUtils } from '../../../base/node/file_utils.ts'
import { startInstaller } from '../../../base/node/start_installer.ts'
import { removeLeftover } from '../../../base/node/whole_file.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import { FileDownloadManager } from './file_download_manager.ts'

type Send = <K extends 'app_updater' | 'quit-app'>(event: K, data: CoreEvents[K]) => void

/** Fetches the installer of a newer version and starts it. Nothing runs that is not the published package. */
export class AppUpdater {
  private static instance?: AppUpdater

  static getInstance(): AppUpdater {
    return (this.instance ??= new AppUpdater())
  }

  private readonly send: Send
  private readonly downloads: FileDownloadManager
  /** The only file that is ever deleted, written or started here, whatever a page names. */
  private readonly filepath: string
  private onLineMd5 = ''
  /** Whatever checks, deletes or starts the package does so alone. */
  private readonly turns = new KeyedQueue()

  constructor(
    send: Send = (event, data) => ipcServer.send(event, data as never),
    downloads = FileDownloadManager.getInstance(),
    filepath = join(appFolders().cacheRoot, updatePKGName),
  ) {
    this.send = send
    this.downloads = downloads
    this.filepath = resolve(filepath)
  }

  /** A request that comes while the package is on its way follows that download. */
  async doUpdate(onLine: PublishedPackage): Promise<void> {
    this.onLineMd5 = md5Of(onLine)
    await this.inTurn(() => this.fetchMissing(onLine.packageUrl ?? ''))
  }

  downloadFile2(url: string): void {
    if (this.downloads.hasTask(this.filepath)) return
    this.downloads
      .addTask(this.filepath, url)
      .on('start', () => this.tell({ what: 'start' }))
      .on('progress', (data) => this.tell({ what: 'progress', data }))
      .on('error', (code) => this.tell({ what: 'error', data: code }))
      .on('success', () => void this.inTurn(() => this.checkDownloaded()))
  }

  cancelDown(): void {
    this.downloads.cancel()
  }

  /** Starts the package and ends the program, or says why it cannot. */
  async startUpdateZ(pkgPath: string, isWin: boolean, onLine?: PublishedPackage): Promise<void> {
    await this.inTurn(async () => {
      try {
        if (resolve(pkgPath) !== this.filepath) throw new Error('not the installer of this program')
        if (this.downloads.hasTask(this.filepath)) throw new Error('the installer is still being downloaded')
        if (!(await this.isPublished(md5Of(onLine) || this.onLineMd5))) throw new Error('not the published installer')
        await (isWin ? startInstaller(this.filepath) : openPackage(this.filepath))
        this.send('quit-app', undefined)
      } catch (error) {
        LOG_ERR('[app_updater] the installer cannot be started', error)
        this.tell({ what: 'install_error', data: errorMessage(error) })
      }
    })
  }

  private inTurn(task: () => Promise<void>): Promise<void> {
    return this.turns.run('package', task)
  }

  private async fetchMissing(url: string): Promise<void> {
    if (this.downloads.hasTask(this.filepath)) return
    try {
      if (FileUtils.existsSync(this.filepath)) {
        if (await this.isPublished(this.onLineMd5)) {
          LOG_INF('此时只需调用直接安装方法')
          return this.tell({ what: 'success' })
        }
        LOG_INF('删除本地安装包，重新下载')
        await removeLeftover(this.filepath)
      }
      this.downloadFile2(url)
    } catch (error) {
      LOG_ERR('[app_updater] the download cannot begin', error)
      this.tell({ what: 'error', data: -1 })
    }
  }

  private async checkDownloaded(): Promise<void> {
    try {
      if (await this.isPublished(this.onLineMd5)) return this.tell({ what: 'success' })
      LOG_ERR('[app_updater] the downloaded package is not the published one')
      await removeLeftover(this.filepath)
    } catch (error) {
      LOG_ERR('[app_updater] the downloaded package cannot be checked', error)
    }
    this.tell({ what: 'error', data: -1 })
  }

  private async isPublished(md5: string): Promise<boolean> {
    return md5 !== '' && (await FileUtils.readFileMd5(this.filepath)).toUpperCase() === md5
  }

  private tell(notice: InstallerNotice): void {
    this.send('app_updater', notice)
  }
}

const md5Of = (onLine?: PublishedPackage): string => String(onLine?.packageMd5 ?? '').toUpperCase()

async function openPackage(path: string): Promise<void> {
  const [code] = (await EventEmitter.once(spawn('open', [path], { stdio: 'ignore' }), 'exit')) as [number | null]
  if (code !== 0) throw new Error(`open ended with ${code}`)
}
