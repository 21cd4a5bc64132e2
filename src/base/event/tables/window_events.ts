/** A window's frame: navigation, sidebar, columns and forms. */
export interface WindowEvents {
  'route-change': []
  'switch-tabs': [type: string | undefined, noteId: string, textNoteSource?: number]
  'switch-folder': [dirId: string]
  /** True while a certain note is being opened: the list must not open another one. */
  'change-switch': [isSwitching: boolean]
  'clear-current-folder': []
  'open-mentra-vidi-chat': []
  set_expandedkey: [dirId: string]
  'sidebar-resize-start': []
  'sidebar-resize-end': []
  'note-list-width-change': [width: number]
  update_card_width: []
  update_editarea_pointer_events: [isEnabled: boolean]
  personal_window_close: []
  /** Validates a field of the login form. */
  blurTest: [field: { data: string }]
}
