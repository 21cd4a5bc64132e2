import { mkdirSync, rmSync } from 'node:fs'
import { copyFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, join } from 'node:path'
import { renameWhenFree, whileBusy } from '../../base/node/whole_file.ts'
import type { Session } from './cdp.ts'
import type { FilePicker } from './file_dialogs.ts'

/**
 * Files that pages give the user to save. They arrive under a name of the browser's own while the user chooses the
 * place, and go there when both are done.
 */
export class Downloads {
  private readonly folder: string
  private readonly pickFiles: FilePicker
  private readonly mayDownload: (frame: string) => Promise<boolean>
  private readonly onLost: (name: string, error: unknown) => void
  private readonly arrivals = new Map<string, PromiseWithResolvers<boolean>>()

  constructor(
    folder: string,
    pickFiles: FilePicker,
    mayDownload: (frame: string) => Promise<boolean>,
    onLost: (name: string, error: unknown) => void,
  ) {
    this.folder = folder
    this.pickFiles = pickFiles
    this.mayDownload = mayDownload
    this.onLost = onLost
  }

  async watch(browser: Session): Promise<void> {
    // what an earlier run did not finish
    rmSync(this.folder, { recursive: true, force: true })
    mkdirSync(this.folder, { recursive: true, mode: 0o700 })
    browser.on('Browser.downloadWillBegin', ({ frameId, guid, suggestedFilename }) => {
      this.arrivals.set(guid, Promise.withResolvers<boolean>())
      this.save(browser, frameId, guid, suggestedFilename).catch((error: unknown) =>
        this.onLost(suggestedFilename, error),
      )
    })
    browser.on('Browser.downloadProgress', ({ guid, state }) => {
      if (state !== 'inProgress') this.arrivals.get(guid)?.resolve(state === 'completed')
    })
    await browser.send('Browser.setDownloadBehavior', {
      behavior: 'allowAndName',
      downloadPath: this.folder,
      eventsEnabled: true,
    })
  }

  private async save(browser: Session, frame: string, guid: string, name: string): Promise<void> {
    const arrived = join(this.folder, guid)
    try {
      const defaultPath = join(homedir(), basename(name))
      const request = { kind: 'save', isMultiple: false, title: '保存文件', defaultPath } as const
      const [target] = (await this.mayDownload(frame)) ? await this.pickFiles(request) : []
      if (!target) browser.tell('Browser.cancelDownload', { guid })
      else if (await this.arrivals.get(guid)?.promise) await move(arrived, target)
      else throw new Error(`${name} did not arrive whole`)
    } finally {
      this.arrivals.delete(guid)
      rmSync(arrived, { force: true })
    }
  }
}

async function move(from: string, to: string): Promise<void> {
  try {
    await renameWhenFree(from, to)
  } catch {
    await whileBusy(() => copyFile(from, to)) // another disk
  }
}
