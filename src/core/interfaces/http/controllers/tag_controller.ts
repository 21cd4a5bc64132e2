import { TagService } from '../../../domains/note/service/tag_service.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const tags = () => TagService.getInstance()
const refuse = (msg?: string) => ResponseUtils.error(ResponseUtils.CODE_ERROR, msg)

export class TagController {
  static readonly list = Answers<'/tag/list'>([], () => ResponseUtils.success(tags().getAllTags()))

  static readonly create = Answers<'/tag/create'>(['tagName'], async ({ tagName }) => {
    if (tags().getByName(tagName)) return refuse('标签已存在')
    return ResponseUtils.success(await tags().createTagLocal(tagName))
  })

  static readonly rename = Answers<'/tag/rename'>(['tagName', 'newName'], async ({ tagName, newName }) => {
    if (!tags().getByName(tagName)) return refuse('标签不存在')
    if (tags().getByName(newName)) return refuse('目标标签名已存在')
    await tags().renameByName(tagName, newName)
    return ResponseUtils.success(true)
  })

  static readonly delete = Answers<'/tag/delete'>(['tagName'], async ({ tagName }) => {
    const tag = tags().getByName(tagName)
    if (!tag) return refuse('标签不存在')
    try {
      return (await tags().deleteTag(tag)) ? ResponseUtils.success(true) : refuse()
    } catch (error) {
      LOG_ERR('[tag] not deleted', error)
      return refuse()
    }
  })
}
