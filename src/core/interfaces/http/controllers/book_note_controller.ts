import { BookNoteService } from '../../../domains/book/service/book_note_service.ts'
import { dirAnswer } from '../common/dir_answer.ts'
import { Answers, answering } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const notes = () => BookNoteService.getInstance()
const NOT_DELETED = { refused: '删除失败' }

/** What the notebook wrote in books. */
export class BookNoteController {
  static readonly getBookNoteList = answering<'/book/getBookNoteList'>(({ bookCloudId }) =>
    ResponseUtils.success(notes().getList(bookCloudId)),
  )

  static readonly deleteBookNote = Answers<'/book/deleteBookNote'>(['noteCloudId'], async ({ noteCloudId }) => {
    const note = await notes().deleteById(noteCloudId)
    return dirAnswer(note ? { data: note } : NOT_DELETED)
  })

  static readonly deleteBookNoteImg = Answers<'/book/deleteBookNoteImg'>(
    ['noteCloudId', 'objectName'],
    async ({ noteCloudId, objectName }) => {
      const note = await notes().deleteImg(noteCloudId, objectName)
      return dirAnswer(note ? { data: { noteCloudId, objectName, status: note.status } } : NOT_DELETED)
    },
  )
}
