import { v1 as uuid } from 'uuid'
import { delay } from '../../../base/async.ts'
import { NOTE_TYPE } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { isForText } from '../../editor/model/note_title.ts'
import { copyClipboard } from '../../shared/copy_clipboard.ts'
import { isFieldInUse } from '../../shared/field_focus.ts'
import { finishMove, ownValue } from '../../shared/focus_after_word.ts'
import { TypeAhead } from '../../shared/type_ahead.ts'
import { unsentText } from '../../shared/unsent_text.ts'
import { richDrafts } from '../editor_host/rich_drafts.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { keepLeftNotes, type LeftNote, type NotePlace } from './left_notes.ts'
import { handOver, htmlOfLines, saveLeftWords } from './left_words.ts'

/**
 * Buffers what the user types after Ctrl+N, until the new note's editor accepts input up to half a second later.
 * Without it these letters would be lost, or go into the note that is still open.
 */
export interface FirstWords {
  readonly ahead: TypeAhead
  /** Of those at the beginning that were typed for refused notes. */
  readonly refusedLength: number
  /** Of the note that they become at the next start, when this run has made none. */
  readonly leftId: string
  place: NotePlace
  /** Empty until the note has been made. */
  noteId: string
  type?: string | undefined
  /** It is visible, in the place and look of the title or node that the text is for. */
  isShown: boolean
  /** The note's own field has them, or the next note is to get them. */
  isTaken: boolean
  /** Pasted content that belongs into the text: a picture, or more than a title holds. */
  pasted?: DataTransfer
  /** What was typed, once that has ended before the note took it. */
  lines?: readonly string[]
  /** Fulfilled when they are in the note or wait for the next one. */
  readonly stored: PromiseWithResolvers<void>
}

interface TakenWords {
  readonly words: string
  /** Otherwise the user has gone elsewhere, and the focus must stay there. */
  readonly takesFocus: boolean
  /** Pasted content, as the event to dispatch on the note's own field. */
  readonly paste?: ClipboardEvent
}

/** When the editor does not appear within this time, the buffer goes with the focus. */
const LONGEST_WAIT_MS = 10_000
/** For the first key after a refusal. */
const REFUSED_WAIT_MS = 2000

/** Keys that act on the map's node while the field is empty. */
const NODE_KEY = /^(?: |Tab|Enter|Insert|Delete|Backspace|Arrow\w+|F2)$/

let current: FirstWords | undefined
/** For the note that is being asked for. */
let asked: FirstWords | undefined

/** Their words are in no note yet. */
const waiting = new Set<FirstWords>()

/** The core has refused to make their notes: the next one begins with their words. */
const refused = new Set<FirstWords>()

const keepRefused = (): void =>
  unsentText('new_note').keep(
    [...refused]
      .flatMap(linesOf)
      .map((line) => line && `${line}\n`)
      .join(''),
  )

/** The title and what stands below it; one empty line for nothing. */
const linesOf = ({ ahead, pasted, lines }: FirstWords): readonly string[] =>
  lines ?? `${ownValue(ahead.field)}\n${pasted?.getData('text/plain') ?? ''}`.trim().split(/\s*[\n\t]\s*/)

const leftNotesOf = (): readonly LeftNote[] =>
  [...waiting]
    .map((own) => ({ noteId: own.leftId, place: own.place, lines: linesOf(own) }))
    .filter(({ lines: [title] }) => title)

/** Words whose note the core has not made: they lie on the disk, and become one at the next start. */
export const areFirstWordsStored = (): boolean => !leftNotesOf().length

const keepWaitingOnDisk = (): void => keepLeftNotes(leftNotesOf())

function endWaiting(own: FirstWords): void {
  if (waiting.delete(own)) handOver(keepWaitingOnDisk)
  own.stored.resolve()
}

/** Begins with the `words` that were typed before; `askForNote` then makes the note. */
export function keepFirstWords(words = ''): FirstWords {
  dropFirstWords()
  const refusedWords = unsentText('new_note').read()
  const ahead = new TypeAhead('标题', refusedWords + words)
  const own: FirstWords = {
    ahead,
    refusedLength: refusedWords.length,
    leftId: `local${uuid()}`,
    place: {},
    noteId: '',
    isShown: false,
    isTaken: false,
    stored: Promise.withResolvers(),
  }
  waiting.add(own)
  keepWaitingOnDisk()
  refused.clear()
  keepRefused()
  const { field } = ahead
  field.addEventListener('input', keepWaitingOnDisk)
  field.addEventListener('paste', (event) => {
    event.preventDefault()
    const copied = event.clipboardData?.getData('text/plain') ?? ''
    // only a typed line break ends the title
    const line = copied.trimEnd().replace(/[\r\n]+/g, ' ')
    if (!isForText(event.clipboardData)) return void document.execCommand('insertText', false, line)
    own.pasted = copyClipboard(event.clipboardData)
    ahead.gap.end()
    field.dispatchEvent(new InputEvent('input'))
  })
  current = own
  setTimeout(() => dropWithFocus(own), LONGEST_WAIT_MS)
  return own
}

/** As long as the user types on, the words have no other place. */
function dropWithFocus(own: FirstWords): void {
  const { ahead } = own
  const drop = () => !ahead.hasKeyboard && !own.isShown && dropFirstWords(own)
  ahead.field.addEventListener('blur', drop)
  drop()
}

/** The note that `ask` makes gets these words, though those of the next one may be typed by then. */
export function askForNote(own: FirstWords, ask: () => void): void {
  asked = own
  ask()
  asked = undefined
}

/** For a note that is about to be made there. */
export function claimFirstWords(place: NotePlace): FirstWords {
  const own = asked ?? keepFirstWords()
  own.place = place
  keepWaitingOnDisk()
  return own
}

/** The note has been made, under this id. */
export function giveFirstWords(own: FirstWords, { noteId, type }: StoredNote): void {
  Object.assign(own, { noteId, type })
  storeWords(own)
}

/** The note was not made: the next one begins with the words, also with those that are typed until a pause. */
export async function refuseFirstWords(own: FirstWords): Promise<void> {
  refused.add(own)
  keepRefused()
  own.isTaken = true
  endWaiting(own)
  if (own !== current) return
  const { ahead } = own
  ahead.field.addEventListener('input', keepRefused)
  ahead.isTabKept = false
  ahead.field.addEventListener('keydown', ({ key, isComposing }) => {
    if (key === 'Escape' && !isComposing) ahead.field.blur()
  })
  dropWithFocus(own)
  await delay(REFUSED_WAIT_MS)
  await ahead.nextGap(() => own !== current, 0, true)
  dropFirstWords(own)
}

/** The user still waits for the note of these words: he has not gone elsewhere, nor does he write in the open note. */
export const isAwaited = (own: FirstWords): boolean =>
  own === current && !document.activeElement?.closest('iframe, #mind_container')

/** The user goes elsewhere, or to the `chosen` note: one that is still being made gets what he has typed and stays closed. */
export function leaveFirstWords(chosen = ''): void {
  const own = current
  // while he types on, it was the program that has shown something else
  if (!own || own.ahead.hasKeyboard) return
  if (![chosen, noteListState.noteId].some((id) => isSameNoteIdentity(id, own.noteId))) dropFirstWords()
}

/** Shows the field over `place`, an element in the new note's frame; the user can type on in it until a pause. */
export function showFirstWords(noteId: string, place: HTMLElement): void {
  const frame = place.ownerDocument.defaultView?.frameElement
  if (!frame || !current || !isSameNoteIdentity(current.noteId, noteId)) return
  const { ahead } = current
  const { left, top } = frame.getBoundingClientRect()
  ahead.showOver(place, left, top)
  ahead.field.style.background = getComputedStyle(place.ownerDocument.documentElement).backgroundColor
  ahead.field.placeholder = place.getAttribute('placeholder') ?? ''
  waitForFirstKey(current)
}

/**
 * The same for the node of a mind map: `draw` writes the text into the node and gives the box of its text. The field
 * lies over that box and shows only its caret; clicks and the node's own keys go to the map.
 */
export function drawFirstWords(noteId: string, draw: (words: string) => HTMLElement | undefined): void {
  const own = current
  if (!own || !isSameNoteIdentity(own.noteId, noteId)) return
  const { ahead } = own
  const { field } = ahead
  const update = () => {
    const box = draw(field.value)
    if (!box) return
    ahead.showOver(box)
    Object.assign(field.style, { color: 'transparent', opacity: field.value ? '1' : '0' })
  }
  Object.assign(field.style, { background: 'none', pointerEvents: 'none', whiteSpace: 'pre' })
  // the note may be opened twice; the latest map replaces the listeners
  field.oninput = update
  field.onkeydown = (event) => {
    if (field.value || !NODE_KEY.test(event.key)) return
    event.preventDefault()
    ahead.gap.end()
    // sent again once the map has the focus
    setTimeout(() => document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', event)))
  }
  update()
  waitForFirstKey(own)
}

function waitForFirstKey(own: FirstWords): void {
  const { field, gap } = own.ahead
  if (!hasLeft(own) && !isFieldInUse()) field.focus({ preventScroll: true })
  if (!field.value && !own.pasted) gap.restart()
  own.isShown = true
}

/** Before the window closes: completes an unfinished word, and waits until the note has been made and has all of them. */
export async function endFirstWords(): Promise<void> {
  finishMove()
  current?.ahead.endWord()
  await delay(0)
  while (!areFirstWordsStored()) await Promise.race([...waiting].map(({ stored }) => stored.promise))
}

/** Ends the wait. Words that the note has not taken become its title, also one that an input method still composes. */
export function dropFirstWords(own = current): void {
  if (!own || own !== current) return
  current = undefined
  const lines = linesOf(own)
  own.ahead.remove()
  if (own.isTaken) return endWaiting(own)
  own.lines = lines
  storeWords(own)
}

/** Below the title of a text note stands its text. */
function storeWords(own: FirstWords): void {
  const { noteId, type, lines = [] } = own
  const [title, ...text] = lines
  if (title && noteId && type !== NOTE_TYPE.RICH) saveLeftWords(noteId, lines)
  else if (title && noteId) {
    const html = htmlOfLines(text)
    const draft = { title, noteName: title, html, text: text.join('\n'), isTextStored: !html }
    void richDrafts.save(noteId, { ...draft, isEncrypt: false, revision: '' })
  }
  if (own.lines && (noteId || !title)) endWaiting(own)
}

/**
 * Gives the editor of the new note the buffered text, after the word that is being typed. Undefined when the user has
 * moved the focus elsewhere or makes the next note, or when the editor no longer accepts input by then.
 */
export async function takeFirstWords(noteId: string, isWritable = () => true): Promise<TakenWords | undefined> {
  const own = current
  if (!own) return { words: '', takesFocus: !isFieldInUse() }
  // somebody types for a newer note already
  if (!isSameNoteIdentity(own.noteId, noteId)) return undefined
  // without a first key until a click or a shortcut: one that came while the focus moves would be lost
  await own.ahead.nextGap(() => own !== current || hasLeft(own), Infinity)
  if (own !== current || !isWritable()) return undefined
  const { ahead, refusedLength, pasted: clipboardData } = own
  const { value } = ahead.field
  const earlier = value.slice(0, refusedLength)
  // a map repeats line breaks as Enter, after which the next line would replace the topic
  const words = (own.type === NOTE_TYPE.MIND ? earlier.replaceAll('\n', ' ') : earlier) + value.slice(refusedLength)
  const takesFocus = ahead.hasKeyboard
  own.isTaken = !hasLeft(own)
  // only after the note has taken the focus: an input method loses a letter when its field vanishes
  if (words && own.isTaken) setTimeout(() => dropFirstWords(own))
  else dropFirstWords()
  if (!own.isTaken) return undefined
  return {
    words,
    takesFocus,
    ...(clipboardData && { paste: new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }) }),
  }
}

/** The user has opened another note or moved the focus; before the field is visible, only to another text field. */
function hasLeft({ noteId, isShown, ahead, pasted }: FirstWords): boolean {
  if (!isSameNoteIdentity(noteId, noteListState.noteId)) return true
  if (ahead.field.value || pasted || ahead.hasKeyboard) return false
  return isShown || !!document.activeElement?.matches('input, textarea, iframe')
}
