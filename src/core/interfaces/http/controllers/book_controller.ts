import { BookService } from '../../../domains/book/service/book_service.ts'
import { Answers, answering } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const books = () => BookService.getInstance()
const done = ResponseUtils.success<undefined>()

/** The books and office documents of the shelf. Most routes take several ids joined by ",". */
export class BookController {
  static readonly list = answering<'/book/list'>(({ localDirId, orderBy = 'lastModified', order = 'desc' }) =>
    ResponseUtils.success(books().getAll(localDirId, orderBy, order)),
  )

  static readonly listV2 = answering<'/book/listV2'>(({ orderBy = 'lastModified', order = 'desc' }) =>
    ResponseUtils.success(books().getAll(undefined, orderBy, order)),
  )

  static readonly listAll = answering<'/book/listAll'>(({ localDirId, orderBy = 'lastModified', order = 'desc' }) =>
    ResponseUtils.success(books().getAll(localDirId, orderBy, order, true)),
  )

  static readonly add = answering<'/book/add'>(async (sent) => ResponseUtils.success(await books().addBook(sent)))

  static readonly update = answering<'/book/update'>(async (fields) => {
    await books().updateById(String(fields.localId), fields)
    return done
  })

  static readonly addBookMapping = answering<'/book/addBookMapping'>(async ({ localId }) => {
    const book = books().getById(localId)
    if (!book?.cloudId) return ResponseUtils.error(ResponseUtils.CODE_ERROR, '书籍不存在')
    await books().addBookMapping(book.cloudId, localId, book.fileUrl)
    return done
  })

  static readonly updateTop = answering<'/book/updateTop'>(async ({ localId, flag }) => {
    const isTop = Number(flag)
    const topTime = isTop ? Date.now() : 0
    await Promise.all(localId.split(',').map((id) => books().updateById(id, { isTop, topTime })))
    return ResponseUtils.success(true)
  })

  static readonly updateStatus = answering<'/book/updateStatus'>(async ({ localId, transferStatus }) => {
    await books().updateById(localId, { transferStatus: Number(transferStatus) })
    return done
  })

  static readonly moveFolder = Answers<'/book/moveFolder'>(
    ['localId', 'localDirId'],
    async ({ localId, localDirId }) => {
      await books().updateDirId(localId, localDirId)
      return ResponseUtils.success(true)
    },
  )

  static readonly remove = Answers<'/book/remove'>(['localId'], async ({ localId }) => {
    await books().remove(localId)
    return done
  })

  static readonly getBook = Answers<'/book/getBook'>(['localId'], ({ localId }) =>
    ResponseUtils.success(books().getById(localId)),
  )

  static readonly cleanCache = answering<'/book/cleanCache'>(async ({ type }) => {
    const isClean = await books().cleanCache(type)
    return isClean ? ResponseUtils.success(true) : ResponseUtils.error(ResponseUtils.CODE_ERROR, '有缓存没有清除')
  })
}
