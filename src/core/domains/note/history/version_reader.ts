import type {
  NoteHistoryErrorCode,
  NoteHistoryManifest,
  NoteHistoryVersion,
  NoteHistoryVersionSummary,
} from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import type { RichNoteHistoryCodec } from './codec.ts'
import type { NoteHistoryRepository } from './repository.ts'
import { VersionTexts } from './version_texts.ts'

/** Finds the versions of a note, and tells which of them can be read. */
export class VersionReader {
  private readonly repository: NoteHistoryRepository
  private readonly codec: RichNoteHistoryCodec
  private readonly verified = new Map<string, string>()

  constructor(repository: NoteHistoryRepository, codec: RichNoteHistoryCodec) {
    this.repository = repository
    this.codec = codec
  }

  async manifestOf(noteId: string): Promise<NoteHistoryManifest | undefined> {
    const found = await this.repository.readManifest(this.repository.accountId, noteId)
    return found.state === 'missing' ? undefined : found.manifest
  }

  async findVersion(noteId: string, versionId: string) {
    const manifest = await this.manifestOf(noteId)
    const place = manifest?.versions.findIndex((one) => one.versionId === versionId) ?? -1
    const version = manifest?.versions[place]
    if (!manifest || !version) throw new NoteHistoryError('HISTORY_NOT_FOUND', '历史版本不存在')
    return { manifest, version, before: manifest.versions[place - 1] }
  }

  textsOf(manifest: NoteHistoryManifest): VersionTexts {
    return new VersionTexts(manifest, this.repository, this.codec, this.verified)
  }

  async summariesOf(manifest: NoteHistoryManifest): Promise<NoteHistoryVersionSummary[]> {
    const texts = this.textsOf(manifest)
    const summaries: NoteHistoryVersionSummary[] = []
    for (const version of manifest.versions) {
      const fault = await texts.verify(version).then(() => undefined, codeOf)
      summaries.unshift(toSummary(version, fault))
    }
    return summaries
  }
}

export function toSummary(version: NoteHistoryVersion, errorCode?: NoteHistoryErrorCode): NoteHistoryVersionSummary {
  const { versionId, versionNumber, createdAt, reason, contentHash } = version
  const summary = { versionId, versionNumber, createdAt, reason, contentHash, readable: !errorCode }
  return errorCode ? { ...summary, errorCode } : summary
}

const codeOf = (error: unknown): NoteHistoryErrorCode =>
  error instanceof NoteHistoryError ? error.code : 'HISTORY_CORRUPTED'
