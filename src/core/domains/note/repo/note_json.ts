import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { Constants, NOTE_TYPE } from '../../../../base/constants.ts'
import { isRecord } from '../../../../base/is_record.ts'
import type { NoteJson, RichAttachment } from '../../../../base/model/note_model.ts'
import { listOf } from '../../../../base/read_values.ts'
import { decryptBytes } from '../../../../base/node/aes_codec.ts'
import { noteFolderToWrite } from '../shared/note_paths.ts'

/** Other clients write the list of pictures too, or something else in its place. */
export const attachmentsIn = ({ attachments }: { readonly attachments?: unknown }): RichAttachment[] =>
  listOf(attachments).filter((one): one is RichAttachment => isRecord(one) && typeof one['objectName'] === 'string')

export function parseNoteJson(text: string): NoteJson {
  const stored = JSON.parse(text) as NoteJson
  return parseContentOf({ ...stored, ...('attachments' in stored && { attachments: attachmentsIn(stored) }) })
}

/** Other clients write the content of every kind but texts as JSON text. */
export function parseContentOf(note: NoteJson): NoteJson {
  const { type, content } = note
  return type !== NOTE_TYPE.RICH && typeof content === 'string' && content.trim()
    ? { ...note, content: JSON.parse(content) as unknown }
    : note
}

/** Texts cannot change, so only what stands beside them is copied. */
export function copyOfNote(note: NoteJson): NoteJson {
  const { html: _html, contentText: _text, ...rest } = note
  return { ...note, ...structuredClone(rest) }
}

/** For threads that may be held by a disk; in the core's own thread `NoteDao` reads. Fails when anything is amiss. */
export function readNoteJsonSync(dataFolder: string, noteId: string): NoteJson {
  const path = join(noteFolderToWrite(dataFolder, noteId), Constants.NOTE_JSON_FILENAME)
  return parseNoteJson(decryptBytes(readFileSync(path)).toString('utf8'))
}
