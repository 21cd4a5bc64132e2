import type { Editor } from 'hugerte'
import { setupOutsidePlaces } from '../menus/outside_places.ts'
import { setupToolbars } from '../menus/toolbars.ts'
import { extendRegistry } from '../menus/ui_registry.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor, NoteEditorManager } from '../types.ts'
import { setupAutoresize } from './autoresize.ts'
import { formatPainterPlugin } from './formatpainter.ts'
import { arrowPlugin } from './jmqarrow.ts'
import { crossLinePlugin } from './jmqcrossline.ts'
import { headingPlugin } from './jmqheading.ts'
import { helpPlugin } from './jmqhelp.ts'
import { markdownRenderPlugin } from './jmqmdrender.ts'
import { meetingStylePlugin } from './jmqmeetingstyle.ts'
import { meetingSummaryPlugin } from './jmqmeetingsummary.ts'
import { quickMenuPlugin } from './jmqquickmenu.ts'
import { sidebarPlugin } from './jmqsidebar.ts'
import { taskPlugin } from './jmqtask.ts'
import { weeklyReportPlugin } from './jmqweeklyreport.ts'
import { searchPlugin } from './searchreplace.ts'
import { thingsOf } from './things.ts'
import { wordCountPlugin } from './wordcount.ts'

/** Adds this system's plug-ins to a build; the host's configuration says which of them an editor loads. */
export function addPlugins(manager: NoteEditorManager, profile: EditorProfile): void {
  const plugins: Readonly<Record<string, (editor: NoteEditor) => unknown>> = {
    // What every editor has anyway; the names are there for hosts and for parts of the core that ask for them.
    lists: () => undefined,
    jmqapi: () => undefined,
    jmqpaste: () => undefined,
    jmqmarkdown: () => undefined,
    autoresize: setupAutoresize,
    wordcount: wordCountPlugin,
    formatpainter: formatPainterPlugin,
    jmqarrow: arrowPlugin,
    jmqcrossline: crossLinePlugin,
    jmqheading: headingPlugin,
    jmqhelp: (editor) => helpPlugin(editor, profile),
    jmqmdrender: markdownRenderPlugin,
    jmqmeetingstyle: meetingStylePlugin,
    jmqmeetingsummary: (editor) => meetingSummaryPlugin(editor, profile),
    jmqweeklyreport: (editor) => weeklyReportPlugin(editor, profile),
    jmqquickmenu: (editor) => quickMenuPlugin(editor, profile),
    jmqsidebar: (editor) => sidebarPlugin(editor, profile),
    searchreplace: searchPlugin,
    jmqtask: (editor) => taskPlugin(editor, profile, thingsOf(editor)),
  }
  for (const [name, plugin] of Object.entries(plugins))
    manager.PluginManager.add(name, (editor: Editor) => plugin(editor as NoteEditor) ?? {})
}

/** What the plug-ins find when they start. */
export function preparePlugins(editor: NoteEditor, profile: EditorProfile): void {
  extendRegistry(editor)
  setupToolbars(editor, profile)
  setupOutsidePlaces(editor)
  // While another window has the focus, nothing floats over the note.
  const hideFloats = () => {
    editor.execCommand('hide-jmq-leftquick-menu')
    editor.dispatch('contexttoolbar-hide')
  }
  editor.addCommand('JmqEnterMiniMode', hideFloats)
  editor.addCommand('JmqLeaveMiniMode', () => editor.nodeChanged())
  editor.addCommand('hideContextTip', hideFloats)
}
