import { basename } from 'node:path'
import { tryEach } from '../../../../base/async.ts'
import { DAMAGED_NOTE, NOTE_TYPE } from '../../../../base/constants.ts'
import type { NoteJson } from '../../../../base/model/note_model.ts'
import { type ByNoteType, ofNoteType } from '../../../../base/note_types.ts'
import type { ChangedImage, ImageCrop, ReceivedParams } from '../../../../base/core_routes.ts'
import { DamagedNote } from '../../../domains/note/repo/note_dao.ts'
import { ComplexNoteService } from '../../../domains/note/service/complex_note_service.ts'
import { MindNoteService } from '../../../domains/note/service/mind_note_service.ts'
import { MindPostionService } from '../../../domains/note/service/mind_postion_service.ts'
import { MixtureNoteService } from '../../../domains/note/service/mixture_note_service.ts'
import { NoteListService } from '../../../domains/note/service/note_list_service.ts'
import { NoteRelationsService } from '../../../domains/note/service/note_relations_service.ts'
import { RichNoteService } from '../../../domains/note/service/rich_note_service.ts'
import { mendNote } from '../../../domains/note/sync/mend_note.ts'
import { newNameOfCopy } from '../../../domains/note/sync/note_helper/conflict_copy.ts'
import { noteHooks } from '../../../domains/note/shared/note_hooks.ts'
import { getRealId } from '../../../domains/note/shared/note_id_map.ts'
import { revisionOf } from '../../../domains/note/shared/content_revisions.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { ContentSave } from '../common/content_save.ts'
import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { MixtureNoteController } from './mixture_note_controller.ts'
import { NEW_NOTE, created, refuse, topFlag, updateTimeOf } from './note_answers.ts'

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
async function rename({ noteId, noteName = '' }: { noteId: string; noteName?: string | undefined }) {
  const updateTime = Date.now()
  await notes().updateNoteProp({ noteId, noteName, updateTime })
  return ResponseUtils.success(updateTime)
}

type NewTitle = ReceivedParams<'/note/saveRichNoteName'>

const titleOf = ({ noteId, noteName, isConflictCopy }: NewTitle) =>
  noteName !== undefined && String(isConflictCopy) === 'true' ? newNameOfCopy(noteId, noteName) : noteName

const renameText = (sent: NewTitle) => rename({ noteId: sent.noteId, noteName: titleOf(sent) })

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
  static readonly getDetail = Answers<'/note/getDetail'>(['noteId'], async ({ noteId: sentId }) => {
    let note: NoteJson | null
    try {
      note = await rich().getNoteDetailById(sentId)
    } catch (error) {
      const isWaiting = notes().getNoteByNoteId(getRealId(sentId))?.localActionV2
      if (!(error instanceof DamagedNote && isWaiting)) throw error
      return ResponseUtils.error(DAMAGED_NOTE, '笔记文件已损坏，无法打开')
    }
    // Only now: the note may have got its cloud id during the read.
    const noteId = getRealId(sentId)
    const prop = notes().getNoteByNoteId(noteId)
    const mindPos = MindPostionService.getInstance().getMindPos(noteId)
    const { revision } = note ?? {}
    return ResponseUtils.success({ ...(prop ? { prop } : {}), note, mindPos, ...(revision && { revision }) })
  })

  static readonly mendNote = Answers<'/note/mendNote'>(['noteId', 'source'], async ({ noteId, source }) => {
    const isMended = await mendNote(noteId, source === 'cloud' ? 'cloud' : 'version')
    const refusal = source === 'cloud' ? '没有取到云端的内容，请连上网络后再试' : '这条笔记没有可以恢复的历史版本'
    return isMended ? ResponseUtils.success(true) : refuse(refusal)
  })

  static readonly getRealId = Answers<'/note/getRealId'>(['noteId'], ({ noteId }) =>
    ResponseUtils.success({ noteId: getRealId(noteId) }),
  )

  static readonly getThingsElsewhere = Answers<'/note/getThingsElsewhere'>(['noteId', 'ids'], async ({ noteId, ids }) =>
    ResponseUtils.success(await rich().getThingsElsewhere(noteId, ids.split(','))),
  )

  static readonly createNote = Answers<'/note/createNote'>(
    [...NEW_NOTE, { key: 'noteName', default: '无标题' }, { key: 'mceStyle', default: '2' }],
    async ({ isTop, dirId, dirName, noteName, html, contentText, mceStyle, noteId }) =>
      created(await rich().createNote(topFlag(isTop), dirId, dirName, noteName, html, contentText, mceStyle, noteId)),
  )

  static readonly createMindNote = Answers<'/note/createMindNote'>(
    [...NEW_NOTE, { key: 'noteName', default: '中心主题' }],
    async ({ isTop, dirId, dirName, noteName, content }) =>
      created(await mind().createMindNote(topFlag(isTop), dirId, dirName, noteName, content)),
  )

  static readonly copyRichNote = Answers<'/note/copyRichNote'>([{ key: 'noteId', default: '' }], async ({ noteId }) =>
    created(await rich().copyRichNote(noteId)),
  )

  static readonly copyMindNote = Answers<'/note/copyMindNote'>([{ key: 'noteId', default: '' }], async ({ noteId }) =>
    created(await mind().copyMindNote(noteId)),
  )

  static readonly saveRichNote = ContentSave<'/note/saveRichNote'>(['noteId'], async (sent) => {
    const { noteId, html, contentText, extContent, version } = sent
    if (typeof html !== 'string' || typeof contentText !== 'string') throw new TypeError('html, contentText')
    const text = { html, contentText, extContent, version, noteName: titleOf(sent) }
    const updateTime = await rich().saveRichNote(noteId, text)
    return updateTime === false ? refuse(EMPTY_REFUSED) : ResponseUtils.success(updateTime)
  })

  static readonly saveEditNote = ContentSave<'/note/saveEditNote'>(['noteId', 'html'], async ({ noteId, html }) => {
    await rich().updateNote(noteId, { html: JSON.parse(html) as unknown })
    return ResponseUtils.success(true)
  })

  static readonly setMceStyle = Answers<'/note/setMceStyle'>(
    ['noteId'],
    async ({ noteId, extContent = '', mceStyle }) => {
      const settings = { ...(JSON.parse(extContent) as object), mceStyle }
      await rich().updateNote(noteId, { noteVersion: '2', extContent: JSON.stringify(settings) })
      return ResponseUtils.success(Date.now())
    },
  )

  static readonly saveMindNote = ContentSave<'/note/saveMindNote'>(
    ['noteId', 'mindData'],
    async ({ noteId, mindData, filename }) => {
      const saved = await mind().saveMindNote(noteId, mindData, filename)
      return saved ? ResponseUtils.success(saved) : refuse('写作思维导图保存失败')
    },
  )

  static readonly saveMindNotePos = ContentSave<'/note/saveMindNotePos'>(
    ['noteId', 'posData'],
    async ({ noteId: sentId, posData, blockId, png }) => {
      try {
        const noteId = getRealId(sentId)
        const data: unknown = JSON.parse(posData)
        const place = blockId ? { type: NOTE_TYPE.COMPLEX, blockId: Number(blockId) } : { type: NOTE_TYPE.MIND }
        await MindPostionService.getInstance().updateMindPos({ noteId, data, ...place })
        const thumbnail = png ? await mind().saveThumbnail(noteId, png) : undefined
        return ResponseUtils.success(thumbnail ?? { updateTime: 0, mindThumbnail: '' })
      } catch (error) {
        LOG_ERR('保存思维导图笔记位置信息失败', error)
        return refuse('保存思维导图笔记位置信息失败')
      }
    },
  )

  static readonly saveComplexNoteName = Answers<'/note/saveComplexNoteName'>(['noteId'], rename)

  static readonly saveRichNoteName = Answers<'/note/saveRichNoteName'>(['noteId'], renameText)

  static readonly saveRecordNoteName = Answers<'/note/saveRecordNoteName'>(['noteId'], rename)

  static readonly saveMindNoteName = Answers<'/note/saveMindNoteName'>(['noteId'], renameText)

  static readonly addChange = ContentSave<'/note/addChange'>(
    ['noteId', { key: 'data', noEmpty: false }],
    async ({ noteId, filename = '', data }) => {
      const file = await rich().addChange(noteId, filename, data)
      // Nothing else names the old version: this call is the whole change.
      if (file.code === 0) await rich().dropResource(noteId, filename, file.name)
      return file.code === 0 ? ResponseUtils.success(file.name) : refuse('转写文字保存失败')
    },
  )

  static readonly getNoteRelations = Answers<'/note/getNoteRelations'>(['noteId'], async (sent) => {
    const noteId = getRealId(sent.noteId)
    const found = await relations().relationsOf(noteId)
    return found ? ResponseUtils.success(found) : refuse(`${noteId} getNoteRelations 没有找到关联笔记`)
  })

  static readonly getNoteRelationDetail = Answers<'/note/getNoteRelationDetail'>(
    ['noteId', 'textNoteSource'],
    async (sent) => {
      const noteId = getRealId(sent.noteId)
      const found = await relations().textNoteOf(noteId, Number(sent.textNoteSource))
      const revision = found && (await revisionOf(found.richId))
      return found
        ? ResponseUtils.success({ ...found, ...(revision && { revision }) })
        : refuse(`${noteId} getNoteRelationDetail 没有找到关联笔记`)
    },
  )

  static readonly getTextNoteId = Answers<'/note/getTextNoteId'>(['textNoteId'], ({ textNoteId }) =>
    ResponseUtils.success(relations().sourceOf(textNoteId)),
  )

  static readonly createNoteRelations = Answers<'/note/createNoteRelations'>(
    ['noteId', 'textNoteId', 'textNoteSource'],
    async (sent) => {
      const { textNoteId, textNoteSource } = sent
      const noteId = getRealId(sent.noteId)
      const isLinked = await relations().updateNoteRelations(noteId, textNoteId, Number(textNoteSource))
      const refusal = `${noteId} createNoteRelations 没有找到关联笔记`
      return isLinked ? ResponseUtils.success(undefined) : refuse(refusal)
    },
  )

  static readonly cleanCache = Answers<'/note/cleanCache'>([], async (sent) => {
    const types = { Record: NOTE_TYPE.RECORD, Complex: NOTE_TYPE.COMPLEX, Rich: NOTE_TYPE.RICH }
    const type = Object.entries(types).find(([name]) => name === sent.type)?.[1]
    if (!type) return ResponseUtils.success(true)
    const failed = await tryEach(
      notes()
        .getAllList()
        .filter((note) => note.type === type),
      ({ noteId }) => noteHooks.cleanAttachments(type, noteId),
      ({ noteId }, error) => LOG_ERR(`[note] cache not cleaned noteId=${noteId}`, error),
    )
    return failed.length ? refuse('有缓存没有清除') : ResponseUtils.success(true)
  })

  static readonly addImgFile = Answers<'/note/addImgFile'>(
    ['noteId', 'srcPath'],
    async ({ noteId, srcPath, objectName }) => {
      const image = await rich().addImgFile(noteId, srcPath, objectName)
      const answer = { objectName: image.objectName ?? '', imagePath: image.dstPath ?? '' }
      return image.code === 0 ? ResponseUtils.success(answer) : refuse(IMAGE_REFUSED[image.code])
    },
  )

  static readonly addMindPngFile = Answers<'/note/addMindPngFile'>(
    ['noteId', 'pngData'],
    async ({ noteId, pngData, objectName = '' }) => {
      const file = await rich().addImgChange(noteId, objectName, pngData, notes().getNoteByNoteId(noteId)?.createTime)
      return file.code === 0 ? ResponseUtils.success(file.name) : refuse('转写文字保存失败')
    },
  )

  static readonly batchAddImgFileFromWrite = Answers<'/note/batchAddImgFileFromWrite'>(
    ['noteId', 'objectNames', 'fromNoteId'],
    async ({ noteId, objectNames, fromNoteId }) => {
      const { code } = await rich().batchAddImgFileFromWrite(noteId, objectNames, fromNoteId)
      return code === 0 ? ResponseUtils.success({}) : refuse(IMAGE_REFUSED[code])
    },
  )

  static readonly addCloudeFileToNote = Answers<'/note/addCloudeFileToNote'>(
    ['noteId', 'objectName'],
    async ({ noteId, objectName }) => {
      const image = await rich().addCloudeFileToNote(noteId, objectName)
      const answer = { objectName, imagePath: image.savePath, updateTime: updateTimeOf(noteId) }
      return image.code === 0 ? ResponseUtils.success(answer) : refuse(IMAGE_REFUSED[1])
    },
  )

  static readonly ensureImageAttachment = Answers<'/note/ensureImageAttachment'>(
    ['noteId', 'objectName'],
    async ({ noteId, objectName }) => {
      const { code } = await rich().ensureImageAttachment(noteId, objectName)
      const answer = { objectName, updateTime: updateTimeOf(noteId) }
      return code === 0 ? ResponseUtils.success(answer) : refuse('图片附件写入异常')
    },
  )

  static readonly rotateAttachImage = Answers<'/note/rotateAttachImage'>(
    ['noteId', 'objectName'],
    async ({ noteId, objectName }) => {
      const path = await rich().rotateAttachImage(noteId, objectName)
      return ResponseUtils.success(changedImage(noteId, objectName, path))
    },
  )

  static readonly cropAttachImage = Answers<'/note/cropAttachImage'>(
    ['noteId', 'objectName', 'option'],
    async ({ noteId, objectName, option }) => {
      const path = await rich().cropAttachImage(noteId, objectName, JSON.parse(option) as ImageCrop)
      return ResponseUtils.success(changedImage(noteId, objectName, path))
    },
  )

  static readonly getObjectNameByOldId = Answers<'/note/getObjectNameByOldId'>(
    ['noteId', 'oldId'],
    async ({ noteId, oldId }) => {
      const objectName = await rich().getObjectNameByImageOldId(noteId, oldId)
      return ResponseUtils.success({ objectName })
    },
  )

  static readonly getImages = Answers<'/note/getImages'>(['noteId', 'type'], async ({ noteId, type, pageIndex = 0 }) =>
    ResponseUtils.success((await ofNoteType(IMAGES, type)?.(noteId, Number(pageIndex))) ?? []),
  )
}
