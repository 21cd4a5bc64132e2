import { changedInLine } from '../../../base/changed_in_line.ts'
import { STORED_CLASS } from '../../../base/stored_html.ts'
import type { UndoLevel } from '../behaviour/undo_levels.ts'
import type { NoteEditor, ThingRecord } from '../types.ts'
import { keepLinks, linkedLines, THING_LINK, type ThingLinks, titleOf } from './thing_links.ts'

/** The to-dos behind the note's task lines. */
export interface Things extends Pick<ThingLinks, 'want' | 'wanting' | 'withoutLine'> {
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

/** A to-do can be ticked and renamed elsewhere too, so a line speaks for it only in what was changed here. */
export function setupThings(editor: NoteEditor): Things {
  /** As the core has them: a line that shows something else was changed here. */
  let cache: Record<string, ThingRecord> = {}
  /**
   * The words of a line stay when its to-do is renamed elsewhere, and so does the new name, whatever is written in the
   * line, until both say the same again. `words` are those of a line that has never said what its to-do is called: they
   * stand for the name until they are changed. `said` are those of any line when the name came: its note may have been
   * here before the to-do, which then follows with them.
   */
  const names = new Map<
    string,
    { readonly words?: string | undefined; readonly said: string; readonly title: string }
  >()
  /** The latest of what has come from elsewhere. An undo level knows what had come by then, and lacks the rest. */
  let news: readonly News[] = []
  const newsOf = new WeakMap<UndoLevel, readonly News[]>()

  const newsSince = (seen: readonly News[] = []) => news.filter((one) => !seen.includes(one))
  const links = keepLinks(
    editor,
    () => Object.values(cache).filter(({ delFlag }) => !delFlag),
    () => {
      const seen = news
      return (line) => show(newsSince(seen), [line])
    },
  )
  const get = (id: string) => (cache[id]?.delFlag ? undefined : cache[id])
  const shownBy = (line: Element, id: string) => {
    const [words, name] = [titleOf(line), names.get(id)]
    const doneFlag = Number(line.classList.contains(STORED_CLASS.DONE))
    return { title: name && (name.words ?? words) === words ? name.title : words, doneFlag }
  }
  const isNamedApart = (line: Element, id: string) => {
    const name = names.get(id)
    return name ? name.words === undefined : cache[id]?.title === titleOf(line)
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
            const said = titleOf(line)
            names.set(id, { words: isNamedApart(line, id) ? undefined : said, said, title: String(value) })
          }
        }
    })
  }
  const take = (given: readonly ThingRecord[]) => {
    const things = new Map(given.map((thing) => [thing.id, withFlag(thing)]))
    const lines = new Map(linkedLines(editor).map(([line, id]) => [id, line]))
    const latest = [...things].flatMap(([id, thing]) => {
      const line = lines.get(id)
      if (line && [titleOf(line), names.get(id)?.said].includes(thing.title)) names.delete(id)
      // a line that was deleted may come back
      const [shown, own] = line ? [shownBy(line, id), changeOf(line, id)] : [get(id), {}]
      return (['title', 'doneFlag'] as const).flatMap((field): News[] => {
        const value = thing[field]
        if (value === undefined || !shown || value === shown[field]) return []
        if (field in own) {
          // changed only here
          if (!line || value === cache[id]?.[field]) return []
          // renamed there while its line, which has said its name, was being written in
          if (field === 'title' && !names.has(id)) names.set(id, { said: titleOf(line), title: String(value) })
        }
        return [{ id, field, value }]
      })
    })
    const isReplaced = (old: News) =>
      latest.some(({ id, field }) => id === old.id && field === old.field) ||
      // a name that is no more, which no undo brings back
      (old.field === 'title' && things.has(old.id) && things.get(old.id)?.title !== old.value)
    news = [...news.filter((old) => !isReplaced(old)), ...latest]
    show(latest)
    cache = { ...cache, ...Object.fromEntries(things) }
    for (const { id, lineId } of things.values()) if (lineId) links.recall(lineId, id)
  }
  editor.on('SetContent', (event) => {
    if (!(event as { isNoteInit?: boolean }).isNoteInit) return
    cache = {}
    names.clear()
    news = []
  })
  // whoever goes on with the line of a deleted to-do means the text
  const leaveDeleted = (line: Element | null) => {
    if (line && cache[line.getAttribute(THING_LINK) ?? '']?.delFlag)
      editor.undoManager.amend(() => line.removeAttribute(THING_LINK))
  }
  editor.on('TaskToggled', ({ item }) => leaveDeleted(item as Element))
  editor.on('input', () => leaveDeleted(editor.dom.getParent(editor.selection.getStart(), 'li')))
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
    ...links,
    get,
    add(thing, line) {
      cache[thing.id] = thing
      links.link(line, thing.id)
    },
    list: () => Object.values(cache),
    all() {
      const changed = new Set(things.changes().map(({ id }) => id))
      const former = [...links.former()].flatMap(([id, lineId]) => (get(id) ? [[id, { ...get(id), lineId }]] : []))
      const found = linkedLines(editor).flatMap(([line, id]) => {
        const [thing, { title, doneFlag }] = [cache[id], shownBy(line, id)]
        const words = isNamedApart(line, id) ? titleOf(line) : title || thing?.title || ''
        const shown = { title: words, doneFlag, type: changed.has(id) ? 'update' : '', lineId: undefined }
        return thing ? [[id, { ...thing, ...shown }]] : []
      })
      return encodeURIComponent(JSON.stringify(Object.fromEntries([...former, ...found])))
    },
    // the letters of an unfinished word would be read as a name elsewhere
    changes: () =>
      (editor.composing ? [] : linkedLines(editor)).flatMap(([line, id]) => {
        const change = changeOf(line, id)
        return Object.keys(change).length ? [{ id, ...change }] : []
      }),
    settle(changes) {
      for (const { id, ...change } of changes) if (cache[id]) cache[id] = { ...cache[id], ...change }
    },
  }
  known.set(editor, things)
  return things
}

/** Other clients have stored the flag in other ways. */
const withFlag = (thing: ThingRecord): ThingRecord =>
  thing.doneFlag === undefined ? thing : { ...thing, doneFlag: Number(Boolean(thing.doneFlag)) }
