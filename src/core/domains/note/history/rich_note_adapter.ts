import { createHash } from 'node:crypto'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import {
  type NoteHistoryPreview,
  type NoteHistoryResourceRef,
  RICH_NOTE_HISTORY_ADAPTER_ID,
  RICH_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION,
  type RichNoteHistoryPayload,
} from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { parseJson, textOf } from '../../../../base/read_values.ts'
import { writtenInText } from '../shared/written_words.ts'
import {
  type NoteHistoryAdapter,
  NoteHistoryAdapterRegistry,
  type NoteHistoryRestoreContext,
  type NoteHistorySerializedPayload,
  type RestoreCommitter,
} from './adapter.ts'
import { type Attributes, editTags, findTags, without } from './html_tags.ts'

/** Names the picture's file among the note's resources. */
const OBJECT_NAME = 'data-mce-jmq-id'

/** Text notes: title, text and editor settings, with their pictures. */
export class RichNoteHistoryAdapter implements NoteHistoryAdapter<RichNoteHistoryPayload> {
  readonly adapterId = RICH_NOTE_HISTORY_ADAPTER_ID
  readonly noteType = NOTE_TYPE.RICH
  readonly payloadSchemaVersion = RICH_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION
  readonly committer: RestoreCommitter<RichNoteHistoryPayload> | undefined

  constructor(committer?: RestoreCommitter<RichNoteHistoryPayload>) {
    this.committer = committer
  }

  validateCapture(payload: unknown): asserts payload is RichNoteHistoryPayload {
    if (typeof payload !== 'object' || payload === null) throw invalid('文字笔记历史负载必须是对象')
    const { title, html, extContent } = payload as Record<string, unknown>
    if (![title, html, extContent].every((field) => typeof field === 'string'))
      throw invalid('文字笔记历史负载字段类型不正确')
  }

  async serializePayload(payload: unknown): Promise<NoteHistorySerializedPayload> {
    this.validateCapture(payload)
    const { title, extContent } = payload
    const html = normalizeRichNoteHtmlForHistory(payload.html)
    await nextTurn()
    const bytes = toBytes({ title, html, extContent })
    const contentHash = hashHistoryBytes(bytes)
    await nextTurn()
    const written = writtenInText(html)
    await nextTurn()
    const semanticHash = hashHistoryBytes(toBytes({ title, html: written, extContent: withoutThings(extContent) }))
    return { bytes, contentHash, semanticHash }
  }

  deserializePayload(bytes: Uint8Array | string): RichNoteHistoryPayload {
    const payload = parseStored(bytes, '文字笔记历史负载无法解析')
    this.validateCapture(payload)
    return normalizePayload(payload)
  }

  collectResources(payload: unknown): NoteHistoryResourceRef[] {
    this.validateCapture(payload)
    if (!/<img/i.test(payload.html)) return []
    return findTags(payload.html, 'img').flatMap((image): NoteHistoryResourceRef | [] => {
      const source = image['src']?.trim() ?? ''
      const objectName = image[OBJECT_NAME]?.trim() || undefined
      const size = sizeOf(image)
      if (/^https?:\/\//i.test(source)) return { kind: 'remote-image', source, objectName, ...size }
      return objectName ? { kind: 'local-image', source: source || objectName, objectName, ...size } : []
    })
  }

  buildPreview(payload: RichNoteHistoryPayload, baseline?: RichNoteHistoryPayload): NoteHistoryPreview {
    return {
      payload: normalizePayload(payload),
      ...(baseline && { baseline: normalizePayload(baseline) }),
      extContentChanged:
        baseline !== undefined && withoutThings(baseline.extContent) !== withoutThings(payload.extContent),
      comparisonStatus: baseline ? 'compared' : 'initial',
    }
  }

  async prepareRestore(payload: RichNoteHistoryPayload): Promise<RichNoteHistoryPayload> {
    this.validateCapture(payload)
    return normalizePayload(payload)
  }

  async commitRestore(context: NoteHistoryRestoreContext, payload: RichNoteHistoryPayload): Promise<void> {
    if (!this.committer) throw new NoteHistoryError('RESTORE_FAILED', '文字笔记恢复提交器尚未配置')
    await this.committer(context, normalizePayload(payload))
  }
}

export const createDefaultNoteHistoryRegistry = (
  commitRichNote: RestoreCommitter<RichNoteHistoryPayload>,
): NoteHistoryAdapterRegistry => new NoteHistoryAdapterRegistry().register(new RichNoteHistoryAdapter(commitRichNote))

export const hashHistoryBytes = (bytes: Uint8Array): string => createHash('sha256').update(bytes).digest('hex')

/** What is stored of a payload. */
export function serializeRichNotePayload(payload: Partial<RichNoteHistoryPayload>): Buffer {
  const { title, html, extContent } = normalizePayload(payload)
  return toBytes({ title, html: normalizeRichNoteHtmlForHistory(html), extContent })
}

/** The title of a note that was made from a version. */
export function buildRichNoteHistoryForkTitle(name: string, versionNumber: number): string {
  if (!Number.isSafeInteger(versionNumber) || versionNumber < 1) throw invalid('历史版本序号无效')
  return `${name.trim() || '无标题'}（版本${versionNumber}）`
}

/** Tells the uses of one picture apart by their sizes. */
export function buildRichNoteImageResourceKey(objectName?: string, width?: string, height?: string): string {
  const name = objectName?.trim() ?? ''
  return name && `${name}::${width?.trim() ?? ''}x${height?.trim() ?? ''}`
}

/**
 * Gives each picture of the note's own an address: `addressOf` its stored picture, else the one on the web. A picture
 * that the version does not know may be found in `fallback`, the references of a neighbouring version.
 */
export function rewriteRichNotePreviewResources(
  payload: RichNoteHistoryPayload,
  references: readonly NoteHistoryResourceRef[],
  addressOf: (reference: NoteHistoryResourceRef) => string,
  fallback: readonly NoteHistoryResourceRef[] = [],
): RichNoteHistoryPayload {
  const local = [references, fallback].map((some) => buildResourceLookup(some, 'local-image'))
  const remote = [references, fallback].map((some) => buildResourceLookup(some, 'remote-image'))
  const html = editTags(payload.html, (name, attributes) => {
    const objectName = attributes[OBJECT_NAME]
    if (name !== 'img' || objectName === undefined) return undefined
    const pick = (lookups: readonly ResourceLookup[]) =>
      lookups.map((lookup) => pickRichNoteImageResource(lookup, objectName, sizeOf(attributes))).find(Boolean)
    const stored = pick(local)
    const src = stored ? addressOf(stored) : pick(remote)?.source
    return src === undefined ? undefined : { ...attributes, src }
  })
  return { ...payload, html }
}

interface ResourceLookup {
  readonly exact: ReadonlyMap<string, readonly NoteHistoryResourceRef[]>
  readonly byName: ReadonlyMap<string, readonly NoteHistoryResourceRef[]>
}

interface ImageSize {
  readonly width?: string | undefined
  readonly height?: string | undefined
}

function buildResourceLookup(
  references: readonly NoteHistoryResourceRef[],
  kind: NoteHistoryResourceRef['kind'],
): ResourceLookup {
  const named = references.filter((one) => one.kind === kind && one.objectName?.trim())
  return {
    exact: Map.groupBy(named, (one) => buildRichNoteImageResourceKey(one.objectName, one.width, one.height)),
    byName: Map.groupBy(named, (one) => one.objectName?.trim() ?? ''),
  }
}

function pickRichNoteImageResource(lookup: ResourceLookup, objectName: string, { width, height }: ImageSize) {
  const exact = lookup.exact.get(buildRichNoteImageResourceKey(objectName, width, height))
  if (exact) return exact[0]
  const named = lookup.byName.get(objectName)
  return named?.some((one) => one.width || one.height) ? undefined : named?.[0]
}

/** The address of a stored picture differs from machine to machine, so it is no part of a version. */
function normalizeRichNoteHtmlForHistory(html: string): string {
  if (!html.toLowerCase().includes(OBJECT_NAME)) return html
  return editTags(html, (name, attributes) =>
    name === 'img' && attributes[OBJECT_NAME]?.trim() && 'src' in attributes ? without(attributes, 'src') : undefined,
  )
}

/** The settings without what they repeat of the to-dos. */
function withoutThings(extContent: string): string {
  const { things: _things, ...settings } = fieldsOf(parseJson(extContent))
  return JSON.stringify(settings)
}

const sizeOf = (image: Attributes): ImageSize => ({
  width: readImageDimension(image, 'width') || undefined,
  height: readImageDimension(image, 'height') || undefined,
})

function readImageDimension(image: Attributes, name: 'width' | 'height'): string {
  const written = image[name]?.trim()
  return written || (new RegExp(`${name}\\s*:\\s*([^;]*)`, 'i').exec(image['style'] ?? '')?.[1]?.trim() ?? '')
}

const normalizePayload = ({ title, html, extContent }: Partial<RichNoteHistoryPayload>): RichNoteHistoryPayload => ({
  title: textOf(title),
  html: textOf(html),
  extContent: textOf(extContent),
})

export function parseStored(bytes: Uint8Array | string, message: string): unknown {
  try {
    return JSON.parse(typeof bytes === 'string' ? bytes : Buffer.from(bytes).toString('utf8'))
  } catch (cause) {
    throw new NoteHistoryError('HISTORY_CORRUPTED', message, { cause })
  }
}

const toBytes = (payload: RichNoteHistoryPayload): Buffer => Buffer.from(JSON.stringify(payload), 'utf8')

const invalid = (message: string): NoteHistoryError => new NoteHistoryError('INVALID_REQUEST', message)
