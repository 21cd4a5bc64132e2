import { DirService } from '../../../domains/note/service/dir_service.ts'
import { dirAnswer as answerOf } from '../common/dir_answer.ts'
import { Required, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const folders = () => DirService.getInstance()

/** Folders of notes. */
export class DirController {
  static readonly list = Required<'/dir/list'>([], async (_request, response) => {
    response.send(ResponseUtils.success(folders().getDirList(true)))
  })

  static readonly listAll = Required<'/dir/listAll'>([], async (_request, response) => {
    response.send(ResponseUtils.success([...folders().listAll()]))
  })

  static readonly create = Required<'/dir/create'>(['dirName', 'pid'], async (request, response) => {
    const { dirName, pid } = params(request)
    response.send(answerOf(await folders().createLocalDir(dirName, pid)))
  })

  static readonly rename = Required<'/dir/rename'>(['dirId', 'newName'], async (request, response) => {
    const { dirId, newName } = params(request)
    response.send(answerOf(await folders().renameFolder(dirId, newName)))
  })

  static readonly delete = Required<'/dir/delete'>(['dirId'], async (request, response) => {
    response.send(answerOf(await folders().deleteFolder(params(request).dirId)))
  })

  static readonly removeToRecycle = Required<'/dir/removeToRecycle'>(['dirId'], async (request, response) => {
    response.send(answerOf(await folders().recycleFolder(params(request).dirId)))
  })

  static readonly updateSort = Required<'/dir/updateSort'>(
    ['dirId', 'dragEndIdx', 'pid'],
    async (request, response) => {
      const { dirId, dragEndIdx, pid } = params(request)
      response.send(answerOf(await folders().updateSortById(dirId, Number(dragEndIdx), pid)))
    },
  )
}
