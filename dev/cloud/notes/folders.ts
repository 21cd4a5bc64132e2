/*
 * Stores the note folders of each user and keeps devices in step. A device sends its changed
 * folders, `save` merges each into what is stored under a fresh `updateTime`, and one push per
 * request announces the change. Devices then fetch whatever is newer than the stamp they send
 * along.
 */
import { listField, number, numberField, Refusal, text, type Call, type Json, type Routes } from '../server/call.ts'
import { newId } from './notes.ts'
import { PUSH_TYPE, type Push } from '../server/push.ts'
import type { Store, Table } from '../server/store.ts'

export interface CloudFolder {
  readonly dirId: string
  /** The id that the folder had on the device that made it. */
  readonly tempId: string
  readonly dirName: string
  /**
   * The parent's id. Both places that write it turn an empty one into '0'.
   */
  readonly pid: string
  readonly sort: number
  /**
   * A deleted folder stays in the table with this mark and is still listed, which is how other
   * devices learn of the deletion.
   */
  readonly isDel: number
  readonly encrypt: number
  readonly createTime: number
  /** The cloud's stamp: clients ask for folders changed since the largest one they know. */
  readonly updateTime: number
  readonly userId: string
}

export class Folders {
  readonly folders: Table<CloudFolder>
  private readonly store: Store
  private readonly push: Push

  constructor(store: Store, push: Push) {
    this.store = store
    this.push = push
    this.folders = store.table('folders')
  }

  /** Stores a folder as a device sent it; a folder sent again without its cloud id is found by its first id. */
  save(userId: string, sent: Json): CloudFolder {
    const tempId = text(sent, 'tempId')
    // An empty first id is not looked up, since it would match any folder stored without one.
    const known = tempId ? this.folders.all(userId).find((folder) => folder.tempId === tempId) : undefined
    // The cloud id that was sent comes first, then that of the folder found by its first id, and
    // only then a new one.
    const dirId = text(sent, 'dirId') || (known?.dirId ?? newId())
    // The stored folder supplies what the message leaves out, so a device can send just an id and
    // a new name and keep parent and order.
    const before = this.folders.get(userId, dirId)
    return this.folders.set(userId, dirId, {
      dirId,
      tempId: tempId || (before?.tempId ?? ''),
      dirName: text(sent, 'dirName', before?.dirName),
      pid: text(sent, 'pid', before?.pid ?? '0') || '0',
      sort: number(sent, 'sort', before?.sort),
      isDel: number(sent, 'isDel', before?.isDel),
      encrypt: number(sent, 'encrypt', before?.encrypt),
      createTime: number(sent, 'createTime', before?.createTime ?? this.store.now()),
      updateTime: this.store.stamp(),
      userId,
    })
  }

  routes(): Routes {
    const announce = (call: Call) => this.push.changed(call.userId, PUSH_TYPE.NOTES, call.login?.sn ?? '')
    return {
      '/tavik-api/note/dir/getListAllByUserIdPc': (call) =>
        this.folders
          .all(call.userId)
          .filter(({ updateTime }) => updateTime > numberField(call, 'synTime'))
          .toSorted((a, b) => b.createTime - a.createTime),
      '/tavik-api/note/dir/updateDirListNew': (call) => {
        // The answer holds the stored folders, from which a device learns the `dirId` given to its
        // `tempId`.
        const saved = listField(call, 'dirArray').map((sent) => this.save(call.userId, sent))
        if (saved.length) announce(call)
        return saved
      },
      '/tavik-api/note/dir/updateDirRelationship': (call) => {
        const relations = listField(call, 'relationArray')
        for (const relation of relations) {
          const folder = this.folders.get(call.userId, text(relation, 'dirId'))
          if (!folder) throw new Refusal(500, '文件夹不存在')
          const pid = text(relation, 'pId') || '0'
          // An unchanged parent is not written, as a new stamp would make every device fetch the
          // folder again.
          if (pid !== folder.pid)
            this.folders.set(call.userId, folder.dirId, { ...folder, pid, updateTime: this.store.stamp() })
        }
        if (relations.length) announce(call)
      },
    }
  }
}
