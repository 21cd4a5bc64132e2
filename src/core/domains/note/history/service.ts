import { randomUUID } from 'node:crypto'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { errorMessage } from '../../../../base/error_message.ts'
import {
  NOTE_HISTORY_SCHEMA_VERSION,
  type NoteHistoryCaptureResult,
  type NoteHistoryManifest,
  type NoteHistoryPayload,
  type NoteHistoryPreview,
  type NoteHistoryResourceRef,
  type NoteHistoryVersion,
  type NoteHistoryVersionSummary,
  RICH_NOTE_HISTORY_ADAPTER_ID,
  type RichNoteHistoryPayload,
} from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import type {
  NoteHistoryAdapter,
  NoteHistoryAdapterRegistry,
  NoteHistoryRestoreResource,
  NoteHistorySerializedPayload,
} from './adapter.ts'
import { type NoteHistoryCaptureInput, SwitchCaptures, applyRoutineRetention, isCoolingDown } from './capture_rules.ts'
import { RichNoteHistoryCodec } from './codec.ts'
import { type NoteHistoryPolicy, loadNoteHistoryPolicyConfig } from './config.ts'
import { NoteHistoryOperationQueue } from './operation_queue.ts'
import type { NoteHistoryRepository } from './repository.ts'
import type { NoteHistoryResourceStore } from './resource_store.ts'
import { rewriteRichNotePreviewResources } from './rich_note_adapter.ts'
import { VersionChain } from './version_chain.ts'
import { VersionReader, toSummary } from './version_reader.ts'
import type { VersionTexts } from './version_texts.ts'

/** A version that is about to be restored; nothing has changed yet. */
export interface NoteHistoryRestorePlan {
  readonly payload: NoteHistoryPayload
  readonly resources: readonly NoteHistoryRestoreResource[]
  readonly version: NoteHistoryVersionSummary
  readonly noteType: string
  readonly adapterId: string
  readonly payloadSchemaVersion: number
}

interface NoteHistoryServiceOptions {
  readonly accountId: string
  readonly repository: NoteHistoryRepository
  readonly registry: NoteHistoryAdapterRegistry
  readonly queue?: NoteHistoryOperationQueue
  readonly codec?: RichNoteHistoryCodec
  readonly policy?: Partial<NoteHistoryPolicy>
  readonly now?: () => number
  readonly versionId?: () => string
  readonly validateSession?: (input: NoteHistoryCaptureInput) => boolean
  readonly resourceStore?: NoteHistoryResourceStore
}

/** A look at the whole store costs as much as a hundred captures. */
const CAPTURES_PER_CLEANUP = 100

/** One at a time per account, whichever service asks: a clean-up must not meet a half-finished capture. */
const accountQueue = new NoteHistoryOperationQueue()
const runAccountHistoryLocked = <T>(accountId: string, operation: () => Promise<T>): Promise<T> =>
  accountQueue.run(accountId, '', operation)

/** The earlier versions of one account's notes. */
export class NoteHistoryService {
  readonly accountId: string
  private readonly repository: NoteHistoryRepository
  private readonly registry: NoteHistoryAdapterRegistry
  private readonly queue: NoteHistoryOperationQueue
  private readonly chain: VersionChain
  private readonly reader: VersionReader
  private readonly policy: NoteHistoryPolicy
  private readonly now: () => number
  private readonly versionId: () => string
  private readonly validateSession: NoteHistoryServiceOptions['validateSession']
  private readonly resourceStore: NoteHistoryResourceStore | undefined
  private readonly recentSwitchCaptures = new SwitchCaptures()
  /** Of the notes that have moved to another id since the start. */
  private readonly newIds = new Map<string, string>()
  /** What the last version means, as today's program reads it; older ones may have written it another way. */
  private readonly meanings = new Map<string, string>()
  /** Whoever writes is captured again and again, each time against the last text. */
  private lastText: { readonly contentHash: string; readonly text: string } | undefined
  private isScanning = false
  private deletionsWaiting = 0
  private hasDeleted = false
  /** The first capture looks after what earlier runs have left. */
  private capturesToCleanup = 1

  constructor(options: NoteHistoryServiceOptions) {
    this.accountId = options.accountId
    this.repository = options.repository
    this.registry = options.registry
    this.queue = options.queue ?? new NoteHistoryOperationQueue()
    const codec = options.codec ?? new RichNoteHistoryCodec()
    this.chain = new VersionChain(this.repository, codec)
    this.reader = new VersionReader(this.repository, codec)
    this.policy = { ...loadNoteHistoryPolicyConfig(), ...options.policy }
    this.now = options.now ?? Date.now
    this.versionId = options.versionId ?? randomUUID
    this.validateSession = options.validateSession
    this.resourceStore = options.resourceStore
  }

  /** Keeps the note's state, unless the last version holds it already. */
  async capture(input: NoteHistoryCaptureInput): Promise<NoteHistoryCaptureResult> {
    this.assertAccount(input.accountId)
    if (this.validateSession?.(input) === false) throw new NoteHistoryError('STALE_SESSION', '历史捕获会话已经过期')
    const { noteId, noteType, adapterId, payloadSchemaVersion, payload } = input
    const adapter = this.registry.resolve(noteType, adapterId, payloadSchemaVersion)
    // The request itself has taken a while to read.
    await nextTurn()
    const state = await adapter.serializePayload(payload)
    await nextTurn()
    const pictures = adapter.collectResources(payload)
    const keep = () =>
      this.changing(noteId, async () => {
        const moved = { ...input, noteId: this.presentId(noteId) }
        const manifest = (await this.reader.manifestOf(moved.noteId)) ?? createManifest(moved)
        assertManifestFormat(manifest, moved)
        const texts = this.reader.textsOf(manifest)
        const last = manifest.versions.at(-1)
        if (last && this.lastText?.contentHash === last.contentHash) texts.keep(last.versionId, this.lastText.text)
        if (last && (last.contentHash === state.contentHash || last.semanticHash === state.semanticHash)) {
          await texts.verify(last)
          return reused(last)
        }
        if (last && (await this.meaningOf(last, adapter, texts)) === state.semanticHash) return reused(last)
        return this.addVersion(moved, state, pictures, manifest, texts)
      })
    try {
      return await keep()
    } catch (error) {
      if (!(error instanceof NoteHistoryError) || error.code !== 'RESOURCE_MISSING') throw error
      // The note's pictures move to its cloud id a moment before its history does, in one turn of the note.
      await inNoteQueue(noteId, () => Promise.resolve())
      if (!this.newIds.has(noteId)) throw error
      return keep()
    }
  }

  /** The newest first. */
  async list(accountId: string, noteId: string): Promise<NoteHistoryVersionSummary[]> {
    this.assertAccount(accountId)
    return this.queue.run(accountId, noteId, async () => {
      const manifest = await this.reader.manifestOf(this.presentId(noteId))
      return manifest ? this.reader.summariesOf(manifest) : []
    })
  }

  /** The version as pages show it, beside the one before it. */
  async read(accountId: string, noteId: string, versionId: string): Promise<NoteHistoryPreview> {
    this.assertAccount(accountId)
    return this.queue.run(accountId, noteId, async () => {
      const { manifest, version, before } = await this.reader.findVersion(this.presentId(noteId), versionId)
      const texts = this.reader.textsOf(manifest)
      const adapter = this.adapterOf(version)
      const payload = this.withPictures(
        adapter.deserializePayload(await texts.materializeEnvelope(version)),
        version,
        before,
      )
      if (!before) return { ...adapter.buildPreview(payload), comparisonStatus: 'initial' }
      try {
        // Each pass over a long note takes a while; other requests come in between.
        await nextTurn()
        const baseline = this.withPictures(
          adapter.deserializePayload(await texts.materializeEnvelope(before)),
          before,
          version,
        )
        await nextTurn()
        return { ...adapter.buildPreview(payload, baseline), comparisonStatus: 'compared' }
      } catch (error) {
        LOG_WRN('[note-history] version before cannot be read', noteId, before.versionId, error)
        return { ...adapter.buildPreview(payload), comparisonStatus: 'baseline-corrupted' }
      }
    })
  }

  /** First phase of a restore: reads and checks everything, and changes nothing. */
  async prepareRestore(accountId: string, noteId: string, versionId: string): Promise<NoteHistoryRestorePlan> {
    this.assertAccount(accountId)
    return this.queue.run(accountId, noteId, async () => {
      const { manifest, version } = await this.reader.findVersion(this.presentId(noteId), versionId)
      const adapter = this.adapterOf(version)
      const payload = adapter.deserializePayload(await this.reader.textsOf(manifest).materializeEnvelope(version))
      const resources: NoteHistoryRestoreResource[] = []
      for (const reference of version.resourceRefs) {
        const isStored = reference.kind === 'local-image'
        resources.push({
          reference,
          bytes: isStored ? await this.resourceStore?.readLocalResource(reference) : undefined,
        })
      }
      const { noteType, adapterId, payloadSchemaVersion } = version
      return {
        payload: await adapter.prepareRestore(payload, version.resourceRefs),
        resources,
        version: toSummary(version),
        noteType,
        adapterId,
        payloadSchemaVersion,
      }
    })
  }

  /** Second phase: writes the version into the note. */
  async commitRestore(accountId: string, noteId: string, plan: NoteHistoryRestorePlan): Promise<void> {
    this.assertAccount(accountId)
    // The sync moves a note's history while it holds the note, so whoever needs both takes the note first.
    await inNoteQueue(noteId, () =>
      this.changing(noteId, async () => {
        const { resources, payload } = plan
        await this.adapterOf(plan).commitRestore({ accountId, noteId, resources }, payload)
      }),
    )
  }

  /** What the account's history takes on disk, in bytes. */
  async getUsageForGate(): Promise<number> {
    return (await this.repository.calculatePublishedUsage()).totalBytes
  }

  /** Looks in the background whether everything that the history refers to is there. */
  scheduleUsageScan(): void {
    if (this.isScanning) return
    this.isScanning = true
    this.repository
      .calculatePublishedUsage()
      .catch((error: unknown) => LOG_WRN('[note-history] 后台配额统计失败', errorMessage(error)))
      .finally(() => (this.isScanning = false))
  }

  async drain(): Promise<void> {
    await accountQueue.drain()
    await this.queue.drain()
  }

  /** The note has a new id, and its history follows. Can be cut off anywhere and run again. */
  async migrateNoteId(accountId: string, oldId: string, newId: string): Promise<void> {
    this.assertAccount(accountId)
    if (!oldId || !newId) throw new NoteHistoryError('INVALID_REQUEST', '历史迁移缺少笔记 ID')
    if (oldId === newId) return
    await runAccountHistoryLocked(accountId, () =>
      this.queue.runPair(accountId, oldId, newId, async () => {
        const [source, target] = await Promise.all([this.reader.manifestOf(oldId), this.reader.manifestOf(newId)])
        if (source && target && !holds(target, source))
          throw new NoteHistoryError('WRITE_FAILED', '目标笔记已存在不同历史，无法自动迁移')
        if (source && !target) await this.repository.moveNoteStorage(source, newId)
        else if (source) await this.repository.removeNoteStorage(oldId)
        this.newIds.set(oldId, newId)
        this.newIds.delete(newId)
      }),
    )
  }

  async deleteAllForNote(accountId: string, noteId: string): Promise<void> {
    this.assertAccount(accountId)
    this.deletionsWaiting++
    await this.changing(noteId, async () => {
      const isLast = --this.deletionsWaiting === 0
      if (await this.repository.removeNoteStorage(noteId)) this.hasDeleted = true
      // Emptying the bin deletes thousands of notes: the last of them cleans up for all.
      if (!isLast || !this.hasDeleted) return
      this.hasDeleted = false
      await this.repository.maintain()
    })
  }

  /** Gives the remaining versions, the newest first. */
  async deleteVersion(accountId: string, noteId: string, versionId: string): Promise<NoteHistoryVersionSummary[]> {
    this.assertAccount(accountId)
    if (!versionId) throw new NoteHistoryError('INVALID_REQUEST', '缺少待删除历史版本 ID')
    return this.changing(noteId, async () => {
      const { manifest, version } = await this.reader.findVersion(this.presentId(noteId), versionId)
      const kept = manifest.versions.filter((one) => one !== version)
      const versions = await this.chain.rebuildVersionChain(manifest.versions, kept, this.reader.textsOf(manifest))
      const remaining = { ...manifest, versions }
      await this.repository.publishManifest(remaining)
      await this.cleanUp()
      return this.reader.summariesOf(remaining)
    })
  }

  private async addVersion(
    input: NoteHistoryCaptureInput,
    state: NoteHistorySerializedPayload,
    pictures: readonly NoteHistoryResourceRef[],
    manifest: NoteHistoryManifest,
    texts: VersionTexts,
  ): Promise<NoteHistoryCaptureResult> {
    const { accountId, noteId, noteType, adapterId, payloadSchemaVersion, reason } = input
    const last = manifest.versions.at(-1)
    const now = this.now()
    const replaced = last && this.recentSwitchCaptures.isFollowedBy(input, last, now) ? last : undefined
    if (last && isCoolingDown(input, last, now, this.policy) && (await isSound(texts, last))) return reused(last)
    const resourceRefs = (await this.resourceStore?.archiveResources(noteId, pictures)) ?? pictures
    for (const version of manifest.versions) await texts.verify(version)

    const others = manifest.versions.filter((version) => version !== replaced)
    const kept = applyRoutineRetention(others, this.now(), this.policy)
    const versions = await this.chain.rebuildVersionChain(manifest.versions, kept, texts)
    const text = state.bytes.toString('utf8')
    const version = await this.chain.store(
      {
        schemaVersion: NOTE_HISTORY_SCHEMA_VERSION,
        versionId: replaced?.versionId ?? this.versionId(),
        versionNumber: replaced?.versionNumber ?? manifest.nextVersionNumber,
        accountId,
        noteId,
        noteType,
        adapterId,
        payloadSchemaVersion,
        createdAt: now,
        reason,
        contentHash: state.contentHash,
        semanticHash: state.semanticHash,
        resourceRefs,
      },
      text,
      versions.at(-1),
      texts,
    )
    const nextVersionNumber = replaced ? manifest.nextVersionNumber : version.versionNumber + 1
    await this.repository.publishManifest({ ...manifest, nextVersionNumber, versions: [...versions, version] })
    this.meanings.set(noteId, `${version.versionId}:${version.contentHash}:${state.semanticHash}`)
    this.lastText = { contentHash: version.contentHash, text }
    this.recentSwitchCaptures.remember(input, version, replaced !== undefined)
    this.cleanUpNowAndThen()
    return replaced ? reused(replaced) : { created: true, version: toSummary(version) }
  }

  private assertAccount(accountId: string): void {
    if (!accountId || accountId !== this.accountId)
      throw new NoteHistoryError('INVALID_REQUEST', '历史请求账号与当前登录账号不一致')
  }

  /** The note may have got its cloud id while an operation waited for its turn. */
  private presentId(noteId: string): string {
    return this.newIds.get(noteId) ?? noteId
  }

  private changing<T>(noteId: string, operation: () => Promise<T>): Promise<T> {
    return runAccountHistoryLocked(this.accountId, () => this.queue.run(this.accountId, noteId, operation))
  }

  private adapterOf(format: Pick<NoteHistoryVersion, 'noteType' | 'adapterId' | 'payloadSchemaVersion'>) {
    return this.registry.resolve(format.noteType, format.adapterId, format.payloadSchemaVersion)
  }

  /** The semantic hash of a version, made anew; undefined when the version cannot be read. */
  private async meaningOf(
    version: NoteHistoryVersion,
    adapter: NoteHistoryAdapter,
    texts: VersionTexts,
  ): Promise<string | undefined> {
    const key = `${version.versionId}:${version.contentHash}:`
    const known = this.meanings.get(version.noteId)
    if (known?.startsWith(key)) return known.slice(key.length)
    try {
      const payload = adapter.deserializePayload(await texts.materializeEnvelope(version))
      await nextTurn()
      const { semanticHash } = await adapter.serializePayload(payload)
      this.meanings.set(version.noteId, key + semanticHash)
      return semanticHash
    } catch {
      // A damaged version is reported when all of them are checked.
      return undefined
    }
  }

  private withPictures(
    payload: NoteHistoryPayload,
    version: NoteHistoryVersion,
    neighbour: NoteHistoryVersion | undefined,
  ): NoteHistoryPayload {
    const { resourceStore } = this
    if (!resourceStore || version.adapterId !== RICH_NOTE_HISTORY_ADAPTER_ID) return payload
    return rewriteRichNotePreviewResources(
      payload as RichNoteHistoryPayload,
      version.resourceRefs,
      (reference) => resourceStore.previewUrl(reference),
      neighbour?.resourceRefs,
    )
  }

  /** Versions that retention dropped, and chains that were rebuilt, leave blobs behind. */
  private cleanUpNowAndThen(): void {
    if (--this.capturesToCleanup > 0) return
    this.capturesToCleanup = CAPTURES_PER_CLEANUP
    void runAccountHistoryLocked(this.accountId, () => this.cleanUp()).then(() => this.scheduleUsageScan())
  }

  private async cleanUp(): Promise<void> {
    try {
      await this.repository.maintain()
    } catch (error) {
      LOG_WRN('[note-history] clean-up failed', error)
    }
  }
}

function createManifest(input: NoteHistoryCaptureInput): NoteHistoryManifest {
  const { accountId, noteId, noteType, adapterId, payloadSchemaVersion } = input
  const owner = { schemaVersion: NOTE_HISTORY_SCHEMA_VERSION, accountId, noteId }
  return { ...owner, noteType, adapterId, payloadSchemaVersion, nextVersionNumber: 1, versions: [] }
}

function assertManifestFormat(manifest: NoteHistoryManifest, input: NoteHistoryCaptureInput): void {
  for (const field of ['noteType', 'adapterId', 'payloadSchemaVersion'] as const)
    if (manifest[field] !== input[field])
      throw new NoteHistoryError('UNSUPPORTED_HISTORY_FORMAT', '笔记既有历史格式与本次捕获不一致')
}

function holds(target: NoteHistoryManifest, source: NoteHistoryManifest): boolean {
  const there = new Set(target.versions.map((version) => version.versionId))
  const hasAll = source.versions.every((version) => there.has(version.versionId))
  return hasAll && target.nextVersionNumber >= source.nextVersionNumber
}

const isSound = (texts: VersionTexts, version: NoteHistoryVersion): Promise<boolean> =>
  texts.verify(version).then(
    () => true,
    () => false,
  )

const reused = ({ versionId }: NoteHistoryVersion) => ({ created: false, reusedVersionId: versionId }) as const
