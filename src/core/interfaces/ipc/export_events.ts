import { createReadStream } from 'node:fs'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { writeWholeFile } from '../../../base/node/whole_file.ts'
import type { ExportProgress, ExportRequest } from '../../../base/note_export/export_messages.ts'
import { once } from '../../../base/once.ts'
import type { BaseExportHelper } from '../../domains/note/export/base_export_helper.ts'
import { ExportDocHelper } from '../../domains/note/export/export_doc_helper.ts'
import { ExportImageHelper, ExportMindHelper } from '../../domains/note/export/export_image_helper.ts'
import { ExportPDFHelper } from '../../domains/note/export/export_pdf_helper.ts'
import { ExportMP3Helper, ExportOpusHelper } from '../../domains/note/export/export_sound_helper.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../platform/logging/core_log.ts'

/** What makes the files of each format. A new format adds its row here, and its message to `CoreRequests`. */
const EXPORT_HELPERS = {
  export_docx: ExportDocHelper,
  export_pdf: ExportPDFHelper,
  export_png: ExportImageHelper,
  export_md: ExportMindHelper,
  export_mp3: ExportMP3Helper,
  export_opus: ExportOpusHelper,
} as const satisfies Record<string, new (...args: ConstructorParameters<typeof BaseExportHelper>) => BaseExportHelper>

/** The latest export. Those before it run on, but no cancel reaches them. */
let exportHelper: BaseExportHelper | undefined
const running = new Map<BaseExportHelper, Promise<void>>()

/** Stops what can be stopped and waits for the rest, so that nothing unfinished stays beside the user's files. */
export async function endExports(): Promise<void> {
  for (const helper of running.keys()) helper.cancel()
  await Promise.all(running.values())
}

export const registerExportEvents = once(() => {
  for (const event of Object.keys(EXPORT_HELPERS) as (keyof typeof EXPORT_HELPERS)[])
    ipcServer.on(event, (request) => {
      const { noteId = '', filepath, reportDate, params } = request
      LOG_INF(`[export_helper] IPC ${event}`, { noteId, filepath, isAigc: request.isAigc, reportDate })
      exportHelper = new EXPORT_HELPERS[event](noteId, filepath, reportDate, params)
      startExport(exportHelper, request)
    })
  ipcServer
    .on('export_cancel', () => {
      LOG_INF('[export_helper] IPC export_cancel')
      if (exportHelper) exportHelper.cancel()
      else LOG_WRN('[export_helper] export_cancel skip: exportHelper is null')
    })
    .on('export_copy', ({ filepath, savepath }) => void copy(filepath, savepath))
})

function startExport(helper: BaseExportHelper, { isAigc, modules, reportDate }: ExportRequest): void {
  helper
    .on('success', (filename, noteId, missing) => {
      LOG_INF('[export_helper] export success', filename, noteId)
      tell({ what: 'success', data: { filename, noteId, ...missing } })
    })
    .on('cancel', (noteId) => {
      LOG_INF('[export_helper] export cancel', noteId)
      tell({ what: 'cancel', data: { noteId } })
    })
    .on('error', (msg, noteId) => tell({ what: 'error', data: { msg, noteId } }))
    .on('progress', (data) => tell({ what: 'progress', data }))
  running.set(
    helper,
    helper.export(isAigc, modules, reportDate).finally(() => running.delete(helper)),
  )
}

/** The copy takes its place once it is complete. */
async function copy(filepath: string, savepath: string): Promise<void> {
  try {
    await writeWholeFile(savepath, createReadStream(filepath))
    LOG_INF('[export_helper] export_copy success', savepath)
    tell({ what: 'success', data: { filename: savepath } })
  } catch (error) {
    LOG_ERR('[export_helper] export_copy failed', filepath, savepath, error)
    tell({ what: 'error', data: { filename: savepath } })
  }
}

const tell = (progress: ExportProgress): void => ipcServer.send('export_progress', progress)
