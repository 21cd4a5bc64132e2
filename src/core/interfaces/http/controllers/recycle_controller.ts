import { DirService } from '../../../domains/note/service/dir_service.ts'
import { NoteListService, splitIds } from '../../../domains/note/service/note_list_service.ts'
import { inTimeSlices } from '../../../domains/note/shared/time_slices.ts'
import { answerRecords } from '../common/record_answer.ts'
import { Answers, Required } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const notes = () => NoteListService.getInstance()

export class RecycleController {
  static readonly listInRecycle = Required<'/recycle/listInRecycle'>([], async (_request, response) => {
    await answerRecords(response, notes().getRecycleList())
  })

  static readonly recycleNote = Answers<'/recycle/recycleNote'>(['noteId'], async ({ noteId: ids }) => {
    await inTimeSlices(splitIds(ids), (noteId) => notes().recycleNote(noteId))
    return ResponseUtils.success(undefined, '删除成功')
  })

  static readonly recoverNote = Answers<'/recycle/recoverNote'>(['noteId'], async ({ noteId: ids }) => {
    const failures: unknown[] = []
    await inTimeSlices(splitIds(ids), (noteId) =>
      Promise.all([notes().recoverNote(noteId), DirService.getInstance().recoverDir(noteId)]).catch((error: unknown) =>
        failures.push(error),
      ),
    )
    if (failures.length) throw failures[0]
    return ResponseUtils.success(true)
  })

  static readonly removeNote = Answers<'/recycle/removeNote'>(['noteId'], async ({ noteId }) => {
    const areRemoved = await notes().removeNotes(splitIds(noteId))
    return areRemoved ? ResponseUtils.success(undefined) : ResponseUtils.error(undefined, '选中的笔记已不在回收站')
  })

  static readonly removeAllNote = Answers<'/recycle/removeAllNote'>([], async () => {
    await notes().removeAllNote()
    return ResponseUtils.success(undefined)
  })
}
