import { ResponseUtils } from '../../interfaces/http/common/response_utils.ts'
import { type OpenModelHandler, type OpenModelParams, requiredText, toText } from '../handler.ts'
import { OpenModelOfficeService } from './service.ts'

const answering =
  (operation: (office: OpenModelOfficeService, params: OpenModelParams) => unknown): OpenModelHandler =>
  async (params) =>
    ResponseUtils.success(await operation(OpenModelOfficeService.getInstance(), params))

export class OpenModelOfficeController {
  static readonly health = answering((office) => office.getHealth())

  static readonly list = answering((office, { parentId, keyword }) => office.list(toText(parentId), toText(keyword)))

  static readonly readDocument = answering((office, { localId }) => office.readDocument(toText(localId)))

  static readonly renameDocument = answering((office, { localId, name }) =>
    office.renameDocument(toText(localId), toText(name)),
  )

  static readonly moveDocument = answering((office, { localId, parentId }) =>
    office.moveDocument(toText(localId), toText(parentId)),
  )

  static readonly deleteDocument = answering((office, { localId, id }) =>
    office.deleteDocument(requiredText('localId', localId, id)),
  )

  static readonly createFolder = answering((office, { name, parentFolderLocalId, parentId }) =>
    office.createFolder(toText(name), toText(parentFolderLocalId) || toText(parentId)),
  )

  static readonly renameFolder = answering((office, { localId, name }) =>
    office.renameFolder(toText(localId), toText(name)),
  )

  static readonly moveFolder = answering((office, { localId, parentId }) =>
    office.moveFolder(toText(localId), toText(parentId)),
  )

  static readonly deleteFolder = answering((office, { localId, id }) =>
    office.deleteFolder(requiredText('localId', localId, id)),
  )
}
