import { decodeName } from '../../../base/note_name.ts'
import { ThingsDirService } from '../../domains/things/service/things_dir_service.ts'
import { ThingsService } from '../../domains/things/service/things_service.ts'
import { type OpenModelParams, toText } from '../handler.ts'
import { mapTaskItem } from './items.ts'
import { toDoneFlag } from './task_payload.ts'

/** To-dos with and without a due time, those due first in front, and the lists that hold them. */
export function listTasks({ keyword, doneFlag }: OpenModelParams) {
  const wanted = toText(keyword).trim().toLocaleLowerCase()
  const state = toText(doneFlag) && toDoneFlag(doneFlag)
  const items = ThingsService.getInstance()
    .getAllThings()
    .filter(({ title }) => decodeName(title).toLocaleLowerCase().includes(wanted))
    .map(mapTaskItem)
    .filter((task) => state === '' || task.doneFlag === state)
    .toSorted((a, b) => dueTime(a) - dueTime(b))
  const lists = ThingsDirService.getInstance()
    .getDirLisNoCount()
    .filter((list) => list.delFlag !== 1)
    .map(({ localId, name }) => ({ localId, name: decodeName(name) }))
  return { total: items.length, items, lists }
}

const dueTime = ({ expireTime }: { expireTime: number | undefined }): number =>
  expireTime && expireTime > 0 ? expireTime : Number.MAX_SAFE_INTEGER
