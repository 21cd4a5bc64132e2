import { TagService } from '../../../domains/note/service/tag_service.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { Required, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const tags = () => TagService.getInstance()
const refuse = (msg?: string) => ResponseUtils.error(ResponseUtils.CODE_ERROR, msg)

export class TagController {
  static readonly list = Required<'/tag/list'>([], async (_request, response) => {
    response.send(ResponseUtils.success(tags().getAllTags()))
  })

  static readonly create = Required<'/tag/create'>(['tagName'], async (request, response) => {
    const { tagName } = params(request)
    if (tags().getByName(tagName)) response.send(refuse('标签已存在'))
    else response.send(ResponseUtils.success(await tags().createTagLocal(tagName)))
  })

  static readonly rename = Required<'/tag/rename'>(['tagName', 'newName'], async (request, response) => {
    const { tagName, newName } = params(request)
    if (!tags().getByName(tagName)) response.send(refuse('标签不存在'))
    else if (tags().getByName(newName)) response.send(refuse('目标标签名已存在'))
    else {
      await tags().renameByName(tagName, newName)
      response.send(ResponseUtils.success(true))
    }
  })

  static readonly delete = Required<'/tag/delete'>(['tagName'], async (request, response) => {
    const tag = tags().getByName(params(request).tagName)
    if (!tag) {
      response.send(refuse('标签不存在'))
      return
    }
    try {
      response.send((await tags().deleteTag(tag)) ? ResponseUtils.success(true) : refuse())
    } catch (error) {
      LOG_ERR('[tag] not deleted', error)
      response.send(refuse())
    }
  })
}
