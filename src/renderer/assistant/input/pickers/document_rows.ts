/** The office documents of the shelf as the document picker lists them. */
import { type BookRecord, FolderSourceFrom, type ListedBookFolder } from '../../../../base/model/book_model.ts'
import { decodeName } from '../../../../base/note_name.ts'
import type { PickerRow } from './picker_row.ts'

const ROOT = '0'
const ROOT_IDS = ['', '0', '1', '-1']

/** With words, a flat list of the documents with these in their names. */
export function documentRows(
  books: readonly BookRecord[],
  folders: readonly ListedBookFolder[],
  { words, expanded }: { words: string; expanded: ReadonlySet<string> },
): PickerRow[] {
  if (words) return books.filter(({ name }) => name.toLowerCase().includes(words)).map((book) => documentRow(book, 0))
  const own = folders.filter(({ sourceFrom }) => sourceFrom === FolderSourceFrom.Office)
  const ids = new Map(own.flatMap(({ localId, cloudId }) => [cloudId, localId].map((id) => [id, localId || cloudId])))
  const idOf = (given: string | undefined) => (ROOT_IDS.includes(given ?? '') ? ROOT : (ids.get(given ?? '') ?? given))
  const foldersIn = Map.groupBy(own, ({ parentLocalId, parentFolderId }) => idOf(parentLocalId || parentFolderId))
  const booksIn = Map.groupBy(books, ({ localDirId, parentFolderId }) => idOf(localDirId || parentFolderId))

  const inside = (id: string, level: number): PickerRow[] => {
    const below = (foldersIn.get(id) ?? []).flatMap(({ localId, cloudId, name }): PickerRow[] => {
      const folder = localId || cloudId
      const isExpanded = expanded.has(folder)
      const hasChildren = foldersIn.has(folder) || booksIn.has(folder)
      const label = decodeName(name) || '未命名文件夹'
      return [
        { key: `folder-${folder}`, kind: 'folder', id: folder, name: label, level, expanded: isExpanded, hasChildren },
        ...(isExpanded ? inside(folder, level + 1) : []),
      ]
    })
    return [...below, ...(booksIn.get(id) ?? []).map((book) => documentRow(book, level))]
  }
  return inside(ROOT, 0)
}

const documentRow = ({ localId: id, name, extension }: BookRecord, level: number): PickerRow => ({
  key: `doc-${id}`,
  kind: 'document',
  id,
  name,
  level,
  icon: { type: 'file', name: `.${extension}`, sourceType: extension },
})
