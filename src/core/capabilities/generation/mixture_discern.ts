/** Brings the handwriting and the typed text of a mixture note into reading order, as the material for a model. */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { fieldsOf } from '../../../base/is_record.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { type MixtureNoteContent, type MixturePage, PAGE_STATE } from '../../../base/model/mixture_note_model.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import { NO_PLACE, type RecognisedWord, type RectF } from '../../platform/ocr/ocr_content_bean.ts'
import { calculateParagraphRects, type PageSizes, type RegularParagraph, SizesConfig } from './mixture_text_layer.ts'
import { readResourceText } from './note_resources.ts'

/** The organised note as it is stored; the page hands it on to a model. */
interface AiDiscernBean {
  readonly sentenceList: readonly { readonly content: string; readonly rectList: readonly RectF[] }[]
}

type Organised =
  | { readonly success: true; readonly aiDiscernBean: AiDiscernBean }
  | { readonly success: false; readonly error: string }

/** Pages without any text are left out and not counted. */
export async function organizeContent(
  { pages, source }: MixtureNoteContent,
  noteId: string,
  read: typeof readResourceText = readResourceText,
): Promise<Organised> {
  try {
    const sizes = source === 'K7' ? SizesConfig.K7 : SizesConfig.K9
    const paragraphs: RegularParagraph[] = []
    let number = 0
    for (const page of pages) {
      if (page.pageState === PAGE_STATE.HIDDEN) {
        LOG_INF(`跳过隐藏页面: index=${page.index}`)
        continue
      }
      const onPage = await paragraphsOf(page, sizes, (name) => read(noteId, name))
      if (onPage.length) paragraphs.push({ content: `第${++number}页`, bounds: NO_PLACE }, ...onPage)
      // other requests are answered between two pages
      await nextTurn()
    }
    if (!paragraphs.length) return { success: false, error: '无有效内容' }
    LOG_INF(`内容组织完成，共 ${paragraphs.length} 个段落`)
    return { success: true, aiDiscernBean: convertToAiDiscernBean(paragraphs) }
  } catch (error) {
    LOG_ERR('组织内容失败', noteId, error)
    return { success: false, error: errorMessage(error) || '未知错误' }
  }
}

const convertToAiDiscernBean = (paragraphs: readonly RegularParagraph[]): AiDiscernBean => ({
  sentenceList: paragraphs.map(({ content, bounds }) => ({ content, rectList: [bounds] })),
})

/** Sorted by the middle of their height; at the same height handwriting comes first. */
async function paragraphsOf(
  page: MixturePage,
  sizes: PageSizes,
  read: (name: unknown) => Promise<string | undefined>,
): Promise<RegularParagraph[]> {
  const [written, typed] = await Promise.all([
    readPart(page.hwSrc?.['hw_total_trans.json'], '读取手写识别文件失败', read, (text) =>
      convertRegularParagraph(JSON.parse(text)),
    ),
    readPart(page.src?.['page.bin'], '读取文本层文件失败', read, (text) => calculateParagraphRects(text, sizes)),
  ])
  const middle = ({ bounds }: RegularParagraph) => (bounds.top + bounds.bottom) / 2
  return [...written, ...typed].toSorted((a, b) => middle(a) - middle(b))
}

/** What cannot be read is left out; the rest of the page is still worth having. */
async function readPart(
  name: string | undefined,
  failure: string,
  read: (name: unknown) => Promise<string | undefined>,
  parse: (text: string) => RegularParagraph[],
): Promise<RegularParagraph[]> {
  if (!name) return []
  try {
    const text = await read(name)
    return text ? parse(text) : []
  } catch (error) {
    LOG_ERR(`${failure}: ${name}`, error)
    return []
  }
}

/** Recognised words as lines. A word may hold line feeds, and then belongs to several. */
export function convertRegularParagraph(recognition: unknown): RegularParagraph[] {
  const { words } = fieldsOf(recognition)
  const lines: RecognisedWord[][] = [[]]
  for (const word of Array.isArray(words) ? (words as RecognisedWord[]) : []) {
    for (const [place, content] of word.content.split('\n').entries()) {
      if (place) lines.push([])
      if (content) lines.at(-1)?.push({ ...word, content })
    }
  }
  return lines
    .map((line) => ({ content: line.map(({ content }) => content).join(''), bounds: around(line) }))
    .filter(({ content }) => content.trim())
}

const around = (line: readonly RecognisedWord[]): RectF => ({
  left: Math.min(...line.map(({ rectF }) => rectF.left)),
  top: Math.min(...line.map(({ rectF }) => rectF.top)),
  right: Math.max(...line.map(({ rectF }) => rectF.right)),
  bottom: Math.max(...line.map(({ rectF }) => rectF.bottom)),
})
