/** What a pull does with a to-do, and in which list it belongs. */
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { ThingsDirRecord, ThingsRecord } from '../../../../base/model/things_model.ts'
import { joinDeadlines } from '../../../../base/schedule/due_dates.ts'
import { joinLinks } from '../../../../base/schedule/linked_items.ts'
import { asInCloud, changedHere, underOwnChanges } from '../../../platform/dao/own_changes.ts'
import { INBOX_ID } from '../repo/things_dir_dao.ts'

/** `take`: the cloud's word counts, a deletion included. `merge`: but for what was changed here. */
type ThingStep = 'skip' | 'take' | 'merge'

export function planThing(
  local: ThingsRecord | undefined,
  cloud: ThingsRecord,
  folders: readonly ThingsDirRecord[],
): ThingStep {
  if (!local) return Number(cloud.delFlag) === 1 ? 'skip' : 'take'
  // What the cloud has answered since the pull began is newer than the pull.
  if (Number(cloud.synTime ?? 0) < Number(local.synTime ?? 0)) return 'skip'
  // A new to-do that the cloud knows has been there already.
  if (!local.localActionV2 || local.localActionV2 === NOTE_ACTION_V2.CREATE) return 'take'
  // Whoever deleted it with its list did not know that it had been moved to another one.
  const isListLeft = !local.dirId || folders.some(({ dirId, delFlag }) => dirId === local.dirId && !delFlag)
  const isMovedThere = ![local.dirId, asInCloud(local).dirId].includes(cloud.dirId)
  if (local.delFlag && !isListLeft && isMovedThere) return 'take'
  if (local.delFlag && !Number(cloud.delFlag) && hasNewWords(local, cloud)) return 'take'
  // What was deleted on one side and changed on the other stays as it is here.
  return local.ownChanges && !local.delFlag && Number(cloud.delFlag) !== 1 ? 'merge' : 'skip'
}

/** Words that somebody has written after the deletion outlive it. Of an own earlier name the answer may have been lost. */
const hasNewWords = ({ title, replaced, updateTime }: ThingsRecord, cloud: ThingsRecord): boolean =>
  ![title, replaced?.['title']?.value].includes(cloud.title) && Number(cloud.updateTime) > Number(updateTime)

const DEADLINE = ['expireTime', 'configTime', 'hasScheduleTime', 'advanceTime', 'allDayAdvTime'] as const

/**
 * The cloud's newest to-do, of that time, with what was changed here. The fields of a deadline explain each other: taken
 * one by one from both, they say what nobody has chosen.
 */
export function mergeThing(local: ThingsRecord, cloud: ThingsRecord, cloudTime: number): ThingsRecord {
  const merged = underOwnChanges(local, cloud, cloudTime)
  const before = asInCloud(local)
  const isChanged = (thing: ThingsRecord) => DEADLINE.some((name) => (thing[name] ?? null) !== (before[name] ?? null))
  const deadline = isChanged(local) && isChanged(cloud) ? joinDeadlines(local, before, cloud) : {}
  const extInfo = joinLinks(local.extInfo ?? '', before.extInfo, cloud.extInfo)
  const updateTime = cloud.updateTime > local.updateTime ? cloud.updateTime : local.updateTime
  return { ...merged, ...changedHere(merged, { ...deadline, extInfo }), updateTime }
}

/**
 * The local id of a to-do's list. The cloud's word counts, unless the user has moved it since; a to-do without a list
 * is in the inbox.
 */
export function thingListOf(
  thing: Pick<ThingsRecord, 'localId' | 'dirId' | 'localActionV2'>,
  folders: readonly ThingsDirRecord[],
): string {
  const own = folders.find((folder) => folder.localId === thing.localId)
  if (thing.localActionV2) return own?.localId ?? INBOX_ID
  const byCloud = thing.dirId ? folders.find((folder) => folder.dirId === thing.dirId) : undefined
  if (byCloud) return byCloud.localId
  // A new list gets its cloud id with the next push.
  return own && !own.dirId ? own.localId : INBOX_ID
}
