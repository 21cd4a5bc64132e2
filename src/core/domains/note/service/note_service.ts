import { randomUUID } from 'node:crypto'
import { rm } from 'node:fs/promises'
import { v1 as timeUuid } from 'uuid'
import { whileBusy } from '../../../../base/node/whole_file.ts'
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { AttachmentChange, NoteJson, StoredNote, ThumbInfo } from '../../../../base/model/note_model.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { ChangeDao } from '../repo/change_dao.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { NoteDao, withoutLocalFields } from '../repo/note_dao.ts'
import { copyOfNote, parseContentOf } from '../repo/note_json.ts'
import { type NoteFields, NoteListDao } from '../repo/note_list_dao.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { withTicks } from '../shared/thing_lines.ts'
import { asUnsent } from '../shared/unsent_edit.ts'
import { digestOfWritten, writtenIn } from '../shared/written_words.ts'
import { parseContent, rememberFileRename } from '../shared/file_renames.ts'
import { NoteListService } from './note_list_service.ts'

/** A note as the cloud describes it: its list fields, and its content as JSON text. */
export type CloudNoteDetail = Record<string, unknown>
/** Says that a file is no longer needed, and which one has taken its place, if any. */
export type ReplaceFile = (former: string | undefined, name?: string) => void
export type StoredResource = { readonly code: 0; readonly name: string } | { readonly code: 1 }

/**
 * What the services of all kinds of notes share. Ids may be old local ones. Whatever reads a content, changes it and
 * writes it back runs in the note's queue. So does whatever works with the note's files: a path is valid within one
 * task only, since a save replaces files and the first push moves the folder.
 */
export class NoteService {
  protected readonly noteDao: NoteDao
  protected readonly noteListDao: NoteListDao
  protected readonly notes: NoteListService
  readonly userId: string

  constructor(
    noteDao = NoteDao.getInstance(),
    noteListDao = NoteListDao.getInstance(),
    notes = NoteListService.getInstance(),
  ) {
    this.noteDao = noteDao
    this.noteListDao = noteListDao
    this.notes = notes
    this.userId = UserContext.getInstance().userId
  }

  /**
   * The note as whoever reads it has to see it. Reads outside the note's queue, unless the content is missing: an id
   * migration may be moving the folder.
   */
  async getNoteDetailById(noteId: string, { reportMissing = true } = {}): Promise<NoteJson | null> {
    // The second read reports what is wrong.
    const here = await this.noteDao.getReadableNoteJson(getRealId(noteId))
    const note = here ?? (await inNoteQueue(noteId, () => this.noteDao.getNoteJson(getRealId(noteId), reportMissing)))
    return typeof note?.html === 'string' ? { ...note, html: withTicks(note.html) } : note
  }

  /** A copy is a new note of this computer, behind the same lock as its source. */
  protected recordOfCopy(source: StoredNote, id: string, now: number): StoredNote {
    return {
      ...source,
      noteId: id,
      createTime: now,
      updateTime: now,
      syntime: 0,
      protime: 0,
      localActionV2: NOTE_ACTION_V2.CREATE,
      noteName: `${source.noteName}的副本`,
    }
  }

  /** Stores a note that was made here: its content first, so that the list names nothing that is not there. */
  async addNote(record: StoredNote, content: NoteJson): Promise<void> {
    await this.noteDao.saveNoteJson(record.noteId, asUnsent(content, record))
    await this.notes.addLocalNote(record)
  }

  /** Lays the fields over the stored content. Fails when nothing could be stored. */
  updateNote(noteId: string, fields: Partial<NoteJson>): Promise<NoteJson> {
    return this.editNote(noteId, (stored) => ({ ...stored, ...fields }) as NoteJson)
  }

  /** Reads the content, changes it and stores the result; `edit` may refuse by failing. */
  editNote(noteId: string, edit: (stored: NoteJson | null) => NoteJson | Promise<NoteJson>): Promise<NoteJson> {
    return inNoteQueue(noteId, async () => {
      const id = getRealId(noteId)
      const note = await edit(await this.noteDao.getNoteJson(id, false))
      if (!(await this.noteDao.saveNoteJson(id, note))) throw new Error(`笔记内容不存在 ${id}`)
      return note
    })
  }

  /**
   * A change by the user: stores the content, and in the list what it says of the note and that it waits for its push.
   * Gives the time of the change, or undefined when `edit` leaves the note as it is. What the program has drawn by itself
   * (`isDrawn`) goes up too, leaves the time of the change as it is, and gives way to a change from elsewhere.
   */
  saveContent(
    noteId: string,
    edit: (stored: NoteJson | null) => NoteJson | undefined | Promise<NoteJson | undefined>,
    props?: (note: NoteJson) => Omit<NoteFields, 'noteId'> | undefined,
    { isDrawn = false } = {},
  ): Promise<number | undefined> {
    return inNoteQueue(noteId, async () => {
      const id = getRealId(noteId)
      const record = this.notes.getNoteByNoteId(id)
      if (record?.isDel !== 0) throw new Error(`笔记不存在 ${id}`)
      const before = await this.noteDao.getNoteJson(id, false)
      // `edit` may change what it gets in place, and `before` tells below what somebody has written.
      const note = await edit(before && copyOfNote(before))
      if (!note) return undefined
      const fields = props?.(note)
      const saved = isDrawn ? note : asUnsent(note, { ...record, ...fields }, before)
      const content = await this.noteDao.stageNoteJson(id, saved)
      if (!isDrawn) await this.notes.bringBackWritten(id, () => !before || writtenIn(before) !== writtenIn(note))
      return this.notes.commitContent(id, content, fields, isDrawn ? record.updateTime : undefined)
    })
  }

  /** Takes over a whole content of any kind but texts, given as JSON text. */
  saveWholeContent(noteId: string, json: string, summary?: string): Promise<number | undefined> {
    return this.saveContent(
      noteId,
      (stored) => {
        if (!stored) throw new Error(`笔记内容不存在 ${noteId}`)
        return { ...stored, content: parseContent(noteId, json) }
      },
      () => (summary === undefined ? undefined : { summary }),
    )
  }

  /**
   * A change by the user that gives files of the note a successor: `edit` stores the new ones and tells the former names.
   * Those files go after the content is safe, unless it still names them. Undefined when the note stays as it is.
   */
  protected async saveFiles(
    noteId: string,
    edit: (stored: NoteJson, replace: ReplaceFile) => NoteJson | undefined | Promise<NoteJson | undefined>,
    props?: (note: NoteJson) => Omit<NoteFields, 'noteId'> | undefined,
    options?: { readonly isDrawn: boolean },
  ): Promise<number | undefined> {
    const replaced = new Map<string, string | undefined>()
    let saved: NoteJson | undefined
    const updateTime = await this.saveContent(
      noteId,
      async (stored) => {
        saved = stored ? await edit(stored, (former, name) => former && replaced.set(former, name)) : undefined
        return saved
      },
      props,
      options,
    )
    if (updateTime !== undefined && replaced.size) await this.dropUnnamed(noteId, saved, replaced)
    return updateTime
  }

  /** Stores what the cloud has of the note, with a second try, and gives what its list record shows. */
  async downloadJson(detail: CloudNoteDetail, noteId: string): Promise<ThumbInfo> {
    return inNoteQueue(noteId, async () => {
      const id = getRealId(noteId)
      const { noteJson, thumbInfo } = await this.beforeDownloadNoteJson(detail, id)
      // Content that cannot be read again must not take the place of content that can.
      const after = parseContentOf(withoutLocalFields(noteJson))
      // An unreadable content is what the download repairs.
      const before = await this.noteDao.getReadableNoteJson(id)
      // Also of a note that comes back after its deletion, or its next conflict would write over the former copy.
      const isNew = !before || this.isContentReplaced(before, after, id, detail)
      const revision = isNew ? randomUUID() : before.revision
      const save = () => this.noteDao.saveNoteJson(id, { ...after, revision })
      if (!(await save().catch(save))) throw new Error(`unknown kind of note type=${after.type} noteId=${id}`)
      return thumbInfo
    })
  }

  /** The cloud has this content with these stars; a later edit still has to go. */
  async markSent(
    noteId: string,
    sent: NoteJson,
    stars = NimbleDao.getInstance().getAllInNote(getRealId(noteId)),
  ): Promise<void> {
    await NimbleDao.getInstance().markSent(stars)
    if (!sent.unsentEdit) return
    await inNoteQueue(noteId, async () => {
      const id = getRealId(noteId)
      const stored = await this.noteDao.getNoteJson(id, false)
      if (!stored?.unsentEdit) return
      const isLatest = stored.unsentEdit === sent.unsentEdit
      const marks = isLatest ? { unsentEdit: undefined, sentWords: undefined } : { sentWords: digestOfWritten(sent) }
      await this.noteDao.saveNoteJson(id, { ...stored, ...marks })
    })
  }

  async getAllAttachChanges(noteId: string): Promise<AttachmentChange[]> {
    return this.changes(noteId).getAll()
  }

  deleteAttachChange(noteId: string, fid: string): Promise<void> {
    return this.changes(noteId).delete(fid)
  }

  /** Resources that the cloud does not have yet. Whoever clears the note's files leaves these. */
  async getUnsentFiles(noteId: string): Promise<Set<string>> {
    const note = await this.noteDao.getNoteJson(getRealId(noteId), false)
    const pictures = (note?.attachments ?? []).filter((one) => !one.uploaded).map((one) => one.objectName)
    return new Set([...(await this.getAllAttachChanges(noteId)).map((one) => one.fid), ...pictures])
  }

  /** Logs a file that lies among the note's resources already. */
  addChangeItem(noteId: string, { fid, type }: { fid: string; type?: string }): Promise<StoredResource> {
    return this.record(noteId, type, () => Promise.resolve(fid))
  }

  /**
   * Stores data as a new resource and logs it for the next push. `name` is the version that it follows, if any: that
   * one stays until the content names the new one, see `dropResource`.
   */
  addChange(
    noteId: string,
    name: string,
    data: string | Uint8Array,
    prefix?: string | number,
  ): Promise<StoredResource> {
    const former = name || `${timeUuid()}.txt`
    return this.record(noteId, 'attachment', (id) => this.noteDao.renameAttach(id, former, data, prefix))
  }

  addChangeCopy(
    noteId: string,
    name: string,
    sourcePath: string,
    type = 'attachment',
    prefix?: string | number,
  ): Promise<StoredResource> {
    const former = name || `${timeUuid()}.txt`
    return this.record(noteId, type, (id) => this.noteDao.copyAttach(id, former, sourcePath, prefix))
  }

  addImgChange(noteId: string, name: string, base64: string, prefix?: string | number): Promise<StoredResource> {
    const former = name || `${timeUuid()}.png`
    return this.record(noteId, 'image', (id) => this.noteDao.renameImgAttach(id, former, base64, prefix))
  }

  /**
   * Deletes a resource that the stored content no longer names, and its place in the change log. `successor` takes its
   * place in contents that pages still send with the old name.
   */
  dropResource(noteId: string, name: string, successor?: string): Promise<void> {
    if (!name) return Promise.resolve()
    return inNoteQueue(noteId, async () => {
      if (successor) rememberFileRename(noteId, name, successor)
      await this.changes(noteId).delete(name)
      await whileBusy(() => rm(this.noteDao.resourcePath(getRealId(noteId), name), { force: true }))
    })
  }

  genContentJson(record: StoredNote): Promise<string> {
    return this.noteDao.genContentJson({ ...record, noteId: getRealId(record.noteId) })
  }

  genRichContentJson(record: StoredNote): Promise<string> {
    return this.noteDao.genRichContentJson({ ...record, noteId: getRealId(record.noteId) })
  }

  removeContentJson(noteId: string): Promise<boolean> {
    return this.noteDao.removeContentJson(getRealId(noteId))
  }

  /** What of the cloud's note is stored, and what its list record shows. Each kind has its own rule. */
  protected beforeDownloadNoteJson(
    _detail: CloudNoteDetail,
    noteId: string,
  ): Promise<{ noteJson: NoteJson; thumbInfo: ThumbInfo }> {
    return Promise.reject(new Error(`this kind of note has no download noteId=${noteId}`))
  }

  /**
   * Whether a download makes open editors stale. The stored content may differ from the cloud's without an edit from
   * elsewhere (it carries local marks), so a download with the known `syntime` never counts.
   */
  private isContentReplaced(before: NoteJson, after: NoteJson, noteId: string, detail: CloudNoteDetail): boolean {
    const known = Number(this.notes.getNoteByNoteId(noteId)?.syntime)
    return !(known && known === Number(detail['syntime'])) && writtenIn(before) !== writtenIn(after)
  }

  private async dropUnnamed(
    noteId: string,
    saved: NoteJson | undefined,
    replaced: ReadonlyMap<string, string | undefined>,
  ): Promise<void> {
    const text = JSON.stringify(saved?.content)
    for (const [former, name] of replaced) {
      if (!isBareName(former) || text.includes(JSON.stringify(former))) continue
      await this.dropResource(noteId, former, name).catch((error: unknown) => {
        LOG_ERR(`[note] former file not removed noteId=${noteId} name=${former}`, error)
      })
    }
  }

  private changes(noteId: string): ChangeDao {
    return new ChangeDao(getRealId(noteId))
  }

  private record(noteId: string, type: string | undefined, store: (id: string) => Promise<string>) {
    return inNoteQueue(noteId, async (): Promise<StoredResource> => {
      try {
        const name = await store(getRealId(noteId))
        rememberFileRename(noteId, name, name)
        await this.changes(noteId).append(name, type)
        return { code: 0, name }
      } catch (error) {
        LOG_ERR(`[note] resource not stored noteId=${noteId}`, error)
        return { code: 1 }
      }
    })
  }
}

/** The content of a note from the cloud, which sends it as text. Fails when it cannot be read. */
export const contentOf = ({ content }: CloudNoteDetail): unknown =>
  typeof content === 'string' ? (JSON.parse(content) as unknown) : content
