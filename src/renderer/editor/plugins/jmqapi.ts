/*
 * Builds the object on `window` through which a host reads and steers the editor. A `pageText`
 * profile gets a single function at once; other kinds get the full set on `init`, when the title
 * field is created as well. Its getters read variables that the listeners below keep up to date
 * from editor events and commands.
 */
import { markdownToNote, noteToMarkdown } from '../model/markdown.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import { createTitleField } from '../behaviour/title.ts'
import { markSearched } from './found_words.ts'
import { setupThings } from './things.ts'
import type { EditorHook, NoteEditor } from '../types.ts'

/** Installs what the editor offers its host. Others may keep their own members on the same object. */
export function installHook(editor: NoteEditor, profile: EditorProfile): void {
  // Looks the hook up at each call, so the image lands on whatever object is there by then;
  // without one nothing happens.
  const setSelectImageDom = (image?: Element | null) => {
    const hook = window[profile.hookName]
    if (hook) hook.selectedImage = image ?? undefined
  }
  if (profile.kind === 'pageText') {
    window[profile.hookName] = Object.assign(window[profile.hookName] ?? {}, { setSelectImageDom })
    return
  }

  let noteId = ''
  let isChanged = false
  let isSearchOpen = false
  const things = setupThings(editor)
  editor.on('PreInit', () => {
    // Added on `PreInit`, so an id can already be set before the hook appears on `init`. Null
    // becomes an empty id.
    editor.addCommand('SetNoteId', (_ui, id: string) => void (noteId = id ?? ''))
  })
  editor.on('input change', () => void (isChanged = true))
  // Only content that opens a note clears the flag; other content set by code leaves it as it was.
  editor.on('SetContent', (event) => {
    if ((event as { isNoteInit?: boolean }).isNoteInit) isChanged = false
  })
  editor.on('ExecCommand', ({ command }) => {
    // Compared in lower case, so `ShowSearchReplace` counts too; other commands leave the state
    // alone.
    const name = command.toLowerCase()
    if (name === 'showsearchreplace' || name === 'hidesearchreplace') isSearchOpen = name === 'showsearchreplace'
  })
  editor.on('init', () => {
    const title = createTitleField(editor)
    const hook: Partial<EditorHook> = {
      getNoteId: () => noteId,
      getMceTitle: () => title.get(),
      getFinishedTitle: () => title.finished(),
      setMceTitle: (text) => title.set(text),
      getIsChanged: () => isChanged,
      setIsChanged: (changed) => void (isChanged = changed),
      getAllThing: () => things.all(),
      getContentMd: () => noteToMarkdown(editor.getContent()),
      // Expects URI-encoded text: `%23%20A` is read as `# A`, while a bare percent sign as in
      // `50%` makes the decoding throw.
      md2Html: (markdown) => markdownToNote(decodeURIComponent(markdown)),
      scrollTo: (y) => editor.getWin().scrollTo(0, y),
      searchReplace: (request) => markSearched(editor, request.type === 'search' ? request.keyword : ''),
      isSearchDialogExist: () => isSearchOpen,
      isHeadingSelected: () => editor.dom.getParent(editor.selection.getStart(), 'h1,h2,h3') !== null,
      setSelectImageDom,
    }
    window[profile.hookName] = Object.assign(window[profile.hookName] ?? {}, hook)
  })
}
