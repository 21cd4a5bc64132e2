import { NOTE_TYPE } from '../../../base/constants.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { getAllTexts, type TextNode } from '../../../base/utils/string_utils.ts'
import { noteResource } from '../../domains/note/shared/note_paths.ts'
import type { KeywordPattern } from '../keyword_pattern.ts'
import { cleanMarkdownContent, textOfHtml, withoutPageHead } from '../plain_text.ts'

type Fields = Readonly<Record<string, unknown>>
export type SearchedNote = Pick<StoredNote, 'noteId' | 'noteName' | 'type'>

export interface NoteFiles {
  /** Reads a resource of the note, or gives undefined when it is not here. */
  readonly read: (name: unknown) => Promise<string | undefined>
  /** Hears of a page that cannot be read. The search goes on with the next one, unless this fails. */
  readonly skipPage: (error: unknown) => undefined
}

type FindInNote = (
  content: Fields,
  keyword: KeywordPattern,
  files: NoteFiles,
  note: SearchedNote,
) => Promise<string | undefined>

interface Kind {
  readonly find: FindInNote
  readonly failure: string
}

export const KINDS: Readonly<Record<string, Kind>> = {
  [NOTE_TYPE.RICH]: { find: findInRich, failure: '小笔记搜索异常' },
  [NOTE_TYPE.RECORD]: { find: findInRecord, failure: '录音笔记搜索异常' },
  [NOTE_TYPE.COMPLEX]: { find: findInComplex, failure: '写作笔记搜索异常' },
  [NOTE_TYPE.MIND]: { find: findInMind, failure: '思维导图笔记搜索异常' },
  [NOTE_TYPE.MIXTURE]: { find: findInMixture, failure: '融合笔记搜索异常' },
}

/** Gives the text to show under the hit, or undefined when the note's content does not hold the keyword. */
export async function findInNote(
  note: SearchedNote,
  stored: NoteJson,
  keyword: KeywordPattern,
  files: NoteFiles,
): Promise<string | undefined> {
  return KINDS[note.type ?? '']?.find(contentOf(stored), keyword, files, note)
}

/** How `NoteFiles` reads the resources of a note, whether `readText` waits for the disk or not. */
export function resourceReader(
  dataFolder: string,
  noteId: string,
  readText: (path: string) => string | Promise<string>,
): NoteFiles['read'] {
  return async (name) => {
    if (typeof name !== 'string' || !name) return undefined
    try {
      return await readText(noteResource(dataFolder, noteId, name))
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined
      throw error
    }
  }
}

function findInRich({ html }: Fields, keyword: KeywordPattern): Promise<string | undefined> {
  const text = textOfHtml(typeof html === 'string' ? html : '')
  const place = keyword.search(text)
  return Promise.resolve(place < 0 ? undefined : shortly(text, place))
}

async function findInRecord({ text }: Fields, keyword: KeywordPattern, { read }: NoteFiles, note: SearchedNote) {
  const transcript = await read(fields(text)['onlineTransferTextPath'])
  if (transcript === undefined) return undefined
  // Each segment holds a word or less, so only the whole text tells which words stand side by side.
  const segments = list(JSON.parse(transcript)).map(({ content }) => (typeof content === 'string' ? content : ''))
  const name = note.noteName ?? ''
  const said = segments.join('')
  const place = keyword.search(name + said)
  return place < 0 ? undefined : shortly(said, Math.max(0, place - name.length))
}

async function findInComplex({ pages }: Fields, keyword: KeywordPattern, { read }: NoteFiles) {
  for (const block of list(pages).flatMap((page) => list(page['blocks']))) {
    const text = await textOfBlock(block, read)
    const shown = text === undefined ? undefined : around(text, keyword)
    if (shown !== undefined) return shown
  }
  return undefined
}

async function textOfBlock(block: Fields, read: NoteFiles['read']): Promise<string | undefined> {
  const src = fields(block['src'])
  if (Number(block['type']) === 0) {
    const words = await read(src['words.json'])
    return words === undefined ? undefined : wordsOf(JSON.parse(words))
  }
  if (Number(block['type']) !== 2) return undefined
  const text = await read(src['transfer.txt'] ?? src['txtContent'])
  return text === undefined ? undefined : textOfHtml(text)
}

async function findInMind({ src }: Fields, keyword: KeywordPattern, { read }: NoteFiles) {
  const map = await read(fields(src)['mind_map.json'])
  return map === undefined ? undefined : around(getAllTexts(JSON.parse(map) as TextNode).join(''), keyword)
}

async function findInMixture({ pages }: Fields, keyword: KeywordPattern, { read, skipPage }: NoteFiles) {
  for (const page of list(pages)) {
    const stored = await read(fields(page['src'])['page.bin']).catch(skipPage)
    const text = cleanMarkdownContent(withoutPageHead(stored ?? ''))
    const place = text ? keyword.search(text) : -1
    if (place > 20) return `...${text.slice(place - 10, place + 30)}...`
    if (place >= 0) return text.length > 50 ? `${text.slice(0, 50)}...` : text
  }
  return undefined
}

const shortly = (text: string, place: number) => text.slice(Math.max(0, place - 10), place + 20)

function around(text: string, keyword: KeywordPattern): string | undefined {
  const place = keyword.search(text)
  if (place < 0) return undefined
  return place > 9 ? `...${text.slice(place - 5)}` : text
}

function wordsOf(file: unknown): string {
  const { words } = fields(file)
  return Array.isArray(words) ? words.join('') : ''
}

/** Rich notes keep their text beside `content`; some older contents are stored as text. */
function contentOf({ html, content }: NoteJson): Fields {
  return { html, ...fields(typeof content === 'string' && content ? JSON.parse(content) : content) }
}

const fields = (value: unknown): Fields => (value && typeof value === 'object' ? (value as Fields) : {})
const list = (value: unknown): Fields[] => (Array.isArray(value) ? value.map(fields) : [])
