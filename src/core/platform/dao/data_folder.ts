import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { NO_DATA_FOLDER } from '../../../base/error_message.ts'
import { flushFolder } from '../../../base/node/whole_file.ts'
import { UserContext } from '../runtime/user_context.ts'

/**
 * Fails while the user's data folder cannot be reached, as on a drive that was pulled out. Notes would look empty, and
 * a new folder in its place would take what is written and be hidden by the old one afterwards.
 */
export function needDataFolder(dataFolder = UserContext.getInstance().cachePath): void {
  // An asynchronous check would wait behind the writes that are under way.
  if (!existsSync(dataFolder)) throw new Error(NO_DATA_FOLDER)
}

/** Makes a folder below the data folder, but never that one. Its name survives a power cut, too. */
export async function makeFolderBelow(dataFolder: string, folder: string): Promise<void> {
  const made = await makeMissing(dataFolder, folder)
  if (made) await flushFolder(dirname(made))
}

/** False when the folder is there. Whoever makes it flushes the data folder together with what he writes. */
export const makeNewFolder = async (dataFolder: string, folder: string): Promise<boolean> =>
  (await makeMissing(dataFolder, folder)) !== undefined

function makeMissing(dataFolder: string, folder: string): Promise<string | undefined> {
  needDataFolder(dataFolder)
  return mkdir(folder, { recursive: true })
}
