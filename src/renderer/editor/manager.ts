import type { Editor } from 'hugerte'
import type { NoteEditorManager } from './types.ts'
import { defaultOptions, PAGE_TEXT_PROFILE, RICH_PROFILE } from './profiles/profile.ts'
import type { EditorProfile } from './profiles/profile.ts'

const managers = new Map<EditorProfile, Promise<NoteEditorManager>>()

/** The manager of the main window's rich-note editor; the same one at every call. */
export function loadRichEditor(): Promise<NoteEditorManager> {
  return load(RICH_PROFILE)
}

/** The manager of the editor of page texts. It shares nothing with the rich one, so either may remove its editors. */
export function loadPageTextEditor(): Promise<NoteEditorManager> {
  return load(PAGE_TEXT_PROFILE)
}

function load(profile: EditorProfile): Promise<NoteEditorManager> {
  let manager = managers.get(profile)
  if (!manager) {
    manager = create(profile)
    managers.set(profile, manager)
    // A chunk that did not arrive may arrive at the next try.
    manager.catch(() => managers.delete(profile))
  }
  return manager
}

async function create(profile: EditorProfile): Promise<NoteEditorManager> {
  const [{ createEditorManager }, { contentStyle }, { extendManager, setupEditor }, { addPlugins }, { textPacks }] =
    await Promise.all([
      import('virtual:editor-core'),
      import('./frame/content_style.ts'),
      import('./behaviour/setup.ts'),
      import('./plugins/index.ts'),
      import('./languages/packs.ts'),
    ])
  const manager = createEditorManager()
  for (const [language, texts] of Object.entries(textPacks(profile.kind))) manager.addI18n(language, texts)
  extendManager(manager)
  addPlugins(manager, profile)
  manager.overrideDefaults(defaultOptions(profile.schema, contentStyle))
  manager.on('SetupEditor', ({ editor }) => {
    keepKnownPlugins(editor, manager)
    setupEditor(editor, profile)
  })
  window[profile.managerName] = manager
  return manager
}

/** A plug-in that this build does not have must not keep the editor from starting. */
function keepKnownPlugins(editor: Editor, manager: NoteEditorManager) {
  const names: string[] = editor.options.get('plugins')
  const known = names.filter((name) => manager.PluginManager.get(name))
  if (known.length === names.length) return
  const missing = names.filter((name) => !known.includes(name))
  console.info(`[editor] started without the plug-ins ${missing.join(', ')}`)
  editor.options.set('plugins', known)
}
