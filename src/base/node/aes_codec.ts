/**
 * The one cipher of all encrypted files of the program: AES-128-CBC with PKCS#7 padding under a fixed key, no header.
 * Stored files depend on every detail of it.
 */
import { createCipheriv, createDecipheriv } from 'node:crypto'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { AES_IV, AES_KEY } from '../settings.ts'
import { textBlocks } from './whole_file.ts'

const ALGORITHM = 'aes-128-cbc'
const KEY = Buffer.from(AES_KEY, 'utf8')
const IV = Buffer.from(AES_IV, 'utf8')
/** Ciphering this many bytes takes about a millisecond. */
const BLOCK_BYTES = 1 << 20

export function encryptBytes(bytes: Uint8Array): Buffer {
  const cipher = createCipheriv(ALGORITHM, KEY, IV)
  return Buffer.concat([cipher.update(bytes), cipher.final()])
}

/** Throws when the bytes are not a whole ciphertext of this key. */
export function decryptBytes(bytes: Uint8Array): Buffer {
  const decipher = createDecipheriv(ALGORITHM, KEY, IV)
  return Buffer.concat([decipher.update(bytes), decipher.final()])
}

/** The text of a ciphertext that was cut short, as far as its blocks are whole. */
export function decryptRemains(bytes: Uint8Array): string {
  return createDecipheriv(ALGORITHM, KEY, IV).setAutoPadding(false).update(bytes).toString('utf8')
}

/** The ciphertext of a text in blocks, made as the reader asks for them. */
export const encryptText = (text: string): Generator<Buffer> => encryptPieces(textBlocks(text))

/** The ciphertext of all pieces together. */
export function* encryptPieces(pieces: Iterable<Uint8Array>): Generator<Buffer> {
  const cipher = createCipheriv(ALGORITHM, KEY, IV)
  for (const piece of pieces) yield cipher.update(piece)
  yield cipher.final()
}

/** As `decryptBytes`, to text, yielding to the event loop after each block. */
export async function decryptText(bytes: Uint8Array): Promise<string> {
  const decipher = createDecipheriv(ALGORITHM, KEY, IV)
  const decoder = new TextDecoder('utf-8', { ignoreBOM: true })
  let text = ''
  for (let start = 0; start < bytes.length; start += BLOCK_BYTES) {
    text += decoder.decode(decipher.update(bytes.subarray(start, start + BLOCK_BYTES)), { stream: true })
    if (start + BLOCK_BYTES < bytes.length) await nextTurn()
  }
  return text + decoder.decode(decipher.final())
}
