import { join } from 'node:path'
import { BaseDao } from '../../../platform/dao/base_dao.ts'
import { StoredState } from '../../../platform/dao/stored_state.ts'
import type { CloudNoteEntry } from './note_api.ts'

interface WaitingPull {
  readonly noteId: string
  readonly type: string
  readonly retryCount: number
  readonly lastErrorAt: number
  /** From the last pull that saw the note. */
  readonly remoteNote: CloudNoteEntry
}

interface Queue {
  readonly list: readonly WaitingPull[]
}

/**
 * Notes whose pull failed, had to wait or lacked a text. The sync time has passed them, so only this list brings them
 * back.
 */
export class NotePullRetryQueue extends BaseDao {
  private static instance?: NotePullRetryQueue

  static getInstance(): NotePullRetryQueue {
    return (this.instance ??= new NotePullRetryQueue())
  }

  private opened: StoredState<Queue> | undefined
  override dbName = 'note_pull_retry_queue.json'

  /** False when the file was damaged: the notes in it come back only when everything is pulled again. */
  async open(): Promise<boolean> {
    const stored = await this.openJson<{ list?: unknown } | null>()
    const list = stored.kind === 'found' ? stored.value?.list : []
    const queue: Queue = { list: Array.isArray(list) ? (list as WaitingPull[]) : [] }
    this.opened = new StoredState(join(this.basePath, this.dbName), queue, (value) => this.writeJson(value))
    return stored.kind !== 'damaged'
  }

  getPendingRemoteNotes(): CloudNoteEntry[] {
    return this.queue.value.list.map((one) => ({ ...one.remoteNote }))
  }

  async recordFailure(note: CloudNoteEntry | undefined): Promise<void> {
    if (!note?.noteId) return
    const { list } = this.queue.value
    const place = list.findIndex((one) => one.noteId === note.noteId)
    const entry = {
      noteId: note.noteId,
      type: note.type,
      retryCount: (list[place]?.retryCount ?? 0) + 1,
      lastErrorAt: Date.now(),
      remoteNote: { ...note },
    }
    await this.queue.set({ list: place < 0 ? [...list, entry] : list.with(place, entry) })
  }

  async remove(noteId: string): Promise<void> {
    const { list } = this.queue.value
    if (this.getRetryCount(noteId)) await this.queue.set({ list: list.filter((one) => one.noteId !== noteId) })
  }

  getRetryCount(noteId: string): number {
    return this.queue.value.list.find((one) => one.noteId === noteId)?.retryCount ?? 0
  }

  private get queue(): StoredState<Queue> {
    if (!this.opened) throw new Error(`${this.dbName} is not open`)
    return this.opened
  }
}
