/** Recognises the pages of mixture notes in the cloud, organises them for a model, and stores what it made of them. */
import { stat } from 'node:fs/promises'
import { fieldsOf } from '../../../base/is_record.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { type MixtureNoteContent, PAGE_STATE } from '../../../base/model/mixture_note_model.ts'
import type { GenRichRequest } from '../../../base/note_generation.ts'
import { writeWholeFile } from '../../../base/node/whole_file.ts'
import { MixtureRecognitionService } from '../../domains/note/service/mixture_recognition_service.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'
import { type AIGCApi, aigcApi } from '../../platform/aigc/aigc_api.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { abortableWait } from './cloud_task.ts'
import { organizeContent } from './mixture_discern.ts'
import { resourcePath } from './note_resources.ts'

const RECOGNISED = 'hw_total_trans.json'
const DISCERN_FILE = 'note_ocr_ai_discern.json'
const FAILED = '融合笔记ocr规整失败'

/** How long the cloud takes for a page. */
const PAGE_OCR_MS = 8000
const INTERVAL_MS = 5000
const [RUNNING, DONE] = [0, 1]

/** By note; a new run cancels the one before. */
const ocrTask = new Map<string, AbortController>()

/** Lets the cloud read the pages whose handwriting has not been recognised, or all that show with `force`. */
export async function mixtureOcrResult(
  noteId: string,
  force = false,
  ocrLanguage = '',
  { api = aigcApi, pause = abortableWait }: { api?: AIGCApi; pause?: typeof abortableWait } = {},
): Promise<void> {
  cancelOcrTask(noteId)
  const task = new AbortController()
  const { signal } = task
  ocrTask.set(noteId, task)
  const fail = (msg = FAILED) => ipcServer.send('mixture_ocr_failure', { noteId, msg })
  try {
    const pages = await pagesToRead(noteId, force)
    if (!pages.length) return tellSuccess(noteId, updateTimeOf(noteId))
    const { userId } = UserContext.getInstance()
    const { data: answer } = await api.ocrMixNote(noteId, userId, pages.join(','), ocrLanguage)
    signal.throwIfAborted()
    const { ocrId, status } = fieldsOf(answer.data)
    if (answer.code !== 200 || (status !== RUNNING && status !== DONE)) return fail(answer.message)
    await pause(status === DONE ? 0 : PAGE_OCR_MS * pages.length, signal)
    const ask = () => api.getOcrMixNoteResult(noteId, userId, String(ocrId as string))
    const list = await pollResult(ask, signal, pause)
    const updateTime = await MixtureRecognitionService.getInstance().saveCloudRecognition(noteId, list)
    if (updateTime !== undefined) tellSuccess(noteId, updateTime)
  } catch (error) {
    if (signal.aborted) return ipcServer.send('mixture_ocr_cancel', { noteId })
    LOG_ERR(FAILED, noteId, error)
    fail()
  } finally {
    if (ocrTask.get(noteId) === task) ocrTask.delete(noteId)
  }
}

export function cancelOcrTask(noteId: string): void {
  ocrTask.get(noteId)?.abort()
  ocrTask.delete(noteId)
}

/** Leaves the organised note in a file, and tells the page where it is. */
export async function organizeAndSaveContent(noteId: string): Promise<void> {
  const fail = (msg: string) => ipcServer.send('mixture_ocr_failure', { noteId, msg })
  try {
    const note = await MixtureRecognitionService.getInstance().getNoteDetailById(noteId)
    if (!note?.content) return fail('笔记不存在')
    const organised = await organizeContent(note.content as MixtureNoteContent, noteId)
    if (!organised.success) return fail(organised.error)
    const filepath = resourcePath(noteId, DISCERN_FILE)
    await writeWholeFile(filepath, JSON.stringify(organised.aiDiscernBean, null, 2))
    LOG_INF('组织内容已保存', noteId, filepath)
    ipcServer.send('mixture_ocr_success', { noteId, data: { updateTime: updateTimeOf(noteId), filepath } })
  } catch (error) {
    LOG_ERR('组织内容保存失败', noteId, error)
    fail('组织内容保存失败')
  }
}

/** Stores the text that the page's model made of the organised note. */
export async function mixtureOcrToNote({ noteId, params }: GenRichRequest): Promise<void> {
  try {
    const updateTime = await MixtureRecognitionService.getInstance().saveRegularText(noteId, params?.contentText ?? '')
    if (updateTime === undefined) throw new Error('the note takes no arranged text')
    LOG_INF('mixtureOcrToNote 更新时间', noteId, updateTime)
    ipcServer.send('gen_mixture_success', { noteId, msg: '保存融合笔记规整成功', data: { updateTime } })
  } catch (error) {
    LOG_ERR('mixtureOcrToNote error', noteId, error)
    ipcServer.send('gen_failure', { noteId, msg: '保存融合笔记规整失败' })
  }
}

/** Places in the list of pages. A page whose recognition exists elsewhere only is not read again. */
async function pagesToRead(noteId: string, force: boolean): Promise<number[]> {
  const note = await MixtureRecognitionService.getInstance().getNoteDetailById(noteId)
  if (!note?.content) throw new Error(`笔记内容不存在 ${noteId}`)
  const places: number[] = []
  for (const [place, { pageState, hwSrc }] of (note.content as MixtureNoteContent).pages.entries()) {
    if (pageState === PAGE_STATE.HIDDEN) continue
    const name = hwSrc?.[RECOGNISED]
    const file = name && !force ? resourcePath(noteId, name) : undefined
    const size = file && (await stat(file).catch(() => undefined))?.size
    if (!name || force || size === 0) places.push(place)
  }
  return places
}

/** Asks until the cloud is done. */
async function pollResult(
  ask: () => ReturnType<AIGCApi['getOcrMixNoteResult']>,
  signal: AbortSignal,
  pause: typeof abortableWait,
) {
  for (;;) {
    const { data: answer } = await ask()
    signal.throwIfAborted()
    const { status, list } = fieldsOf(answer.data)
    if (answer.code === 200 && status === DONE)
      return (Array.isArray(list) ? list : []).map((entry) => {
        const { pageIndex, ocr } = fieldsOf(entry)
        return { pageIndex: Number(pageIndex), ocr: typeof ocr === 'string' ? ocr : JSON.stringify(ocr ?? '') }
      })
    if (answer.code !== 200 || status !== RUNNING) throw new Error(answer.message ?? 'The OCR result query failed')
    await pause(INTERVAL_MS, signal)
  }
}

const updateTimeOf = (noteId: string): number | undefined =>
  NoteListService.getInstance().getNoteByNoteId(noteId)?.updateTime

const tellSuccess = (noteId: string, updateTime: number | undefined): void =>
  ipcServer.send('mixture_ocr_success', { noteId, data: { updateTime } })
