/** The fixed vocabulary of the pages' menus, tool bars, filters and choices. Pages mark rows on copies of their own. */
export { type ExportFormat, EXPORT_FORMATS, RECORD_VIEW } from './export_formats.ts'
export { FEEDBACK_MODULES, FEEDBACK_TYPES, PRIVACY_CONFIG, TRANSFER_MODES } from './choices.ts'
export { MIND_SHORTCUTS, type Shortcut } from './mind_shortcuts.ts'
export { NOTE_DETAIL_TOOLBARS, type NoteTool } from './note_toolbars.ts'
export { NOTE_SORT_OPTIONS, NOTE_TYPE_FILTER } from './note_filters.ts'
export * from './pictures.ts'
export {
  CLOUD_SIDEBAR_ITEMS,
  type CloudSidebarItem,
  PERSONAL_CENTER_MENUS,
  type PersonalCenterMenu,
  personalCenterMenus,
  SIDEBAR_ALL,
  SIDEBAR_DEL,
  SIDEBAR_MENUS_NEW,
  type SidebarMenu,
  SYNC_MENUS,
} from './sidebars.ts'
