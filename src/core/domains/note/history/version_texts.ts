import type { NoteHistoryManifest, NoteHistoryVersion } from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import type { RichNoteHistoryCodec } from './codec.ts'
import type { NoteHistoryRepository } from './repository.ts'

/** Chains are followed in order: the text before, the one at hand and a third for comparing are enough. */
const TEXTS_KEPT = 3

/**
 * The texts of one note's versions during one operation. `verified` outlives it: it remembers by their files which
 * versions have been restored, so that 50 versions of a long note cost a look at 50 files and not 50 long texts.
 */
export class VersionTexts {
  private readonly versions: ReadonlyMap<string, NoteHistoryVersion>
  private readonly repository: NoteHistoryRepository
  private readonly codec: RichNoteHistoryCodec
  private readonly verified: Map<string, string>
  private readonly recent = new Map<string, string>()
  private readonly sound = new Set<string>()

  constructor(
    manifest: NoteHistoryManifest,
    repository: NoteHistoryRepository,
    codec: RichNoteHistoryCodec,
    verified: Map<string, string>,
  ) {
    this.versions = new Map(manifest.versions.map((version) => [version.versionId, version]))
    this.repository = repository
    this.codec = codec
    this.verified = verified
  }

  /** Fails with what is wrong when the version, or one that it builds on, cannot be restored. */
  async verify(version: NoteHistoryVersion, followed: ReadonlySet<string> = new Set()): Promise<void> {
    const { versionId, payloadBlob, contentHash } = version
    if (this.sound.has(versionId)) return
    const chain = follow(followed, versionId)
    const base = this.baseOf(version)
    if (base) await this.verify(base, chain)
    const key = `${payloadBlob}:${contentHash}:${base?.contentHash ?? ''}`
    const stamp = await this.repository.blobStamp(payloadBlob)
    if (stamp === undefined || this.verified.get(key) !== stamp) await this.materializeEnvelope(version)
    if (stamp !== undefined) this.verified.set(key, stamp)
    this.sound.add(versionId)
  }

  /** The version's text, verified. */
  async materializeEnvelope(version: NoteHistoryVersion, followed: ReadonlySet<string> = new Set()): Promise<string> {
    const { versionId, storageCodec, storageCodecVersion, storageType, payloadBlob, contentHash, chainDepth } = version
    const known = this.recent.get(versionId)
    if (known !== undefined) return known
    const chain = follow(followed, versionId)
    if (storageCodec !== this.codec.codec || storageCodecVersion !== this.codec.codecVersion)
      throw new NoteHistoryError('UNSUPPORTED_HISTORY_FORMAT', '历史版本使用了未知存储编码')
    const base = this.baseOf(version)
    const baseText = base && (await this.materializeEnvelope(base, chain))
    const bytes = await this.repository.readBlob(payloadBlob)
    const encoded = {
      codec: storageCodec,
      codecVersion: storageCodecVersion,
      storageType,
      bytes,
      contentHash,
      chainDepth,
    }
    const text = await this.codec.materialize(encoded, baseText, base?.contentHash)
    this.keep(versionId, text)
    return text
  }

  /** Undefined for a version that is stored whole. */
  private baseOf({ storageType, baseVersionId = '' }: NoteHistoryVersion): NoteHistoryVersion | undefined {
    if (storageType !== 'delta') return undefined
    const base = this.versions.get(baseVersionId)
    if (!base) throw new NoteHistoryError('HISTORY_CORRUPTED', '历史差分基线不存在')
    return base
  }

  /** For a text that the caller has at hand. */
  keep(versionId: string, text: string): void {
    this.recent.set(versionId, text)
    const [oldest] = this.recent.keys()
    if (this.recent.size > TEXTS_KEPT && oldest !== undefined) this.recent.delete(oldest)
  }
}

function follow(followed: ReadonlySet<string>, versionId: string): ReadonlySet<string> {
  if (followed.has(versionId)) throw new NoteHistoryError('HISTORY_CORRUPTED', '历史差分链存在循环')
  return new Set([...followed, versionId])
}
