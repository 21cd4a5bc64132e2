import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { UserContext } from '../runtime/user_context.ts'

/**
 * Fails while the user's data folder cannot be reached, as on a drive that was pulled out. Notes would look empty, and
 * a new folder in its place would take what is written and be hidden by the old one afterwards.
 */
export function needDataFolder(dataFolder = UserContext.getInstance().cachePath): void {
  // An asynchronous check would wait behind the writes that are under way.
  if (!existsSync(dataFolder)) throw new Error('数据文件夹暂时无法访问')
}

/** Makes a folder below the data folder, but never that one. */
export async function makeFolderBelow(dataFolder: string, folder: string): Promise<void> {
  needDataFolder(dataFolder)
  await mkdir(folder, { recursive: true })
}
