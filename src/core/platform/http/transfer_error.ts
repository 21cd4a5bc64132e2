import { errorMessage } from '../../../base/error_message.ts'

/**
 * - `refused`: an error status; `partial`: a success status that does not bring the whole file
 * - `incomplete`: the body ended early; `stalled`: no byte moved for too long
 * - `vanished`: the temporary file was deleted; `rename`, `file`: other failures of the disk
 */
export type TransferErrorKind =
  | 'refused'
  | 'partial'
  | 'incomplete'
  | 'stalled'
  | 'vanished'
  | 'rename'
  | 'file'
  | 'transport'

export class TransferError extends Error {
  readonly kind: TransferErrorKind

  constructor(kind: TransferErrorKind, message: string, options?: ErrorOptions) {
    super(message, options)
    this.kind = kind
  }

  /** A connection that breaks while the body arrives leaves the file incomplete. */
  static ofBody(error: unknown): unknown {
    const isBroken = transferErrorKind(error) === 'transport'
    return isBroken ? new TransferError('incomplete', errorMessage(error), { cause: error }) : error
  }
}

export function transferErrorKind(error: unknown): TransferErrorKind {
  if (error instanceof TransferError) return error.kind
  if (!(error instanceof Error)) return 'transport'
  if (error.name === 'TimeoutError') return 'stalled'
  const { syscall, code, path } = error as NodeJS.ErrnoException
  if (syscall === 'rename') return code === 'ENOENT' ? 'vanished' : 'rename'
  return path || ['ENOSPC', 'EDQUOT', 'EFBIG', 'EIO', 'EISDIR'].includes(code ?? '') ? 'file' : 'transport'
}
