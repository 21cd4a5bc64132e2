import type { NoteJson } from '../../../../base/model/note_model.ts'
import { ComplexNoteService } from '../../../domains/note/service/complex_note_service.ts'
import { RecordNoteService } from '../../../domains/note/service/record_note_service.ts'
import { getRealId } from '../../../domains/note/shared/note_id_map.ts'
import type { RecognisedWord } from '../../../platform/ocr/ocr_content_bean.ts'
import { copyForDraft } from '../../../domains/note/sync/note_helper/copy_for_draft.ts'
import { ContentSave } from '../common/content_save.ts'
import { Required, params } from '../common/required.ts'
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
    async (request, response) => {
      const { noteId, content, summary } = params(request)
      response.send(ResponseUtils.success(await complex().saveComplexNote(noteId, content, summary)))
    },
  )

  static readonly copyForDraft = Required<'/note/copyForDraft'>(['noteId', 'type'], async (request, response) => {
    const { noteId, type, content, noteName, isEncrypt, dir = '0' } = params(request)
    const known = { noteName: noteName || '无标题', isEncrypt: Number(isEncrypt) === 1 ? 1 : 0, dir }
    const copy = await copyForDraft(noteId, { ...known, type, content })
    response.send(copy ? ResponseUtils.success(copy) : refuse('笔记不存在'))
  })

  static readonly saveComplexNoteText = ContentSave<'/note/saveComplexNoteText'>(
    ['noteId', 'filename', { key: 'html', noEmpty: false }, 'blockId'],
    async (request, response) => {
      const { noteId, filename, html, blockId } = params(request)
      const updateTime = await complex().saveComplexNoteText(noteId, filename, html, Number(blockId))
      response.send(await blockChange(noteId, updateTime !== undefined, '转写文字保存失败'))
    },
  )

  static readonly saveComplexNoteMind = ContentSave<'/note/saveComplexNoteMind'>(
    ['noteId', 'filename', 'mindData', 'blockId', { key: 'pngData', noEmpty: false }],
    async (request, response) => {
      const { noteId, filename, mindData, blockId, pngData } = params(request)
      const code = await complex().updateComlexMind(noteId, filename, mindData, pngData, Number(blockId))
      response.send(await blockChange(noteId, code === 0, '写作思维导图保存失败'))
    },
  )

  static readonly complexPageOCR = Required<'/note/complexPageOCR'>(['noteId'], async (request, response) => {
    const { noteId, pageId } = params(request)
    const { code } = await complex().downloadOrcTxt(noteId, Math.trunc(Number(pageId || -1)))
    response.send(code ? ResponseUtils.success({ noteId }) : refuse('OCR转写失败'))
  })

  static readonly complexToHtml = Required<'/note/complexToHtml'>(['wordsList'], async (request, response) => {
    const words: unknown = JSON.parse(params(request).wordsList)
    if (!Array.isArray(words)) {
      response.send(refuse('OCR转HTML失败'))
      return
    }
    const { html, ocrInfo, contentText } = complex().complexToHtml(words as Partial<RecognisedWord>[])
    response.send(ResponseUtils.success({ html, ocrInfo, contentText }))
  })

  static readonly getNoteQuickLookById = Required<'/note/getNoteQuickLookById'>(
    ['noteId'],
    async (request, response) => {
      const noteId = getRealId(params(request).noteId)
      const quickLook = await recordings().getNoteQuickLookById(noteId)
      response.send(quickLook ? ResponseUtils.success(quickLook) : refuse(`${noteId} 没有获取到本地章节速览`))
    },
  )

  static readonly saveRecordNote = ContentSave<'/note/saveRecordNote'>(
    ['noteId', 'content', { key: 'summary', noEmpty: false }],
    async (request, response) => {
      const { noteId, content, summary } = params(request)
      const file = await recordings().updateTransferText(noteId, content, summary)
      if (file.code === 0) response.send(ResponseUtils.success({ updateTime: updateTimeOf(noteId), name: file.name }))
      else response.send(refuse('保存记录笔记内容失败'))
    },
  )

  static readonly saveRecordContent = ContentSave<'/note/saveRecordContent'>(
    ['noteId', 'content'],
    async (request, response) => {
      const { noteId, content, summary } = params(request)
      response.send(ResponseUtils.success(await recordings().saveWholeContent(noteId, content, summary)))
    },
  )
}
