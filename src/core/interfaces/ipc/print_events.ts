import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import type { PrintAnswer } from '../../../base/note_export/print_jobs.ts'
import { once } from '../../../base/once.ts'
import { removePrintedPages } from '../../domains/note/export/printed_pages/page_template.ts'

/** What the main process and its pages have drawn for an export; the pages hear of it as of any other export. */
export const registerPrintEvents = once(() => {
  void removePrintedPages()
  const relay = ({ event, filepath: filename, noteId, msg, missingPictures, missingTexts }: PrintAnswer) => {
    if (event === 'success')
      ipcServer.send('export_progress', { what: event, data: { filename, noteId, missingPictures, missingTexts } })
    else ipcServer.send('export_progress', { what: event, data: { filename, noteId, msg: msg ?? '' } })
  }
  ipcServer.on('print_to_pdf', relay).on('print_to_jpg', relay).on('print_to_md', relay)
})
