/** Whether the notes, schedules and to-dos that an answer links exist in the user's data. It changes nothing. */
import { errorMessage } from '../../../../../base/error_message.ts'
import type { ScheduleRecord } from '../../../../../base/model/schedule_model.ts'
import { NoteListService } from '../../../../domains/note/service/note_list_service.ts'
import { askCloudForNoteId } from '../../../../domains/note/sync/cloud_note_id.ts'
import { ScheduleService } from '../../../../domains/schedule/service/schedule_service.ts'
import { ThingsService } from '../../../../domains/things/service/things_service.ts'
import { decodeUri, trimText } from '../../common/text_utils.ts'
import { withoutCode } from './code_spans.ts'

const MAX_ID_CHARS = 400
const LINK = /strivo:\/\/(note|schedule|thing)\/([^\s)\]}>，。；,;]+)/gi

export interface StrivoLinkTarget {
  readonly type: 'note' | 'schedule' | 'thing'
  readonly id: string
  /** As it stands in the reply. */
  readonly raw: string
}

interface StrivoLinkResult {
  readonly target: StrivoLinkTarget
  readonly ok: boolean
  readonly resolvedId?: string
  readonly reason?: string
}

export interface StrivoLinkVerification {
  readonly checked: boolean
  readonly targets: readonly StrivoLinkTarget[]
  readonly results: readonly StrivoLinkResult[]
  readonly failures: readonly StrivoLinkResult[]
}

type Found = Pick<StrivoLinkResult, 'ok' | 'resolvedId' | 'reason'>

/** The first link of each kind. In code an address is only shown. */
export function parseStrivoFinalLinkTargets(reply: string): StrivoLinkTarget[] {
  const targets = new Map<string, StrivoLinkTarget>()
  for (const [raw, kind = '', run = ''] of withoutCode(reply).matchAll(LINK)) {
    const type = kind.toLowerCase() as StrivoLinkTarget['type']
    const id = trimText(decodeUri(run.replace(/[.。!！?？,，;；:：]+$/, '')), MAX_ID_CHARS)
    if (id && !targets.has(type)) targets.set(type, { type, id, raw })
  }
  return [...targets.values()]
}

/** Never fails: a check that does is a failure of its link. */
export async function verifyStrivoFinalReplyLinks(
  reply: string,
  verify: (target: StrivoLinkTarget) => Promise<Found> | Found = verifyStrivoFinalLinkTarget,
): Promise<StrivoLinkVerification> {
  const targets = parseStrivoFinalLinkTargets(reply)
  const results: StrivoLinkResult[] = []
  for (const target of targets) {
    try {
      results.push({ target, ...(await verify(target)) })
    } catch (error) {
      results.push({ target, ok: false, reason: `校验异常：${trimText(errorMessage(error), 200) || '未知错误'}` })
    }
  }
  return { checked: targets.length > 0, targets, results, failures: results.filter(({ ok }) => !ok) }
}

function verifyStrivoFinalLinkTarget({ type, id }: StrivoLinkTarget): Promise<Found> | Found {
  if (type === 'note') return verifyStrivoNoteLinkTarget(id)
  return type === 'schedule' ? verifyStrivoScheduleLinkTarget(id) : verifyStrivoThingLinkTarget(id)
}

/** A note that was made here had a local id before its first push, and the agent may still know it by that. */
export async function verifyStrivoNoteLinkTarget(id: string, resolveLocalId = askCloudForNoteId): Promise<Found> {
  const find = (noteId: string) => NoteListService.getInstance().getNoteByNoteId(noteId)?.noteId
  const found = find(id)
  if (found) return { ok: true, resolvedId: found }
  if (!/^local/i.test(id)) return { ok: false, reason: '本地未找到目标笔记' }
  const cloudId = await resolveLocalId(id)
  if (!cloudId || cloudId === id) return { ok: false, reason: '本地未找到目标笔记，且 localId 无法解析为服务端笔记ID' }
  const resolvedId = find(cloudId)
  return resolvedId
    ? { ok: true, resolvedId }
    : { ok: false, reason: 'localId 已解析为服务端笔记ID，但本地未找到目标笔记' }
}

export const findLocalScheduleById = (
  id: string,
  schedules: readonly ScheduleRecord[] = ScheduleService.getInstance().getAllSchedule(),
): ScheduleRecord | undefined => schedules.find((record) => String(record.id) === id || record.uuid === id)

function verifyStrivoScheduleLinkTarget(id: string): Found {
  const schedule = findLocalScheduleById(id)
  return schedule
    ? { ok: true, resolvedId: String(schedule.id || schedule.uuid || id) }
    : { ok: false, reason: '本地未找到目标日程' }
}

function verifyStrivoThingLinkTarget(id: string): Found {
  const thing = ThingsService.getInstance().getById(id)
  return thing && thing.delFlag !== 1
    ? { ok: true, resolvedId: thing.id || id }
    : { ok: false, reason: '本地未找到目标任务' }
}

/** For the log. */
export const summarizeStrivoFinalLinkVerification = ({ checked, targets, failures }: StrivoLinkVerification) => ({
  checked,
  targetCount: targets.length,
  failureCount: failures.length,
  failures: failures.map(({ target: { type, id }, reason }) => ({ type, idPreview: id.slice(0, 80), reason })),
})
