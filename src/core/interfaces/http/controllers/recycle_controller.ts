import { DirService } from '../../../domains/note/service/dir_service.ts'
import { NoteListService, splitIds } from '../../../domains/note/service/note_list_service.ts'
import { inTimeSlices } from '../../../domains/note/shared/time_slices.ts'
import { answerRecords } from '../common/record_answer.ts'
import { Required, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const notes = () => NoteListService.getInstance()

export class RecycleController {
  static readonly listInRecycle = Required<'/recycle/listInRecycle'>([], async (_request, response) => {
    await answerRecords(response, notes().getRecycleList())
  })

  static readonly recycleNote = Required<'/recycle/recycleNote'>(['noteId'], async (request, response) => {
    await inTimeSlices(splitIds(params(request).noteId), (noteId) => notes().recycleNote(noteId))
    response.send(ResponseUtils.success(undefined, '删除成功'))
  })

  static readonly recoverNote = Required<'/recycle/recoverNote'>(['noteId'], async (request, response) => {
    const failures: unknown[] = []
    await inTimeSlices(splitIds(params(request).noteId), (noteId) =>
      Promise.all([notes().recoverNote(noteId), DirService.getInstance().recoverDir(noteId)]).catch((error: unknown) =>
        failures.push(error),
      ),
    )
    if (failures.length) throw failures[0]
    response.send(ResponseUtils.success(true))
  })

  static readonly removeNote = Required<'/recycle/removeNote'>(['noteId'], async (request, response) => {
    await notes().removeNotes(splitIds(params(request).noteId))
    response.send(ResponseUtils.success(undefined))
  })

  static readonly removeAllNote = Required<'/recycle/removeAllNote'>([], async (_request, response) => {
    await notes().removeAllNote()
    response.send(ResponseUtils.success(undefined))
  })
}
