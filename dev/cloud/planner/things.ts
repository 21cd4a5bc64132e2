/*
 * Stores to-dos and their folders per user and serves the routes that list, save and delete them.
 * Both kinds of save merge what was sent into the record already there and give it a new stamp,
 * and a device asks for the to-dos stamped after the time it knows. Deleted to-dos stay in that
 * answer, marked by delFlag, while the list of folders leaves deleted ones out, and folder 0 as
 * well.
 */
import {
  formRecord,
  listField,
  number,
  numberField,
  Refusal,
  text,
  textField,
  type Json,
  type Routes,
} from '../server/call.ts'
import { newId } from '../notes/notes.ts'
import type { Store, Table } from '../server/store.ts'

const THING_TYPES = {
  numbers:
    'isTop topTime doneFlag doneTime delFlag createTime updateTime synTime expireTime fromNote advanceTime allDayAdvTime localActionV2'.split(
      ' ',
    ),
  flags: ['hasScheduleTime', 'configTime'],
}

/** To-dos and their folders. */
export class Things {
  private readonly store: Store
  private readonly things: Table<Json>
  private readonly folders: Table<Json>

  constructor(store: Store) {
    this.store = store
    this.things = store.table('things')
    this.folders = store.table('thingsFolders')
  }

  save(userId: string, sent: Json): Json {
    // What localActionV2 says concerns the sending device only, so it is taken out before the
    // merge.
    const { localActionV2: _localActionV2, ...kept } = sent
    const id = text(sent, 'id') || newId()
    // The order of the spreads matters: old fields first, sent ones over them, then id, owner and
    // stamp. Sending only an id and doneFlag 1 therefore keeps the title.
    return this.things.set(userId, id, {
      ...this.things.get(userId, id),
      ...kept,
      id,
      userId,
      synTime: this.store.stamp(),
    })
  }

  saveFolder(userId: string, sent: Json): Json {
    const { localActionV2: _localActionV2, ...kept } = sent
    const localId = text(sent, 'localId') || newId()
    const before = this.folders.get(userId, localId)
    // A folder has two ids. It is stored under localId; a save without dirId keeps the one given
    // earlier, so that to-dos pointing to it still find their folder.
    const dirId = text(sent, 'dirId') || (before ? text(before, 'dirId') : newId())
    return this.folders.set(userId, localId, {
      ...before,
      ...kept,
      localId,
      dirId,
      userId,
      delFlag: number(sent, 'delFlag'),
      synTime: this.store.stamp(),
    })
  }

  routes(): Routes {
    return {
      '/tavik-api/note/schedule/getAllThings': (call) => {
        call.beside.sysTime = this.store.now()
        // Without a doneFlag in the call both open and done to-dos are sent; a to-do that has none
        // itself is read as 0.
        const doneFlag = textField(call, 'doneFlag')
        return this.things
          .all(call.userId)
          .filter((thing) => number(thing, 'synTime') > numberField(call, 'synTime'))
          .filter((thing) => !doneFlag || text(thing, 'doneFlag', '0') === doneFlag)
      },
      '/tavik-api/note/schedule/saveThings': (call) => this.save(call.userId, formRecord(call, THING_TYPES)),
      '/tavik-api/note/schedule/delThings': (call) => {
        const thing = this.things.get(call.userId, textField(call, 'id'))
        if (!thing) throw new Refusal(500, '待办不存在')
        // Deleting is a save with a mark: the new stamp makes the to-do show up in the next sync
        // of the other devices, which learn of the deletion that way.
        this.save(call.userId, { ...thing, delFlag: 1 })
      },
      '/tavik-api/note/schedule/getThingsDirList': (call) =>
        this.folders.all(call.userId).filter((folder) => !folder.delFlag && folder.localId !== '0'),
      '/tavik-api/note/schedule/saveThingsDir': (call) =>
        listField(call, 'dirList').map((sent) => this.saveFolder(call.userId, sent)),
    }
  }
}
