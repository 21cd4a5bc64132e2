import { v1 as timeUuid } from 'uuid'
import type { OwnChanges } from './own_changes.ts'

/** A starred place on a notebook page, in the flat form that the follow-star pages use. */
export interface NimbleRecord extends Pick<OwnChanges, 'ownChanges'> {
  localId: string
  noteId: string
  pageId: string | number
  /** The kind of the note that holds the mark. */
  type: string
  content: string
  updateTime: number
  deleteFlag: boolean
  /** Whether the user keeps following the mark. */
  starFlag: boolean
  /** The mark as it stands in the note, from which it is written back. */
  src: NimbleItem
  isNoUpdateImg: unknown
  localActionV2?: number | undefined
  /** Only in answers: its note is locked, and `content` says so in place of what the user marked. */
  isEncrypt?: 1
}

export const LOCKED_NOTE_TEXT = '此笔记已加密'

/** A mark inside a note's content. Each kind of note names its flags differently. */
export type NimbleItem = Record<string, unknown>

export const NIMBLE_STAR_TYPE = 0

/** Which fields carry a flag: the first one that the item has decides. */
interface FlagFields {
  readonly star: readonly string[]
  readonly deleted: readonly string[]
}

interface NimbleKind {
  readonly type: string
  readonly flags: FlagFields
  readonly items: (content: unknown) => unknown[]
}

const COMPLEX: NimbleKind = {
  type: '1',
  flags: { star: ['isSelect', 'starFlag'], deleted: ['isDelete', 'deleteFlag', 'delete'] },
  items: (content) =>
    [...list(content, 'pages'), ...list(content, 'pageInfoList')].flatMap((page) => [
      ...list(page, 'nimbleInfoList'),
      ...list(page, 'nimbleStarInfoList'),
    ]),
}

const RECORD: NimbleKind = {
  type: '2',
  flags: { star: ['attention', 'starFlag'], deleted: ['delete', 'deleteFlag', 'isDelete'] },
  items: (content) => list(member(content, 'record'), 'pageList').flatMap((page) => list(page, 'nimbleItems')),
}

const MIXTURE: NimbleKind = {
  type: '20',
  flags: { star: ['isSelect', 'select'], deleted: ['isDelete', 'delete', 'deleteFlag'] },
  items: (content) => list(content, 'pages').flatMap((page) => list(page, 'nimbleInfoList')),
}

export function normalizeNimbleStarType(item: NimbleItem): NimbleItem {
  return { ...item, type: isEmpty(item['type']) ? NIMBLE_STAR_TYPE : Number(item['type']) }
}

export const nimbleComplex2Local = (item: NimbleItem, noteId: string): NimbleRecord => toLocal(COMPLEX, item, noteId)
export const nimbleRecord2Local = (item: NimbleItem, noteId: string): NimbleRecord => toLocal(RECORD, item, noteId)
export const nimbleMixture2Local = (item: NimbleItem, noteId: string): NimbleRecord => toLocal(MIXTURE, item, noteId)

export const getComplexNimbleSourcesFromContent = (content: unknown): NimbleItem[] => starsIn(COMPLEX, content)
export const getRecordNimbleSourcesFromContent = (content: unknown): NimbleItem[] => starsIn(RECORD, content)
export const getMixtureNimbleSourcesFromContent = (content: unknown): NimbleItem[] => starsIn(MIXTURE, content)

export const extractComplexNimblesFromContent = (content: unknown, noteId: string): NimbleRecord[] =>
  extract(COMPLEX, content, noteId)
export const extractRecordNimblesFromContent = (content: unknown, noteId: string): NimbleRecord[] =>
  extract(RECORD, content, noteId)
export const extractMixtureNimblesFromContent = (content: unknown, noteId: string): NimbleRecord[] =>
  extract(MIXTURE, content, noteId)

/** The marks of a note of any kind; kinds without marks have none. */
export function extractNimblesFromContent(
  content: unknown,
  noteId: string,
  kind: unknown,
  { withDeleted = false } = {},
): NimbleRecord[] {
  const found = [COMPLEX, RECORD, MIXTURE].find((one) => one.type === kind)
  return found ? extract(found, content, noteId, withDeleted) : []
}

/** Puts edited marks back into the pages of a mixture note; changes `content` in place and returns it. */
export function mergeMixtureNimblesIntoContent<T>(content: T, records: readonly NimbleRecord[]): T {
  if (!Array.isArray(records)) return content
  for (const page of list(content, 'pages')) {
    if (!isFields(page) || !Array.isArray(page['nimbleInfoList'])) continue
    const edited = new Map(
      records
        .filter((record) => String(record.pageId) === String(page['id']))
        .map((record) => [nimbleIdentity(record.src), record]),
    )
    page['nimbleInfoList'] = page['nimbleInfoList'].map((item: unknown) => {
      const record = isFields(item) && isStar(item) ? edited.get(nimbleIdentity(item)) : undefined
      return record ? toMixtureItem(record) : item
    })
  }
  return content
}

/** The mark as a mixture note stores it: times as text, and only this kind's own flag names. */
export function toMixtureItem(record: NimbleRecord): NimbleItem {
  const { delete: _d, select: _s, deleteFlag: _df, starFlag: _sf, attention: _a, ...rest } = record.src
  return {
    ...rest,
    content: record.content,
    updateTime: String(record.updateTime),
    isDelete: record.deleteFlag,
    isSelect: record.starFlag,
    type: NIMBLE_STAR_TYPE,
  }
}

/**
 * The mark as a handwritten note stores it. A flag that it has under another name decides for whoever reads it, so that
 * one changes too.
 */
export function toComplexItem({ src, content, updateTime, starFlag, deleteFlag }: NimbleRecord): NimbleItem {
  const named = (names: readonly string[], value: boolean) =>
    Object.fromEntries(names.filter((name) => Object.hasOwn(src, name)).map((name) => [name, value]))
  const { star, deleted } = COMPLEX.flags
  const flags = { ...named(star, starFlag), ...named(deleted, deleteFlag), starFlag, deleteFlag }
  return { ...src, ...flags, updateTime: Number(updateTime), content, isNoUpdateImg: false }
}

function extract(kind: NimbleKind, content: unknown, noteId: string, withDeleted = false): NimbleRecord[] {
  return starsIn(kind, content, withDeleted).map((item) => toLocal(kind, item, noteId))
}

function starsIn(kind: NimbleKind, content: unknown, withDeleted = false): NimbleItem[] {
  return kind
    .items(content)
    .filter(isFields)
    .filter((item) => isStar(item) && (withDeleted || !flag(item, kind.flags.deleted)) && !isEmpty(item['content']))
    .map(normalizeNimbleStarType)
}

function toLocal(kind: NimbleKind, item: NimbleItem, noteId: string): NimbleRecord {
  const src = normalizeNimbleStarType(item)
  return {
    content: src['content'] as string,
    updateTime: Number(src['updateTime']) || 0,
    deleteFlag: flag(src, kind.flags.deleted),
    starFlag: flag(src, kind.flags.star),
    noteId,
    pageId: src['pageId'] as string | number,
    type: kind.type,
    localId: timeUuid(),
    src,
    isNoUpdateImg: src['isNoUpdateImg'],
  }
}

function flag(item: NimbleItem, names: readonly string[]): boolean {
  const name = names.find((one) => Object.hasOwn(item, one))
  const value = name === undefined ? false : item[name]
  return value === true || value === 1 || value === '1' || value === 'true'
}

/** Tells the marks of one page apart. */
export function nimbleIdentity(item: NimbleItem): string {
  const name = ['id', 'temporaryId', 'index'].find((one) => !isEmpty(item[one]))
  return name ? `${name}:${String(item[name])}` : ''
}

const isStar = (item: NimbleItem): boolean => isEmpty(item['type']) || Number(item['type']) === NIMBLE_STAR_TYPE

const isEmpty = (value: unknown): boolean =>
  value === undefined || value === null || (typeof value === 'string' && value.trim() === '')

const isFields = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

const member = (owner: unknown, name: string): unknown => (isFields(owner) ? owner[name] : undefined)

function list(owner: unknown, name: string): unknown[] {
  const value = member(owner, name)
  return Array.isArray(value) ? value : []
}
