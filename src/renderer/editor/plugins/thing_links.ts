import { STORED_CLASS } from '../../../base/stored_html.ts'
import { generateId } from '../model/ids.ts'
import type { NoteEditor, ThingRecord } from '../types.ts'

export const THING_LINK = 'data-thing-id'

const LINKED = `li[${THING_LINK}]`
const UNLINKED = `li.${STORED_CLASS.TASK_ITEM}:not([${THING_LINK}])`

/** The words of a line as they are stored, where a break within it is a blank. */
export function titleOf(line: Element): string {
  const words = line.querySelector('br') ? (line.cloneNode(true) as Element) : line
  if (words !== line) for (const br of words.querySelectorAll('br')) br.replaceWith('\n')
  return words.textContent
    .replace(/[\u200B\uFEFF]/g, '')
    .replace(/ *\n */g, ' ')
    .trim()
}

/** The lines that belong to to-dos, each with the id of its own. */
export const linkedLines = (editor: NoteEditor): [Element, string][] =>
  [...editor.getBody().querySelectorAll(LINKED)].map((line) => [line, line.getAttribute(THING_LINK) ?? ''])

export interface ThingLinks {
  link(line: Element, id: string): void
  /** Somebody makes a task of this line or begins one in it, so it is to have a to-do. */
  want(line: Element): void
  /** The lines that need a new to-do now. What is written in the line `here` is not finished. */
  wanting(here?: Element): Element[]
  /** The ids of the to-dos that have no line any more. One that was cut may still get one. */
  withoutLine(): string[]
  /** The lines that have become something else than tasks, by the to-dos that they have had. */
  former(): ReadonlyMap<string, string>
  /** What `former` has told when the note was left. */
  recall(lineId: string, id: string): void
}

/**
 * Which to-do belongs to which line. A line keeps its id whatever becomes of it, and finds its to-do again by that. What
 * was cut, dragged, or deleted and written anew finds it by its words. The clipboard tells of no to-dos, and a copied
 * line never gets that of another one.
 */
export function keepLinks(
  editor: NoteEditor,
  things: () => readonly ThingRecord[],
  follow: () => (line: Element) => void,
): ThingLinks {
  /** The to-dos that lines have had, by the lines' ids; empty for a line that is to get one. */
  const own = new Map<string, string>()
  /** The lines that were last taken from their place, with the ids of their to-dos; none for a new task. */
  let moved: readonly { readonly id: string; readonly title: string; readonly isDone: boolean | undefined }[] = []
  /** The to-dos whose lines are in the clipboard only. */
  let cut: readonly string[] = []
  let catchUp = follow()
  /** While something is being put in: the lines that were there before. */
  let present: ReadonlySet<Element> | undefined
  /** The lines of to-dos as they were before the last key that joins or parts lines, by the to-dos' ids. */
  let before: ReadonlyMap<string, { readonly words: string; readonly isDone: boolean | undefined }> = new Map()

  const written = () => [...editor.getBody().querySelectorAll('[data-id], li')].filter(titleOf)
  const unlinked = () => [...editor.getBody().querySelectorAll(UNLINKED)]
  const ownOf = (line: Element) => line.getAttribute(THING_LINK) ?? own.get(line.getAttribute('data-id') ?? '')
  const isWanted = (line: Element) => ownOf(line) === ''
  const remember = (line: Element, id: string) => {
    if (!line.hasAttribute('data-id')) line.setAttribute('data-id', generateId())
    own.set(line.getAttribute('data-id') ?? '', id)
  }
  /** Undefined for a line that is no task. */
  const isDone = (line: Element) =>
    line.matches(`.${STORED_CLASS.TASK_ITEM}`) ? line.classList.contains(STORED_CLASS.DONE) : undefined
  const noteLines = () => {
    before = new Map(owned().map((line) => [ownOf(line) ?? '', { words: titleOf(line), isDone: isDone(line) }]))
  }
  const link = (line: Element, id: string) => {
    editor.undoManager.amend(() => {
      for (const [other, its] of linkedLines(editor)) {
        if (its !== id) continue
        // the line from which the words were cut; it may say something else by now
        other.removeAttribute(THING_LINK)
        if (!titleOf(other)) other.classList.remove(STORED_CLASS.DONE)
        remember(other, '')
      }
      line.setAttribute(THING_LINK, id)
      remember(line, id)
    })
    cut = cut.filter((one) => one !== id)
    editor.dispatch('input', new InputEvent('input', { inputType: 'formatLinkTask' }))
  }
  /** The tick of its last line may not be stored yet. */
  const linkAnew = (line: Element, thing: ThingRecord, isTicked = thing.doneFlag === 1) => {
    editor.undoManager.amend(() => line.classList.toggle(STORED_CLASS.DONE, isTicked))
    link(line, thing.id)
  }
  const owned = () => (own.size ? [...editor.getBody().querySelectorAll('[data-id]')] : []).filter(ownOf)
  const former = () => {
    const linked = new Set(linkedLines(editor).map(([, id]) => id))
    const lines = owned().filter((line) => titleOf(line) && !linked.has(ownOf(line) ?? ''))
    return new Map(lines.map((line) => [ownOf(line) ?? '', line.getAttribute('data-id') ?? '']))
  }
  /** A to-do of this note that no line says. */
  const findLost = (matches: (thing: ThingRecord) => boolean, says: (line: Element) => unknown = titleOf) => {
    const said = new Set(linkedLines(editor).flatMap(([line, id]) => (says(line) ? id : [])))
    return things().find((thing) => !said.has(thing.id) && matches(thing))
  }

  editor.on('SetContent', (event) => {
    if (!(event as { isNoteInit?: boolean }).isNoteInit) return
    // their ticks are stored by now, and may change while another note is open
    moved = moved.map(({ id, title }) => ({ id, title, isDone: undefined }))
    editor.undoManager.amend(() => {
      for (const [line, id] of linkedLines(editor)) remember(line, id)
    })
  })
  editor.on('Undo Redo', () => {
    for (const line of unlinked()) {
      const id = ownOf(line)
      if (id && titleOf(line) && findLost((thing) => thing.id === id)) link(line, id)
    }
  })
  editor.on(
    'keydown',
    ({ key }) => {
      if (/^(?:Backspace|Delete|Enter)$/.test(key)) noteLines()
    },
    true,
  )
  // all words of a line have gone up or down into an empty one, and its to-do goes with them
  editor.on('input', (event) => {
    if (!/^(?:delete|insertParagraph)/.test((event as unknown as Partial<InputEvent>).inputType ?? '')) return
    const line = editor.dom.getParent(editor.selection.getStart(), `li.${STORED_CLASS.TASK_ITEM}`)
    const words = line && titleOf(line)
    if (!words || before.get(ownOf(line) ?? '')?.words) return
    const lost = findLost(({ id }) => before.get(id)?.words === words)
    if (lost) linkAnew(line, lost, before.get(lost.id)?.isDone)
  })
  // before the clipboard is written and the lines go
  editor.on(
    'copy cut dragstart',
    ({ type }) => {
      const range = editor.selection.getRng()
      const taken = type === 'copy' ? [] : [...owned(), ...unlinked().filter(isWanted)]
      moved = taken
        .filter((line) => range.intersectsNode(line))
        .map((line) => ({ id: ownOf(line) ?? '', title: titleOf(line), isDone: isDone(line) }))
      cut = type === 'cut' ? moved.map(({ id }) => id) : []
      catchUp = follow()
    },
    true,
  )
  editor.on('paste drop', () => void (present = new Set(written())), true)
  editor.on('input', (event) => {
    if ((event as unknown as InputEvent).inputType !== 'insertFromPaste' || !present) return
    const added = written().filter((line) => !present?.has(line) && !line.hasAttribute(THING_LINK))
    present = undefined
    editor.undoManager.amend(() => {
      for (const line of added) {
        const words = titleOf(line)
        const from = moved.filter(({ title }) => title.includes(words))
        const isLost = (id: string) =>
          findLost(
            (thing) => thing.id === id,
            (other) => titleOf(other) === words,
          )
        const source = from.find(({ id, title }) => title === words && isLost(id))
        const thing = source && isLost(source.id)
        const isElsewhere = (id: string) => id && !things().some((one) => one.id === id)
        // the to-do of another note, into which the line may be moved back
        const known = thing ?? from.find(({ id, title }) => title === words && isElsewhere(id))
        if (thing && line.matches(UNLINKED)) {
          linkAnew(line, thing, source.isDone)
          catchUp(line)
        } else if (known) {
          remember(line, known.id)
        } else if (line.matches(UNLINKED) && from.some(({ id, title }) => !id || title !== words)) {
          // a part of a task, or one that was not finished
          editor.dispatch('NewBlock', { newBlock: line })
        }
      }
    })
  })
  return {
    link,
    want(line) {
      const id = titleOf(line) && ownOf(line)
      const thing = id ? findLost((one) => one.id === id) : undefined
      if (!thing) return remember(line, '')
      linkAnew(line, thing)
    },
    wanting: (here) =>
      unlinked().filter((line) => {
        if (line === here || !isWanted(line) || !titleOf(line)) return false
        const thing = findLost(({ title, doneFlag }) => title === titleOf(line) && !doneFlag)
        if (thing) link(line, thing.id)
        return !thing
      }),
    withoutLine() {
      const shown = new Set([...cut, ...former().keys(), ...linkedLines(editor).map(([, id]) => id)])
      return things().flatMap(({ id }) => (shown.has(id) ? [] : id))
    },
    former,
    recall(lineId, id) {
      if (!own.has(lineId)) own.set(lineId, id)
    },
  }
}
