/** What pages ask about the user's files. Asked directly, each would hold the page until its disk answers. */

export interface LocalFile {
  readonly path: string
  readonly size: number
}

/** Those of the paths that are files. */
export async function findFiles(paths: readonly string[]): Promise<LocalFile[]> {
  const wanted = paths.filter(Boolean)
  const statuses = await shell.fileStatuses(wanted)
  return wanted.flatMap((path, place) => {
    const { kind, size = 0 } = statuses[place] ?? {}
    return kind === 'file' ? [{ path, size }] : []
  })
}

export const isFileHere = async (path: string): Promise<boolean> => (await findFiles([path])).length > 0

/** Without the dot, and in small letters: cameras and scanners write IMG_0001.JPG and SCAN.PDF. */
export const extensionOf = (path: string): string => shell.extname(path).slice(1).toLowerCase()

/** Fails when there is no such file. */
export async function fileSize(path: string): Promise<number> {
  const [file] = await findFiles([path])
  if (!file) throw new Error('the file is gone')
  return file.size
}
