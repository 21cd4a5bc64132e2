/** down_filepath.json: where each file of the drive was last downloaded to. */
import { isRecord } from '../../base/is_record.ts'
import type { CloudId } from './cloud_apis.ts'

interface DownloadedFile {
  readonly fileId: CloudId
  readonly filepath: string
}

const fileOf = (userId: string) => shell.cacheJoin([shell.cachePath, 'data', userId, 'down_filepath.json'])

export function readDownloadedFiles(userId: string): DownloadedFile[] {
  const file = fileOf(userId)
  const text = shell.readFileSync(file)
  if (!text) return []
  try {
    return (JSON.parse(text) as DownloadedFile[]).filter((one) => isRecord(one) && typeof one.filepath === 'string')
  } catch (error) {
    shell.logger.error('[drive] the list of downloaded files is damaged and set aside', error)
    shell.renameSync(file, `${file}.damaged-${Date.now()}`)
    return []
  }
}

/** Takes out the entries of these files, and appends `added`. */
export function replaceDownloadedFiles(
  userId: string,
  ids: readonly CloudId[],
  added: readonly DownloadedFile[] = [],
): void {
  const gone = new Set(ids.map(String))
  const others = readDownloadedFiles(userId).filter(({ fileId }) => !gone.has(String(fileId)))
  try {
    shell.writeFileSync(fileOf(userId), JSON.stringify([...others, ...added]))
  } catch (error) {
    // the files themselves are there; only their marks in the list are old
    shell.logger.error('[drive] the list of downloaded files was not written', error)
  }
}

export const downloadedPath = (userId: string, id: CloudId | undefined): string | undefined =>
  readDownloadedFiles(userId).find(({ fileId }) => String(fileId) === String(id))?.filepath

/** Paths are recorded with "/", which the file manager of Windows does not understand. */
export function revealFile(path: string): void {
  const forWindows = path.replaceAll('://', ':/').replaceAll('/', '\\')
  shell.showItemInFolderKeepOpen(shell.isWin && !shell.isLinux ? forWindows : path).catch((error: unknown) => {
    shell.logger.error('[drive] the file could not be shown', error)
  })
}
