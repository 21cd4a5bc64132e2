import type { RawEditorOptions } from 'hugerte'
import { FUSION_INDENT_PX } from '../../../note_format/page_text/page_text_options.ts'
import { fusionEditorIgnoreFocusCommands } from '../../editor/behaviour/commands.ts'
import type { DeviceType } from '../../editor/types.ts'
import type { CssVariables } from '../devices/text_measures.ts'
import { type RendererExtraConfig, RenderType } from '../types.ts'

export interface FusionEditorOptions {
  readonly renderType: RenderType
  readonly selector: string
  readonly scrollEleSelector: string
  readonly siderbar_selector: string
  readonly statusbar_selector: string
  readonly properties: CssVariables
  readonly useZoom: boolean
  readonly config: Pick<RendererExtraConfig, 'directionality' | 'language' | 'disableDarkMode'> & {
    readonly defaultZoomScalePercent: number | undefined
  }
}

const DESKTOP_PLUGINS =
  'autoresize jmqsidebar jmqapi jmqquickmenu advlist image lists wordcount jmqtask quickbars visualblocks ' +
  'jmqcrossline jmqhelp formatpainter jmqarrow insertdatetime searchreplace jmqpaste jmqmarkdown table jmqheading'
const MOBILE_PLUGINS =
  'autoresize jmqapi image lists wordcount jmqtask jmqcrossline formatpainter jmqarrow searchreplace visualblocks ' +
  'jmqpaste jmqmarkdown jmqmeetingsummary'
const QUICK_MENU =
  'quickH1 quickH2 quickH3 quickP | quickBulletlist quickNumlist quickTask | quickImage quickAlign quickColor | ' +
  'quickInsertdatetime quickHorizontal quickRemoveFormat quickToggleFormatPainter | quickCut quickCopy quickDelete'

export function deviceTypeOf(renderType: RenderType): DeviceType {
  if (renderType === RenderType.WebShare) return 'web'
  return renderType === RenderType.MobileRender ? 'mobile' : 'electron'
}

/** What differs from the defaults of the page-text build, which bring its schema. */
export function editorSettings(options: FusionEditorOptions): RawEditorOptions {
  const isMobile = deviceTypeOf(options.renderType) === 'mobile'
  return {
    selector: options.selector,
    language: options.config.language,
    directionality: options.config.directionality,
    indentation: `${FUSION_INDENT_PX}px`,
    indent_use_margin: false,
    height: 400,
    min_height: 1,
    autoresize_editor_height: true,
    autoresize_bottom_margin: 0,
    statusbar: true,
    statusbar_selector: options.statusbar_selector,
    siderbar_selector: options.siderbar_selector,
    scroll_ele_selector: options.scrollEleSelector,
    body_class: 'fusion fusion-text',
    version_type: 'oversea',
    image_caption: true,
    paste_data_images: false,
    block_unsupported_drop: false,
    paste_merge_formats: false,
    paste_remove_styles_if_webkit: false,
    images_upload_url: 'd',
    autosave_ask_before_unload: false,
    plugins: isMobile ? MOBILE_PLUGINS : DESKTOP_PLUGINS,
    insertdatetime_timeformat: '[%Y-%m-%d : %H:%M:%S]',
    advlist_bullet_styles: 'square',
    quickmenu: QUICK_MENU,
    leftquickmenu: isMobile ? '' : 'jmqheading',
    // page text has no tables
    quickbars_insert_toolbar: 'quickimage',
    quickbars_selection_toolbar: 'blocks | indent outdent | bold strikethrough italic underline',
    quickbars_image_toolbar: 'jmqimagerotate jmqimageresizeauto jmqimageresizeproportionalc',
    toolbar_mode: 'floating',
    object_resizing: true,
    enable_image_mult_layout: false,
    todo_add_server: false,
    extra_ignore_focus_commands: fusionEditorIgnoreFocusCommands,
  }
}
