import { join } from 'node:path'
import { NOTE_ACTION_V2, NOTE_TYPE } from '../../../../base/constants.ts'
import {
  type NimbleItem,
  type NimbleRecord,
  nimbleIdentity,
  toComplexItem,
  toMixtureItem,
} from '../../../../base/model/nimble_model.ts'
import { BaseDao } from '../../../platform/dao/base_dao.ts'
import { changedHere, underOwnChanges } from '../../../platform/dao/own_changes.ts'
import { StoredState } from '../../../platform/dao/stored_state.ts'

interface NimbleTable {
  readonly list: readonly NimbleRecord[]
  readonly version?: number
}

const VERSION = 2
/** The sync rebuilds a list of this version from the notes. */
const OUTDATED = 1

/** A flat copy of the stars that the user set in notes, `nimble_db.json`. */
export class NimbleDao extends BaseDao {
  private static instance?: NimbleDao

  static getInstance(): NimbleDao {
    return (this.instance ??= new NimbleDao())
  }

  private opened: StoredState<NimbleTable> | undefined
  override dbName = 'nimble_db.json'

  async open(): Promise<void> {
    const stored = await this.openJson<NimbleTable>()
    const version = stored.kind === 'damaged' ? OUTDATED : VERSION
    const table = stored.kind === 'found' ? stored.value : { list: [], version }
    this.opened = new StoredState(join(this.basePath, this.dbName), table, (value) => this.writeJson(value))
  }

  getVersion(): number {
    return this.table.value.version ?? OUTDATED
  }

  async resetNimble(): Promise<void> {
    if (this.getVersion() === OUTDATED) await this.table.set({ list: [], version: VERSION })
  }

  /** What changed after `since` and is not deleted, and on request whatever else the user follows. */
  getAll(since: number, withFollowed = false): NimbleRecord[] {
    return this.table.value.list.filter(
      (record) => !record.deleteFlag && (record.updateTime > since || (withFollowed && record.starFlag)),
    )
  }

  /** New words outlive a deletion elsewhere that came while they were typed. */
  updateContent(localId: string, content: string): Promise<NimbleRecord | undefined> {
    return this.update(localId, { content, deleteFlag: false })
  }

  setIsTop(localId: string, starFlag: boolean): Promise<NimbleRecord | undefined> {
    return this.update(localId, { starFlag })
  }

  setIsDel(localId: string): Promise<NimbleRecord | undefined> {
    return this.update(localId, { deleteFlag: true })
  }

  /** The marks of all notes, found anew; what the user has changed here since then stays changed. */
  repleaceWith(records: readonly NimbleRecord[]): Promise<void> {
    const here = Map.groupBy(this.table.value.list, (record) => record.noteId)
    return this.setList(records.map((record) => withOwnChanges(record, ownOf(record, here.get(record.noteId)))))
  }

  push(...records: NimbleRecord[]): Promise<void> {
    return this.setList([...this.table.value.list, ...records])
  }

  async deleteAllInNote(noteId: string): Promise<void> {
    const kept = this.table.value.list.filter((record) => record.noteId !== noteId)
    if (kept.length < this.table.value.list.length) await this.setList(kept)
  }

  /** The note has its cloud id, and its marks go with it. */
  async updateNoteId(oldId: string, newId: string): Promise<void> {
    if (!this.getAllInNote(oldId).length) return
    const { list } = this.table.value
    await this.setList(list.map((record) => (record.noteId === oldId ? { ...record, noteId: newId } : record)))
  }

  /** The note has come with its own marks; what the user has changed here since then stays changed. */
  async replaceInNote(noteId: string, records: readonly NimbleRecord[]): Promise<void> {
    const { list } = this.table.value
    const [here, others] = [this.getAllInNote(noteId), list.filter((record) => record.noteId !== noteId)]
    const merged = records.map((record) => {
      const own = ownOf(record, here)
      return withOwnChanges(record, own?.localActionV2 ? mergeNimble(own, record) : own)
    })
    if (merged.length || here.length) await this.setList([...others, ...merged])
  }

  /** The cloud has these marks; one that was changed since it was read still has to go. */
  async markSent(sent: readonly NimbleRecord[]): Promise<void> {
    const changed = new Set(sent.filter(({ localActionV2 }) => localActionV2))
    const settled = { localActionV2: NOTE_ACTION_V2.DEFAULT, ownChanges: undefined }
    if (changed.size)
      await this.setList(this.table.value.list.map((one) => (changed.has(one) ? { ...one, ...settled } : one)))
  }

  /** Whether the user has changed marks that the note itself does not have yet. */
  hasUnsentInNote(noteId: string): boolean {
    return this.getAllInNote(noteId).some(({ updateTime, src }) => updateTime > (Number(src['updateTime']) || 0))
  }

  /** Deleted records included. */
  getAllInNote(noteId: string): NimbleRecord[] {
    return this.table.value.list.filter((record) => record.noteId === noteId)
  }

  /** The mark as its note stores it; each kind of note has its own flag names. */
  genNoteNimble(record: NimbleRecord | undefined): NimbleItem | undefined {
    if (!record) return undefined
    if (record.type === NOTE_TYPE.COMPLEX) return toComplexItem(record)
    const { src, deleteFlag, starFlag, updateTime, content } = record
    if (record.type === NOTE_TYPE.RECORD)
      return {
        ...src,
        delete: deleteFlag,
        attention: starFlag,
        updateTime: Number(updateTime),
        content,
        isNoUpdateImg: false,
      }
    return record.type === NOTE_TYPE.MIXTURE ? toMixtureItem(record) : undefined
  }

  private get table(): StoredState<NimbleTable> {
    if (!this.opened) throw new Error(`${this.dbName} is not open`)
    return this.opened
  }

  private setList(list: readonly NimbleRecord[]): Promise<void> {
    return this.table.set({ ...this.table.value, list })
  }

  private async update(localId: string, fields: Partial<NimbleRecord>): Promise<NimbleRecord | undefined> {
    const { list } = this.table.value
    const place = list.findIndex((record) => record.localId === localId)
    const record = list[place]
    if (!record) return undefined
    // the clock that gave the last time may be ahead
    const updateTime = Math.max(Date.now(), record.updateTime + 1)
    const { ownChanges } = changedHere(record, fields)
    const changed = { ...record, ...fields, updateTime, localActionV2: NOTE_ACTION_V2.UPDATE, ownChanges }
    await this.setList(list.with(place, changed))
    return changed
  }
}

const ownOf = (record: NimbleRecord, here: readonly NimbleRecord[] = []): NimbleRecord | undefined =>
  here.find(({ pageId, src }) => pageId === record.pageId && nimbleIdentity(src) === nimbleIdentity(record.src))

function withOwnChanges(record: NimbleRecord, own: NimbleRecord | undefined): NimbleRecord {
  if (!own) return record
  // somebody may be writing in it
  const known = nimbleIdentity(own.src) ? { ...record, localId: own.localId } : record
  if (own.updateTime <= record.updateTime) return known
  const { content, starFlag, deleteFlag, updateTime, localActionV2, ownChanges } = own
  return { ...known, content, starFlag, deleteFlag, updateTime, localActionV2, ownChanges }
}

/** The cloud's mark but for what was changed here. One that was deleted on one side only stays as it is here. */
function mergeNimble(own: NimbleRecord, cloud: NimbleRecord): NimbleRecord {
  const merged = own.deleteFlag === cloud.deleteFlag ? underOwnChanges(own, cloud, cloud.updateTime) : own
  // Of two marks others keep the newer one.
  return { ...merged, localId: own.localId, updateTime: Math.max(own.updateTime, cloud.updateTime + 1) }
}
