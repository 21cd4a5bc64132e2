import { existsSync } from 'node:fs'
import { mkdir, rm } from 'node:fs/promises'
import { dirname } from 'node:path'
import { formatComplexNote } from '../../../../base/format-complex-note.ts'
import { type NimbleRecord, nimbleComplex2Local } from '../../../../base/model/nimble_model.ts'
import type { NoteJson, ThumbInfo } from '../../../../base/model/note_model.ts'
import { writeWholeFile } from '../../../../base/node/whole_file.ts'
import { mergeWritePng, png2Jpg } from '../../../platform/images/image_utils.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../platform/logging/core_log.ts'
import { wordsToHtml } from '../../../platform/ocr/format_words.ts'
import type { RecognisedWord } from '../../../platform/ocr/ocr_content_bean.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { noteHooks } from '../shared/note_hooks.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { uniqueTimestamp } from '../shared/unique_timestamp.ts'
import { parseContent } from '../shared/file_renames.ts'
import { type CloudNoteDetail, NoteService, contentOf } from './note_service.ts'
import {
  type ComplexBlock,
  type ComplexContent,
  type ComplexPage,
  WORDS,
  WRITING,
  blocksIn,
  getComplexOcrResult,
  isWritten,
  writtenBlocks,
} from './recognition.ts'

const RECOGNISED_PAGE = 'convertText_v1.json'
const OWN_PAGE_FILE = /^convertText/
const MIND_MAP = 'mind_map.json'
const MIND_PICTURE = 'background_image.png'
const ALL_PAGES = -1

/** Fetches a cloud object of one note; true when it is at the path afterwards. */
interface PictureDownloader {
  downloadAttach(directory: 'image', objectName: string, path: string): Promise<boolean>
}

/** Handwritten pages of the notebook. */
export class ComplexNoteService extends NoteService {
  private static instance?: ComplexNoteService

  static getInstance(): ComplexNoteService {
    return (this.instance ??= new ComplexNoteService())
  }

  private readonly recognising = new Map<string, Promise<{ code: boolean; noteId: string }>>()

  /** What pages show of the blocks, in their order; strokes that belong together are one picture. */
  async getImages(noteId: string): Promise<string[]> {
    const { pages } = formatComplexNote(await this.contentOf(noteId))
    return pages
      .flatMap((page) => page.blocks)
      .flatMap(({ _write, _image, _title }) => {
        if (!_image) return _write?.image || _title?.image || []
        const { image, writeImage } = _image
        return (image && writeImage ? `${writeImage}merge.png` : image || writeImage) || []
      })
  }

  async getNimblesInNote(noteId: string): Promise<NimbleRecord[]> {
    const id = getRealId(noteId)
    const content = (await this.noteDao.getNoteJson(id, false))?.content
    if (!content) {
      LOG_WRN('[note] no content to find marks in', id)
      return []
    }
    return (formatComplexNote(content, true).nimbles ?? []).map((item) => nimbleComplex2Local(item, id))
  }

  complexToHtml(words: readonly Partial<RecognisedWord>[]) {
    return { code: true as const, ...wordsToHtml(words) }
  }

  /** Takes over a whole content, given as JSON text. A page that read it earlier does not undo what was recognised. */
  saveComplexNote(noteId: string, json: string, summary: string | undefined): Promise<number | undefined> {
    return this.saveContent(
      noteId,
      (stored) => {
        if (!stored) throw new Error(`笔记内容不存在 ${noteId}`)
        const content = parseContent(noteId, json) as ComplexContent
        const here = stored.content as ComplexContent | undefined
        if (here?.isSelfOcr) keepRecognised(here, content)
        return { ...stored, content }
      },
      () => ({ summary }),
    )
  }

  override saveWholeContent(noteId: string, json: string, summary?: string): Promise<number | undefined> {
    return this.saveComplexNote(noteId, json, summary)
  }

  /** Stores the text of one block; undefined when no block of this id takes a text. */
  saveComplexNoteText(noteId: string, filename: string, text: string, blockId: number): Promise<number | undefined> {
    return this.saveFiles(noteId, async (stored, replace) => {
      const content = stored.content as ComplexContent
      const role = (block: ComplexBlock) => ['transfer.txt', 'txtContent'].find((one) => block.src?.[one])
      const blocks = blocksOf(content, blockId).filter(role)
      const [first] = blocks
      if (!first) return undefined
      const former = first.src?.[role(first) ?? ''] || filename
      const file = await this.addChange(noteId, former, text, this.notes.getNoteByNoteId(noteId)?.createTime)
      if (file.code !== 0) return undefined
      for (const block of blocks) putFile(block, role(block) ?? '', file.name, replace)
      return { ...stored, content }
    })
  }

  /**
   * Stores the mind map of one block and its picture. 1 when the map cannot be read as one or no block takes it: then
   * everything stays as it was.
   */
  async updateComlexMind(
    noteId: string,
    filename: string,
    mindData: string,
    image: string,
    blockId: number,
  ): Promise<0 | 1> {
    try {
      const map: unknown = JSON.parse(mindData)
      if (typeof map !== 'object' || !map) throw new TypeError('not a mind map')
      const updateTime = await this.saveFiles(noteId, async (stored, replace) => {
        const content = stored.content as ComplexContent
        const blocks = blocksOf(content, blockId)
        const [first] = blocks
        if (!first) return undefined
        const created = this.notes.getNoteByNoteId(noteId)?.createTime
        const file = await this.addChange(noteId, first.src?.[MIND_MAP] || filename, mindData, created)
        if (file.code !== 0) return undefined
        for (const block of blocks) putFile(block, MIND_MAP, file.name, replace)
        // a map whose picture could not be drawn keeps its former one
        const picture = image && (await this.addImgChange(noteId, first.src?.[MIND_PICTURE] ?? '', image, created))
        if (picture && picture.code === 0) putFile(first, MIND_PICTURE, picture.name, replace)
        return { ...stored, content }
      })
      return updateTime === undefined ? 1 : 0
    } catch (error) {
      LOG_ERR('updateComlexMind error', noteId, error)
      return 1
    }
  }

  /** Puts the pictures of a page's handwriting together, from top to bottom. */
  async mergeWriteImage(paths: readonly string[], target: string): Promise<void> {
    const pictures = paths.filter((path) => /\.(?:jpe?g|png)$/i.test(path))
    const [first] = pictures
    if (!first) return
    if (pictures.length === 1) await png2Jpg(first, target)
    else await mergeWritePng(pictures, target)
  }

  /** Makes the picture of each page's handwriting, after fetching what is missing. */
  async downloadWriteImg(
    content: ComplexContent,
    noteId: string,
    downloader: PictureDownloader = this.downloaderOf(noteId),
  ): Promise<void> {
    for (const [place, page] of (content.pages ?? []).entries())
      await this.makePagePicture(page, place, noteId, downloader)
  }

  /**
   * Lets the cloud read the handwriting of one page, or of all with -1. What was read is stored also when another page
   * fails; then the code is false.
   */
  downloadOrcTxt(
    noteId: string,
    pageId: number = ALL_PAGES,
    _unused?: unknown,
    progress?: (step: { all: number; cur: number }) => void,
  ): Promise<{ code: boolean; noteId: string }> {
    const key = `${getRealId(noteId)}/${pageId}`
    const running = this.recognising.get(key)
    if (running) return running
    const run = this.recognise(noteId, pageId, progress).finally(() => this.recognising.delete(key))
    this.recognising.set(key, run)
    return run
  }

  /** What was recognised here stays with the pages and blocks that it belongs to. */
  protected override async beforeDownloadNoteJson(
    detail: CloudNoteDetail,
    noteId: string,
  ): Promise<{ noteJson: NoteJson; thumbInfo: ThumbInfo }> {
    let thumbInfo: ThumbInfo = {}
    let noteJson = detail as unknown as NoteJson
    try {
      const content = contentOf(detail) as ComplexContent
      const { mThumbnailPath: thumbnail, nimbles = [] } = formatComplexNote(content, true)
      if (typeof thumbnail === 'string' && thumbnail) thumbInfo = { thumbnail }
      await NimbleDao.getInstance().replaceInNote(
        noteId,
        nimbles.map((item) => nimbleComplex2Local(item, noteId)),
      )
      const here = (await this.noteDao.getNoteJson(noteId, false))?.content as ComplexContent | undefined
      if (here?.isSelfOcr) {
        keepRecognised(here, content)
        noteJson = { ...noteJson, content: JSON.stringify(content) }
      }
    } catch (error) {
      LOG_ERR('同步时处理本地转写异常', noteId, error)
    }
    return { noteJson, thumbInfo }
  }

  private async recognise(
    noteId: string,
    pageId: number,
    progress?: (step: { all: number; cur: number }) => void,
  ): Promise<{ code: boolean; noteId: string }> {
    const pages = (await this.contentOf(noteId)).pages ?? []
    const read: ComplexPage[] = []
    let isComplete = pageId === ALL_PAGES || pages.some((page) => Number(page.id) === pageId)
    for (const [place, page] of pages.entries()) {
      if (pageId !== ALL_PAGES && Number(page.id) !== pageId) continue
      progress?.({ all: pages.length, cur: place })
      if (!writtenBlocks(page).length) continue
      try {
        if (await this.recognisePage(page, place, noteId)) read.push(page)
      } catch (error) {
        LOG_ERR(`[recognition] failed page=${place}`, noteId, error)
        isComplete = false
      }
    }
    if (read.length) await this.saveRecognised(noteId, read)
    return { code: isComplete, noteId }
  }

  /** Whether words were found; fails when nobody could look for any. */
  private async recognisePage(page: ComplexPage, place: number, noteId: string): Promise<boolean> {
    const picture = await this.makePagePicture(page, place, noteId, this.downloaderOf(noteId))
    if (!picture) throw new Error(`第${place}页图片手写块合成图片不存在`)
    const { bean, isRead } = await getComplexOcrResult(picture, page, noteId)
    if (!isRead) throw new Error('the cloud has not read the page')
    if (!bean.words.length) return false
    const name = `convertText${uniqueTimestamp()}.json`
    await writeWholeFile(this.pathOf(noteId, name), JSON.stringify(bean))
    const file = await this.addChangeItem(noteId, { fid: name, type: 'attachment' })
    if (file.code !== 0) throw new Error('the result could not be recorded')
    LOG_INF('[recognition] page read', { noteId, place, name })
    page.src = { ...page.src, [RECOGNISED_PAGE]: name }
    return true
  }

  /** Enters what was read in the content as it stands now: the user and the sync went on meanwhile. */
  private async saveRecognised(noteId: string, read: readonly ComplexPage[]): Promise<void> {
    const former: string[] = []
    await this.editNote(noteId, (stored) => {
      if (!stored?.content) throw new Error(`笔记内容不存在 ${noteId}`)
      const content = stored.content as ComplexContent
      for (const page of content.pages ?? []) {
        const name = page.src?.[RECOGNISED_PAGE]
        if (name && OWN_PAGE_FILE.test(name) && read.some((one) => one.id === page.id)) former.push(name)
      }
      keepRecognised({ pages: [...read] }, content)
      return { ...stored, content }
    })
    for (const name of former) await this.dropResource(noteId, name)
  }

  /** The path of the picture, or undefined when the page has no handwriting or a part of it cannot be had. */
  private async makePagePicture(
    page: ComplexPage,
    place: number,
    noteId: string,
    downloader: PictureDownloader,
  ): Promise<string | undefined> {
    const target = this.pathOf(noteId, `merged${place}.jpg`)
    try {
      await mkdir(dirname(target), { recursive: true })
      await rm(target, { force: true })
      const paths: string[] = []
      for (const { src } of writtenBlocks(page)) {
        const name = src?.[WRITING] ?? ''
        const path = this.pathOf(noteId, name)
        if (!existsSync(path)) await downloader.downloadAttach('image', name, path)
        paths.push(path)
      }
      await this.mergeWriteImage(paths, target)
      return existsSync(target) ? target : undefined
    } catch (error) {
      LOG_ERR('下载手写图png出错', noteId, error)
      return undefined
    }
  }

  private downloaderOf(noteId: string): PictureDownloader {
    return {
      downloadAttach: (directory, name, path) => noteHooks.downloadAttach(getRealId(noteId), directory, name, path),
    }
  }

  private async contentOf(noteId: string): Promise<ComplexContent> {
    const note = await this.getNoteDetailById(noteId)
    if (!note?.content) throw new Error(`笔记内容不存在 ${noteId}`)
    return note.content as ComplexContent
  }

  private pathOf(noteId: string, name: string): string {
    return this.noteDao.resourcePath(getRealId(noteId), name)
  }
}

const blocksOf = ({ pages = [] }: ComplexContent, blockId: number): ComplexBlock[] =>
  pages.flatMap(blocksIn).filter((block) => Number(block.id) === blockId)

function putFile(
  block: ComplexBlock,
  role: string,
  name: string,
  replace: (former: string | undefined, name: string) => void,
): void {
  replace(block.src?.[role], name)
  block.src = { ...block.src, [role]: name }
}

/** Words belong to the picture from which they were read; for another picture the incoming ones are better. */
function keepRecognised(here: ComplexContent, incoming: ComplexContent): void {
  incoming.isSelfOcr = true
  for (const page of here.pages ?? []) {
    const target = incoming.pages?.find((one) => one.id === page.id)
    if (!target) continue
    const result = page.src?.[RECOGNISED_PAGE]
    if (result && OWN_PAGE_FILE.test(result)) target.src = { ...target.src, [RECOGNISED_PAGE]: result }
    for (const block of blocksIn(page).filter(isWritten)) {
      const same = blocksIn(target).find((one) => one.id === block.id)
      const words = block.src?.[WORDS]
      const isSamePicture = same?.src?.[WRITING] === block.src?.[WRITING]
      if (same && words && (isSamePicture || !same.src?.[WORDS])) same.src = { ...same.src, [WORDS]: words }
    }
  }
}
