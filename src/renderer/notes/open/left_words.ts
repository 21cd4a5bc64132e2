import { NOTE_TYPE } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { LEAST_TILES, type MixturePage, PAGE_HEADER } from '../../../base/model/mixture_note_model.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { fieldsOfJson, listOf, parseJsonOrObject, textOf } from '../../../base/read_values.ts'
import { escapeLine } from '../../../base/utils/string_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { unsentText } from '../../shared/unsent_text.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { readNoteText } from '../note_files.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'
import { activeDetailView } from './detail_views.ts'
import { backUpAll, defineOtherDrafts } from './drafts.ts'

/** What was typed for a note that was left before its text had come. It goes behind that text. */
interface LeftWords {
  readonly noteId: string
  readonly lines: readonly string[]
  /** When the first of them was left. A note that was not changed since has none of them. */
  readonly time?: number
}

/** Gives those of the lines that the note does not have. */
type NewLines = (isAtEnd: (some: readonly string[]) => boolean) => readonly string[]

const drafts = defineOtherDrafts<LeftWords>({
  type: 'left-words',
  store: (_key, words) => storeIn(resolveNoteIdAlias(words.noteId), words),
})

async function storeIn(noteId: string, words: LeftWords): Promise<CoreAnswer<unknown>> {
  const { lines, time = 0 } = words
  const { code, msg, data } = await coreApi.getNoteDetail(noteId)
  const { prop, note, revision = '' } = data ?? {}
  if (code !== 200) return { code, msg }
  if (!prop || !note) {
    // it was deleted for good: they get a note of their own, the same one at a second try
    const ownId = `local-${words.noteId}-${time}`
    if (noteId !== ownId) return storeIn(ownId, words)
    return coreApi.createNote({ noteId, ...wordsOfNote(lines[0], lines) })
  }
  const isUnchanged = (prop.updateTime ?? 0) < time
  const newLines: NewLines = (isAtEnd) => (isUnchanged ? lines : linesNotIn(lines, isAtEnd))
  if (note.type === NOTE_TYPE.RICH) return appendText(noteId, note, newLines, revision)
  if (note.type === NOTE_TYPE.MIXTURE) return writeOnPage(noteId, note, newLines, revision)
  return coreApi.renameNote(noteId, encodelg(lines.join(' ')))
}

const keyOf = (noteId: string): string => `left:${noteId}`

/** Fulfilled when none are on their way into the note: whoever opened it before would write over them. */
export const leftWordsSettled = (noteId: string): Promise<void> => drafts.settled(keyOf(noteId))

export function saveLeftWords(noteId: string, lines: readonly string[], time = Date.now()): void {
  const key = keyOf(noteId)
  const waiting = drafts.unsaved(key)
  void drafts.save(key, {
    noteId,
    lines: [...(waiting?.lines ?? []), ...lines],
    time: waiting ? (waiting.time ?? 0) : time,
  })
}

async function appendText(
  noteId: string,
  { html, contentText, extContent }: NoteJson,
  newLines: NewLines,
  revision: string,
): Promise<CoreAnswer<unknown>> {
  const before = textOf(html)
  const added = newLines((some) => before.endsWith(htmlOfLines(some)))
  if (!added.length) return { code: 200, msg: '' }
  const text = [textOf(contentText), ...added].join('\n')
  return coreApi.saveRichNote(noteId, text, before + htmlOfLines(added), textOf(extContent), revision)
}

async function writeOnPage(
  noteId: string,
  { content }: NoteJson,
  newLines: NewLines,
  revision: string,
): Promise<CoreAnswer<unknown>> {
  const [{ FusionNoteUtils, fileByRole, ownHeader }, { htmlToPageText }, { PAGE_SAVE_OPTIONS }] = await Promise.all([
    import('../../fusion/fusion_note_utils.ts'),
    import('../../fusion/page_text.ts'),
    import('../../../note_format/page_text/page_text_options.ts'),
  ])
  const page = fieldsOf(listOf(fieldsOfJson(content)['pages'])[0]) as Partial<MixturePage>
  const name = fileByRole(page.src, 'page.bin')
  const before = name ? (await readNoteText(noteId, name))?.replace(PAGE_HEADER, '').trimEnd() : ''
  if (before === undefined) return { code: 500, msg: '' }
  const pageText = (some: readonly string[]) => htmlToPageText(htmlOfLines(some), PAGE_SAVE_OPTIONS).trim()
  const rest = newLines((some) => before.endsWith(pageText(some)))
  if (!rest.length) return { code: 200, msg: '' }
  const added = pageText(rest)
  const text = FusionNoteUtils.createContentHeader(ownHeader()) + [before, added].filter(Boolean).join('\n')
  const summary = before ? undefined : rest.join(' ')
  return coreApi.saveRichMixtureNote(
    noteId,
    0,
    { pageId: page.id, content: text, hwCount: page.hwCount ?? LEAST_TILES, summary },
    revision,
  )
}

/** The first ones may be stored: their answer was lost, or more was typed before it came. */
function linesNotIn(lines: readonly string[], isAtEnd: (some: readonly string[]) => boolean): readonly string[] {
  for (let count = lines.length; count > 0; count--) if (isAtEnd(lines.slice(0, count))) return lines.slice(count)
  return lines
}

/** For a new note with this text. */
export const wordsOfNote = (title = '', text: readonly string[]) => ({
  noteName: encodelg(title),
  html: htmlOfLines(text),
  contentText: text.join('\n'),
})

export const htmlOfLines = (lines: readonly string[]): string =>
  lines.map((line) => `<p>${escapeLine(line)}</p>`).join('')

/** While somebody types for a text that is still to come, the words are on the disk only. */
export const backUpEarlyWords = (noteId: string, words: string): void =>
  unsentText('early_words').keep(words && JSON.stringify({ noteId, words, time: Date.now() }))

export function restoreEarlyWords(): void {
  const { noteId, words, time } = fieldsOf(parseJsonOrObject(unsentText('early_words').read()))
  if (!noteId || !words) return
  saveLeftWords(textOf(noteId), textOf(words).split('\n'), Number(time) || 0)
  handOver(() => backUpEarlyWords('', ''))
}

/** What was typed ahead stands in its note or in the queue by now: the write that backs it up there also drops it here. */
export function handOver(drop: () => void): void {
  activeDetailView()?.queueEdits?.()
  drop()
  void backUpAll()
}
