import { NOTE_TYPE } from '../../../base/constants.ts'

interface NoteKind {
  /** The part of the route that shows such a note. */
  readonly route: string
  /** Its name in usage reports. */
  readonly noteType: string
}

/** By `NOTE_TYPE`. */
export const NOTE_KINDS: Readonly<Record<string, NoteKind>> = {
  [NOTE_TYPE.COMPLEX]: { route: 'complex', noteType: 'write_note' },
  [NOTE_TYPE.RECORD]: { route: 'record', noteType: 'record_note' },
  [NOTE_TYPE.RICH]: { route: 'rich', noteType: 'text_note' },
  [NOTE_TYPE.MIXTURE]: { route: 'mixture', noteType: 'merge_note' },
  [NOTE_TYPE.MIND]: { route: 'mind', noteType: 'mind_map_note' },
}

/** Nothing for a kind that this program does not know. */
export const noteKindOf = (type: unknown): NoteKind | undefined => NOTE_KINDS[String(Number(type))]

/** The fields with which opening and creating a note are reported. */
export function noteOpenEventFields(type: unknown): Record<string, string> | undefined {
  const kind = noteKindOf(type)
  if (!kind) return undefined
  return { note_type: kind.noteType, source_page: 'note_list_page', target_page: `${kind.noteType}_page` }
}

export function reportNoteEvent(event: string, fields?: Record<string, string>, module = 'note_home'): void {
  globalThis.VexoCollector?.onEvent(event, fields, module)
}
