import { basename } from 'node:path'
import { filterLocalTime } from '../../../../base/utils/time_utils.ts'
import type { ReceivedParams } from '../../../../base/core_routes.ts'
import type { NoteJson, StoredNote } from '../../../../base/model/note_model.ts'
import { MixtureNoteService } from '../../../domains/note/service/mixture_note_service.ts'
import { NoteListService } from '../../../domains/note/service/note_list_service.ts'
import { ContentSave, staleAnswer } from '../common/content_save.ts'
import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { DeviceNoteController } from './device_note_controller.ts'
import { NEW_NOTE, created, refuse, topFlag, updateTimeOf } from './note_answers.ts'

const mixture = () => MixtureNoteService.getInstance()
const notes = () => NoteListService.getInstance()

/** What changes of pages answer: the note as it stands now. */
async function detailOf(noteId: string): Promise<{ prop: StoredNote; note: NoteJson }> {
  const [prop, note] = [notes().getNoteByNoteId(noteId), await mixture().getNoteDetailById(noteId)]
  if (!prop || !note) throw new Error(`笔记不存在 ${noteId}`)
  return { prop, note }
}

const pageChange = async (noteId: string, isDone: boolean) =>
  isDone ? ResponseUtils.success(await detailOf(noteId)) : refuse()
const timeOfChange = (noteId: string, isDone: boolean) =>
  isDone ? ResponseUtils.success(updateTimeOf(noteId)) : refuse()

/** -1 for a page that is gone. */
const placeOf = async ({ noteId, index, pageId }: ReceivedParams<'/note/addMixtureNote'>) =>
  pageId === undefined ? Number(index) : mixture().placeOf(noteId, Number(pageId))

/** Notes of pages with text, handwriting and sound. Their service dates each change. */
export class MixtureNoteController extends DeviceNoteController {
  static readonly createMixtureNote = Answers<'/note/createMixtureNote'>(
    [...NEW_NOTE],
    async ({ isTop, dirId, dirName, noteName, contentText }) => {
      const name = noteName || filterLocalTime(Date.now())
      const note = await mixture().createMixtureNote(topFlag(isTop), dirId, dirName, name, contentText)
      return created(note)
    },
  )

  static readonly saveMixtureNote = ContentSave<'/note/saveMixtureNote'>(
    ['noteId', 'content'],
    async ({ noteId, content, summary }) => {
      await mixture().saveMixtureNote(noteId, content, summary)
      return ResponseUtils.success(undefined)
    },
  )

  static readonly saveRichMixtureNote = ContentSave<'/note/saveRichMixtureNote'>(
    ['noteId', 'index', 'content'],
    async (sent) => {
      const { noteId, content, hwCount, summary } = sent
      const place = await placeOf(sent)
      if (place < 0) return staleAnswer()
      const tiles = hwCount === undefined || hwCount === '' ? undefined : Number(hwCount)
      const isDone = await mixture().saveRichMixtureNote(noteId, place, content, tiles, summary)
      return pageChange(noteId, isDone)
    },
  )

  static readonly saveMixtureRecordNote = ContentSave<'/note/saveMixtureRecordNote'>(
    ['noteId', 'content'],
    async ({ noteId, content }) => {
      const result = await mixture().updateTransferText(noteId, content)
      if (result.code === 0) return ResponseUtils.success({ updateTime: updateTimeOf(noteId), name: result.name })
      return refuse(result.msg)
    },
  )

  static readonly saveMeetingsummary = ContentSave<'/note/saveMeetingsummary'>(
    ['noteId', 'content'],
    async ({ noteId, content }) => timeOfChange(noteId, await mixture().saveMeetingsummary(noteId, content)),
  )

  static readonly saveCaptureMixtureNote = Answers<'/note/saveCaptureMixtureNote'>(
    ['noteId', 'index', 'filePath'],
    async ({ noteId, index, filePath, pageId }) => {
      const page = pageId === undefined ? undefined : Number(pageId)
      const name = await mixture().saveCaptureMixtureNote(noteId, Number(index), filePath, page)
      return name ? ResponseUtils.success({ updateTime: updateTimeOf(noteId), name }) : refuse()
    },
  )

  static readonly addMixtureNote = ContentSave<'/note/addMixtureNote'>(['noteId', 'index'], async (sent) => {
    const { noteId } = sent
    const place = await placeOf(sent)
    if (place < 0) return staleAnswer()
    return pageChange(noteId, await mixture().addMixtureNote(noteId, place))
  })

  static readonly copyMixtureNote = ContentSave<'/note/copyMixtureNote'>(
    ['noteId', 'pageId'],
    async ({ noteId, pageId }) => pageChange(noteId, await mixture().copyMixtureNote(noteId, Number(pageId))),
  )

  static readonly deleteMixtureNote = ContentSave<'/note/deleteMixtureNote'>(
    ['noteId', 'pageId'],
    async ({ noteId, pageId }) => pageChange(noteId, await mixture().deleteMixtureNote(noteId, Number(pageId))),
  )

  static readonly moveMixtureNote = ContentSave<'/note/moveMixtureNote'>(
    ['noteId', 'pageIds'],
    async ({ noteId, pageIds }) => timeOfChange(noteId, await mixture().moveMixtureNote(noteId, pageIds)),
  )

  static readonly updateMixturePageState = ContentSave<'/note/updateMixturePageState'>(
    ['noteId', 'pageId', 'pageState'],
    async ({ noteId, pageId, pageState }) => {
      const { code } = await mixture().updatePageState(noteId, Number(pageId), Number(pageState))
      return timeOfChange(noteId, code === 0)
    },
  )

  static readonly addMixtureImgFile = Answers<'/note/addMixtureImgFile'>(
    ['noteId', 'srcPath', 'index'],
    async ({ noteId, srcPath, index, objectName }) => {
      const image = await mixture().addImgFile(noteId, srcPath, Number(index), objectName)
      if (image.code !== 0) {
        await notes().markUpdateContent(noteId)
        return refuse(image.code === 1 ? '添加图片失败' : '图片格式错误')
      }
      const attachmentSrc = await mixture().getAttachmentSrc(noteId, Number(index))
      const answer = { objectName: image.objectName, imagePath: image.dstPath, updateTime: updateTimeOf(noteId) }
      return ResponseUtils.success({ ...answer, attachmentSrc })
    },
  )

  static readonly rotateMixtureAttachImage = Answers<'/note/rotateMixtureAttachImage'>(
    ['noteId', 'objectName', 'pageId'],
    async ({ noteId, objectName, pageId }) => {
      await notes().markUpdateContent(noteId)
      const image = await mixture().rotateAttachImage(noteId, objectName, Number(pageId))
      if (image.code !== 0) return refuse('旋转图片失败')
      const { newPath } = image
      const updateTime = updateTimeOf(noteId)
      return ResponseUtils.success({ noteId, objectName, newPath, newObjectName: basename(newPath), updateTime })
    },
  )

  static readonly attachmentSrcMiss = Answers<'/note/attachmentSrcMiss'>(
    ['noteId', 'key', 'index'],
    async ({ noteId, key, index }) => {
      const updateTime = await mixture().addAttachmentSrc(noteId, key, Number(index))
      return ResponseUtils.success(updateTime ?? (await notes().markUpdateContent(noteId)))
    },
  )
}
