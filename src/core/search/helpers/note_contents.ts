import { readFile } from 'node:fs/promises'
import { NOTE_TYPE } from '../../../base/constants.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { getAllTexts, type TextNode } from '../../../base/utils/string_utils.ts'
import { getNoteService } from '../../domains/note/service/note_kinds.ts'
import { noteResource } from '../../domains/note/shared/note_paths.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import type { KeywordPattern } from '../keyword_pattern.ts'
import { cleanMarkdownContent, textOfHtml, withoutPageHead } from '../plain_text.ts'

type Fields = Readonly<Record<string, unknown>>
/** Reads a resource of the note, or gives undefined when it is not here. */
type ReadResource = (name: unknown) => Promise<string | undefined>
/** Gives the text to show under the hit, or undefined when the note does not hold the keyword. */
type FindInNote = (
  content: Fields,
  keyword: KeywordPattern,
  read: ReadResource,
  note: StoredNote,
) => Promise<string | undefined>

interface Kind {
  readonly find: FindInNote
  readonly failure: string
}

const KINDS: Readonly<Record<string, Kind>> = {
  [NOTE_TYPE.RICH]: { find: findInRich, failure: '小笔记搜索异常' },
  [NOTE_TYPE.RECORD]: { find: findInRecord, failure: '录音笔记搜索异常' },
  [NOTE_TYPE.COMPLEX]: { find: findInComplex, failure: '写作笔记搜索异常' },
  [NOTE_TYPE.MIND]: { find: findInMind, failure: '思维导图笔记搜索异常' },
  [NOTE_TYPE.MIXTURE]: { find: findInMixture, failure: '融合笔记搜索异常' },
}

/** Searches a note's content. A note that cannot be read is logged and holds nothing. */
export async function findInContent(note: StoredNote, keyword: KeywordPattern): Promise<string | undefined> {
  const kind = KINDS[note.type ?? '']
  const service = getNoteService(note.type)
  if (!kind || !service) return undefined
  try {
    const stored = await service.getNoteDetailById(note.noteId)
    return stored ? await kind.find(contentOf(stored), keyword, resourcesOf(note.noteId), note) : undefined
  } catch (error) {
    LOG_ERR(`[search] ${kind.failure} noteId=${note.noteId}`, error)
    return undefined
  }
}

function findInRich({ html }: Fields, keyword: KeywordPattern): Promise<string | undefined> {
  const text = textOfHtml(typeof html === 'string' ? html : '')
  const place = keyword.search(text)
  return Promise.resolve(place < 0 ? undefined : text.slice(Math.max(0, place - 10), place + 20))
}

async function findInRecord({ text }: Fields, keyword: KeywordPattern, read: ReadResource, note: StoredNote) {
  const transcript = await read(fields(text)['onlineTransferTextPath'])
  if (transcript === undefined) return undefined
  const segments = list(JSON.parse(transcript)).map(({ content }) => (typeof content === 'string' ? content : ''))
  const chosen = segments.filter(keyword.hasAnyCharacter)
  const holds = (count: number) => keyword.matches((note.noteName ?? '') + chosen.slice(0, count).join(''))
  if (!chosen.length || !holds(chosen.length)) return undefined
  // More text never loses a hit, so the first segment that completes it is found by halving.
  let [below, enough] = [0, chosen.length]
  while (enough - below > 1) {
    const middle = (below + enough) >> 1
    if (holds(middle)) enough = middle
    else below = middle
  }
  const place = nthChosen(segments, keyword, enough)
  return (segments[place - 1] ?? '') + (segments[place] ?? '')
}

async function findInComplex({ pages }: Fields, keyword: KeywordPattern, read: ReadResource) {
  for (const block of list(pages).flatMap((page) => list(page['blocks']))) {
    const text = await textOfBlock(block, read)
    const shown = text === undefined ? undefined : around(text, keyword)
    if (shown !== undefined) return shown
  }
  return undefined
}

async function textOfBlock(block: Fields, read: ReadResource): Promise<string | undefined> {
  const src = fields(block['src'])
  if (Number(block['type']) === 0) {
    const words = await read(src['words.json'])
    return words === undefined ? undefined : wordsOf(JSON.parse(words))
  }
  if (Number(block['type']) !== 2) return undefined
  const text = await read(src['transfer.txt'] ?? src['txtContent'])
  return text === undefined ? undefined : textOfHtml(text)
}

async function findInMind({ src }: Fields, keyword: KeywordPattern, read: ReadResource) {
  const map = await read(fields(src)['mind_map.json'])
  return map === undefined ? undefined : around(getAllTexts(JSON.parse(map) as TextNode).join(''), keyword)
}

async function findInMixture({ pages }: Fields, keyword: KeywordPattern, read: ReadResource) {
  for (const page of list(pages)) {
    const stored = await read(fields(page['src'])['page.bin']).catch((error: unknown) => {
      LOG_ERR('[search] 读取融合笔记page.bin文件失败', error)
      return undefined
    })
    const text = cleanMarkdownContent(withoutPageHead(stored ?? ''))
    const place = text ? keyword.search(text) : -1
    if (place > 20) return `...${text.slice(place - 10, place + 30)}...`
    if (place >= 0) return text.length > 50 ? `${text.slice(0, 50)}...` : text
  }
  return undefined
}

function around(text: string, keyword: KeywordPattern): string | undefined {
  const place = keyword.search(text)
  if (place < 0) return undefined
  return place > 9 ? `...${text.slice(place - 5)}` : text
}

/** Where the segment stands that is the `count`th to hold a character of the keyword. */
function nthChosen(segments: readonly string[], keyword: KeywordPattern, count: number): number {
  let left = count
  return segments.findIndex((segment) => keyword.hasAnyCharacter(segment) && --left === 0)
}

function wordsOf(file: unknown): string {
  const { words } = fields(file)
  return Array.isArray(words) ? words.join('') : ''
}

function resourcesOf(noteId: string): ReadResource {
  return async (name) => {
    if (typeof name !== 'string' || !name) return undefined
    const { cachePath } = UserContext.getInstance()
    try {
      return await readFile(noteResource(cachePath, noteId, name), 'utf8')
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined
      throw error
    }
  }
}

/** Rich notes keep their text beside `content`; some older contents are stored as text. */
function contentOf({ html, content }: NoteJson): Fields {
  return { html, ...fields(typeof content === 'string' && content ? JSON.parse(content) : content) }
}

const fields = (value: unknown): Fields => (value && typeof value === 'object' ? (value as Fields) : {})
const list = (value: unknown): Fields[] => (Array.isArray(value) ? value.map(fields) : [])
