import { fieldsOf } from '../../../../base/is_record.ts'
import { trimText } from '../common/text_utils.ts'
import { badArguments, defineTool } from './define_tool.ts'
import { text } from './fields.ts'

/** The core answers only after the download and the upload to the cloud. */
const IMPORT_TIMEOUT_MS = 1_800_000

export const BOOK_TOOLS = {
  strivo_book_health: defineTool('检查导入书籍到书架的能力是否可用。', {}, async (_args, call) => ({
    data: await call.get('/open-model-book/health'),
  })),

  strivo_book_upload: defineTool(
    '把本机文件或网址上的文件（PDF、EPUB、MOBI、TXT、Office 文档等）导入用户的书架。不能上传到墨笺云盘。用户没有附上、也没有写出路径的本机文件，会先由程序请用户确认。网址没有文件扩展名且用户没有给出文件名时，先询问用户。',
    {
      source: text('本机文件的绝对路径，或 http(s) 网址'),
      name: text('带扩展名的文件名；默认取 source 的最后一段').optional(),
      localDirId: text('书架文件夹的 id；默认放在书架最上层').optional(),
    },
    async (args, call) => {
      if (!/^(?:https?:\/\/|[\\/]|[a-z]:[\\/])/i.test(args.source))
        throw badArguments('source 须为绝对路径或 http(s) 网址')
      if (/^https?:/i.test(args.source)) await call.askToFetch(args.source)
      else await call.askToUpload(args.source)
      const book = fieldsOf(await call.post('/open-model-book/file/upload', args, IMPORT_TIMEOUT_MS))
      const replyText = `已将《${trimText(book.name)}》导入书架${book.uploaded === true ? '。' : '，但尚未上传到云端。'}`
      return { data: { ...book, replyText } }
    },
  ),
}
