import { BookNoteService } from '../../../domains/book/service/book_note_service.ts'
import { dirAnswer } from '../common/dir_answer.ts'
import { Required, type RouteHandler, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const notes = () => BookNoteService.getInstance()
const NOT_DELETED = { refused: '删除失败' }

/** What the notebook wrote in books. */
export class BookNoteController {
  static readonly getBookNoteList: RouteHandler<'/book/getBookNoteList'> = async (request, response) => {
    response.send(ResponseUtils.success(notes().getList(params(request).bookCloudId)))
  }

  static readonly deleteBookNote = Required<'/book/deleteBookNote'>(['noteCloudId'], async (request, response) => {
    const note = await notes().deleteById(params(request).noteCloudId)
    response.send(dirAnswer(note ? { data: note } : NOT_DELETED))
  })

  static readonly deleteBookNoteImg = Required<'/book/deleteBookNoteImg'>(
    ['noteCloudId', 'objectName'],
    async (request, response) => {
      const { noteCloudId, objectName } = params(request)
      const note = await notes().deleteImg(noteCloudId, objectName)
      response.send(dirAnswer(note ? { data: { noteCloudId, objectName } } : NOT_DELETED))
    },
  )
}
