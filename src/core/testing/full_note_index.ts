/*
 * Builds the search index straight from a list of notes and their files. The reconciler asks for a
 * note and gets it from the list, then for its text, which is decrypted from the `note_json` in
 * the note's folder; its results go into the database opened here, within one transaction.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { limitConcurrency } from '../../base/async.ts'
import type { NoteJson, StoredNote } from '../../base/model/note_model.ts'
import { decryptText } from '../../base/node/aes_codec.ts'
import { OpenModelNoteIndexDatabase } from '../open_model/note/search/database.ts'
import { OpenModelNoteIndexReconciler } from '../open_model/note/search/reconciler.ts'

/** Indexes the text notes of a data folder that no core has open; the core's queue would need minutes for thousands. */
export async function fillNoteIndex(dataFolder: string, notes: readonly StoredNote[]): Promise<void> {
  const database = OpenModelNoteIndexDatabase.open(dataFolder)
  const byId = new Map(notes.map((note) => [note.noteId, note]))
  const reconciler = new OpenModelNoteIndexReconciler(database, {
    getNote: (noteId) => Promise.resolve(byId.get(noteId)),
    async extract({ noteId }) {
      const stored = await decryptText(await readFile(join(dataFolder, noteId, 'note_json')))
      const { contentText = '' } = JSON.parse(stored) as NoteJson
      // The text is its own signature, so the signature differs exactly when the text does.
      return { status: 'ready', contentText, resourceSignature: contentText }
    },
  })
  // Opened before the first note and committed after the last, as the notes share this one
  // connection.
  database.exec('BEGIN')
  await limitConcurrency(notes, 32, ({ noteId }) =>
    reconciler.process({ noteId, kind: 'created', source: 'local-save' }),
  )
  database.exec('COMMIT')
  database.close()
}
