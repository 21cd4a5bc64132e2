import { ThingsDirService } from '../../../domains/things/service/things_dir_service.ts'
import { ThingsService } from '../../../domains/things/service/things_service.ts'
import { dirAnswer } from '../common/dir_answer.ts'
import { Required, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const folders = () => ThingsDirService.getInstance()

/** The lists of to-dos. */
export class ThingsDirController {
  static readonly getDirListAll = Required<'/things/getDirListAll'>([], async (_request, response) => {
    response.send(ResponseUtils.success(folders().getDirList()))
  })

  static readonly getDirList = Required<'/things/getDirList'>([], async (_request, response) => {
    response.send(ResponseUtils.success(folders().getDirList(true)))
  })

  static readonly getDirListV2 = Required<'/things/getDirListV2'>([], async (_request, response) => {
    const { length } = ThingsService.getInstance().getTodayThings()
    const now = Date.now()
    const today = { localId: 'tody', length, createTime: now, updateTime: now, delFlag: 1, name: '今天' }
    response.send(ResponseUtils.success([today, ...folders().getDirList(true)]))
  })

  static readonly createDir = Required<'/things/createDir'>(['dirName'], async (request, response) => {
    response.send(dirAnswer(await folders().createLocalDir(params(request).dirName)))
  })

  static readonly renameDir = Required<'/things/renameDir'>(['localId', 'newName'], async (request, response) => {
    const { localId, newName } = params(request)
    response.send(dirAnswer(await folders().renameByDirId(localId, newName)))
  })

  static readonly deleteDir = Required<'/things/deleteDir'>(['localId'], async (request, response) => {
    const { localId, isDeleteThings } = params(request)
    const withThings = !['', 'false', false].includes(isDeleteThings ?? true)
    response.send(dirAnswer(await folders().deleteDirWithThings(localId, withThings)))
  })

  static readonly getDir = Required<'/things/getDir'>(['localId'], async (request, response) => {
    const folder = folders().getDirById(params(request).localId)
    response.send(dirAnswer(folder ? { data: folder } : { refused: '没有找到对应文件夹' }))
  })
}
