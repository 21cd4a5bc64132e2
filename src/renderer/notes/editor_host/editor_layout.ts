import { applyDefaultEditorStyle, applyEditorStyle, type EditorStyle } from '../state/editor_styles.ts'
import { isEditorReady, runEditorCommand, theEditor } from './editor_instance.ts'

const LATE_LAYOUT_MS = 120

/** For pages that scroll as a whole: the editor is as high as its text. */
export function setAutoHeightLayout(on: boolean, editorStyle: string): void {
  if (on) applyDefaultEditorStyle()
  theEditor()?.options.set('autoresize_editor_height', on)
  if (on) for (const command of ['JmqHideTools', 'JmqHideHelp']) runEditorCommand(command)
  else applyEditorStyle(editorStyle as EditorStyle)
  autoResizeEditor()
}

/** Pictures and styles settle after the text, so the height is measured three times. */
export function autoResizeEditor(): void {
  if (!isEditorReady()) return
  const resize = () => runEditorCommand('mceAutoResize')
  resize()
  requestAnimationFrame(resize)
  setTimeout(resize, LATE_LAYOUT_MS)
}
