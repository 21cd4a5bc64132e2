import { createHash } from 'node:crypto'
import { promisify } from 'node:util'
import { deflate, inflate } from 'node:zlib'
import { RICH_NOTE_HISTORY_STORAGE_CODEC } from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'

/** A text as it is stored, whole or as the difference to the text before it. */
export interface NoteHistoryEncodedPayload {
  readonly codec: string
  readonly codecVersion: number
  readonly storageType: 'full' | 'delta'
  readonly bytes: Uint8Array
  /** Of the whole text, also when these bytes are a delta. */
  readonly contentHash: string
  readonly baseContentHash?: string
  readonly chainDepth: number
}

/** Lengths count UTF-16 units. */
export interface NoteHistoryTextDelta {
  readonly baseContentHash: string
  readonly prefixLength: number
  readonly deleteLength: number
  readonly insertText: string
  readonly resultContentHash: string
}

interface EncodeOptions {
  readonly versionNumber: number
  /** Of the version before this one; 0 when there is none. */
  readonly previousChainDepth: number
  readonly baseText?: string | undefined
  /** Digests of the text and of the base, where the caller knows them. */
  readonly contentHash?: string
  readonly baseContentHash?: string | undefined
}

/** One damaged file must not take more than ten versions with it, nor opening one take longer than this. */
export const MAX_CHAIN_DEPTH = 9
const FULL_EVERY = 10
/** A difference that is hardly smaller than the text is not worth depending on another version. */
const DELTA_WORTH = 0.7
/** DEFLATE makes nothing smaller than this part of it. */
const MOST_COMPRESSION = 1032

const pack = promisify(deflate)
const unpack = promisify(inflate)

export class RichNoteHistoryCodec {
  readonly codec = RICH_NOTE_HISTORY_STORAGE_CODEC
  readonly codecVersion = 1

  async encode(text: string, options: EncodeOptions): Promise<NoteHistoryEncodedPayload> {
    const { versionNumber, previousChainDepth, baseText, contentHash = hashText(text) } = options
    const whole = async () => this.full(await pack(text), contentHash)
    if (!baseText || startsChain(versionNumber, previousChainDepth)) return whole()
    try {
      const delta = buildTextDelta(baseText, text, options.baseContentHash, contentHash)
      const bytes = await pack(JSON.stringify(delta))
      const { baseContentHash } = delta
      const chainDepth = previousChainDepth + 1
      const encoded = { ...this.full(bytes, contentHash), storageType: 'delta', baseContentHash, chainDepth } as const
      // Most edits of a long note are so small that its compressed size need not be known.
      if (bytes.length < (text.length / MOST_COMPRESSION) * DELTA_WORTH) return encoded
      const full = await whole()
      return bytes.length < full.bytes.length * DELTA_WORTH ? encoded : full
    } catch {
      // The whole text serves as well.
      return whole()
    }
  }

  /** The stored text, verified. `baseHash` saves the work when the caller knows the base's digest. */
  async materialize(encoded: NoteHistoryEncodedPayload, baseText?: string, baseHash?: string): Promise<string> {
    const { codec, codecVersion, storageType, bytes, contentHash } = encoded
    if (codec !== this.codec || codecVersion !== this.codecVersion)
      throw new NoteHistoryError('UNSUPPORTED_HISTORY_FORMAT', '不支持的历史存储编码')
    let text: string
    let hash: string
    try {
      text = (await unpack(bytes)).toString('utf8')
      if (storageType === 'full') hash = hashText(text)
      else {
        if (typeof baseText !== 'string') throw damaged('差分版本缺少基线')
        const delta = JSON.parse(text) as NoteHistoryTextDelta
        text = applyTextDelta(baseText, delta, baseHash)
        hash = delta.resultContentHash
      }
    } catch (cause) {
      if (cause instanceof NoteHistoryError) throw cause
      throw damaged('历史负载解压或差分应用失败', cause)
    }
    if (hash !== contentHash) throw damaged('历史负载内容哈希不匹配')
    return text
  }

  full(bytes: Uint8Array, contentHash: string): NoteHistoryEncodedPayload {
    const { codec, codecVersion } = this
    return { codec, codecVersion, storageType: 'full', bytes, contentHash, chainDepth: 0 }
  }
}

export const hashText = (text: string): string => createHash('sha256').update(text, 'utf8').digest('hex')

export function buildTextDelta(
  base: string,
  next: string,
  baseContentHash = hashText(base),
  resultContentHash = hashText(next),
): NoteHistoryTextDelta {
  const shorter = Math.min(base.length, next.length)
  let prefixLength = 0
  while (prefixLength < shorter && base.charCodeAt(prefixLength) === next.charCodeAt(prefixLength)) prefixLength++
  let suffix = 0
  while (
    suffix < shorter - prefixLength &&
    base.charCodeAt(base.length - 1 - suffix) === next.charCodeAt(next.length - 1 - suffix)
  )
    suffix++
  return {
    baseContentHash,
    prefixLength,
    deleteLength: base.length - prefixLength - suffix,
    insertText: next.slice(prefixLength, next.length - suffix),
    resultContentHash,
  }
}

export function applyTextDelta(base: string, delta: NoteHistoryTextDelta, baseHash = hashText(base)): string {
  const { baseContentHash, prefixLength, deleteLength, insertText, resultContentHash } = delta
  if (baseHash !== baseContentHash) throw damaged('差分基线哈希不匹配')
  if (!isLength(prefixLength) || !isLength(deleteLength) || prefixLength + deleteLength > base.length)
    throw damaged('差分长度越界')
  const result = base.slice(0, prefixLength) + insertText + base.slice(prefixLength + deleteLength)
  if (hashText(result) !== resultContentHash) throw damaged('差分物化结果哈希不匹配')
  return result
}

const startsChain = (versionNumber: number, previousChainDepth: number): boolean =>
  versionNumber === 1 || versionNumber % FULL_EVERY === 0 || previousChainDepth >= MAX_CHAIN_DEPTH

const isLength = (value: unknown): boolean => Number.isSafeInteger(value) && Number(value) >= 0

const damaged = (message: string, cause?: unknown): NoteHistoryError =>
  new NoteHistoryError('HISTORY_CORRUPTED', message, { cause })
