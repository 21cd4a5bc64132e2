import { hostEngines } from '../hosts.ts'
import * as facade from './editor_facade.ts'
import { currentNoteEditorStyle } from './note_style.ts'
import { buildRichNoteExtContent } from './note_things.ts'

/** Registers the editor with its host component in the window's frame. */
hostEngines.rich = {
  initRichEditor: (selector) => {
    facade.initRichEditor(selector).catch((error: unknown) => {
      shell.logger.error('[rich_note] the editor did not start', error)
    })
  },
  setEditorDesignMode: facade.setEditorDesignMode,
  showEditorOutline: facade.showEditorOutline,
  blurEditor: facade.blurEditor,
  focusEditor: facade.focusEditor,
  setEditorReadOnly: facade.setEditorReadOnly,
  hideSearchReplace: facade.hideSearchReplace,
  setAutoHeightLayout: facade.setAutoHeightLayout,
  scrollEditorToTop: facade.scrollEditorToTop,
  currentNoteEditorStyle,
  runEditorCommand: facade.runEditorCommand,
  applyAllEditorStyle: facade.applyAllEditorStyle,
  insertEditorImage: facade.insertEditorImage,
  buildRichNoteExtContent: async () => buildRichNoteExtContent(),
}
