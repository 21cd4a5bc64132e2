import { setImmediate as nextTurn } from 'node:timers/promises'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { isRecord } from '../../../../base/is_record.ts'
import {
  MIND_NOTE_HISTORY_ADAPTER_ID,
  MIND_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION,
  type MindNoteHistoryPayload,
  type NoteHistoryPayload,
  type NoteHistoryPreview,
  type NoteHistoryResourceRef,
  RECORD_TRANSCRIPT_HISTORY_ADAPTER_ID,
  RECORD_TRANSCRIPT_HISTORY_PAYLOAD_SCHEMA_VERSION,
  type RecordTranscriptHistoryPayload,
} from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import type {
  NoteHistoryAdapter,
  NoteHistoryRestoreContext,
  NoteHistorySerializedPayload,
  RestoreCommitter,
} from './adapter.ts'
import { hashHistoryBytes, parseStored } from './rich_note_adapter.ts'

type Fields = Readonly<Record<string, unknown>>

/** What notes have in common whose content is plain data without pictures. */
abstract class StructuredNoteHistoryAdapter<P extends NoteHistoryPayload> implements NoteHistoryAdapter<P> {
  abstract readonly adapterId: string
  abstract readonly noteType: string
  abstract readonly payloadSchemaVersion: number
  protected abstract readonly texts: { readonly unreadable: string; readonly noCommitter: string }
  readonly committer: RestoreCommitter<P> | undefined

  constructor(committer?: RestoreCommitter<P>) {
    this.committer = committer
  }

  abstract validateCapture(payload: unknown): asserts payload is P
  /** What is stored, with the keys of every record in their order. */
  protected abstract normalize(payload: P): P

  async serializePayload(payload: unknown): Promise<NoteHistorySerializedPayload> {
    const checked: unknown = payload
    this.validateCapture(checked)
    const normalized = this.normalize(checked)
    await nextTurn()
    const bytes = Buffer.from(JSON.stringify(normalized), 'utf8')
    const contentHash = hashHistoryBytes(bytes)
    return { bytes, contentHash, semanticHash: contentHash }
  }

  deserializePayload(bytes: Uint8Array | string): P {
    const payload = parseStored(bytes, this.texts.unreadable)
    this.validateCapture(payload)
    return this.normalize(payload)
  }

  collectResources(): NoteHistoryResourceRef[] {
    return []
  }

  buildPreview(payload: P, baseline?: P): NoteHistoryPreview {
    return {
      payload,
      ...(baseline && { baseline }),
      extContentChanged: false,
      comparisonStatus: baseline ? 'compared' : 'initial',
    }
  }

  async prepareRestore(payload: P): Promise<P> {
    this.validateCapture(payload)
    return payload
  }

  async commitRestore(context: NoteHistoryRestoreContext, payload: P): Promise<void> {
    if (!this.committer) throw new NoteHistoryError('RESTORE_FAILED', this.texts.noCommitter)
    await this.committer(context, payload)
  }
}

export class MindNoteHistoryAdapter extends StructuredNoteHistoryAdapter<MindNoteHistoryPayload> {
  readonly adapterId = MIND_NOTE_HISTORY_ADAPTER_ID
  readonly noteType = NOTE_TYPE.MIND
  readonly payloadSchemaVersion = MIND_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION
  protected readonly texts = { unreadable: '思维导图历史负载无法解析', noCommitter: '思维导图恢复提交器尚未配置' }

  validateCapture(payload: unknown): asserts payload is MindNoteHistoryPayload {
    if (!isRecord(payload) || typeof payload['title'] !== 'string' || !isRecord(payload['mindData']))
      throw new NoteHistoryError('INVALID_REQUEST', '思维导图历史负载格式无效')
  }

  protected normalize(payload: MindNoteHistoryPayload): MindNoteHistoryPayload {
    const mindData = normalizeMindHistoryData(payload.mindData)
    return { mindData, title: getMindRootText(mindData) || payload.title.trim() }
  }
}

export class RecordTranscriptHistoryAdapter extends StructuredNoteHistoryAdapter<RecordTranscriptHistoryPayload> {
  readonly adapterId = RECORD_TRANSCRIPT_HISTORY_ADAPTER_ID
  readonly noteType = NOTE_TYPE.RECORD
  readonly payloadSchemaVersion = RECORD_TRANSCRIPT_HISTORY_PAYLOAD_SCHEMA_VERSION
  protected readonly texts = { unreadable: '记录转写历史负载无法解析', noCommitter: '记录转写恢复提交器尚未配置' }

  validateCapture(payload: unknown): asserts payload is RecordTranscriptHistoryPayload {
    const transcript = isRecord(payload) ? payload['transcript'] : undefined
    if (!Array.isArray(transcript)) throw new NoteHistoryError('INVALID_REQUEST', '记录转写历史负载格式无效')
    if (transcript.length === 1 && isPlaceholder(transcript[0]))
      throw new NoteHistoryError('INVALID_REQUEST', '记录转写占位内容不能创建历史版本')
  }

  protected normalize(payload: RecordTranscriptHistoryPayload): RecordTranscriptHistoryPayload {
    return normalizeJsonValue(payload) as RecordTranscriptHistoryPayload
  }
}

/** The same data gives the same bytes, whatever the order of its keys. */
export const serializeStableHistoryPayload = (value: unknown): Buffer =>
  Buffer.from(JSON.stringify(normalizeJsonValue(value)), 'utf8')

/** How a mind map is being looked at, not what it says. */
const VIEW_STATE: ReadonlySet<string> = new Set(['isActive', '_showType', 'expand'])

const normalizeMindHistoryData = (root: unknown) => normalizeJsonValue(root, VIEW_STATE) as Fields

function normalizeJsonValue(value: unknown, dropped?: ReadonlySet<string>): unknown {
  if (Array.isArray(value)) return value.map((item) => normalizeJsonValue(item, dropped))
  if (!isRecord(value)) return value
  const names = Object.keys(value).filter((name) => value[name] !== undefined && !dropped?.has(name))
  // Code units, not a language's order: every machine must come to the same bytes.
  names.sort()
  return Object.fromEntries(names.map((name) => [name, normalizeJsonValue(value[name], dropped)]))
}

function getMindRootText({ data }: Fields): string {
  const { text, _oldText } = (isRecord(data) ? data : {}) as { text?: string | number; _oldText?: string | number }
  return String(text ?? _oldText ?? '').trim()
}

/** What a recording without a transcript shows. */
function isPlaceholder(item: unknown): boolean {
  if (!isRecord(item)) return false
  const { content, translate, beginTimeMills, endTimeMills } = item
  return content === '【暂无转写内容】' && !translate && !beginTimeMills && !endTimeMills
}
