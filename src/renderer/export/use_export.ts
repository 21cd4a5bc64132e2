import { computed, reactive } from 'vue'
import { NOTE_TYPE } from '../../base/constants.ts'
import type { StoredNote } from '../../base/model/note_model.ts'
import type { ExportedPart, MissingParts } from '../../base/note_export/export_messages.ts'
import { decodeName } from '../../base/note_name.ts'
import { fileTitle, proposedName } from '../../base/utils/free_name.ts'
import { coreApi } from '../shared/clients/core_api.ts'
import { getShell } from '../shared/page_shell.ts'
import { notesWithWebPictures } from '../shared/web_picture_notes.ts'
import { exportInCore, type ExportOutcome, type ExportWatch } from './core_export.ts'
import {
  EXPORT_TYPE,
  type ExportRequest,
  extensionOf,
  isSound,
  leftOutReason,
  missingText,
  readExportRequest,
} from './export_request.ts'
import { fetchAttachments } from './note_attachments.ts'

export const EXPORT_STATE = { RUNNING: 0, DONE: 1, FAILED: 2, LEFT_OUT: 3, INCOMPLETE: 4 } as const
type ExportState = (typeof EXPORT_STATE)[keyof typeof EXPORT_STATE]

interface ListedNote {
  readonly noteId: string
  readonly noteName: string
  readonly type: string
  status: ExportState
  /** Why it failed or was left out, or what is missing in it. */
  msg: string
}

/** These formats report no progress: the bar goes on by itself, and waits before its end. */
const CREEPING = ['word', 'pdf']
const CREEP_MS = 1000

/** The export that this window was opened for. */
export function useExport() {
  const shell = getShell<'export_api'>()
  const state = reactive({
    isBusy: false,
    exportType: EXPORT_TYPE.SINGLE as ExportRequest['exportType'],
    success: EXPORT_STATE.RUNNING as ExportState,
    /** In percent. */
    progress: 0,
    msg: '',
    /** What was written: the file, or the folder. */
    filepath: '',
    /** Pictures may be missing in what was written. */
    lacksAttachments: false,
    /** Pictures are missing in a text note whose web pictures the user has not allowed. */
    mayLackWebPictures: false,
    /** What the file lacks, in words. */
    missing: '',
    noteList: [] as ListedNote[],
  })
  const countOf = (status: ExportState) => state.noteList.filter((note) => note.status === status).length
  const leftOutCount = computed(() => countOf(EXPORT_STATE.LEFT_OUT))
  const allCount = computed(() => state.noteList.length - leftOutCount.value)
  const incompleteCount = computed(() => countOf(EXPORT_STATE.INCOMPLETE))
  const successCount = computed(() => countOf(EXPORT_STATE.DONE) + incompleteCount.value)
  const errorCount = computed(() => countOf(EXPORT_STATE.FAILED))
  const missingList = computed(() =>
    [EXPORT_STATE.FAILED, EXPORT_STATE.INCOMPLETE, EXPORT_STATE.LEFT_OUT].flatMap((status) =>
      state.noteList.filter((note) => note.status === status),
    ),
  )

  async function start(data: unknown): Promise<void> {
    const request = readExportRequest(data)
    if (!request || state.isBusy) return
    const { exportType } = request
    Object.assign(state, {
      isBusy: true,
      exportType,
      success: EXPORT_STATE.RUNNING,
      progress: 0,
      msg: '',
      filepath: '',
    })
    try {
      if (exportType === EXPORT_TYPE.FOLDER) await exportFolder(request)
      else finishSingle(request, await (request.isCopy ? copyFile(request) : exportNote(request)))
    } catch (error) {
      shell.logger.error('[export] broken off', error)
      fail(String(error))
    }
    state.isBusy = false
  }

  async function exportNote(request: ExportRequest): Promise<ExportOutcome> {
    const { id, type, noteType, noteName, isAigc, modules, reportDate, params } = request
    const extension = extensionOf(type)
    const filepath = request.filepath || (await chooseTarget(noteName, extension))
    if (!filepath) return { kind: 'none' }
    shell.show()
    shell.logger.info('导出目标路径:', filepath)
    if (!isAigc && !reportDate) await fetchFor(type, { noteId: id, type: noteType })
    const start = () =>
      window.export.export(
        extension,
        id,
        noteName,
        isAigc,
        modules,
        false,
        filepath,
        reportDate,
        paramsFor(params, id),
      ) ?? filepath
    return follow(CREEPING.includes(type), { noteId: id, start, onProgress: showProgress })
  }

  async function fetchFor(format: string, note: Parameters<typeof fetchAttachments>[0]): Promise<void> {
    const isWhole = await fetchAttachments(note)
    // without its sound a note gives no sound file, and pictures are nothing to such a file
    if (!isWhole && !isSound(format)) state.lacksAttachments = true
  }

  async function chooseTarget(noteName: string, extension: string): Promise<string> {
    const { filePath } = await shell.saveDialogSync({
      title: noteName,
      defaultPath: proposedName(noteName, extension),
      filters: [{ name: extension, extensions: [extension] }],
    })
    return filePath
  }

  function copyFile({ type, noteName, filepath }: ExportRequest): Promise<ExportOutcome> {
    const start = () => window.export.exportCopy(type, noteName, filepath)
    return follow(true, { noteId: undefined, start, onStarted: shell.show })
  }

  async function follow(isCreeping: boolean, watch: ExportWatch): Promise<ExportOutcome> {
    let timer: number | undefined
    const creep = () => {
      if (state.progress <= 90) state.progress += 3
    }
    const onStarted = () => {
      watch.onStarted?.()
      if (isCreeping) timer = window.setInterval(creep, CREEP_MS)
    }
    const outcome = await exportInCore({ ...watch, onStarted })
    window.clearInterval(timer)
    return outcome
  }

  function showProgress({ time, dur, current, total }: ExportedPart): void {
    const done = dur > 0 ? Math.min(1, time / dur) : 0
    state.progress = Math.trunc(((current - 1 + done) * 100) / total)
  }

  function finishSingle({ id, noteType, analyticsExportType }: ExportRequest, outcome: ExportOutcome): void {
    if (outcome.kind === 'none' || outcome.kind === 'cancel') return shell.close()
    if (outcome.kind === 'error') fail(outcome.msg || '导出失败')
    if (outcome.kind === 'success') {
      lookForWebPictures(outcome.missing, id, noteType)
      const { filename: filepath } = outcome
      Object.assign(state, {
        filepath,
        missing: missingText(outcome.missing),
        progress: 100,
        success: EXPORT_STATE.DONE,
      })
    }
    if (!analyticsExportType) return
    const isSuccess = outcome.kind === 'success'
    const fields = { export_type: analyticsExportType, is_success: Number(isSuccess) }
    const reason = isSuccess ? {} : { fail_reason: 'export_failed' }
    globalThis.VexoCollector?.onEvent('note_export', { ...fields, ...reason }, 'note_detail')
  }

  function lookForWebPictures({ missingPictures }: MissingParts, noteId: string, noteType: string): void {
    const isHidden = noteType === NOTE_TYPE.RICH && !notesWithWebPictures().includes(noteId)
    if (missingPictures && isHidden) state.mayLackWebPictures = true
  }

  function fail(msg: string): void {
    Object.assign(state, { msg, progress: 100, success: EXPORT_STATE.FAILED })
    shell.show()
  }

  async function exportFolder({ id, type, folderName, params }: ExportRequest): Promise<void> {
    const { code, msg, data } = await coreApi.getListInDirById(id)
    if (code !== 200 || !data) return fail(msg || '笔记列表没有读出来')
    const notes = data.map((note) => listed(note, leftOutReason(type, note.type)))
    const taken = notes.filter((note) => note.status === EXPORT_STATE.RUNNING)
    if (!data.length) return fail('该文件夹内没有笔记')
    if (!taken.length) return fail(`该文件夹内没有可导出的笔记：${notes[0]?.msg}`)
    const [chosen] = (await shell.commonDownLoadFun('选择导出目录')).filePaths
    if (!chosen) return shell.close()
    state.noteList = notes
    shell.show()
    const folder = shell.cacheJoin([chosen, fileTitle(folderName)])
    shell.mkdirs(folder)
    state.filepath = folder
    for (const note of state.noteList) {
      if (note.status === EXPORT_STATE.LEFT_OUT) continue
      const outcome = await exportListed(note, { type, folder, params })
      if (outcome.kind === 'cancel') return shell.close()
      note.status = outcome.kind === 'success' ? EXPORT_STATE.DONE : EXPORT_STATE.FAILED
      if (outcome.kind === 'error') note.msg = outcome.msg
      if (outcome.kind === 'success') lookForWebPictures(outcome.missing, note.noteId, note.type)
      const missing = outcome.kind === 'success' && missingText(outcome.missing)
      if (missing) Object.assign(note, { status: EXPORT_STATE.INCOMPLETE, msg: missing })
    }
    state.success = EXPORT_STATE.DONE
  }

  /** Gives a failure as the outcome, so that the other notes have their turn. */
  async function exportListed(
    { noteId, noteName, type: noteType }: ListedNote,
    { type, folder, params }: Pick<ExportRequest, 'type' | 'params'> & { readonly folder: string },
  ): Promise<ExportOutcome> {
    try {
      await fetchFor(type, { noteId, type: noteType })
    } catch (error) {
      shell.logger.error('[export] the attachments were not looked for', noteId, error)
      return { kind: 'error', msg: '下载失败，网络异常' }
    }
    shell.logger.info('然后执行导出', noteId)
    const start = () =>
      window.export.export(
        extensionOf(type),
        noteId,
        noteName,
        false,
        '',
        false,
        folder,
        '',
        paramsFor(params, noteId),
      ) ?? folder
    return exportInCore({ noteId, start })
  }

  return { state, allCount, successCount, errorCount, incompleteCount, leftOutCount, missingList, start }
}

const paramsFor = (params: ExportRequest['params'], noteId: string): ExportRequest['params'] => ({
  ...params,
  loadsWebPictures: notesWithWebPictures().includes(noteId),
})

const listed = ({ noteId, noteName, type = '' }: StoredNote, leftOut?: string): ListedNote => ({
  noteId,
  noteName: decodeName(noteName),
  type,
  status: leftOut ? EXPORT_STATE.LEFT_OUT : EXPORT_STATE.RUNNING,
  msg: leftOut ?? '',
})
