import { NOTE_TYPE } from '../../../base/constants.ts'
import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { NOTE_SOURCE } from '../../../base/model/note_relations_model.ts'
import { type GenRichRequest, MIXTURE_ARRANGEMENT } from '../../../base/note_generation.ts'
import { once } from '../../../base/once.ts'
import { cancelOcrTask, mixtureOcrToNote, organizeAndSaveContent } from './gen_mixture_helper.ts'
import {
  complexDSToRich,
  complexOcrToRich,
  complexToRich,
  orFail,
  recordSummaryDSToRich,
  recordToRich,
  sourceOf,
} from './gen_rich_helper.ts'
import { ModuleAigc } from './module_aigc.ts'
import { RecordAigc } from './record_aigc.ts'

/** The latest task of each note; a new one ends it. */
const taskList = new Map<string, RecordAigc>()
const taskAiModuleList = new Map<string, ModuleAigc>()
const transcriptions = new Map<string, AbortController>()

/** Pages have notes turned into text. The answers are events, see `GenerationEvents`. */
export const registerGenerationEvents = once(() => {
  ipcServer
    .on('gen_rich', (request) => void generate(request))
    .on('create_aigc_module', ({ noteId, cid, noteType, module }) => {
      if (module === 'quickLook') void createAigc(noteId, cid, noteType, module)
    })
    .on('cancel_aigc_module', ({ noteId }) => cancelAigc(noteId))
    .on('cancel_mixture_ocr', ({ noteId }) => cancelOcrTask(noteId))
    .on('aimodule', ({ noteId, reqId, completeModules }) => {
      taskAiModuleList.get(noteId)?.notice(reqId, completeModules)
    })
    .on('AIGC-task', ({ noteId, reqId, allModules, completeModules }) => {
      taskList.get(noteId)?.notice(reqId, allModules, completeModules)
    })
})

function generate(request: GenRichRequest): Promise<void> | undefined {
  const { noteId, type, params: { textNoteSource, isOcrPrompt } = {} } = request
  switch (textNoteSource) {
    case MIXTURE_ARRANGEMENT:
      return isOcrPrompt ? organizeAndSaveContent(noteId) : mixtureOcrToNote(request)
    case NOTE_SOURCE.WRITING_AI_ORGANIZE:
      return isOcrPrompt ? complexOcrToRich(noteId) : complexDSToRich(request)
    case NOTE_SOURCE.DISCOURSE_ORGANIZE:
      return undefined
    case NOTE_SOURCE.MEETING_EXTRACT:
      return recordSummaryToRich(request)
    case NOTE_SOURCE.MEETING_SUMMARY:
      return recordSummaryDSToRich(request)
    default:
      if (type === NOTE_TYPE.COMPLEX) return transcribe(request)
      return type === NOTE_TYPE.RECORD ? recordToRich(request) : undefined
  }
}

/** Has the cloud write the minutes of a recording. The text note follows when they are there. */
async function recordSummaryToRich({ noteId, params = {}, mceStyle }: GenRichRequest): Promise<void> {
  taskList.get(noteId)?.destroy()
  const task = new RecordAigc(noteId, mceStyle)
  taskList.set(noteId, task)
  ipcServer.send('gen_progress', { step: 2, msg: '正在解析文档结构' })
  await orFail(noteId, '会议纪要转小笔记失败', async () => {
    const keys = await task.ocrImgList(params.imgs ?? [])
    const reqId = await task.createAIGC(JSON.stringify({ keys }), params.cid ?? '')
    // the page has asked again, and hears of the new task
    if (task.isEnded) return
    if (!reqId) throw new Error('the cloud has not taken the recording')
    ipcServer.send('gen_start_task', { reqId, originalNoteId: noteId })
  })
}

async function createAigc(noteId: string, cid: string, noteType: string, module: string): Promise<void> {
  taskAiModuleList.get(noteId)?.destroy()
  const task = new ModuleAigc(noteId, module)
  taskAiModuleList.set(noteId, task)
  const content = noteType === NOTE_TYPE.RECORD ? JSON.stringify((await sourceOf(noteId)).content) : ''
  await task.getModuleTaskByNoteId(content, cid, true)
}

function transcribe(request: GenRichRequest): Promise<void> {
  const run = new AbortController()
  transcriptions.get(request.noteId)?.abort()
  transcriptions.set(request.noteId, run)
  return complexToRich(request, run.signal)
}

function cancelAigc(noteId: string): void {
  transcriptions.get(noteId)?.abort()
  transcriptions.delete(noteId)
  taskAiModuleList.get(noteId)?.destroy()
  taskAiModuleList.delete(noteId)
}
