import { BookService } from '../../../domains/book/service/book_service.ts'
import { Required, type RouteHandler, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const books = () => BookService.getInstance()
const done = ResponseUtils.success<undefined>()

/** The books and office documents of the shelf. Most routes take several ids joined by ",". */
export class BookController {
  static readonly list: RouteHandler<'/book/list'> = async (request, response) => {
    const { localDirId, orderBy = 'lastModified', order = 'desc' } = params(request)
    response.send(ResponseUtils.success(books().getAll(localDirId, orderBy, order)))
  }

  static readonly listV2: RouteHandler<'/book/listV2'> = async (request, response) => {
    const { orderBy = 'lastModified', order = 'desc' } = params(request)
    response.send(ResponseUtils.success(books().getAll(undefined, orderBy, order)))
  }

  static readonly listAll: RouteHandler<'/book/listAll'> = async (request, response) => {
    const { localDirId, orderBy = 'lastModified', order = 'desc' } = params(request)
    response.send(ResponseUtils.success(books().getAll(localDirId, orderBy, order, true)))
  }

  static readonly add: RouteHandler<'/book/add'> = async (request, response) => {
    response.send(ResponseUtils.success(await books().addBook(params(request))))
  }

  static readonly update: RouteHandler<'/book/update'> = async (request, response) => {
    const fields = params(request)
    await books().updateById(String(fields.localId), fields)
    response.send(done)
  }

  static readonly addBookMapping: RouteHandler<'/book/addBookMapping'> = async (request, response) => {
    const { localId } = params(request)
    const book = books().getById(localId)
    if (book?.cloudId) {
      await books().addBookMapping(book.cloudId, localId, book.fileUrl)
      response.send(done)
    } else response.send(ResponseUtils.error(ResponseUtils.CODE_ERROR, '书籍不存在'))
  }

  static readonly updateTop: RouteHandler<'/book/updateTop'> = async (request, response) => {
    const { localId, flag } = params(request)
    const isTop = Number(flag)
    const topTime = isTop ? Date.now() : 0
    await Promise.all(localId.split(',').map((id) => books().updateById(id, { isTop, topTime })))
    response.send(ResponseUtils.success(true))
  }

  static readonly updateStatus: RouteHandler<'/book/updateStatus'> = async (request, response) => {
    const { localId, transferStatus } = params(request)
    await books().updateById(localId, { transferStatus: Number(transferStatus) })
    response.send(done)
  }

  static readonly moveFolder = Required<'/book/moveFolder'>(['localId', 'localDirId'], async (request, response) => {
    const { localId, localDirId } = params(request)
    await books().updateDirId(localId, localDirId)
    response.send(ResponseUtils.success(true))
  })

  static readonly remove = Required<'/book/remove'>(['localId'], async (request, response) => {
    await books().remove(params(request).localId)
    response.send(done)
  })

  static readonly getBook = Required<'/book/getBook'>(['localId'], async (request, response) => {
    response.send(ResponseUtils.success(books().getById(params(request).localId)))
  })

  static readonly cleanCache: RouteHandler<'/book/cleanCache'> = async (request, response) => {
    await books().cleanCache(params(request).type)
    response.send(ResponseUtils.success(true))
  }
}
