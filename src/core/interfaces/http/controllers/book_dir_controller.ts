import { BookDirService } from '../../../domains/book/service/book_dir_service.ts'
import { dirAnswer } from '../common/dir_answer.ts'
import { Required, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const folders = () => BookDirService.getInstance()

/** The folders of the shelf. */
export class BookDirController {
  static readonly getDirListAll = Required<'/book/getDirListAll'>([], async (request, response) => {
    response.send(ResponseUtils.success(folders().getDirList(false, params(request).parentFolderId)))
  })

  static readonly getDirList = Required<'/book/getDirList'>([], async (request, response) => {
    response.send(ResponseUtils.success(folders().getCountedList(params(request).parentFolderId)))
  })

  static readonly createDir = Required<'/book/createDir'>(
    ['name', 'sourceFrom', 'parentFolderLocalId'],
    async (request, response) => {
      const { name, sourceFrom, parentFolderLocalId } = params(request)
      response.send(dirAnswer(await folders().createLocalDir(name, Number(sourceFrom), parentFolderLocalId)))
    },
  )

  static readonly renameDir = Required<'/book/renameDir'>(['localId', 'newName'], async (request, response) => {
    const { localId, newName } = params(request)
    response.send(dirAnswer(await folders().renameByDirId(localId, newName)))
  })

  static readonly updatePid = Required<'/book/updatePid'>(['localId', 'parentFolderId'], async (request, response) => {
    const { localId, parentFolderId, seq } = params(request)
    response.send(dirAnswer(await folders().updatePid(localId, parentFolderId, Number(seq) || 0)))
  })

  static readonly deleteDir = Required<'/book/deleteDir'>(['localId'], async (request, response) => {
    response.send(dirAnswer(await folders().deleteWithContent(params(request).localId)))
  })

  static readonly getDir = Required<'/book/getDir'>(['localId'], async (request, response) => {
    const folder = folders().getDirById(params(request).localId)
    response.send(dirAnswer(folder ? { data: folder } : { refused: '没有找到对应文件夹' }))
  })
}
