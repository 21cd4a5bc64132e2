import type { MenuItem } from '../../../base/bridge_types.ts'
import { type BookRecord, BookStatus, FileMode } from '../../../base/model/book_model.ts'
import { localFileOf } from '../../shared/bookshelf/book_files.ts'
import { startBookDownload } from '../../shared/bookshelf/book_transfers.ts'
import { isPageBuilt } from '../../shared/built_pages.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { isOwnFile } from './book_state.ts'
import { openBook } from './open_book.ts'

export interface BookMenuActions {
  readonly move: () => unknown
  readonly toggleFlag: () => unknown
  readonly rename: () => unknown
  readonly remove: () => unknown
}

export function bookMenu(book: BookRecord, isOffice: boolean, actions: BookMenuActions): MenuItem[] {
  const { mode, transferStatus } = book
  const isWaiting = mode === FileMode.Download && transferStatus === BookStatus.Wait && isOwnFile(book)
  const isHere = transferStatus === BookStatus.Success || mode === FileMode.Upload
  const file = !isWaiting && isHere ? localFileOf(book) : undefined
  const mayEdit = isOwnFile(book) && transferStatus !== BookStatus.Ongoing
  return [
    ...(isWaiting ? [{ label: '下载', click: () => void startBookDownload(book) }] : []),
    ...(file ? [{ label: '打开', click: () => void openBook(book, file) }] : []),
    { label: '移动', click: actions.move },
    ...(isOffice ? [{ label: book.isTop === 1 ? '取消旗标' : '旗标', click: actions.toggleFlag }] : []),
    ...(mayEdit ? [{ label: '编辑', click: actions.rename }] : []),
    ...(mayEdit && file ? [{ label: '导出', click: () => void exportBook(book, file) }] : []),
    { type: 'separator' as const },
    { label: '删除', click: actions.remove },
  ]
}

/** Saves a copy where the user wants it. */
async function exportBook({ name, extension: type }: BookRecord, filepath: string): Promise<void> {
  const noteName = name.includes('.') ? name : `${name}.${type}`
  if (isPageBuilt('export')) {
    const request = { isCopy: true, type, noteName, exportType: 0, isEditNote: false, filepath }
    return shell.send('new_window', { name: 'export', ...request })
  }
  const { filePath } = await shell.saveDialogSync({ title: noteName, defaultPath: noteName })
  if (!filePath) return undefined
  await shell.copyFile(filepath, filePath).then(
    () => DoneMessage.success('导出成功'),
    (error: unknown) => {
      shell.logger.error('[bookshelf] the copy was not saved', error)
      DoneMessage.error('导出失败')
    },
  )
}
