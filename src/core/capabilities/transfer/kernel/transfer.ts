/** One transfer from its start to its one final outcome, for the transfer server and the core alike. */
import { errorMessage } from '../../../../base/error_message.ts'
import { maskText } from '../../../../base/log_mask.ts'
import type { TransferFailure } from '../../../../base/transfer.ts'
import type { TransferOptions } from '../../../platform/http/file_transfer.ts'
import { TransferError, type TransferErrorKind, transferErrorKind } from '../../../platform/http/transfer_error.ts'

/** What to tell for each kind of failure; a kind that is left out passes on the error's own fields. */
export type FailureTexts = Partial<Record<TransferErrorKind, string | null | ((message: string) => string)>>

export type Outcome =
  | { readonly what: 'success'; readonly size: number }
  | { readonly what: 'cancel' }
  | { readonly what: 'error'; readonly msg: TransferFailure; readonly reason: string }

// loaded with the first transfer: the HTTP client would double the time that the server takes to start
const engine = () => import('../../../platform/http/file_transfer.ts')

export async function download(url: string, path: string, suffix: string, options: TransferOptions): Promise<number> {
  return (await engine()).replaceFile(url, path, suffix, options)
}

/** Only a status from 200 to 299 means that the store has the file. */
export async function upload(
  url: string,
  path: string,
  options: TransferOptions & { readonly answerTimeoutMs?: number },
): Promise<void> {
  const { status } = await (await engine()).putFile(url, path, options)
  if (status < 200 || status > 299) throw new TransferError('refused', `上传失败，状态码：${status}`)
}

export async function outcomeOf(work: Promise<number>, signal: AbortSignal, texts: FailureTexts): Promise<Outcome> {
  try {
    return { what: 'success', size: await work }
  } catch (error) {
    if (signal.aborted) return { what: 'cancel' }
    const reason = maskText(errorMessage(error))
    const text = texts[transferErrorKind(error)]
    const fields = { code: error instanceof Error && 'code' in error ? String(error.code) : '', message: reason }
    return {
      what: 'error',
      reason,
      msg: text === undefined ? fields : typeof text === 'function' ? text(reason) : text,
    }
  }
}

/** Passes a percentage on only when it has risen, and at most once in `intervalMs`. */
export function throttlePercent(intervalMs: number, report: (percent: number) => void): (percent: number) => void {
  let last = 0
  let lastTime = Date.now()
  return (value) => {
    const percent = Number.isFinite(value) ? Math.min(value, 100) : 0
    if (percent <= last || Date.now() - lastTime < intervalMs) return
    last = percent
    lastTime = Date.now()
    report(percent)
  }
}
