import type { NoteHistoryVersion } from '../../../../base/model/note_history_model.ts'
import { MAX_CHAIN_DEPTH, type NoteHistoryEncodedPayload, type RichNoteHistoryCodec } from './codec.ts'
import type { NoteHistoryRepository } from './repository.ts'
import type { VersionTexts } from './version_texts.ts'

type StorageField =
  | 'payloadBlob'
  | 'storageCodec'
  | 'storageCodecVersion'
  | 'storageType'
  | 'baseVersionId'
  | 'chainDepth'
  | 'byteSize'
type UnstoredVersion = Omit<NoteHistoryVersion, StorageField>

/** Stores a note's versions as whole texts and differences, each against the version before it. */
export class VersionChain {
  private readonly repository: NoteHistoryRepository
  private readonly codec: RichNoteHistoryCodec

  constructor(repository: NoteHistoryRepository, codec: RichNoteHistoryCodec) {
    this.repository = repository
    this.codec = codec
  }

  /**
   * The chain of the versions that stay. Only where the version before one has gone is its text stored anew; the others
   * keep their blobs.
   */
  async rebuildVersionChain(
    former: readonly NoteHistoryVersion[],
    kept: readonly NoteHistoryVersion[],
    texts: VersionTexts,
  ): Promise<NoteHistoryVersion[]> {
    const formerBefore = new Map(former.map((version, place) => [version.versionId, former[place - 1]?.versionId]))
    const chain: NoteHistoryVersion[] = []
    for (const version of kept) {
      const before = chain.at(-1)
      const isUnmoved = formerBefore.get(version.versionId) === before?.versionId
      if (version.storageType === 'full' && (isUnmoved || !before)) chain.push(version)
      else if (version.storageType === 'delta' && isUnmoved && before && before.chainDepth < MAX_CHAIN_DEPTH)
        chain.push({ ...version, chainDepth: before.chainDepth + 1 })
      else chain.push(await this.store(version, await texts.materializeEnvelope(version), before, texts))
    }
    return chain
  }

  /** Stores the version's text; `before` is the last of the new chain. */
  async store(
    version: UnstoredVersion,
    text: string,
    before: NoteHistoryVersion | undefined,
    texts: VersionTexts,
  ): Promise<NoteHistoryVersion> {
    const { versionNumber } = version
    const baseText = before && (await texts.materializeEnvelope(before))
    const encoded = await this.codec.encode(text, {
      versionNumber,
      previousChainDepth: before?.chainDepth ?? 0,
      baseText,
      contentHash: version.contentHash,
      baseContentHash: before?.contentHash,
    })
    return this.persistEncoded(version, encoded, before?.versionId)
  }

  private async persistEncoded(
    { resourceRefs, ...version }: UnstoredVersion,
    { codec, codecVersion, storageType, bytes, chainDepth }: NoteHistoryEncodedPayload,
    previousVersionId: string | undefined,
  ): Promise<NoteHistoryVersion> {
    return {
      ...version,
      payloadBlob: await this.repository.writeBlob(bytes),
      storageCodec: codec,
      storageCodecVersion: codecVersion,
      storageType,
      baseVersionId: storageType === 'delta' ? previousVersionId : undefined,
      chainDepth,
      byteSize: bytes.length,
      resourceRefs,
    }
  }
}
