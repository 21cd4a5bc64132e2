import { exportOpenNote } from '../actions/export_file.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'

export async function exportRichNote(format: string): Promise<void> {
  if (format === 'image') {
    const fields = { note_type: 'text_note', button_name: 'export_image' }
    reportNoteEvent('note_share_export_entry_click', fields, 'note_detail')
  }
  await exportOpenNote(format)
}
