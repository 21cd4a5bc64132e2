import { changedInLine } from '../../../base/changed_in_line.ts'
import { STORED_CLASS } from '../../../base/stored_html.ts'
import { textsIn } from '../../shared/text_ranges.ts'
import type { UndoLevel } from '../behaviour/undo_levels.ts'
import type { NoteEditor, ThingRecord } from '../types.ts'
import { keepLinks, linkedLines, THING_LINK, titleOf } from './thing_links.ts'

/** The to-dos that task items show. */
export interface Things {
  get(id: string): ThingRecord | undefined
  /** One that was made for this line. */
  add(thing: ThingRecord, line: Element): void
  /** All that the host has given or the user has made since the note came. */
  list(): ThingRecord[]
  /** Those with a line, as it shows them; the host stores them with the note. */
  all(): string
  /** What the user has changed in their lines, and the core does not have yet. */
  changes(): ThingChange[]
  /** The core has these changes now. */
  settle(changes: readonly ThingChange[]): void
}

export interface ThingChange {
  readonly id: string
  readonly title?: string
  readonly doneFlag?: number
}

interface News {
  readonly id: string
  readonly field: 'title' | 'doneFlag'
  readonly value: string | number
}

const known = new WeakMap<NoteEditor, Things>()

/** The to-dos of the editor's note; nothing in the build for page texts. */
export const thingsOf = (editor: NoteEditor): Things | undefined => known.get(editor)

/** Lists and notes on the desktop cut a name that is longer. */
const LONGEST_NAME = 200

/** A to-do can be ticked and renamed elsewhere too, so a line speaks for it only in what was changed here. */
export function setupThings(editor: NoteEditor): Things {
  /** As the core has them: a line that shows something else was changed here. */
  let cache: Record<string, ThingRecord> = {}
  /** What each to-do has been called since the note came. A line that says one of its names is called as it is now. */
  const called = new Map<string, Set<string | undefined>>()
  /** A line that says something else than its to-do keeps its words, and they stand for the name until they are changed. */
  const names = new Map<string, { readonly words: string; readonly title: string }>()
  /** The latest of what has come from elsewhere. An undo level knows what had come by then, and lacks the rest. */
  let news: readonly News[] = []
  const newsOf = new WeakMap<UndoLevel, readonly News[]>()

  const newsSince = (seen: readonly News[] = []) => news.filter((one) => !seen.includes(one))
  const link = keepLinks(
    editor,
    (id) => get(id) !== undefined,
    () => {
      const seen = news
      return (line) => show(newsSince(seen), [line])
    },
  )
  const get = (id: string) => (cache[id]?.delFlag ? undefined : cache[id])
  const know = (thing: ThingRecord) => {
    cache = { ...cache, [thing.id]: thing }
    called.set(thing.id, (called.get(thing.id) ?? new Set()).add(thing.title))
  }
  const shownBy = (line: Element, id: string) => {
    const [words, name] = [titleOf(line), names.get(id)]
    const doneFlag = Number(line.classList.contains(STORED_CLASS.DONE))
    return { title: name?.words === words ? name.title : words, doneFlag }
  }
  const changeOf = (line: Element, id: string): Omit<ThingChange, 'id'> => {
    const [thing, shown] = [get(id), shownBy(line, id)]
    // a line that is emptied to be written anew leaves its to-do a name meanwhile
    const said = shown.title ? shown : { doneFlag: shown.doneFlag }
    return changedInLine({ ...shown, ...thing }, said)
  }
  const show = (shown: readonly News[], lines = linkedLines(editor).map(([line]) => line)) => {
    if (!shown.length) return
    editor.undoManager.amend(() => {
      for (const line of lines)
        for (const { id, field, value } of shown) {
          if (id !== line.getAttribute(THING_LINK)) continue
          if (field === 'doneFlag') line.classList.toggle(STORED_CLASS.DONE, value === 1)
          else {
            const words = line.textContent
            if (called.get(id)?.has(words) && words.length <= LONGEST_NAME) replaceWords(line, words, String(value))
            names.set(id, { words: titleOf(line), title: String(value) })
          }
        }
    })
  }
  const take = (given: readonly ThingRecord[]) => {
    const things = new Map(given.map((thing) => [thing.id, withFlag(thing)]))
    const lines = new Map(linkedLines(editor).map(([line, id]) => [id, line]))
    const latest = [...things].flatMap(([id, thing]) => {
      const line = lines.get(id)
      // a line that was deleted may come back
      const [shown, own] = line ? [shownBy(line, id), changeOf(line, id)] : [get(id), {}]
      return (['title', 'doneFlag'] as const).flatMap((field): News[] => {
        const value = thing[field]
        return value === undefined || !shown || field in own || value === shown[field] ? [] : [{ id, field, value }]
      })
    })
    const isReplaced = (old: News) => latest.some(({ id, field }) => id === old.id && field === old.field)
    news = [...news.filter((old) => !isReplaced(old)), ...latest]
    show(latest)
    for (const thing of things.values()) know(thing)
  }
  editor.on('SetContent', (event) => {
    if (!(event as { isNoteInit?: boolean }).isNoteInit) return
    cache = {}
    called.clear()
    names.clear()
    news = []
  })
  editor.on('AddUndo', ({ level }) => void newsOf.set(level, news))
  editor.on('Undo Redo', ({ level }) => show(newsSince(newsOf.get(level))))
  editor.on('PreInit', () => {
    editor.addCommand('SetThingCacheData', (_ui, things?: Record<string, ThingRecord>) =>
      take(Object.values(things ?? {})),
    )
    editor.addCommand('updateSingleThing', (_ui, thing: ThingRecord) => {
      take([{ ...cache[thing.id], ...thing }])
      if (thing.delFlag)
        for (const [line, id] of linkedLines(editor)) if (id === thing.id) line.removeAttribute(THING_LINK)
      editor.nodeChanged()
    })
  })
  const things: Things = {
    get,
    add(thing, line) {
      know(thing)
      link(line, thing.id)
    },
    list: () => Object.values(cache),
    all() {
      const changed = new Set(things.changes().map(({ id }) => id))
      const found = linkedLines(editor).flatMap(([line, id]) => {
        const [thing, { title, doneFlag }] = [cache[id], shownBy(line, id)]
        const shown = { title: title || thing?.title || '', doneFlag, type: changed.has(id) ? 'update' : '' }
        return thing ? [[id, { ...thing, ...shown }]] : []
      })
      return encodeURIComponent(JSON.stringify(Object.fromEntries(found)))
    },
    // the letters of an unfinished word would be read as a name elsewhere
    changes: () =>
      (editor.composing ? [] : linkedLines(editor)).flatMap(([line, id]) => {
        const change = changeOf(line, id)
        return Object.keys(change).length ? [{ id, ...change }] : []
      }),
    settle(changes) {
      for (const { id, ...change } of changes) if (cache[id]) know({ ...cache[id], ...change })
    },
  }
  known.set(editor, things)
  return things
}

/** Other clients have stored the flag in other ways. */
const withFlag = (thing: ThingRecord): ThingRecord =>
  thing.doneFlag === undefined ? thing : { ...thing, doneFlag: Number(Boolean(thing.doneFlag)) }

/** Only what differs is written anew: the other words keep their look, and the caret its place. */
function replaceWords(line: Element, words: string, next: string): void {
  const shorter = Math.min(words.length, next.length)
  let start = 0
  while (start < shorter && words[start] === next[start]) start++
  let end = 0
  while (end < shorter - start && words.at(-1 - end) === next.at(-1 - end)) end++
  let [from, length, added] = [start, words.length - end - start, next.slice(start, next.length - end)]
  for (const text of textsIn(line)) {
    const before = text.length
    if (from <= before && (length || added)) {
      const count = Math.min(length, before - from)
      text.replaceData(from, count, added)
      length -= count
      added = ''
    }
    from = Math.max(from - before, 0)
  }
}
