import { mkdirSync } from 'node:fs'
import { copyFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, join } from 'node:path'
import { removeLeftover, renameWhenFree, whileBusy } from '../../base/node/whole_file.ts'
import type { Session } from './cdp.ts'
import type { FilePicker } from './file_dialogs.ts'

interface DownloadOptions {
  /** Where files arrive. */
  readonly folder: string
  readonly pickFiles: FilePicker
  readonly mayDownload: (frame: string) => Promise<boolean>
  readonly onLost: (name: string, error: unknown) => void
}

/**
 * Follows the files that pages give the user to save. They arrive under a name of the browser's own while the user
 * chooses the place, and go there when both are done.
 */
export async function watchDownloads(browser: Session, options: DownloadOptions): Promise<void> {
  const { folder, pickFiles, mayDownload, onLost } = options
  const arrivals = new Map<string, PromiseWithResolvers<boolean>>()
  const save = async (frame: string, guid: string, name: string) => {
    const arrived = join(folder, guid)
    try {
      const defaultPath = join(homedir(), basename(name))
      const request = { kind: 'save', isMultiple: false, title: '保存文件', defaultPath } as const
      const [target] = (await mayDownload(frame)) ? await pickFiles(request) : []
      if (!target) browser.tell('Browser.cancelDownload', { guid })
      else if (await arrivals.get(guid)?.promise) await move(arrived, target)
      else throw new Error(`${name} did not arrive whole`)
    } finally {
      arrivals.delete(guid)
      await removeLeftover(arrived)
    }
  }
  // what an earlier run did not finish
  await removeLeftover(folder)
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  browser.on('Browser.downloadWillBegin', ({ frameId, guid, suggestedFilename: name }) => {
    arrivals.set(guid, Promise.withResolvers<boolean>())
    save(frameId, guid, name).catch((error: unknown) => onLost(name, error))
  })
  browser.on('Browser.downloadProgress', ({ guid, state }) => {
    if (state !== 'inProgress') arrivals.get(guid)?.resolve(state === 'completed')
  })
  const behaviour = { behavior: 'allowAndName', downloadPath: folder, eventsEnabled: true } as const
  await browser.send('Browser.setDownloadBehavior', behaviour)
}

async function move(from: string, to: string): Promise<void> {
  try {
    await renameWhenFree(from, to)
  } catch {
    await whileBusy(() => copyFile(from, to)) // another disk
  }
}
