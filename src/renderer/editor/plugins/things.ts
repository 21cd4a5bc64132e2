import { STORED_CLASS } from '../../../base/stored_html.ts'
import type { NoteEditor, ThingRecord } from '../types.ts'

/** The to-dos that task items show. */
export interface Things {
  get(id: string): ThingRecord | undefined
  add(thing: ThingRecord): void
  /** Those of the note with their present words and ticks, as the host reads them. */
  all(): string
}

const known = new WeakMap<NoteEditor, Things>()

/** The to-dos of the editor's note; nothing in the build for page texts. */
export const thingsOf = (editor: NoteEditor): Things | undefined => known.get(editor)

export function setupThings(editor: NoteEditor): Things {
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
      editor.nodeChanged()
    })
  })
  const all = () => {
    const found: Record<string, ThingRecord & { type: string }> = {}
    for (const item of editor.getBody().querySelectorAll('li[data-thing-id]')) {
      const id = item.getAttribute('data-thing-id')
      const thing = id ? cache[id] : undefined
      if (!id || !thing) continue
      const title = item.textContent.replace(/[\u200B\uFEFF]/g, '').trim()
      const doneFlag = item.classList.contains(STORED_CLASS.DONE) ? 1 : 0
      const isSame = title === thing.title && doneFlag === (thing.doneFlag ? 1 : 0)
      found[id] = { ...thing, title, doneFlag, type: isSame ? '' : 'update' }
    }
    return encodeURIComponent(JSON.stringify(found))
  }
  const things: Things = { get: (id) => cache[id], add: (thing) => void (cache[thing.id] = thing), all }
  known.set(editor, things)
  return things
}
