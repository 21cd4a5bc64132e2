import { markdownToNote, noteToMarkdown } from '../model/markdown.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import { createTitleField } from '../behaviour/title.ts'
import type { EditorHook, NoteEditor, ThingRecord } from '../types.ts'
import { STORED_CLASS } from '../../../base/stored_html.ts'

/** The core's search, as far as it is used here. */
interface SearchPlugin {
  find(text: string, matchCase?: boolean, wholeWord?: boolean): number
  done(keepSelection?: boolean): void
}

/** Installs what the editor offers its host. Others may keep their own members on the same object. */
export function installHook(editor: NoteEditor, profile: EditorProfile): void {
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
    editor.addCommand('SetNoteId', (_ui, id: string) => void (noteId = id ?? ''))
  })
  editor.on('input change', () => void (isChanged = true))
  editor.on('SetContent', (event) => {
    if ((event as { isNoteInit?: boolean }).isNoteInit) isChanged = false
  })
  editor.on('ExecCommand', ({ command }) => {
    const name = command.toLowerCase()
    if (name === 'showsearchreplace' || name === 'hidesearchreplace') isSearchOpen = name === 'showsearchreplace'
  })
  editor.on('init', () => {
    const title = createTitleField(editor)
    const hook: Partial<EditorHook> = {
      getNoteId: () => noteId,
      getMceTitle: () => title.get(),
      setMceTitle: (text) => title.set(text),
      getIsChanged: () => isChanged,
      setIsChanged: (changed) => void (isChanged = changed),
      getAllThing: things,
      getContentMd: () => noteToMarkdown(editor.getContent()),
      md2Html: (markdown) => markdownToNote(decodeURIComponent(markdown)),
      scrollTo: (y) => editor.getWin().scrollTo(0, y),
      searchReplace: (request) => {
        const search = editor.plugins['searchreplace'] as SearchPlugin | undefined
        search?.done(false)
        if (request.type === 'search' && request.keyword) search?.find(request.keyword)
      },
      isSearchDialogExist: () => isSearchOpen,
      isHeadingSelected: () => editor.dom.getParent(editor.selection.getStart(), 'h1,h2,h3') !== null,
      setSelectImageDom,
    }
    window[profile.hookName] = Object.assign(window[profile.hookName] ?? {}, hook)
  })
}

/** The to-dos that task items show; answers those of the note with their present words and ticks. */
function setupThings(editor: NoteEditor): () => string {
  let cache: Record<string, ThingRecord> = {}
  const itemsOf = (id: string) => editor.getBody().querySelectorAll(`li[data-thing-id="${CSS.escape(id)}"]`)
  editor.on('PreInit', () => {
    editor.addCommand('SetThingCacheData', (_ui, things?: Record<string, ThingRecord>) => void (cache = { ...things }))
    editor.addCommand('updateSingleThing', (_ui, thing: ThingRecord) => {
      cache[thing.id] = { ...cache[thing.id], ...thing }
      for (const item of itemsOf(thing.id)) {
        if (thing.delFlag) item.removeAttribute('data-thing-id')
        else if (thing.doneFlag !== undefined) item.classList.toggle(STORED_CLASS.DONE, Boolean(thing.doneFlag))
      }
      if (thing.delFlag) delete cache[thing.id]
    })
  })
  return () => {
    const found: Record<string, ThingRecord & { type: string }> = {}
    for (const item of editor.getBody().querySelectorAll('li[data-thing-id]')) {
      const id = item.getAttribute('data-thing-id')
      const known = id ? cache[id] : undefined
      if (!id || !known) continue
      const title = item.textContent.replace(/[\u200B\uFEFF]/g, '').trim()
      const doneFlag = item.classList.contains(STORED_CLASS.DONE) ? 1 : 0
      const isSame = title === known.title && doneFlag === (known.doneFlag ? 1 : 0)
      found[id] = { ...known, title, doneFlag, type: isSame ? '' : 'update' }
    }
    return encodeURIComponent(JSON.stringify(found))
  }
}
