/** One export of the core as a promise. */
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import type { ExportedPart, ExportProgress, MissingParts } from '../../base/note_export/export_messages.ts'

export type ExportOutcome =
  | { readonly kind: 'success'; readonly filename: string; readonly missing: MissingParts }
  | { readonly kind: 'error'; readonly msg: string }
  | { readonly kind: 'cancel' }
  /** Nothing was begun. */
  | { readonly kind: 'none' }

export interface ExportWatch {
  /** Undefined for the copy of a file. */
  readonly noteId: string | undefined
  /** Begins the export and answers its target, a file or the folder for several; -1 when it began none. */
  readonly start: () => string | -1 | Promise<string | -1>
  /** The core has been asked; its answer may take long. */
  readonly onStarted?: () => void
  readonly onProgress?: (part: ExportedPart) => void
}

/** Settles with the core's answer to this very export: one that was given up may still answer late. */
export async function exportInCore({ noteId, start, onStarted, onProgress }: ExportWatch): Promise<ExportOutcome> {
  const end = Promise.withResolvers<ExportOutcome>()
  let target: string | undefined
  const hear = (progress: ExportProgress) => {
    if (target === undefined || !isAnswer(progress, noteId, target)) return
    if (progress.what === 'progress') onProgress?.(progress.data)
    else if (progress.what === 'success')
      end.resolve({ kind: 'success', filename: progress.data.filename, missing: progress.data })
    else if (progress.what === 'error') {
      shell.logger.error('导出失败', progress.data)
      end.resolve({ kind: 'error', msg: progress.data.msg ?? '' })
    } else end.resolve({ kind: 'cancel' })
  }
  const stopHearing = ipcClient.listen('export_progress', hear)
  const stopWatchingCore = shell.on('bridge:changed', (_record, { port }) => {
    if (port === undefined || target === undefined) return
    shell.logger.error('[export] the core was restarted during the export', noteId)
    end.resolve({ kind: 'error', msg: '' })
  })
  try {
    const started = await start()
    if (started === -1) return { kind: 'none' }
    target = started
    onStarted?.()
    return await end.promise
  } finally {
    stopHearing()
    stopWatchingCore()
  }
}

function isAnswer({ what, data }: ExportProgress, noteId: string | undefined, target: string): boolean {
  if (data.noteId !== noteId) return false
  const file = what === 'progress' ? data.filepath : what === 'cancel' ? undefined : data.filename
  return file === undefined || file === target || shell.dirname(file) === shell.cacheJoin([target])
}
