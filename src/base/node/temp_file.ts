import { readdirSync, rmSync, rmdirSync } from 'node:fs'
import { join } from 'node:path'
import { Constants } from '../constants.ts'
import { bareName } from '../outside_names.ts'
import { FileUtils } from './file_utils.ts'
import { writeLog } from './log.ts'

/** Writes a text that is about to be uploaded and returns its path; empty when that failed. */
export async function genContentJson(root: string, text: string, userId: string): Promise<string> {
  try {
    const path = join(root, 'data', bareName(userId), TEMP_FILE)
    await FileUtils.writeFileSync(path, text)
    return path
  } catch (error) {
    logFailure('genContentJson', error)
    return ''
  }
}

/** Removes that file again. Its folder may be the user's own data folder: it goes only when nothing else is in it. */
export function removeContentJson(root: string, userId: string): boolean {
  try {
    const folder = join(root, 'data', bareName(userId))
    rmSync(join(folder, TEMP_FILE), { force: true })
    if (FileUtils.existsFolderSync(folder) && readdirSync(folder).length === 0) rmdirSync(folder)
    return true
  } catch (error) {
    logFailure('removeContentJson', error)
    return false
  }
}

/** Stores a note's AI summary, keyed by module. */
export async function saveNoteAIGC(noteId: string, summary: object, root: string): Promise<boolean> {
  try {
    const path = join(root, bareName(noteId), Constants.AIGC_JSON_FILENAME)
    await FileUtils.writeFileSync(path, JSON.stringify(summary))
    return true
  } catch (error) {
    logFailure('saveNoteAIGC', error)
    return false
  }
}

const TEMP_FILE = 'tempFile.json'

function logFailure(operation: string, error: unknown): void {
  writeLog('default', 'error', `[temp_file] ${operation} failed ${String(error)}`)
}
