import { ThingsDirService } from '../../../domains/things/service/things_dir_service.ts'
import { ThingsService } from '../../../domains/things/service/things_service.ts'
import { dirAnswer } from '../common/dir_answer.ts'
import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const folders = () => ThingsDirService.getInstance()

/** The lists of to-dos. */
export class ThingsDirController {
  static readonly getDirListAll = Answers<'/things/getDirListAll'>([], () =>
    ResponseUtils.success(folders().getDirList()),
  )

  static readonly getDirList = Answers<'/things/getDirList'>([], () =>
    ResponseUtils.success(folders().getDirList(true)),
  )

  static readonly getDirListV2 = Answers<'/things/getDirListV2'>([], () => {
    const { length } = ThingsService.getInstance().getTodayThings()
    const now = Date.now()
    const today = { localId: 'tody', length, createTime: now, updateTime: now, delFlag: 1, name: '今天' }
    return ResponseUtils.success([today, ...folders().getDirList(true)])
  })

  static readonly createDir = Answers<'/things/createDir'>(['dirName'], async ({ dirName }) =>
    dirAnswer(await folders().createLocalDir(dirName)),
  )

  static readonly renameDir = Answers<'/things/renameDir'>(['localId', 'newName'], async ({ localId, newName }) =>
    dirAnswer(await folders().renameByDirId(localId, newName)),
  )

  static readonly deleteDir = Answers<'/things/deleteDir'>(['localId'], async ({ localId, isDeleteThings }) => {
    const withThings = !['', 'false', false].includes(isDeleteThings ?? true)
    return dirAnswer(await folders().deleteDirWithThings(localId, withThings))
  })

  static readonly getDir = Answers<'/things/getDir'>(['localId'], ({ localId }) => {
    const folder = folders().getDirById(localId)
    return dirAnswer(folder ? { data: folder } : { refused: '没有找到对应文件夹' })
  })
}
