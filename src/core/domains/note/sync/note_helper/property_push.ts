/** What the list says of a note, without its content: its pushes, and how it meets what others have changed. */
import { NOTE_ACTION_V2 } from '../../../../../base/constants.ts'
import { NOTE_PROPERTIES, type StoredNote } from '../../../../../base/model/note_model.ts'
import type { OwnChanges } from '../../../../../base/model/own_changes.ts'
import { type Result, RESULT_CODE, ResultUtils } from '../../../../../base/result.ts'
import { lostFields } from '../../../../platform/dao/own_changes.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { type PushTicket } from '../../repo/note_list_dao.ts'
import { NoteListService } from '../../service/note_list_service.ts'
import type { CloudNoteDetail } from '../../service/note_service.ts'
import { cloudFields } from '../cloud_fields.ts'
import { fetchCloudNote } from '../cloud_note.ts'
import { noteApi } from '../note_api.ts'
import { followIntoBin } from './sync_report.ts'

/** The pending bits that a push without the content settles, and those that an upload does. */
const WITHOUT_CONTENT = NOTE_ACTION_V2.UPDATE_PROP | NOTE_ACTION_V2.APP_DEL | NOTE_ACTION_V2.RECYCLE_DEL
export const WITH_CONTENT = WITHOUT_CONTENT | NOTE_ACTION_V2.CREATE | NOTE_ACTION_V2.UPDATE

/** To be called after `fetchProperties`. */
export async function pushProperties(noteId: string): Promise<Result> {
  const ticket = await beginPushOf(noteId, WITHOUT_CONTENT)
  if (!ticket) return ResultUtils.success({ noteId })
  const {
    noteName,
    userId,
    tagIds,
    updateTime,
    dir,
    dirName,
    syntime,
    isTop,
    topTime,
    appDel,
    isEncrypt = 0,
  } = ticket.record
  const { data: answer } = await noteApi.updateJmqNoteNew({
    noteName,
    noteSN: noteId,
    userId,
    tag: tagIds || '-1',
    updateTime,
    dir,
    dirName: dir === '0' ? '' : dirName,
    syntime,
    isTop,
    topTime,
    appDel,
    isEncrypt,
  })
  if (answer.code !== 200) return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId })
  const { updateTime: time, protime } = cloudFields({ ...answer.data })
  await NoteListService.getInstance().finishPush(ticket, {
    updateTime: time || Date.now(),
    ...(protime ? { protime } : {}),
  })
  return ResultUtils.success({ noteId })
}

/**
 * A push replaces all properties. Those that were changed on another device, and not here, are taken in before it: what
 * is written or flagged on one computer does not take back the name or folder that the note has got on the other one.
 * Gives what the cloud says of the note.
 */
export async function fetchProperties(noteId: string): Promise<CloudNoteDetail> {
  const detail = await fetchCloudNote(noteId)
  await takeInProperties(noteId, cloudFields(detail))
  return detail
}

export async function takeInProperties(noteId: string, cloud: Partial<StoredNote>): Promise<void> {
  const notes = NoteListService.getInstance()
  const record = notes.getNoteByNoteId(noteId)
  const own = changedPropsOf(record)
  if (!record || !own || cloud.isDel === 1 || (cloud.protime ?? 0) <= (record.protime ?? 0)) return
  const lost = lostProperties(record, cloud)
  // By this time the pages notice a text that was written elsewhere.
  const isLater = (cloud.updateTime ?? 0) > (record.updateTime ?? 0)
  const others = NOTE_PROPERTIES.filter(
    (name) =>
      (!own.includes(name) || (name === 'noteName' && isRenamedLater(record, own, cloud))) &&
      !(name in lost) &&
      cloud[name] !== undefined &&
      (cloud[name] || '') !== (record[name] || ''),
  )
  if (!others.length && !isLater) return
  const newer = Object.fromEntries(others.map((name) => [name, cloud[name]]))
  const folder = others.includes('dir') ? { dirName: cloud.dirName ?? '' } : {}
  const time = isLater ? { updateTime: cloud.updateTime } : {}
  await notes.updateNote({ ...newer, ...folder, ...time, noteId: record.noteId })
  followIntoBin(record)
}

/** Any change there raises the time of the note: it tells when the name was given only if nothing else has changed. */
function isRenamedLater(record: StoredNote, own: readonly string[], cloud: Partial<StoredNote>): boolean {
  const { replaced = {}, syntime, updateTime = 0 } = record
  const former = replaced['noteName']
  if (!former || nameGiven(record, cloud) === former.value || cloud.syntime !== syntime) return false
  const isUnchanged = (name: (typeof NOTE_PROPERTIES)[number]) =>
    (cloud[name] || '') === ((own.includes(name) ? replaced[name]?.value : record[name]) || '')
  const isOnlyChange = NOTE_PROPERTIES.every((name) => name === 'noteName' || isUnchanged(name))
  return isOnlyChange && (cloud.updateTime ?? 0) > (former.madeAt ?? updateTime)
}

const COPY_MARK = /（冲突副本，来自 [^（）]*）(?:\(\d+\))*$/

export const withoutCopyMark = (name = ''): string => name.replace(COPY_MARK, '')

/** The cloud's name. The mark of a conflict copy comes with an upload: nobody has renamed the note. */
function nameGiven({ replaced }: StoredNote, { noteName }: Partial<StoredNote>): string | undefined {
  const former = replaced?.['noteName']?.value
  return withoutCopyMark(noteName) === former ? String(former) : noteName
}

/** What was changed here and sent, and is in the cloud as before: another upload met that one. */
export function lostProperties(record: StoredNote, cloud: Partial<StoredNote>): Partial<StoredNote> {
  const own: StoredNote & OwnChanges = { ...record, ownChanges: record.changedProps?.split(',') }
  // A new text brings a note back from the recycle bin.
  const isWritten = (cloud.syntime ?? 0) > (record.syntime ?? 0)
  const lostNames = lostFields(own, { ...cloud, noteName: nameGiven(record, cloud) }, cloud.protime ?? 0)
  const names = lostNames.filter((name) => name !== 'appDel' || !isWritten)
  const lost = Object.fromEntries(names.map((name) => [name, record[name as keyof StoredNote]]))
  return names.includes('dir') ? { ...lost, dirName: record.dirName } : lost
}

/** Undefined when it may be any of them. */
function changedPropsOf(record: StoredNote | undefined): readonly string[] | undefined {
  const { localActionV2 = 0, changedProps } = record ?? {}
  const changed = localActionV2 & WITHOUT_CONTENT ? changedProps?.split(',') : []
  // A new text brings a note back from the recycle bin.
  return localActionV2 & NOTE_ACTION_V2.UPDATE ? changed?.concat('appDel') : changed
}

/** What was changed here of the note itself. It stays with the note when the words go into a conflict copy; a name goes along. */
export function propertiesOfNote(record: StoredNote): Partial<StoredNote> {
  const names = NOTE_PROPERTIES.filter((name) => changedPropsOf(record)?.includes(name))
  const {
    noteName: _name,
    appDel: _bin,
    ...own
  } = Object.fromEntries(names.map((name) => [name, record[name]])) as Partial<StoredNote>
  return 'dir' in own ? { ...own, dirName: record.dirName ?? '' } : own
}

export async function moveInCloud(
  noteId: string,
  move: (userId: string, noteIds: string) => Promise<{ data: { code?: number } }>,
) {
  const ticket = await beginPushOf(noteId, WITHOUT_CONTENT)
  const { data: answer } = await move(UserContext.getInstance().userId, JSON.stringify([noteId]))
  if (answer.code !== 200) return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId })
  if (ticket) await NoteListService.getInstance().finishPush(ticket, { updateTime: Date.now() })
  return ResultUtils.success({ noteId })
}

/** The current record, with only these pending bits. The user may have saved a text or deleted the note since the push was chosen. */
export async function beginPushOf(noteId: string, bits: number): Promise<PushTicket | undefined> {
  const ticket = await NoteListService.getInstance().beginPush(noteId)
  return ticket && withBits(ticket, bits)
}

/** For an upload that the cloud has stored as a conflict copy: lock, flag and folder of the note still have to go. */
export const textOnly = (ticket: PushTicket): PushTicket => withBits(ticket, NOTE_ACTION_V2.UPDATE)

const withBits = ({ record, takenAt }: PushTicket, bits: number): PushTicket => ({
  record: { ...record, localActionV2: (record.localActionV2 ?? 0) & bits },
  takenAt,
})
