import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { isRecord } from '../../../../base/is_record.ts'
import type { AttachmentChange } from '../../../../base/model/note_model.ts'
import { readStored, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { BaseDao } from '../../../platform/dao/base_dao.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { isPictureName } from '../shared/image_files.ts'
import { noteFolderToWrite } from '../shared/note_paths.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { readNoteJsonSync } from './note_json.ts'

const SOUND = /\.(?:opus|ogg|wav|mp3|m4a|aac|amr)$/i

/** The files of one note that the next push uploads, `change.json`, in the order of their upload. */
export class ChangeDao extends BaseDao {
  override dbName = 'change.json'
  private readonly noteId: string

  constructor(noteId: string) {
    super()
    this.noteId = noteId
  }

  getAll(): Promise<AttachmentChange[]> {
    return inNoteQueue(this.noteId, async () => {
      const stored = await readStored(this.path, (bytes) => {
        const { changes } = JSON.parse(bytes.toString('utf8')) as { changes: unknown }
        if (!Array.isArray(changes) || !changes.every(isChange)) throw new TypeError('no list of changes')
        return changes
      })
      if (stored.kind !== 'damaged') return stored.kind === 'found' ? stored.value : []
      LOG_ERR(`[note] damaged change log noteId=${this.noteId}`, stored.cause)
      const changes = this.filesHere()
      await this.write(changes)
      return changes
    })
  }

  /** An entry that is there keeps its place. */
  setAct(fid: string, type = 'attachment'): Promise<void> {
    return this.change((changes) =>
      changes.some((one) => one.fid === fid)
        ? changes.map((one) => (one.fid === fid ? { fid, type } : one))
        : [...changes, { fid, type }],
    )
  }

  delete(fid: string): Promise<void> {
    return this.change((changes) => changes.filter((one) => one.fid !== fid))
  }

  /** An entry that is there moves to the end. */
  append(fid: string, type = 'attachment'): Promise<void> {
    return this.change((changes) => [...changes.filter((one) => one.fid !== fid), { fid, type }])
  }

  private get path(): string {
    return join(noteFolderToWrite(this.basePath, this.noteId), this.dbName)
  }

  private change(edit: (changes: AttachmentChange[]) => AttachmentChange[]): Promise<void> {
    return inNoteQueue(this.noteId, async () => {
      const changes = await this.getAll()
      const next = edit(changes)
      if (next.length !== changes.length || next.some((one, place) => one !== changes[place])) await this.write(next)
    })
  }

  private write(changes: readonly AttachmentChange[]): Promise<void> {
    return writeWholeFile(this.path, JSON.stringify({ changes }))
  }

  /** Any file that the note names may be one that only this computer has. Recordings come from the notebook. */
  private filesHere(): AttachmentChange[] {
    const files = join(noteFolderToWrite(this.basePath, this.noteId), 'res')
    const named = new Set<string>()
    JSON.stringify(readNoteJsonSync(this.basePath, this.noteId).content, (_key, value: unknown) => {
      if (isBareName(value) && !SOUND.test(value)) named.add(value)
      return value
    })
    return [...named]
      .filter((fid) => existsSync(join(files, fid)))
      .map((fid) => ({ fid, type: isPictureName(fid) ? 'image' : 'attachment' }))
  }
}

const isChange = (one: unknown): one is AttachmentChange => isRecord(one) && isBareName(one['fid'])
