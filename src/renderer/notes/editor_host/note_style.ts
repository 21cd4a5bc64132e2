import type { EditorStyleMap } from '../../../base/editor_style.ts'
import { isRecord } from '../../../base/is_record.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import type { ThingRecord } from '../../editor/types.ts'
import { openNote } from '../open/detail_views.ts'
import { applyEditorStyle, type EditorStyle, getEditorStyle } from '../state/editor_styles.ts'
import { noteListState } from '../state/list_values.ts'
import { runEditorCommand } from './editor_instance.ts'
import { linkedText } from './linked_text.ts'

/** What a text note keeps beside its text. Unknown members belong to other clients and are kept. */
interface ExtContent {
  mceStyle?: EditorStyle
  things?: Record<string, ThingRecord>
  [more: string]: unknown
}

/** Extended content as an object; an unreadable one counts as empty, and must not keep a note from opening. */
export function readExtContent(value: unknown): ExtContent {
  try {
    const parsed: unknown = typeof value === 'string' ? JSON.parse(value || '{}') : value
    return isRecord(parsed) ? { ...parsed } : {}
  } catch {
    shell.logger.error('[rich_note] unreadable extContent', noteListState.noteId)
    return {}
  }
}

/** The text note in the editor: the open one, or the one that stands beside the open note. */
export const shownTextDetail = (): NoteJson | undefined =>
  linkedText.relationInfo ? linkedText.relationRichDetail : noteListState.currentNoteDetail

/** "1" official, "2" elegant. */
export function currentNoteEditorStyle(): EditorStyle {
  const { mceStyle } = readExtContent(shownTextDetail()?.extContent)
  const style = openNote.noteStyleOverride || String(mceStyle ?? '')
  return style === '1' || style === '2' ? style : getEditorStyle()
}

export function applyNoteStyle(style: EditorStyle): void {
  applyEditorStyle(style)
  openNote.noteStyleOverride = style
}

/** Shows the note's own style in place of one that was chosen here. */
export function showStoredStyle(): void {
  openNote.noteStyleOverride = ''
  applyNoteStyle(currentNoteEditorStyle())
}

export const applyAllEditorStyle = (styles: Partial<EditorStyleMap>): void =>
  runEditorCommand('JmqSetAllEditorStyle', styles)
