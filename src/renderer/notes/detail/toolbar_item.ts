import { computed } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { type ByNoteType, ofNoteType } from '../../../base/note_types.ts'
import { RECORD_VIEW } from '../../shared/main_config/export_formats.ts'
import { NOTE_DETAIL_TOOLBARS, type NoteTool } from '../../shared/main_config/note_toolbars.ts'
import { noteListState } from '../state/list_values.ts'

/** An entry of a note's tool bar, with its present state. */
export type ToolbarItem = Omit<NoteTool, 'children'> & {
  readonly label?: string
  readonly active?: boolean
  readonly disabled?: boolean
  readonly children?: readonly ToolbarItem[]
}

const TOOLS: ByNoteType<readonly ToolbarItem[]> = {
  ...NOTE_DETAIL_TOOLBARS,
  [NOTE_TYPE.RECORD]: NOTE_DETAIL_TOOLBARS[NOTE_TYPE.RECORD][RECORD_VIEW.RECORDING],
}

/** The tools of the open note's kind. */
export const detailToolbar = computed(() => ofNoteType(TOOLS, noteListState.noteType) ?? [])
