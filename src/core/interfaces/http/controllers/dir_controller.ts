import { DirService } from '../../../domains/note/service/dir_service.ts'
import { dirAnswer as answerOf } from '../common/dir_answer.ts'
import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const folders = () => DirService.getInstance()

/** Folders of notes. */
export class DirController {
  static readonly list = Answers<'/dir/list'>([], () => ResponseUtils.success(folders().getDirList(true)))

  static readonly listAll = Answers<'/dir/listAll'>([], () => ResponseUtils.success([...folders().listAll()]))

  static readonly create = Answers<'/dir/create'>(['dirName', 'pid'], async ({ dirName, pid }) =>
    answerOf(await folders().createLocalDir(dirName, pid)),
  )

  static readonly rename = Answers<'/dir/rename'>(['dirId', 'newName'], async ({ dirId, newName }) =>
    answerOf(await folders().renameFolder(dirId, newName)),
  )

  static readonly delete = Answers<'/dir/delete'>(['dirId'], async ({ dirId }) =>
    answerOf(await folders().deleteFolder(dirId)),
  )

  static readonly removeToRecycle = Answers<'/dir/removeToRecycle'>(['dirId'], async ({ dirId }) =>
    answerOf(await folders().recycleFolder(dirId)),
  )

  static readonly updateSort = Answers<'/dir/updateSort'>(
    ['dirId', 'dragEndIdx', 'pid'],
    async ({ dirId, dragEndIdx, pid }) => answerOf(await folders().updateSortById(dirId, Number(dragEndIdx), pid)),
  )
}
