import { join } from 'node:path'
import { bareName, isNoteFolderName } from '../../../../base/outside_names.ts'

/** Folders in the user's data folder that are no notes; the stores there all have ".json" in their names. */
const RESERVED_NAMES: ReadonlySet<string> = new Set(['images', 'schedule_report', 'search'])

/** A note's folder, or undefined for an id that can name none: such a note does not exist. */
export function noteFolder(dataFolder: string, noteId: string): string | undefined {
  if (!isNoteFolderName(noteId, RESERVED_NAMES) || noteId.toLowerCase().includes('.json')) return undefined
  return join(dataFolder, noteId)
}

/** The folder of a note that is about to be written to. */
export function noteFolderToWrite(dataFolder: string, noteId: string): string {
  const folder = noteFolder(dataFolder, noteId)
  if (!folder) throw new Error(`not a note id: ${JSON.stringify(noteId)}`)
  return folder
}

/** A file among the note's resources. Fails for a name that would leave the folder. */
export const noteResource = (dataFolder: string, noteId: string, name: string): string =>
  join(noteFolderToWrite(dataFolder, noteId), 'res', bareName(name))
