import { STORED_CLASS } from '../../../base/stored_html.ts'
import type { NoteEditor, ThingRecord } from '../types.ts'

export const THING_LINK = 'data-thing-id'

/** The to-dos that task items show. */
export interface Things {
  get(id: string): ThingRecord | undefined
  add(thing: ThingRecord): void
  /** Those of the note with what was done to their lines, as the host reads them. */
  all(): string
  /** Those whose lines were deleted since the note came. */
  gone(): ThingRecord[]
}

/** What a line showed when the note was opened. A member goes once the user has changed it. */
interface Untouched {
  title?: string
  doneFlag?: number
}

const known = new WeakMap<NoteEditor, Things>()

/** The to-dos of the editor's note; nothing in the build for page texts. */
export const thingsOf = (editor: NoteEditor): Things | undefined => known.get(editor)

export const titleOf = (item: Element): string => item.textContent.replace(/[\u200B\uFEFF]/g, '').trim()

const doneFlagOf = (item: Element): number => (item.classList.contains(STORED_CLASS.DONE) ? 1 : 0)

/** A to-do can be ticked and renamed elsewhere too, so a line speaks for it only in what was changed here. */
export function setupThings(editor: NoteEditor): Things {
  let cache: Record<string, ThingRecord> = {}
  let opened = new Map<string, Untouched>()
  /** Made here since the note came; the host may not know of them yet. */
  const added = new Set<string>()
  const lines = () =>
    [...editor.getBody().querySelectorAll(`li[${THING_LINK}]`)].map((item) => {
      const id = item.getAttribute(THING_LINK) ?? ''
      const untouched = opened.get(id) ?? {}
      if (untouched.title !== titleOf(item)) delete untouched.title
      if (untouched.doneFlag !== doneFlagOf(item)) delete untouched.doneFlag
      return { item, id, untouched }
    })
  const showTicks = () =>
    editor.undoManager.amend(() => {
      for (const { item, id, untouched } of lines()) {
        const doneFlag = cache[id]?.doneFlag
        if (doneFlag === undefined || untouched.doneFlag === undefined) continue
        item.classList.toggle(STORED_CLASS.DONE, Boolean(doneFlag))
        untouched.doneFlag = doneFlagOf(item)
      }
    })
  editor.on('SetContent', (event) => {
    if (!(event as { isNoteInit?: boolean }).isNoteInit) return
    added.clear()
    opened = new Map(lines().map(({ item, id }) => [id, { title: titleOf(item), doneFlag: doneFlagOf(item) }]))
  })
  editor.on('PreInit', () => {
    editor.addCommand('SetThingCacheData', (_ui, things?: Record<string, ThingRecord>) => {
      cache = { ...Object.fromEntries(Object.entries(cache).filter(([id]) => added.has(id))), ...things }
      showTicks()
    })
    editor.addCommand('updateSingleThing', (_ui, thing: ThingRecord) => {
      cache[thing.id] = { ...cache[thing.id], ...thing }
      for (const { item, id } of lines()) {
        if (id !== thing.id) continue
        if (thing.delFlag) item.removeAttribute(THING_LINK)
        else if (thing.doneFlag !== undefined) item.classList.toggle(STORED_CLASS.DONE, Boolean(thing.doneFlag))
      }
      if (thing.delFlag) delete cache[thing.id]
      editor.nodeChanged()
    })
  })
  const all = () => {
    const found: Record<string, ThingRecord & { type: string }> = {}
    for (const { item, id, untouched } of lines()) {
      const thing = cache[id]
      if (!thing) continue
      // a line that is emptied to be written anew leaves its to-do a name meanwhile
      const title = (untouched.title === undefined && titleOf(item)) || thing.title || ''
      const doneFlag = doneFlagOf(item)
      const isSame = title === (thing.title ?? '') && doneFlag === (thing.doneFlag ? 1 : 0)
      found[id] = { ...thing, title, doneFlag, type: isSame || thing.delFlag ? '' : 'update' }
    }
    return encodeURIComponent(JSON.stringify(found))
  }
  const things: Things = {
    get: (id) => (cache[id]?.delFlag ? undefined : cache[id]),
    add(thing) {
      cache[thing.id] = thing
      added.add(thing.id)
    },
    all,
    gone() {
      const shown = new Set(lines().map(({ id }) => id))
      return [...opened.keys(), ...added].flatMap((id) => (shown.has(id) || !things.get(id) ? [] : (cache[id] ?? [])))
    },
  }
  known.set(editor, things)
  return things
}
