/** The text of each kind of note, from its stored content and the resource files that this names. */
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { type ComplexBlockView, type ComplexPageView, formatComplexNote } from '../../../../base/format-complex-note.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { type ByNoteType, ofNoteType } from '../../../../base/note_types.ts'
import { PAGE_STATE } from '../../../../base/model/mixture_note_model.ts'
import type { NoteJson } from '../../../../base/model/note_model.ts'
import { listOf, parseJson, textOf } from '../../../../base/read_values.ts'
import { htmlOfPage } from '../../../../note_format/page_text/page_html.ts'
import { markdownOfHtml } from '../../../../note_format/text/html_markdown.ts'
import { removeHtml } from '../../../../note_format/text/html_text.ts'
import {
  extractStructuredText,
  joinParts,
  readMindMarkdown,
  readOcrJson,
  readRecordLikeTextFile,
  readWordsJson,
  transcriptSegments,
  uniqueTextParts,
} from './resource_text.ts'

/** Markdown for who reads a note and cannot see it; plain text, without any sign that nobody wrote, for searches. */
export type TextForm = 'markdown' | 'plain'

interface Source {
  /** The text of a resource file of the note; empty when it is not there. */
  readonly read: (name: unknown) => Promise<string>
  readonly form: TextForm
  /** Pages that the notebook hides are read as well. */
  readonly withHidden?: boolean
}
type Reader = (note: NoteJson, source: Source) => string | Promise<string>

const READERS: ByNoteType<Reader> = {
  [NOTE_TYPE.RICH]: getRichContent,
  [NOTE_TYPE.RECORD]: getRecordContent,
  [NOTE_TYPE.COMPLEX]: getComplexContent,
  [NOTE_TYPE.MIND]: getMindContent,
  [NOTE_TYPE.MIXTURE]: getMixtureContent,
}

export const isReadableKind = (type: string | undefined): boolean => ofNoteType(READERS, type) !== undefined

export async function noteText(
  type: string,
  note: NoteJson,
  read: Source['read'],
  form: TextForm = 'markdown',
): Promise<string> {
  return ((await ofNoteType(READERS, type)?.(withContent(note), { read, form })) ?? '').trim()
}

/** What a search looks through one by one: each block of a writing note, each page of a notebook, else the whole text. */
export async function searchedTexts(type: string, note: NoteJson, read: Source['read']): Promise<string[]> {
  const source: Source = { read, form: 'plain', withHidden: true }
  const stored = withContent(note)
  if (type === NOTE_TYPE.COMPLEX) return (await readComplexPages(stored, source)).flat()
  if (type !== NOTE_TYPE.MIXTURE) return [await noteText(type, stored, read, 'plain')]
  const texts = [await readMixtureTranscript(stored, source), ...(await readMixturePages(stored, source))]
  return texts.some(Boolean) ? texts : [await readMixtureWords(stored, source)]
}

/** What the searched text of a recording consists of, in its order. */
export async function recordingSegments(note: NoteJson, read: Source['read']): Promise<string[]> {
  const stored = withContent(note)
  const written = getRecordPages(stored).flatMap((page) => page.split('\n'))
  return [...transcriptSegments(await readTranscript(stored, read)), ...written]
}

/** Some older contents are stored as text. */
const withContent = (note: NoteJson): NoteJson =>
  typeof note.content === 'string' ? { ...note, content: parseJson(note.content) } : note

const ofHtml = (html: string, { form }: Source): string => (form === 'plain' ? removeHtml(html) : markdownOfHtml(html))

/** What older versions stored as a note's text may lack signs and line ends, so its HTML counts. */
function getRichContent({ contentText, html }: NoteJson, source: Source): string {
  return ofHtml(textOf(html), source) || textOf(contentText)
}

async function getRecordContent(note: NoteJson, source: Source): Promise<string> {
  const transcript = readRecordLikeTextFile(await readTranscript(note, source.read), source.form)
  const handwriting = joinPages(getRecordPages(note), source, '##')
  const heading = source.form === 'plain' ? '' : '# 手写OCR'
  return joinParts([transcript, handwriting && joinParts([heading, handwriting], '\n\n')], '\n\n')
}

const readTranscript = ({ content }: NoteJson, read: Source['read']): Promise<string> =>
  read(fieldsOf(fieldsOf(content)['text'])['onlineTransferTextPath'])

const getRecordPages = ({ content }: NoteJson): string[] =>
  listOf(fieldsOf(fieldsOf(content)['record'])['pageList']).map(getRecordHandwritingContent)

function getRecordHandwritingContent(page: unknown): string {
  const { content, ocrText, hwText, imageList } = fieldsOf(page)
  const pictures = listOf(imageList)
    .map(fieldsOf)
    .map((image) => image['ocrText'] || image['content'] || image['text'])
  return uniqueTextParts([content, ocrText, hwText, ...pictures].map(extractStructuredText))
}

async function getComplexContent(note: NoteJson, source: Source): Promise<string> {
  const pages = (await readComplexPages(note, source)).map((texts) => joinParts(texts).trim())
  return pages.length > 1 ? joinPages(pages, source) : (pages[0] ?? '')
}

const readComplexPages = ({ content }: NoteJson, source: Source): Promise<string[][]> =>
  inOrder(formatComplexNote(content).pages, (page) => readComplexPage(page, source))

/** Text recognised for the whole page stands in for the words of its single blocks. */
async function readComplexPage(page: ComplexPageView, source: Source): Promise<string[]> {
  const { read } = source
  const src = fieldsOf(page.src)
  const converted =
    readOcrJson(await read(src['convertText.json'])) || readOcrJson(await read(src['convertText_v1.json']))
  const typed = ofHtml(await read(src['transfer.txt']), source)
  const blocks = await inOrder(page.blocks, (block) => getBlockContent(block, source, converted !== ''))
  return [converted, typed, ...blocks]
}

async function getBlockContent(block: ComplexBlockView, source: Source, hasConvertText: boolean): Promise<string> {
  const { read, form } = source
  const { _write, _audio, _text, _image, _title } = block
  if (_audio) return readRecordLikeTextFile(await read(_audio.text), form)
  if (_text) return ofHtml(await read(_text.text), source)
  if (_title) return read(_title.text)
  if (_image?.mind) return readMindMarkdown(await read(_image.mind), form)
  return hasConvertText ? '' : readWordsJson(await read((_write ?? _image)?.text))
}

async function getMindContent({ content }: NoteJson, { read, form }: Source): Promise<string> {
  return readMindMarkdown(await read(fieldsOf(fieldsOf(content)['src'])['mind_map.json']), form)
}

async function getMixtureContent(note: NoteJson, source: Source): Promise<string> {
  const transcript = await readMixtureTranscript(note, source)
  const pages = joinPages(await readMixturePages(note, source), source)
  return joinParts([transcript, pages], '\n\n') || readMixtureWords(note, source)
}

const readMixtureTranscript = async ({ content }: NoteJson, { read, form }: Source): Promise<string> =>
  readRecordLikeTextFile(await read(fieldsOf(fieldsOf(content)['audioSrc'])['audio.json']), form)

function readMixturePages({ content }: NoteJson, source: Source): Promise<string[]> {
  const { read, withHidden } = source
  const pages = listOf(fieldsOf(content)['pages'])
    .map(fieldsOf)
    .filter((page) => withHidden || page['pageState'] !== PAGE_STATE.HIDDEN)
    .toSorted((a, b) => Number(a['index']) - Number(b['index']))
  return inOrder(pages, async ({ hwSrc, src }) =>
    joinParts([
      await getMixturePageHandwritingContent(hwSrc, read),
      ofHtml(htmlOfPage(await read(fieldsOf(src)['page.bin'])), source),
    ]),
  )
}

/** The handwriting of the whole notebook, recognised in one go. */
const readMixtureWords = async ({ content }: NoteJson, { read }: Source): Promise<string> =>
  textOf(fieldsOf(parseJson(await read(fieldsOf(fieldsOf(content)['noteSrc'])['note_ocr_regular.json'])))['content'])

async function getMixturePageHandwritingContent(hwSrc: unknown, read: Source['read']): Promise<string> {
  const files = Object.entries(fieldsOf(hwSrc)).filter(([role]) => /^hw_total_trans.*\.json$/.test(role))
  return uniqueTextParts(await inOrder(files, async ([, name]) => readOcrJson(await read(name))))
}

/** A page without text is left out, and keeps its number. */
function joinPages(pages: readonly string[], { form }: Source, level = '#'): string {
  if (form === 'plain') return joinParts(pages)
  return joinParts(
    pages.map((text, place) => text && `${level} 第${place + 1}页\n\n${text}`),
    '\n\n',
  )
}

/** One file at a time: a notebook of many pages names thousands. */
async function inOrder<T, Text>(items: readonly T[], toText: (item: T) => Promise<Text>): Promise<Text[]> {
  const texts: Text[] = []
  for (const item of items) texts.push(await toText(item))
  return texts
}
