/** What was recognised in a handwritten note, as a list of sentences for a model. */
import { fieldsOf } from '../../../base/is_record.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { createSentence } from '../../platform/ocr/format_words.ts'
import { type RecognisedWord, type RectF, ValidWord } from '../../platform/ocr/ocr_content_bean.ts'
import {
  blocksIn,
  type ComplexContent,
  type ComplexPage,
  isWritten,
  WORDS,
} from '../../domains/note/service/recognition.ts'
import { readResourceText } from './note_resources.ts'

export interface DsOcrSentence {
  readonly content: string
  /** The lines that the sentence takes on its page. */
  readonly rectList: readonly RectF[]
}

const TITLE_BLOCK = 4

/** The files with the words of each block of handwriting, in reading order. */
export function buildWritingOcrTextPlan({ pages = [] }: ComplexContent) {
  return pages.flatMap((page) =>
    blocksIn(page).flatMap((block) => {
      const objectName = isWritten(block) ? block.src?.[WORDS] : undefined
      return objectName ? [{ pageId: page.id, blockId: block.id, objectName }] : []
    }),
  )
}

/** The prompt as JSON text. Pages without any handwriting are named, so that the model can tell pages apart. */
export async function recombinationOcrDsDataNew(
  pages: readonly ComplexPage[] | undefined,
  noteId: string,
): Promise<string> {
  if (!pages) return ''
  const sentenceList: DsOcrSentence[] = []
  for (const [place, page] of pages.entries()) {
    const title = await readResourceText(noteId, blocksIn(page).find(isTitle)?.src?.['transfer.txt'])
    if (title) sentenceList.push(createEmptySentence(`第${place + 1}页 【${title}】`))
    const recognised = await readResourceText(noteId, page.src?.['convertText_v1.json'])
    if (recognised !== undefined)
      sentenceList.push(
        ...runsOf(wordsOf(recognised))
          .map(getOcrSentence)
          .filter(({ content }) => content),
      )
    if (!title && recognised === undefined) sentenceList.push(createEmptySentence('（本页无手写内容）'))
  }
  return JSON.stringify({ sentenceList })
}

export function getOcrSentence(words: readonly ValidWord[]): DsOcrSentence {
  const content = words
    .map((word) => word.content)
    .join('')
    .trim()
  return { content, rectList: createSentence(words, 0).lineRectFList.map(({ rectF }) => rectF) }
}

/** The words in a page's file of recognised text; none when it cannot be read. */
export function wordsOf(json: string): ValidWord[] {
  try {
    const { words } = fieldsOf(JSON.parse(json))
    return Array.isArray(words) ? words.map((word) => new ValidWord(word as Partial<RecognisedWord>)) : []
  } catch (error) {
    LOG_ERR('[generation] unreadable recognition', error)
    return []
  }
}

const isTitle = ({ type }: { type?: unknown }): boolean => type === TITLE_BLOCK

const createEmptySentence = (content: string): DsOcrSentence => ({ content, rectList: [] })

/** Each run ends with the word that ends its sentence. */
function runsOf(words: readonly ValidWord[]): ValidWord[][] {
  const runs: ValidWord[][] = [[]]
  for (const word of words) {
    runs.at(-1)?.push(word)
    if (word.isEnd()) runs.push([])
  }
  return runs.filter((run) => run.length > 0)
}
