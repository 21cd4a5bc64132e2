/** The window's editor shows a text that a model has made of the recording. Nobody can write in it. */
import { appEvent } from '../../../base/event/app_event.ts'
import { takeEditorSnapshot, writeEditorContent } from '../editor_host/editor_content.ts'
import { blurEditor, hideEditorOutline, hideEditorToolsSafely, showStatusBar } from '../editor_host/editor_panels.ts'
import {
  beginRichEditorSession,
  endRichEditorSession,
  isRichEditorSessionActive,
  type RichEditorSession,
} from '../editor_host/rich_editor_session.ts'
import { setRecordAimapModeStyle } from '../editor_host/style_modes.ts'
import { editorHost } from '../hosts.ts'

let session: RichEditorSession | undefined
/** What was last written into the editor; nothing while a panel writes there. */
let shown: string | undefined

export function openRecordAiMapPreview(content: string): void {
  if (!isRichEditorSessionActive(session)) {
    session = beginRichEditorSession({ source: 'record-preview', ownerId: 'record-ai-map-preview' })
    shown = undefined
  }
  if (!editorHost.recordPreviewShown) {
    editorHost.recordPreviewShown = true
    hideEditorToolsSafely()
    appEvent.emit('show-mce')
    showStatusBar(false)
  }
  if (content !== shown) writeEditorContent(session, content)
  shown = content
  lockRecordAiMapPreview()
}

/** Empties the editor for a text that one of its panels is about to write. */
export function beginWritingIntoPreview(): void {
  openRecordAiMapPreview('')
  shown = undefined
}

/** The text that the panel has written; nothing when there is no word of it, or the editor is somebody else's by now. */
export function takeWrittenPreview(): string | undefined {
  const written = takeEditorSnapshot(session)
  if (!written?.text.trim()) return undefined
  shown = written.html
  return written.html
}

export function lockRecordAiMapPreview(): void {
  setRecordAimapModeStyle(true)
  blurEditor()
  hideEditorOutline()
}

export function closeRecordAiMapPreview(): void {
  if (!editorHost.recordPreviewShown) return
  editorHost.recordPreviewShown = false
  setRecordAimapModeStyle(false)
  // whoever has taken the editor meanwhile keeps it
  if (isRichEditorSessionActive(session)) {
    writeEditorContent(session, '')
    appEvent.emit('hide-mce')
    endRichEditorSession(session)
  }
  session = undefined
  shown = undefined
}
