/** The user's notes as the note picker lists them. */
import type { NoteFolder } from '../../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { compareNames } from '../../../shared/note_folders.ts'
import { decodeName } from '../../../../base/note_name.ts'
import { folderKey, noteKey, type SelectableFolder, type SelectableNote } from './note_selection.ts'
import type { PickerRow } from './picker_row.ts'

interface OfferedNote extends SelectableNote {
  readonly name: string
  readonly noteType: string
  readonly searched: string
}

interface OfferedFolder extends SelectableFolder {
  readonly name: string
}

interface NoteLibrary {
  /** The latest first. */
  readonly notes: readonly OfferedNote[]
  /** By name, the root folder apart. */
  readonly folders: readonly OfferedFolder[]
}

const ROOT = '0'
const ROOT_NAME = '默认'
const UNNAMED = '未命名文件夹'
const chineseOrder = new Intl.Collator('zh-CN')

/** Locked notes are not offered. A note whose folder is unknown brings one of its own. */
export function readNoteLibrary(records: readonly StoredNote[], folderRecords: readonly NoteFolder[]): NoteLibrary {
  const folders = new Map<string, OfferedFolder>()
  const ids = new Map([['', ROOT]])
  const live = folderRecords.filter(({ isDel }) => Number(isDel) !== 1)
  for (const { dirId, tempId } of live) {
    const aliases = [dirId, tempId].flatMap((id) => id?.trim() || [])
    for (const alias of aliases) ids.set(alias, aliases[0] ?? '')
  }
  const idOf = (id: string | undefined) => ids.get(id?.trim() ?? '') ?? id?.trim() ?? ROOT
  for (const { dirId, tempId, dirName, pid } of live) {
    const id = idOf(dirId || tempId)
    const parentId = idOf(pid)
    const name = decodeName(dirName).trim() || UNNAMED
    const aliases = [dirId, tempId].filter(Boolean)
    if (id !== ROOT) folders.set(id, { id, name, aliases, parentId: parentId === id ? ROOT : parentId })
  }
  const offered = records.filter(
    ({ isDel, appDel, isEncrypt }) => ![isDel, appDel, isEncrypt].some((one) => Number(one) === 1),
  )
  const timeOf = ({ updateTime, createTime }: StoredNote) => Number(updateTime || createTime || 0)
  const notes = offered
    .map((note) => ({ note, time: timeOf(note) }))
    .toSorted((a, b) => b.time - a.time || chineseOrder.compare(a.note.noteName ?? '', b.note.noteName ?? ''))
    .map(({ note: { noteId: id, noteName, dir, dirName, type } }) => {
      const folderId = idOf(dir)
      if (folderId !== ROOT && !folders.has(folderId))
        folders.set(folderId, {
          id: folderId,
          name: decodeName(dirName).trim() || UNNAMED,
          aliases: [],
          parentId: ROOT,
        })
      const name = decodeName(noteName).trim() || `笔记-${id}`
      return { id, name, folderId, noteType: String(type ?? '').trim(), searched: name.toLowerCase() }
    })
  return { notes, folders: [...folders.values()].toSorted((a, b) => compareNames(a.name, b.name)) }
}

export const folderName = ({ folders }: NoteLibrary, id: string): string =>
  id === ROOT ? ROOT_NAME : (folders.find((folder) => folder.id === id)?.name ?? `文件夹-${id}`)

/** The root folder, then the others with what lies in them. One that cannot be reached from the top stands there too. */
export function treeRows({ notes, folders }: NoteLibrary, expanded: ReadonlySet<string>): PickerRow[] {
  const notesIn = Map.groupBy(notes, ({ folderId }) => folderId)
  const known = new Set(folders.map(({ id }) => id))
  const foldersIn = Map.groupBy(folders, ({ parentId }) => (known.has(parentId) ? parentId : ROOT))
  const shown = new Set<string>()

  const rowsOf = (folder: { id: string; name: string }, level: number): PickerRow[] => {
    if (shown.has(folder.id)) return []
    shown.add(folder.id)
    const inside = folder.id === ROOT ? [] : (foldersIn.get(folder.id) ?? [])
    const own = notesIn.get(folder.id) ?? []
    const isExpanded = expanded.has(folder.id)
    const below = inside.flatMap((one) => rowsOf(one, level + 1))
    return [
      folderRow(folder, level, { expanded: isExpanded, hasChildren: inside.length + own.length > 0 }),
      ...(isExpanded ? [...below, ...own.map((note) => noteRow(note, level + 1))] : []),
    ]
  }
  const tops = [{ id: ROOT, name: ROOT_NAME }, ...(foldersIn.get(ROOT) ?? []), ...folders]
  return tops.flatMap((folder) => rowsOf(folder, 0))
}

/** The notes with the words in their names, each under its folder. */
export function foundRows(library: NoteLibrary, words: string): PickerRow[] {
  const found = Map.groupBy(
    library.notes.filter(({ searched }) => searched.includes(words)),
    ({ folderId }) => folderId,
  )
  return [{ id: ROOT, name: ROOT_NAME }, ...library.folders].flatMap((folder) => {
    const notes = found.get(folder.id)
    return notes ? [folderRow(folder, 0, { expanded: true }), ...notes.map((note) => noteRow(note, 1))] : []
  })
}

const folderRow = (
  { id, name }: { id: string; name: string },
  level: number,
  more: Pick<PickerRow, 'expanded' | 'hasChildren'>,
): PickerRow => ({ key: folderKey(id), kind: 'folder', id, name, level, ...more })

const noteRow = ({ id, name, noteType }: OfferedNote, level: number): PickerRow => ({
  key: noteKey(id),
  kind: 'note',
  id,
  name,
  level,
  icon: { type: 'note', name, sourceType: noteType },
})
