/**
 * Turns a streamed answer into a note's block while it arrives, so that its card grows on the page. Each piece is read
 * once: only what may still become a marker or a heading is kept back.
 */
import { fieldsOf } from '../../../../../base/is_record.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import { MAX_COMPOSE_CHARS, NOTE_ITEM_MARKER, type NoteItemType } from './compose_note_item.ts'
import { cleanComposeNoteTitle, headingTitleOf, isCodeFence, resolveComposeNoteTitle } from './compose_note_title.ts'
import { LooseNoteObject } from './loose_note_object.ts'
import { NoteBodyWriter, buildComposeNoteStartLine } from './note_block_writer.ts'

const START_MARKER = /@@@(?:[ \t]*\n[ \t]*)?\{"noteName":/
const LONGEST_START_MARKER = 60
/** The end of a piece that may become a start marker. */
const HALF_START_MARKER = /@(?:@(?:@[ \t]*(?:\n[ \t]*)?(?:\{"?[a-zA-Z]*"?)?)?)?$/
const POSSIBLE_HEADING = /^ {0,3}(?:#{1,6}(?:\s.*)?)?$/
const POSSIBLE_FENCE = /^\s*(?:`{0,2}|~{0,2}|(?:```|~~~).*)$/
/** "@@@" and a few words, with an object to follow. */
const POSSIBLE_OBJECT = /^@(?:@(?:@[^{]{0,40})?)?$/

export interface ComposeNoteStreamState {
  readonly createTime: number
  mode: 'detecting' | 'starting' | 'canonical' | 'repairing' | 'wrapped' | 'done'
  /** Once chosen it stays, unless the model begins a block of its own. */
  title: string
  /** Received, and neither sent nor given up. */
  buffer: string
  /** The last characters received, in which a start marker may have begun. */
  recent: string
  /** The answer does not begin with "@@@". */
  isText: boolean
  isWithinLine: boolean
  isCode: boolean
  hasBlock: boolean
  readonly object: LooseNoteObject
  body: NoteBodyWriter
}

export interface ComposeNoteStreamOptions {
  readonly composeUsed: boolean
  /** The user's request. */
  readonly fallbackTitle: string
  readonly fallbackType: NoteItemType
}

export interface ComposeNoteStreamDelta {
  readonly status: 'pending' | 'plain' | 'canonical'
  readonly content: string
  /** It takes the place of a block that was begun before. */
  readonly isNewBlock?: boolean
}

const PENDING: ComposeNoteStreamDelta = { status: 'pending', content: '' }

export const createComposeNoteStreamState = (): ComposeNoteStreamState => ({
  createTime: Date.now(),
  mode: 'detecting',
  title: '',
  buffer: '',
  recent: '',
  isText: false,
  isWithinLine: false,
  isCode: false,
  hasBlock: false,
  object: new LooseNoteObject(),
  body: new NoteBodyWriter(),
})

export function transformComposeNoteStreamDelta(
  state: ComposeNoteStreamState,
  delta: string,
  options: ComposeNoteStreamOptions,
): ComposeNoteStreamDelta {
  if (!delta || state.mode === 'done') return PENDING
  if (state.mode === 'canonical') return { status: 'canonical', content: delta }
  if (state.mode === 'starting') return readStartLine(state, state.buffer + delta, options)
  const recent = state.recent + delta
  const marker = START_MARKER.exec(recent)
  if (marker) return readStartLine(state, `@@@{"noteName":${recent.slice(marker.index + marker[0].length)}`, options)
  state.recent = recent.slice(-LONGEST_START_MARKER)

  if (state.mode === 'wrapped') return grown(state.body.push(delta))
  if (state.mode === 'repairing') return repair(state, delta, options)
  state.buffer += delta
  if (!state.isText) {
    const text = state.buffer.trimStart()
    if (!text || POSSIBLE_OBJECT.test(text)) return PENDING
    const brace = text.indexOf('{')
    if (brace > 0 && POSSIBLE_OBJECT.test(text.slice(0, brace))) {
      state.mode = 'repairing'
      return repair(state, text.slice(brace), options)
    }
    state.isText = true
  }
  if (options.composeUsed) return wrap(state, options)
  if (state.buffer.length > MAX_COMPOSE_CHARS) state.mode = 'done'
  return PENDING
}

/** The model wrote the block itself. Its start line gets the type and time of this answer. */
function readStartLine(
  state: ComposeNoteStreamState,
  text: string,
  options: ComposeNoteStreamOptions,
): ComposeNoteStreamDelta {
  const end = text.indexOf('\n')
  state.mode = 'starting'
  state.buffer = text
  if (end < 0) return PENDING
  const { noteName } = fieldsOf(parseJson(text.slice(NOTE_ITEM_MARKER.length, end)))
  if (typeof noteName !== 'string') {
    state.mode = 'done'
    return PENDING
  }
  state.mode = 'canonical'
  state.title = ''
  const content = startLine(state, noteName, options) + text.slice(end + 1)
  return { status: 'canonical', content, isNewBlock: state.hasBlock }
}

function repair(state: ComposeNoteStreamState, piece: string, options: ComposeNoteStreamOptions) {
  const { object } = state
  const { bodyRank } = object
  object.push(piece)
  if (object.bodyRank !== bodyRank) state.body = new NoteBodyWriter()
  const begins = !state.body.hasBegun
  let content = state.body.push(object.body)
  object.body = ''
  const isNewBlock = state.hasBlock && begins && content !== ''
  if (content && begins) {
    content = startLine(state, object.name ?? '', options) + content
    state.hasBlock = true
  }
  if (object.isClosed) {
    state.mode = 'done'
    if (state.hasBlock) content += `${state.body.finish()}\n${NOTE_ITEM_MARKER}`
  }
  return { ...grown(content), isNewBlock }
}

/** Plain Markdown is a note from its first heading on. */
function wrap(state: ComposeNoteStreamState, options: ComposeNoteStreamOptions): ComposeNoteStreamDelta {
  const half = HALF_START_MARKER.exec(state.buffer)?.index ?? state.buffer.length
  const kept = state.buffer.slice(half)
  let text = state.buffer.slice(0, half)
  let plain = ''
  for (let end = text.indexOf('\n'); end >= 0; end = text.indexOf('\n')) {
    const line = text.slice(0, end)
    if (!state.isWithinLine) {
      if (isCodeFence(line)) state.isCode = !state.isCode
      const title = state.isCode ? '' : headingTitleOf(line)
      if (title) {
        state.mode = 'wrapped'
        state.hasBlock = true
        state.buffer = ''
        return { status: 'canonical', content: plain + startLine(state, title, options) + state.body.push(text + kept) }
      }
    }
    plain += text.slice(0, end + 1)
    text = text.slice(end + 1)
    state.isWithinLine = false
  }
  const isUndecided = POSSIBLE_FENCE.test(text) || (!state.isCode && POSSIBLE_HEADING.test(text))
  const held = !state.isWithinLine && isUndecided ? text : ''
  state.buffer = held + kept
  if (!held && text) {
    plain += text
    state.isWithinLine = true
  }
  return plain ? { status: 'plain', content: plain } : PENDING
}

const grown = (content: string): ComposeNoteStreamDelta => (content ? { status: 'canonical', content } : PENDING)

function startLine(state: ComposeNoteStreamState, name: string, options: ComposeNoteStreamOptions): string {
  const { fallbackTitle, fallbackType } = options
  state.title ||= name.trim() ? cleanComposeNoteTitle(name) : resolveComposeNoteTitle(fallbackTitle, fallbackType)
  return `${buildComposeNoteStartLine(state.title, state.createTime, fallbackType)}\n`
}
