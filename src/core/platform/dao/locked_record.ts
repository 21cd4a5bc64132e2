/**
 * A note with a read lock shows no more than its title. Its list record is kept whole in memory, since uploads send its
 * summary and an unlocked note shows it again; in the list's readable file it stands enciphered like the note itself.
 */
import { decryptBytes, encryptBytes } from '../../../base/node/aes_codec.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { LOG_ERR } from '../logging/core_log.ts'

const PRIVATE_FIELDS = ['summary', 'thumbInfo']
const SEALED = 'lockedFields'

export const isLocked = (record: object): boolean => !!fieldsOf(record)['isEncrypt']

/** The record as its file may show it. */
export function sealRecord(record: object): object {
  const fields = Object.entries(record)
  const hidden = fields.filter(([name]) => PRIVATE_FIELDS.includes(name))
  const shown = fields.filter(([name]) => !PRIVATE_FIELDS.includes(name))
  const sealed = encryptBytes(Buffer.from(JSON.stringify(Object.fromEntries(hidden)))).toString('base64')
  return Object.freeze({ ...Object.fromEntries(shown), [SEALED]: sealed })
}

/** The whole record again; undefined for one that is not sealed. */
export function openRecord<T extends object>(stored: T): T | undefined {
  const { [SEALED]: sealed, ...shown } = fieldsOf(stored)
  if (typeof sealed !== 'string') return undefined
  try {
    return { ...shown, ...fieldsOf(JSON.parse(decryptBytes(Buffer.from(sealed, 'base64')).toString('utf8'))) } as T
  } catch (error) {
    LOG_ERR('[store] what a locked note shows cannot be read', error)
    return shown as T // the note itself still has it
  }
}
