import { BookDirService } from '../../../domains/book/service/book_dir_service.ts'
import { dirAnswer } from '../common/dir_answer.ts'
import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const folders = () => BookDirService.getInstance()

/** The folders of the shelf. */
export class BookDirController {
  static readonly getDirListAll = Answers<'/book/getDirListAll'>([], ({ parentFolderId }) =>
    ResponseUtils.success(folders().getDirList(false, parentFolderId)),
  )

  static readonly getDirList = Answers<'/book/getDirList'>([], ({ parentFolderId }) =>
    ResponseUtils.success(folders().getCountedList(parentFolderId)),
  )

  static readonly createDir = Answers<'/book/createDir'>(
    ['name', 'sourceFrom', 'parentFolderLocalId'],
    async ({ name, sourceFrom, parentFolderLocalId }) =>
      dirAnswer(await folders().createLocalDir(name, Number(sourceFrom), parentFolderLocalId)),
  )

  static readonly renameDir = Answers<'/book/renameDir'>(['localId', 'newName'], async ({ localId, newName }) =>
    dirAnswer(await folders().renameByDirId(localId, newName)),
  )

  static readonly updatePid = Answers<'/book/updatePid'>(
    ['localId', 'parentFolderId'],
    async ({ localId, parentFolderId, seq }) =>
      dirAnswer(await folders().updatePid(localId, parentFolderId, Number(seq) || 0)),
  )

  static readonly deleteDir = Answers<'/book/deleteDir'>(['localId'], async ({ localId }) =>
    dirAnswer(await folders().deleteWithContent(localId)),
  )

  static readonly getDir = Answers<'/book/getDir'>(['localId'], ({ localId }) => {
    const folder = folders().getDirById(localId)
    return dirAnswer(folder ? { data: folder } : { refused: '没有找到对应文件夹' })
  })
}
