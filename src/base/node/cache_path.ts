import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { appFolders } from './app_folders.ts'
import { makePrivateFolder } from './private_folder.ts'

/** The per-machine folder of this process, once `getCachePath` has found it. */
export let cacheDir: string | undefined

/** The main process's way to the per-machine folder, which it creates with its `logs`. */
export function getCachePath(): string {
  cacheDir = appFolders().cacheRoot
  makePrivateFolder(cacheDir)
  mkdirSync(join(cacheDir, 'logs'), { recursive: true })
  return cacheDir
}
