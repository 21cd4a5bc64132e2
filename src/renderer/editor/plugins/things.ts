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
  /** Made here since the note came; the host may not know of them yet. */
  const added = new Set<string>()
  /** Each line as it was before the user changed it: all else that differs from its to-do was changed elsewhere. */
  const untouched = new Map<string, Line>()
  const linkedItems = () =>
    Array.from(editor.getBody().querySelectorAll('li[data-thing-id]'), (item) => ({
      item,
      id: item.getAttribute('data-thing-id') ?? '',
      line: lineOf(item),
    }))
  editor.on('SetContent', (event) => {
    if (!(event as { isNoteInit?: boolean }).isNoteInit) return
    added.clear()
    untouched.clear()
    for (const { id, line } of linkedItems()) untouched.set(id, line)
  })
  const takeOver = (things: Record<string, ThingRecord> = {}) => {
    cache = { ...Object.fromEntries(Object.entries(cache).filter(([id]) => added.has(id))), ...things }
    for (const { item, id, line } of linkedItems()) {
      const thing = cache[id]
      const before = untouched.get(id)
      if (!thing || !before) continue
      const doneFlag = thing.doneFlag ? 1 : 0
      if (line.doneFlag === before.doneFlag) item.classList.toggle(STORED_CLASS.DONE, doneFlag === 1)
      untouched.set(id, { doneFlag, title: line.title === thing.title ? line.title : before.title })
    }
  }
  editor.on('PreInit', () => {
    editor.addCommand('SetThingCacheData', (_ui, things?: Record<string, ThingRecord>) => takeOver(things))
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
    for (const { id, line } of linkedItems()) {
      const thing = cache[id]
      if (!thing) continue
      const { doneFlag } = line
      const title = line.title === untouched.get(id)?.title ? (thing.title ?? line.title) : line.title
      const isSame = title === thing.title && doneFlag === (thing.doneFlag ? 1 : 0)
      found[id] = { ...thing, title, doneFlag, type: isSame ? '' : 'update' }
    }
    return encodeURIComponent(JSON.stringify(found))
  }
  const add = (thing: ThingRecord) => {
    cache[thing.id] = thing
    added.add(thing.id)
    untouched.set(thing.id, { title: thing.title ?? '', doneFlag: thing.doneFlag ? 1 : 0 })
  }
  const things: Things = { get: (id) => cache[id], add, all }
  known.set(editor, things)
  return things
}

interface Line {
  readonly title: string
  readonly doneFlag: 0 | 1
}

const lineOf = (item: Element): Line => ({
  title: item.textContent.replace(/[\u200B\uFEFF]/g, '').trim(),
  doneFlag: item.classList.contains(STORED_CLASS.DONE) ? 1 : 0,
})
