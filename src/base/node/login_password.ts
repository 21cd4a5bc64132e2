import { createCipheriv } from 'node:crypto'
import { DES_KEY } from '../settings.ts'

/**
 * The login password in the form in which it travels to the cloud. Newer OpenSSL refuses single DES; the triple one
 * with the same key three times is the same cipher.
 */
export function encrypt(password: string): string {
  const cipher = createCipheriv('des-ede3', Buffer.from(DES_KEY.repeat(3)), null)
  return cipher.update(password, 'utf8', 'hex') + cipher.final('hex')
}
