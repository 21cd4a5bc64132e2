/*
 * Builds the context menu of one book from its transfer state, its source and whether a local file
 * is found. Opening, downloading and exporting are handled here, while the other entries call back
 * into the actions that the caller passes in.
 */
import type { MenuItem } from '../../../base/bridge_types.ts'
import { type BookRecord, BookStatus, FileMode } from '../../../base/model/book_model.ts'
import { localFileOf } from '../../shared/bookshelf/book_files.ts'
import { startBookDownload } from '../../shared/bookshelf/book_transfers.ts'
import { isOwnFile } from './book_state.ts'
import { openBook } from './open_book.ts'

interface BookMenuActions {
  readonly move: () => unknown
  readonly toggleFlag: () => unknown
  readonly rename: () => unknown
  readonly remove: () => unknown
}

export function bookMenu(book: BookRecord, isOffice: boolean, actions: BookMenuActions): MenuItem[] {
  const { mode, transferStatus } = book
  const isWaiting = mode === FileMode.Download && transferStatus === BookStatus.Wait && isOwnFile(book)
  // An upload counts as present before it has finished, since its file starts out on this machine.
  // localFileOf may still find nothing, and then neither opening nor exporting is offered.
  const isHere = transferStatus === BookStatus.Success || mode === FileMode.Upload
  const file = !isWaiting && isHere ? localFileOf(book) : undefined
  // Renaming and exporting are withheld while a transfer is ongoing.
  const mayEdit = isOwnFile(book) && transferStatus !== BookStatus.Ongoing
  return [
    ...(isWaiting ? [{ label: '下载', click: () => void startBookDownload(book) }] : []),
    ...(file ? [{ label: '打开', click: () => void openBook(book, file) }] : []),
    { label: '移动', click: actions.move },
    ...(isOffice ? [{ label: book.isTop === 1 ? '取消旗标' : '旗标', click: actions.toggleFlag }] : []),
    ...(mayEdit ? [{ label: '编辑', click: actions.rename }] : []),
    ...(mayEdit && file ? [{ label: '导出', click: () => exportBook(book, file) }] : []),
    { type: 'separator' as const },
    { label: '删除', click: actions.remove },
  ]
}

/** Saves a copy where the user wants it. */
function exportBook({ name, extension: type }: BookRecord, filepath: string): void {
  // The name 'a' with type 'docx' becomes 'a.docx'; a name that has a dot anywhere stays as it is.
  const noteName = name.includes('.') ? name : `${name}.${type}`
  shell.send('new_window', { name: 'export', isCopy: true, type, noteName, exportType: 0, isEditNote: false, filepath })
}
