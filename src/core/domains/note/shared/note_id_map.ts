/** The cloud ids that notes made here got since the core started. Pages may hold the old id for a long time. */
export const noteIdMap = new Map<string, string>()

/** The id under which a note is stored now. */
export function getRealId(noteId: string): string {
  return noteIdMap.get(noteId) || noteId
}

/** Whether the cloud has never seen the note, folder or tag of this id. */
export const isLocalId = (id: string): boolean => id.toLowerCase().includes('local')
