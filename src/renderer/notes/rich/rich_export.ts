import storag from '../../../base/utils/storage_utils.ts'
import { exportOpenNote } from '../actions/export_file.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { getEditorStyleSettings } from '../state/editor_styles.ts'

/** The picture export takes the user's two styles from the file `editorConfig`. */
export async function exportRichNote(format: string): Promise<void> {
  if (format === 'image') {
    const fields = { note_type: 'text_note', button_name: 'export_image' }
    reportNoteEvent('note_share_export_entry_click', fields, 'note_detail')
  }
  const styles = { official: getEditorStyleSettings('1'), elegant: getEditorStyleSettings('2') }
  shell.writeFileSync(
    shell.cacheJoin([shell.cachePath, 'data', storag.getUserId(), 'editorConfig']),
    JSON.stringify(styles),
  )
  await exportOpenNote(format)
}
