import { existsSync } from 'node:fs'
import { mkdir, rm, stat, writeFile } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import { v1 as timeUuid } from 'uuid'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import type { NoteJson, RichAttachment, StoredNote, ThumbInfo } from '../../../../base/model/note_model.ts'
import { bareName, isBareName } from '../../../../base/outside_names.ts'
import { cutText, summaryHtml } from '../../../../base/utils/string_utils.ts'
import { textOf } from '../../../../base/read_values.ts'
import { removeLeftover } from '../../../../base/node/whole_file.ts'
import { removeHtml } from '../../../../note_format/text/html_text.ts'
import { type CropRectangle, imageCrop, imageRotate } from '../../../platform/images/image_utils.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../platform/logging/core_log.ts'
import { comesFromOtherNote, copyWhole, localPath, md5OfFile, withLocalCopy } from '../shared/image_files.ts'
import { noteHooks } from '../shared/note_hooks.ts'
import { attachmentsIn } from '../repo/note_json.ts'
import { newRecord } from '../shared/new_record.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { getImageFromHtml, pointImagesAt } from '../shared/rich_images.ts'
import { type ThingLine, thingLinesOf, withoutThingLinks, withTicks } from '../shared/thing_lines.ts'
import { ThingsService } from '../../things/service/things_service.ts'
import { type CloudNoteDetail, NoteService } from './note_service.ts'

export const RICH_NOTE_IMAGE_EXTENSIONS: readonly string[] = ['.png', '.jpg', '.jpe', '.jpeg', '.bmp']

/** What an image operation came to: 0 done, 1 failed, 2 not a picture that notes take. */
type ImageCode = 0 | 1 | 2
type CreatedRichNote = StoredNote & NoteJson

export interface RichText {
  readonly html: string
  readonly contentText: string
  readonly extContent?: string | undefined
  /** The client that wrote it, as the request says; absent, the record loses its own. */
  readonly version?: string | undefined
  /** Only a new one. */
  readonly noteName?: string | undefined
}

const SUMMARY_LENGTH = 100
/** Between the computers of an account. */
const CLOCKS_DIFFER_MS = 86_400_000

/** Text notes and the pictures in them. */
export class RichNoteService extends NoteService {
  private static instance?: RichNoteService

  static getInstance(): RichNoteService {
    return (this.instance ??= new RichNoteService())
  }

  async getImages(noteId: string): Promise<string[]> {
    const note = await this.getNoteDetailById(noteId)
    if (!note) throw new Error(`笔记内容不存在 ${noteId}`)
    return getImageFromHtml(textOf(note.html))
  }

  /** The to-dos that stand in the text, as it was stored. None for a damaged note. */
  async getThings(noteId: string): Promise<Map<string, ThingLine>> {
    const note = await this.noteDao.getReadableNoteJson(getRealId(noteId))
    return thingLinesOf(textOf(note?.html))
  }

  /**
   * Those of the to-dos that stand in another text as well, as they do in a note and its conflict copy. A text that was
   * last changed before they were made has none of them. The others are read one by one, between other requests.
   */
  async getThingsElsewhere(noteId: string, ids: readonly string[]): Promise<string[]> {
    const made = ids.map((id) => ThingsService.getInstance().getById(id)?.createTime ?? 0)
    const since = Math.min(...made) - CLOCKS_DIFFER_MS
    const isOther = (note: StoredNote) =>
      note.type === NOTE_TYPE.RICH && !note.appDel && !note.isDel && note.noteId !== getRealId(noteId)
    const found = new Set<string>()
    for (const note of this.notes.getMatchingList((one) => isOther(one) && (one.updateTime ?? since) >= since))
      for (const id of (await this.getThings(note.noteId)).keys()) found.add(id)
    return ids.filter((id) => found.has(id))
  }

  /** For who reads the text where there are no to-dos, as by a link: it says itself what is done. */
  async storeTicks(noteId: string): Promise<void> {
    const withTicksOfNow = (stored: NoteJson | null) => {
      const html = withTicks(textOf(stored?.html))
      return stored && html && html !== stored.html ? { ...stored, html } : undefined
    }
    await this.saveContent(noteId, withTicksOfNow, undefined, { isDrawn: true })
  }

  getImageFromHtml(html = ''): string[] {
    return getImageFromHtml(html)
  }

  /** A note with the given id is not made again. */
  async createNote(
    isTop: number,
    dir = '0',
    dirName = '默认',
    noteName = '无标题',
    html = '',
    contentText = '',
    mceStyle: string | number = '2',
    noteId?: string,
  ): Promise<CreatedRichNote> {
    const summary = cutText(contentText.trim() || removeHtml(html), SUMMARY_LENGTH)
    const fields = { type: NOTE_TYPE.RICH, noteName, dirName, dir, isTop, summary }
    const made = newRecord({ ...fields, ...(noteId && { noteId }) })
    const thumbInfo = html && { summaryHtml: this.replaceImg(summaryHtml(html), made.noteId) }
    const record: StoredNote = { ...made, ...(thumbInfo && { thumbInfo }) }
    const content = newContent({ html, contentText, extContent: JSON.stringify({ mceStyle }) })
    await inNoteQueue(record.noteId, async () => {
      if (!this.notes.getNoteByNoteId(record.noteId)) await this.addNote(record, content)
    })
    return { ...record, ...content }
  }

  /** The copy has picture files of its own, so either note can go without the other. */
  copyRichNote(noteId = ''): Promise<CreatedRichNote> {
    return inNoteQueue(noteId, () => this.makeCopy(getRealId(noteId)))
  }

  /**
   * Saves what the editor holds. False when an empty text would replace one that is not: then something is wrong with
   * the page, not with the note.
   */
  async saveRichNote(
    noteId: string,
    { html, contentText, extContent, version, noteName }: RichText,
  ): Promise<number | false> {
    const id = getRealId(noteId)
    let isRefused = false
    const updateTime = await this.saveContent(
      id,
      (stored) => {
        isRefused = !html && !!textOf(stored?.html).trim()
        if (isRefused) return undefined
        const patch = { contentText, html, noteVersion: '2', ...(extContent ? { extContent } : {}) }
        return { ...(stored ?? { type: NOTE_TYPE.RICH }), ...patch }
      },
      () => ({
        summary: cutText(contentText, SUMMARY_LENGTH),
        version,
        ...(noteName !== undefined && { noteName }),
        thumbInfo: { summaryHtml: this.replaceImg(summaryHtml(html), id) },
      }),
    )
    if (isRefused) LOG_ERR(`[note] empty text refused noteId=${id}`)
    return updateTime ?? false
  }

  async getObjectNameByImageOldId(noteId: string, oldId: string): Promise<string> {
    const note = await this.getNoteDetailById(noteId)
    return note?.attachments?.findLast((one) => one.oldId === oldId)?.objectName ?? ''
  }

  /** Copies the named pictures of another note into this one. */
  async batchAddImgFileFromWrite(
    noteId: string,
    objectNames: string,
    fromNoteId: string,
  ): Promise<{ code: ImageCode }> {
    const source = await this.getNoteDetailById(fromNoteId)
    for (const name of objectNames.split(',').filter(Boolean)) {
      const copy = await this.withFiles(noteId, (id) => this.copyImage(source, fromNoteId, id, name))
      if (!copy) throw new Error(`图片不存在 ${name}`)
      if (await this.addImgFile2(noteId, { size: copy.fileSize }, name, copy.uploaded)) return { code: 1 }
    }
    return { code: 0 }
  }

  /** Puts a picture file into the note. The same picture has the same name, so it is there once. */
  async addImgFile(
    noteId: string,
    srcPath: string,
    objectName = '',
  ): Promise<{ code: ImageCode; objectName?: string; dstPath?: string }> {
    try {
      const source = localPath(srcPath)
      if (!RICH_NOTE_IMAGE_EXTENSIONS.includes(extname(source).toLowerCase())) {
        LOG_WRN('插入失败，附件图片格式不支持')
        return { code: 2 }
      }
      const add = async (copy: string, id: string) => {
        const isForeign = objectName !== '' && comesFromOtherNote(source, objectName, id)
        if (isForeign) LOG_INF('跨笔记粘贴重建objectName', 'noteId:', id, 'from:', objectName)
        const name = objectName && !isForeign ? objectName : `${id}_${await md5OfFile(copy)}${extname(source)}`
        const target = this.imagePath(id, name)
        await copyWhole(copy, target)
        const code = await this.addImgFile2(id, await stat(target), name)
        return { code, objectName: name, dstPath: process.platform === 'darwin' ? `file:///${target}` : target }
      }
      return await withLocalCopy(source, (copy) => this.withFiles(noteId, (id) => add(copy, id)))
    } catch (error) {
      LOG_ERR('插入失败', noteId, error)
      return { code: 1, objectName, dstPath: '' }
    }
  }

  /** Fetches a picture of the cloud drive once for all notes, and puts a copy into this one. */
  async addCloudeFileToNote(
    noteId: string,
    objectName: string,
  ): Promise<{ code: ImageCode; objectName: string; savePath: string }> {
    const failed = { code: 1, objectName, savePath: '' } as const
    try {
      const cached = join(this.noteDao.basePath, 'images', bareName(objectName))
      if (!existsSync(cached)) {
        await mkdir(dirname(cached), { recursive: true })
        if (!(await noteHooks.downloadAttach(getRealId(noteId), 'image', objectName, cached)))
          throw new Error('not in the cloud')
      }
      return await this.withFiles(noteId, async (id) => {
        const target = this.imagePath(id, objectName)
        if (!existsSync(target) && !(await this.copyOnce(cached, target, id))) return failed
        const code = await this.addImgFile2(id, await stat(target), objectName)
        return { code, objectName, savePath: target }
      })
    } catch (error) {
      LOG_ERR('新增云盘图片文件异常', noteId, error)
      return failed
    }
  }

  /** Records a picture that lies among the note's resources already. */
  async ensureImageAttachment(noteId: string, objectName: string): Promise<{ code: ImageCode }> {
    try {
      const size = await this.withFiles(noteId, (id) => stat(this.imagePath(id, objectName)).catch(() => undefined))
      return { code: size ? await this.addImgFile2(noteId, size, objectName) : 1 }
    } catch (error) {
      LOG_ERR('补齐图片附件异常', noteId, objectName, error)
      return { code: 1 }
    }
  }

  /** Adds a stored picture to the note's attachments, unless it is there. */
  async addImgFile2(noteId: string, file: { size?: unknown }, objectName: string, uploaded = false): Promise<0 | 1> {
    try {
      return await inNoteQueue(noteId, async (): Promise<0> => {
        const id = getRealId(noteId)
        const stored = await this.noteDao.getNoteJson(id)
        if (!stored) throw new Error('the note has no content')
        const attachments = stored.attachments ?? []
        if (attachments.some((one) => one.id === objectName)) {
          LOG_INF('附件中已包含当前图片跳过', id, objectName)
          return 0
        }
        const added = attachmentOf(objectName, Number(file.size) || 0, uploaded)
        await this.saveContent(id, () => ({ ...stored, attachments: [...attachments, added] }))
        return 0
      })
    } catch (error) {
      LOG_ERR('新增图片文件异常', this.userId, noteId, error)
      return 1
    }
  }

  async updateImageStatus(noteId: string, objectName: string, uploaded: boolean): Promise<void> {
    await this.editNote(noteId, (stored) => {
      if (!stored) throw new Error(`笔记内容不存在 ${noteId}`)
      const attachments = stored.attachments?.map((one) => (one.objectName === objectName ? { ...one, uploaded } : one))
      return { ...stored, ...(attachments ? { attachments } : {}) }
    })
  }

  /** Stores the picture turned clockwise under a new name; gives its path, or "" when there is no such picture. */
  rotateAttachImage(noteId: string, objectName: string): Promise<string> {
    return this.deriveImage(noteId, objectName, 'rot', imageRotate)
  }

  async cropAttachImage(noteId: string, objectName: string, rectangle: CropRectangle): Promise<string> {
    try {
      return await this.deriveImage(noteId, objectName, 'crop', (from, to) => imageCrop(from, to, rectangle))
    } catch (error) {
      LOG_ERR('图片裁切异常', this.userId, noteId, error)
      return ''
    }
  }

  /** Gives each picture the path of its file as its address. */
  replaceImg(html: string, noteId: string): string {
    const id = getRealId(noteId)
    return pointImagesAt(html, (name) => (isBareName(name) ? this.noteDao.resourcePath(id, name) : undefined))
  }

  protected override async beforeDownloadNoteJson(
    detail: CloudNoteDetail,
    noteId: string,
  ): Promise<{ noteJson: NoteJson; thumbInfo: ThumbInfo }> {
    const content = JSON.parse(textOf(detail['content'])) as Partial<NoteJson>
    const note = { ...content, ...detail, content: '' } as NoteJson
    const html = textOf(note.html)
    const shown = new Set(getImageFromHtml(html))
    // A damaged text is about to be replaced, and knows of no pictures.
    const here = await this.noteDao.getReadableNoteJson(noteId)
    const unsent = new Set(here?.attachments?.filter((one) => !one.uploaded).map((one) => one.objectName))
    const attachments = attachmentsIn(note)
      .filter((one) => shown.has(one.objectName))
      .map((one) => ({ ...one, uploaded: !unsent.has(one.objectName) }))
    const thumbInfo = { summaryHtml: this.replaceImg(summaryHtml(html), noteId) }
    return { noteJson: { ...note, attachments }, thumbInfo }
  }

  private async makeCopy(sourceId: string): Promise<CreatedRichNote> {
    const source = this.noteListDao.selectOne(sourceId)
    if (!source) throw new Error(`笔记不存在 ${sourceId}`)
    const stored = await this.noteDao.getNoteJson(sourceId)
    const now = Date.now()
    const id = `local${timeUuid()}`
    const html = withoutThingLinks(withTicks(textOf(stored?.html)))
    const thumbHtml = source.thumbInfo?.summaryHtml
    const record: StoredNote = {
      ...this.recordOfCopy(source, id, now),
      oldNoteId: sourceId,
      ...(thumbHtml ? { thumbInfo: { ...source.thumbInfo, summaryHtml: this.replaceImg(thumbHtml, id) } } : {}),
    }
    const content = {
      ...newContent({ html, contentText: '', extContent: null }),
      pages: stored ? (stored.pages ?? []) : null,
    }
    const attachments = await this.copyImages(stored, sourceId, id, getImageFromHtml(html))
    await this.copyImages(stored, sourceId, id, pageFiles(stored?.pages))
    await this.addNote(record, { ...content, attachments })
    return { ...record, ...content }
  }

  /** Work with the files of a note that is there, under the id that it has now. */
  private withFiles<T>(noteId: string, work: (id: string) => Promise<T>): Promise<T> {
    return inNoteQueue(noteId, async () => {
      const id = getRealId(noteId)
      if (this.noteListDao.selectOne(id)?.isDel !== 0) throw new Error(`笔记不存在 ${id}`)
      return work(id)
    })
  }

  private imagePath(noteId: string, name: string): string {
    return this.noteDao.resourcePath(getRealId(noteId), name)
  }

  private deriveImage(
    noteId: string,
    objectName: string,
    mark: string,
    make: (from: string, to: string) => Promise<unknown>,
  ): Promise<string> {
    return inNoteQueue(noteId, async () => {
      const id = getRealId(noteId)
      const source = isBareName(objectName) ? this.imagePath(id, objectName) : ''
      if (!source || !existsSync(source)) return ''
      const made = `${source}${mark}-${timeUuid()}${extname(source)}`
      try {
        await make(source, made)
        const name = `${id}_${await md5OfFile(made)}${extname(source)}`
        const target = this.imagePath(id, name)
        await copyWhole(made, target)
        if (await this.addImgFile2(id, await stat(target), name)) throw new Error('the picture could not be recorded')
        return target
      } finally {
        await removeLeftover(made)
      }
    })
  }

  /** Gives what the copies are as attachments. */
  private async copyImages(
    source: NoteJson | null,
    fromId: string,
    toId: string,
    names: string[],
  ): Promise<RichAttachment[]> {
    const copies = [...new Set(names)].filter(isBareName).map((name) => this.copyImage(source, fromId, toId, name))
    return (await Promise.all(copies)).filter((copy) => copy !== undefined)
  }

  /** A picture that only the cloud has comes from there, under the name that it has in the source. */
  private async copyImage(
    source: NoteJson | null,
    fromId: string,
    toId: string,
    name: string,
  ): Promise<RichAttachment | undefined> {
    const file = this.imagePath(fromId, name)
    if (!existsSync(file)) {
      const sent = source?.attachments?.find((one) => one.objectName === name && one.uploaded)
      return sent && attachmentOf(name, sent.fileSize, true)
    }
    const target = this.imagePath(toId, name)
    await copyWhole(file, target)
    return attachmentOf(name, (await stat(target)).size, false)
  }

  /** False when an earlier copy of the same picture was cut off; the next call then succeeds. */
  private async copyOnce(source: string, target: string, noteId: string): Promise<boolean> {
    const marker = `${target}.copying`
    await mkdir(dirname(target), { recursive: true })
    try {
      await writeFile(marker, '', { flag: 'wx' })
    } catch {
      LOG_WRN('新增云盘图片文件异常', `笔记id:${noteId},${marker}文件正在复制中`)
      await rm(marker, { force: true })
      return false
    }
    try {
      await copyWhole(source, target)
      return true
    } finally {
      await rm(marker, { force: true })
    }
  }
}

function newContent(fields: { html: string; contentText: string; extContent: string | null }) {
  return {
    type: NOTE_TYPE.RICH,
    ...fields,
    thumbPic: '[]',
    attachments: [] as RichAttachment[],
    source: 'jmq_pc',
    noteVersion: '2',
  }
}

const attachmentOf = (objectName: string, fileSize: number, uploaded: boolean): RichAttachment => ({
  id: objectName,
  type: 'image',
  objectName,
  objectNameThumbnail: '',
  fileSize,
  fileSizeThumbnail: 0,
  uploaded,
})

const pageFiles = (pages: unknown): string[] =>
  Array.isArray(pages) ? (pages as { path?: unknown }[]).map((page) => textOf(page?.path)).filter(Boolean) : []
