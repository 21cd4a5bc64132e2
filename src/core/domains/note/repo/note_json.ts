import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { Constants, NOTE_TYPE } from '../../../../base/constants.ts'
import type { NoteJson } from '../../../../base/model/note_model.ts'
import { decryptBytes } from '../../../../base/node/aes_codec.ts'
import { noteFolderToWrite } from '../shared/note_paths.ts'

export function parseNoteJson(text: string): NoteJson {
  const note = JSON.parse(text) as NoteJson
  const { type, content } = note
  return type !== NOTE_TYPE.RICH && typeof content === 'string' && content.trim()
    ? { ...note, content: JSON.parse(content) as unknown }
    : note
}

/** For threads that may be held by a disk; in the core's own thread `NoteDao` reads. Fails when anything is amiss. */
export function readNoteJsonSync(dataFolder: string, noteId: string): NoteJson {
  const path = join(noteFolderToWrite(dataFolder, noteId), Constants.NOTE_JSON_FILENAME)
  return parseNoteJson(decryptBytes(readFileSync(path)).toString('utf8'))
}
