import { isMac } from '../../../base/env.ts'
import { editorIgnoreFocusCommands } from '../../editor/behaviour/commands.ts'
import { richEditorSchema } from '../../editor/profiles/schema.ts'
import { richEditorSetup } from './editor_setup.ts'

export { richEditorSchema }

const QUICK_MENU =
  'quickH1 quickH2 quickH3 quickP | quickBulletlist quickNumlist quickTask | quickAlign quickColor | ' +
  'quickInsertdatetime quickHorizontal quickImage quickRemoveFormat quickToggleFormatPainter  | ' +
  'quickCut quickCopy quickDelete'

/** Room for the status bar under the last line. */
const BOTTOM_PX = isMac ? 63 : 91

/** What the window's editor starts with. Plug-ins that are not built are left out by the editor itself. */
export const richEditorConfig = {
  language: 'zh_CN',
  height: 400,
  menubar: false,
  image_caption: true,
  theme: 'silver',
  enable_image_mult_layout: true,
  setup: richEditorSetup,
  plugins:
    'autoresize jmqsidebar jmqapi jmqquickmenu advlist image lists wordcount jmqtask quickbars visualblocks ' +
    'jmqcrossline jmqhelp formatpainter jmqarrow insertdatetime searchreplace jmqpaste autolink link jmqheading ' +
    'jmqmarkdown table jmqmeetingsummary jmqmeetingstyle jmqweeklyreport jmqmdrender',
  insertdatetime_timeformat: '[%Y-%m-%d : %H:%M:%S]',
  extra_ignore_focus_commands: editorIgnoreFocusCommands,
  automatic_uploads: false,
  add_unload_trigger: false,
  autosave_ask_before_unload: false,
  paste_merge_formats: false,
  paste_remove_styles_if_webkit: false,
  post_paste_markdown: true,
  fix_list_elements: true,
  fix_copy: 50000,
  advlist_bullet_styles: 'square',
  toolbar: false,
  contextmenu: false,
  statusbar: true,
  resize: false,
  quickmenu: QUICK_MENU,
  leftquickmenu: 'jmqheading',
  enable_drag_leftquickmenu: true,
  quickbars_insert_toolbar: true,
  quickbars_selection_toolbar: 'blocks | align | bold strikethrough italic underline | allColor ',
  quickbars_image_toolbar:
    'jmqimagerotate jmqimagecrop jmqimagereset jmqimageresizeauto jmqimageresizeproportionalc | ' +
    'alignleft aligncenter alignright',
  toolbar_mode: 'floating',
  resize_img_proportional: false,
  format_empty_lines: true,
  autoresize_bottom_margin: BOTTOM_PX,
  leftquickmenu_autoresize_top_threshold: BOTTOM_PX,
  todo_add_server: true,
  enable_orderlist_edit: true,
  ...richEditorSchema,
} as const
