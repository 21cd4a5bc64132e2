import type { StoredNote } from '../../../../base/model/note_model.ts'
import type { OpenModelNoteItem, OpenModelNoteTimeRange } from '../../../../base/open_model_routes.ts'
import { isLiveNote, toNoteItem } from '../items.ts'
import { NO_CLI_RANGE, type OpenModelNoteCliAccessContext, isCreatedInTimeRange } from '../range.ts'
import type { OpenModelNoteIndexDatabase } from './database.ts'
import { OpenModelNoteIndexTokenizer as Tokenizer } from './tokenizer.ts'

const DEFAULT_LIMIT = 20
const MAX_LIMIT = 50
const SOURCES = ['title', 'summary', 'content'] as const
const SCORE = { title: 120, summary: 80, content: 30, exact: 60, coverage: 40, several: 20, recency: 5 }
const SNIPPET = { before: 60, after: 100, withoutMatch: 160 }

type Row = Readonly<Record<'noteId' | (typeof SOURCES)[number], string> & { isEncrypted: number }>

interface Query {
  /** In lower case. */
  readonly phrase: string
  readonly signals: readonly string[]
}

interface Hit {
  readonly item: OpenModelNoteItem
  /** What the snippet is cut from; absent when nothing but the name may be shown. */
  readonly text?: string
}

/** Finds notes by their tokens, checks each against the note list, and ranks them. */
export class OpenModelNoteIndexSearch {
  private readonly database: OpenModelNoteIndexDatabase
  private readonly getNotes: (noteIds: readonly string[]) => Promise<readonly (StoredNote | undefined)[]>

  constructor(database: OpenModelNoteIndexDatabase, getNotes: OpenModelNoteIndexSearch['getNotes']) {
    this.database = database
    this.getNotes = getNotes
  }

  async search(
    keyword: string,
    range: OpenModelNoteTimeRange = {},
    limit = DEFAULT_LIMIT,
    context = NO_CLI_RANGE,
  ): Promise<OpenModelNoteItem[]> {
    const expression = toMatchExpression(keyword)
    if (!expression) return []
    const rows = this.database.all<Row>(
      `SELECT document.note_id AS noteId, title, summary, content_text AS content, is_encrypted AS isEncrypted
       FROM open_model_note_fts JOIN open_model_note_documents AS document USING (note_id)
       WHERE open_model_note_fts MATCH ? AND index_state = 'ready'
       ORDER BY bm25(open_model_note_fts, 0, 10, 5, 1)`,
      [expression],
    )
    const notes = await this.getNotes(rows.map((row) => row.noteId))
    const query = { phrase: Tokenizer.normalize(keyword.trim()), signals: Tokenizer.getQuerySignalTokens(keyword) }
    const hits = rows.flatMap((row, place) => {
      const note = notes[place]
      // A row under a note's former id is about to be replaced.
      const isWanted = note?.noteId === row.noteId && isLiveNote(note) && isCreatedInTimeRange(note, range)
      return (isWanted && toHit(row, note, query, context)) || []
    })
    return hits
      .toSorted(({ item: a }, { item: b }) => scoreOf(b) - scoreOf(a) || b.updateTime - a.updateTime)
      .slice(0, Math.min(Math.max(limit || DEFAULT_LIMIT, 1), MAX_LIMIT))
      .map(({ item, text }) => (text === undefined ? item : { ...item, matchSnippet: createSnippet(text, keyword) }))
  }
}

/** Only a signal token makes a hit; asking for single characters too would read half of all notes for nothing. */
function toMatchExpression(query: string): string {
  return Tokenizer.getQuerySignalTokens(query)
    .map((token) => `"${token.replaceAll('"', '""')}"`)
    .join(' OR ')
}

/** The text around the query, or else around its longest token. */
function createSnippet(text: string, query: string): string {
  const lower = text.toLocaleLowerCase()
  const length = (token: string) => Array.from(token).length
  const tokens = Tokenizer.tokenize(query)
    .filter((token) => length(token) > 1)
    .toSorted((a, b) => length(b) - length(a))
  const match = [query.trim().toLocaleLowerCase(), ...tokens].find((one) => lower.includes(one))
  if (match === undefined) return text.slice(0, SNIPPET.withoutMatch)
  const place = lower.indexOf(match)
  const [start, end] = [Math.max(0, place - SNIPPET.before), place + match.length + SNIPPET.after]
  return `${start > 0 ? '…' : ''}${text.slice(start, end)}${end < text.length ? '…' : ''}`
}

function toHit(row: Row, note: StoredNote, query: Query, context: OpenModelNoteCliAccessContext): Hit | undefined {
  const isEncrypted = note.isEncrypt === 1 || row.isEncrypted === 1
  const noteName = note.noteName || row.title
  const item = toNoteItem({ ...note, noteName, summary: row.summary, isEncrypt: Number(isEncrypted) }, context)
  if ((isEncrypted || item.isOutOfRange) && !Tokenizer.normalize(noteName).includes(query.phrase)) return undefined
  if (item.isOutOfRange) return { item: { ...item, matchSource: 'title' } }
  const match = findMatch(isEncrypted ? { ...row, summary: '', content: '' } : row, query)
  if (!match) return undefined
  const relevanceScore = match.score + Math.min(Math.log10(Math.max(1, item.updateTime)), SCORE.recency)
  const scored = { ...item, matchSource: match.source, relevanceScore }
  return isEncrypted ? { item: scored } : { item: scored, text: row[match.source] }
}

function findMatch(row: Row, { phrase, signals }: Query) {
  const fields = SOURCES.map((source) => ({ source, text: Tokenizer.normalize(row[source]) }))
  const countSignals = (text: string) => signals.filter((token) => Tokenizer.hasToken(text, token)).length
  const exact = fields.find(({ text }) => text.includes(phrase))
  const field = exact ?? fields.find(({ text }) => countSignals(text) > 0)
  const matched = field ? countSignals(field.text) : 0
  if (!field || !matched) return undefined
  const isNoise = signals.length === 1 && signals.every((token) => Tokenizer.isLowInformationToken(token))
  if (field.source === 'content' && isNoise) return undefined
  const bonus = (exact ? SCORE.exact : 0) + (matched > 1 ? SCORE.several : 0)
  return { source: field.source, score: SCORE[field.source] + bonus + (SCORE.coverage * matched) / signals.length }
}

const scoreOf = (item: OpenModelNoteItem): number => item.relevanceScore ?? 0
