import { existsSync } from 'node:fs'
import { v1 as timeUuid } from 'uuid'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import type { MindNoteContent, NoteJson, StoredNote, ThumbInfo } from '../../../../base/model/note_model.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { summaryMind } from '../../../../base/utils/string_utils.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import type { NoteFields } from '../repo/note_list_dao.ts'
import { newRecord } from '../shared/new_record.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { type CloudNoteDetail, NoteService, type StoredResource } from './note_service.ts'

const MAP = 'mind_map.json'
const THUMBNAIL = 'thumbnail.jpeg'

type CreatedMindNote = StoredNote & NoteJson

/** Mind map notes: the map and its thumbnail are files of the note, named in its content. */
export class MindNoteService extends NoteService {
  private static instance?: MindNoteService

  static getInstance(): MindNoteService {
    return (this.instance ??= new MindNoteService())
  }

  /** `content` is the JSON text of a `MindNoteContent`. */
  async createMindNote(
    isTop: number,
    dir = '0',
    dirName = '默认',
    noteName = '中心主题',
    content = '',
  ): Promise<CreatedMindNote> {
    const record = newRecord({ type: NOTE_TYPE.MIND, noteName, dirName, dir, isTop })
    return this.add(record, content ? (JSON.parse(content) as MindNoteContent) : newContent())
  }

  copyMindNote(noteId: string): Promise<CreatedMindNote> {
    return inNoteQueue(noteId, () => this.makeCopy(getRealId(noteId)))
  }

  /** Copies files of another note into this one and logs them; gives the last result, code 1 when none was there. */
  async batchAddImgFileFromWrite(
    noteId: string,
    names: string,
    fromNoteId: string,
    prefix: number,
    type = 'attachment',
  ): Promise<StoredResource> {
    let result: StoredResource = { code: 1 }
    for (const name of names.split(',').filter(isBareName)) {
      const source = this.noteDao.resourcePath(getRealId(fromNoteId), name)
      if (!existsSync(source)) continue
      const copy = await this.addChangeCopy(noteId, `${prefix}_${name}`, source, type, prefix)
      if (copy.code !== 0) return result
      result = copy
    }
    return result
  }

  /** Saves the map's node tree; undefined when there is no such tree or no such note. */
  async saveMindNote(
    noteId: string,
    mindData: string,
    filename = '',
  ): Promise<(NoteJson & { updateTime: number }) | undefined> {
    const saved = await this.replaceMap(noteId, mindData, filename)
    return saved && { ...saved.note, updateTime: saved.updateTime }
  }

  /** An earlier map takes the place of the present one, whose picture goes with it; false as above. */
  async restoreMindNote(noteId: string, mindData: string, noteName: string): Promise<boolean> {
    return !!(await this.replaceMap(noteId, mindData, '', { noteName, thumbInfo: {} }, THUMBNAIL))
  }

  /** Stores the map's picture for the list; undefined for other kinds of notes. */
  async saveThumbnail(noteId: string, png: string): Promise<{ mindThumbnail: string; updateTime: number } | undefined> {
    const stored = await this.getNoteDetailById(noteId)
    if (stored?.type !== NOTE_TYPE.MIND) return undefined
    const saved = await this.replaceFile(
      noteId,
      THUMBNAIL,
      (id, current, created) => this.addImgChange(id, current, png, created),
      (mindThumbnail) => ({ thumbInfo: { mindThumbnail } }),
      undefined,
      { isDrawn: true },
    )
    if (!saved) throw new Error(`thumbnail not stored noteId=${noteId}`)
    return { mindThumbnail: saved.name, updateTime: saved.updateTime }
  }

  protected override async beforeDownloadNoteJson(
    detail: CloudNoteDetail,
    noteId: string,
  ): Promise<{ noteJson: NoteJson; thumbInfo: ThumbInfo }> {
    const noteJson = detail as unknown as NoteJson
    const here = await this.noteDao.getReadableNoteJson(noteId)
    const mindThumbnail = filesOf(parsedContent(noteJson))[THUMBNAIL] || filesOf(here)[THUMBNAIL]
    return { noteJson, thumbInfo: mindThumbnail ? { mindThumbnail } : {} }
  }

  private async makeCopy(sourceId: string): Promise<CreatedMindNote> {
    const source = this.noteListDao.selectOne(sourceId)
    if (!source) throw new Error(`笔记不存在 ${sourceId}`)
    const names = filesOf(await this.noteDao.getNoteJson(sourceId))
    const now = Date.now()
    const id = `local${timeUuid()}`
    const map = await this.batchAddImgFileFromWrite(id, names[MAP] ?? '', sourceId, now, 'attachment')
    const thumbnail = await this.batchAddImgFileFromWrite(id, names[THUMBNAIL] ?? '', sourceId, now, 'image')
    const mindThumbnail = thumbnail.code === 0 ? thumbnail.name : (names[THUMBNAIL] ?? '')
    const src = { [MAP]: map.code === 0 ? map.name : (names[MAP] ?? ''), [THUMBNAIL]: mindThumbnail }
    const record: StoredNote = {
      ...this.recordOfCopy(source, id, now),
      ...(thumbnail.code === 0 ? { thumbInfo: { ...source.thumbInfo, mindThumbnail } } : {}),
    }
    return this.add(record, { ...newContent(), src })
  }

  private async replaceMap(
    noteId: string,
    mindData: string,
    filename: string,
    props?: Omit<NoteFields, 'noteId'>,
    outdated?: string,
  ) {
    const root = parseMap(mindData)
    if (!root) {
      LOG_ERR('解析思维导图数据失败', noteId)
      return undefined
    }
    return this.replaceFile(
      noteId,
      MAP,
      (id, current, created) => this.addChange(id, current || filename, mindData, created),
      () => ({ summary: summaryMind(root), ...props }),
      outdated,
    )
  }

  private async replaceFile(
    noteId: string,
    role: string,
    store: (id: string, current: string, created?: number) => Promise<StoredResource>,
    props: (name: string) => Omit<NoteFields, 'noteId'>,
    outdated?: string,
    options?: { readonly isDrawn: boolean },
  ): Promise<{ note: NoteJson; name: string; updateTime: number } | undefined> {
    const id = getRealId(noteId)
    let result: { note: NoteJson; name: string } | undefined
    const updateTime = await this.saveFiles(
      id,
      async (stored, replace) => {
        const src = filesOf(stored)
        const file = await store(id, src[role] ?? '', this.notes.getNoteByNoteId(id)?.createTime)
        if (file.code !== 0) return undefined
        replace(src[role], file.name)
        if (outdated) replace(src[outdated], undefined)
        const kept = Object.entries(src).filter(([one]) => one !== outdated)
        const files = { ...Object.fromEntries(kept), [role]: file.name }
        const content = { ...(stored.content as MindNoteContent), src: files }
        result = { note: { ...stored, content }, name: file.name }
        return result.note
      },
      () => props(result?.name ?? ''),
      options,
    )
    return result && updateTime !== undefined ? { ...result, updateTime } : undefined
  }

  private async add(record: StoredNote, content: MindNoteContent): Promise<CreatedMindNote> {
    const note = { type: NOTE_TYPE.MIND, content, extContent: null }
    await this.addNote(record, note)
    return { ...record, ...note }
  }
}

const newContent = (): MindNoteContent => ({ source: 'jmq_pc', version: 1, src: {} })

/** The stored names of a mind map note's files by their role. */
function filesOf(note: NoteJson | null): Record<string, string> {
  const content = note?.content as Partial<MindNoteContent> | null | undefined
  return content?.src ?? {}
}

function parsedContent(note: NoteJson): NoteJson | null {
  if (typeof note.content !== 'string') return note
  try {
    return { ...note, content: JSON.parse(note.content) as unknown }
  } catch {
    // Only the thumbnail's name is read here; storing the content reports what is wrong with it.
    return null
  }
}

function parseMap(mindData: string): Parameters<typeof summaryMind>[0] | undefined {
  try {
    const root: unknown = JSON.parse(mindData)
    return typeof root === 'object' && root !== null ? (root as Parameters<typeof summaryMind>[0]) : undefined
  } catch {
    return undefined
  }
}
