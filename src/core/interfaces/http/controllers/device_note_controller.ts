import type { NoteJson } from '../../../../base/model/note_model.ts'
import { ComplexNoteService } from '../../../domains/note/service/complex_note_service.ts'
import { RecordNoteService } from '../../../domains/note/service/record_note_service.ts'
import { getRealId } from '../../../domains/note/shared/note_id_map.ts'
import type { RecognisedWord } from '../../../platform/ocr/ocr_content_bean.ts'
import { copyForDraft } from '../../../domains/note/sync/note_helper/copy_for_draft.ts'
import { ContentSave } from '../common/content_save.ts'
import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { refuse, updateTimeOf } from './note_answers.ts'

const complex = () => ComplexNoteService.getInstance()
const recordings = () => RecordNoteService.getInstance()

/** What changes of one block answer: the content as it stands now. */
async function blockChange(noteId: string, isDone: boolean, refusal: string) {
  const detail: NoteJson | null = isDone ? await complex().getNoteDetailById(noteId) : null
  return detail ? ResponseUtils.success({ detail, updateTime: updateTimeOf(noteId) }) : refuse(refusal)
}

/** Handwritten notes and recordings, which only the notebook makes, and conflict copies of every kind. */
export class DeviceNoteController {
  static readonly saveComplexNote = ContentSave<'/note/saveComplexNote'>(
    ['noteId', 'content'],
    async ({ noteId, content, summary }) =>
      ResponseUtils.success(await complex().saveComplexNote(noteId, content, summary)),
  )

  static readonly copyForDraft = Answers<'/note/copyForDraft'>(
    ['noteId', 'type'],
    async ({ noteId, type, content, noteName, isEncrypt, summary = '', dir = '0', revision = '', time }) => {
      const known = { noteName: noteName || '无标题', isEncrypt: Number(isEncrypt) === 1 ? 1 : 0, summary, dir }
      const copy = await copyForDraft(noteId, { ...known, type, content, revision, time: Number(time ?? Infinity) })
      return copy ? ResponseUtils.success(copy) : refuse('笔记不存在')
    },
  )

  static readonly saveComplexNoteText = ContentSave<'/note/saveComplexNoteText'>(
    ['noteId', 'filename', { key: 'html', noEmpty: false }, 'blockId'],
    async ({ noteId, filename, html, blockId }) => {
      const updateTime = await complex().saveComplexNoteText(noteId, filename, html, Number(blockId))
      return blockChange(noteId, updateTime !== undefined, '转写文字保存失败')
    },
  )

  static readonly saveComplexNoteMind = ContentSave<'/note/saveComplexNoteMind'>(
    ['noteId', 'filename', 'mindData', 'blockId', { key: 'pngData', noEmpty: false }],
    async ({ noteId, filename, mindData, blockId, pngData }) => {
      const code = await complex().updateComlexMind(noteId, filename, mindData, pngData, Number(blockId))
      return blockChange(noteId, code === 0, '写作思维导图保存失败')
    },
  )

  static readonly complexPageOCR = Answers<'/note/complexPageOCR'>(['noteId'], async ({ noteId, pageId }) => {
    const { code } = await complex().downloadOrcTxt(noteId, Math.trunc(Number(pageId || -1)))
    return code ? ResponseUtils.success({ noteId }) : refuse('OCR转写失败')
  })

  static readonly complexToHtml = Answers<'/note/complexToHtml'>(['wordsList'], ({ wordsList }) => {
    const words: unknown = JSON.parse(wordsList)
    if (!Array.isArray(words)) return refuse('OCR转HTML失败')
    const { html, ocrInfo, contentText } = complex().complexToHtml(words as Partial<RecognisedWord>[])
    return ResponseUtils.success({ html, ocrInfo, contentText })
  })

  static readonly getNoteQuickLookById = Answers<'/note/getNoteQuickLookById'>(['noteId'], async (sent) => {
    const noteId = getRealId(sent.noteId)
    const quickLook = await recordings().getNoteQuickLookById(noteId)
    return quickLook ? ResponseUtils.success(quickLook) : refuse(`${noteId} 没有获取到本地章节速览`)
  })

  static readonly saveRecordNote = ContentSave<'/note/saveRecordNote'>(
    ['noteId', 'content', { key: 'summary', noEmpty: false }],
    async ({ noteId, content, summary }) => {
      const file = await recordings().updateTransferText(noteId, content, summary)
      if (file.code === 0) return ResponseUtils.success({ updateTime: updateTimeOf(noteId), name: file.name })
      return refuse('保存记录笔记内容失败')
    },
  )

  static readonly saveRecordContent = ContentSave<'/note/saveRecordContent'>(
    ['noteId', 'content'],
    async ({ noteId, content, summary }) =>
      ResponseUtils.success(await recordings().saveWholeContent(noteId, content, summary)),
  )
}
