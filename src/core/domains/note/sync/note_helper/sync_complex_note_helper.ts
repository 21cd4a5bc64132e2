import { existsSync } from 'node:fs'
import { readFile, rm } from 'node:fs/promises'
import { NOTE_TYPE } from '../../../../../base/constants.ts'
import {
  type ComplexBlockView,
  type ComplexNoteView,
  formatComplexNote,
} from '../../../../../base/format-complex-note.ts'
import type { StoredNote, ThumbInfo } from '../../../../../base/model/note_model.ts'
import { writeWholeFile } from '../../../../../base/node/whole_file.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import type { Result } from '../../../../../base/result.ts'
import { imageOverlay, imageWidth } from '../../../../platform/images/image_utils.ts'
import { LOG_ERR, LOG_INF } from '../../../../platform/logging/core_log.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { ComplexNoteService } from '../../service/complex_note_service.ts'
import { isLocalId } from '../../shared/note_id_map.ts'
import type { NoteUpload, NoteUploadAnswer } from '../note_api.ts'
import { type PlannedDownload, fetchFiles } from './download_plan.ts'
import { type DraftLevel, SyncNoteHelper } from './sync_note_helper.ts'
import { type Margins, USUAL_MARGINS, type WordsFile, formParagraphs, joinLines, marginsOf } from './words_layout.ts'

/** Handwritten pages: the notebook writes them, the desktop changes their list fields, marks and mind maps. */
export class SyncComplexNoteHelper extends SyncNoteHelper {
  private static instance?: SyncComplexNoteHelper

  static getInstance(): SyncComplexNoteHelper {
    return (this.instance ??= new SyncComplexNoteHelper())
  }

  readonly type = NOTE_TYPE.COMPLEX
  readonly service = ComplexNoteService.getInstance()
  protected readonly texts = {
    create: '写作笔记不支持创建',
    createBroke: '写作笔记不支持创建',
    updateRefused: '上传写作笔记失败',
    update: '上传写作笔记',
    updateBroke: '上传写作笔记失败',
  }

  async doMakeDraft(noteId: string): Promise<ThumbInfo> {
    const thumbnail = (await this.viewOf(noteId))?.mThumbnailPath
    return typeof thumbnail === 'string' && thumbnail ? { thumbnail } : {}
  }

  async downloadAttachments(noteId: string, draft: DraftLevel = 0): Promise<boolean> {
    try {
      const view = await this.viewOf(noteId)
      if (!view) return true
      const isFetched = await fetchFiles(noteId, filesOf(view, draft))
      const isPrepared = await this.prepare(noteId, view)
      // Only a full download can tell that nothing is missing.
      return isFetched && isPrepared && draft === 0
    } catch (error) {
      LOG_ERR('写作笔记下载异常', noteId, error)
      return false
    }
  }

  /** The large pictures go. The mark stays: pages fetch what they show. */
  async cleanAttachments(noteId: string): Promise<boolean> {
    const view = await this.viewOf(noteId)
    const unsent = await this.service.getUnsentFiles(noteId)
    const pictures = (view?.pages ?? []).flatMap((page) => [
      thumbnailOf(page.src),
      ...page.blocks.map(({ _write, _image }) => _write?.image ?? _image?.image),
    ])
    const unneeded = pictures.filter(isBareName).filter((name) => !unsent.has(name))
    await Promise.all(unneeded.map((name) => rm(pathOf(noteId, name), { force: true })))
    LOG_INF('清除写作缓存', noteId)
    return true
  }

  /** Forms the paragraphs of a file of recognised words. What was recognised here has its line ends already. */
  async wordsJsonParse(path: string, margins: Margins, isOwn = false): Promise<void> {
    const text = existsSync(path) ? await readFile(path, 'utf8') : ''
    if (!text) return
    const { regions = [], words = [] } = JSON.parse(text) as Partial<WordsFile>
    if (!words.length) return
    const formed = JSON.stringify(formParagraphs(isOwn ? { regions, words } : joinLines({ regions, words }), margins))
    if (formed !== text) await writeWholeFile(path, formed)
  }

  protected uploadContent(note: NoteUpload): Promise<NoteUploadAnswer> {
    return this.api.uploadNoteFile(note)
  }

  /** Only a conflict copy is uploaded as a new note. */
  protected override doRemoteCreate(record: StoredNote): Promise<Result> {
    if (record.oldNoteId && isLocalId(record.noteId)) return super.doRemoteCreate(record)
    return Promise.reject(new Error(`写作笔记不支持创建${record.noteId}`))
  }

  private async viewOf(noteId: string): Promise<ComplexNoteView | undefined> {
    const content = (await this.service.getNoteDetailById(noteId))?.content
    return content ? formatComplexNote(content) : undefined
  }

  /** Converts the fetched files for display. An unreadable one does not stop the others. */
  private async prepare(noteId: string, { pages, isSelfOcr }: ComplexNoteView): Promise<boolean> {
    const blocks = pages.flatMap((page) => page.blocks)
    const margins = await this.marginsOf(noteId, blocks)
    let isComplete = true
    for (const { _write, _image } of blocks) {
      const words = _write?.image ? _write.text : _image?.text
      try {
        if (isBareName(words)) await this.wordsJsonParse(pathOf(noteId, words), margins, isSelfOcr === true)
        if (_image) await this.overlay(noteId, _image)
      } catch (error) {
        LOG_ERR('写作笔记下载异常', noteId, words, error)
        isComplete = false
      }
    }
    return isComplete
  }

  /** The first handwriting that is here tells how wide the notebook's page is. */
  private async marginsOf(noteId: string, blocks: readonly ComplexBlockView[]): Promise<Margins> {
    const pictures = blocks.map(({ _write }) => _write?.image).filter(isBareName)
    const first = pictures.map((name) => pathOf(noteId, name)).find((path) => existsSync(path))
    return first ? marginsOf(await imageWidth(first)) : USUAL_MARGINS
  }

  /** Composes a picture and the handwriting on it into one file, for the views. */
  private async overlay(noteId: string, { image, writeImage }: NonNullable<ComplexBlockView['_image']>): Promise<void> {
    if (!isBareName(image) || !isBareName(writeImage)) return
    const [back, writing] = [pathOf(noteId, image), pathOf(noteId, writeImage)]
    const target = `${writing}merge.png`
    if (existsSync(target) || !existsSync(back) || !existsSync(writing)) return
    LOG_INF('合并图片！', target)
    await imageOverlay(back, writing, target)
  }
}

function filesOf({ pages, mThumbnailPath }: ComplexNoteView, draft: DraftLevel): PlannedDownload[] {
  const image = (name: unknown): PlannedDownload => ({ directory: 'image', name, how: draft ? 'look' : 'fetch' })
  const text = (name: unknown): PlannedDownload => ({ directory: 'attachment', name })
  /** Files that were generated here cannot be downloaded. */
  const cloudText = (name: unknown) => text(typeof name === 'string' && name.includes('local_') ? '' : name)
  const ofBlock = ({ _write, _audio, _text, _image, _title }: ComplexBlockView): PlannedDownload[] => {
    if (_write?.image) return [image(_write.image), cloudText(_write.text)]
    if (_audio) {
      const sound: PlannedDownload = { directory: 'audio', name: _audio.opus, how: 'grow-later' }
      return [...(draft === 1 ? [] : [sound]), text(_audio.text)]
    }
    if (_text) return [text(_text.text)]
    if (_image) return [image(_image.image), image(_image.writeImage), cloudText(_image.text), cloudText(_image.mind)]
    return _title ? [image(_title.image), text(_title.text)] : []
  }
  return [
    ...pages.flatMap(({ src, blocks }) => [
      cloudText(fileIn(src, 'convertText.json')),
      ...blocks.flatMap(ofBlock),
      { directory: 'image' as const, name: thumbnailOf(src) },
    ]),
    ...(draft ? [] : [image(mThumbnailPath)]),
  ]
}

const fileIn = (src: unknown, role: string): unknown =>
  typeof src === 'object' && src !== null ? (src as Record<string, unknown>)[role] : undefined

const thumbnailOf = (src: unknown): unknown => fileIn(src, 'thumbnail.jpeg')

const pathOf = (noteId: string, name: string): string => NoteDao.getInstance().resourcePath(noteId, name)
