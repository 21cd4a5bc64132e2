/** Which notes and folders are chosen. A folder takes along what lies in it, now and later. */

export interface SelectableFolder {
  readonly id: string
  /** "0" at the top. */
  readonly parentId: string
  /** Every id by which the folder is known. */
  readonly aliases: readonly string[]
}

export interface SelectableNote {
  readonly id: string
  readonly folderId: string
}

/** "note:" or "folder:", and the id. */
type SelectionKey = string
type SelectionState = 'explicit' | 'inherited' | 'unchecked'
type NoteSelectionModel = ReturnType<typeof createNoteSelectionModel>

const ROOT = '0'
export const noteKey = (id: string): SelectionKey => `note:${id.trim()}`
export const folderKey = (id: string): SelectionKey => `folder:${id.trim() || ROOT}`

export function createNoteSelectionModel({
  folders,
  notes,
}: {
  readonly folders: readonly SelectableFolder[]
  readonly notes: readonly SelectableNote[]
}) {
  const ids = new Map(folders.flatMap(({ id, aliases }) => [id, ...aliases].map((alias) => [alias, id] as const)))
  const parents = new Map(folders.map(({ id, parentId }) => [id, ids.get(parentId) ?? parentId]))
  const folderOfNote = new Map(notes.map(({ id, folderId }) => [id, ids.get(folderId) ?? folderId]))
  const subfolders = Map.groupBy(folders, ({ id }) => parentOf(id) ?? '')
  const notesIn = Map.groupBy(notes, ({ id }) => folderOfNote.get(id) ?? '')

  /** The root is nobody's parent: choosing it takes only what lies directly in it. */
  function parentOf(id: string): string | undefined {
    const parent = parents.get(id)
    return parent === ROOT || parent === id ? undefined : parent
  }

  function normalizeSelectionKey(key: SelectionKey): SelectionKey {
    const [, kind, given = ''] = /^(note|folder):(.*)$/s.exec(key.trim()) ?? []
    const id = given.trim()
    if (kind === 'folder') return folderKey(ids.get(id) ?? id)
    return kind && id ? noteKey(id) : ''
  }

  /** The folders around it, from the inside. */
  function* foldersAround(key: SelectionKey): Generator<string> {
    const id = key.slice(key.indexOf(':') + 1)
    const seen = new Set<string>()
    let folder = key.startsWith('note:') ? folderOfNote.get(id) : parentOf(id)
    for (; folder !== undefined && !seen.has(folder); folder = parentOf(folder)) {
      seen.add(folder)
      yield folder
    }
  }

  function getSelectionState(key: SelectionKey, selection: ReadonlySet<SelectionKey>): SelectionState {
    const own = normalizeSelectionKey(key)
    if (!own) return 'unchecked'
    if (selection.has(own)) return 'explicit'
    for (const folder of foldersAround(own)) if (selection.has(folderKey(folder))) return 'inherited'
    return 'unchecked'
  }

  function getDescendantSelectionKeys(folderId: string): SelectionKey[] {
    const seen = new Set([folderId])
    const below = (id: string): SelectionKey[] => [
      ...(subfolders.get(id) ?? []).flatMap((folder) => {
        if (seen.has(folder.id)) return []
        seen.add(folder.id)
        return [folderKey(folder.id), ...below(folder.id)]
      }),
      ...(notesIn.get(id) ?? []).map((note) => noteKey(note.id)),
    ]
    return below(ids.get(folderId) ?? folderId)
  }

  return { normalizeSelectionKey, getSelectionState, getDescendantSelectionKeys }
}

export function toggleNoteSelection(
  model: NoteSelectionModel,
  { key, checked, selection }: { key: SelectionKey; checked: boolean; selection: ReadonlySet<SelectionKey> },
): ReadonlySet<SelectionKey> {
  const next = new Set([...selection].flatMap((one) => model.normalizeSelectionKey(one) || []))
  const own = model.normalizeSelectionKey(key)
  if (!own) return next
  if (!checked) next.delete(own)
  else if (model.getSelectionState(own, next) === 'unchecked') {
    next.add(own)
    const [, folderId] = /^folder:(.*)$/s.exec(own) ?? []
    // what lies in the folder comes with it
    for (const below of folderId ? model.getDescendantSelectionKeys(folderId) : []) next.delete(below)
  }
  return next
}
