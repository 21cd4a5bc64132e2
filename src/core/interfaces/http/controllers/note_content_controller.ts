import { basename } from 'node:path'
import { DAMAGED_NOTE, NOTE_TYPE } from '../../../../base/constants.ts'
import type { NoteJson } from '../../../../base/model/note_model.ts'
import { type ByNoteType, ofNoteType } from '../../../../base/note_types.ts'
import type { ChangedImage, ImageCrop } from '../../../../base/core_routes.ts'
import { DamagedNote } from '../../../domains/note/repo/note_dao.ts'
import { ComplexNoteService } from '../../../domains/note/service/complex_note_service.ts'
import { MindNoteService } from '../../../domains/note/service/mind_note_service.ts'
import { MindPostionService } from '../../../domains/note/service/mind_postion_service.ts'
import { MixtureNoteService } from '../../../domains/note/service/mixture_note_service.ts'
import { NoteListService } from '../../../domains/note/service/note_list_service.ts'
import { NoteRelationsService } from '../../../domains/note/service/note_relations_service.ts'
import { RichNoteService } from '../../../domains/note/service/rich_note_service.ts'
import { mendNote } from '../../../domains/note/sync/mend_note.ts'
import { noteHooks } from '../../../domains/note/shared/note_hooks.ts'
import { getRealId } from '../../../domains/note/shared/note_id_map.ts'
import { revisionOf } from '../../../domains/note/shared/content_revisions.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { answerContent } from '../common/content_answer.ts'
import { ContentSave } from '../common/content_save.ts'
import { Required, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { MixtureNoteController } from './mixture_note_controller.ts'
import { NEW_NOTE, refuse, topFlag, updateTimeOf } from './note_answers.ts'

const notes = () => NoteListService.getInstance()
const rich = () => RichNoteService.getInstance()
const mind = () => MindNoteService.getInstance()
const relations = () => NoteRelationsService.getInstance()

/** By the code of an image operation. */
const IMAGE_REFUSED = { 1: '图片插入异常', 2: '图片格式不支持' } as const
/** The pictures that a note shows. */
const IMAGES: ByNoteType<((noteId: string, pageIndex: number) => Promise<string[]>) | undefined> = {
  [NOTE_TYPE.COMPLEX]: (noteId) => ComplexNoteService.getInstance().getImages(noteId),
  [NOTE_TYPE.RECORD]: undefined,
  [NOTE_TYPE.RICH]: (noteId) => rich().getImages(noteId),
  [NOTE_TYPE.MIXTURE]: (noteId, pageIndex) => MixtureNoteService.getInstance().getImages(noteId, pageIndex),
  [NOTE_TYPE.MIND]: undefined,
}
const EMPTY_REFUSED = '保存失败，环境出现异常，建议重启应用'

/** The content stays as it is: sent along, it would become a conflict copy of what was written elsewhere. */
async function rename({ noteId, noteName = '' }: { noteId: string; noteName?: string }): Promise<number> {
  const updateTime = Date.now()
  await notes().updateNoteProp({ noteId, noteName, updateTime })
  return updateTime
}

/** A picture that was turned or cropped; an empty path when there was none. */
const changedImage = (noteId: string, objectName: string, newPath: string): ChangedImage => ({
  noteId,
  objectName,
  newPath,
  newObjectName: basename(newPath),
  updateTime: updateTimeOf(noteId),
})

/** The content of notes, and the relations between them. */
export class NoteContentController extends MixtureNoteController {
  static readonly getDetail = Required<'/note/getDetail'>(['noteId'], async (request, response) => {
    // Read before the content: an old content with a new revision could be saved over the pulled one.
    const revision = revisionOf(params(request).noteId)
    let note: NoteJson | null
    try {
      note = await rich().getNoteDetailById(params(request).noteId)
    } catch (error) {
      const isWaiting = notes().getNoteByNoteId(getRealId(params(request).noteId))?.localActionV2
      if (!(error instanceof DamagedNote && isWaiting)) throw error
      response.send(ResponseUtils.error(DAMAGED_NOTE, '笔记文件已损坏，无法打开'))
      return
    }
    // Only now: the note may have got its cloud id during the read.
    const noteId = getRealId(params(request).noteId)
    const prop = notes().getNoteByNoteId(noteId)
    const mindPos = MindPostionService.getInstance().getMindPos(noteId)
    await answerContent(response, { ...(prop ? { prop } : {}), note, mindPos, ...(revision && { revision }) })
  })

  static readonly mendNote = Required<'/note/mendNote'>(['noteId', 'source'], async (request, response) => {
    const { noteId, source } = params(request)
    const isMended = await mendNote(noteId, source === 'cloud' ? 'cloud' : 'version')
    const refusal = source === 'cloud' ? '没有取到云端的内容，请连上网络后再试' : '这条笔记没有可以恢复的历史版本'
    response.send(isMended ? ResponseUtils.success(true) : refuse(refusal))
  })

  static readonly getRealId = Required<'/note/getRealId'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success({ noteId: getRealId(params(request).noteId) }))
  })

  static readonly createNote = Required<'/note/createNote'>(
    [...NEW_NOTE, { key: 'noteName', default: '无标题' }, { key: 'mceStyle', default: '2' }],
    async (request, response) => {
      const { isTop, dirId, dirName, noteName, html, contentText, mceStyle } = params(request)
      const note = await rich().createNote(topFlag(isTop), dirId, dirName, noteName, html, contentText, mceStyle)
      await answerContent(response, note)
    },
  )

  static readonly createMindNote = Required<'/note/createMindNote'>(
    [...NEW_NOTE, { key: 'noteName', default: '中心主题' }],
    async (request, response) => {
      const { isTop, dirId, dirName, noteName, content } = params(request)
      const note = await mind().createMindNote(topFlag(isTop), dirId, dirName, noteName, content)
      await answerContent(response, note)
    },
  )

  static readonly copyRichNote = Required<'/note/copyRichNote'>(
    [{ key: 'noteId', default: '' }],
    async (request, response) => {
      await answerContent(response, await rich().copyRichNote(params(request).noteId))
    },
  )

  static readonly copyMindNote = Required<'/note/copyMindNote'>(
    [{ key: 'noteId', default: '' }],
    async (request, response) => {
      await answerContent(response, await mind().copyMindNote(params(request).noteId))
    },
  )

  static readonly saveRichNote = ContentSave<'/note/saveRichNote'>(['noteId'], async (request, response) => {
    const { noteId, html, contentText, extContent, version } = params(request)
    if (typeof html !== 'string' || typeof contentText !== 'string') throw new TypeError('html, contentText')
    const updateTime = await rich().saveRichNote(noteId, { html, contentText, extContent, version })
    response.send(updateTime === false ? refuse(EMPTY_REFUSED) : ResponseUtils.success(updateTime))
  })

  static readonly saveEditNote = ContentSave<'/note/saveEditNote'>(['noteId', 'html'], async (request, response) => {
    const { noteId, html } = params(request)
    await rich().updateNote(noteId, { html: JSON.parse(html) as unknown })
    response.send(ResponseUtils.success(true))
  })

  static readonly setMceStyle = Required<'/note/setMceStyle'>(['noteId'], async (request, response) => {
    const { noteId, extContent = '', mceStyle } = params(request)
    const settings = { ...(JSON.parse(extContent) as object), mceStyle }
    await rich().updateNote(noteId, { noteVersion: '2', extContent: JSON.stringify(settings) })
    response.send(ResponseUtils.success(Date.now()))
  })

  static readonly saveMindNote = ContentSave<'/note/saveMindNote'>(
    ['noteId', 'mindData'],
    async (request, response) => {
      const { noteId, mindData, filename } = params(request)
      const saved = await mind().saveMindNote(noteId, mindData, filename)
      response.send(saved ? ResponseUtils.success(saved) : refuse('写作思维导图保存失败'))
    },
  )

  static readonly saveMindNotePos = Required<'/note/saveMindNotePos'>(
    ['noteId', 'posData'],
    async (request, response) => {
      try {
        const { posData, blockId, png } = params(request)
        const noteId = getRealId(params(request).noteId)
        const data: unknown = JSON.parse(posData)
        const place = blockId ? { type: NOTE_TYPE.COMPLEX, blockId: Number(blockId) } : { type: NOTE_TYPE.MIND }
        await MindPostionService.getInstance().updateMindPos({ noteId, data, ...place })
        const thumbnail = png ? await mind().saveThumbnail(noteId, png) : undefined
        response.send(ResponseUtils.success(thumbnail ?? { updateTime: 0, mindThumbnail: '' }))
      } catch (error) {
        LOG_ERR('保存思维导图笔记位置信息失败', error)
        response.send(refuse('保存思维导图笔记位置信息失败'))
      }
    },
  )

  static readonly saveComplexNoteName = Required<'/note/saveComplexNoteName'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success(await rename(params(request))))
  })

  static readonly saveRichNoteName = Required<'/note/saveRichNoteName'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success(await rename(params(request))))
  })

  static readonly saveRecordNoteName = Required<'/note/saveRecordNoteName'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success(await rename(params(request))))
  })

  static readonly saveMindNoteName = Required<'/note/saveMindNoteName'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success(await rename(params(request))))
  })

  static readonly addChange = ContentSave<'/note/addChange'>(
    ['noteId', { key: 'data', noEmpty: false }],
    async (request, response) => {
      const { noteId, filename = '', data } = params(request)
      const file = await rich().addChange(noteId, filename, data)
      // Nothing else names the old version: this call is the whole change.
      if (file.code === 0) await rich().dropResource(noteId, filename, file.name)
      response.send(file.code === 0 ? ResponseUtils.success(file.name) : refuse('转写文字保存失败'))
    },
  )

  static readonly getNoteRelations = Required<'/note/getNoteRelations'>(['noteId'], async (request, response) => {
    const noteId = getRealId(params(request).noteId)
    const found = await relations().relationsOf(noteId)
    response.send(found ? ResponseUtils.success(found) : refuse(`${noteId} getNoteRelations 没有找到关联笔记`))
  })

  static readonly getNoteRelationDetail = Required<'/note/getNoteRelationDetail'>(
    ['noteId', 'textNoteSource'],
    async (request, response) => {
      const noteId = getRealId(params(request).noteId)
      const found = await relations().textNoteOf(noteId, Number(params(request).textNoteSource))
      const revision = found && revisionOf(found.richId)
      response.send(
        found
          ? ResponseUtils.success({ ...found, ...(revision && { revision }) })
          : refuse(`${noteId} getNoteRelationDetail 没有找到关联笔记`),
      )
    },
  )

  static readonly getTextNoteId = Required<'/note/getTextNoteId'>(['textNoteId'], async (request, response) => {
    response.send(ResponseUtils.success(relations().sourceOf(params(request).textNoteId)))
  })

  static readonly createNoteRelations = Required<'/note/createNoteRelations'>(
    ['noteId', 'textNoteId', 'textNoteSource'],
    async (request, response) => {
      const { textNoteId, textNoteSource } = params(request)
      const noteId = getRealId(params(request).noteId)
      const isLinked = await relations().updateNoteRelations(noteId, textNoteId, Number(textNoteSource))
      const refusal = `${noteId} createNoteRelations 没有找到关联笔记`
      response.send(isLinked ? ResponseUtils.success(undefined) : refuse(refusal))
    },
  )

  static readonly cleanCache = Required<'/note/cleanCache'>([], async (request, response) => {
    const types = { Record: NOTE_TYPE.RECORD, Complex: NOTE_TYPE.COMPLEX, Rich: NOTE_TYPE.RICH }
    const type = Object.entries(types).find(([name]) => name === params(request).type)?.[1]
    for (const note of notes().getAllList()) {
      if (!type || note.type !== type) continue
      await noteHooks.cleanAttachments(type, note.noteId).catch((error: unknown) => {
        LOG_ERR(`[note] cache not cleaned noteId=${note.noteId}`, error)
      })
    }
    response.send(ResponseUtils.success(true))
  })

  static readonly addImgFile = Required<'/note/addImgFile'>(['noteId', 'srcPath'], async (request, response) => {
    const { noteId, srcPath, objectName } = params(request)
    const image = await rich().addImgFile(noteId, srcPath, objectName)
    const answer = { objectName: image.objectName ?? '', imagePath: image.dstPath ?? '' }
    response.send(image.code === 0 ? ResponseUtils.success(answer) : refuse(IMAGE_REFUSED[image.code]))
  })

  static readonly addMindPngFile = Required<'/note/addMindPngFile'>(
    ['noteId', 'pngData'],
    async (request, response) => {
      const { noteId, pngData, objectName = '' } = params(request)
      const file = await rich().addImgChange(noteId, objectName, pngData, notes().getNoteByNoteId(noteId)?.createTime)
      response.send(file.code === 0 ? ResponseUtils.success(file.name) : refuse('转写文字保存失败'))
    },
  )

  static readonly batchAddImgFileFromWrite = Required<'/note/batchAddImgFileFromWrite'>(
    ['noteId', 'objectNames', 'fromNoteId'],
    async (request, response) => {
      const { noteId, objectNames, fromNoteId } = params(request)
      const { code } = await rich().batchAddImgFileFromWrite(noteId, objectNames, fromNoteId)
      response.send(code === 0 ? ResponseUtils.success({}) : refuse(IMAGE_REFUSED[code]))
    },
  )

  static readonly addCloudeFileToNote = Required<'/note/addCloudeFileToNote'>(
    ['noteId', 'objectName'],
    async (request, response) => {
      const { noteId, objectName } = params(request)
      const image = await rich().addCloudeFileToNote(noteId, objectName)
      const answer = { objectName, imagePath: image.savePath, updateTime: updateTimeOf(noteId) }
      response.send(image.code === 0 ? ResponseUtils.success(answer) : refuse(IMAGE_REFUSED[1]))
    },
  )

  static readonly ensureImageAttachment = Required<'/note/ensureImageAttachment'>(
    ['noteId', 'objectName'],
    async (request, response) => {
      const { noteId, objectName } = params(request)
      const { code } = await rich().ensureImageAttachment(noteId, objectName)
      const answer = { objectName, updateTime: updateTimeOf(noteId) }
      response.send(code === 0 ? ResponseUtils.success(answer) : refuse('图片附件写入异常'))
    },
  )

  static readonly rotateAttachImage = Required<'/note/rotateAttachImage'>(
    ['noteId', 'objectName'],
    async (request, response) => {
      const { noteId, objectName } = params(request)
      const path = await rich().rotateAttachImage(noteId, objectName)
      response.send(ResponseUtils.success(changedImage(noteId, objectName, path)))
    },
  )

  static readonly cropAttachImage = Required<'/note/cropAttachImage'>(
    ['noteId', 'objectName', 'option'],
    async (request, response) => {
      const { noteId, objectName, option } = params(request)
      const path = await rich().cropAttachImage(noteId, objectName, JSON.parse(option) as ImageCrop)
      response.send(ResponseUtils.success(changedImage(noteId, objectName, path)))
    },
  )

  static readonly getObjectNameByOldId = Required<'/note/getObjectNameByOldId'>(
    ['noteId', 'oldId'],
    async (request, response) => {
      const { noteId, oldId } = params(request)
      const objectName = await rich().getObjectNameByImageOldId(noteId, oldId)
      response.send(ResponseUtils.success({ objectName }))
    },
  )

  static readonly getImages = Required<'/note/getImages'>(['noteId', 'type'], async (request, response) => {
    const { noteId, type, pageIndex = 0 } = params(request)
    response.send(ResponseUtils.success((await ofNoteType(IMAGES, type)?.(noteId, Number(pageIndex))) ?? []))
  })
}
