import type { NoteTool } from '../../shared/main_config/note_toolbars.ts'

/** An entry of a note's tool bar, with its present state. */
export type ToolbarItem = Omit<NoteTool, 'children'> & {
  readonly label?: string
  readonly active?: boolean
  readonly disabled?: boolean
  readonly children?: readonly ToolbarItem[]
}
