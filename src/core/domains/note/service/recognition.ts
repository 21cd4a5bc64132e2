import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { writeWholeFile } from '../../../../base/node/whole_file.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { aigcApi } from '../../../platform/aigc/aigc_api.ts'
import { imageSize } from '../../../platform/images/image_utils.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { OcrContentBean } from '../../../platform/ocr/ocr_content_bean.ts'
import { type OcrResult, type StackedBlock, reorganizeText } from '../../../platform/ocr/reorganize_text.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { NoteDao } from '../repo/note_dao.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { uniqueTimestamp } from '../shared/unique_timestamp.ts'

/** The content of handwritten notes, as far as the desktop reads and changes it. */
export interface ComplexContent {
  isSelfOcr?: boolean
  pages?: ComplexPage[]
}

export interface ComplexPage {
  readonly id?: unknown
  src?: Record<string, string>
  blocks?: (ComplexBlock | null)[]
}

export interface ComplexBlock {
  readonly id?: unknown
  readonly type?: unknown
  readonly extendType?: unknown
  src?: Record<string, string>
}

export const WORDS = 'words.json'
export const WRITING = 'image.png'
const WRITING_BLOCK = 0
const IMAGE_BLOCK = 3
/** A picture that was written on. */
const WRITTEN_PICTURE = 3001

export const isWritten = ({ type, extendType }: ComplexBlock): boolean =>
  type === WRITING_BLOCK || (type === IMAGE_BLOCK && extendType === WRITTEN_PICTURE)

/** Without the empty places that the notebook's list may have. */
export const blocksIn = ({ blocks }: ComplexPage): ComplexBlock[] => (blocks ?? []).filter((block) => block !== null)

/** The blocks whose handwriting makes up the picture of the page. */
export const writtenBlocks = (page: ComplexPage): ComplexBlock[] =>
  blocksIn(page).filter((block) => isWritten(block) && isBareName(block.src?.[WRITING]))

interface PageRecognition {
  readonly bean: OcrContentBean
  /** Whether the cloud has read the picture at all. */
  readonly isRead: boolean
}

/**
 * Lets the cloud read the picture of a page. Each block of handwriting gets its words in a file; new names are entered
 * in the blocks of `page`.
 */
export async function getComplexOcrResult(
  imagePath: string,
  page: ComplexPage,
  noteId: string,
): Promise<PageRecognition> {
  const picture = await readFile(imagePath, 'base64')
  const { data: answer } = await aigcApi.getOcrResult(picture, UserContext.getInstance().userId)
  if (answer.code !== 200) {
    LOG_ERR('[recognition] refused', { noteId, code: answer.code })
    return { bean: new OcrContentBean(), isRead: false }
  }
  const blocks = writtenBlocks(page)
  const { bean, ofBlocks } = reorganizeText(
    (answer.data ?? {}) as OcrResult,
    await placesOf(imagePath, page, blocks, noteId),
  )
  for (const [place, words] of ofBlocks.entries()) {
    const block = blocks[place]
    const current = block?.src?.[WORDS]
    // Nothing found is no reason to lose what the notebook has read.
    if (!block || (!words.words.length && isBareName(current))) continue
    const name = isBareName(current) ? current : `local_${uniqueTimestamp()}.json`
    await writeWholeFile(pathOf(noteId, name), JSON.stringify(words))
    block.src = { ...block.src, [WORDS]: name }
  }
  return { bean, isRead: true }
}

/** Where each block's handwriting lies in the picture of the page, in parts of its width. */
async function placesOf(
  imagePath: string,
  page: ComplexPage,
  blocks: readonly ComplexBlock[],
  noteId: string,
): Promise<StackedBlock[]> {
  const { width } = await imageSize(imagePath)
  const heights = await Promise.all(
    blocks.map(async ({ src }) => {
      const path = pathOf(noteId, src?.[WRITING] ?? '')
      return existsSync(path) ? (await imageSize(path)).height / width : 0
    }),
  )
  let top = 0
  return blocks.map((block, place) => {
    const height = heights[place] ?? 0
    top += height
    return { index: page.blocks?.indexOf(block) ?? place, top: top - height, height }
  })
}

const pathOf = (noteId: string, name: string): string => NoteDao.getInstance().resourcePath(getRealId(noteId), name)
