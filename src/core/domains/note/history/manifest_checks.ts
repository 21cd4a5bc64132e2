import { isRecord } from '../../../../base/is_record.ts'
import {
  NOTE_HISTORY_REASONS,
  NOTE_HISTORY_SCHEMA_VERSION,
  type NoteHistoryManifest,
} from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { isLocalId } from '../shared/note_id_map.ts'

type Fields = Readonly<Record<string, unknown>>
type Check = (value: unknown) => boolean

/**
 * What a note's own manifest must fulfil to be read or stored. One that has moved on a full disk still has the id of
 * before; a note moves from or to an id of this computer.
 */
export function validateManifest(value: unknown, accountId: string, noteId: string): NoteHistoryManifest {
  const manifest = checkedFields(value, '历史 manifest 不是对象')
  if (manifest['schemaVersion'] !== NOTE_HISTORY_SCHEMA_VERSION)
    throw new NoteHistoryError('UNSUPPORTED_HISTORY_FORMAT', '不支持的历史 manifest 版本')
  const isOwn: Check = (id) => id === noteId || (isFilled(id) && [String(id), noteId].some(isLocalId))
  const rules = { accountId: is(accountId), noteId: isOwn, nextVersionNumber: isCount(1), versions: Array.isArray }
  if (!fits(manifest, rules)) throw damaged('历史 manifest 身份或计数器无效')
  const stored = value as NoteHistoryManifest
  return { ...stored, noteId, versions: stored.versions.map((version) => ({ ...version, noteId })) }
}

/** Every field of a manifest; for whoever goes by what all manifests of the account refer to. */
export function validatePublishedManifest(value: unknown, accountId: string): NoteHistoryManifest {
  const manifest = checkedFields(value, '历史 manifest 不是对象')
  const rules = {
    schemaVersion: is(NOTE_HISTORY_SCHEMA_VERSION),
    accountId: is(accountId),
    noteId: isFilled,
    noteType: isFilled,
    adapterId: isFilled,
    payloadSchemaVersion: isCount(1),
    nextVersionNumber: isCount(1),
    versions: Array.isArray,
  }
  if (!fits(manifest, rules)) throw damaged('历史 manifest 身份或计数器无效')
  for (const version of manifest['versions'] as unknown[]) validatePublishedVersionEnvelope(version, accountId)
  return value as NoteHistoryManifest
}

function validatePublishedVersionEnvelope(value: unknown, accountId: string): void {
  const version = checkedFields(value, '历史版本不是对象')
  if (!fits(version, { ...VERSION, accountId: is(accountId) })) throw damaged('历史版本字段无效')
  for (const reference of version['resourceRefs'] as unknown[]) validatePublishedResourceRef(reference)
}

function validatePublishedResourceRef(value: unknown): void {
  const reference = checkedFields(value, '历史资源引用不是对象')
  for (const [name, check, message] of REFERENCE) if (!check(reference[name])) throw damaged(message)
}

const is =
  (expected: unknown): Check =>
  (value) =>
    value === expected
const isText: Check = (value) => typeof value === 'string'
const isFilled: Check = (value) => isText(value) && value !== ''
const isCount =
  (least: number): Check =>
  (value) =>
    Number.isSafeInteger(value) && Number(value) >= least
const isOneOf =
  (...values: readonly unknown[]): Check =>
  (value) =>
    values.includes(value)
/** JSON has no undefined: a field without a value is one that is not there. */
const ifPresent =
  (check: Check): Check =>
  (value) =>
    value === undefined || check(value)

const VERSION: Readonly<Record<string, Check>> = {
  schemaVersion: is(NOTE_HISTORY_SCHEMA_VERSION),
  versionId: isFilled,
  versionNumber: isCount(1),
  noteType: isFilled,
  adapterId: isFilled,
  payloadSchemaVersion: isCount(1),
  createdAt: Number.isFinite,
  reason: isOneOf(...NOTE_HISTORY_REASONS),
  contentHash: isFilled,
  semanticHash: ifPresent(isFilled),
  payloadBlob: isFilled,
  storageCodec: isFilled,
  storageCodecVersion: isCount(1),
  storageType: isOneOf('full', 'delta'),
  baseVersionId: ifPresent(isText),
  chainDepth: isCount(0),
  byteSize: isCount(0),
  resourceRefs: Array.isArray,
}

const REFERENCE: readonly (readonly [string, Check, string])[] = [
  ['kind', isOneOf('local-image', 'remote-image'), '历史资源引用类型无效'],
  ['source', isFilled, '历史资源引用来源无效'],
  ['objectName', ifPresent(isText), '历史资源引用对象名无效'],
  ['width', ifPresent(isText), '历史资源引用宽度无效'],
  ['height', ifPresent(isText), '历史资源引用高度无效'],
  ['contentHash', ifPresent(isText), '历史资源引用哈希无效'],
  ['byteSize', ifPresent(isCount(0)), '历史资源引用大小无效'],
  ['blobName', ifPresent(isText), '历史资源引用 blob 名无效'],
  ['mimeType', ifPresent(isText), '历史资源引用 MIME 类型无效'],
]

function checkedFields(value: unknown, message: string): Fields {
  if (!isRecord(value)) throw damaged(message)
  return value as Fields
}

const fits = (fields: Fields, rules: Readonly<Record<string, Check>>): boolean =>
  Object.entries(rules).every(([name, check]) => check(fields[name]))

const damaged = (message: string): NoteHistoryError => new NoteHistoryError('HISTORY_CORRUPTED', message)
