/** The text of each kind of note, from its stored content and the resource files that this names. */
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { type ComplexBlockView, type ComplexPageView, formatComplexNote } from '../../../../base/format-complex-note.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { PAGE_STATE } from '../../../../base/model/mixture_note_model.ts'
import type { NoteJson } from '../../../../base/model/note_model.ts'
import { removeHtml } from '../../../../base/utils/string_utils.ts'
import {
  extractStructuredText,
  formatRecordText,
  joinParts,
  listOf,
  parseJson,
  readMindMarkdown,
  readOcrJson,
  readRecordLikeTextFile,
  readWordsJson,
  textOf,
  uniqueTextParts,
} from './resource_text.ts'

/** The text of a resource file of the note; empty when it is not there. */
type Read = (name: unknown) => Promise<string>
type Reader = (note: NoteJson, read: Read) => string | Promise<string>

const READERS = new Map<string | undefined, Reader>([
  [NOTE_TYPE.RICH, getRichContent],
  [NOTE_TYPE.RECORD, getRecordContent],
  [NOTE_TYPE.COMPLEX, getComplexContent],
  [NOTE_TYPE.MIND, getMindContent],
  [NOTE_TYPE.MIXTURE, getMixtureContent],
])

export const isReadableKind = (type: string | undefined): boolean => READERS.has(type)

export async function noteText(type: string, note: NoteJson, read: Read): Promise<string> {
  return ((await READERS.get(type)?.(note, read)) ?? '').trim()
}

function getRichContent({ contentText, html }: NoteJson): string {
  return textOf(contentText) || removeHtml(textOf(html))
}

async function getRecordContent({ content }: NoteJson, read: Read): Promise<string> {
  const { text, record } = fieldsOf(content)
  const transcript = readRecordLikeTextFile(await read(fieldsOf(text)['onlineTransferTextPath']))
  const handwriting = withPageHeadings(listOf(fieldsOf(record)['pageList']).map(getRecordHandwritingContent), '##')
  return joinParts([transcript, handwriting && `# 手写OCR\n\n${handwriting}`], '\n\n')
}

function getRecordHandwritingContent(page: unknown): string {
  const { content, ocrText, hwText, imageList } = fieldsOf(page)
  const pictures = listOf(imageList)
    .map(fieldsOf)
    .map((image) => image['ocrText'] || image['content'] || image['text'])
  return uniqueTextParts([content, ocrText, hwText, ...pictures].map(extractStructuredText))
}

async function getComplexContent({ content }: NoteJson, read: Read): Promise<string> {
  const pages = await inOrder(formatComplexNote(content).pages, (page) => getComplexPageContent(page, read))
  return pages.length > 1 ? withPageHeadings(pages) : (pages[0] ?? '')
}

/** Text recognised for the whole page stands in for the words of its single blocks. */
async function getComplexPageContent(page: ComplexPageView, read: Read): Promise<string> {
  const src = fieldsOf(page.src)
  const converted =
    readOcrJson(await read(src['convertText.json'])) || readOcrJson(await read(src['convertText_v1.json']))
  const typed = removeHtml(await read(src['transfer.txt']))
  const blocks = await inOrder(page.blocks, (block) => getBlockContent(block, read, converted !== ''))
  return joinParts([converted, typed, ...blocks]).trim()
}

async function getBlockContent(block: ComplexBlockView, read: Read, hasConvertText: boolean): Promise<string> {
  const { _write, _audio, _text, _image, _title } = block
  if (_audio) return formatRecordText(await read(_audio.text))
  if (_text) return removeHtml(await read(_text.text))
  if (_title) return read(_title.text)
  if (_image?.mind) return readMindMarkdown(await read(_image.mind))
  return hasConvertText ? '' : readWordsJson(await read((_write ?? _image)?.text))
}

async function getMindContent({ content }: NoteJson, read: Read): Promise<string> {
  return readMindMarkdown(await read(fieldsOf(fieldsOf(content)['src'])['mind_map.json']))
}

async function getMixtureContent({ content }: NoteJson, read: Read): Promise<string> {
  const { audioSrc, pages, noteSrc } = fieldsOf(content)
  const transcript = readRecordLikeTextFile(await read(fieldsOf(audioSrc)['audio.json']))
  const shown = listOf(pages)
    .map(fieldsOf)
    .filter((page) => page['pageState'] !== PAGE_STATE.HIDDEN)
    .toSorted((a, b) => Number(a['index']) - Number(b['index']))
  const texts = await inOrder(shown, async ({ hwSrc, src }) =>
    joinParts([await getMixturePageHandwritingContent(hwSrc, read), (await read(fieldsOf(src)['page.bin'])).trim()]),
  )
  return (
    joinParts([transcript, withPageHeadings(texts)], '\n\n') ||
    textOf(fieldsOf(parseJson(await read(fieldsOf(noteSrc)['note_ocr_regular.json'])))['content'])
  )
}

async function getMixturePageHandwritingContent(hwSrc: unknown, read: Read): Promise<string> {
  const files = Object.entries(fieldsOf(hwSrc)).filter(([role]) => /^hw_total_trans.*\.json$/.test(role))
  return uniqueTextParts(await inOrder(files, async ([, name]) => readOcrJson(await read(name))))
}

/** A page without text is left out, and keeps its number. */
function withPageHeadings(pages: readonly string[], level = '#'): string {
  return joinParts(
    pages.map((text, place) => text && `${level} 第${place + 1}页\n\n${text}`),
    '\n\n',
  )
}

/** One file at a time: a notebook of many pages names thousands. */
async function inOrder<T>(items: readonly T[], toText: (item: T) => Promise<string>): Promise<string[]> {
  const texts: string[] = []
  for (const item of items) texts.push(await toText(item))
  return texts
}
