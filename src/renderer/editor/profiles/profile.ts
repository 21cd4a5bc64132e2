import type { RawEditorOptions } from 'hugerte'
import type { EditorSchema } from './schema.ts'
import { pageTextEditorSchema, richEditorSchema } from './schema.ts'

/** In what the two builds differ. Everything else is one behaviour. */
export interface EditorProfile {
  readonly kind: 'rich' | 'pageText'
  readonly schema: EditorSchema
  readonly managerName: 'mceditorJmq' | 'mceditorFusionJmq'
  readonly hostName: 'MCEAPI' | 'MCEAPI_fusion'
  readonly hookName: 'JSHook' | 'JSHook_fusion'
  /** Items of ordered lists that become headings keep their number in the heading. */
  readonly numbersHeadings: boolean
}

export const RICH_PROFILE: EditorProfile = {
  kind: 'rich',
  schema: richEditorSchema,
  managerName: 'mceditorJmq',
  hostName: 'MCEAPI',
  hookName: 'JSHook',
  numbersHeadings: true,
}

export const PAGE_TEXT_PROFILE: EditorProfile = {
  kind: 'pageText',
  schema: pageTextEditorSchema,
  managerName: 'mceditorFusionJmq',
  hostName: 'MCEAPI_fusion',
  hookName: 'JSHook_fusion',
  numbersHeadings: false,
}

/** Options that hold unless a host sets them itself. */
export function defaultOptions(schema: EditorSchema, contentStyle: string): RawEditorOptions {
  return {
    ...schema,
    language: 'zh_CN',
    theme: 'silver',
    // Skin and content styles come with the pages' own style sheets, so nothing is loaded by address.
    skin: false,
    content_css: false,
    content_style: contentStyle,
    menubar: false,
    toolbar: false,
    contextmenu: false,
    promotion: false,
    branding: false,
    elementpath: false,
    resize: false,
    convert_urls: false,
    entity_encoding: 'raw',
    fix_list_elements: true,
    format_empty_lines: true,
    // An empty line is stored with its break, so that it keeps its height wherever the note is shown.
    pad_empty_with_br: true,
    text_patterns: false,
    resize_img_proportional: false,
    add_unload_trigger: false,
    automatic_uploads: false,
    fix_copy: 50000,
    enable_orderlist_edit: true,
    browser_spellcheck: true,
    // A note keeps nothing of a link but its address, so nothing else is asked for.
    link_title: false,
    link_target_list: false,
    // "example.com" is a page of the web wherever the note is read.
    link_assume_external_targets: 'http',
  }
}
