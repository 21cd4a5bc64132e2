/** The cloud ids that notes made here got since the core started. Pages may hold the old id for a long time. */
export const noteIdMap = new Map<string, string>()

/** The id under which a note is stored now. */
export function getRealId(noteId: string): string {
  return noteIdMap.get(noteId) || noteId
}

/**
 * First ids by the cloud's, of notes that could not be moved to it yet: another program holds the folder, or the cloud
 * does not say what it has. A pull would take them for new ones.
 */
export const unmovedNotes = new Map<string, string>()

/** Whether the cloud has never seen the note, folder or tag of this id. */
export const isLocalId = (id: string): boolean => id.toLowerCase().includes('local')
