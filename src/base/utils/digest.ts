import { md5 } from '@noble/hashes/legacy.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

/** Digests of a text's UTF-8 bytes, as lower-case hexadecimal digits. */
export const md5Encrypt = (text: string): string => bytesToHex(md5(utf8ToBytes(text)))
/** The same under the name that callers from elsewhere know. */
export const cryptoJSmd5 = md5Encrypt
export const sha256Encrypt = (text: string): string => bytesToHex(sha256(utf8ToBytes(text)))
