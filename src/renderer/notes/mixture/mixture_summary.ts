import { MIXTURE_ARRANGEMENT } from '../../../base/note_generation.ts'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { AiResult } from '../../../base/event/tables/editor_events.ts'
import { MixtureAigcType } from '../../../base/model/note_model.ts'
import { AI_CODE } from '../../editor/plugins/ai_service.ts'
import { fileByRole } from '../../fusion/fusion_note_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { confirmDeletion } from '../../shared/dialogs/confirm_deletion.ts'
import { decodeName } from '../../../base/note_name.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { type AiGenerationEvent, requestAiGeneration } from '../editor_host/ai_generation.ts'
import {
  enterDoubleView,
  leaveDoubleView,
  openAiFieldView,
  resetRelationInfo,
  writeAiFieldContent,
} from '../editor_host/double_view.ts'
import {
  cancelMeetingSummary,
  onceTextArrives,
  showCustomAiChat,
  showMeetingSummary,
} from '../editor_host/editor_ai_panels.ts'
import { markdownToHtml, readEditorMarkdown, takeEditorSnapshot } from '../editor_host/editor_content.ts'
import { heldSessions } from '../editor_host/linked_text.ts'
import { editorHost } from '../hosts.ts'
import { showStored } from '../open/drafts.ts'
import { setWriting } from '../open/leave_record.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { pushOneNoteSilent } from '../open/open_note.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import { noteContent, PageInfoModule, type Session, shownPositions } from './page_info.ts'
import { storeEdits } from './page_saving.ts'
import { isFileHere } from '../../shared/local_files.ts'

/** The texts that a model writes of a mixture note. The editor shows them beside the pages, and the note keeps them. */
export type SummaryKind = Exclude<MixtureAigcType, typeof MixtureAigcType.None>

interface Summary {
  readonly label: string
  /** The one that the note has, as HTML; "" for none. */
  readonly kept: () => string
  /** Has the editor write a new one. Whatever it needs is in the cloud by now. */
  readonly write: (run: Run) => Promise<void>
  /** Stores what stands in the editor; `html` is the same. */
  readonly keep: (run: Run, html: string) => Promise<void>
  readonly failure: string
}

interface Run {
  readonly session: Session
  readonly kind: SummaryKind
}

/** What is being written. An answer to an earlier run changes nothing. */
let run: Run | undefined

export const SUMMARIES: Readonly<Record<SummaryKind, Summary>> = {
  [MixtureAigcType.Meetingsummary]: {
    label: '会议纪要',
    kept: () => PageInfoModule.audioRecord?.html ?? '',
    write: writeMinutes,
    keep: keepMinutes,
    failure: '生成会议纪要失败，请重新生成',
  },
  [MixtureAigcType.Regular]: {
    label: 'OCR规整',
    kept: () => PageInfoModule.regularText && markdownToHtml(PageInfoModule.regularText),
    write: writeArrangement,
    keep: keepArrangement,
    failure: 'OCR规整失败，请重新生成',
  },
}

/** Shows the text that the note has, or has one written. */
export async function chooseSummary(kind: SummaryKind): Promise<void> {
  if (run) return
  PageInfoModule.mixtureSummaryType = kind
  if (!showKept(kind)) await generate(kind)
}

export async function generateAgain(): Promise<void> {
  const kind = PageInfoModule.mixtureSummaryType
  if (!kind) return
  reportAction('ocr_regenerate')
  const isMinutes = kind === MixtureAigcType.Meetingsummary
  const isWanted = await confirmDeletion({
    title: `重新生成${SUMMARIES[kind].label}`,
    question: isMinutes ? '重新生成将会覆盖已有的会议纪要结果，' : '重新生成将会覆盖已有的结果，',
    hint: '请问是否要重新生成',
    action: isMinutes ? '立即生成' : '立即规整',
    isForGood: true,
  })
  if (isWanted && kind === PageInfoModule.mixtureSummaryType) await generate(kind)
}

/** Keeps what was written so far. Without a word the former text comes back. */
export async function stopWriting(): Promise<void> {
  const stopped = run
  if (!stopped) return
  run = undefined
  cancelMeetingSummary()
  setWriting('')
  if (!(await keepWritten(stopped))) await showFormer(stopped)
}

/** The note is left or read anew. */
export function leaveSummary(): void {
  if (run) {
    run = undefined
    cancelMeetingSummary()
    setWriting('')
  }
  if (PageInfoModule.mixtureSummaryType && editorHost.doubleViewShown) resetRelationInfo()
  PageInfoModule.mixtureSummaryType = MixtureAigcType.None
}

export function reportAction(action: string, failure?: string): void {
  const isSuccess = failure === undefined
  reportNoteEvent(
    'merge_note_ocr_action',
    { action, is_success: isSuccess ? '1' : '0', fail_reason: failure ?? '' },
    'merge_note',
  )
}

function showKept(kind: SummaryKind): boolean {
  const html = SUMMARIES[kind].kept()
  const { noteId } = noteListState
  if (!html) return false
  openAiFieldView(noteId, true)
  writeAiFieldContent(noteId, html)
  return true
}

async function generate(kind: SummaryKind): Promise<void> {
  const { session } = PageInfoModule
  if (!session || run) return
  const own = (run = { session, kind })
  if (kind === MixtureAigcType.Regular) reportNoteEvent('merge_note_ocr_entry_click', {}, 'merge_note')
  setWriting(session.noteId)
  enterDoubleView(true)
  try {
    const { code, msg } = await storeEdits(session)
    if (own !== run) return
    if (code !== 200) return await fail(own, msg)
    await pushOneNoteSilent(resolveNoteIdAlias(session.noteId))
    const noteId = resolveNoteIdAlias(session.noteId)
    // each save of the transcript gives its file another name
    const { data } = await coreApi.getNoteDetail(noteId)
    if (own !== run) return
    if (data?.prop && data.note) showStored(noteId, {}, { content: data.note.content })
    writeAiFieldContent(noteId, '')
    onceTextArrives(() => {
      if (own === run) editorHost.aiTaskRunning = false
    })
    await SUMMARIES[kind].write(own)
  } catch (error) {
    shell.logger.error('[mixture_note] no summary', session.noteId, error)
    await fail(own, '')
  }
}

function writeMinutes(own: Run): Promise<void> {
  const name = fileByRole(noteContent.value.audioSrc, 'audio.json')
  if (!name) return fail(own, '')
  showMeetingSummary(name)
  return Promise.resolve()
}

/** The core brings handwriting and typed text into reading order, and the editor's panel makes a text of it. */
function writeArrangement(own: Run): Promise<void> {
  const params = { textNoteSource: MIXTURE_ARRANGEMENT, imgs: [], cid: '', isOcrPrompt: true }
  const noteId = resolveNoteIdAlias(own.session.noteId)
  requestAiGeneration(noteId, NOTE_TYPE.MIXTURE, params, ({ event, args }) => {
    if (own !== run || !isReplyFor(own, args)) return
    if (event === 'success') void arrange(own, args.data?.filepath ?? '')
    else if (event === 'failure') void fail(own, args.msg ?? '')
  })
  return Promise.resolve()
}

async function arrange(own: Run, path: string): Promise<void> {
  try {
    if (!(await isFileHere(path))) {
      shell.logger.error('组织内容文件不存在', path)
      return await fail(own, '组织内容文件不存在')
    }
    // without the indentation of the file, and with the blanks between words
    const content = JSON.stringify(JSON.parse(await shell.readFile(path)))
    if (own !== run) return
    const name = decodeName(noteListState.activeNoteItem?.noteName)
    showCustomAiChat('write_text', content, name, shownPositions.value.length, NOTE_TYPE.MIXTURE)
  } catch (error) {
    shell.logger.error('读取组织内容文件失败', path, errorMessage(error))
    await fail(own, '读取组织内容文件失败')
  }
}

const isReplyFor = ({ session }: Run, { noteId = '', originalNoteId }: AiGenerationEvent['args']) =>
  isSameNoteIdentity(originalNoteId ?? noteId, session.noteId)

appEvent.on('meeting-generate-result', (result) => void finish(MixtureAigcType.Meetingsummary, result))
appEvent.on('write_text', (result) => void finish(MixtureAigcType.Regular, result))

async function finish(kind: SummaryKind, result: AiResult): Promise<void> {
  const own = run
  const { code, msg } = result
  if (own?.kind !== kind) return
  const hasReason = kind === MixtureAigcType.Regular || code !== AI_CODE.FAILED
  if (code !== AI_CODE.DONE && code !== AI_CODE.CANCELLED) return fail(own, msg, hasReason ? msg : '')
  run = undefined
  setWriting('')
  if (code === AI_CODE.DONE) await keepWritten(own)
}

/** A text that broke off is worth keeping only where there is no whole one. An empty `told` says what has failed. */
async function fail(own: Run, reason: string, told = reason): Promise<void> {
  if (own !== run) return
  run = undefined
  setWriting('')
  const { label, kept, failure } = SUMMARIES[own.kind]
  DoneMessage.warning(told || failure)
  shell.logger.info(`获取融合笔记${label}结果 noteId:`, own.session.noteId, reason)
  if (own.kind === MixtureAigcType.Regular) reportArrangement(reason || 'unknown')
  if (kept() || !(await keepWritten(own))) await showFormer(own)
}

async function showFormer({ session, kind }: Run): Promise<void> {
  if (session === PageInfoModule.session && !run && !showKept(kind)) await leaveDoubleView()
}

/** Whether there was a text. Nothing but this run's can stand in the editor, since it began by emptying it. */
async function keepWritten(own: Run): Promise<boolean> {
  const written = takeEditorSnapshot(heldSessions['mixture-aigc-field'])
  if (!written?.text || own.session !== PageInfoModule.session) return false
  await SUMMARIES[own.kind].keep(own, written.html)
  return true
}

async function keepMinutes({ session }: Run, html: string): Promise<void> {
  const { audioRecord } = PageInfoModule
  if (!audioRecord || html === audioRecord.html) return
  const noteId = resolveNoteIdAlias(session.noteId)
  // the core puts them into the recording as it is now, which the notebook may have changed while they were written
  const { code, msg, data } = await coreApi.saveMeetingsummary(noteId, html)
  const isSuccess = code === 200
  reportNoteEvent('merge_note_minutes_generate', { llm_model: '', is_success: isSuccess ? '1' : '0' }, 'merge_note')
  if (!isSuccess) return DoneMessage.error(msg)
  audioRecord.html = html
  if (data) showStored(noteId, { updateTime: data })
  void pushOneNoteSilent(noteId)
}

function keepArrangement(own: Run): Promise<void> {
  const contentText = readEditorMarkdown()
  reportArrangement()
  if (contentText === PageInfoModule.regularText) return Promise.resolve()
  const noteId = resolveNoteIdAlias(own.session.noteId)
  const params = { textNoteSource: MIXTURE_ARRANGEMENT, imgs: [], cid: '', contentText }
  return new Promise((resolve) => {
    requestAiGeneration(noteId, NOTE_TYPE.MIXTURE, params, ({ event, args }) => {
      if (!isReplyFor(own, args)) return
      resolve()
      if (event !== 'success') return DoneMessage.error(args.msg ?? '保存融合笔记规整失败')
      if (own.session === PageInfoModule.session) PageInfoModule.regularText = contentText
      if (args.data?.updateTime) showStored(noteId, { updateTime: args.data.updateTime })
      void pushOneNoteSilent(noteId)
    })
  })
}

function reportArrangement(failure?: string): void {
  const isSuccess = failure === undefined
  reportNoteEvent(
    'merge_note_ocr_generate',
    { is_success: isSuccess ? '1' : '0', fail_reason: failure ?? '' },
    'merge_note',
  )
}
