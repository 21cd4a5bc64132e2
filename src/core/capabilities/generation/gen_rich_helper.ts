/** Makes text notes out of handwriting, recordings and texts that pages have generated. Answers are events. */
import { type ComplexBlockView, formatComplexNote } from '../../../base/format-complex-note.ts'
import { formatRecordNote } from '../../../base/format-record-note.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { NOTE_SOURCE } from '../../../base/model/note_relations_model.ts'
import type { GenRichParams, GenRichRequest } from '../../../base/note_generation.ts'
import { writeWholeFile } from '../../../base/node/whole_file.ts'
import { ComplexNoteService } from '../../domains/note/service/complex_note_service.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'
import { NoteRelationsService } from '../../domains/note/service/note_relations_service.ts'
import type { ComplexContent } from '../../domains/note/service/recognition.ts'
import { getRealId } from '../../domains/note/shared/note_id_map.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../platform/logging/core_log.ts'
import { removeHtml } from '../../../note_format/text/html_text.ts'
import {
  addPic,
  addRoleName,
  addText,
  createRichNoteModel,
  storeTextNote,
  textNoteFor,
  type TextNoteModel,
} from './gen_rich_utils.ts'
import { fetchResource, readResourceText, resourcePath } from './note_resources.ts'
import { buildWritingOcrTextPlan, recombinationOcrDsDataNew } from './ocr_prompt.ts'
import { spokenParagraphs } from './spoken_paragraphs.ts'

const FAILED = '生成富文本失败'
const DONE = '生成富文本成功'

const complex = () => ComplexNoteService.getInstance()

/** The text and the pictures of a handwritten note. Nothing is written once `signal` is aborted. */
export async function complexToRich(request: GenRichRequest, signal?: AbortSignal): Promise<void> {
  const { noteId, img, text, params, mceStyle } = request
  const isWriting = params?.textNoteSource === NOTE_SOURCE.WRITING_OCR
  const hasText = text ?? params?.text ?? false
  await orFail(noteId, '写作生成富文本失败', async () => {
    const before = await transcribedText(noteId)
    if (hasText) await recogniseAll(noteId)
    const { record, content } = await sourceOf(noteId)
    ipcServer.send('gen_progress', { step: 2, msg: '正在解析文档结构' })
    // many pages take minutes: a text that was changed meanwhile stays a note, and the new one gets a note of its own
    const isReplacing = isWriting && before === (await transcribedText(noteId))
    const model = isReplacing
      ? await textNoteFor(record, NOTE_SOURCE.WRITING_OCR, mceStyle)
      : createRichNoteModel(record, isWriting ? NOTE_SOURCE.WRITING_OCR : 0, mceStyle)
    if (isWriting && hasText) await appendWritingOcrText(model, record.noteId, content as ComplexContent)
    for (const block of formatComplexNote(content).pages.flatMap(({ blocks }) => blocks)) {
      if (hasText && !isWriting) await appendBlockText(model, record.noteId, block)
      if (img) await appendBlockPicture(model, record.noteId, block)
    }
    if (signal?.aborted) return LOG_INF('[generation] cancelled', noteId)
    await storeTextNote(model, noteId, isWriting ? NOTE_SOURCE.WRITING_OCR : undefined)
  })
}

/** What was said in a recording, in paragraphs, and the pictures of its pages. */
export async function recordToRich({ noteId, img, text, params, mceStyle }: GenRichRequest): Promise<void> {
  await orFail(noteId, '记录生成富文本失败', async () => {
    const { record, content } = await sourceOf(noteId)
    ipcServer.send('gen_progress', { step: 2, msg: '正在解析文档结构' })
    const model = createRichNoteModel(record, 0, mceStyle)
    const { textId, pages } = formatRecordNote(content)
    if (text ?? params?.text) {
      const stored = await readResourceText(record.noteId, textId)
      if (stored === undefined) LOG_WRN('没有文本内容', noteId)
      for (const { isSpeaker, text: spoken } of spokenParagraphs(stored ? JSON.parse(stored) : []))
        (isSpeaker ? addRoleName : addText)(model.richNote, spoken)
    }
    for (const { pngPath, imageList } of img ? pages : [])
      for (const name of [pngPath, ...imageList]) {
        const path = await fetchResource(record.noteId, name, 'image')
        if (path) await addPic(model, path)
      }
    await storeTextNote(model, noteId)
  })
}

/** A text that a page has generated from a handwritten note. */
export async function complexDSToRich({ noteId, params = {}, mceStyle }: GenRichRequest): Promise<void> {
  await orFail(noteId, '[generation] page-made text not stored', async () => {
    const model = await pageMadeNote(noteId, params.textNoteSource, mceStyle)
    const dir = params.sourceDirId?.trim()
    const isNewInFolder = dir && !model.textNoteId
    const item = isNewInFolder ? { ...model.item, dir, dirName: params.sourceDirName?.trim() || '默认' } : model.item
    await storePageMade({ ...model, item }, noteId, params)
  })
}

/** The same from a recording. */
export async function recordSummaryDSToRich({ noteId, params = {}, mceStyle }: GenRichRequest): Promise<void> {
  await orFail(noteId, '[generation] page-made text not stored', async () =>
    storePageMade(await pageMadeNote(noteId, params.textNoteSource, mceStyle), noteId, params),
  )
}

/** Recognises a handwritten note and leaves the sentences in a file, for a page that has a model arrange them. */
export async function complexOcrToRich(noteId: string): Promise<void> {
  await orFail(noteId, 'do complexOcrJsonToHtml fail: ', async () => {
    const { code } = await complex().downloadOrcTxt(noteId)
    if (!code) throw new Error('do downloadOcrTxt fail: ')
    const ocrInfoPath = await complexToPrompt(noteId)
    ipcServer.send('gen_ocr_success', { originalNoteId: noteId, msg: DONE, type: 'complex_ocr', ocrInfoPath })
  })
}

export async function complexToPrompt(noteId: string): Promise<string> {
  const { record, content } = await sourceOf(noteId)
  const prompt = await recombinationOcrDsDataNew((content as ComplexContent).pages, record.noteId)
  LOG_INF(`[generation] prompt length=${prompt.length}`, noteId)
  const path = resourcePath(record.noteId, 'ocrPromptInfo.txt')
  await writeWholeFile(path, prompt)
  return path
}

/** Tells the page that nothing has come of its request. */
export async function orFail(noteId: string, what: string, make: () => Promise<void>): Promise<void> {
  try {
    await make()
  } catch (error) {
    LOG_ERR(what, noteId, error)
    ipcServer.send('gen_failure', { msg: FAILED, originalNoteId: noteId })
  }
}

/** The list record under the note's present id, and the content. */
export async function sourceOf(noteId: string): Promise<{ record: StoredNote; content: unknown }> {
  const record = NoteListService.getInstance().getNoteByNoteId(getRealId(noteId))
  const note = await complex().getNoteDetailById(noteId)
  if (!record || !note?.content) throw new Error(`笔记内容不存在 ${noteId}`)
  return { record, content: note.content }
}

async function transcribedText(noteId: string): Promise<unknown> {
  const existing = await NoteRelationsService.getInstance().textNoteOf(getRealId(noteId), NOTE_SOURCE.WRITING_OCR)
  return existing?.richDetail.html
}

/** Pages that cannot be read now keep what was recognised on them before. */
async function recogniseAll(noteId: string): Promise<void> {
  const tell = (args: { all: number; cur: number }) =>
    ipcServer.send('gen_progress', { step: 1, msg: '正在生成转写内容', args })
  try {
    await complex().downloadOrcTxt(noteId, undefined, undefined, tell)
  } catch (error) {
    LOG_ERR('生成小笔记，获取转写结果失败', noteId, error)
  }
}

/** One paragraph for each block of handwriting. */
async function appendWritingOcrText({ richNote }: TextNoteModel, noteId: string, content: ComplexContent) {
  for (const { pageId, blockId, objectName } of buildWritingOcrTextPlan(content)) {
    const json = await readResourceText(noteId, objectName)
    if (json === undefined) throw new Error(`WRITING_OCR_WORDS_MISSING:${String(pageId)}:${String(blockId)}`)
    const text = joinedWords(json).trimEnd()
    if (text) addText(richNote, text)
  }
}

async function appendBlockText({ richNote }: TextNoteModel, noteId: string, block: ComplexBlockView): Promise<void> {
  const { _write, _audio, _text, _image, _title } = block
  const file = [_write, _audio, _text, _image, _title].find(Boolean)?.text
  const stored = await readResourceText(noteId, file)
  if (!stored) return
  if (_write || _image) {
    try {
      addText(richNote, joinedWords(stored))
    } catch (error) {
      LOG_ERR('[generation] unreadable words', noteId, file, error)
    }
  } else if (_audio) addText(richNote, spokenText(stored))
  else if (_text) addText(richNote, removeHtml(stored))
  else addText(richNote, stored)
}

async function appendBlockPicture(model: TextNoteModel, noteId: string, block: ComplexBlockView): Promise<void> {
  const { _write, _image, _title } = block
  const isMerged = !!_image?.image && !!_image.writeImage
  const name = isMerged
    ? `${_image.writeImage}merge.png`
    : _image?.image || _image?.writeImage || _write?.image || _title?.image
  const path = await fetchResource(noteId, name, 'image')
  if (path) await addPic(model, path, isMerged)
}

const joinedWords = (json: string): string => {
  const { words } = fieldsOf(json ? JSON.parse(json) : {})
  return Array.isArray(words) ? words.map(wordText).join('') : ''
}

/** A block's file lists texts; older ones list records. */
function wordText(word: unknown): string {
  const text = typeof word === 'string' ? word : fieldsOf(word)['content']
  return typeof text === 'string' ? text : ''
}

function spokenText(stored: string): string {
  try {
    const items: unknown = JSON.parse(stored)
    return Array.isArray(items) ? items.map(wordText).join('') : stored
  } catch {
    return stored // older blocks hold the text itself
  }
}

async function pageMadeNote(noteId: string, textNoteSource = 0, mceStyle?: string): Promise<TextNoteModel> {
  const { record } = await sourceOf(noteId)
  return textNoteFor(record, textNoteSource, mceStyle)
}

async function storePageMade(model: TextNoteModel, noteId: string, params: GenRichParams): Promise<void> {
  const { html = '', contentText = '', textNoteSource = 0 } = params
  await storeTextNote(
    { ...model, richNote: { ...model.richNote, html, contentText, pages: [] } },
    noteId,
    textNoteSource,
  )
  ipcServer.send('gen_success', { originalNoteId: noteId, msg: DONE })
}
