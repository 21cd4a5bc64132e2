import { richEditorConfig } from './editor_config.ts'
import { startEditor } from './editor_instance.ts'
import { installRichEditorHostApi } from './host_api.ts'

/** Facade: the operations that pages call on the window's rich-text editor. */
export * from './editor_ai_panels.ts'
export * from './editor_content.ts'
export { editorId, isEditorReady, runEditorCommand } from './editor_instance.ts'
export * from './editor_layout.ts'
export { linkElementOf, setInnerLinkHandler } from './editor_links.ts'
export * from './editor_panels.ts'
export { setOcrRegions } from './editor_setup.ts'
export { applyAllEditorStyle } from './note_style.ts'

export async function initRichEditor(selector: string): Promise<void> {
  await startEditor(selector, richEditorConfig, installRichEditorHostApi)
}
