import { existsSync } from 'node:fs'
import { readFile, stat } from 'node:fs/promises'
import { extname } from 'node:path'
import { v1 as timeUuid } from 'uuid'
import { NOTE_ACTION_V2, NOTE_TYPE } from '../../../../base/constants.ts'
import type { FilesByRole, MixtureNoteContent, MixturePage } from '../../../../base/model/mixture_note_model.ts'
import {
  type NimbleRecord,
  extractMixtureNimblesFromContent,
  extractNimblesFromContent,
} from '../../../../base/model/nimble_model.ts'
import type { NoteJson, StoredNote, ThumbInfo } from '../../../../base/model/note_model.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { cutText } from '../../../../base/utils/string_utils.ts'
import { removeLeftover } from '../../../../base/node/whole_file.ts'
import { htmlOfPage } from '../../../../note_format/page_text/page_html.ts'
import { removeHtml } from '../../../../note_format/text/html_text.ts'
import { imageCompress, imageRotate } from '../../../platform/images/image_utils.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../platform/logging/core_log.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { localPath, withLocalCopy } from '../shared/image_files.ts'
import {
  blankPageLike,
  copyOfPage,
  inOrder,
  newContent,
  picturesInText,
  withPageAfter,
  withoutPage,
} from '../shared/mixture_pages.ts'
import { newRecord } from '../shared/new_record.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { asUnsent } from '../shared/unsent_edit.ts'
import { parseContent } from '../shared/file_renames.ts'
import { CAPTURE, MixturePageStore, TEXT, firstThumbnail, nameOf, pageAt, withPage } from './mixture_page_store.ts'
import { type CloudNoteDetail, contentOf } from './note_service.ts'

export const MIXTURE_NOTE_IMAGE_EXTENSIONS: readonly string[] = ['.png', '.jpg', '.jpe', '.jpeg', '.bmp']

const FILE_GROUPS = ['hwSrc', 'src', 'attachmentSrc'] as const
const SUMMARY_LENGTH = 100

type AddedPicture = { code: 0; objectName: string; dstPath: string } | { code: 1 | 2 }

/** Notes of pages that combine text, handwriting and sound. */
export class MixtureNoteService extends MixturePageStore {
  private static instance?: MixtureNoteService

  static getInstance(): MixtureNoteService {
    return (this.instance ??= new MixtureNoteService())
  }

  async getNimblesInNote(noteId: string): Promise<NimbleRecord[]> {
    const id = getRealId(noteId)
    return extractMixtureNimblesFromContent((await this.noteDao.getNoteJson(id, false))?.content, id)
  }

  /** `markdown` is the text of the first page. */
  async createMixtureNote(
    isTop: number,
    dir = '0',
    dirName = '默认',
    noteName = '无标题',
    markdown = '',
  ): Promise<StoredNote & NoteJson> {
    const summary = cutText(removeHtml(htmlOfPage(markdown)), SUMMARY_LENGTH)
    const record = newRecord({ type: NOTE_TYPE.MIXTURE, noteName, dirName, dir, isTop, summary })
    const { noteId, createTime: now } = record
    const text = markdown ? nameOf(await this.addChange(noteId, `${timeUuid()}.bin`, markdown, now)) : undefined
    const note = { type: NOTE_TYPE.MIXTURE, content: newContent(now, text), extContent: '' }
    await this.addNote(record, note)
    return { ...record, ...note }
  }

  /** `pageIds`: the ids in their new order, joined by ",". */
  moveMixtureNote(noteId: string, pageIds: string): Promise<boolean> {
    const ids = pageIds.split(',').map(Number)
    return this.isDone('moveMixtureNote', noteId, () =>
      this.editPages(noteId, ({ pages }) => ({ pages: inOrder(pages, ids) })),
    )
  }

  /** The pictures in the page's text stay: other pages may show them. */
  deleteMixtureNote(noteId: string, pageId: number): Promise<boolean> {
    return this.isDone('deleteMixtureNote', noteId, () =>
      this.editPages(
        noteId,
        ({ pages }, replace) => {
          const page = pages.find((one) => one.id === pageId)
          for (const name of [page?.src, page?.hwSrc].flatMap((files) => Object.values(files ?? {}))) replace(name)
          return { pages: withoutPage(pages, pageId) }
        },
        (content) => this.thumbnailOf(noteId, content),
      ),
    )
  }

  /** -1 for a page that is gone. */
  async placeOf(noteId: string, pageId: number): Promise<number> {
    return (await this.contentOf(noteId)).pages.findIndex(({ id }) => id === pageId)
  }

  /** Puts an empty page after the one at this place. */
  addMixtureNote(noteId: string, place: number): Promise<boolean> {
    return this.isDone('addMixtureNote', noteId, () =>
      this.editPages(noteId, ({ pages }) => {
        const page = pages[place]
        return { pages: page ? withPageAfter(pages, page, blankPageLike(page, Date.now())) : pages }
      }),
    )
  }

  /** The copy has files of its own. It is refused when one of them cannot be had. */
  copyMixtureNote(noteId: string, pageId: number): Promise<boolean> {
    const now = Date.now()
    return this.isDone('copyMixtureNote', noteId, async () => {
      const pageOf = ({ pages }: MixtureNoteContent) => pages.find((one) => one.id === pageId)
      let capture: string | undefined
      const missing = await this.missingFiles(noteId, (content) => {
        const page = pageOf(content)
        capture = page?.src?.[CAPTURE]
        return FILE_GROUPS.flatMap((group) => Object.values(page?.[group] ?? {}))
      })
      for (const name of missing)
        if (!(await this.fetchResource(noteId, name)) && name !== capture)
          throw new Error(`file of the page not found: ${name}`)
      await this.editPages(noteId, async (content) => {
        const page = pageOf(content)
        if (!page) return {}
        const files: Partial<MixturePage> = {}
        for (const group of FILE_GROUPS) files[group] = await this.copyFiles(noteId, page[group], now)
        return { pages: withPageAfter(content.pages, page, copyOfPage(page, files, now)) }
      })
    })
  }

  /** Minutes and transcript share a file, so minutes need one that is there. */
  saveMeetingsummary(noteId: string, html: string): Promise<boolean> {
    return this.isDone('saveMeetingsummary', noteId, async () => {
      const name = await this.changeTranscript(noteId, (transcript) => transcript && { ...transcript, html })
      if (!name) throw new Error('the note has no transcript')
    })
  }

  /**
   * Stores the page's picture; gives its stored name, or "" when there is none. The list shows the first page that was
   * captured, as it looks now.
   */
  async saveCaptureMixtureNote(noteId: string, place: number, path: string, pageId?: number): Promise<string> {
    let name = ''
    const isSaved = await this.isDone('saveCaptureMixtureNote', noteId, async () => {
      if (!(await stat(path)).size) throw new Error('the picture is empty')
      let isListed = false
      await this.editPages(
        noteId,
        async ({ pages }, replace) => {
          const listed = this.notes.getNoteByNoteId(noteId)?.thumbInfo?.thumbnail
          const page = pageId === undefined ? pages[place] : pages.find(({ id }) => id === pageId)
          if (!page) throw new Error(`no page ${place}`)
          name = nameOf(await this.addChangeCopy(noteId, `${timeUuid()}.png`, path, 'image', Date.now()))
          isListed = !listed || listed === page.src?.[CAPTURE]
          replace(page.src?.[CAPTURE], name)
          return { pages: withPage(pages, page, { src: { ...page.src, [CAPTURE]: name } }) }
        },
        () => (isListed ? { thumbnail: name } : undefined),
        undefined,
        { isDrawn: true },
      )
    })
    return isSaved ? name : ''
  }

  /** Stores the text of the page with this index. A page that is gone takes none: the caller has to know. */
  saveRichMixtureNote(
    noteId: string,
    index: number,
    text: string,
    hwCount?: number,
    summary?: string,
  ): Promise<boolean> {
    return this.isDone('saveRichMixtureNote', noteId, () =>
      this.editPages(
        noteId,
        async ({ pages }, replace) => {
          const page = pageAt(pages, index)
          if (!page) throw new Error(`no page ${index}`)
          const former = page.src?.[TEXT]
          const name = nameOf(await this.addChange(noteId, former || `${timeUuid()}.bin`, text, Date.now()))
          replace(former, name)
          const src = { ...page.src, [TEXT]: name }
          return { pages: withPage(pages, page, { src, ...(Number.isFinite(hwCount) ? { hwCount } : {}) }) }
        },
        undefined,
        summary === undefined ? undefined : { summary },
      ),
    )
  }

  /** `fragments`: JSON text of a list. The minutes in the same file stay. */
  async updateTransferText(
    noteId: string,
    fragments: string,
  ): Promise<{ code: 0; name: string } | { code: 1; msg: string }> {
    let name: string | undefined
    const isSaved = await this.isDone('updateTransferText', noteId, async () => {
      const recordFragmentList: unknown = JSON.parse(fragments)
      if (!Array.isArray(recordFragmentList)) throw new TypeError('no list of fragments')
      name = await this.changeTranscript(noteId, (transcript) => ({ ...transcript, recordFragmentList }))
    })
    return isSaved && name ? { code: 0, name } : { code: 1, msg: '保存记录笔记内容失败' }
  }

  /** For a picture that the page's text shows and the page does not list. Gives the time of the change, if any. */
  addAttachmentSrc(noteId: string, key: string, index: number): Promise<number | undefined> {
    return this.editPages(noteId, ({ pages }) => {
      const page = pageAt(pages, index)
      return page && { pages: withPage(pages, page, { attachmentSrc: { ...page.attachmentSrc, [key]: key } }) }
    })
  }

  /** Copies a picture into the page, a large one smaller. Code 2: not a picture that notes take. */
  async addImgFile(noteId: string, srcPath: string, index: number, objectName = ''): Promise<AddedPicture> {
    const source = localPath(srcPath)
    const extension = extname(source)
    if (!MIXTURE_NOTE_IMAGE_EXTENSIONS.includes(extension.toLowerCase())) return { code: 2 }
    if (!existsSync(source)) {
      LOG_ERR('addImgFile error', '用户id:', this.userId, '笔记id:', noteId, '图片路径:', source, '不存在')
      return { code: 1 }
    }
    const add = async (copy: string): Promise<AddedPicture> => {
      const smaller = `${copy}.smaller.jpg`
      try {
        const { compressed, outPath } = await imageCompress(copy, smaller)
        if (compressed) LOG_INF('addImgFile: 图片已压缩', noteId)
        const name = objectName || `pic_${Date.now()}${extension}`
        const wanted = compressed ? `${name.slice(0, name.length - extname(name).length)}.jpg` : name
        const file = await this.addChangeCopy(noteId, wanted, outPath, 'image', Date.now())
        if (file.code !== 0 || (await this.addImgFile2(noteId, {}, index, file.name))) return { code: 1 }
        return { code: 0, objectName: file.name, dstPath: this.pathOf(noteId, file.name) }
      } finally {
        if (!(await removeLeftover(smaller))) LOG_WRN('清理临时压缩文件失败', smaller)
      }
    }
    return withLocalCopy(source, add).catch((error: unknown) => {
      LOG_ERR('addImgFile error', '笔记id:', noteId, error)
      return { code: 1 }
    })
  }

  /** Lists a stored picture in the page; 1 when there is no such page. */
  async addImgFile2(noteId: string, _file: { size?: number }, index: number, name: string): Promise<0 | 1> {
    return (await this.addAttachmentSrc(noteId, name, index)) === undefined ? 1 : 0
  }

  async getAttachmentSrc(noteId: string, index: number): Promise<FilesByRole> {
    return pageAt((await this.contentOf(noteId)).pages, index)?.attachmentSrc ?? {}
  }

  async updatePageState(noteId: string, pageId: number, pageState: number): Promise<{ code: 0 | 1 }> {
    const isSaved = await this.isDone('更新页面状态异常', noteId, async () => {
      const updateTime = await this.editPages(noteId, ({ pages }) => {
        const page = pages.find((one) => one.id === pageId)
        if (!page) throw new Error(`更新页面状态异常 页面不存在 ${pageId}`)
        return { pages: withPage(pages, page, { pageState }) }
      })
      if (updateTime === undefined) throw new Error('更新页面状态异常 笔记不存在')
    })
    return { code: isSaved ? 0 : 1 }
  }

  /** Stores the picture turned clockwise under a new name. The page's text still shows the present one. */
  rotateAttachImage(
    noteId: string,
    key: string,
    index: number,
  ): Promise<{ code: 0; objectName: string; newPath: string } | { code: 1 }> {
    return inNoteQueue(noteId, async () => {
      const name = (await this.getAttachmentSrc(noteId, index))[key]
      const source = isBareName(name) ? this.pathOf(noteId, name) : ''
      if (!source || !existsSync(source)) return { code: 1 }
      const extension = extname(source)
      const turned = `${source}rot-${timeUuid()}${extension}`
      try {
        await imageRotate(source, turned)
        const now = Date.now()
        const objectName = nameOf(await this.addChangeCopy(noteId, `pic_${now}${extension}`, turned, 'image', now))
        if (await this.addImgFile2(noteId, {}, index, objectName)) return { code: 1 }
        return { code: 0, objectName, newPath: this.pathOf(noteId, objectName) }
      } catch (error) {
        LOG_ERR('[note] picture not turned', noteId, name, error)
        return { code: 1 }
      } finally {
        await removeLeftover(turned)
      }
    })
  }

  /** The stored names of the pictures in a page's text. */
  getImages(noteId: string, index: number): Promise<string[]> {
    return inNoteQueue(noteId, async () => {
      const page = pageAt((await this.contentOf(noteId)).pages, index)
      const name = page?.src?.[TEXT]
      const path = isBareName(name) ? this.pathOf(noteId, name) : ''
      return existsSync(path) ? this.getImageFromHtml(await readFile(path, 'utf8'), page?.attachmentSrc) : []
    })
  }

  getImageFromHtml(text = '', attachmentSrc: FilesByRole = {}): string[] {
    return picturesInText(text, attachmentSrc)
  }

  /** Takes over a whole content, given as JSON text. The time of the last change stays. */
  async saveMixtureNote(noteId: string, json: string, summary?: string): Promise<void> {
    await inNoteQueue(noteId, async () => {
      const id = getRealId(noteId)
      const stored = await this.noteDao.getNoteJson(id, false)
      if (!stored) throw new Error(`笔记内容不存在 ${id}`)
      const record = { ...this.notes.getNoteByNoteId(id), noteId: id, ...(summary ? { summary } : {}) }
      const content = await this.noteDao.stageNoteJson(
        id,
        asUnsent({ ...stored, content: parseContent(id, json) }, record, stored),
      )
      try {
        await Promise.all([
          this.noteListDao.updateNoteListV2({ noteId: id, localActionV2: NOTE_ACTION_V2.UPDATE }),
          this.notes.updateNoteProp({ noteId: id, ...(summary ? { summary } : {}) }),
        ])
      } catch (error) {
        await content.discard()
        throw error
      }
      await content.commit()
    })
  }

  protected override async beforeDownloadNoteJson(
    detail: CloudNoteDetail,
    noteId: string,
  ): Promise<{ noteJson: NoteJson; thumbInfo: ThumbInfo }> {
    const here = await this.noteDao.getReadableNoteJson(noteId)
    let thumbnail = firstThumbnail(here?.content)
    try {
      const content = contentOf(detail)
      thumbnail = firstThumbnail(content) ?? thumbnail
      const marks = extractNimblesFromContent(content, noteId, NOTE_TYPE.MIXTURE, { withDeleted: true })
      await NimbleDao.getInstance().replaceInNote(noteId, marks)
    } catch (error) {
      LOG_ERR('融合笔记关注星解析失败', noteId, error)
    }
    return { noteJson: detail as unknown as NoteJson, thumbInfo: thumbnail ? { thumbnail } : {} }
  }
}
